/*
 * Paints the shadow that faces cast straight down, as a black image with the shadow in its alpha.
 * Each face loses its height and is filled into a grid of coverage, which is blurred at the end.
 * All faces must be added before picture is called, and picture only once, as it blurs the grid in
 * place.
 */
#include "screen/station/ship_shadow.h"

#include <algorithm>

namespace kt {

namespace {

constexpr int PIXELS = 96; // along the longer side
constexpr int SOFT = 3; // pixels to each side

class Shadow {
public:
    explicit Shadow(const Vec2& size) : _size(size), _width(_pixels(size.x)), _height(_pixels(size.y)) {}

    void add(const Face& face) {
        std::array<Vec2, 3> corners;
        // The origin falls in the middle of the image: with a size of 10 across and 96 pixels, x =
        // 2.5 lands at (0.25 + 0.5) * 96 = 72.
        for (size_t i = 0; i < 3; ++i) corners[i] = (Vec2(face[i].x, face[i].z) / _size + 0.5) * Vec2(_width, _height);
        _fill(corners);
    }

    Image picture() {
        for (int pass = 0; pass < 3; ++pass) _soften();
        Image image(_width, _height, {0, 0, 0, 0});
        for (int y = 0; y < _height; ++y)
            for (int x = 0; x < _width; ++x) image.set_pixel(x, y, {0, 0, 0, _at(x, y)});
        return image;
    }

private:
    // A size of 10 by 25 gives ceil(38.4) = 39 by 96 pixels.
    int _pixels(double side) const { return to_int(std::ceil(PIXELS * side / std::max(_size.x, _size.y))); }
    double& _at(int x, int y) { return _covered[static_cast<size_t>(y * _width + x)]; }

    void _fill(const std::array<Vec2, 3>& c) {
        const auto side = [](const Vec2& a, const Vec2& b, const Vec2& p) {
            return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
        };
        const double area = side(c[0], c[1], c[2]);
        // The limits keep faces that reach beyond the size from writing outside the grid. They
        // need at least 7 pixels on each side, as clamp requires its lower limit not to exceed the
        // upper.
        const auto row = [&](double at) { return std::clamp(to_int(at), SOFT, _height - SOFT - 1); };
        const auto column = [&](double at) { return std::clamp(to_int(at), SOFT, _width - SOFT - 1); };
        for (int y = row(std::min({c[0].y, c[1].y, c[2].y})); y <= row(std::max({c[0].y, c[1].y, c[2].y})); ++y) {
            for (int x = column(std::min({c[0].x, c[1].x, c[2].x})); x <= column(std::max({c[0].x, c[1].x, c[2].x}));
                 ++x) {
                const Vec2 middle(x + 0.5, y + 0.5);
                // Multiplying by the signed area makes the test work whichever way round the
                // corners run.
                const bool inside = side(c[0], c[1], middle) * area >= 0 && side(c[1], c[2], middle) * area >= 0 &&
                                    side(c[2], c[0], middle) * area >= 0;
                // Set and not added up, so overlapping faces and their order make no difference.
                if (inside) _at(x, y) = 1;
            }
        }
    }

    // Each pixel becomes the mean of its row, then of its column.
    void _soften() {
        for (const bool across : {true, false}) {
            // The means are read from a copy, or pixels already softened would run into the next
            // ones.
            const std::vector<double> sharp = _covered;
            for (int y = 0; y < _height; ++y) {
                for (int x = 0; x < _width; ++x) {
                    double sum = 0;
                    for (int i = -SOFT; i <= SOFT; ++i) {
                        const int column = x + (across ? i : 0), row = y + (across ? 0 : i);
                        // What lies outside counts as 0 but is still divided by 7, so a fully
                        // covered row comes to 4/7 at its first pixel.
                        if (std::min(column, row) >= 0 && column < _width && row < _height)
                            sum += sharp[static_cast<size_t>(row * _width + column)];
                    }
                    _at(x, y) = sum / (2 * SOFT + 1);
                }
            }
        }
    }

    // Members are initialised in this order: the width and height need _size, and the grid, which
    // starts at zero, needs both of them.
    const Vec2 _size;
    const int _width, _height;
    std::vector<double> _covered = std::vector<double>(static_cast<size_t>(_width * _height));
};

} // namespace

Image shadow_from_above(const std::vector<Face>& faces, const Vec2& size) {
    Shadow shadow(size);
    for (const Face& face : faces) shadow.add(face);
    return shadow.picture();
}

} // namespace kt
