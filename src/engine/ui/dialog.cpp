/*
 * Builds a modal question out of a title, a scrolling body and a row of buttons, and keeps it
 * centred on the canvas. OK, or Enter in a connected field, goes through `confirm`, which tells
 * `confirmed` and then closes. Closing is only hiding: the `shown_changed` handler does the rest,
 * so it makes no difference who hid the dialog.
 */
#include "engine/ui/dialog.h"

#include "engine/ui/view.h"

namespace kt {

static constexpr double TEXT_WIDTH = 380, BUTTON_WIDTH = 84, PART_OF_CANVAS = 0.9;

Dialog::Dialog(std::string_view title, std::string_view text) {
    _container = true;
    set_always_running(); // a pause would leave it without an answer
    _all = &add<Column>(10);
    _title = &_all->add<Label>(title);
    _scroll = &_all->add<Scroll>();
    _scroll->expand = true;
    _body = &_scroll->add<Column>(8);
    _text = &_body->add<Label>();
    set_text(text);
    _buttons = &_all->add<Row>(8);
    _buttons->pack = Align::END;
    _ok = &_buttons->add<Button>("OK");
    _cancel = &_buttons->add<Button>("Cancel");
    for (Button* button : {_ok, _cancel}) button->set_custom_minimum({BUTTON_WIDTH, 0});
    _ok->pressed.connect(this, [this] { confirm(); });
    _cancel->pressed.connect(this, [this] { close(); });
    // `_open` falls before `hidden` runs, so a `confirm` from a listener does nothing. The `hide`
    // below, before any `open`, tells nobody.
    shown_changed.connect(this, [this](bool on) {
        if (on || !_open) return;
        _open = false;
        hidden();
        if (frees_itself) free_later();
    });
    hide();
}

void Dialog::set_text(std::string_view text) {
    _text->set_text(text);
    _text->set_visible(!text.empty());
}

Button& Dialog::add_button(std::string_view text, std::function<void()> press) {
    auto& button = _buttons->add<Button>(text);
    button.set_custom_minimum({BUTTON_WIDTH, 0});
    button.pressed.connect(this, std::move(press));
    return button;
}

void Dialog::confirm_with(TextField& field) {
    field.submitted.connect(this, [this](const std::string&) { confirm(); });
}

void Dialog::confirm() {
    // Enter in a field gets here without the button, so a disabled OK has to be checked again.
    if (!_open || _ok->disabled()) return;
    confirmed();
    close();
}

void Dialog::open(const Vec2& least) {
    if (!view()) return;
    _title->set_font_size(look(SizeItem::TITLE_FONT));
    _title->set_color(look(ColorItem::TITLE));
    // A long text wraps; a short one takes only the width it needs.
    _text->set_wrap(Wrap::OFF);
    if (_text->minimum_size().x > TEXT_WIDTH) {
        _text->set_custom_minimum({TEXT_WIDTH, 0});
        _text->set_wrap(Wrap::WORDS);
    }
    set_custom_minimum(glm::min(least, view()->canvas_size() * PART_OF_CANVAS));
    view()->open_popup(*this, Popup::MODAL);
    set_grow(Grow::BOTH, Grow::BOTH);
    // The anchors ask for an empty rectangle at the centre, and growing both ways spreads the
    // minimum size around it: 400 wide on a canvas of 1000 stands from 300 to 700.
    set_anchors(0.5, 0.5, 0.5, 0.5);
    set_offsets(0, 0, 0, 0);
    _open = true;
    show();
    (starts_at_cancel || _ok->disabled() ? _cancel : _ok)->grab_focus();
}

Vec2 Dialog::content_minimum() const {
    const Vec2 most = (view() ? view()->canvas_size() : Vec2{1280, 800}) * PART_OF_CANVAS;
    Vec2 least = _all->minimum_size() + look(StyleItem::NORMAL).margin.sum();
    // Asks for the body's full height in place of the scroll's own: 120 in all with a scroll of 20
    // and a body of 300 makes 400. Past the cap, the scroll gets less than its content.
    least.y += _body->minimum_size().y - _scroll->minimum_size().y;
    return glm::min(least, most);
}

void Dialog::arrange() { fill_with_children(look(StyleItem::NORMAL).margin); }

void Dialog::draw(Canvas& canvas) { canvas.style(own_rect(), look(StyleItem::NORMAL)); }

void Dialog::control_input(InputEvent& event) {
    if (event.kind != InputKind::ACTION || event.text != "ui_cancel") return;
    event.use();
    close();
}

} // namespace kt
