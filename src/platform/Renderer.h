#pragma once
// Hands draw lists to the graphics card, through whatever OpenGL context is current.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/scene/DrawList.h"

namespace engine {
class TexturePage;
}

namespace platform {

class Renderer {
public:
    Renderer() = default;
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    bool start();  // false with one line when the card cannot do it
    // Whether one call reads all pages of a batch. Off where the processor does the card's work, since it would then
    // fetch every pixel from each of them.
    void setReadsManyPages(bool on) { readsManyPages_ = on; }
    // Fills the current framebuffer. A part below 1 paints so much of its width and height and stretches the picture.
    // Leaves it as it was while pictures are on their way, unless that takes long.
    void draw(const engine::DrawList& list, int width, int height, float part = 1);
    // The same into a picture: r, g, b, a, first row on top.
    std::vector<std::uint32_t> picture(const engine::DrawList& list, int width, int height, float part = 1);

private:
    void paint(const engine::DrawList& list, int width, int height);
    void paintStretched(const engine::DrawList& list, int width, int height, float part);
    struct Texture {
        unsigned name = 0;
        int width = 0, height = 0;
        int page = 0;             // the number of what lies on it
        std::uint64_t drawn = 0;  // the last frame that showed it
    };
    void awaitLastFrame();
    bool takePages(const engine::DrawList& list);                           // false when the last picture should stay
    float take(engine::TexturePage& page, Texture& texture, bool canWait);  // how much of it is there
    bool takePixels(engine::TexturePage& page, bool isNew, bool canWait);
    void makeRoom();
    void forget(Texture& texture);
    void reserveQuads(std::size_t count);

    struct Program {
        unsigned name = 0;
        int view = -1;
    };
    Program link(bool manyPages);
    void bindPage(unsigned unit, engine::PageId page);
    void drawQuads(std::size_t first, std::size_t count);

    Program many_, single_;
    bool readsManyPages_ = true;
    unsigned layout_ = 0, vertices_ = 0, indices_ = 0;
    std::size_t quads_ = 0;                                          // for which there are indices
    std::array<unsigned, engine::DrawList::Batch::kPages> bound_{};  // textures, in the frame that is painted
    std::vector<Texture> textures_;                                  // by page
    std::uint64_t frame_ = 0;
    bool isPicture_ = false;     // there is no next frame in which something could come
    int held_ = 0;               // frames that were not painted
    void* lastFrame_ = nullptr;  // set when the card has drawn it
};

}  // namespace platform
