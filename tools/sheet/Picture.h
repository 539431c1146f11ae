#pragma once
// Paints draw lists into a picture without a graphics card.
#include <cairo.h>

#include <string>

#include "engine/scene/DrawList.h"

class Picture {
public:
    Picture(int width, int height, engine::Color ground);
    ~Picture();
    Picture(const Picture&) = delete;
    Picture& operator=(const Picture&) = delete;

    // All that the list may show fills the picture.
    void paint(const engine::DrawList& list);
    // The place is in pixels from the lower left corner.
    void text(engine::Vec2 place, const std::string& text);
    bool save(const std::string& file);
    std::string encoded(const std::string& form) const;  // "png" or "jpeg"; throws a std::runtime_error

private:
    int width_, height_;
    cairo_surface_t* surface_;
    cairo_t* pen_;
};
