#pragma once

#include <string>

namespace kt {

// The clipboard as fields and texts use it. Without a running app it is a text that only this program sees.
std::string clipboard_text();
void set_clipboard_text(const std::string& text);

} // namespace kt
