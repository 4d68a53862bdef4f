/*
 * Draws the ship lines as pages of hull cards, with a picker on top, licenses to buy and a state
 * for each hull. build() settles which line is selected and adds its page: on a desk a grid of
 * sizes by lanes, on a phone a list of sizes with two cards side by side. lanes() turns the parent
 * links of a line into rows of that grid. HullOffer gathers what the player can do about a hull,
 * and the card, its tooltip and its menu all draw on it. The picker stores the selection and asks
 * the Hud to refresh the trees.
 */
#include "screen/windows/ship_tree.h"

#include <algorithm>
#include <map>
#include <set>

#include "data/production.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/separator.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ships.h"
#include "game/trade.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"

namespace kt {

static constexpr int SIZES = std::size(GameData::SHIP_TREE_COLUMNS);
static constexpr Color WHITE{1, 1, 1}, GREY{0.35, 0.4, 0.45}, TOO_DEAR{0.75, 0.6, 0.45};

// Its texts and pictures, on a desk and on a phone.
struct TreeForm {
    Vec2 card, license;
    double icon, name, cls, license_text;
};
static constexpr TreeForm DESK{{112, 76}, {112, 44}, 36, 13, 11, 11}, PHONE{{306, 70}, {280, 48}, 52, 16, 12, 13};
// Two phone cards of 306 with a gap of 8 between them make up the 620.
static constexpr double GAP = 8, PHONE_WIDTH = 620;

// The mouse setting lets the tree take part in pointer events without keeping them from what lies
// behind it.
ShipTree::ShipTree() : Column(6) { mouse = MouseFilter::PASS; }

// ---- pages and lanes

std::vector<ShipTree::Page> ShipTree::pages() {
    // Lines that share a page. Those not named here get a page of their own.
    static const Page SHARED[] = {{"prospector", "freight"}, {"furnace", "kindle"}, {"blight", "grove"}};
    std::vector<Page> pages;
    for (const ShipLineDef& line : GameData::SHIP_LINES) {
        const auto has_line = [&](const Page& page) { return std::ranges::find(page, line.id) != page.end(); };
        // The line came in with the shared page of an earlier one and must not appear twice.
        if (std::ranges::any_of(pages, has_line)) continue;
        const auto shared = std::ranges::find_if(SHARED, has_line);
        // A shared page stands where the first of its lines comes in SHIP_LINES, but keeps the
        // order given in SHARED.
        pages.push_back(shared == std::end(SHARED) ? Page{line.id} : *shared);
    }
    return pages;
}

ShipTree::Page ShipTree::page_of(std::string_view line) {
    for (Page& page : pages())
        if (std::ranges::find(page, line) != page.end()) return std::move(page);
    // A line that is on no page is treated as a page by itself.
    return {line};
}

// Gives each row a lane, in the order of the rows, so parents must come before their children. A
// first child stays in its parent's lane if its cell is free; others move down. Take A in column
// 0, then B and C in column 1 and F in column 2, all children of A. B gets lane 0 and C lane 1. F
// skips lane 1, where C is in the way, and gets lane 2.
std::vector<int> ShipTree::lanes(std::span<const ShipTreeRow> rows) {
    std::vector<int> lanes;
    std::vector<bool> has_child(rows.size());
    std::set<std::pair<int, int>> taken; // column and lane
    for (const ShipTreeRow& row : rows) {
        // lanes grows by one with each row, so its size is also the number of rows already placed.
        const auto placed = rows.first(lanes.size());
        // Equals placed.size() when no earlier row is the parent; such a row stays in lane 0.
        const size_t parent = std::ranges::find(placed, row.parent, &ShipTreeRow::id) - placed.begin();
        int lane = 0;
        if (parent < placed.size()) {
            lane = lanes[parent];
            // The way to a child starts right after the parent's column. For a child in the same
            // column as its parent, or further left, only its own cell is checked.
            const int first = std::min(rows[parent].column + 1, row.column);
            const auto blocked = [&] {
                for (int column = first; column <= row.column; ++column)
                    if (taken.contains({column, lane})) return true;
                return false;
            };
            // A second child has to leave the lane even if its cell is free there, since the first
            // child continues that lane.
            if (has_child[parent] || taken.contains({row.column, lane})) {
                ++lane;
                while (blocked()) ++lane;
            }
            has_child[parent] = true;
        }
        taken.insert({row.column, lane});
        lanes.push_back(lane);
    }
    return lanes;
}

// ---- the page

void ShipTree::build(Hud& hud, std::string_view region) { build(hud, region, hud.on_phone); }

// Only adds nodes, so a call on a tree that is already filled would put a second page below the
// first.
void ShipTree::build(Hud& hud, std::string_view region, bool on_phone) {
    _on_phone = on_phone;
    _hud = &hud;
    _region = region;
    // Without a valid selection the page opens on the line of the flown ship, and if that hull
    // belongs to no line, on the first line of all.
    if (!GameData::SHIP_LINES.has(selected)) selected = GameData::ship_line(hud.game->flown().type);
    if (selected.empty()) selected = GameData::SHIP_LINES.begin()->id;
    _add_picker();
    if (!_on_phone) _add_heads();
    for (const std::string_view id : page_of(selected)) {
        const ShipLineDef& line = GameData::SHIP_LINES[id];
        _on_phone ? _add_sizes(line) : _add_line(line);
    }
}

static std::string short_name(std::string_view line) {
    const std::string_view name = GameData::SHIP_LINES[line].name;
    // The 5 is the length of " Line" with its space; a name without that ending stays whole.
    return std::string(name.ends_with(" Line") ? name.substr(0, name.size() - 5) : name);
}

void ShipTree::_add_picker() {
    auto& picker = add<Grid>(_on_phone ? 3 : 6, _on_phone ? 8 : 4, _on_phone ? 6 : 4);
    for (const Page& page : pages()) {
        std::vector<std::string> names, texts;
        for (const std::string_view id : page) {
            const ShipLineDef& line = GameData::SHIP_LINES[id];
            names.push_back(short_name(id));
            texts.push_back(strf("%s: %s", line.name, line.desc));
        }
        const std::string text = joined(names, " / ");
        const int letters = char_count(text);
        // The lambda sets selected without capturing the tree, which works because it is a static
        // member: all trees share one selection, and that is why they are refreshed together.
        Button& button = add_button(picker, text, [hud = _hud, line = page.front()] {
            selected = line;
            hud->refresh_ship_trees();
        });
        // Longer captions get a smaller font: on a desk 17 letters still have size 12, and 18 get
        // 11.
        button.set_font_size(_on_phone ? (letters <= 16 ? 15 : 13) : letters <= 17 ? 12 : 11);
        // Three buttons share the phone's width less two gaps of 8: (620 - 16) / 3 is about 201.
        button.set_custom_minimum(_on_phone ? Vec2((PHONE_WIDTH - 16) / 3, 44) : Vec2(122, 26));
        button.set_clip_text(true);
        button.expand = true;
        button.set_look(ColorItem::TEXT, GameData::SHIP_LINES[page.front()].color.lerp(WHITE, 0.25));
        button.set_look(ColorItem::TEXT_PRESSED, WHITE);
        button.set_toggles(true);
        // Derived from the selection on each build, so a shared page's button is on for any of its
        // lines.
        button.set_on_quietly(std::ranges::find(page, selected) != page.end());
        if (!_on_phone) button.set_tooltip(joined(texts, "\n\n"));
    }
}

void ShipTree::_add_heads() {
    auto& heads = add<Grid>(SIZES, GAP);
    for (const std::string_view size : GameData::SHIP_TREE_COLUMNS) {
        Label& head = add_label(heads, to_upper(size), 10, C_DIM);
        head.set_text_align(Align::CENTER);
        // The heads are a grid apart from the cards; the same least width, gap and stretching keep
        // the columns in line.
        head.set_custom_minimum({DESK.card.x, 0});
        head.expand = true;
    }
}

static void add_rule(Node& parent, const ShipLineDef& line) {
    parent.add<ColorRect>(line.color.with_alpha(0.25)).set_custom_minimum({0, 1});
}

void ShipTree::_add_line(const ShipLineDef& line) {
    auto& head = add<Row>(10);
    add_label(head, to_upper(line.name), 13, line.color);
    Label& text = add_label(head, line.desc, 10, C_DIM);
    text.set_overflow(Overflow::ELLIPSIS);
    text.set_tooltip(std::string(line.desc));
    text.expand = true;
    add_rule(*this, line);

    auto& grid = add<Grid>(SIZES, GAP, 6);
    // One chip for each size fills the first row exactly, so the hulls below start in column 0.
    if (GameData::SHIP_TREE_LOCKS)
        for (int column = 0; column < SIZES; ++column) _add_license(grid, line, column);

    const std::vector<int> lane_of = lanes(line.tree);
    // The key is lane * SIZES + column, so going through the map visits the cells row by row. Each
    // hull needs a cell of its own, as a later one with the same key would replace it.
    std::map<int, std::string_view> hulls; // by cell of the grid
    for (size_t i = 0; i < line.tree.size(); ++i) hulls[lane_of[i] * SIZES + line.tree[i].column] = line.tree[i].id;
    int cell = 0;
    for (const auto& [place, hull] : hulls) {
        // The grid takes its children in order, so empty cells before a hull need a spacer. For
        // hulls at 0 and 2, one spacer goes in for cell 1.
        for (; cell < place; ++cell) grid.add<Spacer>(0);
        _add_hull(grid, line, GameData::SHIPS[hull]);
        ++cell;
    }
}

void ShipTree::_add_sizes(const ShipLineDef& line) {
    add_label(*this, to_upper(line.name), 19, line.color);
    Label& text = add_label(*this, line.desc, 13, C_DIM);
    text.set_wrap(Wrap::WORDS);
    text.set_custom_minimum({PHONE_WIDTH, 0});

    const std::vector<int> lane_of = lanes(line.tree);
    for (int column = 0; column < SIZES; ++column) {
        std::vector<std::pair<int, std::string_view>> hulls; // by lane
        for (size_t i = 0; i < line.tree.size(); ++i)
            if (line.tree[i].column == column) hulls.emplace_back(lane_of[i], line.tree[i].id);
        // A size without hulls gets no heading, and no license is offered under it.
        if (hulls.empty()) continue;
        // Sorts by lane, so hulls of one branch tend to keep the same place from size to size.
        std::ranges::sort(hulls);
        add_rule(*this, line);
        auto& head = add<Row>();
        add_label(head, to_upper(GameData::SHIP_TREE_COLUMNS[column]), 15, line.color.lerp(WHITE, 0.3)).expand = true;
        if (GameData::SHIP_TREE_LOCKS) _add_license(head, line, column);
        auto& cards = add<Grid>(2, 8, 8);
        for (const auto& [lane, hull] : hulls) _add_hull(cards, line, GameData::SHIPS[hull]);
    }
}

// ---- licences

void ShipTree::_add_license(Node& parent, const ShipLineDef& line, int column) {
    SpaceGame& game = *_hud->game;
    const TreeForm& form = _on_phone ? PHONE : DESK;
    const std::string key = GameData::license_key(line.id, column), name = GameData::license_name(key);
    const bool held = game.licenses.has(key);

    auto& chip = parent.add<Panel>(framed({0.04, 0.07, 0.09, 0.9}, held ? line.color : Color(0.3, 0.35, 0.4), 3));
    chip.name = key;
    chip.mouse = MouseFilter::PASS;
    chip.set_custom_minimum(form.license);
    chip.expand = !_on_phone;
    auto& column_box = chip.add<Column>(1);
    column_box.mouse = MouseFilter::PASS;
    if (held) column_box.pack = Align::CENTER;
    const auto centred = [&](std::string_view text, double size, const Color& color) {
        Label& label = add_label(column_box, text, size, color);
        label.set_text_align(Align::CENTER);
        label.set_overflow(Overflow::ELLIPSIS);
    };
    centred(strf("%s license", GameData::LICENSE_SIZES[column]), form.license_text, held ? line.color : C_DIM);
    if (held) {
        // The first size is shown as free, the others as held.
        centred(column == 0 ? "Free" : "Held", form.license_text + 1, C_GOLD);
        return chip.set_tooltip(strf("You hold the %s.", name));
    }

    const int price = GameData::license_price(key);
    std::string tip = strf("%s: %s at any NPC station.", capitalized(name), credits(price));
    // The key is copied into the callback, as the local one is gone when the button is pressed.
    Button& buy =
        add_costly_button(column_box, strf("Buy %s", thousands(price)), [&game, key] { game.licenses.buy(key); });
    buy.set_font_size(form.license_text);
    buy.set_custom_minimum({0, _on_phone ? 24.0 : 18.0});
    buy.set_disabled(static_cast<bool>(game.licenses.buy_refusal(key)));
    // Only the next license of the line collects experience, so the others show no bar and no hint
    // about earning.
    if (key == game.licenses.next(line.id)) {
        const auto earned = game.licenses.experience.find(line.id);
        // A line nothing has been earned for yet has no entry and counts as 0.
        const double experience = earned == game.licenses.experience.end() ? 0 : earned->second;
        tip += strf("\nOr earn it: bounties and mission rewards collected while flying %s hull count toward it "
                    "(%s / %s so far).",
                    with_article(line.name), whole(experience), credits(price));
        // The price is also the experience needed: 2500 of 10000 fills a quarter. The floor of 1
        // avoids a division by zero.
        add_bar(column_box, line.color, form.license.x - 10, 3).set_value(experience / std::max(price, 1));
    }
    // Set on both the button and the chip around it, so the text appears wherever the pointer
    // rests.
    buy.set_tooltip(tip);
    chip.set_tooltip(tip);
}

// ---- hulls

// What the player could do about a hull where they are.
struct HullOffer {
    // Only the first three are given; the rest work themselves out from them. Members are
    // initialized in the order of their declaration, so sold must stay after trades and buyable
    // after sold.
    std::string_view region; // whose stations sell
    const HullDef& hull;
    const SpaceGame& game;
    bool owned = std::ranges::any_of(game.ships, [&](const auto& ship) { return ship->type == hull.id; });
    bool unlocked = game.licenses.may_fly(hull.id);
    // Being docked at a structure doesn't count as a place that trades.
    bool trades = game.is_docked() && !game.trade.at_structure();
    bool sold = trades && GameData::region_sells_ship(region, hull.id);
    bool buyable = sold && !game.trade.buy_refusal(hull.id);
    std::string license = GameData::ship_license(hull.id);
    // Empty when the hull has no blueprint, which is what the tooltip and the menu test for.
    std::string blueprint =
        Production::is_blueprint(Production::blueprint_of(hull.id)) ? Production::blueprint_of(hull.id) : "";

    std::pair<std::string, Color> status() const {
        // The order decides: an owned hull says so even where it is sold, and a locked one shows
        // no price.
        if (owned) return {"Owned", C_GOLD};
        if (!unlocked) return {"Locked", C_HOSTILE};
        const std::string price = credits(hull.price);
        // The price has the duller color whenever the purchase is refused, whatever the reason.
        if (sold) return {hull.price > 0 ? price : "Free", buyable ? C_NEUTRAL : TOO_DEAR};
        // Away from a trading station the price is still of use; at one that lacks the hull, that
        // fact is.
        return {trades ? "Not sold here" : price, C_DIM};
    }
    std::string tooltip() const;
    void open_menu(Hud& hud) const;
};

std::string HullOffer::tooltip() const {
    std::string text = strf("%s  (%s)\n%s\nPrice: %s", hull.name, hull.cls, hull.desc, credits(hull.price));
    if (const std::string bonuses = GameData::hull_bonus_desc(hull); !bonuses.empty())
        text += "\nHull bonuses: " + bonuses;
    // Hulls of the first size, column 0, say nothing about a license here.
    if (!license.empty() && GameData::license_col(license) > 0)
        text += strf(unlocked ? "\nLicensed: %s" : "\nLOCKED: needs the %s", GameData::license_name(license));
    std::string regions;
    for (const std::string_view region : GameData::regions_selling(GameData::Stock::SHIPS, hull.id))
        regions += strf("%s%s", regions.empty() ? "" : ", ", region);
    // An empty list of regions stands for all of them. "(not here)" also appears while the player
    // isn't docked at a station.
    text += strf("\nSold in: %s%s", regions.empty() ? "every region" : regions, sold ? "" : "  (not here)");
    if (!blueprint.empty())
        text += game.industry.owns(blueprint) ? "\nBlueprint: unlocked, you can build it (Industry, {@industry})"
                                              : strf("\nBlueprint: locked (%s where the hull is sold)",
                                                     credits(Production::blueprints()[blueprint].price));
    return text + "\nRight-click to buy or Show Info · double-click for info";
}

// Offers the one step that is open: the license for a locked hull, a hint where it isn't sold, or
// the purchase. The offer may be a temporary that is gone when an entry is picked, so the entries
// copy the ids of the license and the blueprint instead of pointing into it.
void HullOffer::open_menu(Hud& hud) const {
    SpaceGame& game = *hud.game;
    const std::string_view id = hull.id;
    hud.menu->begin(hull.name);
    if (!unlocked) {
        hud.menu->add_item(strf("Locked: needs the %s", GameData::license_name(license)), {}, false);
        // The license can be bought only where there is trade; elsewhere the line above is all
        // there is.
        if (trades)
            hud.menu->offer(strf("Buy the license (%s)", credits(GameData::license_price(license))),
                            game.licenses.buy_refusal(license),
                            [&game, license = license] { game.licenses.buy(license); });
    } else if (!sold) {
        hud.menu->add_item(game.is_docked() ? "Not sold at this station" : "Dock at a station to buy", {}, false);
    } else {
        // Both ways to buy share one refusal; they differ only in whether the player boards the
        // ship.
        const Refusal why_not = game.trade.buy_refusal(id);
        hud.menu->offer(strf("Buy and board (%s)", credits(hull.price)), why_not,
                        [&game, id] { game.trade.buy_ship(id); });
        hud.menu->offer("Buy into ship hangar", why_not, [&game, id] { game.trade.buy_ship(id, false); });
    }
    // Apart from the lock on the hull: a blueprint can be on offer even where the hull still needs
    // a license.
    if (!blueprint.empty() && game.industry.owns(blueprint))
        hud.menu->add_item("Blueprint unlocked", {}, false);
    else if (!blueprint.empty() && sold)
        hud.menu->offer(strf("Buy blueprint (%s)", credits(Production::blueprints()[blueprint].price)),
                        game.industry.buy_refusal(blueprint),
                        [&game, id = blueprint] { game.industry.buy_blueprint(id); });
    hud.menu->add_info([&hud, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

// Its long tooltip is written when somebody wants to read it.
class HullCard : public Panel {
public:
    // Keeps the offer as it was when the card was built, while the menu makes a new one.
    explicit HullCard(HullOffer offer) : _offer(std::move(offer)) { mouse = MouseFilter::PASS; }

protected:
    std::string tooltip_at(const Vec2&) const override { return _offer.tooltip(); }

private:
    const HullOffer _offer;
};

void ShipTree::_add_hull(Node& parent, const ShipLineDef& line, const HullDef& hull) {
    const TreeForm& form = _on_phone ? PHONE : DESK;
    const HullOffer offer{_region, hull, *_hud->game};
    // A locked hull gets the grey frame even if the station sells it.
    const bool for_sale = offer.sold && offer.unlocked;

    auto& card = parent.add<HullCard>(offer);
    card.name = hull.id;
    // Gold for owned comes before the line's color for sale, and both have the thicker border.
    FlatStyle style = framed({0.05, 0.08, 0.1, 0.95}, offer.owned ? C_GOLD : for_sale ? line.color : GREY, 4);
    style.border = offer.owned || for_sale ? 2 : 1;
    card.set_style(style);
    card.set_custom_minimum(form.card);
    card.expand = true;

    auto& all = card.add<Column>(0);
    auto& row = all.add<Row>(5);
    ItemIcon& icon = add_item_icon(row, hull.id, form.icon);
    icon.mouse = MouseFilter::IGNORE;
    if (!offer.unlocked) icon.set_opacity(0.5);
    auto& texts = row.add<Column>(0);
    texts.expand = true;
    texts.pack = Align::CENTER;
    // None of the parts takes the pointer, so clicks and tooltips reach the card wherever it is
    // hit.
    all.mouse = row.mouse = texts.mouse = MouseFilter::IGNORE;
    const auto [status, color] = offer.status();
    Node& names = _on_phone ? texts : all; // a desk's narrow cards have them below the picture
    add_label(names, hull.name, form.name, offer.unlocked ? WHITE : C_DIM).set_overflow(Overflow::ELLIPSIS);
    add_label(names, hull.cls, form.cls, C_DIM).set_wrap(Wrap::WORDS);
    add_label(texts, status, form.cls, color).set_wrap(Wrap::WORDS);

    card.pointer_input.connect(&card, [hud = _hud, id = hull.id](InputEvent& event) {
        // Single clicks are left unused, so that the card's own click handling below still gets
        // them.
        if (!event.is_press(MouseButton::LEFT) || !event.double_click) return;
        event.use();
        hud->info_page().show_item(id);
    });
    // The offer is worked out anew at each click, because docking, credits or licenses may have
    // changed since the card was built. The hull is one of GameData's, so the reference outlives
    // this method.
    on_card_click(card, [this, &hull] { HullOffer{_region, hull, *_hud->game}.open_menu(*_hud); });
}

} // namespace kt
