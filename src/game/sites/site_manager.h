#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "game/core/manager.h"
#include "game/sites/site_record.h"
#include "sim/refusal.h"

namespace kt {

class Ship;
class SiteBeacon;
struct SiteKind;

// The combat sites of every system that the player has visited: their beacons, the pirates that warp in wave by wave, and
// what they leave behind. It also holds the probes with which hidden ones are found. Sources: site_manager, site_waves,
// site_scanning.
class SiteManager : public Manager {
public:
    explicit SiteManager(SpaceGame& game);

    static constexpr double ENGAGE_RANGE = 6000; // from centre to centre; within it the waves come
    using Site = std::shared_ptr<SiteRecord>;

    // ---- sites (site_manager.cpp, site_waves.cpp)
    std::vector<Site>& site_list(const std::string& system); // made on first use
    static std::string site_name(const SiteRecord& site);
    SiteBeacon* beacon_of(const SiteRecord& site) const; // null where none stands
    SiteBeacon& make_beacon(const Site& site); // or the one that stands
    void complete(const Site& site); // beaten: its cache stays
    void warp_to_site(const SiteRecord& site);
    std::map<int, std::vector<Ref<Ship>>> live; // by uid: who is left of a wave

    // ---- probes (site_scanning.cpp); points lie in the plane of the system
    struct Probe {
        Vec2 pos{0};
        int r = 0; // index into `SiteData::PROBE_RANGES`
        double range() const;
    };
    struct ScanRow {
        Site site;
        double strength;
        const ScanResult* result; // null without one
    };
    std::vector<Probe> probes;
    std::map<int, ScanResult> results; // by uid
    double analyzing = -1; // seconds since it began; below 0 while none runs
    static constexpr double ANALYZE_TIME = 2.5; // seconds
    // The signal strengths from which the player knows that a signature is a combat site, and which one.
    static constexpr double CLASSED = 0.25, IDENTIFIED = 0.75;

    ModuleRef launcher() const; // the first one fitted; null without one
    double scan_mult() const; // 0 without a launcher
    Refusal scan_refusal() const; // to use probes
    Vec2 probe_center() const;
    std::optional<Vec2> signal_of(const SiteRecord& site) const; // where it seems to be; nothing while unheard
    static Vec2 from_above(const Vec3& place) { return {place.x, place.z}; }
    void launch_probes();
    void recall_probes();
    void arrange(const Vec2& center, double spread); // in a ring of `spread` ranges
    void move_probes(const Vec2& by, int only = -1); // one probe, or all
    void step_range(int steps, int only = -1); // one probe, or all and the formation with them
    void analyze();
    struct Hearing {
        double strength = 0; // 0 to 1
        double range = 0; // of the finest probe that hears it
    };
    Hearing strength_for(const Vec2& place, double sig) const;
    std::vector<ScanRow> scan_rows(); // of this system, the strongest first
    Signal<> scan_changed; // sites, probes or results

    void on_enter_system(const std::string& system) override;
    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    void _top_up(const std::string& system);
    Site _new_site(const std::string& system, const SiteKind& kind);
    Site _site_from_save(const Json& saved, const std::string& system);
    Site _find(int uid);
    void _add_beacons();
    void _update_site(int uid);
    bool _wave_stands(const Site& site); // someone of it is left; a beaten one ends here
    void _spawn_wave(const Site& site, SiteBeacon& beacon);
    void _announce(const SiteRecord& site);
    void _finish_analysis();

    std::map<std::string, std::vector<Site>> _systems;
    int _next_uid = 1;
    // Of this visit, by uid.
    std::map<int, Ref<SiteBeacon>> _beacons;
    std::map<int, double> _wave_wait; // seconds until the next wave may come
    std::vector<int> _announced;
    double _tick = 0, _topup; // seconds to the next round
};

} // namespace kt
