#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "screen/core/fingerprint.h"

namespace kt {

class Hud;
class Label;
class SpaceGame;
class Task;
struct WindowRow;

// A window of the game: one class, and one row in window_list.cpp with all that others have to know about it.
//
// The HUD makes it when somebody first asks for it (`hud.window<Wallet>()`) and keeps it; it is closed by hiding it. The
// constructor fills `body`, and `head` with what belongs beside the title. It isn't in the tree yet: what needs a view
// waits for `ready`. What moves each frame overrides `update`, which runs only while the window is open.
//
// `refresh` finds out by itself what is new. Whoever changes something that it doesn't compare calls `renew`:
//
//     void Wallet::refresh() {
//         if (changed(game.account.credits)) _text.set_text(credits(game.account.credits));
//     }
class Window : public Panel {
public:
    explicit Window(Hud& hud);

    void open(); // up to date and in front of all others, also when it is open already
    virtual void close();
    void toggle();
    void minimize(); // it waits in the window bar and comes back to its place
    bool minimized() const { return _minimized; }
    // Shows what is there now. It is called when the window opens, and several times a second while it is open and no
    // button is held on it.
    virtual void refresh() {}
    void refresh_soon(); // at the end of this frame, once, however often it is asked for; not while it is closed
    void renew(); // the same, and then `changed` says yes
    // After an order to warp: on a phone the window would hide whoever waits there.
    void make_way_for_warp();

    const WindowRow* row = nullptr; // its own in window_list.cpp
    std::string key; // by which its place is remembered
    const std::string& heading() const; // what its title says now

protected:
    Hud& hud;
    SpaceGame& game;
    const bool on_phone; // it fills the screen there, upright
    Column& body;
    Row& head;
    Label& title;

    // For `refresh`: whether any of these values is another one than the last time. Always when it has just opened.
    template <class... Values> bool changed(const Values&... values) {
        Fingerprint now;
        (now.add(values), ...);
        return std::exchange(_seen, now.sum()) != now.sum();
    }

private:
    friend class Hud;
    void _suit(const WindowRow& its); // title, size and buttons
    Task _refresh_unpressed(); // lists that are made anew would swallow a press

    std::optional<uint64_t> _seen; // by `changed`; nothing yet when it has just opened
    bool _due = false; // at the end of this frame
    bool _minimized = false;
};

template <class Kind> std::unique_ptr<Window> make_window(Hud& hud) { return std::make_unique<Kind>(hud); }

} // namespace kt
