#pragma once
// Hands draw lists to the graphics card, through whatever OpenGL context is current.
#include <cstdint>
#include <vector>

#include "engine/DrawList.h"

namespace platform {

class Renderer {
public:
    Renderer() = default;
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    bool start();                                                    // false with one line when the card cannot do it
    void draw(const engine::DrawList& list, int width, int height);  // fills the current framebuffer
    // The same into a picture: r, g, b, a, first row on top.
    std::vector<std::uint32_t> picture(const engine::DrawList& list, int width, int height);

private:
    struct Texture {
        unsigned name = 0;
        int width = 0, height = 0;
    };
    void takePages();
    void reserveQuads(std::size_t count);

    unsigned program_ = 0, layout_ = 0, vertices_ = 0, indices_ = 0;
    int view_ = -1;
    std::size_t quads_ = 0;  // for which there are indices
    std::vector<Texture> textures_;
};

}  // namespace platform
