#pragma once

namespace kt {

// How many pirates guard each belt of a system with this security.
int pirates_at(double security);

} // namespace kt
