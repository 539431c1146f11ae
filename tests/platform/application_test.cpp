#include "platform/Application.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <climits>

#include "engine/base/FolderLock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/Image.h"
#include "engine/controls/Input.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "platform/desktop/Placement.h"

using namespace engine;

namespace {
// Minimises the window while a battle is under way, comes back, turns the wheel, touches the screen and closes the
// window.
class Visitor : public Component, public ScrollHandler {
public:
    std::string* diary = nullptr;

    void paused(bool) override { *diary += "paused "; }
    void OnScroll(const PointerEvent& event) override {
        *diary += join("scroll ", event.delta.x, " ", event.delta.y, " ");
    }
    void update(float) override {
        Input& input = world().system<Input>();
        if (input.pointerWentDown()) {
            *diary += join("touch ", input.pointerPosition().x, " ", input.pointerPosition().y);
            push(SDL_QUIT);
        }
        const auto darkness = [] { return SDL_IsScreenSaverEnabled() ? "dark " : "lit "; };
        switch (++steps_) {
            case 20:
                *diary += darkness();
                device().isWatched = true;
                break;
            case 40:
                *diary += darkness();
                SDL_HideWindow(window());
                break;
            case 60:
                *diary += darkness();
                SDL_ShowWindow(window());
                break;
            case 80: {
                *diary += darkness();
                SDL_Event wheel = push(SDL_MOUSEWHEEL, false);
                wheel.wheel.preciseX = 0.5f;
                wheel.wheel.preciseY = -1;
                SDL_PushEvent(&wheel);
                break;
            }
            case 100: {
                SDL_Event touch = push(SDL_MOUSEBUTTONDOWN, false);
                touch.button.button = SDL_BUTTON_LEFT;
                touch.button.x = 200;
                touch.button.y = 30;
                SDL_PushEvent(&touch);
                break;
            }
            default: break;
        }
    }

private:
    static SDL_Event push(Uint32 type, bool isWhole = true) {
        SDL_Event event{};
        event.type = type;
        if (isWhole) SDL_PushEvent(&event);
        return event;
    }
    static SDL_Window* window() {
        Uint32 id = 0;
        while (!SDL_GetWindowFromID(id)) ++id;
        return SDL_GetWindowFromID(id);
    }
    int steps_ = 0;
};

int run(
    std::vector<std::string> words, const std::function<void(World&)>& begin = [](World&) {}) {
    std::vector<char*> argv;
    for (std::string& word : words) argv.push_back(word.data());
    platform::Application app("test", static_cast<int>(argv.size()), argv.data());
    return app.run(begin);
}

TEST(Application, runsOnWhileMinimisedAndHandsOnWhatThePlayerDoes) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    files::TemporaryFolder folder;
    std::string diary;
    const auto begin = [&](World& world) {
        SceneObject& canvas = world.create("canvas");
        canvas.add<Canvas>();
        SceneObject& visitor = world.create("visitor", &canvas);
        visitor.add<Rectangle>().setSize({3000, 3000});
        visitor.add<Image>();
        visitor.add<Visitor>().diary = &diary;
    };
    EXPECT_EQ(run({"test", "--size", "667x375", "--data", folder.path().string(), "--at", "20"}, begin), 0);
    EXPECT_EQ(diary, "dark lit dark lit scroll -55 110 touch 400 690paused ") << "a last word as it closes";
    unsetenv("SDL_VIDEODRIVER");
}

// Spoils the first pictures with something that is no std::exception, and each step's end.
class Spoiler : public Drawable {
public:
    mutable int left = 0;

    bool paintsChildren() const override {
        if (left-- > 0) throw left;
        return false;
    }
    void paint(const Painter&) const override { throw left; }
    Rect worldBounds() const override { return {}; }
    void update(float) override { throw left; }
};

TEST(Application, goesOnAfterMistakesAndSaysSoWhenNoPictureSucceeds) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const char* display = getenv("DISPLAY");
    unsetenv("DISPLAY");  // its message would wait for somebody there
    files::TemporaryFolder folder;
    for (const bool isForEver : {false, true}) {
        log::Capture log;
        const auto begin = [&](World& world) { world.create("it").add<Spoiler>().left = isForEver ? 1000 : 3; };
        EXPECT_EQ(run({"test", "--data", folder.path().string(), "--at", isForEver ? "20" : "0.3"}, begin), isForEver);
        EXPECT_EQ(log.count("The game has stumbled"), isForEver);
        EXPECT_EQ(log.count("failed: update of it"), isForEver ? 3 : 2) << "the first, 10th and 100th time";
    }
    if (display) setenv("DISPLAY", display, 1);
    unsetenv("SDL_VIDEODRIVER");
}

TEST(Placement, fitsTheScreenAndComesBackAsItWasLeft) {
    const SDL_Rect small{0, 0, 1280, 720}, large{1280, 0, 3840, 2100};
    const platform::Placement left{1500, 300, 2000, 900, true, false};
    struct {
        std::vector<SDL_Rect> screens;
        std::optional<platform::Placement> last;
        platform::Placement wanted;
    } const cases[] = {
        {{small}, {}, {128, 72, 1024, 575}},
        {{large, small}, {}, {1706, 210, 2988, 1680}},
        {{small, large}, left, left},
        {{small}, left, {128, 72, 1024, 575, true, false}},                                  // its screen is gone
        {{small, {1280, 0, 1920, 1080}}, left, {1472, 108, 1536, 863, true, false}},         // a smaller one is there
        {{small}, platform::Placement{INT_MAX, INT_MIN, INT_MAX, 5}, {128, 72, 1024, 575}},  // from a broken file
    };
    for (const auto& c : cases) {
        const platform::Placement place = platform::placeWindow(c.screens, c.last);
        EXPECT_EQ(place, c.wanted) << json::toText(place);
    }
}

TEST(Application, endsWhereItCannotBeSeenOrRunsAlready) {
    files::TemporaryFolder folder;
    const std::string data = folder.path().string();
    log::Capture log;
    SDL_Quit();
    setenv("SDL_VIDEODRIVER", "nowhere", 1);
    EXPECT_EQ(run({"test", "--data", data, "--at", "1"}), 1);
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_EQ(log.count("There is no display"), 1);

    std::vector<std::string> unseen{"test", "--data", data, "--no-window", "--at", "1"};
    EXPECT_EQ(run(unseen), 0);
    const files::FolderLock other(folder.path());
    EXPECT_EQ(run(unseen), 1);
    EXPECT_EQ(log.count("The game runs already"), 1);
    EXPECT_EQ(log.lines().size(), 2u);
}
}  // namespace
