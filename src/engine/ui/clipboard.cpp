/*
 * Reads and writes the app's clipboard, or a string of its own while no `App` exists, and finds
 * the key of a command.
 */
#include "engine/ui/clipboard.h"

#include "engine/app.h"
#include "engine/scene/input.h"

namespace kt {

namespace {

std::string& own_text() {
    static std::string text;
    return text;
}

} // namespace

std::string clipboard_text() {
    const App* app = App::instance();
    return app ? app->clipboard() : own_text();
}

void set_clipboard_text(const std::string& text) {
    if (App* app = App::instance())
        app->set_clipboard(text);
    else
        own_text() = text;
}

Key command_letter(const InputEvent& event) {
    // Alt rules a command out, as AltGr arrives as Ctrl with Alt on Windows.
    if (event.alt || !(event.ctrl || event.meta)) return Key::NONE;
    return event.key != Key::NONE ? event.key : event.physical;
}

} // namespace kt
