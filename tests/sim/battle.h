#pragma once

#include "fake_game.h"
#include "game/ships.h"

namespace kt {

// Any number of ships that fight by themselves: pirates as they always do, the others by a simple pilot who shoots the
// nearest pirate.
class Battle {
public:
    FakeGame game;
    std::vector<Ref<Ship>> ships;

    // With a module drawn for each slot.
    Ship& join(HullRef hull, ShipFaction side, const Vec3& place) {
        Fit fit;
        for (const Slot slot : GameData::slot_layout(hull)) fit.emplace_back(_pick(slot, hull));
        Ship& made = game.ship(hull, side, fit, place);
        ships.emplace_back(made);
        if (side != ShipFaction::PIRATE) game.npc_pilots.emplace_back(made);
        return made;
    }

    void frame(double delta = 1.0 / 60) {
        // Each thinks twice a second, a few of them in each frame.
        _turn = (_turn + 1) % 30;
        for (size_t i = _turn; i < ships.size(); i += 30)
            if (ok(ships[i]) && ships[i]->faction != ShipFaction::PIRATE) _fly(*ships[i]);
        game.frame(delta);
        for (auto* list : {&ships, &game.npc_pilots}) std::erase_if(*list, [](const Ref<Ship>& ship) { return !ship; });
    }

private:
    static std::string_view _pick(Slot slot, HullRef hull) {
        std::vector<std::string_view> pool;
        for (const ModuleDef& module : GameData::MODULES)
            if (GameData::module_slot(module) == slot && GameData::module_fits_hull(module, hull))
                pool.push_back(module.id);
        return dice().pick(pool);
    }

    void _fly(Ship& ship) {
        Ship* target = ok(ship.nav_target) ? ship.nav_target->as_ship() : nullptr;
        if (!target) {
            for (const Ref<Ship>& other : ships)
                if (ok(other) && other->faction == ShipFaction::PIRATE &&
                    (!target || ship.surface_distance_to(*other) < ship.surface_distance_to(*target)))
                    target = other;
        }
        if (!target || ship.is_warping()) return;
        ship.nav = Nav::ORBIT;
        ship.nav_target = target;
        ship.nav_range = 0.7 * ship.fight_range();
        ship.try_lock(*target);
        if (!ship.is_locked(target)) return;
        ship.active_target = target;
        for (ModuleState& module : ship.modules)
            if (!module.active) ship.switch_on(module);
    }

    size_t _turn = 0;
};

} // namespace kt
