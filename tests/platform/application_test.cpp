#include "platform/Application.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/base/FolderLock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/controls/Input.h"
#include "engine/scene/Drawable.h"

using namespace engine;

namespace {
// Minimises the window, comes back, touches the screen and closes the window; each step waits for the last one's echo.
class Visitor : public Component {
public:
    std::string* diary = nullptr;

    void started() override { push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED); }
    void paused(bool away) override {
        *diary += away ? "away " : "back ";
        if (away) return push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED);
        SDL_Event touch{};
        touch.type = SDL_MOUSEBUTTONDOWN;
        touch.button.button = SDL_BUTTON_LEFT;
        touch.button.x = 200;
        touch.button.y = 30;
        SDL_PushEvent(&touch);
    }
    void update(float) override {
        Input& input = world().system<Input>();
        if (!input.pointerWentDown()) return;
        *diary += join("touch ", input.pointerPosition().x, " ", input.pointerPosition().y);
        push(SDL_QUIT, 0);
    }

private:
    static void push(Uint32 type, Uint8 what) {
        SDL_Event event{};
        event.type = type;
        event.window.event = what;
        SDL_PushEvent(&event);
    }
};

int run(
    std::vector<std::string> words, const std::function<void(World&)>& begin = [](World&) {}) {
    std::vector<char*> argv;
    for (std::string& word : words) argv.push_back(word.data());
    platform::Application app("test", static_cast<int>(argv.size()), argv.data());
    return app.run(begin);
}

TEST(Application, pausesWhileMinimisedAndHandsOnTouches) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    files::TemporaryFolder folder;
    std::string diary;
    const auto begin = [&](World& world) { world.create("visitor").add<Visitor>().diary = &diary; };
    EXPECT_EQ(run({"test", "--size", "667x375", "--data", folder.path().string(), "--at", "20"}, begin), 0);
    EXPECT_EQ(diary, "away back touch 400 690");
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
    bool isOnScreen() const override { return true; }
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
