#pragma once

#include <string>
#include <string_view>

#include "engine/app.h"
#include "engine/base/files.h"
#include "engine/render/image.h"

namespace kt {

// What a topic works with: an offscreen app and the folder for its pictures.
class Gallery {
public:
    Gallery(App& app, Path folder) : app(app), _folder(std::move(folder)) {}

    App& app;
    void resize(int width, int height, double scale = 1);
    void run(double seconds); // lets frames pass
    void save(std::string_view name); // what the app shows now, as "name.png"
    void save(std::string_view name, const Image& image);

private:
    Path _folder;
};

// A topic announces itself: `static const GalleryTopic SHIPS{"ships", "every hull, by class", draw_ships};`
struct GalleryTopic {
    GalleryTopic(std::string_view name, std::string_view what, void (*draw)(Gallery&));
    std::string_view name, what;
    void (*draw)(Gallery&);
};

} // namespace kt
