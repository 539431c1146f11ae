#pragma once
// What every program's main() uses: reads the start options, opens window and sound, and runs a world until the player
// closes the window.
//
//   int main(int argc, char** argv) {
//       platform::Application app("Brakmoor", argc, argv);
//       return app.run([](engine::World& world) { world.loadScene("Home"); });
//   }
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/FolderLock.h"
#include "engine/scene/DrawList.h"
#include "engine/scene/World.h"
#include "platform/Machine.h"
#include "platform/Options.h"

namespace platform {

class Application {
public:
    // `own`: what this program takes besides; `about`: what it does.
    Application(std::string title, int argc, char** argv, std::vector<engine::StartOption> own = {},
                const std::string& about = {});
    ~Application();

    const Options& options() const { return options_; }
    std::string icon;  // path of a sprite, for the window
    // Called with the new world before its first frame. The answer is that of main(). In a browser it comes at once and
    // the game goes on, so there the application must outlive main().
    int run(const std::function<void(engine::World&)>& begin);

private:
    bool openDevices();  // false when there is nothing to show a picture on
    void say(const std::string& problem) const;
    void fitScreen();
    void setAway(bool isAway);
    void setHeld(bool isHeld);
    void silence();  // while nobody plays
    int savePicture();

    bool moment();  // false when it was the last one
    void catchUp();
    // A part of a moment that fails does so alone: the others and the next moment come all the same.
    struct Part {
        const char* name;
        bool isPlay;       // changes the game
        int failures = 0;  // in a row
    };
    bool isHopeless(Part& part, const std::function<void()>& call);
    bool giveUp();

    std::string title_;
    Options options_;
    std::optional<int> answer_;  // of main(), when there is nothing to run
    bool closed_ = false, isAway_ = false, isBack_ = false, isHeld_ = false, isOpen_ = false, isGivenUp_ = false;
    std::unique_ptr<Machine> machine_;
    std::optional<engine::files::FolderLock> lock_;
    std::optional<engine::World> world_;
    std::optional<engine::World::Use> use_;
    Part events_{"events", true}, steps_{"steps", true}, sound_{"sound", false}, picture_{"picture", false};
    double next_ = 0;  // when the next step is due, by the machine's clock
    engine::DrawList list_;
};

}  // namespace platform
