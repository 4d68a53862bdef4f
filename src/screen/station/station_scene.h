#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "engine/scene/node_3d.h"
#include "screen/station/ship_faces.h"

namespace kt {

class Camera;
class Light;
class ModelNode;
class PilotFigure;
class Sign;
struct Material;
struct Sky;

// Everything to be seen in a station's rooms. It shows what it is told and decides nothing.
class StationScene : public Node3D {
public:
    // `fine`: with what only a good graphics card draws quickly.
    explicit StationScene(bool fine);

    PilotFigure& pilot;
    Camera& camera;

    void show_station(std::string_view name, bool has_kiosks, std::shared_ptr<Sky> sky);
    void show_ship(HullRef hull); // on the pad; none leaves it empty
    static double ship_length(const HullDef& hull); // metres that it is shown with
    const std::vector<Face>& ship_faces() const { return _ship_faces; } // where it stands in the way
    void highlight(size_t stand, bool on);
    void show_beacon(const Vec3* at); // null takes it away
    void place_pilot(const Vec3& feet, double yaw); // radians
    void animate(double delta);

protected:
    void entered() override;

private:
    struct Stand {
        Node3D* root;
        std::shared_ptr<Material> screen;
        Light* lamp;
    };

    void _add_stands();
    void _add_signs();
    void _add_lamps();
    void _add_haze();
    void _add_hologram();
    void _add_beacon();
    void _add_glows();
    Sign& _sign(const Vec3& at, double yaw, std::string_view text, double size, const Color& color);

    const bool _fine;
    std::vector<Stand> _stands;
    std::vector<Node3D*> _kiosks; // gone where nobody sells anything
    std::vector<Light*> _hangar_lamps, _concourse_lamps; // near the doorway
    std::vector<double> _lamp_energy;
    Sign* _station_name = nullptr;
    Node3D* _hologram = nullptr;
    Node3D* _ship_holder = nullptr;
    std::vector<Face> _ship_faces;
    ModelNode* _ship_shadow = nullptr;
    ModelNode* _footprint = nullptr;
    Node3D* _beacon = nullptr;
    ModelNode* _gem = nullptr;
    std::shared_ptr<Sky> _sky;
};

} // namespace kt
