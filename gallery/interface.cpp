/*
 * Photographs the interface's controls without a game, at a scale of 1 and of 1.6. For each scale
 * it saves a sample page, a sheet of control states, an open menu and a dialog, with the pointer
 * moved by events sent to the app. The app has a single pointer, focus and view, so each step has
 * to undo what it did before the next picture is taken.
 */
#include "engine/ui/dialog.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"
#include "gallery/interface_page.h"

namespace kt {

namespace {

// The pointer is always moved first, so that a press or release lands on what lies at that place.
// Without a button it ends there, and this is a plain hover.
void point(App& app, const Vec2& at, MouseButton button = MouseButton::NONE, bool pressed = false) {
    InputEvent event{.kind = InputKind::MOUSE_MOTION};
    event.canvas = at;
    app.send(event);
    if (button == MouseButton::NONE) return;
    event.kind = InputKind::MOUSE_BUTTON;
    event.button = button;
    event.pressed = pressed;
    app.send(event);
}

// A kind is a name and a way to make one. The maker is called once for each of the five states, so
// it must add a new control to the parent each time and return that one.
struct Kind {
    const char* name;
    Control& (*make)(Control& parent);
    // The middle suits most kinds. Others name the part that reacts: {0.95, 0.3} in a box of 100
    // by 20 means 95 across and 6 down.
    Vec2 at{0.5, 0.5}; // where the pointer goes, as parts of its size
};

const Kind KINDS[] = {
    {"Button", [](Control& in) -> Control& { return in.add<Button>("Undock"); }},
    {"Toggle that is on",
     [](Control& in) -> Control& {
         auto& toggle = in.add<Button>("Mid slots");
         toggle.set_toggles(true);
         toggle.set_on_quietly(true);
         return toggle;
     }},
    {"Flat button",
     [](Control& in) -> Control& {
         auto& flat = in.add<Button>("Details");
         flat.set_flat(true);
         return flat;
     }},
    {"Link", [](Control& in) -> Control& { return in.add<LinkButton>("Kedar IV"); }},
    {"Check box", [](Control& in) -> Control& { return in.add<CheckBox>("Show wrecks", true); }},
    {"Option list",
     [](Control& in) -> Control& {
         return in.add<OptionList>(std::vector<std::string>{"Sort: type", "Sort: name"});
     }},
    {"Slider",
     [](Control& in) -> Control& {
         auto& slider = in.add<Slider>();
         slider.set_value(0.5);
         return slider;
     }},
    {"Number box", [](Control& in) -> Control& { return in.add<NumberBox>(0, 100, 0.5); }, {0.95, 0.3}},
    {"Text field", [](Control& in) -> Control& { return in.add<TextField>("Blackfin Corsair"); }},
    {"Tab bar",
     [](Control& in) -> Control& {
         auto& bar = in.add<TabBar>();
         for (const char* title : {"All", "Ships", "Ores"}) bar.add_tab(title);
         return bar;
     }},
    {"List",
     [](Control& in) -> Control& {
         auto& list = in.add<RowList>();
         for (const char* pilot : {"Mira Oseko", "Jon Vale", "Tess Arden", "Ivo Brandt"}) list.add_row(pilot);
         list.select(list.next_row(nullptr, 1));
         list.set_custom_minimum({0, 73});
         return list;
     }},
    {"List with columns",
     [](Control& in) -> Control& {
         auto& list = in.add<ColumnList>(2);
         list.set_column(0, {.title = "Distance", .least = 70});
         list.set_column(1, {.title = "Name", .expand = 1, .clips = true});
         for (const char* name : {"Kedar IV", "Ferrite"}) {
             ListRow& row = list.add_row();
             row.set_text(0, "14 km");
             row.set_text(1, name);
             // Selects the row of "Kedar IV", the one name with that initial, so the list shows a
             // selected row beside a plain one.
             if (name[0] == 'K') list.select(&row);
         }
         list.set_custom_minimum({0, 66});
         return list;
     },
     {0.5, 0.8}},
    {"Scroll bar",
     [](Control& in) -> Control& {
         auto& scroll = in.add<Scroll>();
         scroll.add<Label>("Every line\nof a text that\nis longer than\nits window");
         // The height is held below that of the four lines, as there is nothing to scroll
         // otherwise.
         scroll.set_custom_minimum({0, 54});
         return scroll;
     },
     {0.97, 0.2}},
};

// Every kind of control in each of its states. There is one pointer and one focus, so those states are photographed one
// after the other.
Image state_sheet(Gallery& gallery, Control& canvas) {
    // Draws a grid of all kinds, captures it once at rest, and then pastes the states that need
    // the pointer or the focus over their cells, one at a time.
    App& app = gallery.app;
    auto& page = canvas.add<ColorRect>(Color(0.03, 0.05, 0.07));
    page.fill_parent();
    auto& grid = page.add<Grid>(6, 24, 14);
    grid.fill_parent(20);
    // The first title is empty and stands above the names. It doesn't expand, so the five columns
    // of states share the rest of the width.
    for (const char* title : {"", "normal", "pointed at", "pressed", "with the focus", "disabled"})
        grid.add<Label>(title, 12, Color(0.45, 0.8, 0.95)).expand = title[0] != 0;
    // Holds a reference to a control of the page, so it may be used only until the page is removed
    // at the end.
    struct Shot {
        Control& control;
        Vec2 at;
        int state;
    };
    std::vector<Shot> shots;
    for (const Kind& kind : KINDS) {
        grid.add<Label>(kind.name);
        for (int state = 0; state < 5; ++state) {
            Control& control = kind.make(grid);
            control.align = Align::CENTER;
            control.set_disabled(state == 4);
            // State 0 is normal and 4 is disabled, and both are already right in the first
            // capture. Only 1 to 3, pointed at, pressed and focused, have to be acted out.
            if (state > 0 && state < 4) shots.push_back({control, kind.at, state});
        }
    }
    // The controls get their places only when a frame passes, and canvas_rect below relies on
    // them.
    gallery.run(0);
    Image sheet = app.capture();
    // A spot in the page's empty border of 20, where the pointer touches no control.
    const Vec2 away{2, 2};
    for (const Shot& shot : shots) {
        const Rect area = shot.control.canvas_rect();
        const Vec2 at = area.position() + area.size() * shot.at;
        if (shot.state == 1) point(app, at);
        if (shot.state == 2) point(app, at, MouseButton::LEFT, true);
        if (shot.state == 3) {
            // A control made of parts may not take the focus itself. Then its first inner control
            // gets it, unless it has none.
            const bool outer = shot.control.focus_mode != FocusMode::NONE || shot.control.controls().empty();
            (outer ? shot.control : *shot.control.controls().front()).grab_focus();
        }
        gallery.run(0);
        // The cut reaches 2 beyond the control on all sides, to take in a frame drawn around it.
        // It is rounded outward to whole pixels: at a scale of 1.6 a left edge of 100 gives 156.8
        // and so 156, and a width of 40 gives 70.4 and so 71.
        const Vec2 from = glm::floor(app.view().to_pixel(area.position() - 2.0)),
                   size = glm::ceil(app.view().to_pixel(area.size() + 4.0));
        const int x = static_cast<int>(from.x), y = static_cast<int>(from.y);
        sheet.blend(app.capture().cropped(x, y, static_cast<int>(size.x), static_cast<int>(size.y)), x, y);
        // The pointer leaves before the button is let go, so that the release doesn't land on the
        // control and count as a click. For the other states this only moves the pointer away.
        point(app, away, shot.state == 2 ? MouseButton::LEFT : MouseButton::NONE, false);
        gallery.run(0);
        // The focus is cleared too, or the next shot would be taken with the last one still
        // marked.
        app.view().set_focus(nullptr);
    }
    page.remove();
    return sheet;
}

void draw_interface(Gallery& gallery) {
    App& app = gallery.app;
    auto& canvas = app.view().root().add<Control>();
    canvas.fill_parent();
    InterfacePage page(canvas);
    for (const double scale : {1.0, 1.6}) {
        const std::string end = scale > 1 ? "_large" : "";
        // The window grows with the scale, to 2048 by 1280 at 1.6, so the layout keeps its 1280 by
        // 800 units and only gets finer.
        gallery.resize(static_cast<int>(1280 * scale), static_cast<int>(800 * scale), scale);
        page.inner->set_scale(scale);
        gallery.run(0.1);
        // The page has had a frame to settle, so the place of cut is known. The pointer then rests
        // on it for 0.6 seconds before the picture.
        point(app, page.cut->canvas_rect().center());
        gallery.run(0.6);
        gallery.save("interface" + end);
        gallery.save("interface_states" + end, state_sheet(gallery, canvas));

        page.menu->open({420, 300});
        // The item's rectangle is in the menu's own coordinates, so its centre is converted to
        // those of the canvas, which point expects.
        point(app, page.menu->to_canvas(page.menu->item_rect(5).center()));
        gallery.run(0.1);
        gallery.save("interface_menu" + end);
        // The menu is closed before the dialog opens, so the dialog is photographed alone.
        page.menu->close();

        auto& dialog = canvas.add<Dialog>("Delete this character?", "Its save file goes with it. That can't be undone, "
                                                                    "and nobody will bring back the ships.");
        dialog.open();
        gallery.run(0.1);
        gallery.save("interface_dialog" + end);
        dialog.close();
    }
}

const GalleryTopic INTERFACE{"interface", "every control in every state, at two scales", draw_interface};

} // namespace

} // namespace kt
