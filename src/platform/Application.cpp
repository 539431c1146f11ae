#include "platform/Application.h"

#include <cstdio>
#include <random>

#include "engine/base/AssetFolder.h"
#include "engine/base/FolderLock.h"
#include "engine/base/Log.h"
#include "engine/controls/Typing.h"
#include "engine/scene/Browser.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Screen.h"
#include "platform/Png.h"

namespace platform {

using engine::kStep;

namespace {
constexpr int kMostSteps = 5;  // that a slow frame catches up with; what it misses beyond them is left out

// Where the player's saved files stand.
std::string playerFolder() {
    char* path = SDL_GetPrefPath("", "brakmoor");
    std::string folder = path ? path : "";
    SDL_free(path);
    return folder;
}
}  // namespace

Application::Application(std::string title, int argc, char** argv, const std::vector<OwnOption>& own)
    : title_(std::move(title)) {
    SDL_SetMainReady();
    asksForHelp_ = std::find(argv, argv + argc, std::string_view("--help")) != argv + argc;
    if (auto options = Options::read(argc, argv, own, help_)) {
        options_ = *options;
        understood_ = true;
    }
    if (options_.seed == 0) options_.seed = options_.shot.empty() ? std::random_device{}() : 1;
}

Application::~Application() = default;

int Application::run(const std::function<void(engine::World&)>& begin) {
    if (asksForHelp_) {
        std::printf("%s\n\n%s", title_.c_str(), help_.c_str());
        return 0;
    }
    if (!understood_) {
        std::fputs(help_.c_str(), stderr);
        return 2;
    }
    // Without the game's files there is nothing to show; the log has just said where they were looked for.
    if (!engine::files::exists(engine::assetFolder()) || !engine::files::exists(engine::bakedFolder())) return 1;
    engine::log::setInfoEnabled(options_.verbose);
    if (!openDevices()) return 1;
    engine::World::Options made;
    made.seed = options_.seed;
    bool isLive = options_.shot.empty() && !options_.noWindow;
    made.dataFolder = !options_.data.empty() ? options_.data : isLive ? playerFolder() : "";
    engine::files::makeFolder(made.dataFolder);
    const engine::files::FolderLock lock(made.dataFolder);
    if (lock.isTaken()) {
        say("The game runs already, with the saved files in " + made.dataFolder.string());
        return 1;
    }
    engine::World world(made);
    engine::World::Use use(world);
    fitScreen();
#ifdef __ANDROID__
    engine::device().androidVersion = SDL_GetAndroidSDKVersion();
#endif
    if (isLive) world.part<engine::Browser>().opener = [](const std::string& address) { SDL_OpenURL(address.c_str()); };
    begin(world);
    if (const auto* picture = icon.empty() || !window_.isOpen() ? nullptr : engine::load<engine::Sprite>(icon))
        window_.setIcon(*picture);

    if (!options_.shot.empty()) return savePicture(world);
    if (options_.noWindow && options_.at >= 0) {
        world.run(options_.at);
        return 0;
    }
    return runLive(world);
}

bool Application::openDevices() {
    bool picture = !options_.shot.empty();
    if (options_.noWindow && !picture) return true;
    std::string problem;
    if (!window_.open(title_, options_.width, options_.height, picture, problem)) {
        engine::log::error("There is no display (", problem, "); --no-window runs without one.");
        return false;
    }
    if (picture) return true;
    hasSound_ = mixer_.start();
    if (!hasSound_) engine::log::info("No sound device: the game runs on in silence.");
    return true;
}

// Also to a player who has no terminal.
void Application::say(const std::string& problem) const {
    engine::log::error(problem);
    if (window_.isOpen() && options_.shot.empty())
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title_.c_str(), problem.c_str(), nullptr);
}

void Application::fitScreen() {
    int width = options_.width, height = options_.height;
    if (window_.isOpen() && options_.shot.empty()) window_.pixels(width, height);
    engine::screen() = engine::Screen::of(static_cast<float>(width), static_cast<float>(height));
}

int Application::savePicture(engine::World& world) {
    world.run(std::max(options_.at, kStep));
    engine::paintWorld(world, list_);
    auto pixels = window_.renderer().picture(list_, options_.width, options_.height);
    if (writePng(options_.shot, pixels, options_.width, options_.height)) return 0;
    engine::log::error("cannot write ", options_.shot);
    return 1;
}

int Application::runLive(engine::World& world) {
    const double perSecond = static_cast<double>(SDL_GetPerformanceFrequency());
    auto now = [&] { return static_cast<double>(SDL_GetPerformanceCounter()) / perSecond; };
    for (double next = now(); !closed_ && (options_.at < 0 || world.unscaledTime() < options_.at);) {
        takeEvents(world);
        if (paused_) {
            SDL_WaitEventTimeout(nullptr, 500);
            next = now();
            continue;
        }
        if (double early = next - now(); early > 0) {
            SDL_Delay(static_cast<Uint32>(early * 1000) + 1);
            continue;
        }
        int steps = 0;
        for (; steps < kMostSteps && next <= now(); ++steps, next += kStep) world.step();
        if (steps == kMostSteps) next = std::max(next, now());
        if (hasSound_) mixer_.follow(world.system<engine::AudioSystem>());
        if (window_.isOpen()) {
            fitScreen();
            engine::paintWorld(world, list_);
            window_.show(list_);
        }
    }
    return 0;
}

void Application::setPaused(engine::World& world, bool paused) {
    if (paused_ == paused) return;
    paused_ = paused;
    if (paused) world.system<engine::Input>().cancelAll();
    mixer_.setPaused(paused);
    world.setPaused(paused);
}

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
}  // namespace

// A phone shows its keyboard as long as somebody wants to have what is typed. A player who puts it away is done.
void Application::showKeyboard(engine::Typing& typing) {
    if (hasKeyboard_ && !SDL_IsTextInputActive()) typing.setTypist(nullptr);
    const engine::SceneObject* typist = typing.typist();
    if (hasKeyboard_ == (typist != nullptr)) return;
    hasKeyboard_ = typist;
    if (!typist) return SDL_StopTextInput();
    const SDL_Rect place = window_.fromScreen(typist->rectangle()->worldBounds());
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Application::takeEvents(engine::World& world) {
    engine::Input& input = world.system<engine::Input>();
    engine::Typing& typing = world.system<engine::Typing>();
    if (window_.isOpen()) showKeyboard(typing);
    auto finger = [](const SDL_Event& e) { return static_cast<int>(e.tfinger.fingerId & 0x3fffffff); };
    for (SDL_Event e; SDL_PollEvent(&e);) {
        switch (e.type) {
            case SDL_QUIT: closed_ = true; break;
            case SDL_WINDOWEVENT:
                if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) setPaused(world, true);
                if (e.window.event == SDL_WINDOWEVENT_RESTORED) setPaused(world, false);
                break;
            case SDL_APP_WILLENTERBACKGROUND: setPaused(world, true); break;
            case SDL_APP_DIDENTERFOREGROUND: setPaused(world, false); break;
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
            case SDL_FINGERDOWN: input.press(finger(e), window_.toScreen(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERMOTION: input.move(finger(e), window_.toScreen(e.tfinger.x, e.tfinger.y)); break;
            case SDL_FINGERUP: input.release(finger(e), window_.toScreen(e.tfinger.x, e.tfinger.y)); break;
            default: break;
        }
    }
}

}  // namespace platform
