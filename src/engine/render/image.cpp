/*
 * Decodes, edits and encodes pictures held as packed rows of four bytes a pixel, with the stb
 * libraries compiled in as functions private to this unit. An image without pixels stands for a
 * failure to load, and `Texture::load` turns it into null. Resizing and cropping build a new
 * image, while `blend` and `set_pixel` write in place. A texture passes its names to
 * `drop_gpu_texture` when it is destroyed.
 */
#include "engine/render/image.h"

#include <cstring>
#include <limits>

#include "engine/render/gpu_garbage.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#define STB_IMAGE_RESIZE_STATIC
#include <stb/stb_image.h>
#include <stb/stb_image_resize.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace kt {

Image::Image(int width, int height, const Color& fill) {
    if (width <= 0 || height <= 0) return;
    _width = width;
    _height = height;
    _pixels.resize(static_cast<size_t>(width) * height * 4);
    const uint8_t color[4] = {to_byte(fill.r), to_byte(fill.g), to_byte(fill.b), to_byte(fill.a)};
    for (size_t i = 0; i < _pixels.size(); i += 4) std::memcpy(&_pixels[i], color, 4);
}

Image Image::load(const Path& file) {
    const auto bytes = read_file(file);
    return bytes ? from_png(*bytes) : Image();
}

Image Image::from_png(std::string_view bytes) {
    Image image;
    // stb takes the length as an int, so anything longer has to be turned away before the cast.
    if (bytes.empty() || bytes.size() > static_cast<size_t>(std::numeric_limits<int>::max())) return image;
    int width = 0, height = 0, channels = 0;
    // The closing 4 has stb expand the picture to four channels whatever the file holds, so the
    // size computed below fits grey files too.
    uint8_t* pixels = stbi_load_from_memory(reinterpret_cast<const uint8_t*>(bytes.data()),
                                            static_cast<int>(bytes.size()), &width, &height, &channels, 4);
    if (!pixels) return image;
    image._width = width;
    image._height = height;
    image._pixels.assign(pixels, pixels + static_cast<size_t>(width) * height * 4);
    stbi_image_free(pixels);
    return image;
}

Color Image::pixel(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return {0, 0, 0, 0};
    const uint8_t* p = &_pixels[(static_cast<size_t>(y) * _width + x) * 4];
    return {p[0] / 255.0, p[1] / 255.0, p[2] / 255.0, p[3] / 255.0};
}

void Image::set_pixel(int x, int y, const Color& color) {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return;
    uint8_t* p = &_pixels[(static_cast<size_t>(y) * _width + x) * 4];
    p[0] = to_byte(color.r), p[1] = to_byte(color.g), p[2] = to_byte(color.b), p[3] = to_byte(color.a);
}

Image Image::resized(int width, int height) const {
    Image result(width, height);
    if (empty() || result.empty()) return result;
    if (width == _width && height == _height) return *this;
    // Stride 0 means packed rows. Channel 3 is named as alpha, so that the colours of clear pixels
    // do not bleed into visible ones, and colours are filtered as linear light.
    stbir_resize_uint8_srgb(_pixels.data(), _width, _height, 0, result._pixels.data(), width, height, 0, 4, 3, 0);
    return result;
}

Image Image::cropped(int x, int y, int width, int height) const {
    Image result(width, height);
    // The overlap in columns of the source: with x = -2, width 10 and a source 5 wide it runs from
    // 0 to 5 and lands at column 2 of the result. A negative width has become 0 in `result`.
    const int left = std::max(x, 0), right = std::min(x + result._width, _width);
    if (left >= right) return result;
    for (int row = std::max(y, 0); row < std::min(y + result._height, _height); ++row) {
        std::memcpy(&result._pixels[(static_cast<size_t>(row - y) * result._width + left - x) * 4],
                    &_pixels[(static_cast<size_t>(row) * _width + left) * 4], static_cast<size_t>(right - left) * 4);
    }
    return result;
}

void Image::blend(const Image& over, int x, int y) {
    for (int row = std::max(y, 0); row < std::min(y + over._height, _height); ++row) {
        for (int column = std::max(x, 0); column < std::min(x + over._width, _width); ++column) {
            const Color top = over.pixel(column - x, row - y), below = pixel(column, row);
            const double alpha = top.a + below.a * (1 - top.a);
            if (alpha <= 0) continue;
            // Stored colours are not multiplied by alpha, so they are weighted here and the sum is
            // divided again: white at half alpha gives 0.5 over opaque black, but stays white over
            // a clear pixel.
            const auto mixed = [&](float a, float b) { return (a * top.a + b * below.a * (1 - top.a)) / alpha; };
            set_pixel(column, row, {mixed(top.r, below.r), mixed(top.g, below.g), mixed(top.b, below.b), alpha});
        }
    }
}

std::string Image::to_png() const {
    std::string bytes;
    if (empty()) return bytes;
    const auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(data), size);
    };
    stbi_write_png_to_func(append, &bytes, _width, _height, 4, _pixels.data(), _width * 4);
    return bytes;
}

// The check comes first, so an empty image leaves a file that is already there untouched.
bool Image::save_png(const Path& file) const { return !empty() && write_file(file, to_png()); }

std::shared_ptr<Texture> Texture::load(const Path& file, bool repeat) {
    Image image = Image::load(file);
    return image.empty() ? nullptr : std::make_shared<Texture>(std::move(image), repeat);
}

Texture::~Texture() { drop_gpu_texture(gpu.renderer, gpu.name, gpu.frame_buffer); }

} // namespace kt
