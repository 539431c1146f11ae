/*
 * Makes a WebGL 2 context on the page's canvas, keeps a renderer for it and gives the canvas its
 * size in real pixels. open() has to come first, since painting needs the renderer that it starts.
 * fit() turns the page's measures into pixels and insets, by a scale that the times told to
 * count() can change. While the context is lost nothing is painted; once it is restored, a new
 * renderer takes over.
 */
#include "platform/browser/Window.h"

#include <emscripten.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "platform/browser/TextField.h"

EM_JS(void, canvasMeasure, (float* to), { HEAPF32.set(Canvas.measure(), to >> 2); });
EM_JS(void, canvasSetPixels, (int width, int height), { Canvas.setPixels(width, height); });
EM_JS(bool, deviceHasCard, (), { return Device.hasCard(); });

namespace platform {

namespace {
constexpr const char* kCanvas = "#canvas";
constexpr float kFewestPixels = 1.2f;  // for one of the page's, whatever the phone can do
constexpr float kHomeBar = 0.65f;      // of the lower inset: above the bar is room again
}  // namespace

bool Window::open(std::string& problem) {
    EmscriptenWebGLContextAttributes wanted;
    emscripten_webgl_init_context_attributes(&wanted);
    wanted.majorVersion = 2;
    wanted.alpha = wanted.stencil = wanted.antialias = false;
    wanted.depth = true;  // for layers
    wanted.enableExtensionsByDefault = false;
    context_ = emscripten_webgl_create_context(kCanvas, &wanted);
    if (context_ <= 0 || emscripten_webgl_make_context_current(context_) != EMSCRIPTEN_RESULT_SUCCESS) {
        problem = "no WebGL 2";
        return false;
    }
    emscripten_set_webglcontextlost_callback(kCanvas, this, false, [](int, const void*, void* self) -> bool {
        engine::log::info("The graphics card is gone");
        static_cast<Window*>(self)->isLost_ = true;
        return true;  // otherwise it never comes back
    });
    emscripten_set_webglcontextrestored_callback(kCanvas, this, false, [](int, const void*, void* self) -> bool {
        auto& window = *static_cast<Window*>(self);
        window.isLost_ = !window.startRenderer();
        return true;
    });
    const auto isLost = [this] { return isLost_ = emscripten_is_webgl_context_lost(context_); };
    // A loss before or during the start is no failure: isLost_ stays set, and the restored
    // callback starts a renderer later.
    if (isLost() || startRenderer() || isLost()) return true;  // it comes back, as from a call
    problem = "WebGL does not start";
    return false;
}

bool Window::startRenderer() {
    // The old renderer goes first; otherwise both would exist while the new one is made.
    renderer_ = nullptr;
    renderer_ = std::make_unique<Renderer>();
    renderer_->setReadsManyPages(deviceHasCard());
    return renderer_->start();
}

void Window::fit() {
    if (!textField::isOpen()) canvasMeasure(page_);  // a keyboard may cover a part of the page
    const auto [width, height, left, top, right, bottom, density] = page_;
    density_ = density;
    const float scale = density * sharpness_.part() * engine::device().paintedPart;
    // A page 400 wide at density 3, painted by half, gives 400 * 1.5 = 600 pixels. Never less than
    // 1.
    const engine::Vec2 pixels{std::max(1.0f, std::round(width * scale)), std::max(1.0f, std::round(height * scale))};
    insets_ = {left * scale, top * scale, right * scale, bottom * scale * kHomeBar};
    // Setting a canvas's size wipes it, even when the size is the same. The insets can change
    // alone, so they are taken before this.
    if (pixels == pixels_) return;
    pixels_ = pixels;
    canvasSetPixels(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

void Window::paint(const engine::DrawList& list) {
    if (!isLost_) renderer_->draw(list, static_cast<int>(pixels_.x), static_cast<int>(pixels_.y));
}

void Window::count(double between, double work) {
    // The least part at density 3 is 1.2 / 3 = 0.4; at density 1 it would be 1.2 and is held at 1.
    sharpness_.count(between, work, std::min(1.0f, kFewestPixels / density_));
}

}  // namespace platform
