#include "platform/desktop/Window.h"

#include <algorithm>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/scene/Glyphs.h"
#include "engine/scene/Screen.h"
#include "engine/scene/TexturePages.h"
#include "platform/desktop/Quiet.h"
#include "platform/desktop/SystemFonts.h"

namespace platform {

namespace {
constexpr int kLeastWidth = 667, kLeastHeight = 375;  // the texts can still be read
constexpr int kSettled = 25;                          // moments

// The free areas of all screens, first that of the one with the mouse.
std::vector<SDL_Rect> screens() {
    SDL_Point mouse;
    SDL_GetGlobalMouseState(&mouse.x, &mouse.y);
    std::vector<SDL_Rect> found;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
        SDL_Rect whole, free;
        if (SDL_GetDisplayBounds(i, &whole) != 0 || SDL_GetDisplayUsableBounds(i, &free) != 0) continue;
        found.insert(SDL_PointInRect(&mouse, &whole) ? found.begin() : found.end(), free);
    }
    return found;
}
}  // namespace

Placement Window::firstPlace(const Options& options, bool hidden) {
    constexpr int kMiddle = SDL_WINDOWPOS_CENTERED;
    const std::vector<SDL_Rect> there = screens();
    if (hidden || options.isSized || there.empty()) return {kMiddle, kMiddle, options.width, options.height};
    file_ = engine::files::Path(options.data) / "window";
    const auto text = engine::files::read(file_);
    const auto last = text ? engine::json::fromText<Placement>(*text) : std::nullopt;
    return placeWindow(there, last);
}

Placement Window::place() const {
    if (isMinimised_) return settled_;
    Placement place = settled_;
    const Uint32 flags = SDL_GetWindowFlags(window_);
    place.isFull = flags & SDL_WINDOW_FULLSCREEN_DESKTOP;
    place.isMaximised = flags & SDL_WINDOW_MAXIMIZED;
    if (place.isFull || place.isMaximised) return place;
    SDL_GetWindowPosition(window_, &place.x, &place.y);
    int top = 0, left = 0;
    SDL_GetWindowBordersSize(window_, &top, &left, nullptr, nullptr);
    place.x -= left;
    place.y -= top;
    SDL_GetWindowSize(window_, &place.width, &place.height);
    return place;
}

// A desktop tells the new size of a maximised window before it tells that it is maximised.
void Window::follow() {
    isMinimised_ = SDL_GetWindowFlags(window_) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
    const Placement now = place();
    still_ = now == last_ ? still_ + 1 : 0;
    last_ = now;
    if (still_ == kSettled) settled_ = now;
}

void Window::remember() const {
    if (!file_.empty()) engine::files::write(file_, engine::json::toText(place()));
}

bool Window::open(const std::string& title, const Options& options, bool hidden, std::string& problem) {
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
    settled_ = firstPlace(options, hidden);
    const Uint32 state =
        (settled_.isMaximised ? SDL_WINDOW_MAXIMIZED : 0) | (settled_.isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    for (const auto& w : wanted) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, w.profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, w.major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, w.minor);
        window_ = SDL_CreateWindow(title.c_str(), settled_.x, settled_.y, settled_.width, settled_.height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | state);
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
    waited_ = 0;
    if (isMinimised_) return renderer_->draw(list, 1, 1);
    int width, height;
    pixels(width, height);
    renderer_->draw(list, width, height, engine::device().paintedPart);
    const Uint64 before = SDL_GetPerformanceCounter();
    SDL_GL_SwapWindow(window_);
    waited_ =
        static_cast<double>(SDL_GetPerformanceCounter() - before) / static_cast<double>(SDL_GetPerformanceFrequency());
}

}  // namespace platform
