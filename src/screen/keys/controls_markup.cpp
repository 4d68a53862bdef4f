/*
 * Fills the binding tokens in texts, {@id} for an action and {#name} for a glyph, and words mouse
 * gestures for touch or pad. segments cuts a text at its tokens; rich draws them as pictures,
 * while plain, shown and spelled go through with_tokens, which closes the gap where a token has
 * nothing to show. Labels and buttons given to prompt_label and prompt_button are remembered with
 * their source text or id, so _refresh can write them anew when the device or a binding changes.
 */
#include <algorithm>
#include <cctype>

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "screen/keys/controls.h"

namespace kt {

namespace {

struct Segment {
    enum Kind { TEXT, ACTION, GLYPH } kind;
    // Points into the text that was cut, which has to outlive the segments.
    std::string_view text; // of a token, the name in it
};

std::vector<Segment> segments(std::string_view text) {
    std::vector<Segment> found;
    while (!text.empty()) {
        // npos is the largest value, so min gives the nearer opening, or npos if there is neither.
        const size_t open = std::min(text.find("{@"), text.find("{#"));
        const size_t close = open == text.npos ? text.npos : text.find('}', open);
        // An opening that is never closed stays in the text as written, along with all that
        // follows.
        if (close == text.npos) {
            found.push_back({Segment::TEXT, text});
            break;
        }
        if (open > 0) found.push_back({Segment::TEXT, text.substr(0, open)});
        const auto kind = text[open + 1] == '@' ? Segment::ACTION : Segment::GLYPH;
        // "Press {@jump} now" gives the text "Press ", the action "jump" and the text " now".
        found.push_back({kind, text.substr(open + 2, close - open - 2)});
        text.remove_prefix(close + 1);
    }
    return found;
}

// Between two parts of a text whose middle is gone.
void close_gap(std::string& before, std::string& after) {
    // "Open (" and ")" lose the brackets, and the space after "Open" goes below.
    if (before.ends_with('(') && after.starts_with(')')) {
        before.pop_back();
        after.erase(0, 1);
    }
    // True when a word follows directly; the space before the gap is then needed. In "Press " and
    // " now" one of the two spaces has to go.
    const bool goes_on = !after.empty() && std::string_view(" .,)").find(after.front()) == std::string_view::npos;
    if (before.empty()) after.erase(0, after.find_first_not_of(' '));
    while (!goes_on && before.ends_with(' ')) before.pop_back();
    // "(Click, " and ")" have become "(Click," by now and end as "(Click)".
    if (before.ends_with(',') && after.starts_with(')')) before.pop_back();
}

// Puts `shown` of each token in its place. Where that is nothing, no gap is left, nor empty brackets.
template <class Shown> std::string with_tokens(std::string_view text, const Shown& shown) {
    std::string words;
    bool gap = false;
    for (const Segment& segment : segments(text)) {
        std::string now = segment.kind == Segment::TEXT ? std::string(segment.text) : shown(segment);
        if (now.empty()) {
            gap = true;
            continue;
        }
        // Several empty tokens in a row make one gap, closed when the next words are known.
        if (std::exchange(gap, false)) close_gap(words, now);
        words += now;
    }
    std::string end;
    // A text that ends in a gap has nothing to follow, but its trailing spaces still go.
    if (gap) close_gap(words, end);
    return words;
}

// What a mouse does, and how a thumb and a pad do the same. Of a pad's action the player reads the button.
constexpr struct {
    // The phrases are in lower case, as worded searches a lowered copy. Longer ones stand before
    // those they contain: with "click" first, "double-click" would never be found whole.
    std::string_view mouse, thumb, pad;
} GESTURES[] = {
    {"right-click menu", "menu", "menu"},
    {"right-click", "hold", "gp_context"},
    {"double-click", "double-tap", "gp_secondary"},
    {"clicking", "tapping", "choosing"},
    {"click", "tap", "gp_confirm"},
    {"\npad: right stick · rt / lt", "", ""}, // stands below the next two for whoever has keys
    {"drag: orbit", "drag: orbit", "right stick: orbit"},
    {"wheel: zoom", "spread: zoom", "RT / LT: zoom"},
    {"mouse wheel up", "spread", "D-pad up"},
    {"mouse wheel down", "pinch", "D-pad down"},
    {"wheel", "spread", "D-pad"},
};

} // namespace

void Controls::rich(RichText& label, std::string_view text, double height, InputDevice device) {
    if (height <= 0) height = label.look(SizeItem::NORMAL_FONT) + 5;
    label.clear();
    for (const Segment& segment : segments(text)) {
        // Unlike with_tokens, this leaves the spaces around a missing picture. A text from shown
        // has them closed already.
        if (segment.kind == Segment::TEXT) {
            label.append(segment.text);
            continue;
        }
        const std::string name(segment.text);
        const KeyPicture picture =
            segment.kind == Segment::ACTION ? glyph(name, height, device) : compose(std::span(&name, 1), height);
        if (picture) label.append_image(picture.image, height);
    }
}

std::string Controls::plain(std::string_view text) {
    std::string words = replaced(with_tokens(text, [](const Segment&) { return ""; }), "()", "");
    while (words.find("  ") != words.npos) words = replaced(std::move(words), "  ", " ");
    // The loop above runs until no pair is left, since one pass turns four spaces into two.
    words = replaced(std::move(words), " .", ".");
    return trimmed(replaced(std::move(words), " ,", ","));
}

std::string Controls::shown(std::string_view text) {
    return with_tokens(text, [this](const Segment& token) {
        const bool missing = token.kind == Segment::ACTION && glyph_names(token.text).empty();
        // Writes the token back as it was, so the result can still go to rich. Glyph tokens are
        // kept unchecked.
        return missing ? "" : strf("{%c%s}", token.kind == Segment::ACTION ? '@' : '#', token.text);
    });
}

std::string Controls::spelled(std::string_view text) {
    return with_tokens(worded(text), [this](const Segment& token) {
        return token.kind == Segment::ACTION ? spelled_key(token.text) : glyph_text(token.text);
    });
}

bool Controls::has_tokens(std::string_view text) {
    return text.find("{@") != text.npos || text.find("{#") != text.npos;
}

std::string Controls::worded(std::string_view text) const {
    std::string words(text);
    if (has_keys()) return words;
    // Shortcuts mean nothing without a keyboard: "Save (Ctrl+S) now" becomes "Save now".
    for (size_t at; (at = words.find(" (Ctrl+")) != words.npos;) words.erase(at, words.find(')', at) + 1 - at);
    const bool thumb = device() == InputDevice::TOUCH;
    for (const auto& [mouse, by_thumb, by_pad] : GESTURES) {
        // A place found in the lowered copy is used in words itself, so both must have the same
        // length.
        for (size_t at = 0; (at = to_lower(words).find(mouse, at)) != words.npos;) {
            std::string now(thumb ? by_thumb : by_pad);
            if (now.starts_with("gp_")) {
                const std::string_view behind = std::string_view(words).substr(at + mouse.size());
                // "click the chest" becomes "press A on the chest" if A is bound, but "click to
                // open" becomes "press A to open".
                const bool on_something =
                    behind.starts_with(' ') && !behind.starts_with(" to ") && !behind.starts_with(" again");
                now = strf("press %s%s", button_name(by_pad), on_something ? " on" : "");
            }
            // Only the phrase that starts with a line break has an empty replacement, and that is
            // no capital, so front always has a letter.
            if (std::isupper(words[at])) now.front() = static_cast<char>(std::toupper(now.front()));
            words.replace(at, mouse.size(), now);
            // Steps over what was put in. On touch "drag: orbit" stands for itself and would be
            // found forever.
            at += now.size();
        }
    }
    return words;
}

void Controls::prompt_label(Label& label, std::string_view text) {
    // Keeps one entry for a label, or _refresh would also write its former text.
    std::erase_if(_wordings, [&](const Wording& wording) { return wording.label.get() == &label; });
    _wordings.push_back({&label, std::string(text)});
    label.set_text(spelled(text));
}

void Controls::prompt_button(Button& button, std::string_view id, double height) {
    std::erase_if(_prompts, [&](const Prompt& prompt) { return prompt.button.get() == &button; });
    _prompts.push_back({&button, std::string(id), height});
    _show(_prompts.back());
}

void Controls::_show(const Prompt& prompt) {
    const KeyPicture picture = glyph(prompt.id, prompt.height);
    // The button must still exist; _refresh drops the entries of those that are gone before it
    // comes here.
    prompt.button->set_icon(picture.image, picture.size);
}

void Controls::_refresh() {
    std::erase_if(_prompts, [](const Prompt& prompt) { return !prompt.button; });
    for (const Prompt& prompt : _prompts) _show(prompt);
    std::erase_if(_wordings, [](const Wording& wording) { return !wording.label; });
    for (const Wording& wording : _wordings) wording.label->set_text(spelled(wording.text));
    // Comes last, so listeners find labels and buttons already changed.
    changed.emit();
}

void Controls::menu_item(PopupMenu& menu, std::string_view text, int id) {
    KeyPicture icon;
    for (const Segment& segment : segments(text))
        if (segment.kind == Segment::ACTION && !icon) icon = glyph(segment.text, 16);
    menu.add_item(plain(text), id, icon.image);
}

} // namespace kt
