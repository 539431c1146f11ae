#include "platform/browser/Window.h"

#include <emscripten.h>

#include <algorithm>

#include "engine/base/Log.h"

EM_JS(bool, deviceHasCard, (), { return Device.hasCard(); });
// clang-format off
// Width and height of the picture's place on the page, what its edges lose to notch and rounded corners, and how many
// real pixels one of them has. All stays as it is until something changes, and while a keyboard covers the page.
EM_JS(void, windowMeasure, (float* to), {
    const canvas = document.getElementById('canvas');
    if (Module.isTyping || Module.isMeasured) return;
    Module.isMeasured = true;
    if (!Module.safe) {
        Module.safe = document.createElement('div');
        Module.safe.style.cssText = 'position:fixed;visibility:hidden;pointer-events:none;' +
            ['left', 'top', 'right', 'bottom'].map(side => `${side}:env(safe-area-inset-${side},0px)`).join(';');
        document.body.append(Module.safe);
        const changed = () => { Module.isMeasured = false; };
        const observer = new ResizeObserver(changed);
        observer.observe(canvas);
        observer.observe(Module.safe);
        for (const event of ['resize', 'orientationchange']) addEventListener(event, changed);
    }
    const own = canvas.getBoundingClientRect(), safe = Module.safe.getBoundingClientRect();
    HEAPF32.set([own.width, own.height, Math.max(0, safe.left - own.left), Math.max(0, safe.top - own.top),
                 Math.max(0, own.right - safe.right), Math.max(0, own.bottom - safe.bottom), window.devicePixelRatio || 1], to >> 2);
});
EM_JS(void, windowSetPixels, (int width, int height), {
    const canvas = document.getElementById('canvas');
    if (canvas.width != width) canvas.width = width;  // even the same one would cost a new picture
    if (canvas.height != height) canvas.height = height;
});
EM_JS(void, windowSorry, (const char* text), { sorry(UTF8ToString(text)); });
// clang-format on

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
    const bool isOpen = context_ > 0 && emscripten_webgl_make_context_current(context_) == EMSCRIPTEN_RESULT_SUCCESS;
    if (!isOpen || !startRenderer()) {
        problem = isOpen ? "WebGL does not start" : "no WebGL 2";
        windowSorry("This browser can't draw the game just now. Close it, open it again, or try another one.");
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
    return true;
}

bool Window::startRenderer() {
    renderer_ = nullptr;
    renderer_ = std::make_unique<Renderer>();
    renderer_->setReadsManyPages(deviceHasCard());
    return renderer_->start();
}

void Window::fit() {
    windowMeasure(page_);
    const auto [width, height, left, top, right, bottom, density] = page_;
    density_ = density;
    const float scale = density * sharpness_.part() * engine::device().paintedPart;
    const engine::Vec2 pixels{std::max(1.0f, std::round(width * scale)), std::max(1.0f, std::round(height * scale))};
    insets_ = {left * scale, top * scale, right * scale, bottom * scale * kHomeBar};
    if (pixels == pixels_) return;
    pixels_ = pixels;
    windowSetPixels(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

void Window::paint(const engine::DrawList& list) {
    if (!isLost_) renderer_->draw(list, static_cast<int>(pixels_.x), static_cast<int>(pixels_.y));
}

void Window::count(double between, double work) {
    sharpness_.count(between, work, std::min(1.0f, kFewestPixels / density_));
}

}  // namespace platform
