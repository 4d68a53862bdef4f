/*
 * Builds the station's hangar and concourse as plain lists of boxes, glowing strips and lamps, and
 * answers a few questions about places in them. Drawing, still light, moving light and taps all
 * read these lists, so a change here reaches each of them. The boxes are put together once and
 * then shared by reference, while glows, lamps and gleams are made anew at each call. Nothing here
 * depends on the scene, and the positions of ribs, pilasters and lamps are shared constants, which
 * keeps a strip and its light on the box that carries them.
 */
#include "screen/station/station_plan.h"

#include "screen/station/vendors.h"

namespace kt {

namespace {

// Places along z. The boxes, the glows and the gleams all loop over these, so a rib that moves
// takes its strip, its beam and their light along.
constexpr double RIBS[] = {-66, -56, -46, -36, -26, -16, -6};
constexpr double PILASTERS[] = {1, 9, 17, 25};
constexpr double CONCOURSE_LAMPS[] = {3, 10.5, 18, 25.5};
constexpr Color CYAN{0.45, 0.85, 1.0}, BLUE{0.2, 0.5, 0.8}, ORANGE{1.0, 0.65, 0.2}, COOL{0.85, 0.92, 1.0},
    WARM{1.0, 0.88, 0.74};

Bounds around(const Vec3& center, const Vec3& size) { return {center - size * 0.5, center + size * 0.5}; }

// Where the railing around the pad has its posts: everywhere but at the way in.
std::vector<Vec3> pad_posts() {
    std::vector<Vec3> posts;
    // Posts stand 30 degrees apart on a circle of 19 m. Number 3 is at a quarter turn, cos 0 and
    // sin 1, so it would stand at z = -38 + 19 = -19, right in the gap that `_railing` leaves
    // between x = -6 and 6.
    for (int i = 0; i < 12; ++i)
        if (i != 3) posts.push_back(PAD + Vec3(std::cos(i * TAU / 12), 0, std::sin(i * TAU / 12)) * 19.0);
    return posts;
}

// The constructor does all the work and each step only appends to `boxes`. A wall that looks
// different from how it blocks is put in several boxes with different uses.
class Plan {
public:
    Plan() {
        _hangar();
        _bulkhead();
        _concourse();
        _railing();
        _freight();
    }
    std::vector<RoomBox> boxes;

private:
    using Use = RoomBox::Use;

    // `use` is an int because uses joined with | are no longer of the enum's type.
    void _put(const Bounds& box, RoomLook look, int use = Use::ALL) {
        boxes.push_back({box, look, static_cast<uint8_t>(use)});
    }
    // One on each side of the station's middle.
    void _pair(const Bounds& box, RoomLook look, int use = Use::ALL) {
        _put(box, look, use);
        // Mirroring swaps the two x limits as well as their signs, or min would lie above max: 14
        // to 33 becomes -33 to -14. A box that crosses the middle would overlap its own mirror
        // image, so those go through `_put`.
        _put({{-box.max.x, box.min.y, box.min.z}, {-box.min.x, box.max.y, box.max.z}}, look, use);
    }

    // Walls, floors and ceilings reach behind each other.
    void _hangar() {
        const double x = HANGAR_W / 2;
        // Ends at z = -2, exactly where the floor of `_concourse` begins, so that the two tops
        // meet and don't lie in each other.
        _put({{-x - 1, -1, HANGAR_Z0 - 1}, {x + 1, 0, HANGAR_Z1}}, RoomLook::FLOOR);
        _put({{-x - 1, HANGAR_H, HANGAR_Z0 - 1}, {x + 1, HANGAR_H + 1, HANGAR_Z1 + 1}}, RoomLook::CEILING);
        _pair({{x, -1, HANGAR_Z0 - 1}, {x + 1, HANGAR_H + 1, HANGAR_Z1 + 1}}, RoomLook::WALL);
        // Stops people but isn't drawn here and casts no shadow. It spans z = -72.6 to -72.4, and
        // the scene hangs its pane at -72.5, in the middle of it.
        _put({{-x, 0, HANGAR_Z0 - 0.6}, {x, HANGAR_H, HANGAR_Z0 - 0.4}}, RoomLook::WALL, Use::SOLID); // the force field
        _put(around({0, 25.7, HANGAR_Z0}, {HANGAR_W, 0.6, 0.8}), RoomLook::TRIM, Use::SHOWN);
        for (const double z : RIBS) {
            _pair(around({31.4, HANGAR_H / 2, z}, {1.2, HANGAR_H, 1.6}), RoomLook::TRIM);
            _put(around({0, 25.6, z}, {HANGAR_W, 0.8, 1.1}), RoomLook::TRIM, Use::SHOWN); // a beam for its lights
        }
        _put(around({0, 0.03, -16}, {4, 0.06, 6}), RoomLook::DECK, Use::SHOWN); // the way to the pad
    }

    void _bulkhead() {
        const double x = HANGAR_W / 2, c = CONC_W / 2, from = HANGAR_Z1, to = HANGAR_Z1 + 1;
        // The bulkhead is 1 m thick, from z = -2 to -1. Three pieces leave the front of the
        // concourse open: this pair beside it, one above its ceiling, and one above the doorway,
        // which is 6 m wide and 3.5 m high.
        _pair({{c, -1, from}, {x + 1, HANGAR_H + 1, to}}, RoomLook::WALL);
        _put({{-c, CONC_H, from}, {c, HANGAR_H + 1, to}}, RoomLook::WALL);
        _put({{-3, 3.5, from}, {3, CONC_H, to}}, RoomLook::WALL);
        // Girders across the wall above, which is as high as a house.
        for (const double height : {8.6, 17.4})
            _put(around({0, height, from - 0.25}, {HANGAR_W, 0.9, 0.5}), RoomLook::TRIM, Use::SHOWN);
        // These run from 8.6, the middle of the lower girder, up to the ceiling at 26. They stand
        // out 0.3 m and the girders 0.5 m, so no two faces share a plane.
        for (const double at : {6.5, 18.0})
            _pair(around({at, 17.3, from - 0.15}, {0.9, 17.4, 0.3}), RoomLook::TRIM, Use::SHOWN);
        // Beside the doorway a window takes most of it.
        _pair({{3, -1, from}, {c, CONC_H, to}}, RoomLook::WALL, Use::SOLID);
        // One solid box stops people across the whole width, glass included. What is seen and what
        // shades are four strips around an opening from x = 3.5 to 13.5 and y = 1.3 to 5.7,
        // through which light and taps pass. The scene's panes have the same measures and must
        // change with them.
        _pair({{3, -1, from}, {c, 1.3, to}}, RoomLook::WALL, Use::SHOWN | Use::SHADES);
        _pair({{3, 5.7, from}, {c, CONC_H, to}}, RoomLook::WALL, Use::SHOWN | Use::SHADES);
        _pair({{3, 1.3, from}, {3.5, 5.7, to}}, RoomLook::TRIM, Use::SHOWN | Use::SHADES);
        _pair({{13.5, 1.3, from}, {c, 5.7, to}}, RoomLook::TRIM, Use::SHOWN | Use::SHADES);
        // Bars are only shown: they neither shade nor stop a tap on something behind the window.
        for (const double bar : {6.75, 10.0})
            _pair(around({bar, 3.5, (from + to) / 2}, {0.16, 4.4, 0.4}), RoomLook::TRIM, Use::SHOWN);
        // Covers the seam of the two floors at z = -2, and is only 2 cm high, without being solid.
        _put({{-3, 0, from - 0.2}, {3, 0.02, to + 0.2}}, RoomLook::DECK, Use::SHOWN); // a threshold
    }

    void _concourse() {
        const double x = CONC_W / 2, from = HANGAR_Z1;
        _put({{-x - 1, -1, from}, {x + 1, 0, CONC_Z1 + 1}}, RoomLook::FLOOR);
        // Begins 1 m later than the floor, because the bulkhead's piece above the doorway fills
        // that metre up to the same height.
        _put({{-x - 1, CONC_H, from + 1}, {x + 1, CONC_H + 1, CONC_Z1 + 1}}, RoomLook::CEILING);
        _pair({{x, -1, from + 1}, {x + 1, CONC_H + 1, CONC_Z1 + 1}}, RoomLook::WALL);
        _put({{-x - 1, -1, CONC_Z1}, {x + 1, CONC_H + 1, CONC_Z1 + 1}}, RoomLook::WALL);
        _put(around({0, 0.01, 14}, {3, 0.02, 30}), RoomLook::DECK, Use::SHOWN);
        for (const double z : PILASTERS) _pair(around({x - 0.25, CONC_H / 2, z}, {0.5, CONC_H, 0.9}), RoomLook::TRIM);
        for (const double z : CONCOURSE_LAMPS)
            _put(around({0, CONC_H - 0.1, z}, {22.6, 0.2, 1.1}), RoomLook::TRIM, Use::SHOWN);
        for (const double z : {9, 23}) { // benches
            // The seat spans heights 0.36 to 0.5 and rests on a smaller base that ends at 0.36.
            _pair(around({6, 0.43, z}, {1, 0.14, 3}), RoomLook::TRIM);
            _pair(around({6, 0.18, z}, {0.6, 0.36, 2.4}), RoomLook::DECK);
        }
    }

    // Stops people like a wall, but is made of bars.
    void _rail(const Vec2& from, const Vec2& to) {
        // `from` and `to` lie on the floor, so their y is the station's z. `along` holds the
        // rail's extent on each axis and is 0 across it, which `thick` relies on: rails have to
        // run along x or z.
        const Vec3 a(from.x, 0, from.y), b(to.x, 0, to.y), middle = (a + b) * 0.5, along = glm::abs(b - a);
        const auto thick = [&](double width) {
            // Gives width only to an axis without extent. From (-20, -57.5) to (20, -57.5),
            // `along` is (40, 0, 0) and a width of 0.2 makes it (40, 0, 0.2).
            return along + Vec3(along.x > 0 ? 0 : width, 0, along.z > 0 ? 0 : width);
        };
        _put(around(middle + UP * 0.55, thick(0.2) + UP * 1.1), RoomLook::PAINT, Use::SOLID);
        // Height of the middle and thickness of each bar. The lowest, from the floor to 0.18, is a
        // board: it gets the full width of 0.2 and is the one that shades.
        for (const auto& [height, size] : {std::pair(1.06, 0.08), {0.6, 0.05}, {0.09, 0.18}})
            _put(around(middle + UP * height, thick(size > 0.1 ? 0.2 : size) + UP * size), RoomLook::PAINT,
                 size > 0.1 ? Use::SHOWN | Use::SHADES : Use::SHOWN);
        // Rounding down makes gaps a little wider than 3.2 m: a rail of 40 m gets 12 gaps of 3.33
        // m and 13 posts. At least one gap keeps the division below from dividing by zero.
        const int gaps = std::max(static_cast<int>(length(b - a) / 3.2), 1);
        for (int i = 0; i <= gaps; ++i)
            _put(around(lerp(a, b, static_cast<double>(i) / gaps) + UP * 0.52, {0.09, 1.04, 0.09}), RoomLook::PAINT,
                 Use::SHOWN);
    }
    void _railing() {
        _rail({-20, -57.5}, {20, -57.5});
        // The front rails start at x = 6 on either side, which leaves 12 m open towards the
        // concourse.
        for (const double side : {-1, 1}) {
            _rail({side * 19.5, -57.5}, {side * 19.5, -18.5});
            _rail({side * 6, -18.5}, {side * 19.5, -18.5});
        }
        for (const Vec3& at : pad_posts()) _put(around(at + UP * 0.55, {0.18, 1.1, 0.18}), RoomLook::PAINT);
    }

    // A box in a frame.
    void _load(const Vec3& foot, const Vec3& size, RoomLook frame) {
        // `along` is the longer horizontal side; where both are equal it is z.
        const Vec3 middle = foot + UP * (size.y / 2), along = size.x > size.z ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
        // Is 0.12 m slimmer than the frames across its length, so they stand out by 0.06 m all
        // around and don't flicker in its faces.
        _put(around(middle, size - (1.0 - along) * 0.12), RoomLook::FREIGHT);
        // `frames` counts the gaps between frames and is a double, so that i / frames isn't cut to
        // a whole number. A load 6 m long gets three frames, at -2.9, 0 and 2.9 from its middle; a
        // crate of 1.2 m gets two, at -0.5 and 0.5. Each is 0.12 m thick.
        const double length = glm::dot(size, along), frames = length > 3 ? 2 : 1;
        for (double i = 0; i <= frames; ++i)
            _put(around(middle + along * ((length - 0.2) * (i / frames - 0.5)), size + along * (0.12 - length)), frame,
                 Use::SHOWN);
    }
    // What waits to be loaded, out of everybody's way.
    void _freight() {
        using enum RoomLook;
        // The heights matter for stacking: what stands on a load has its foot at 2.6, and on a
        // crate at 0.9.
        constexpr Vec3 ALONG{2.5, 2.6, 6}, ACROSS{6, 2.6, 2.5}, CRATE{1.2, 0.9, 1.1};
        _load({28.8, 0, -51}, ALONG, TRIM);
        _load({26, 0, -51.4}, ALONG, PAINT);
        _load({28.6, 2.6, -50.8}, ALONG, TRIM);
        _load({28, 0, -61}, ACROSS, TRIM);
        _load({-28.4, 0, -61}, ALONG, PAINT);
        _load({-28.6, 0, -21}, ALONG, TRIM);
        _load({-28.5, 2.6, -21.3}, ALONG, PAINT);
        _load({-25.8, 0, -20}, CRATE, TRIM);
        for (const Vec2& corner : {Vec2(30.6, -3), {-30.6, -3.1}, {12.9, 28.7}}) {
            _load({corner.x, 0, corner.y}, CRATE, TRIM);
            _load({corner.x + 0.05, 0.9, corner.y}, CRATE * 0.8, PAINT);
        }
        _load({11.4, 0, 29.2}, CRATE, PAINT);
    }
};

} // namespace

// Built at the first call, which may come from the background job that reckons the light; a static
// local is made just once even then. The reference holds for the whole run.
const std::vector<RoomBox>& room_boxes() {
    static const std::vector<RoomBox> boxes = Plan().boxes;
    return boxes;
}

std::vector<RoomGlow> room_glows() {
    std::vector<RoomGlow> glows;
    const auto put = [&](const Vec3& at, const Vec3& size, const Color& color, double energy) {
        glows.push_back({at, size, color, energy});
    };
    // Glows are given by their middle, so only x changes its sign, unlike the limits of a box in
    // `Plan::_pair`.
    const auto pair = [&](const Vec3& at, const Vec3& size, const Color& color, double energy) {
        put(at, size, color, energy);
        put({-at.x, at.y, at.z}, size, color, energy);
    };
    put({0, 0.03, HANGAR_Z0 + 0.4}, {HANGAR_W, 0.06, 0.4}, ORANGE, 2.4);
    for (const double z : RIBS) {
        // The ribs' inner faces are at x = 30.8. A strip from 30.75 to 30.81 stands out 5 cm and
        // is sunk in by 1 cm, so no gap shows. The tubes below the beams, whose undersides are at
        // 25.2, are set in the same way.
        pair({30.78, 3.2, z}, {0.06, 1.4, 0.25}, CYAN, 2.4);
        put({0, 25.18, z}, {60, 0.06, 0.35}, COOL, 2.2);
    }
    // The posts end at 1.1, and this cap starts at 1.11.
    for (const Vec3& at : pad_posts()) put(at + UP * 1.15, {0.3, 0.08, 0.3}, ORANGE, 2.6);
    pair({2.1, 0.05, -16}, {0.1, 0.1, 6}, BLUE, 2.4);
    put({0, 3.42, HANGAR_Z1 - 0.06}, {5.6, 0.08, 0.08}, CYAN, 2.6);
    put({0, 3.42, HANGAR_Z1 + 1.06}, {5.6, 0.08, 0.08}, CYAN, 2.6);
    pair({1.6, 0.03, 14}, {0.08, 0.05, 30}, BLUE, 2.2);
    for (const double z : PILASTERS) pair({CONC_W / 2 - 0.52, 3.5, z}, {0.05, 5.6, 0.1}, CYAN, 2.2);
    pair({CONC_W / 2 - 0.04, 0.12, 14.5}, {0.06, 0.08, 31}, BLUE, 2);
    put({0, 0.12, CONC_Z1 - 0.04}, {CONC_W, 0.08, 0.06}, BLUE, 2);
    for (const double z : CONCOURSE_LAMPS) put({0, CONC_H - 0.23, z}, {22, 0.06, 0.6}, COOL, 2.6);
    return glows;
}

// Read for the still light of the rooms, for the lamps that light moving things, for the haze and
// for the parked ship. A lamp with an `axis` is a spot light, and one without shines all around.
std::vector<StillLight::Lamp> room_lamps() {
    std::vector<StillLight::Lamp> lamps;
    for (const double side : {-18, 18}) {
        const Vec3 at(side, 24, -24);
        // The axis is the way from the lamp to a point 4 m above the pad's middle, about 30 m
        // long, well within the range of 50. Its length isn't 1, so whoever needs a direction has
        // to normalize it.
        lamps.push_back({.at = at, .color = COOL, .energy = 9, .range = 50, .axis = PAD + UP * 4.0 - at, .cone = 32});
    }
    lamps.push_back({.at = {0, 22, -38}, .color = COOL, .energy = 1.4, .range = 40});
    lamps.push_back({.at = {0, 8, -10}, .color = WARM, .energy = 1.3, .range = 26});
    lamps.push_back({.at = {0, 6, -68}, .color = {0.45, 0.65, 1.0}, .energy = 1.5, .range = 24});
    // What the bright pad throws back at the ship above it. Below the floor, so that it lights none.
    lamps.push_back({.at = PAD - UP * 4.0, .color = WARM, .energy = 1.2, .range = 26});
    for (const double z : CONCOURSE_LAMPS)
        lamps.push_back({.at = {0, CONC_H - 1.2, z}, .color = WARM, .energy = 0.9, .range = 14});
    lamps.push_back({.at = {0, 1.4, PLINTH.y}, .color = CYAN, .energy = 0.8, .range = 6});
    return lamps;
}

// These go only into the still light of the rooms, so their number costs nothing while the game
// runs, and they don't light the pilot or the ship.
std::vector<StillLight::Lamp> room_gleams() {
    std::vector<StillLight::Lamp> lamps;
    for (const double z : RIBS)
        lamps.push_back({.at = {0, 25, z}, .color = COOL, .energy = 0.35, .range = 24, .along = {30, 0, 0}});
    // Sixteen points stand in for the glowing ring that the scene lays on the pad. On a radius of
    // 16.4 they are about 6.4 m apart and reach 5 m each, so their light overlaps.
    for (int i = 0; i < 16; ++i) {
        const double turn = (i + 0.5) * TAU / 16;
        lamps.push_back({.at = PAD + Vec3(std::cos(turn) * 16.4, 0.9, std::sin(turn) * 16.4),
                         .color = ORANGE,
                         .energy = 0.5,
                         .range = 5});
    }
    for (const double side : {-1, 1}) {
        for (const double z : RIBS)
            lamps.push_back({.at = {side * 30.2, 3.2, z}, .color = CYAN, .energy = 0.6, .range = 6});
        for (const double z : PILASTERS)
            lamps.push_back({.at = {side * (CONC_W / 2 - 0.9), 3.5, z},
                             .color = CYAN,
                             .energy = 0.35,
                             .range = 4,
                             .along = {0, 2.6, 0}});
    }
    for (const VendorRow& kiosk : VENDORS) // a lamp above whoever buys there
        lamps.push_back({.at = {kiosk.at.x, 5.2, kiosk.at.y - 1.6},
                         .color = kiosk.color.lerp({1, 0.95, 0.88}, 0.5),
                         .energy = 1.1,
                         .range = 8});
    for (const double z : CONCOURSE_LAMPS)
        lamps.push_back({.at = {0, CONC_H - 0.5, z}, .color = COOL, .energy = 0.6, .range = 9, .along = {11, 0, 0}});
    return lamps;
}

static Vec3 facing(double yaw) { return rotation_deg({0, yaw, 0}) * FORWARD; }

Bounds StandPlace::turned(const Bounds& own) const {
    const Quat turn = rotation_deg({0, yaw, 0});
    Bounds result;
    // Two opposite corners are enough only while the box stays parallel to the axes, so `yaw` has
    // to be a multiple of 90 degrees. At 90, a desk of 1.3 by 0.6 becomes 0.6 by 1.3; `add` puts
    // the limits back in order.
    for (const Vec3& corner : {own.min, own.max}) result.add(turn * corner + Vec3(at.x, 0, at.y));
    return result;
}

// A negative distance gives a place behind the stand.
Vec3 StandPlace::in_front(double metres) const { return Vec3(at.x, 0, at.y) + facing(yaw) * metres; }

double ground_height(const Vec2& at) {
    const double away = distance(Vec3(at.x, 0, at.y), PAD);
    // A slope between the two radii: 0.3 up to 17 m from the middle, 0.15 at 17.25 and 0 from 17.5
    // on. The clamp keeps the pad flat and the floor around it at 0.
    return clamp01((PAD_FOOT - away) / (PAD_FOOT - PAD_RADIUS)) * PAD_HEIGHT;
}

} // namespace kt
