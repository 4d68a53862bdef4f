#pragma once

namespace kt {

// What only a phone can do or answer. This one stands for every other computer, which does nothing; a phone's own
// takes its place as `current` before the game starts.
class PhoneDevice {
public:
    virtual ~PhoneDevice() = default;
    static PhoneDevice& current() { return *_current; }
    static void use(PhoneDevice* device) { _current = device ? device : &_none; } // null: no phone

    virtual bool is_phone() const { return false; }
    virtual double top_inset() const { return 0; } // pixels that a notch takes from the top of the screen
    virtual void turn_upright() {} // and keep the screen so
    virtual void vibrate([[maybe_unused]] double seconds) {}
    virtual bool has_keyboard() const { return false; } // one on the screen
    virtual void toggle_keyboard() {}

private:
    static PhoneDevice _none;
    static PhoneDevice* _current;
};

inline PhoneDevice PhoneDevice::_none;
inline PhoneDevice* PhoneDevice::_current = &PhoneDevice::_none;

} // namespace kt
