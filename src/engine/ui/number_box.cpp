/*
 * Joins a text field and a pair of step buttons into one number that keeps to a range and a step.
 * Typing, keys, clicks and the wheel change the number through _set, which rounds it, stores it,
 * rewrites the field and then signals. A step first takes over what stands in the field, so it
 * counts from the number in sight. While the field is edited, or keeps text that is no number, the
 * stored value and the field may differ.
 */
#include "engine/ui/number_box.h"

#include <charconv>
#include <cmath>

#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "engine/ui/drag_threshold.h"

namespace kt {

static constexpr double ARROWS = 18, THUMB = 60;
static constexpr double MOST_TYPED = 1e15; // up to there every whole number is exact
static constexpr double GROWTH = 1.1; // of the steps that a pad repeats
static constexpr double LARGEST_STEP = 0.05; // of the range

// Where the box is made as high as a thumb needs it, a minus and a plus stand side by side.
static bool suits_thumbs(const NumberBox& box) { return box.custom_minimum().y >= THUMB; }
static double steps_width(const NumberBox& box) { return suits_thumbs(box) ? 2 * THUMB : ARROWS; }

NumberBox::NumberBox(double least, double most, double step)
    : _field(&add<TextField>()), _range{least, most, step}, _value(least) {
    _container = true;
    _field->selects_on_focus = true;
    _field->submitted.connect(this, [this](const std::string&) { _take_typed(); });
    // What was typed is taken before _show rewrites the field, or it would be lost. The selection
    // comes last because _show replaces the text.
    _field->editing_changed.connect(this, [this](bool on) {
        if (!on) _take_typed();
        if (!_unread()) _show();
        if (on) _field->select_all();
    });
    _field->key_input.connect(this, [this](InputEvent& event) {
        const bool up = Actions::matches(event, "ui_up");
        if (!_field->editing() || !event.pressed || !(up || Actions::matches(event, "ui_down"))) return;
        _take_typed();
        // Keys repeat quickly by themselves, and whoever has them can type the number.
        _repeats = event.repeat && event.kind == InputKind::ACTION ? _repeats + 1 : 0;
        // At most a twentieth of the range at once, but no less than one step. From 0 to 100 by 1
        // that is 5, reached at the 17th repeat, as 1.1^17 is about 5.05. Rounding to the step
        // hides the early growth: the fifth repeat, 1.61, is the first to move by 2.
        const double largest = std::max(1.0, LARGEST_STEP * (_range.most - _range.least) / _range.step);
        _step((up ? 1 : -1) * std::min(std::pow(GROWTH, _repeats), largest));
        _field->select_all();
        event.use();
    });
    _show();
}

void NumberBox::set_range(double least, double most, double step) {
    _range = {least, most, step};
    if (!_is_typed()) set_value(_value); // what is being typed is held to it once it counts
}

void NumberBox::set_most(double most) {
    // Asked before set_range overwrites the old end. With an end raised from 100 to 150, a value
    // of 100 follows to 150 and one of 40 stays.
    const bool was_most = _value >= _range.most && !_is_typed();
    set_range(_range.least, most, _range.step);
    if (was_most) set_value(most);
}

void NumberBox::set_prefix(std::string prefix) {
    _prefix = std::move(prefix);
    _show();
}

void NumberBox::set_value(double value) { _set(value, _range.most); }

// A number that was typed beyond the range isn't thrown back into it by a step.
void NumberBox::_step(double steps) { _set(_value + steps * _range.step, std::max(_value, _range.most)); }

// The upper end is handed in because callers differ in it. After 150 was typed into a box up to
// 100 that takes more, a step up stays at 150 and a step down gives 149.
void NumberBox::_set(double value, double most) {
    value = NumberRange{_range.least, most, _range.step}.nearest(value);
    // _unread looks at the field, so it has to be asked before _show replaces the text. A number
    // that takes the place of unreadable text is signalled even if the value is the same.
    const bool other = value != _value || _unread();
    _value = value;
    _show();
    if (other) changed(value);
}

void NumberBox::_show() {
    // As many decimals as the step has.
    int decimals = 0;
    // A step of 0.25 becomes 2.5 and then 25, which is whole, so two decimals are shown. The
    // tolerance absorbs binary rounding, and four decimals are the limit.
    for (double step = _range.step; decimals < 4 && std::abs(step - std::round(step)) > 1e-6; step *= 10) ++decimals;
    const std::string number = strf("%." + std::to_string(decimals) + "f", _value);
    _field->set_text(_field->editing() ? number : _prefix + number);
}

std::optional<double> read_number(std::string_view written, bool whole) {
    std::string text = to_lower(written);
    for (const char* blank : {" ", "\u00A0", "\u2009", "\u202F", "'", "\u2019"}) text = replaced(text, blank, "");
    const char unit = text.empty() ? ' ' : text.back();
    const double times = unit == 'k' ? 1e3 : unit == 'm' ? 1e6 : unit == 'b' ? 1e9 : 1;
    if (times > 1) text.pop_back();

    // 1.250,50 has its last mark once, after another kind, so the dot goes and 1250.50 remains.
    // 1,250,000 repeats its mark with three digits behind the last, so all marks go. A lone mark
    // parts thousands only with one to three characters before it and no leading 0: 1,250 is 1250,
    // but 0,250 is 0.25.
    if (const size_t mark = text.find_last_of(".,"); mark != text.npos) {
        const bool several = text.find(text[mark]) < mark; // 1,250,000
        const bool only = text.find_first_of(".,") == mark && mark > 0 && mark < 4 && text[0] != '0';
        const bool parts = text[mark] == ',' || (whole && times == 1); // 1,250 and, where no decimals are meant, 1.250
        const bool thousands = text.size() - mark == 4 && (several || (only && parts));
        if (several && !thousands) return {};
        const std::string before = replaced(replaced(text.substr(0, mark), ",", ""), ".", "");
        text = before + (thousands ? "" : ".") + text.substr(mark + 1);
    }
    if (text.find_first_not_of("-.0123456789") != text.npos) return {}; // "1e5" is a slip of the finger
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be used up: 1-2 passes the check of characters but stops at the second
    // sign, and gives nothing. So does an empty text.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value * times;
}

std::optional<double> NumberBox::_read() const {
    std::string_view typed = _field->text();
    // Outside editing the field shows the prefix too, which would make the number unreadable.
    if (typed.starts_with(_prefix)) typed.remove_prefix(_prefix.size());
    return read_number(typed, _range.step >= 1);
}

bool NumberBox::_unread() const { return keeps_unread && !_read(); }
bool NumberBox::_is_typed() const { return _field->editing() || _unread(); }

double NumberBox::_most_typed() const { return takes_more ? MOST_TYPED : _range.most; }

double NumberBox::typed() const {
    // The field is read outside editing as well if it may keep text that is no number. Nothing is
    // stored or signalled here.
    if (!_field->editing() && !keeps_unread) return _value;
    const auto number = _read();
    if (!number) return keeps_unread ? 0 : _value;
    return NumberRange{_range.least, _most_typed(), _range.step}.nearest(*number);
}

void NumberBox::_take_typed() {
    if (const auto number = _read())
        _set(*number, _most_typed());
    else if (!keeps_unread)
        _show();
}

// The number keeps its room beside large steps.
Vec2 NumberBox::content_minimum() const {
    const Vec2 field = _field->minimum_size();
    // The custom width counts with the small arrows. If 100 is asked for and the field needs less
    // than 82, the box is 100 wide with arrows, but 82 + 120 = 202 with thumb steps.
    return {std::max(field.x, custom_minimum().x - ARROWS) + steps_width(*this), field.y};
}

void NumberBox::arrange() { place(*_field, {0, 0, rect().w - steps_width(*this), rect().h}); }

void NumberBox::draw(Canvas& canvas) {
    const double steps = steps_width(*this), left = rect().w - steps, height = rect().h;
    const FlatStyle& face = look(disabled() ? StyleItem::DISABLED : StyleItem::NORMAL);
    const Color& color = look(disabled() ? ColorItem::TEXT_DISABLED : ColorItem::TEXT);
    if (suits_thumbs(*this)) {
        for (const double x : {left, left + THUMB}) {
            canvas.style({x, 0, THUMB, height}, face);
            canvas.rect({x + THUMB / 2 - 7, height / 2 - 1, 14, 2}, color);
        }
        // Both squares already have a horizontal bar, and this upright one turns the right one
        // into a plus.
        return canvas.rect({left + 1.5 * THUMB - 1, height / 2 - 7, 2, 14}, color);
    }
    canvas.style({left - 1, 0, steps + 1, height}, face);
    const double x = left + steps / 2 - 0.5;
    for (const int way : {-1, 1}) {
        const double y = height / 2 + way * 3;
        const Vec2 arrow[] = {{x - 3.5, y}, {x + 3.5, y}, {x, y + way * 4}};
        canvas.polygon(arrow, color);
    }
}

void NumberBox::control_input(InputEvent& event) {
    const bool up = event.button == MouseButton::WHEEL_UP;
    if (!is_click(event, event.button)) return;
    // Left before the event is used, so that the wheel stays free for others.
    if (event.is_wheel() && !_field->editing()) return; // a list that scrolls by must not change it
    if (!event.is_wheel() && event.button != MouseButton::LEFT) return;
    event.use();
    _take_typed();
    const bool upper = event.position.y < rect().h / 2, right = event.position.x >= rect().w - THUMB;
    const bool more = event.is_wheel() ? up : suits_thumbs(*this) ? right : upper;
    _step(more ? 1 : -1);
}

} // namespace kt
