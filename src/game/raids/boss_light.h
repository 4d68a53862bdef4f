#pragma once

#include "engine/render/model_node.h"

namespace kt {

class Light;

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

// A window of light that opens behind a ship and looks at whoever that sings to.
class RoseWindow : public ModelNode {
public:
    explicit RoseWindow(const Color& color);

    void face(const Vec3& singer, const Vec3& listener);
    void flare();

protected:
    void ready() override; // it opens
};

// A hull that burns like a small star. `heat` is from 0 to 1.
class ReactorFire : public Node3D {
public:
    explicit ReactorFire(const Color& color);

    void burn(double heat);
    void cool(double heat); // from there down to nothing

private:
    ModelNode& _flames;
    Glare& _glare;
    Light& _light;
};

} // namespace kt
