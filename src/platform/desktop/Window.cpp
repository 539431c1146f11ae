#include "platform/desktop/Window.h"

#include <algorithm>
#include <string_view>

#include "engine/scene/Glyphs.h"
#include "engine/scene/Screen.h"
#include "engine/scene/TexturePages.h"
#include "platform/desktop/Quiet.h"
#include "platform/desktop/SystemFonts.h"

namespace platform {

namespace {
constexpr int kLeastWidth = 667, kLeastHeight = 375;  // the texts can still be read
}

bool Window::open(const std::string& title, int width, int height, bool hidden, std::string& problem) {
    if (hidden) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    auto failed = [&] {
        problem = SDL_GetError();
        return false;
    };
    auto quiet = std::make_unique<Quiet>();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return failed();
    // Where there is no display SDL takes one that nobody sees. That is for who asks for it.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!hidden && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
        problem = "neither X11 nor Wayland answers";
        return false;
    }
    struct {
        int profile, major, minor;
    } const wanted[] = {{SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}, {SDL_GL_CONTEXT_PROFILE_ES, 3, 0}};
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 16);  // for layers
    for (const auto& w : wanted) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, w.profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, w.major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, w.minor);
        window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (window_) context_ = SDL_GL_CreateContext(window_);
        if (context_) break;
        failed();
        if (window_) SDL_DestroyWindow(window_);
        window_ = nullptr;
    }
    quiet = nullptr;
    if (!context_) return false;
    SDL_SetWindowMinimumSize(window_, kLeastWidth, kLeastHeight);
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();  // until somebody wants it
    SDL_DisableScreenSaver();
    auto renderer = std::make_unique<Renderer>();
    if (!renderer->start()) {
        problem = "OpenGL does not start";
        return false;
    }
    renderer_ = std::move(renderer);
    engine::glyphs::setMachineFont(std::make_unique<SystemFonts>());
    return true;
}

Window::~Window() {
    renderer_.reset();
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
}

void Window::setIcon(const engine::Sprite& picture) {
    const engine::TexturePage* page = engine::texturePages().find(picture.page);
    if (!page) return;
    const engine::Vec2 whole{static_cast<float>(page->width), static_cast<float>(page->height)};
    const engine::Vec2 corner = picture.uv.min * whole, size = picture.uv.size() * whole;
    const int left = engine::roundToInt(corner.x), top = engine::roundToInt(corner.y);
    const int width = engine::roundToInt(size.x), height = engine::roundToInt(size.y);
    std::vector<std::uint32_t> pixels;
    for (int y = top; y < top + height; ++y)
        for (const std::uint32_t *p = page->row(y) + left, *end = p + width; p != end; ++p) {
            // Ours are premultiplied, the desktop's are not.
            const std::uint32_t alpha = *p >> 24;
            auto channel = [&](int shift) {
                return alpha ? std::min((*p >> shift & 255) * 255 / alpha, 255u) << shift : 0u;
            };
            pixels.push_back(alpha << 24 | channel(16) | channel(8) | channel(0));
        }
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    if (surface) SDL_SetWindowIcon(window_, surface);
    SDL_FreeSurface(surface);
}

void Window::toggleFullScreen() {
    const bool isFull = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::pixels(int& width, int& height) const { SDL_GL_GetDrawableSize(window_, &width, &height); }

engine::Vec2 Window::mouseToScreen(int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    return engine::screen().at(static_cast<float>(x) / static_cast<float>(width),
                               static_cast<float>(y) / static_cast<float>(height));
}

SDL_Rect Window::fromScreen(const engine::Rect& area) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    const engine::Rect seen = engine::screen().visible();
    const engine::Vec2 scale{static_cast<float>(width) / seen.size().x, static_cast<float>(height) / seen.size().y};
    const engine::Vec2 size = area.size() * scale;
    return {engine::roundToInt((area.min.x - seen.min.x) * scale.x),
            engine::roundToInt((seen.max.y - area.max.y) * scale.y), engine::roundToInt(size.x),
            engine::roundToInt(size.y)};
}

void Window::show(const engine::DrawList& list) {
    int width, height;
    pixels(width, height);
    renderer_->draw(list, width, height, engine::device().paintedPart);
    SDL_GL_SwapWindow(window_);
}

}  // namespace platform
