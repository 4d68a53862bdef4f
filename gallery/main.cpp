// Draws pictures of what the engine and the game can show, for the people who build them: `gallery TOPIC FOLDER`.
// Without arguments it lists its topics.

#include <algorithm>
#include <cstdio>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"

namespace kt {

static std::vector<GalleryTopic>& topics() {
    static std::vector<GalleryTopic> topics;
    return topics;
}

GalleryTopic::GalleryTopic(std::string_view name, std::string_view what, void (*draw)(Gallery&))
    : name(name), what(what), draw(draw) {
    topics().push_back(*this);
}

void Gallery::resize(int width, int height, double scale) {
    app.view().set_pixel_size(width, height);
    app.view().set_scale(scale);
}

void Gallery::run(double seconds) {
    for (int frame = 0; frame < std::max(1.0, seconds * 60); ++frame) app.step();
}

void Gallery::save(std::string_view name) { save(name, app.capture()); }

void Gallery::save(std::string_view name, const Image& image) {
    std::filesystem::create_directories(_folder);
    const Path file = _folder / strf("%s.png", name);
    if (!image.save_png(file))
        std::fprintf(stderr, "%s can't be written\n", file.c_str());
    else
        std::printf("%s\n", file.c_str());
}

static int run_gallery(std::string_view topic, const Path& folder) {
    for (const GalleryTopic& known : topics()) {
        if (known.name != topic) continue;
        const Path home = folder / "home"; // of the games that are shown: nobody's own saves
        std::filesystem::remove_all(home);
        set_user_folder(home);
        App app({.mode = App::Mode::OFFSCREEN});
        app.view().samples = 4; // as on a graphics card, whatever draws here
        Gallery gallery(app, folder);
        known.draw(gallery);
        return 0;
    }
    std::fprintf(stderr, "There is no topic \"%s\".\n", std::string(topic).c_str());
    return 1;
}

} // namespace kt

int main(int count, char** arguments) {
    if (count == 3) return kt::run_gallery(arguments[1], arguments[2]);
    std::puts("gallery TOPIC FOLDER draws pictures of:");
    std::ranges::sort(kt::topics(), {}, &kt::GalleryTopic::name);
    for (const auto& topic : kt::topics())
        std::printf("  %-12s %s\n", std::string(topic.name).c_str(), std::string(topic.what).c_str());
    return count == 1 ? 0 : 1;
}
