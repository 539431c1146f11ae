// A window of the desktop, through SDL.
#include <SDL.h>
#include <unistd.h>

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

constexpr double kLongestPicture = 0.05;  // seconds to the next one of any screen
const std::string kNoOpenGl =
    "This computer can't draw the game, which needs OpenGL 3.3 or OpenGL ES 3.0. A newer driver for its graphics card "
    "may help.\n\n";

// A key goes one of two ways: with nobody typing it is an arrow or the way back, otherwise it
// edits the text. Letters don't come from here but with SDL_TEXTINPUT.
void takeKey(engine::Input& input, engine::Typing& typing, const SDL_KeyboardEvent& event) {
    const SDL_Keycode key = event.keysym.sym;
    if (!typing.typist()) {
        constexpr std::pair<SDL_Keycode, engine::Key> kKeys[] = {
            {SDLK_LEFT, engine::Key::LEFT}, {SDLK_RIGHT, engine::Key::RIGHT}, {SDLK_UP, engine::Key::UP},
            {SDLK_DOWN, engine::Key::DOWN}, {SDLK_ESCAPE, engine::Key::BACK}, {SDLK_AC_BACK, engine::Key::BACK}};
        // A key held down repeats, and the game hears of the first press only.
        for (auto [code, arrow] : kKeys)
            if (key == code && !event.repeat) input.press(arrow);
        return;
    }
    using Key = engine::TypingKey;
    constexpr std::pair<SDL_Keycode, Key> kKeys[] = {{SDLK_LEFT, Key::LEFT},     {SDLK_RIGHT, Key::RIGHT},
                                                     {SDLK_HOME, Key::HOME},     {SDLK_END, Key::END},
                                                     {SDLK_DELETE, Key::DELETE}, {SDLK_BACKSPACE, Key::BACKSPACE},
                                                     {SDLK_RETURN, Key::ENTER},  {SDLK_KP_ENTER, Key::ENTER}};
    // Repeats count here, so a held backspace goes on deleting.
    for (auto [code, typed] : kKeys)
        if (key == code) typing.press(typed);
    // While somebody types, escape ends just the typing; the game gets no BACK for it.
    if (key == SDLK_ESCAPE) typing.setTypist(nullptr);
    if (key != SDLK_v || !(event.keysym.mod & (KMOD_CTRL | KMOD_GUI))) return;
    // SDL hands out a copy that is ours to free. It may be null, which is typed as nothing.
    char* copied = SDL_GetClipboardText();
    typing.type(copied ? copied : "");
    SDL_free(copied);
}

class Desktop final : public Machine {
public:
    // Tells SDL that the program brings its own main; this has to come before SDL is initialised.
    Desktop() { SDL_SetMainReady(); }

    engine::files::Path playerFolder() override {
        // SDL makes the folder when it is missing. When it can't, the path is null and the answer
        // empty.
        char* path = SDL_GetPrefPath("", "brakmoor");
        std::string folder = path ? path : "";
        SDL_free(path);
        return folder;
    }

    bool open(const std::string& title, const Options& options, bool isHidden, std::string& problem) override {
        // Kept before anything can fail, because say() takes it for the title of its box.
        title_ = title;
        Options own = options;
        if (own.data.empty() && !isHidden) own.data = playerFolder().string();
        // The problem goes back to the caller in any case. The box comes on top of that, and only
        // once SDL has its video part, without which there is no display to show it on.
        if (!window_.open(title, own, isHidden, problem)) {
            // Whoever has clicked on the game has no terminal to read.
            if (!isHidden && SDL_WasInit(SDL_INIT_VIDEO) && !isatty(STDERR_FILENO)) say(kNoOpenGl + problem);
            return false;
        }
        // A missing device doesn't fail the opening: the mixer searches again whenever it follows
        // the game.
        if (!isHidden && !mixer_.start()) engine::log::info("No sound device: the game runs on in silence.");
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
        // Before the events, so that text input is already on when SDL gathers them for somebody
        // who has just begun to type. The window is followed after them, when they have done their
        // work.
        if (window_.isOpen()) showKeyboard(typing);
        for (SDL_Event e; SDL_PollEvent(&e);) take(e, input, typing);
        if (window_.isOpen()) follow();
    }
    engine::Vec2 pixels() override {
        int width, height;
        window_.pixels(width, height);
        return {static_cast<float>(width), static_cast<float>(height)};
    }
    void play(const engine::AudioSystem& audio) override { mixer_.follow(audio); }
    void show(const engine::DrawList& list) override { window_.show(list); }
    // Up to 0.05 seconds are told as none: 0.016 gives 0, while 0.2 stays 0.2.
    double waited() const override { return window_.waited() > kLongestPicture ? window_.waited() : 0; }
    void setSilent(bool isSilent) override { mixer_.setSilent(isSilent); }

    void repeat(std::function<bool()> moment) override {
        // All the work is in the condition: each call is one moment, and the first false ends the
        // game. The window is remembered after that, as it stood last.
        while (moment()) {
        }
        if (window_.isOpen()) window_.remember();
    }
    // The cast drops the fraction and the 1 makes up for it, so the rest is never too short:
    // 0.0165 seconds become 16 + 1 = 17 milliseconds.
    void rest(double seconds) override { SDL_Delay(static_cast<Uint32>(seconds * 1000) + 1); }
    bool savePicture(const engine::DrawList& list, const std::string& file, int width, int height) override {
        return writePng(file, window_.renderer().picture(list, width, height), width, height);
    }

private:
    void take(const SDL_Event& e, engine::Input& input, engine::Typing& typing) {
        // SDL's number has 64 bits; the lowest 30 fit an int and can't be negative. The event is a
        // union, so this means something in the finger cases only.
        const int finger = static_cast<int>(e.tfinger.fingerId & 0x3fffffff);
        switch (e.type) {
            case SDL_QUIT: onClose(); break;
            case SDL_AUDIODEVICEREMOVED: mixer_.take(e); break;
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
            // A wheel that is turned to the player, or to the right, shows what lies there.
            case SDL_MOUSEWHEEL: {
                // The place is asked for, as the wheel's event is read for its turn alone.
                int x, y;
                SDL_GetMouseState(&x, &y);
                // A notch towards the player comes as preciseY -1 and becomes +1; one to the right
                // comes as preciseX 1 and becomes -1.
                const engine::Vec2 way{-e.wheel.preciseX, -e.wheel.preciseY};
                input.scroll(window_.mouseToScreen(x, y), way * engine::Input::kNotch);
                break;
            }
            case SDL_KEYDOWN:
                // Without the look at repeat, a held key would switch to and fro. The key still
                // goes on to takeKey(), which has no use for it.
                if (e.key.keysym.sym == SDLK_F11 && !e.key.repeat && window_.isOpen()) window_.toggleFullScreen();
                takeKey(input, typing, e.key);
                break;
            case SDL_TEXTINPUT: typing.type(e.text.text); break;
            // SDL gives fingers as parts of the window from 0 to 1, not in its units as for the
            // mouse, hence another conversion.
            case SDL_FINGERDOWN: input.press(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERMOTION: input.move(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERUP: input.release(finger, engine::screen().at(e.tfinger.x, e.tfinger.y)); break;
            default: break;
        }
    }
    // Nobody is away who has minimised the game: it runs on, unheard. The screen may go dark then, and whenever nobody
    // has to look at it.
    void follow() {
        window_.follow();
        // Told at every look; the mixer returns at once when nothing has changed.
        setSilent(window_.isMinimised());
        window_.letSleep(window_.isMinimised() || !engine::device().isWatched);
    }
    // Some desktops have a keyboard on the screen: it is there as long as somebody wants to have what is typed. A
    // player who puts it away is done.
    void showKeyboard(engine::Typing& typing) {
        // Our own stop below clears hasKeyboard_ as well. If the flag is still set while SDL takes
        // no text, somebody else has closed the keyboard.
        if (hasKeyboard_ && !SDL_IsTextInputActive()) typing.setTypist(nullptr);
        const engine::SceneObject* typist = typing.typist();
        // Goes on only when typing begins or ends. From one typist to the next the keyboard stays
        // up.
        if (hasKeyboard_ == (typist != nullptr)) return;
        hasKeyboard_ = typist;
        if (!typist) return SDL_StopTextInput();
        // The place is told before the input starts, so that a keyboard can keep clear of the text
        // as it appears.
        const SDL_Rect place = window_.fromScreen(typist->rectangle()->worldBounds());
        SDL_SetTextInputRect(&place);
        SDL_StartTextInput();
    }

    std::string title_;
    bool hasKeyboard_ = false;
    // Members go in reverse order, so the mixer closes its device before the window is destroyed.
    Window window_;
    Mixer mixer_;
};

}  // namespace

std::unique_ptr<Machine> Machine::make() { return std::make_unique<Desktop>(); }

}  // namespace platform
