#pragma once

#include <string>

#include "engine/render/model_node.h"

namespace kt {

// A text in the world with a dark edge around its letters, centred on its place and read from +z.
class Sign : public ModelNode {
public:
    // `size` is that of the font, in units. Painted letters have no edge.
    Sign(std::string_view text, double size, const Color& color, bool edge = true);

    void set_text(std::string_view text);
    const std::string& text() const { return _text; }
    // Towards whoever looks, but always upright.
    void set_turning(bool on) { material->faces_camera = material->upright = on; }

private:
    std::string _text;
    double _size;
    bool _edge;
};

} // namespace kt
