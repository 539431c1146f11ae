// A window of the desktop, through SDL.
#include <SDL.h>

#include "engine/base/Log.h"
#include "engine/controls/Typing.h"
#include "engine/scene/Browser.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "platform/Machine.h"
#include "platform/desktop/Mixer.h"
#include "platform/desktop/Png.h"
#include "platform/desktop/Window.h"

namespace platform {

namespace {

void takeKey(engine::Input& input, engine::Typing& typing, const SDL_KeyboardEvent& event) {
    const SDL_Keycode key = event.keysym.sym;
    if (!typing.typist()) {
        constexpr std::pair<SDL_Keycode, engine::Key> kKeys[] = {{SDLK_LEFT, engine::Key::LEFT},
                                                                 {SDLK_RIGHT, engine::Key::RIGHT},
                                                                 {SDLK_UP, engine::Key::UP},
                                                                 {SDLK_DOWN, engine::Key::DOWN}};
        for (auto [code, arrow] : kKeys)
            if (key == code && !event.repeat) input.press(arrow);
        return;
    }
    using Key = engine::TypingKey;
    constexpr std::pair<SDL_Keycode, Key> kKeys[] = {{SDLK_LEFT, Key::LEFT},     {SDLK_RIGHT, Key::RIGHT},
                                                     {SDLK_HOME, Key::HOME},     {SDLK_END, Key::END},
                                                     {SDLK_DELETE, Key::DELETE}, {SDLK_BACKSPACE, Key::BACKSPACE},
                                                     {SDLK_RETURN, Key::ENTER},  {SDLK_KP_ENTER, Key::ENTER}};
    for (auto [code, typed] : kKeys)
        if (key == code) typing.press(typed);
    if (key != SDLK_v || !(event.keysym.mod & (KMOD_CTRL | KMOD_GUI))) return;
    char* copied = SDL_GetClipboardText();
    typing.type(copied ? copied : "");
    SDL_free(copied);
}

class Desktop final : public Machine {
public:
    Desktop() { SDL_SetMainReady(); }

    engine::files::Path playerFolder() override {
        char* path = SDL_GetPrefPath("", "brakmoor");
        std::string folder = path ? path : "";
        SDL_free(path);
        return folder;
    }

    bool open(const std::string& title, const Options& options, bool isHidden, std::string& problem) override {
        title_ = title;
        if (!window_.open(title, options.width, options.height, isHidden, problem)) return false;
        if (isHidden) return true;
        hasSound_ = mixer_.start();
        if (!hasSound_) engine::log::info("No sound device: the game runs on in silence.");
        return true;
    }
    void setIcon(const engine::Sprite& picture) override { window_.setIcon(picture); }
    void serve(engine::World& world) override {
        world.part<engine::Browser>().opener = [](const std::string& address) { SDL_OpenURL(address.c_str()); };
    }
    void say(const std::string& problem) override {
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title_.c_str(), problem.c_str(), nullptr);
    }

    void takeEvents(engine::World& world) override {
        engine::Input& input = world.system<engine::Input>();
        engine::Typing& typing = world.system<engine::Typing>();
        if (window_.isOpen()) showKeyboard(typing);
        for (SDL_Event e; SDL_PollEvent(&e);) take(e, input, typing);
    }
    engine::Vec2 pixels() override {
        int width, height;
        window_.pixels(width, height);
        return {static_cast<float>(width), static_cast<float>(height)};
    }
    void play(const engine::AudioSystem& audio) override {
        if (hasSound_) mixer_.follow(audio);
    }
    void show(const engine::DrawList& list) override { window_.show(list); }
    void setSilent(bool isSilent) override { mixer_.setPaused(isSilent); }

    void repeat(std::function<bool()> moment) override {
        while (moment()) {
        }
    }
    void rest(double seconds) override {
        const int milliseconds = static_cast<int>(seconds * 1000) + 1;
        if (isAway_)
            SDL_WaitEventTimeout(nullptr, milliseconds);
        else
            SDL_Delay(static_cast<Uint32>(milliseconds));
    }
    bool savePicture(const engine::DrawList& list, const std::string& file, int width, int height) override {
        return writePng(file, window_.renderer().picture(list, width, height), width, height);
    }

private:
    void take(const SDL_Event& e, engine::Input& input, engine::Typing& typing) {
        const int finger = static_cast<int>(e.tfinger.fingerId & 0x3fffffff);
        switch (e.type) {
            case SDL_QUIT: onClose(); break;
            case SDL_WINDOWEVENT:
                if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) setAway(true);
                if (e.window.event == SDL_WINDOWEVENT_RESTORED) setAway(false);
                break;
            // A touch also comes as a mouse; it counts once.
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (e.button.which == SDL_TOUCH_MOUSEID || e.button.button != SDL_BUTTON_LEFT) break;
                if (e.type == SDL_MOUSEBUTTONDOWN)
                    input.press(engine::Input::kMouse, window_.mouseToScreen(e.button.x, e.button.y));
                else
                    input.release(engine::Input::kMouse, window_.mouseToScreen(e.button.x, e.button.y));
                break;
            case SDL_MOUSEMOTION:
                if (e.motion.which != SDL_TOUCH_MOUSEID)
                    input.move(engine::Input::kMouse, window_.mouseToScreen(e.motion.x, e.motion.y));
                break;
            case SDL_KEYDOWN:
                if (e.key.keysym.sym == SDLK_F11 && !e.key.repeat && window_.isOpen()) window_.toggleFullScreen();
                takeKey(input, typing, e.key);
                break;
            case SDL_TEXTINPUT: typing.type(e.text.text); break;
            case SDL_FINGERDOWN: input.press(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERMOTION: input.move(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERUP: input.release(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            default: break;
        }
    }
    void setAway(bool isAway) {
        isAway_ = isAway;
        onAway(isAway);
    }
    // Some desktops have a keyboard on the screen: it is there as long as somebody wants to have what is typed. A
    // player who puts it away is done.
    void showKeyboard(engine::Typing& typing) {
        if (hasKeyboard_ && !SDL_IsTextInputActive()) typing.setTypist(nullptr);
        const engine::SceneObject* typist = typing.typist();
        if (hasKeyboard_ == (typist != nullptr)) return;
        hasKeyboard_ = typist;
        if (!typist) return SDL_StopTextInput();
        const SDL_Rect place = window_.fromScreen(typist->rectangle()->worldBounds());
        SDL_SetTextInputRect(&place);
        SDL_StartTextInput();
    }

    std::string title_;
    bool hasSound_ = false, hasKeyboard_ = false, isAway_ = false;
    Window window_;
    Mixer mixer_;
};

}  // namespace

std::unique_ptr<Machine> Machine::make() { return std::make_unique<Desktop>(); }

}  // namespace platform
