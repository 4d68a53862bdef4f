#pragma once

#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"

namespace kt {

// A question in the middle of the view. While it is open nothing else gets mouse, keys or focus. Escape cancels. It
// frees itself after it was hidden.
class Dialog : public Control {
public:
    explicit Dialog(std::string_view title, std::string_view text = "");

    Column& body() { return *_body; } // own content, below the text
    void set_title(std::string_view title) { _title->set_text(title); }
    void set_text(std::string_view text);
    Button& ok_button() { return *_ok; }
    Button& cancel_button() { return *_cancel; } // hide it where there is nothing to cancel
    // To the right of the two. It closes nothing by itself.
    Button& add_button(std::string_view text, std::function<void()> press);
    void confirm_with(TextField& field); // Enter in there is OK

    // At least this large and at most 9 tenths of the canvas.
    void open(const Vec2& least = {280, 0});
    void close() { hide(); }
    bool frees_itself = true;
    bool starts_at_cancel = false; // where OK can't be undone: "Cancel" has the focus first
    Signal<> confirmed; // before it hides
    Signal<> hidden; // whichever way it was closed

    ControlKind kind() const override { return ControlKind::DIALOG; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;

    virtual void confirm();

private:
    Column* _all;
    Label* _title;
    Scroll* _scroll;
    Column* _body;
    Label* _text;
    Row* _buttons;
    Button* _ok;
    Button* _cancel;
    bool _open = false;
};

} // namespace kt
