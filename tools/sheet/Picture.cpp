/*
 * Draws with cairo what the engine would send to a graphics card. paint goes through the list's
 * quads, turns each texture page it meets into a cairo surface once, and lays that page through a
 * transform and a clip onto the picture. The pixels stay in the picture's surface, so several
 * calls of paint and text add up until save or encoded reads them.
 */
#include "sheet/Picture.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

#include <map>
#include <memory>
#include <stdexcept>

#include "engine/scene/TexturePages.h"

using namespace engine;

namespace {
// A page as cairo wants it: blue first.
class Page {
public:
    explicit Page(const TexturePage& page) : pixels_(page.pixels()) {
        // Swaps red and blue and leaves alpha and green: 0xAABBGGRR becomes 0xAARRGGBB.
        for (std::uint32_t& p : pixels_) p = (p & 0xff00ff00u) | (p & 0xff) << 16 | (p >> 16 & 0xff);
        // cairo doesn't copy these pixels, so pixels_ must neither move nor die before the
        // surface. The destructor's body ends the surface first, while the members still live.
        surface_ = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels_.data()),
                                                       CAIRO_FORMAT_ARGB32, page.width, page.height, page.width * 4);
        size = {static_cast<float>(page.width), static_cast<float>(page.height)};
    }
    // A copy would destroy the same surface twice. The map in paint builds its pages in place
    // instead.
    Page(const Page&) = delete;
    ~Page() { cairo_surface_destroy(surface_); }
    cairo_surface_t* surface() const { return surface_; }
    Vec2 size;

private:
    std::vector<std::uint32_t> pixels_;
    cairo_surface_t* surface_;
};
}  // namespace

Picture::Picture(int width, int height, Color ground)
    : width_(width),
      height_(height),
      surface_(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height)),
      pen_(cairo_create(surface_)) {
    cairo_set_source_rgb(pen_, ground.r, ground.g, ground.b);
    cairo_paint(pen_);
}

Picture::~Picture() {
    cairo_destroy(pen_);
    cairo_surface_destroy(surface_);
}

void Picture::paint(const DrawList& list) {
    std::map<PageId, Page> pages;
    const Vec2 corner = list.visible().min;
    // One scale, taken from the width, serves both directions, so the picture needs the
    // proportions of the visible part to be filled exactly.
    const float scale = static_cast<float>(width_) / list.visible().size().x;
    for (const DrawList::Batch& batch : list.batches())
        for (std::uint32_t i = 0; i + 3 < batch.vertexCount; i += 4) {
            // Four vertices in a row make a quad. Its page and its tint are read from the first of
            // them.
            const Vertex* v = &list.vertices()[batch.firstVertex + i];
            PageId id = batch.pages[v->page];
            const TexturePage* source = texturePages().find(id);
            if (!source) continue;
            // The page is converted only when it is met for the first time in this call.
            const Page& page = pages.try_emplace(id, *source).first->second;

            // From the page to the picture: both are known at three corners.
            auto onPage = [&](const Vertex& c) { return Vec2{c.u, c.v} * page.size; };
            auto here = [&](const Vertex& c) {
                const Vec2 place = (Vec2{c.x, c.y} - corner) * scale;
                // The list's y grows upwards and cairo's downwards: in a picture 630 high, 100
                // becomes 530.
                return Vec2{place.x, static_cast<float>(height_) - place.y};
            };
            auto spread = [](Vec2 origin, Vec2 x, Vec2 y) {
                return Affine{x.x - origin.x, x.y - origin.y, y.x - origin.x, y.y - origin.y, origin.x, origin.y};
            };
            // spread maps the unit square to a corner and its two neighbours. The inverse leads
            // from the page to the unit square, the other factor on to the picture. If page
            // corners (0,0), (10,0), (0,10) belong at (100,100), (120,100), (100,120), m doubles
            // and shifts by 100.
            Affine m =
                spread(here(v[0]), here(v[1]), here(v[3])) * spread(onPage(v[0]), onPage(v[1]), onPage(v[3])).inverse();
            // cairo refuses a matrix without an inverse and would then stay in its error state,
            // which stops all later drawing.
            if (std::abs(m.determinant()) < 1e-6f) continue;  // seen from its edge
            cairo_save(pen_);
            // The outline is given in picture coordinates, so it must become the clip before the
            // transform is set. Without the clip the whole page would be painted, not just this
            // piece.
            for (int k = 0; k < 4; ++k) cairo_line_to(pen_, here(v[k]).x, here(v[k]).y);
            cairo_clip(pen_);
            cairo_matrix_t matrix{m.a, m.b, m.c, m.d, m.tx, m.ty};
            cairo_transform(pen_, &matrix);
            cairo_set_source_surface(pen_, page.surface(), 0, 0);
            cairo_pattern_set_filter(cairo_get_source(pen_), CAIRO_FILTER_GOOD);
            // Of the tint only alpha is used: 0x80 paints at 128 / 255, about half.
            cairo_paint_with_alpha(pen_, (v->tint >> 24) / 255.0);
            cairo_restore(pen_);
        }
}

void Picture::text(Vec2 place, const std::string& text) {
    cairo_set_source_rgb(pen_, 0.17, 0.1, 0.18);
    cairo_set_font_size(pen_, 13);
    cairo_move_to(pen_, place.x, static_cast<float>(height_) - place.y);
    cairo_show_text(pen_, text.c_str());
    // Showing text leaves a current point behind, from which the next outline in paint would
    // otherwise begin.
    cairo_new_path(pen_);
}

bool Picture::save(const std::string& file) {
    return cairo_surface_write_to_png(surface_, file.c_str()) == CAIRO_STATUS_SUCCESS;
}

std::string Picture::encoded(const std::string& form) const {
    // The pointer releases the pixbuf also when the encoder fails and this throws.
    const std::unique_ptr<GdkPixbuf, void (*)(void*)> picture(
        gdk_pixbuf_new(GDK_COLORSPACE_RGB, false, 8, width_, height_), g_object_unref);
    // cairo may hold back drawing, so it has to finish before the pixels are read directly.
    cairo_surface_flush(surface_);
    for (int y = 0; y < height_; ++y) {
        // Rows are found by their strides, as both libraries may pad them, and by different
        // amounts: a cairo pixel has four bytes here, one of the pixbuf three.
        const auto* from = reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface_) +
                                                                  y * cairo_image_surface_get_stride(surface_));
        guchar* to = gdk_pixbuf_get_pixels(picture.get()) + y * gdk_pixbuf_get_rowstride(picture.get());
        for (int x = 0; x < width_; ++x)
            for (int shift : {16, 8, 0}) *to++ = static_cast<guchar>(from[x] >> shift);
    }
    gchar* bytes = nullptr;
    gsize size = 0;
    if (!gdk_pixbuf_save_to_buffer(picture.get(), &bytes, &size, form.c_str(), nullptr, nullptr))
        throw std::runtime_error("a picture can't be made a " + form);
    std::string content(bytes, size);
    g_free(bytes);
    return content;
}
