#pragma once
// The window of the game with its OpenGL context.
#include <SDL.h>

#include <memory>
#include <string>

#include "platform/Renderer.h"

namespace platform {

class Window {
public:
    Window() = default;
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // False with the reason in `problem`. A hidden one needs no display.
    bool open(const std::string& title, int width, int height, bool hidden, std::string& problem);
    bool isOpen() const { return renderer_ != nullptr; }
    void setIcon(const engine::Sprite& picture);
    void toggleFullScreen();

    void pixels(int& width, int& height) const;           // real ones
    engine::Vec2 mouseToScreen(int x, int y) const;       // in logical pixels of the current world
    SDL_Rect fromScreen(const engine::Rect& area) const;  // where the mouse would find it
    void show(const engine::DrawList& list);
    Renderer& renderer() { return *renderer_; }

private:
    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    std::unique_ptr<Renderer> renderer_;
};

}  // namespace platform
