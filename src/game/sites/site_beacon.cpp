/*
 * Turns the record of a combat site into an object in space: the constructor takes name, place and
 * look from the record and its row in SiteData::SITES. The static model() needs no record, so a
 * marker can be made without a site. It joins a mast, shared by beacons of the same colour, with
 * seven rocks scattered by the seed.
 */
#include "game/sites/site_beacon.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/sites/site_data.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

namespace kt {

// The record is moved into the member, so the body has to read `site`; `record` is empty by then.
SiteBeacon::SiteBeacon(std::shared_ptr<SiteRecord> record) : site(std::move(record)) {
    const SiteKind& row = SiteData::SITES[site->type];
    display_name = SiteData::site_name(row, site->faction, site->allies);
    kind = ObjectKind::SITE;
    radius = 30;
    set_position(site->pos);
    // With the uid as seed, a site gets the same rocks whenever its beacon is made again.
    add_node(model(site->hidden, static_cast<uint32_t>(site->uid), SiteData::is_danger(row)));
}

std::string SiteBeacon::type_label() const {
    return strf(site->hidden ? "Signature · %s" : "Combat Site · %s",
                SiteData::level_label(SiteData::SITES[site->type]));
}

// ---- the model

static Color glow_of(bool hidden, bool danger) {
    if (hidden) return danger ? Color(1.0, 0.1, 0.45) : Color(0.75, 0.35, 1.0);
    return danger ? Color(1.0, 0.12, 0.05) : Color(1.0, 0.3, 0.2);
}

static MeshRef make_mast(const Color& light) {
    using M = MeshGen;
    const auto steel = M::mat({0.2, 0.21, 0.24}, 0.7, 0.45), worn = M::mat({0.34, 0.3, 0.25}, 0.5, 0.7);
    const auto lamp = M::glow(light, 5), dim = M::glow(light, 2);
    PartKit kit;
    kit.add(tower(2.5, 5, 60), {0, 0, 0}, steel);
    kit.add(M::box(14, 2, 14), {0, -30, 0}, worn);
    kit.add(M::sphere(4.5, 16), {0, 32, 0}, lamp);
    kit.add(Mesh::torus(13, 14.5, 48, 6), {0, 12, 0}, lamp);
    // Struts hold the ring, legs the foot, and lamps run up the mast.
    kit.around(3, [&] { kit.add(M::box(0.8, 0.8, 11), {0, 12, 8}, steel); });
    kit.around(4, 45, [&] { kit.add(M::box(1.5, 14, 1.5), {0, -25, 6}, worn, {-24, 0, 0}); });
    // Five rows from y -20 to 16. They move in from 4.3 to 2.7 because the mast narrows towards
    // its top.
    for (int i = 0; i < 5; ++i)
        kit.around(6, [&] { kit.add(M::box(0.5, 1.4, 0.3), {0, -20.0 + 9 * i, 4.3 - 0.4 * i}, dim); });
    return kit.finish(9);
}

std::unique_ptr<Node3D> SiteBeacon::model(bool hidden, uint32_t seed, bool danger) {
    // One mast for each pair of hidden and danger, four at most, made when first needed.
    static MeshRef masts[2][2];
    MeshRef& mast = masts[hidden][danger];
    if (!mast) mast = make_mast(glow_of(hidden, danger));
    auto beacon = std::make_unique<ModelNode>(mast);
    Random random(seed);
    static const MaterialRef STONE = MeshGen::stone({0.3, 0.27, 0.25});
    for (int i = 0; i < 7; ++i) {
        // No rock's centre comes nearer than 220, which leaves the mast free.
        const double angle = random.real() * TAU, away = random.range(220, 520), height = random.range(-40, 40);
        const double size = random.range(6, 22);
        MeshGen::part(*beacon, MeshGen::shared_rock(random.bits()),
                      {std::cos(angle) * away, height, std::sin(angle) * away}, {angle * 50, angle * 90, 0}, STONE,
                      Vec3(size));
    }
    return beacon;
}

} // namespace kt
