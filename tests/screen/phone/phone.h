#pragma once

#include "screen/phone/phone_device.h"

namespace kt {

// As long as it lives, the game runs on a phone.
struct Phone : PhoneDevice {
    explicit Phone(double notch = 0) : notch(notch) { use(this); }
    ~Phone() override { use(nullptr); }
    bool is_phone() const override { return true; }
    double top_inset() const override { return notch; }
    void vibrate(double) override { ++buzzes; }

    double notch; // pixels
    int buzzes = 0;
};

} // namespace kt
