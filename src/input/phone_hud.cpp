/*
 * Reshapes the HUD for a phone. ready() enlarges the controls that exist and then listens to the
 * tree for new ones, place() anchors the overview and the panels below it, and apply_panels()
 * hides what is not wanted. Docking ties the last two together: without the overview the panels
 * move up, so apply_panels() calls place() again when that state changes.
 */
#include "input/phone_hud.h"

#include "core/game.h"
#include "engine/scene/tree.h"
#include "engine/ui/column_list.h"
#include "hud/hud.h"
#include "hud/location_panel.h"
#include "hud/overview.h"
#include "hud/selected_panel.h"
#include "hud/target_strip.h"
#include "hud/window_bar.h"
#include "input/phone_layout.h"
#include "input/phone_look.h"
#include "input/phone_shell.h"

namespace kt {

static constexpr double LEAST_FONT = 15;
static constexpr double OVERVIEW_SHARE = 0.45; // of the view, down to where the overview reaches at least

// For eyes and thumbs. Over space there is less room than in a window.
static void enlarge(Control& control, const Hud& hud) {
    constexpr double ROW_GAP = 28;
    const auto holds = [&](const Control* panel) { return control.is_inside(*panel); };
    const bool over_space = std::ranges::any_of(hud.hud_panels, holds) || holds(hud.winbar->panel);
    // The larger value wins for width and height separately. A button with a custom minimum of 80
    // x 30 gets 80 x 68 in a window and 80 x 48 over space, where the width is left alone.
    const Vec2 least = over_space ? Vec2(0, 48) : Vec2(56, 68);
    control.raise_font_sizes(LEAST_FONT);
    switch (control.kind()) {
    case ControlKind::BUTTON:
    case ControlKind::OPTION_LIST:
    case ControlKind::CHECK_BOX:
    case ControlKind::TEXT_FIELD:
    case ControlKind::NUMBER_BOX:
    case ControlKind::TAB_BAR: control.set_custom_minimum(glm::max(control.custom_minimum(), least)); break;
    case ControlKind::ROW_LIST:
    case ControlKind::COLUMN_LIST:
    case ControlKind::MENU: control.set_look(SizeItem::GAP_Y, ROW_GAP); break;
    default: break;
    }
}

PhoneHud::PhoneHud(PhoneShell& shell) : _shell(shell) {}

void PhoneHud::ready() {
    // The signal below only reports nodes that enter from now on, so what is already in the HUD is
    // handled here.
    _enlarge_all(*_shell.hud());
    make_dense(*_shell.hud()->winbar->panel);
    tree()->node_entered.connect(this, [this](Node& node) {
        auto* control = node.as<Control>();
        if (!control || !_shell.hud() || !control->is_inside(*_shell.hud())) return;
        // Only the first control of a batch queues the call; later ones just join the list. A
        // window with fifty controls thus costs one deferred pass.
        if (_entered.empty())
            call_later([this] {
                // The list is emptied before the loop, so a control that enters meanwhile starts a
                // new batch instead of growing the vector being walked.
                for (const Ref<Control>& entered : std::exchange(_entered, {}))
                    if (entered) enlarge(*entered, *_shell.hud());
            });
        _entered.emplace_back(control);
    });
}

void PhoneHud::_enlarge_all(Node& node) {
    if (auto* control = node.as<Control>()) enlarge(*control, *_shell.hud());
    for (const auto& child : node.children()) _enlarge_all(*child);
}

void PhoneHud::place() {
    Hud& hud = *_shell.hud();
    const PhoneLayout& layout = _shell.place();
    const double scale = _shell.settings.scale;
    // From layout units to pixels, then relative to the game's view, then to HUD units. With a
    // button bottom of 40, 2 pixels per unit, a view starting at 20 and a scale of 1.5, this is
    // (80 - 20) / 1.5 = 40.
    const double top = (layout.overview_button.bottom() * layout.pixels - layout.game.y) / scale;
    // On a HUD 600 high this is 270. On one only 200 high the share would be 90, so top + 120 wins
    // and the overview keeps a usable height.
    const double bottom = std::max(top + 120, OVERVIEW_SHARE * hud.size().y);
    hud.overview->set_anchor_spec({.anchors = {0, 0, 1, 0}, .offsets = {34, top + 4, -6, bottom}});
    hud.target_wrap->set_anchor_spec(
        {.anchors = {0.5, 1, 0.5, 1}, .offsets = {-20, -8, 20, -8}, .grow_x = Grow::BOTH, .grow_y = Grow::BEGIN});
    // What the player also wants to see stands side by side below the overview, or where it would be.
    const double below = (_shell.inner_game->docked ? top : bottom) + 4;
    if (!hud.placed("selected")) hud.selection->set_anchor_spec({.anchors = 0, .offsets = {34, below, 407, below}});
    if (!hud.placed("info")) hud.location->set_anchor_spec({.anchors = 0, .offsets = {411, below, 714, below}});
    if (const Ref<Control> local = hud.draggables.get("local"); local && !hud.placed("local")) {
        // Held from below, as the HUD has a place of its own for it when it hangs from the top.
        const double info = _shell.settings.hidden.contains("info") ? 0 : hud.location->minimum_size().y + 4;
        // The anchor is the lower edge, so the offset is negative. With `below` at 274, an info
        // panel 100 high and a HUD 600 high: 274 + 104 - 600 = -222.
        const double y = below + info - hud.size().y;
        local->set_anchor_spec({.anchors = {0, 1, 0, 1}, .offsets = {411, y, 714, y}});
    }
    // The list's look is set on the first call only. Whatever must follow a change of layout
    // belongs above this line.
    if (std::exchange(_list_styled, true)) return;
    ColumnList& list = *hud.overview_tree;
    list.set_look(SizeItem::GAP_Y, 20);
    list.set_look(SizeItem::FONT, 16);
    list.set_look(SizeItem::TITLE_FONT, 14);
    list.set_column(0, {.title = "Distance", .least = 96});
}

void PhoneHud::apply_panels() {
    Hud& hud = *_shell.hud();
    const bool docked = _shell.inner_game->docked;
    const PhoneSettings::Names& hidden = _shell.settings.hidden;
    for (const auto& [key, panel] : hud.draggables) {
        if (!panel || !panel->visible()) continue;
        if (key == "ship" || (key == "overview" && docked) || hidden.contains(key)) panel->hide();
    }
    // The loop only hides, so the overview has to be brought back here after undocking.
    if (!docked && !hidden.contains("overview")) hud.overview->show();
    if (std::exchange(_was_docked, docked) != docked) place();
}

void PhoneHud::tidy_up() {
    Hud& hud = *_shell.hud();
    // Both calls are toggles, so the state is checked first; otherwise a second tidy_up() would
    // undo the first.
    if (!hud.winbar->collapsed) hud.winbar->toggle_collapsed();
    if (!_shell.settings.hidden.contains("local")) _shell.toggle_panel("local");
}

} // namespace kt
