#include "screen/hud/raid_frame.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/separator.h"
#include "game/game.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/window_layout.h"

namespace kt {

static constexpr double WIDTH = 540, ROOMY = 400, TOP = 64, GAP = 6, LINE_GAP = 4;
static constexpr double SHIP_TOP = 0.42; // of the screen's height: below it flies the player's ship
static constexpr double NAME_SIZE = 12, ALARM_SIZE = 22, NARROW_ALARM_SIZE = 16; // of the font
// Height of the room above the ship: with less than the first a large group loses its names, with less than the second
// three bosses share their lines already, and with less than the third any group is hidden.
static constexpr double TALLEST = 220, TIGHT = 190, LEAST = 120;
static constexpr double OWN_SHIP = 30; // above the middle of the screen: further down the group would lie on the ship
static constexpr size_t FEW_MEMBERS = 6; // more lose their names where there is too little height
static constexpr size_t FEW_BOSSES = 4; // more share their lines, and a narrow phone leaves them out
static constexpr size_t FEWEST_BOSSES = 1; // shown where locked targets leave no room: these have cards of their own
static constexpr double BOSS_LINE = 19; // height
// Least widths of names, as far as they need it. Three columns of them fit between the panels on a screen of 1280.
static constexpr double OWN_NAME = 114, OTHER_NAME = 84;
static constexpr Color WHITE{1, 1, 1}; // of bars, which are tinted
static constexpr Color IMMUNE{0.5, 0.75, 1.0}, FLOWN{1.0, 0.9, 0.55}, HEALTHY{0.45, 1.0, 0.55}, DYING{1.0, 0.3, 0.25};

static Label& add_centered(Node& parent, double size, const Color& color) {
    Label& label = add_label(parent, "", size, color);
    label.set_text_align(Align::CENTER);
    return label;
}

// Larger and brighter than all that stands around it.
static Label& add_alarm(Node& parent) {
    FlatStyle style{.background = {0.8, 0.05, 0.03}};
    style.margin = {8, 3, 8, 4};
    auto& plate = parent.add<Panel>(style);
    plate.mouse = MouseFilter::IGNORE;
    Label& label = add_centered(plate, ALARM_SIZE, WHITE);
    label.set_wrap(Wrap::WORDS);
    return label;
}

static Label& add_name(Node& parent) {
    Label& name = add_label(parent, "", NAME_SIZE);
    name.expand = true;
    name.set_overflow(Overflow::ELLIPSIS);
    return name;
}

static Row& add_row(Node& parent, double gap) {
    auto& row = parent.add<Row>(gap);
    row.mouse = MouseFilter::IGNORE;
    row.expand = true;
    return row;
}

static ProgressBar& add_health(Node& parent, double width, double height) {
    ProgressBar& bar = add_bar(parent, WHITE, width, height);
    bar.align = Align::CENTER;
    return bar;
}

RaidFrame::RaidFrame(Hud& hud)
    : Panel(framed({0.03, 0.045, 0.06, 0.85}, {0.9, 0.6, 0.35, 0.4}, 8)), _hud(hud), _raids(*hud.game->raids) {
    mouse = MouseFilter::IGNORE;
    hide();
    set_grow(Grow::BOTH, Grow::END);
    auto& lines = add<Column>(LINE_GAP);
    _title = &add_centered(lines, 13, Raids::C_RAID);
    _title->set_overflow(Overflow::ELLIPSIS);
    _phase = &add_centered(lines, 14, WHITE);
    _phase->set_wrap(Wrap::WORDS);
    _bosses = &lines.add<Column>(2);
    _boss_row(0);
    _others = &_bosses->add<Grid>(1, 12, 2);
    _above_group = &lines.add<Separator>();
    _group = &lines.add<Grid>(3, 10, 2);
    _danger = &add_alarm(lines);
    for (Control* part : std::initializer_list<Control*>{&lines, _bosses, _others, _group})
        part->mouse = MouseFilter::IGNORE; // space lies behind it, to be clicked and turned
    hud.game->raids->changed.connect(this, [this] { refresh(); });
    // Open windows make room, and have it back afterwards.
    shown_changed.connect(this, [this](bool) { call_later([this] { _hud.window_layout->relayout_open(); }); });
}

void RaidFrame::refresh() {
    set_visible(!_raids.active.empty());
    set_updating(visible());
    if (!visible()) return;
    _find_place(); // at once, or its first picture would be in the corner of the screen
    _show_texts();
    _show_group();
    _show_bosses(_raids.fight ? _raids.fight->bars() : std::vector<BossBar>{});
}

void RaidFrame::update(double) { _find_place(); }

Rect RaidFrame::area_in_fight() const {
    Rect area = rect();
    area.h = std::max(area.h, std::min(_room, TALLEST));
    return area;
}

bool RaidFrame::warns_at(const Rect& area) const {
    return _danger->shown() && _danger->above()->canvas_rect().overlaps(area);
}

// Its height follows from its place. So the place asks only for the height that it always needs, or it would jump.
void RaidFrame::_find_place() {
    const double ship = SHIP_TOP * _hud.size().y;
    const double width = std::min(WIDTH, _hud.window_layout->free_width(ship));
    _narrow = width < ROOMY;
    Rect area{(_hud.size().x - width) / 2, TOP, width, LEAST};
    // The strip of locked targets hangs in the same place, and so does a phone's overview, whose other panels stand below.
    for (const Control* above :
         std::initializer_list<Control*>{_hud.target_strip, _hud.overview, _hud.selection, _hud.location}) {
        const Rect other = above->rect();
        const bool makes_room = _hud.on_phone && (above == _hud.selection || above == _hud.location);
        const bool reaches_down = !_hud.on_phone && above == _hud.overview && other.bottom() > ship; // no room below it
        if (above->shown() && !makes_room && !reaches_down && other.overlaps(area)) area.y = other.bottom() + GAP;
    }
    _room = ship - area.y + spare;
    set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, area.right(), area.y}});
}

void RaidFrame::_show_texts() {
    const std::string_view raid = _raids.raid().name;
    const Fight* fight = _raids.fight.get();
    _title->set_text(fight && fight->title() != raid ? strf("%s  ·  %s", raid, fight->title()) : std::string(raid));
    const bool danger = fight && Fight::alive(_raids.game.player) && fight->danger(*_raids.game.player);
    const bool has_room = _hud.on_phone ? !crowded : _room >= LEAST;
    _title->set_visible(has_room || (_hud.on_phone && !danger));
    _danger->set_font_size(_narrow || crowded ? NARROW_ALARM_SIZE : ALARM_SIZE);
    _danger->above()->set_visible(danger);
    // No window hides a danger, except on a phone, where they fill the screen.
    set_layer(danger && !_hud.on_phone ? HudLayer::MESSAGES : HudLayer::PANELS);
    // Who has to fly out must see the ship.
    const bool brief = _narrow && !_hud.on_phone;
    _danger->set_text(brief ? "Danger: fly away!" : "Your ship is in a danger zone: fly out of it!");
    _phase->set_visible(has_room || !danger);
    if (fight)
        _phase->set_text(fight->phase_text());
    else
        _phase->set_text(_raids.state == RaidState::WON ? "Cleared! Loot the cache, then fly into the exit conduit."
                                                        : "Next: " + _raids.countdown());
}

// ---- the bosses

RaidFrame::BossRow& RaidFrame::_boss_row(size_t index) {
    if (index < _boss_rows.size()) return _boss_rows[index];
    Row& row = add_row(index == 0 ? static_cast<Node&>(*_bosses) : *_others, 8);
    Label& name = add_name(row);
    ProgressBar& bar = add_health(row, 0, 9);
    Label& value = add_label(row, "", 12);
    value.set_custom_minimum({50, 0});
    value.set_text_align(Align::END);
    return _boss_rows.emplace_back(&row, &name, &bar, &value);
}

size_t RaidFrame::_most_bosses(size_t count) const {
    if (_hud.on_phone) return crowded ? FEWEST_BOSSES : _narrow ? FEW_BOSSES : count;
    if (!_narrow && _room >= LEAST) return count;
    const double above = _bosses->canvas_rect().y - canvas_rect().y;
    const double below = _danger->above()->visible() ? _danger->above()->minimum_size().y : 0;
    return std::max(FEWEST_BOSSES, static_cast<size_t>(std::max(0.0, _room - above - below) / BOSS_LINE));
}

void RaidFrame::_show_bosses(std::vector<BossBar> bars) {
    const size_t most = _most_bosses(bars.size());
    if (bars.size() > most) bars.resize(most);
    const bool group_fits = _room > LEAST && (!_narrow || _hud.on_phone || bars.size() < most);
    const bool tight = !_hud.on_phone && _room < TIGHT;
    const bool many = !_narrow && bars.size() > (tight ? FEW_BOSSES / 2 : FEW_BOSSES);
    _bosses->set_visible(!bars.empty());
    _others->columns = many ? 2 : 1;
    for (size_t i = 0; i < std::max(bars.size(), _boss_rows.size()); ++i) {
        const auto& [row, name, bar, value] = _boss_row(i);
        row->set_visible(i < bars.size());
        if (!row->visible()) continue;
        const BossBar& boss = bars[i];
        const bool shares = _narrow || (many && i > 0);
        name->set_text(shares ? boss.name.substr(0, boss.name.find(',')) : boss.name);
        name->set_color(boss.col);
        bar->set_custom_minimum({_narrow ? 50.0 : shares ? 70.0 : 200.0, 9});
        bar->set_value(boss.frac);
        bar->set_tint(boss.immune ? IMMUNE : boss.bar);
        value->set_text(boss.immune ? "IMMUNE" : strf("%d%%", std::ceil(boss.frac * 100)));
    }
    const bool shows_group = group_fits && (_hud.on_phone || _group_ends_above_ship());
    _above_group->set_visible(shows_group);
    _group->set_visible(shows_group);
}

// ---- the group

// The line about danger and many bosses may leave no room for the group.
bool RaidFrame::_group_ends_above_ship() const {
    double height = minimum_size().y;
    if (!_group->visible()) height += _above_group->minimum_size().y + _group->minimum_size().y + 2 * LINE_GAP;
    return position().y + height <= _hud.size().y / 2 - OWN_SHIP;
}

RaidFrame::MemberRow& RaidFrame::_member_row(size_t index) {
    if (index < _member_rows.size()) return _member_rows[index];
    Row& row = add_row(*_group, 6);
    Label& name = add_name(row);
    return _member_rows.emplace_back(&row, &name, &add_health(row, 52, 6));
}

void RaidFrame::_show_group() {
    const int teams = _raids.fight ? _raids.fight->teams_needed() : 1;
    const std::vector<Ship*> members = _raids.members();
    const bool brief = _narrow || (_room < TALLEST && members.size() > FEW_MEMBERS);
    _group->columns = brief ? 6 : 3;
    for (size_t i = 0; i < std::max(members.size(), _member_rows.size()); ++i) {
        const auto& [row, name, bar] = _member_row(i);
        row->set_visible(i < members.size());
        if (!row->visible()) continue;
        const Ship& ship = *members[i];
        const std::string who = _raids.member_name(ship);
        const std::string team = teams > 1 ? strf("%d", _raids.team_of(ship, teams)) : "";
        name->set_text(_narrow ? "" : brief ? team : team.empty() ? who : team + "· " + who);
        name->set_visible(!name->text().empty());
        const double needed = std::ceil(Font::regular().width(name->text(), NAME_SIZE));
        name->set_custom_minimum({brief ? 10.0 : std::min(needed, ship.is_player ? OWN_NAME : OTHER_NAME), 0});
        name->expand = !brief;
        name->set_tooltip(who);
        name->set_color(ship.is_player ? FLOWN : C_TEXT);
        const double health =
            (ship.shield + ship.armor + ship.hull) / std::max(ship.max_shield + ship.max_armor + ship.max_hull, 1.0);
        bar->expand = brief;
        bar->set_custom_minimum({brief ? 16.0 : 52.0, 6});
        bar->set_value(health);
        bar->set_tint(HEALTHY.lerp(DYING, 1 - clamp01(health)));
    }
}

} // namespace kt
