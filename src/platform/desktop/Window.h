#pragma once
// The window of the game with its OpenGL context.
#include <SDL.h>

#include <memory>
#include <string>

#include "engine/base/Files.h"
#include "platform/Options.h"
#include "platform/Renderer.h"
#include "platform/desktop/Placement.h"
#include "platform/desktop/ScreenSaver.h"

namespace platform {

class Window {
public:
    Window() = default;
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // False with the reason in `problem`. A hidden one needs no display.
    bool open(const std::string& title, const Options& options, bool hidden, std::string& problem);
    bool isOpen() const { return renderer_ != nullptr; }
    // Once a moment: notes where the player puts it and whether he can see it.
    void follow();
    bool isMinimised() const { return isMinimised_; }
    void letSleep(bool maySleep) { letScreenSleep(window_, maySleep); }
    void remember() const;  // for the next start
    void setIcon(const engine::Sprite& picture);
    void toggleFullScreen();

    void pixels(int& width, int& height) const;           // real ones
    engine::Vec2 mouseToScreen(int x, int y) const;       // in logical pixels of the current world
    SDL_Rect fromScreen(const engine::Rect& area) const;  // where the mouse would find it
    void show(const engine::DrawList& list);              // nothing while it is minimised, but pictures go on arriving
    double waited() const { return waited_; }             // seconds, until the screen took the last picture
    Renderer& renderer() { return *renderer_; }

private:
    Placement firstPlace(const Options& options, bool hidden);
    Placement place() const;

    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    bool isMinimised_ = false;
    double waited_ = 0;
    engine::files::Path file_;  // that keeps its place; none for one of a wanted size
    Placement settled_, last_;  // where it has stood for a while, and a moment ago
    int still_ = 0;             // moments since it moved
    std::unique_ptr<Renderer> renderer_;
};

}  // namespace platform
