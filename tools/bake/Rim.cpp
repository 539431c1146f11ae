/*
 * Makes a soft white silhouette that is larger than the part it comes from. Every pixel that isn't
 * clear stamps a round brush into a buffer of coverage, where the strongest stamp wins. Blocks of
 * four are then averaged into one pixel of the half-sized result.
 */
#include "bake/Rim.h"

#include <algorithm>
#include <cmath>

namespace {
struct Neighbour {
    int x, y;
    float weight;  // less than 1 where the edge of the circle runs through the pixel
};

std::vector<Neighbour> circle(float radius) {
    std::vector<Neighbour> all;
    const int reach = static_cast<int>(std::ceil(radius));
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x) {
            // With radius 2, a pixel at distance 1 counts fully, one at distance 2 by half.
            const float inside = radius + 0.5f - std::hypot(static_cast<float>(x), static_cast<float>(y));
            if (inside > 0) all.push_back({x, y, std::min(inside, 1.0f)});
        }
    return all;
}
}  // namespace

Pixels widened(const Pixels& part, float by) {
    Pixels rim;
    if (part.data.empty()) return rim;
    const int edge = static_cast<int>(std::ceil(by)) + 1;
    // Rounded up to even numbers, so that the blocks of four come out whole. The edge is one more
    // than the brush reaches, which keeps stamps inside the buffer.
    const int width = (part.width + 2 * edge + 1) / 2 * 2, height = (part.height + 2 * edge + 1) / 2 * 2;
    std::vector<float> cover(static_cast<std::size_t>(width * height));
    // A part that is faint all over, such as a shadow, gets a whole one.
    const float whole = 255 / static_cast<float>(std::ranges::max(part.data) >> 24);
    const std::vector<Neighbour> brush = circle(by);
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x) {
            const float alpha =
                whole * static_cast<float>(part.data[static_cast<std::size_t>(y * part.width + x)] >> 24);
            if (alpha == 0) continue;
            for (const Neighbour& n : brush) {
                float& there = cover[static_cast<std::size_t>((y + n.y + edge) * width + x + n.x + edge)];
                there = std::max(there, alpha * n.weight);
            }
        }
    // The corner stays in pixels of the whole drawing, while width and height count the halved
    // ones.
    rim = {part.left - edge, part.top - edge, width / 2, height / 2, {}};
    for (int y = 0; y < height; y += 2)
        for (int x = 0; x < width; x += 2) {
            const float* two = &cover[static_cast<std::size_t>(y * width + x)];
            const auto alpha = static_cast<std::uint32_t>((two[0] + two[1] + two[width] + two[width + 1]) / 4 + 0.5f);
            // The same value in all four bytes is premultiplied white.
            rim.data.push_back(alpha * 0x01010101u);
        }
    return rim;
}
