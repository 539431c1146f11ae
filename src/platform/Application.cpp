#include "platform/Application.h"

#include <random>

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
constexpr int kMostSteps = 5;  // that a slow frame catches up with; what it misses beyond them is left out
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
    begin(*world_);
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
    return 0;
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
    machine_->takeEvents(*world_);
    if (closed_ || (options_.at >= 0 && world_->unscaledTime() >= options_.at)) return false;
    // Nobody loses by a game that stands still while it can't be seen, but who plays with others.
    if (isOpen_) setHeld(!machine_->isSeen() && !engine::device().isAwaited);
    if (isAway_ || isHeld_) {
        machine_->rest(0.5);
        next_ = machine_->now();
        return true;
    }
    if (const double early = next_ - machine_->now(); early > 0) {
        machine_->rest(early);
        return true;
    }
    int steps = 0;
    const int most = kMostSteps + static_cast<int>(machine_->waited() / kStep);
    for (; steps < most && next_ <= machine_->now(); ++steps, next_ += kStep) {
        engine::device().isLate = steps + 1 < most && next_ + kStep <= machine_->now();
        world_->step();
    }
    if (steps == most) next_ = std::max(next_, machine_->now());
    if (!isOpen_) return true;
    machine_->play(world_->system<engine::AudioSystem>());
    fitScreen();
    engine::paintWorld(*world_, list_);
    machine_->show(list_);
    return true;
}

void Application::setAway(bool isAway) {
    if (isAway_ == isAway) return;
    isAway_ = isAway;
    if (isAway) world_->system<engine::Input>().cancelAll();
    machine_->setSilent(isAway_ || isHeld_);
    world_->setPaused(isAway);
}

void Application::setHeld(bool isHeld) {
    if (isHeld_ == isHeld) return;
    isHeld_ = isHeld;
    if (isHeld) world_->system<engine::Input>().cancelAll();
    machine_->setSilent(isAway_ || isHeld_);
}

}  // namespace platform
