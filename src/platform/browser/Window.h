#pragma once
// The game's picture on the page: its size, its pixels, and what the graphics card does to it.
#include <emscripten/html5.h>

#include <memory>
#include <string>

#include "engine/scene/Screen.h"
#include "platform/Renderer.h"
#include "platform/Sharpness.h"

namespace platform {

class Window {
public:
    bool open(std::string& problem);
    // Takes as many pixels as the place on the page has and the phone can paint. What was painted before is gone then.
    void fit();
    engine::Vec2 pixels() const { return pixels_; }
    engine::Insets insets() const { return insets_; }
    void paint(const engine::DrawList& list);

    // A phone may take its graphics card away from a page, mostly while another application uses it, and gives it back
    // when it likes.
    bool isLost() const { return isLost_; }
    // Seconds between two pictures that the browser asked for, and those that the game needed for one.
    void count(double between, double work);

private:
    bool startRenderer();

    EMSCRIPTEN_WEBGL_CONTEXT_HANDLE context_ = 0;
    std::unique_ptr<Renderer> renderer_;
    bool isLost_ = false;
    Sharpness sharpness_;
    float page_[7] = {1, 1, 0, 0, 0, 0, 1};  // as last measured
    float density_ = 1;                      // the display's pixels in one of the page's
    engine::Vec2 pixels_{1, 1};
    engine::Insets insets_;
};

}  // namespace platform
