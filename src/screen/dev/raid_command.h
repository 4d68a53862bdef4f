#pragma once

namespace kt {

class DevConsole;
class Raids;

void add_raid_command(DevConsole& console, Raids& raids); // "raid"

} // namespace kt
