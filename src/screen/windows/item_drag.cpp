/*
 * Gives dragged stacks their picture: the icon of the first one and, if there are several, a dark
 * strip with their number.
 */
#include "screen/windows/item_drag.h"

#include "engine/base/text.h"
#include "screen/core/widgets.h"

namespace kt {

static constexpr double SIZE = 56, COUNT_AT = 40, COUNT_SIZE = 12;

// There must be at least one stack, since front() is read unchecked. The number is of stacks, not
// of units.
ItemDrag::ItemDrag(Store from, Stacks dragged) : from(from), stacks(std::move(dragged)) {
    auto icon = std::make_unique<ItemIcon>(stacks.front().id, SIZE);
    icon->set_size({SIZE, SIZE});
    icon->set_opacity(0.85);
    if (stacks.size() > 1)
        icon->on_draw([text = strf("%d items", stacks.size())](Canvas& canvas) {
            const double width = Font::regular().width(text, COUNT_SIZE),
                         height = Font::regular().line_height(COUNT_SIZE);
            canvas.rect({0, COUNT_AT, width + 6, height}, {0, 0, 0, 0.75});
            canvas.text({3, COUNT_AT + Font::regular().ascent(COUNT_SIZE)}, text, COUNT_SIZE, {1, 1, 1});
        });
    picture = std::move(icon);
}

} // namespace kt
