#include "platform/Application.h"

#include <random>
#include <utility>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/controls/Input.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Screen.h"
#include "engine/scene/TexturePages.h"
#include "engine/sound/AudioSource.h"

namespace platform {

using engine::kStep;

namespace {
constexpr int kMostSteps = 5;       // that a slow frame catches up with; those beyond them are left out
constexpr int kMostFailures = 100;  // moments in a row, 2 seconds, in which the player may see the game stand still
}  // namespace

Application::Application(std::string title, int argc, char** argv, std::vector<engine::StartOption> own,
                         const std::string& about)
    : title_(std::move(title)), machine_(Machine::make()) {
    engine::CommandLine line(about.empty() ? title_ : title_ + ": " + about, options_.all(std::move(own)));
    if (!line.read(argc, argv)) answer_ = line.status();
    if (options_.seed == 0) options_.seed = options_.shot.empty() ? std::random_device{}() : 1;
}

Application::~Application() = default;

int Application::run(const std::function<void(engine::World&)>& begin) {
    if (answer_) return *answer_;
    // Without the game's files there is nothing to show; the log has just said where they were looked for.
    if (!engine::files::exists(engine::assetFolder()) || !engine::files::exists(engine::bakedFolder())) return 1;
    engine::log::setInfoEnabled(options_.verbose);
    if (!openDevices()) return 1;
    engine::World::Options made;
    made.seed = options_.seed;
    const bool isLive = options_.shot.empty() && !options_.noWindow;
    made.dataFolder = !options_.data.empty() ? engine::files::Path(options_.data)
                      : isLive               ? machine_->playerFolder()
                                             : engine::files::Path();
    engine::files::makeFolder(made.dataFolder);
    lock_.emplace(made.dataFolder);
    if (lock_->isTaken()) {
        say("The game runs already, with the saved files in " + made.dataFolder.string());
        return 1;
    }
    world_.emplace(made);
    use_.emplace(*world_);
    fitScreen();
    if (isLive) machine_->serve(*world_);
    if (machine_->attempt("start", [&] { begin(*world_); }) != Machine::Outcome::DONE) {
        giveUp();
        return 1;
    }
    if (const auto picture = icon.empty() || !isOpen_ ? nullptr : engine::load<engine::Sprite>(icon))
        machine_->setIcon(*picture);

    if (!options_.shot.empty()) return savePicture();
    if (options_.noWindow && options_.at >= 0) {
        world_->run(options_.at);
        return 0;
    }
    next_ = machine_->now();
    machine_->onAway = [this](bool isAway) { setAway(isAway); };
    machine_->onClose = [this] { closed_ = true; };
    machine_->repeat([this] { return moment(); });
    return isGivenUp_ ? 1 : 0;
}

bool Application::openDevices() {
    const bool isPicture = !options_.shot.empty();
    if (options_.noWindow && !isPicture) return true;
    std::string problem;
    isOpen_ = machine_->open(title_, options_, isPicture, problem);
    if (!isOpen_) engine::log::error("There is no display (", problem, "); --no-window runs without one.");
    return isOpen_;
}

void Application::say(const std::string& problem) const {
    engine::log::error(problem);
    if (isOpen_ && options_.shot.empty()) machine_->say(problem);
}

void Application::fitScreen() {
    if (isOpen_ && options_.shot.empty()) {
        const engine::Vec2 size = machine_->pixels();
        engine::screen() = engine::Screen::of(size.x, size.y, machine_->insets());
    } else {
        engine::screen() = options_.screen();
    }
}

int Application::savePicture() {
    engine::texturePages().arrived = 1;  // nothing is painted before, so no scene may wait for it
    world_->run(std::max(options_.at, kStep));
    engine::paintWorld(*world_, list_);
    if (machine_->savePicture(list_, options_.shot, options_.width, options_.height)) return 0;
    engine::log::error("cannot write ", options_.shot);
    return 1;
}

bool Application::moment() {
    const auto look = [this] {
        machine_->takeEvents(*world_);
        // Nobody loses by a game that stands still while it can't be seen, but who plays with others.
        if (isOpen_) setHeld(!machine_->isSeen() && !engine::device().isAwaited);
    };
    if (isHopeless(events_, look)) return giveUp();
    if (closed_) setAway(true);  // whoever saves or sends something does it now
    if (closed_ || (options_.at >= 0 && world_->unscaledTime() >= options_.at)) return false;
    if (isAway_ || isHeld_) {
        machine_->rest(0.5);
        next_ = machine_->now();
        return true;
    }
    if (std::exchange(isBack_, false)) next_ = machine_->now();  // a browser has called nobody meanwhile
    if (const double early = next_ - machine_->now(); early > 0) {
        machine_->rest(early);
        return true;
    }
    if (isHopeless(steps_, [this] { catchUp(); })) return giveUp();
    if (!isOpen_) return true;
    isHopeless(sound_, [this] { machine_->play(world_->system<engine::AudioSystem>()); });  // silence ends no game
    const auto paint = [this] {
        fitScreen();
        engine::paintWorld(*world_, list_);
        machine_->show(list_);
    };
    return !isHopeless(picture_, paint) || giveUp();
}

void Application::catchUp() {
    const int most = kMostSteps + static_cast<int>(machine_->waited() / kStep);
    for (int steps = 0; next_ <= machine_->now(); ++steps) {
        if (steps == most) {
            const int leftOut = 1 + static_cast<int>((machine_->now() - next_) / kStep);
            engine::device().leftOut += leftOut;
            next_ += leftOut * kStep;
            return;
        }
        next_ += kStep;
        engine::device().isLate = steps + 1 < most && next_ <= machine_->now();
        world_->step();
    }
}

bool Application::isHopeless(Part& part, const std::function<void()>& call) {
    const Machine::Outcome outcome = machine_->attempt(part.name, call);
    part.failures = outcome == Machine::Outcome::DONE ? 0 : part.failures + 1;
    return part.failures >= kMostFailures || (part.isPlay && outcome == Machine::Outcome::BROKEN_OFF);
}

bool Application::giveUp() {
    isGivenUp_ = isHeld_ = true;
    machine_->onAway = nullptr;  // no word to a game that may be half changed: it could save itself
    silence();
    say("The game has stumbled. What you own is safe.");
    return false;
}

void Application::setAway(bool isAway) {
    if (isAway_ == isAway) return;
    isAway_ = isAway;
    isBack_ = !isAway;
    if (isAway) world_->system<engine::Input>().cancelAll();
    silence();
    world_->setPaused(isAway);
}

void Application::setHeld(bool isHeld) {
    if (isHeld_ == isHeld) return;
    isHeld_ = isHeld;
    if (isHeld) world_->system<engine::Input>().cancelAll();
    silence();
}

void Application::silence() {
    machine_->attempt("sound", [this] { machine_->setSilent(isAway_ || isHeld_); });
}

}  // namespace platform
