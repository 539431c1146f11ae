/*
 * Paints single groups of an SVG through librsvg and cuts them to their visible pixels. The
 * drawing is parsed and styled once, in the constructor. Each draw then asks for the box of its
 * group, paints onto a canvas of that size, looks for the pixels that were really touched and
 * copies those with red and blue swapped. A refusal by the library or a canvas that can't be made
 * comes out as BakeError.
 */
#include "bake/Raster.h"

#include <cmath>
#include <memory>

#include "bake/Job.h"

namespace {

struct Canvas {
    Canvas(int width, int height) : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)) {
        if (cairo_surface_status(surface) != CAIRO_STATUS_SUCCESS) throw BakeError("a part is too large to draw");
    }
    ~Canvas() { cairo_surface_destroy(surface); }
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;
    const std::uint32_t* row(int y) const {
        // Rows may be padded, so the step is cairo's stride in bytes and not the width.
        return reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface) +
                                                      y * cairo_image_surface_get_stride(surface));
    }
    cairo_surface_t* surface;
};

// Takes over the error: its message is copied before the error is freed.
void check(bool good, GError* error) {
    if (good) return;
    std::string what = error ? error->message : "the SVG library gave up";
    g_clear_error(&error);
    throw BakeError(what);
}

// Cairo has blue in the lowest byte: 0xff112233 becomes 0xff332211.
std::uint32_t redFirst(std::uint32_t p) { return (p & 0xff00ff00u) | (p & 0xff) << 16 | (p >> 16 & 0xff); }

}  // namespace

Raster::Raster(const std::string& svg, const std::string& sheet, engine::Vec2 size) : view_{0, 0, size.x, size.y} {
    GError* error = nullptr;
    auto bytes = [](const std::string& s) { return reinterpret_cast<const guint8*>(s.data()); };
    handle_ = rsvg_handle_new_from_data(bytes(svg), svg.size(), &error);
    check(handle_, error);
    check(rsvg_handle_set_stylesheet(handle_, bytes(sheet), sheet.size(), &error), error);
}

Raster::~Raster() { g_object_unref(handle_); }

Pixels Raster::draw(const std::string& group) const {
    const std::string id = "#" + group;
    GError* error = nullptr;
    RsvgRectangle ink, logical;
    check(rsvg_handle_get_geometry_for_layer(handle_, id.c_str(), &view_, &ink, &logical, &error), error);

    // Whole pixels, so that parts put back at their corners give the whole drawing again. The box knows nothing of
    // clip paths and may be much larger than what is seen.
    const int left = static_cast<int>(std::floor(ink.x)) - 1, top = static_cast<int>(std::floor(ink.y)) - 1;
    const int width = static_cast<int>(std::ceil(ink.x + ink.width)) + 1 - left;
    const int height = static_cast<int>(std::ceil(ink.y + ink.height)) + 1 - top;
    Canvas canvas(width, height);
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> pen(cairo_create(canvas.surface), cairo_destroy);
    // Moves the corner of the box to the canvas's origin.
    cairo_translate(pen.get(), -left, -top);
    check(rsvg_handle_render_layer(handle_, pen.get(), id.c_str(), &view_, &error), error);
    // Cairo may hold drawing back; it must be finished before the pixels are read directly.
    cairo_surface_flush(canvas.surface);

    // The bounds start inside out, so x1 stays below 0 when nothing was painted.
    int x0 = width, y0 = height, x1 = -1, y1 = -1;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (canvas.row(y)[x])
                x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
    Pixels cut;
    if (x1 < 0) return cut;
    // From x0 to x1 are x1 - x0 + 1 pixels; the other two are the clear border.
    cut = {left + x0 - 1, top + y0 - 1, x1 - x0 + 3, y1 - y0 + 3, {}};
    cut.data.resize(static_cast<std::size_t>(cut.width * cut.height));
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x)
            cut.data[static_cast<std::size_t>((y - y0 + 1) * cut.width + x - x0 + 1)] = redFirst(canvas.row(y)[x]);
    return cut;
}
