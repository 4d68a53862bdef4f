/*
 * Holds the long texts of the handbook as plain data, which Handbook::page() cuts into lines and
 * turns into markup. The first text goes to everybody, the second only to players with a keyboard.
 * Line breaks and indents are therefore part of the format: a line without a blank in front is a
 * heading, and each line is kept, reworded or dropped on its own. Figures in the prose are typed
 * in by hand and not taken from the game's constants, so a change to a rule of the game has to be
 * made here as well.
 */
#include "screen/windows/handbook.h"

namespace kt {

// Written for mouse and keyboard, then adapted line by line for others. Without keys, the first
// line under FLIGHT goes because it names the mouse, and the one about the console because of its
// "{#" markers. "Double-click empty space" goes for a pad and stays for a thumb, and the line that
// begins with "{@controls}" goes for a thumb. A dropped line takes all its words along while its
// neighbours stay, which matters where a sentence runs over two lines. The break before the
// closing bracket is needed: the next section is joined on directly, and its heading must begin a
// line.
const std::string_view Handbook::TEXT = R"(FLIGHT
  Hold a mouse button and drag to look around. The wheel zooms.
  Double-click empty space and your ship flies that way.
  {@stop} stops the ship. Beside its gauges you set how fast it flies.
  {@tactical} draws ranges around your ship: who reaches whom.
  {@dps} shows the damage you deal and take each second.
  {@fleet} opens the fleet window, where more pilots join you.
  Up to six fly together: {@pilot_1} to {@pilot_6} change seats.
SELECTING & TARGETING
  Click a bracket in space or a row of the overview to select it.
  {@lock} locks what is selected.
  So does a click on a bracket with {#key_Ctrl} held down.
  Weapons fire at the active target. {@cycle_target} makes the next one active.
  Right-click almost anything: objects in space, modules, items,
  ships in a hangar. The menu says what can be done with it.
COMMANDS ON SELECTED ITEM
  {@approach}  approach it
  {@orbit}  orbit at 500 m
  {@keep_range}  keep a distance of 2.5 km
  {@warp}  warp to it, from 15 km away or more
  {@action}  dock, jump through the gate, or loot the wreck
  The last one warps and flies there first, however far it is.
MODULES
  High slots: {@high_1} to {@high_8}. Weapons, mining beams, launchers.
  Mid slots: {@mid_1} to {@mid_8}. Shield boosters, afterburners, webs.
  Low slots: {@low_1} to {@low_8}. Armor hardeners; all others always work.
  {@group_1} to {@group_4} fire a whole group of weapons at once.
  Weapons are put into groups in the fitting window.
  Modules run on capacitor. When it is empty, they stop, and a fight is
  lost soon after. Switch off what you don't need.
  Rail drivers, bomb and corrosion launchers take charges from your hold.
  Docking moves those to your hangar: take some along before you undock.
  Up to its optimal range a turret hits well. At one falloff beyond,
  half its shots miss; at two, nearly all of them.
  Turrets also have to keep up with the target. What circles you fast
  and close is hard to hit: slow it down, or get some distance.
DAMAGE TYPES & RESISTANCES
  Lasers deal EM and thermal damage, rails kinetic and thermal.
  Conduit beams: thermal, some kinetic. Corrosion: explosive, some kinetic.
  Shockwaves are kinetic and explosive, bombs all explosive.
  Shots eat the shield first, then armor, then hull. No hull, no ship.
  Each layer resists each type differently. A bare shield stops no EM
  damage at all, bare armor very little explosive.
  Shield and armor hardeners mend that while they run, other tank
  modules all the time. The second one for the same type counts 87%,
  the third 57%, the fourth 28%: spread them.
  Who shoots what, and what hurts them most:
  Freebooters  explosive and kinetic; weak to thermal
  Syndicate  kinetic and thermal; weak to EM
  Hive  explosive and kinetic; weak to kinetic
  Covenant  EM and thermal; weak to explosive
ELECTRONIC WARFARE & TURRET SUPPORT
  Webs slow a ship. Painters make it easier to hit and to lock.
  Dampeners shorten its lock range, tracking disruptors blind its turrets.
  Jammers may break all its locks. Neutralizers drain its capacitor, and a
  Nosferatu hands you what it drains.
  Warp disruptors hold a ship here. Scramblers hold it harder and shut
  down its microwarp drive.
  Badges on a target's card show what works on it. Those beside your
  own gauge show what works on you.
  Warp core stabilizers in low slots let you warp all the same: each one
  makes up for one point. A disruptor has one, a scrambler two.
  Tracking computers and enhancers give your turrets reach and aim.
  Pirates bring such toys only where security is below 0.5:
  Freebooters web and paint, the Syndicate webs and disrupts tracking,
  the Hive webs and drains, the Covenant dampens, drains and holds you.
  In null-sec, any pirate frigate may carry a scrambler.
AREA WEAPONS
  A shockwave emitter hits everything hostile around your ship and needs
  no target. A bomb flies to its target and hits what is near it there.
  Bombs do little to ships much smaller than they are made for.
  In high-sec your blasts spare neutral pilots. Below 0.5 they spare
  nobody but your own, and neutral pilots may shoot back.
CONDUIT BEAMS & CORROSION
  A conduit beam grows 10% stronger with each cycle on one target, up to
  two and a half times its damage. Change the target, lose the lock or
  leave it off for 3 seconds, and it starts again from the bottom.
  Corrosion canisters never miss if they arrive. Each one adds a stack
  that eats on for 6 seconds. One launcher builds up to ten, on some hulls
  more, and every hit keeps them all alive.
DRONES
  The drone bay says how many you carry, the bandwidth how many can fly.
  {@drones_launch} launches all of them, {@drones_recall} calls them back.
  {@drones_order} sends them at your target: to shoot, or to mine.
  {@drones_window} opens their window. Aggressive drones defend you unasked.
  They obey up to 30 km away, farther with the right hull or modules.
  When you warp, jump or dock they are back in the bay by themselves.
SUPERCARRIERS
  A supercarrier carries four to six whole frigates with their own fits.
  Dock, open the fitting window and load them from your ship hangar.
  There you can also change their modules.
  They obey the same orders as drones: {@drones_launch} launches them,
  {@drones_order} sends them in, {@drones_recall} brings them home.
  {@drones_window} shows how they are doing.
  A frigate that is shot down is gone, with everything fitted to it.
TRAVEL
  {@map} opens the star map. Click a system to make it your destination.
  {@autopilot} flies there, gate by gate. It never docks for you.
  Security tells how safe a system is: high-sec from 0.5 up, low-sec
  above 0.0, null-sec from there down. The lower, the more pirates, the
  better the ore, and the fewer friends.
MAKING MONEY
  Mining: fly to an asteroid belt, lock a rock, switch on your mining beam.
  When the hold is full, dock and sell the ore. Begin with that.
  Bounties: every pirate you destroy pays at once. Loot the wreck, too:
  the overview lists wrecks and containers under All.
  Dock now and then. A lost ship takes its cargo and its modules along;
  the insurance pays 40% of the hull.
REGIONS
  155 systems in 22 regions, each with its own market and its own pirates.
  Four of them are the heartland: Core Worlds, Syndicate Reach, Ashen
  Drift and Veil Marches. Farther out, most regions know no law.
  Stations sell what their region builds. Right-click a system on the
  star map to learn what is dug and sold there.
  Rare ores lie where it is dangerous: Lumenite from security 0.6 down,
  Voidglass from 0.4 down. A unit of Ferrite brings about 1.5 CR,
  Cobaltine 4, Lumenite 10 and Voidglass 30.
OTHER CAPSULEERS
  360 other pilots mine, haul, hunt and die in the same galaxy.
  The LOCAL list shows who is in your system. Read it before you undock.
  Most leave you alone. Hunters don't, wherever security is below 0.5.
  What the others sell and buy moves the ore prices of each region.
COMBAT SITES & EXPLORATION
  Anomalies are pirate camps that stand open in the overview. Warp in.
  The next wave comes when the last ship of this one is gone. After
  the last wave a cache is yours: loot it.
  Signatures are hidden, and their caches richer. Fit a probe launcher,
  open the scanner with {@scanner}, launch probes and analyze.
  Move the probes to the signal, give them a smaller range, analyze
  again. At 100% you can warp there.
RAIDS
  A group of ships against a boss: the raids window lists them.
  {@raids} opens it.
  Hire wingmen or bring your fleet, and enter from anywhere in space.
  The raid's frame says what the fight asks of you.
  Marks in space are about to burst: be out of them in time.
  What the boss leaves is in a cache. Loot it before you go home.
MISSIONS
  Agents live at high-sec stations. Their offers change every half hour.
  Combat: destroy a pirate force, then come back for your reward.
  Courier: carry a package to another station; you are paid there.
  Mining: bring the ore that they ask for.
  Each finished mission raises your standing in that region, and with it
  come better missions. Giving up costs standing.
POINTS OF INTEREST
  Derelicts, ship graveyards, comms relays, precursor ruins, ore pockets
  and monuments: every system has some. Fly up close.
  The first visit pays a discovery bonus. Most hold something more, and
  ruins below security 0.5 have guards. What you took is back after 3 hours.
MARKET ORDERS
  Each NPC station has an order book. Buy and sell there at once, or
  name your own price and wait; the order stands while you fly.
  The broker takes 1% of an order, and never less than 10 CR.
  Shelves are limited: what you buy up is back within 3 hours.
  Nobody pays you more for a thing than the station itself asks.
YOUR OWN STRUCTURES
  Buy an anchoring kit and bring a big hold. Kits weigh in at 1,000 m3
  for an outpost and 8,000 m3 for a citadel.
  Anchor it in null-sec, 100 km or more from stations, gates and other
  structures: the menu of your ship's gauges does it.
  It comes online after a minute, a citadel after three.
  Then it is your home: hangar, repairs, fitting, industry. There is no
  market, but a citadel buys ore for 90% of its price.
  To move it, right-click it and unanchor it. You get the kit back.
INDUSTRY
  {@industry} opens the industry window.
  Refine ore into materials, 100 units at a time.
  Buy a blueprint once and keep it for good. A job takes materials and a
  fee, and goes on while you fly, sleep or switch the game off.
  A station runs 2 of your jobs at once, an outpost 4, a citadel 8.
OTHER
  {@cargo} opens the inventory, {@help} this handbook.
  {@undock} undocks. {@deselect} closes windows, then clears the selection.
  {@controls} shows all keys and buttons. Any action can go on any of them.
  {#key_QuoteLeft} or {#key_F12} opens the developer console.
  The game saves itself when you dock, undock, jump or trade. Dock before
  you quit, or you lose what you did since.
  Can't decide? Right-click items or ships to compare them side by side.
)";

// Joined on only when the player has keys, so it skips without_keys: the words "mouse" and "Click"
// can stand here without a line being lost. It comes last on the page and needs no line break at
// its end. The four walking markers touch each other on purpose of layout, with no blanks between
// the keys. Quotes may be used freely in a raw string, but a closing bracket directly followed by
// a quote would end it.
const std::string_view Handbook::WITH_MOUSE_AND_KEYS = R"(WINDOWS
  Drag a window by any free spot, or by its edges to resize it.
  It opens there again next time. "Reset window layout" below puts
  everything back.
  The button " _ " sends a window to the bar at the left. A click there
  brings it back.
STATION INTERIOR
  {@walk_toggle} takes you out of the station window and onto your feet.
  {@walk_fwd}{@walk_left}{@walk_back}{@walk_right} walk, with {@run} held you run.
  Click to look around with the mouse. {@deselect} frees the pointer.
  {@camera_view} looks through your eyes or over your shoulder.
  {@use} uses the terminal in front of you: every service has one.)";

} // namespace kt
