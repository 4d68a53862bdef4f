#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/math.h"
#include "engine/render/texture_ref.h"

namespace kt {

// A picture in memory: 8 bits each of red, green, blue and alpha, the top row first. Needs no window.
class Image {
public:
    Image() = default;
    Image(int width, int height, const Color& fill = {0, 0, 0, 0});
    // PNG or JPEG. An empty image when the file is missing or no picture.
    static Image load(const Path& file);
    static Image from_png(std::string_view bytes);

    int width() const { return _width; }
    int height() const { return _height; }
    bool empty() const { return _pixels.empty(); }
    Color pixel(int x, int y) const; // clear where the image has none
    void set_pixel(int x, int y, const Color& color);
    std::span<uint8_t> bytes() { return _pixels; }
    std::span<const uint8_t> bytes() const { return _pixels; }

    Image resized(int width, int height) const; // with a high-quality filter
    Image cropped(int x, int y, int width, int height) const; // clear where it reaches outside
    void blend(const Image& over, int x, int y); // lays `over` on this image, by its alpha
    std::string to_png() const;
    bool save_png(const Path& file) const;

private:
    int _width = 0, _height = 0;
    std::vector<uint8_t> _pixels;
};

// A picture that can be drawn. It reaches the graphics card on its first use, and again after a change.
class Texture {
public:
    explicit Texture(Image image, bool repeat = false) : _image(std::move(image)), _repeat(repeat) {}
    // A texture that the renderer fills: the picture of an inner view.
    Texture(int width, int height) : _width(width), _height(height) {}
    // Null when the file is missing or no picture.
    static std::shared_ptr<Texture> load(const Path& file, bool repeat = false);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int width() const { return _image.empty() ? _width : _image.width(); }
    int height() const { return _image.empty() ? _height : _image.height(); }
    const Image& image() const { return _image; }
    bool repeats() const { return _repeat; }
    // Whether the renderer fills it: its colours are then multiplied by its alpha already.
    bool is_target() const { return _image.empty(); }
    // For a texture that the renderer fills, before the next drawing into it.
    void set_size(int width, int height) { _width = width, _height = height; }
    // For changes in place; `changed` sends the rows between `top` and `bottom` again.
    Image& edit() { return _image; }
    void changed(int top, int bottom) {
        ++_version;
        gpu.top = std::min(gpu.top, top), gpu.bottom = std::max(gpu.bottom, bottom);
    }
    uint32_t version() const { return _version; }

    // For the renderer alone.
    struct Gpu {
        uint32_t name = 0, frame_buffer = 0, version = 0, renderer = 0;
        int width = 0, height = 0;
        int top = 1 << 20, bottom = 0; // the rows that changed since it was sent
    };
    mutable Gpu gpu;

private:
    Image _image;
    int _width = 0, _height = 0;
    bool _repeat = false;
    uint32_t _version = 1;
};

} // namespace kt
