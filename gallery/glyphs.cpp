// Every picture of a key or button at the sizes in which texts show it, and the texts themselves.

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/flow.h"
#include "engine/ui/image_box.h"
#include "engine/ui/label.h"
#include "engine/ui/margin.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"
#include "screen/keys/controls.h"

namespace kt {

static const Color PANEL(0.03, 0.05, 0.07);

// The folder is found through one picture known to be in it. Cutting four characters removes
// ".png" and leaves the bare name that compose takes. Natural order puts low_2 before low_10,
// where plain sorting would do the opposite.
static std::vector<std::string> all_names() {
    std::vector<std::string> names = list_files(asset_file("assets/input/plus.png").parent_path(), ".png");
    for (std::string& name : names) name.resize(name.size() - 4);
    std::ranges::sort(names, [](const auto& a, const auto& b) { return natural_compare(a, b) < 0; });
    return names;
}

static void draw_glyphs(Gallery& gallery) {
    Controls& controls = gallery.app.services().add<Controls>();
    Control& root = gallery.app.view().root();
    // Starts an empty page by removing what the root held, then returns the column to fill. A
    // column from an earlier call is gone after the next one.
    const auto page = [&]() -> Column& {
        root.remove_children();
        root.add<ColorRect>(PANEL).fill_parent();
        auto& margin = root.add<Margin>(12);
        margin.fill_parent();
        return margin.add<Column>(8);
    };
    const auto names = all_names();
    gallery.resize(960, 1000);
    auto& all = page();
    // All names are repeated at each height, in a flow of their own that wraps at the window's
    // width. The span of one element asks for the picture of a single key rather than a
    // combination.
    for (const double height : {14, 16, 20, 32}) { // on modules, in menus, in texts, and large enough to judge
        auto& flow = all.add<Flow>(6, 6);
        for (const std::string& name : names)
            flow.add<ImageBox>(controls.compose(std::span(&name, 1), height).image, ImageFit::CENTER);
    }
    // A run of no time still lets the new controls be laid out and drawn before the picture is
    // saved.
    gallery.run(0);
    gallery.save("all");

    gallery.resize(640, 360);
    auto& texts = page();
    // The same three texts are written for four devices, which makes 12 labels. The names in
    // braces stay the same, and only the device passed to rich differs.
    for (const auto device : {InputDevice::KEYS, InputDevice::XBOX, InputDevice::PS, InputDevice::DECK}) {
        for (const char* text : {
                 "Stop {@stop}, warp {@warp}, dock or loot {@action}. The first laser fires with {@high_1}.",
                 "Middle slots {@mid_1} to {@mid_8}, low slots {@low_2}; {@tactical} shows the tactical overlay.",
                 "{@walk_fwd}{@walk_left}{@walk_back}{@walk_right} move, {@run} run, {@use} use, {@gp_look_up} look",
             }) {
            auto& label = texts.add<RichText>();
            // The label takes its height from its text, so the column can stack the wrapped lines
            // without cutting them.
            label.set_fits_content(true);
            controls.rich(label, text, 0, device);
        }
    }
    // Buttons get their prompts in another way than texts do: the label is given first, and
    // prompt_button then adds the key for that id.
    auto& row = texts.add<Row>(6);
    for (const char* id : {"stop", "autopilot", "controls", "low_3"})
        controls.prompt_button(row.add<Button>(Controls::label(id)), id);
    gallery.run(0);
    gallery.save("texts");
}

static const GalleryTopic GLYPHS("glyphs", "keys and buttons as texts show them", draw_glyphs);

} // namespace kt
