#pragma once

#include <string>
#include <vector>

#include "data/vocab.h"
#include "engine/ui/button.h"
#include "input/controls.h"

namespace kt {

class Hud;
struct ModuleDef;
struct ModuleState;

Color module_color(const ModuleDef& module); // by what it does

// Switches a fitted module on the module bar, or all modules of a weapon group, and shows how they work.
class ModuleButton : public Button {
public:
    // `key` is the action that does the same as a click. Without a group there is one slot.
    ModuleButton(Hud& hud, std::string key, std::vector<int> slots, int group = 0);

    void refresh(); // each frame; draws only what has changed
    const std::string& key() const { return _key; }

protected:
    void draw(Canvas& canvas) override;

private:
    // What stands on the button besides its icon.
    struct Face {
        bool fitted = false;
        int group = 0;
        long long charges = -1; // below 0: it burns none
        int ramp = 0; // percent
        bool full_ramp = false;
        int seconds = -1; // until siege mode ends
        bool stopping = false;
        double running = 0; // opacity of the green frame
        double cycle = 0; // pixels of the bar
        bool operator==(const Face&) const = default;
    };
    Face _read() const;
    void _read_module(Face& face, const ModuleState& module) const;
    void _draw_key(Canvas& canvas, const Vec2& at);

    Hud& _hud;
    std::string _key;
    std::vector<int> _slots;
    int _group;
    WeaponType _charge = WeaponType::NONE;
    Color _color; // of the stripe
    Face _face;
    std::string _key_text; // of a keyboard's key; other buttons have a picture
    KeyPicture _key_picture;
    bool _key_stale = true;
};

} // namespace kt
