#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/ui/control.h"

namespace kt {

// What is selected in a window where more than one thing can be: any number of keys, all of one scope, which is a list
// or pane of the window. `changed` may come in the middle of a rebuild.
class MultiSelect {
public:
    Signal<> changed;
    std::string scope; // that has the selection

    void set_order(std::string_view scope, std::vector<std::string> keys); // what it lists now
    bool has(std::string_view key) const;
    int count() const { return static_cast<int>(_selected.size()); }
    std::vector<std::string> keys() const; // in the order of the list

    // With `ctrl` one more or one less, with `shift` all from the last one clicked.
    void click(std::string_view scope, std::string_view key, bool ctrl = false, bool shift = false);
    void toggle(std::string_view scope, std::string_view key);
    void select_all(std::string_view scope);
    void clear();
    void band_begin(std::string_view scope, bool additive);
    void band_update(const std::vector<std::string>& hits);

    // A band that the player draws over empty ground of `area`. `box` gets its rectangle on the canvas at each motion,
    // `empty_click` runs when none was drawn.
    static void attach_band(Control& area, std::function<void(bool additive)> begin,
                            std::function<void(const Rect& canvas)> box, std::function<void()> empty_click);
    static std::vector<std::string> hits(const OrderedMap<Ref<Control>, std::string>& rows, const Rect& canvas);

private:
    void _enter(std::string_view scope);

    std::map<std::string, std::vector<std::string>, std::less<>> _order;
    std::vector<std::string> _selected; // as they were chosen
    std::vector<std::string> _band_base;
    std::string _anchor; // the fixed end of a range
};

} // namespace kt
