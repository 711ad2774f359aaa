#include <librsvg/rsvg.h>

#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "Drawing.h"

namespace {

template <auto Free>
struct Freed {
    template <typename T>
    void operator()(T* object) const {
        Free(object);
    }
};

[[noreturn]] void Fail(GError* error) {
    const std::string message = error ? error->message : "it cannot be drawn";
    g_clear_error(&error);
    throw std::runtime_error(message);
}

}  // namespace

Picture Render(const std::string& svg, float scale) {
    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, Freed<g_object_unref>> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!drawing) Fail(error);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height)) {
        throw std::runtime_error("<svg> needs a width and a height");
    }
    const RsvgRectangle whole{0, 0, width * scale, height * scale};
    Picture picture{static_cast<int>(std::ceil(whole.width)), static_cast<int>(std::ceil(whole.height)), {}};
    const std::unique_ptr<cairo_surface_t, Freed<cairo_surface_destroy>> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height));
    const std::unique_ptr<cairo_t, Freed<cairo_destroy>> brush(cairo_create(surface.get()));
    if (!rsvg_handle_render_document(drawing.get(), brush.get(), &whole, &error)) Fail(error);

    // From native 32 bit words to bytes in the order that the game uploads.
    cairo_surface_flush(surface.get());
    const uint8_t* row = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    picture.rgba.reserve(static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height) * 4);
    for (int y = 0; y < picture.height; ++y, row += stride) {
        for (int x = 0; x < picture.width; ++x) {
            uint32_t pixel;
            std::memcpy(&pixel, row + x * 4, 4);
            for (const int shift : {16, 8, 0, 24}) picture.rgba.push_back(static_cast<uint8_t>(pixel >> shift));
        }
    }
    return picture;
}
