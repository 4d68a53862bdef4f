#pragma once

#include <map>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/render/still_light.h"

namespace kt {

// Builds rooms of boxes along the axes, each corner of which holds its light. Large faces get corners where the light
// changes, and none where nobody can see them. May work in the background; only the meshes themselves are made by the
// game.
class LitRooms {
public:
    // The air of the rooms, cut into parts. What borders on a part is drawn together: when it is in view, lit by the
    // lamps that reach it. Walls may be thicker than what one sees of them, and overlap.
    explicit LitRooms(std::vector<Bounds> parts) : _parts(std::move(parts)) {}

    StillLight light; // all of it, before `build`

    // `look` is a number of the caller's for its materials; their pictures repeat every `tile` units.
    void add_box(const Bounds& box, int look, double tile = 4);
    // Something round that stands upright, wider at its foot perhaps. `at` is the middle of its foot.
    struct Plinth {
        Vec3 at;
        double top_radius, foot_radius, height;
    };
    void add_plinth(const Plinth& plinth, int look, double tile = 4) { _plinths.push_back({plinth, look, tile}); }
    // A lamp that may be dimmed or put out later, by a `Light` whose `held_in` is the part of the rooms around it. There
    // can be one to a part, and nothing beyond has any of its light.
    void add_changing(const Vec3& at, double range);

    struct Piece {
        MeshGeometry geometry;
        int look;
    };
    std::vector<Piece> build() const;

private:
    struct Box {
        Bounds bounds;
        int look;
        double tile;
    };
    struct Round {
        Plinth shape;
        int look;
        double tile;
    };
    class Side;
    class Pieces;

    void _build(const Round& plinth, Pieces& pieces) const;
    int _part_at(const Vec3& point) const; // below 0 where nobody can look
    // With the share of the part's changing lamp as its alpha.
    glm::vec4 _light_at(int part, const Vec3& point, const Vec3& normal) const;
    static bool _is_in(const Bounds& part, const Vec3& point);

    std::vector<Bounds> _parts;
    std::vector<Box> _boxes;
    std::vector<Round> _plinths;
    std::map<int, StillLight::Lamp> _changing; // by part
};

} // namespace kt
