#pragma once
// What every program's main() uses: reads the start options, opens window and sound, and runs a world until the player
// closes the window.
//
//   int main(int argc, char** argv) {
//       platform::Application app("Brakmoor", argc, argv);
//       return app.run([](engine::World& world) { world.loadScene("Home"); });
//   }
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/World.h"
#include "platform/Mixer.h"
#include "platform/Options.h"
#include "platform/Window.h"

namespace engine {
class Typing;
}

namespace platform {

class Application {
public:
    // What `own` describes comes as options().own.
    Application(std::string title, int argc, char** argv, const std::vector<OwnOption>& own = {});
    ~Application();

    const Options& options() const { return options_; }
    std::string icon;  // path of a sprite, for the window
    // Called with the new world before its first frame. The answer is that of main().
    int run(const std::function<void(engine::World&)>& begin);

private:
    bool openDevices();  // false when there is nothing to show a picture on
    void say(const std::string& problem) const;
    void fitScreen();
    void takeEvents(engine::World& world);
    void showKeyboard(engine::Typing& typing);
    void setPaused(engine::World& world, bool paused);
    int savePicture(engine::World& world);
    int runLive(engine::World& world);

    std::string title_, help_;
    Options options_;
    bool understood_ = false, asksForHelp_ = false, closed_ = false, paused_ = false, hasSound_ = false,
         hasKeyboard_ = false;
    Window window_;
    Mixer mixer_;
    engine::DrawList list_;
};

}  // namespace platform
