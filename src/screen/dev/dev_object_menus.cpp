/*
 * Fills the developer's submenu for one object in space: what the object is decides which entries
 * appear, and choosing one changes the running game at once. _add_object does the sorting and
 * hands rocks, wrecks, landmarks, sites and other ships to functions of their own, which add their
 * entries through _object_item. Entries run later than they are built. Texts and enabled states
 * are therefore a snapshot from the time the menu was made, while the actions look at the object
 * and the game again.
 */
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "game/death.h"
#include "game/game.h"
#include "game/missions/mission_beacon.h"
#include "game/missions/missions.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/sites/poi.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/stores.h"
#include "game/travel.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_entries.h"
#include "screen/dev/dev_menu.h"
#include "screen/hud.h"
#include "sim/asteroid.h"
#include "sim/ship.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

// What the developer's submenu offers for a thing in space.
namespace kt {

static constexpr double DEADLY = 1e12; // more hit points than anything has
static constexpr long long LARGEST_ROCK = 1'000'000'000'000'000; // as much as can be typed

// By the time an entry is chosen the object may be gone. Then it does nothing.
void DevMenu::_object_item(PopupMenu& menu, std::string_view text, SpaceObject& object, Act act, bool enabled) {
    add_entry(
        menu, text,
        [target = Ref<SpaceObject>(object), act = std::move(act)] {
            // Actions get an object that still exists, so they need no such test themselves.
            // Whether it is dead, or the player still has command, remains theirs to ask.
            if (ok(target)) act(*target);
        },
        enabled);
}

void DevMenu::_add_object(PopupMenu& menu, SpaceObject& object) {
    // Both hold for the time of building only. The docking, jumping and teleport entries ask
    // can_command() again when chosen, because the player may have lost command in between.
    const bool flying = game.can_command(), own = &object == game.player;
    if (object.kind == ObjectKind::STATION)
        _object_item(
            menu, "Dock instantly", object,
            [this](SpaceObject& station) {
                if (!game.can_command()) return;
                game.travel.dock(station);
                _done(strf("Docked at %s", station.display_name));
            },
            flying);
    if (const auto* gate = object.as<Stargate>())
        _object_item(
            menu, strf("Jump now (%s)", gate->destination), object,
            [this](SpaceObject& gate) {
                // The cast cannot miss: the entry is added only for an object that passed the same
                // as<Stargate>() above.
                if (game.can_command()) game.travel.jump(*gate.as<Stargate>());
            },
            flying);
    if (object.kind == ObjectKind::ASTEROID) _add_rock(menu, object);
    if (object.kind == ObjectKind::WRECK) _add_wreck(menu, object);
    if (auto* landmark = object.as<Landmark>()) _add_landmark(menu, *landmark);
    if (object.as<SiteBeacon>()) _add_site(menu, object);
    // The action needs just the mission's uid and ignores the object, yet the entry still does
    // nothing once the beacon is gone, as _object_item drops the call.
    if (const auto* beacon = object.as<MissionBeacon>())
        _object_item(menu, "Complete mission objective", object,
                     [this, uid = beacon->mission_uid](SpaceObject&) { game.missions->dev_finish(uid); });
    if (Ship* ship = object.as_ship(); ship && !own && !ship->dead) _add_ship(menu, *ship);
    if (object.kind != ObjectKind::DRONE && !own && flying)
        _object_item(menu, "Teleport my ship next to it", object, [this](SpaceObject& target) {
            if (!game.can_command()) return;
            // Counts both radii, so that 150 units stay free between the two: a target of radius
            // 500 and a ship of radius 30 end up with their centres 680 apart.
            const double away = target.radius + game.player->radius + 150;
            // The direction is (1, 0.1, 1), about 1.42 long, hence the normalize: without it the
            // 680 of the example would become some 964.
            _move_ship(target.position() + glm::normalize(Vec3(1, 0.1, 1)) * away);
            _done(strf("Moved next to %s", target.display_name));
        });
    if (own)
        _object_item(menu, "Refill capacitor", object, [this](SpaceObject& ship) {
            ship.as_ship()->cap = ship.as_ship()->max_cap;
            _done("Capacitor full");
        });
}

// ---- rocks and wrecks

static void fill(Asteroid& rock) {
    // Has to come before mined(0), which shows the rock by the amount set here.
    rock.amount = rock.max_amount;
    rock.mined(0); // shows it at its full size
}

void DevMenu::_add_rock(PopupMenu& menu, SpaceObject& object) {
    const auto* rock = object.as<Asteroid>();
    // The kind brought the object here, but the entries work on the class. An object of this kind
    // and another class gets none of them.
    if (!rock) return;
    // Spares the entries below the cast from SpaceObject. It captures by reference, which is fine
    // because it is called only while this function runs; what outlives it is the act, moved into
    // the entry.
    const auto add = [&](std::string_view text, std::function<void(Asteroid&)> act) {
        _object_item(menu, text, object, [act = std::move(act)](SpaceObject& target) { act(*target.as<Asteroid>()); });
    };
    add(strf("Refill asteroid (%s / %s)", thousands(rock->amount), thousands(rock->max_amount)),
        [this](Asteroid& rock) {
            fill(rock);
            _done(strf("Refilled %s", rock.display_name));
        });
    add("Mine it all into cargo", [this](Asteroid& rock) {
        // The hold may take less than the rock has. What add() returns, not rock.amount, is
        // reported and passed on to mined().
        const long long taken = game.stores.add(Store::HOLD, rock.ore, rock.amount);
        // Reads the rock's ore, so it comes before mined(), which may take the last of the rock.
        _done(strf("Mined %s %s", thousands(taken), rock.ore));
        rock.mined(std::max(taken, 1LL));
        game.events.goods_changed();
    });
    add("Make it a huge rock (x10 ore)", [this](Asteroid& rock) {
        // The limit applies before the multiplication, so the result never passes LARGEST_ROCK:
        // 40,000 becomes 400,000, while 300 trillion is first cut to 100 trillion and ends at
        // 1,000 trillion. Choosing the entry again and again stays there instead of overflowing.
        rock.max_amount = std::min(rock.max_amount, LARGEST_ROCK / 10) * 10;
        fill(rock);
        _done(strf("%s now holds %s", rock.display_name, thousands(rock.amount)));
    });
}

void DevMenu::_add_wreck(PopupMenu& menu, SpaceObject& object) {
    _object_item(menu, "Loot from any range", object,
                 [this](SpaceObject& wreck) { take_loot(game, *wreck.as<Wreck>()); });
    _object_item(menu, "Add random loot", object, [this](SpaceObject& wreck) {
        // Goes by the region the pilot is in when the entry is chosen.
        const auto& drops = GameData::REGIONS[GameData::system_region(game.pilot.system)].drops;
        // A region without drops falls back to one fixed item, so pick() never gets an empty list.
        const std::string_view item = drops.empty() ? "pulse_laser_1" : dice().pick(drops);
        ItemCounts& loot = wreck.as<Wreck>()->loot;
        ++loot[item];
        loot["salvaged_alloy"] += 5;
        _done(strf("Added %s + 5 alloy", GameData::item_name(item)));
    });
}

// ---- landmarks and sites

void DevMenu::_add_landmark(PopupMenu& menu, Landmark& landmark) {
    // Only a reference here, but the lambdas below capture it by value, which copies the string.
    // Each entry thus owns its key.
    const std::string& spot = landmark.spot.key;
    _object_item(menu, "Trigger visit now", landmark, [this, spot](SpaceObject& landmark) {
        // used holds the spots on cooldown. Taking this one out first lets the visit go ahead as
        // if the spot had not been looted lately.
        game.poi->used.erase(spot);
        game.poi->visit(*landmark.as<Landmark>());
    });
    _object_item(
        menu, "Reset loot cooldown", landmark,
        [this, spot](SpaceObject& landmark) {
            // erase() tells whether the spot was there, so a cooldown that ended while the menu
            // was open gives no message.
            if (game.poi->used.erase(spot)) _done(strf("Cooldown reset: %s", landmark.display_name));
        },
        game.poi->used.contains(spot));
    _object_item(
        menu, "Forget discovery", landmark,
        [this, spot](SpaceObject& landmark) {
            if (game.poi->found.erase(spot)) _done(strf("Undiscovered: %s", landmark.display_name));
        },
        game.poi->found.contains(spot));
}

// Who is left of a site's wave.
static std::vector<Ref<Ship>> wave_of(const SiteManager& sites, const SiteRecord& site) {
    // A site without a live wave has no record here and yields an empty list. The result is a
    // copy, so the loops below walk a list of their own even if the ships' end changes sites.live.
    const auto found = sites.live.find(site.uid);
    return found == sites.live.end() ? std::vector<Ref<Ship>>() : found->second;
}

void DevMenu::_add_site(PopupMenu& menu, SpaceObject& object) {
    const SiteManager::Site site = object.as<SiteBeacon>()->site;
    // Tells whether the site is still listed in the pilot's current system. It is asked once to
    // enable the entry and again when the entry is chosen, as the site may be finished or the
    // pilot elsewhere by then.
    const auto stands = [this, site] {
        const auto& sites = game.sites->site_list(game.pilot.system);
        return std::ranges::find(sites, site) != sites.end();
    };
    _object_item(menu, "Kill current wave", object, [this, site](SpaceObject&) {
        // Without a player's ship the damage simply has no source.
        Ship* killer = ok(game.player) ? game.player.get() : nullptr;
        for (const Ref<Ship>& ship : wave_of(*game.sites, *site))
            if (ok(ship) && !ship->dead) ship->take_damage({DEADLY, killer});
    });
    _object_item(
        menu, "Complete site now (drop cache)", object,
        [this, site, stands](SpaceObject&) {
            if (!stands()) return;
            // Unlike the entry above, this removes the remaining ships instead of destroying them,
            // and does so before complete() runs.
            for (const Ref<Ship>& ship : wave_of(*game.sites, *site))
                if (ok(ship)) ship->remove_quietly();
            game.sites->complete(site);
        },
        stands());
    if (site->hidden && !site->scanned) _run(menu, "Mark as scanned", "reveal");
}

// ---- other ships

void DevMenu::_add_ship(PopupMenu& menu, Ship& other) {
    // The ship was alive when the menu was built but may have died since. Testing dead here covers
    // all the entries below.
    const auto add = [&](std::string_view text, std::function<void(Ship&)> act) {
        _object_item(menu, text, other, [act = std::move(act)](SpaceObject& target) {
            if (Ship& ship = *target.as_ship(); !ship.dead) act(ship);
        });
    };
    add(strf("Heal %s to full", other.display_name), [this](Ship& ship) {
        ship.shield = ship.max_shield;
        ship.armor = ship.max_armor;
        ship.hull = ship.max_hull;
        _done(strf("Healed %s", ship.display_name));
    });
    add("Strip shields and armor", [this](Ship& ship) {
        // The hull keeps its value, so the ship stays alive.
        ship.shield = ship.armor = 0;
        _done(strf("%s is down to hull", ship.display_name));
    });
    // Ships that no capsuleer flies get no such entry. The id is kept rather than the pointer, so
    // the entry does not depend on the record staying where it is.
    if (const CapsuleerPilot* pilot = game.capsuleers->pilot_of(other))
        add("Print pilot record to console", [this, id = pilot->id](Ship&) { print_pilot(*this, game, id); });
}

} // namespace kt
