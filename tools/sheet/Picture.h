#pragma once
// Paints draw lists into a PNG file without a graphics card.
#include <cairo.h>

#include <string>

#include "engine/scene/DrawList.h"

class Picture {
public:
    Picture(int width, int height, engine::Color ground);
    ~Picture();
    Picture(const Picture&) = delete;
    Picture& operator=(const Picture&) = delete;

    // Places are pixels from the lower left corner.
    void paint(const engine::DrawList& list);
    void text(engine::Vec2 place, const std::string& text);
    bool save(const std::string& file);

private:
    int height_;
    cairo_surface_t* surface_;
    cairo_t* pen_;
};
