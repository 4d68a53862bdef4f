#include "raids/raids_window.h"

namespace kt {

RaidsWindow::RaidsWindow(Raids& raids) : _raids(raids) {}
void RaidsWindow::open() {}
void RaidsWindow::toggle() {}
void RaidsWindow::refresh() { (void)_raids; }

} // namespace kt
