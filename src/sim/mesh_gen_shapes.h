#pragma once

#include <functional>
#include <span>

#include "engine/render/mesh.h"

// Shapes with flat faces and bevelled edges: what hulls, towers and gates are plated with.
namespace kt {

// An eight-sided cut through a hull. The flank is upright in the middle of its height and leans inwards above and below.
struct Rib {
    double z;
    double width = 1, height = 1;
    double y = 0; // of its middle
    double top = 0.75, bottom = 0.75; // widths of deck and keel, as shares of its own
    double side = 0.5; // height of the upright part, as a share of its own
};

// The skin over ribs from bow to stern, closed at both ends. A rib without width is an upright edge, one without height
// a level one.
MeshRef plated(std::span<const Rib> ribs);
inline MeshRef plated(std::initializer_list<Rib> ribs) { return plated(std::span(ribs.begin(), ribs.size())); }

// An upright prism of `corners` sides with flat faces, one of them towards the rear.
MeshRef tower(double top_radius, double bottom_radius, double height, int corners = 6);

// A grid of windows over a wall, of which this share is lit. `wall` gives the wall's points for u from left to right and
// v from bottom to top, both from 0 to 1.
MeshRef windows(int columns, int rows, double share, const std::function<Vec3(double u, double v)>& wall);
// A row along z from -0.5 to 0.5, as high as 1, seen from +x.
MeshRef windows(int count);
// Around a tower of these sizes.
MeshRef windows_around(double top_radius, double bottom_radius, double height, int columns, int rows, double share);

// Parts that end up as one mesh. Metal is plated: a pattern of seams, hatches and vents is laid over its colours. What
// shines, what is smooth as glass and what is rough as stone stays plain.
class PartKit {
public:
    void add(MeshRef mesh, const Vec3& at, MaterialRef paint, const Vec3& turn = Vec3(0), const Vec3& scale = Vec3(1)) {
        _parts.push_back({std::move(mesh), at, turn, std::move(paint), scale});
    }
    // `count` copies of what `build` adds, evenly around the y axis; the first is turned by `angle` degrees.
    template <class Build> void around(int count, double angle, const Build& build) {
        const size_t first = _parts.size();
        build();
        _repeat(first, count, angle);
    }
    template <class Build> void around(int count, const Build& build) { around(count, 0, build); }
    // What `build` adds on the right stands on the left too.
    template <class Build> void both(const Build& build) {
        const size_t first = _parts.size();
        build();
        _mirror(first);
    }
    MeshRef finish(double plates); // size of the pattern, in units; once

private:
    void _repeat(size_t first, int count, double angle);
    void _mirror(size_t first);

    std::vector<MeshPart> _parts;
};

} // namespace kt
