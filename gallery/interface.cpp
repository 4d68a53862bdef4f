#include "engine/ui/dialog.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"
#include "gallery/interface_page.h"

namespace kt {

static void draw_interface(Gallery& gallery) {
    View& view = gallery.app.view();
    auto& canvas = view.root().add<Control>();
    canvas.fill_parent();
    InterfacePage page(canvas);
    const auto point = [&](const Vec2& at, MouseButton button = MouseButton::NONE, bool pressed = false) {
        InputEvent event{.kind = InputKind::MOUSE_MOTION};
        event.canvas = at;
        gallery.app.send(event);
        if (button == MouseButton::NONE) return;
        event.kind = InputKind::MOUSE_BUTTON;
        event.button = button;
        event.pressed = pressed;
        gallery.app.send(event);
    };
    for (const double scale : {1.0, 1.6}) {
        const std::string end = scale > 1 ? "_large" : "";
        gallery.resize(static_cast<int>(1280 * scale), static_cast<int>(800 * scale), scale);
        gallery.run(0.1);
        page.field->grab_focus();
        point(page.hovered->canvas_rect().center());
        gallery.run(0.1);
        gallery.save("interface" + end);

        point(page.pressed->canvas_rect().center(), MouseButton::LEFT, true);
        gallery.run(0.1);
        gallery.save("interface_pressed" + end);
        point({1, 1}, MouseButton::LEFT, false);

        page.menu->open({420, 300});
        point(page.menu->to_canvas(page.menu->item_rect(5).center()));
        gallery.run(0.1);
        gallery.save("interface_menu" + end);
        page.menu->close();

        auto& dialog = canvas.add<Dialog>("Delete this character?", "Its save file goes with it. That can't be undone, "
                                                                    "and nobody will bring back the ships.");
        dialog.open();
        gallery.run(0.1);
        gallery.save("interface_dialog" + end);
        dialog.close();
    }
}

static const GalleryTopic INTERFACE{"interface", "every control in every state, at two scales", draw_interface};

} // namespace kt
