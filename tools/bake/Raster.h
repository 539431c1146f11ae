#pragma once
// Plain SVG to pixels.
#include <librsvg/rsvg.h>

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Vec.h"

struct Pixels {
    int left = 0, top = 0, width = 0, height = 0;  // where the picture lies on the whole drawing
    std::vector<std::uint32_t> data;               // r, g, b, a from the lowest byte, premultiplied
};

// One drawing in one look. Sheets given to the library add up and are never taken back, and its handles can't be shared
// between threads: so each look has a raster of its own.
class Raster {
public:
    Raster(const std::string& svg, const std::string& sheet, engine::Vec2 size);  // of the whole in pixels
    ~Raster();
    Raster(const Raster&) = delete;
    Raster& operator=(const Raster&) = delete;

    // What one group paints, cut to what is not clear and one clear pixel around it. Empty where it paints nothing.
    Pixels draw(const std::string& group) const;

private:
    RsvgHandle* handle_;
    RsvgRectangle view_;
};
