#pragma once

#include <string>
#include <vector>

#include "data/vocab.h"
#include "engine/ui/button.h"
#include "screen/keys/controls.h"

namespace kt {

class Hud;
struct ModuleState;

std::string short_count(long long count); // "999", "1k"

// Switches a fitted module of the flown ship, or all modules of a weapon group, and shows how they work. It looks plainer
// on a phone.
class ModuleButton : public Button {
public:
    // `group` 0 is none: then there is one slot. `key` is the action that does the same as a click; a phone shows none.
    ModuleButton(Hud& hud, std::vector<int> slots, int group, std::string key = "");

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
    void _draw_at_desk(Canvas& canvas);
    void _draw_on_phone(Canvas& canvas) const;
    double _draw_key(Canvas& canvas, const Vec2& at);

    Hud& _hud;
    std::vector<int> _slots;
    int _group;
    std::string _key;
    WeaponType _charge = WeaponType::NONE;
    Color _color; // of the stripe
    Face _face;
    std::string _key_text; // of a keyboard's key; other buttons have a picture
    KeyPicture _key_picture;
    bool _key_stale = true;
};

} // namespace kt
