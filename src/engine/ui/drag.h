#pragma once

#include <memory>

namespace kt {

class Control;

// What is being dragged. Whoever starts a drag derives a type with what the receivers need to know; they test for it
// with `as`. It belongs to the view, so its source may be rebuilt meanwhile.
struct Drag {
    virtual ~Drag();
    template <class T> T* as() { return dynamic_cast<T*>(this); }

    std::unique_ptr<Control> picture; // follows the pointer, above everything; may be null
    bool shift = false, ctrl = false, alt = false; // held now
};

enum class DragEnd { TAKEN, REFUSED, ABORTED };

} // namespace kt
