/*
 * Loads and saves the layout choices as three entries of one section; the defaults of
 * PhoneSettings stay for what the file holds in a wrong form.
 */
#include "screen/phone/phone_settings.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/settings.h"

namespace kt {

static constexpr std::string_view FILE_NAME = "phone.cfg", SECTION = "ui";
static constexpr double GAME_WIDTH = 720; // units of the game's interface that a screen has across, to begin with

// A screen 1080 pixels wide gives 1080 / 720 = 1.5; one of 480 gives 0.67 and is raised to 0.75.
double PhoneSettings::scale_for(double screen_width) {
    return std::clamp(screen_width / GAME_WIDTH, SMALLEST, LARGEST);
}

static void read_names(const Json& from, PhoneSettings::Names& names) {
    // Anything but an array keeps the defaults, while an empty array clears them: the player may
    // have chosen to hide nothing.
    if (!from.is_array()) return;
    names.clear();
    for (const Json& name : from)
        if (name.is_string()) names.insert(name.get<std::string>());
}

bool PhoneSettings::load(double screen_width) {
    const Settings file(FILE_NAME);
    if (!file.loaded()) {
        if (screen_width > 0) scale = scale_for(screen_width);
        return false;
    }
    const double stored = file.real(SECTION, "scale", scale);
    // std::clamp would let NaN through, as its comparisons with it are false.
    if (std::isfinite(stored)) scale = std::clamp(stored, SMALLEST, LARGEST);
    read_names(file.get(SECTION, "hidden_panels"), hidden);
    read_names(file.get(SECTION, "auto_grouped"), grouped);
    return true;
}

void PhoneSettings::save() const {
    Settings file(FILE_NAME);
    file.set(SECTION, "scale", scale);
    file.set(SECTION, "hidden_panels", hidden);
    file.set(SECTION, "auto_grouped", grouped);
    file.save();
}

} // namespace kt
