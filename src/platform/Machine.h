#pragma once
// What each kind of machine does in its own way. `desktop/` and `browser/` hold one each behind these functions, and a
// build takes the one that it is for.
#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Faults.h"
#include "engine/base/Files.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Sprite.h"
#include "engine/scene/World.h"
#include "platform/Options.h"

namespace engine {
class AudioSystem;
class DrawList;
}  // namespace engine

namespace platform {

class Machine {
public:
    static std::unique_ptr<Machine> make();
    virtual ~Machine() = default;

    virtual engine::files::Path playerFolder() = 0;  // where the player's saved files stand
    // Window and sound. A hidden window needs no display and is silent. False with the reason in `problem`.
    virtual bool open(const std::string& title, const Options& options, bool isHidden, std::string& problem) = 0;
    virtual void setIcon(const engine::Sprite&) {}
    // What a new world may ask of this machine, such as to open a web page.
    virtual void serve(engine::World& world) = 0;
    virtual void say(const std::string& problem) = 0;  // to a player who reads no log

    // Makes the call, which is a part of a moment, and comes back whatever goes wrong in it.
    enum class Outcome {
        DONE,
        FAILED,     // and is logged
        BROKEN_OFF  // in the midst of something: nothing that it worked on can be trusted any more
    };
    virtual Outcome attempt(const char* part, const std::function<void()>& call) {
        return engine::guarded(call, part) ? Outcome::DONE : Outcome::FAILED;
    }

    // ---- a moment, in this order ----
    virtual void takeEvents(engine::World& world) = 0;
    // Seconds of a clock that only goes forward: the moment for which the next picture is meant.
    virtual double now() const {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }
    // False while the player can't see the game, though he has not left it.
    virtual bool isSeen() const { return true; }
    virtual engine::Vec2 pixels() = 0;  // real ones of the window
    virtual engine::Insets insets() const { return {}; }
    virtual void play(const engine::AudioSystem& audio) = 0;
    virtual void show(const engine::DrawList& list) = 0;
    // Seconds that this took because nobody can see the window, as behind another one: the game catches up with them.
    virtual double waited() const { return 0; }

    // The player turns to something else, or back to the game. Told at once: a browser may not call the game any more
    // until he is back. A desktop never says so, since there it can run on.
    std::function<void(bool isAway)> onAway;
    std::function<void()> onClose;
    virtual void setSilent(bool isSilent) = 0;

    // Calls `moment` until it says no. Where the machine itself calls the game, this returns at once and the calls come
    // later, so whoever makes a moment outlives main().
    virtual void repeat(std::function<bool()> moment) = 0;
    virtual void rest(double) {}  // seconds in which a moment has nothing to do

    // PNG, in whatever size; only where there are files that people can open.
    virtual bool savePicture(const engine::DrawList&, const std::string& /*file*/, int /*width*/, int /*height*/) {
        return false;
    }
};

}  // namespace platform
