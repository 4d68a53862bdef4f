/*
 * Builds solids with flat faces, grids of windows and the plating of hulls, and turns a PartKit
 * into a mesh. The solids are gathered as loose triangles whose corners run counter-clockwise seen
 * from outside. A kit repeats or mirrors the parts added since a given index, and finish() then
 * empties it, so it comes last.
 */
#include "sim/mesh_gen_shapes.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>

#include "engine/base/random.h"
#include "engine/render/image.h"

namespace kt {

namespace {

using Corners = std::vector<Vec3>;

// A fan around the first corner: four corners give the triangles 0 1 2 and 0 2 3. The outline has
// to be convex, and fewer than three corners add nothing.
void add_face(Corners& triangles, std::span<const Vec3> corners) {
    for (size_t i = 2; i < corners.size(); ++i)
        triangles.insert(triangles.end(), {corners[0], corners[i - 1], corners[i]});
}

// Counter-clockwise seen from behind, beginning at the top on the left.
std::array<Vec3, 8> outline(const Rib& rib) {
    // `side` is the share of the height that stays upright: a height of 17 with 0.5 puts the flank
    // corners at 4.25 above and below the middle.
    const double w = rib.width / 2, h = rib.height / 2, flank = h * rib.side;
    std::array<Vec3, 8> corners{Vec3{-w * rib.top, h, 0},    {-w, flank, 0}, {-w, -flank, 0}, {-w * rib.bottom, -h, 0},
                                Vec3{w * rib.bottom, -h, 0}, {w, -flank, 0}, {w, flank, 0},   {w * rib.top, h, 0}};
    for (Vec3& corner : corners) corner += Vec3(0, rib.y, rib.z);
    return corners;
}

} // namespace

// Needs at least one rib, and the ribs in order of rising z, or the sides turn inside out. The
// first outline is reversed because that end looks towards -z.
MeshRef plated(std::span<const Rib> ribs) {
    Corners faces;
    auto bow = outline(ribs.front());
    std::reverse(bow.begin(), bow.end());
    add_face(faces, bow);
    for (size_t i = 0; i + 1 < ribs.size(); ++i) {
        const auto rim = outline(ribs[i]), next = outline(ribs[i + 1]);
        for (int a = 0; a < 8; ++a) {
            const int b = (a + 1) % 8;
            add_face(faces, std::array{rim[a], rim[b], next[b], next[a]});
        }
    }
    add_face(faces, outline(ribs.back()));
    return Mesh::triangles(faces, true);
}

MeshRef tower(double top_radius, double bottom_radius, double height, int corners) {
    Corners faces;
    std::vector<Vec3> top, bottom;
    for (int i = 0; i < corners; ++i) {
        // The half step turns a flat side towards +z. The radii reach to the corners, so four
        // corners at radius 1 make sides of 1.41.
        const double angle = TAU * (i + 0.5) / corners;
        const Vec3 way(std::sin(angle), 0, std::cos(angle));
        top.push_back(way * top_radius + Vec3(0, height / 2, 0));
        bottom.push_back(way * bottom_radius - Vec3(0, height / 2, 0));
    }
    for (int a = 0; a < corners; ++a) {
        const int b = (a + 1) % corners;
        add_face(faces, std::array{top[a], bottom[a], bottom[b], top[b]});
    }
    add_face(faces, top);
    std::reverse(bottom.begin(), bottom.end());
    add_face(faces, bottom);
    return Mesh::triangles(faces, true);
}

MeshRef windows(int columns, int rows, double share, const std::function<Vec3(double u, double v)>& wall) {
    Corners corners;
    // The seed comes from the grid alone, so equal grids with an equal share light the same
    // windows wherever they are.
    Random random(static_cast<uint64_t>(columns * 100 + rows));
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            if (!random.chance(share)) continue;
            const auto corner = [&](double u, double v) { return wall((column + u) / columns, (row + v) / rows); };
            add_face(corners, std::array{corner(0.2, 0.8), corner(0.2, 0.2), corner(0.8, 0.2), corner(0.8, 0.8)});
        }
    }
    return Mesh::triangles(corners, true);
}

MeshRef windows(int count) {
    // One row along z that looks towards +x. A pane covers 0.2 to 0.8 of its cell, so dividing by
    // 0.6 makes it exactly one unit high.
    return windows(count, 1, 1, [](double u, double v) { return Vec3(0, (v - 0.5) / 0.6, 0.5 - u); });
}

MeshRef windows_around(double top_radius, double bottom_radius, double height, int columns, int rows, double share) {
    return windows(columns, rows, share, [=](double u, double v) {
        const double radius = lerp(bottom_radius, top_radius, v);
        return Vec3(std::sin(TAU * u) * radius, (v - 0.5) * height, std::cos(TAU * u) * radius);
    });
}

namespace {

constexpr int SIZE = 256;

void shade(Image& image, int x, int y, double gray) {
    // The remainder of a negative number is negative in C++, hence the second round: -1 becomes
    // 255.
    image.set_pixel(((x % SIZE) + SIZE) % SIZE, ((y % SIZE) + SIZE) % SIZE, {gray, gray, gray});
}

void fill(Image& image, int x, int y, int w, int h, double gray) {
    for (int row = y; row < y + h; ++row)
        for (int column = x; column < x + w; ++column) shade(image, column, row, gray);
}

// Cuts a plate in two until it is small, then rivets it on.
void cut(Image& image, Random& random, int x, int y, int w, int h) {
    const int longer = std::max(w, h);
    // Above 96 pixels a plate is split in any case, from 29 to 96 with a chance of 72 percent, and
    // below that not at all.
    if (longer > 96 || (longer > 28 && random.chance(0.72))) {
        const double share = random.range(0.3, 0.7);
        // Rounded down to a multiple of 4, which keeps all seams on one grid: 30 * 0.3 gives 9 and
        // then 8. The shortest side that is split is 29, so neither half can be empty.
        const int a = static_cast<int>(longer * share) / 4 * 4;
        if (w >= h)
            cut(image, random, x, y, a, h), cut(image, random, x + a, y, w - a, h);
        else
            cut(image, random, x, y, w, a), cut(image, random, x, y + a, w, h - a);
        return;
    }
    const double gray = random.range(0.8, 0.97);
    fill(image, x, y, w, h, gray);
    fill(image, x, y, w, 1, gray + 0.03); // the upper edge catches light, the lower one is a seam
    // Only the lower and right edges get a seam. The neighbours supply the other two, also across
    // the border, as the pattern repeats.
    fill(image, x, y + h - 1, w, 1, 0.5);
    fill(image, x + w - 1, y, 1, h, 0.5);
    if (w < 14 || h < 14) return;
    const double kind = random.real();
    if (kind < 0.12) { // a vent
        for (int row = y + 4; row < y + h - 5; row += 3) fill(image, x + 4, row, w - 9, 1, 0.42);
    } else if (kind < 0.24) { // a hatch
        fill(image, x + 4, y + 4, w - 9, h - 9, gray * 0.6);
        fill(image, x + 5, y + 5, w - 11, h - 11, gray * 0.92);
    } else if (kind < 0.34) {
        fill(image, x + 3, y + 3, 2, 2, 0.5);
        fill(image, x + w - 6, y + 3, 2, 2, 0.5);
    }
}

TextureRef plating_texture() {
    static const TextureRef texture = [] {
        Image image(SIZE, SIZE);
        Random random(11);
        cut(image, random, 0, 0, SIZE, SIZE);
        return std::make_shared<Texture>(std::move(image), true);
    }();
    return texture;
}

const MaterialRef& plating(double repeat) {
    static std::map<double, MaterialRef> made;
    // The slot starts out null and is filled below. References into a std::map stay valid when it
    // grows, so returning one is fine.
    MaterialRef& material = made[repeat];
    if (!material) {
        material = lit_material({1, 1, 1}, 0.35, 0.45);
        material->texture = plating_texture();
        material->tiling = 1 / repeat;
    }
    return material;
}

} // namespace

void PartKit::_repeat(size_t first, int count, double angle) {
    // The group is copied first, as it is then removed and put back `count` times. The first copy
    // is turned by `angle` too: 3 copies from 15 stand at 15, 135 and 255.
    const std::vector<MeshPart> built(_parts.begin() + static_cast<std::ptrdiff_t>(first), _parts.end());
    _parts.resize(first);
    for (int i = 0; i < count; ++i) {
        const Vec3 turn(0, angle + 360.0 * i / count, 0);
        for (MeshPart part : built) {
            part.position = rotation_deg(turn) * part.position;
            // Adding to the y angle equals a turn of the whole part only as long as rotation_deg()
            // applies y last.
            part.rotation += turn;
            _parts.push_back(std::move(part));
        }
    }
}

void PartKit::_mirror(size_t first) {
    // Fixed before the loop, because the loop itself makes the list longer. Each part is copied
    // before push_back, which may move the storage.
    const size_t last = _parts.size();
    for (size_t k = first; k < last; ++k) {
        MeshPart part = _parts[k];
        part.position.x = -part.position.x;
        // Mirroring along x reverses turns about y and z but not about x. The negative scale
        // mirrors the shape of the part itself.
        part.rotation *= Vec3(1, -1, -1);
        part.scale.x = -part.scale.x;
        _parts.push_back(std::move(part));
    }
}

MeshRef PartKit::finish(double plates) {
    // Lit parts of medium roughness, between 0.15 and 0.85, go to the front and are merged under
    // the plating. The returned range holds the others, such as those that aren't lit, and they
    // keep their own materials.
    const auto plain = std::ranges::stable_partition(_parts, [](const MeshPart& part) {
        return part.material->lit && std::abs(part.material->roughness - 0.5) < 0.35;
    });
    std::vector<MeshPart> all(std::make_move_iterator(plain.begin()), std::make_move_iterator(plain.end()));
    _parts.erase(plain.begin(), plain.end());
    all.push_back({.mesh = Mesh::merged(std::move(_parts)), .material = plating(plates)});
    return Mesh::merged(std::move(all));
}

} // namespace kt
