#pragma once

#include "engine/render/model_node.h"

namespace kt {

// A ball of light around a boss, of a shader that knows its `strength`: from 0 to 1, and more for a moment when it bursts.
// Nobody collides with it.
class Shell : public ModelNode {
public:
    Shell(const SurfaceShader& shader, const Color& color, double r);

    template <class T> void set(std::string_view name, const T& value) { material->parameters.set(name, value); }
    void burst();
    void fade();

protected:
    void ready() override; // it rises

private:
    void _end(double strength, double size, double seconds);

    double _r;
};

// Light behind a boss: its hull stays black before it, from wherever one looks.
class Glare : public ModelNode {
public:
    explicit Glare(const Color& color, double r = 1);
};

} // namespace kt
