// The page of a web browser, on a phone or elsewhere.
#include <emscripten.h>
#include <emscripten/html5.h>

#include "engine/controls/Input.h"
#include "engine/scene/Browser.h"
#include "engine/scene/Glyphs.h"
#include "platform/Machine.h"
#include "platform/browser/BrowserFonts.h"
#include "platform/browser/Saves.h"
#include "platform/browser/Speaker.h"
#include "platform/browser/TextField.h"
#include "platform/browser/Touches.h"
#include "platform/browser/Version.h"
#include "platform/browser/Window.h"

// The script gets the page as a bare pointer and gives it back in presenceChanged, as
// framesBegin's does in framesNext. Both cast it straight to Page, so what is passed must be a
// Page pointer and not one to its base.
EM_JS(void, presenceWatch, (void* page), { Presence.watch(page); });
EM_JS(int, deviceAndroid, (), { return Device.android(); });
EM_JS(bool, noticesIsUpright, (bool isAwaited), { return Notices.isUpright(isAwaited); });
// slice copies the bytes out of the program's memory, so the caller may let go of the font
// afterwards.
EM_JS(void, noticesSetFont, (const char* bytes, int size), { Notices.setFont(HEAPU8.slice(bytes, bytes + size)); });
EM_JS(void, textFieldSetFont, (const char* bytes, int size), { TextField.setFont(HEAPU8.slice(bytes, bytes + size)); });
EM_JS(void, noticesSay, (const char* text), { Notices.say(UTF8ToString(text)); });
EM_JS(void, noticesUnsay, (const char* text), { Notices.unsay(UTF8ToString(text)); });
EM_JS(void, framesBegin, (void* page), { Frames.begin(page); });
EM_JS(void, framesAttempt, (const char* name, void* part), { Frames.attempt(UTF8ToString(name), part); });
EM_JS(void, pageShow, (const char* address), { open(UTF8ToString(address), '_blank', 'noopener'); });

namespace platform {

namespace {

// A part of a moment. A mistake in a script passes the program by, and takes down what it was doing on its way;
// whatever breaks the program off leaves all as it stood.
struct Part {
    // Name and call are only referred to, so a Part must not outlive the attempt that made it.
    const char* name;
    const std::function<void()>& call;
    Machine::Outcome outcome = Machine::Outcome::BROKEN_OFF;

    // The outcome starts as BROKEN_OFF, and End turns that into FAILED whenever run is left by a
    // return or an exception. Only a guarded call that reports success sets DONE first. If the
    // program is broken off so hard that no destructor runs, BROKEN_OFF remains, which is how the
    // two kinds of failure are told apart.
    void run() {
        struct End {
            Machine::Outcome& outcome;
            ~End() {
                if (outcome == Machine::Outcome::BROKEN_OFF) outcome = Machine::Outcome::FAILED;
            }
        } end{outcome};
        if (engine::guarded(call, name)) outcome = Machine::Outcome::DONE;
    }
};

// Joins the window, the speaker, touches and text field to the game. Control comes from the
// browser: repeat stores the game's moment, framesNext leads to takeMoment for a picture, and the
// moment runs from there. The scripts hold this object's address, so it must stay where it is
// while they may call.
class Page final : public Machine {
public:
    engine::files::Path playerFolder() override { return "/player"; }

    // The window comes first: when it can't be opened, nothing has been registered with the
    // scripts yet, and the player gets a plain sentence.
    bool open(const std::string&, const Options&, bool, std::string& problem) override {
        if (!window_.open(problem)) {
            say("This browser can't draw the game just now. Close it, open it again, or try another one.");
            return false;
        }
        engine::glyphs::setMachineFont(std::make_unique<BrowserFonts>());
        touches::listen();
        presenceWatch(this);
        speaker_.open();
        return true;
    }
    void serve(engine::World& world) override {
        world.part<engine::Browser>().opener = [](const std::string& address) { pageShow(address.c_str()); };
        engine::device().androidVersion = deviceAndroid();
        // A font that can't be read becomes an empty string, so the scripts then receive zero
        // bytes.
        const std::string font = engine::files::read(engine::glyphs::fontFile()).value_or("");
        noticesSetFont(font.data(), static_cast<int>(font.size()));
        textFieldSetFont(font.data(), static_cast<int>(font.size()));
        keepFiles(world);
        watchVersion(world);
    }
    void say(const std::string& problem) override { noticesSay(problem.c_str()); }

    Outcome attempt(const char* name, const std::function<void()>& call) override {
        // The part lies on the stack and its outcome is read right after the script returns. The
        // script therefore has to call framesRun before it returns, and must not keep the pointer.
        Part part{name, call};
        framesAttempt(name, &part);
        return part.outcome;
    }

    void takeEvents(engine::World& world) override {
        // Both steps are needed: forget drops touches that still wait in the queue, cancelAll ends
        // those that Input already has. The queue is then empty, so handOn below passes nothing
        // on.
        if (window_.isLost()) {  // nobody means what he can't see
            touches::forget();
            world.system<engine::Input>().cancelAll();
        }
        touches::handOn(world);
        textField::follow(world);
    }
    double now() const override { return now_; }
    bool isSeen() const override {
        // An upright page counts as unseen unless a text field is open; a lost window counts as
        // unseen either way.
        const bool isUpright = noticesIsUpright(engine::device().isAwaited);
        return (!isUpright || textField::isOpen()) && !window_.isLost();
    }
    engine::Vec2 pixels() override {
        // Asking for the size also fits the window, so this is more than a query.
        window_.fit();
        return window_.pixels();
    }
    engine::Insets insets() const override { return window_.insets(); }
    void play(const engine::AudioSystem& audio) override { speaker_.follow(audio); }
    void show(const engine::DrawList& list) override { window_.paint(list); }
    void setSilent(bool isSilent) override { speaker_.setSilent(isSilent); }

    void repeat(std::function<bool()> moment) override {
        // Stored before the frames begin, because takeMoment calls it without a test.
        moment_ = std::move(moment);
        framesBegin(this);
    }
    // The browser names the moment in which the picture will be seen. Its calls come a little early or late, and steps
    // that followed them would make everything that moves tremble.
    bool takeMoment(double time) {
        // The clock never runs backwards: after 5.00 a time of 4.99 leaves it at 5.00, and the
        // step is 0. The first picture has no earlier one to measure from, so it is not counted
        // below.
        const double before = std::exchange(now_, std::max(now_, time));
        const double begin = emscripten_get_now();
        const bool goesOn = moment_();
        if (before > 0) {
            // The work is measured in milliseconds and handed on in seconds, like the time between
            // pictures.
            window_.count(now_ - before, (emscripten_get_now() - begin) / 1000);
            awaitCard(now_ - before);
        }
        return goesOn;
    }

private:
    void awaitCard(double seconds) {
        constexpr double kPatience = 6;
        constexpr const char* kGone = "The game's picture is gone, and this device doesn't give it back.";
        const bool wasLate = lostFor_ > kPatience;
        // A gap of 30 seconds adds only 1, so a long break alone can't use up the patience.
        // Comparing the sum before and after makes the notice appear once: from 5.9 to 6.1 it is
        // said, from 6.1 on it isn't repeated. It is taken back in the first picture that finds
        // the window restored.
        lostFor_ = window_.isLost() ? lostFor_ + std::min(seconds, 1.0) : 0;  // not those spent elsewhere
        if (lostFor_ > kPatience && !wasLate) say(kGone);
        if (wasLate && lostFor_ == 0) noticesUnsay(kGone);
    }

    Window window_;
    Speaker speaker_;
    std::function<bool()> moment_;
    // In seconds; 0 until the first picture.
    double now_ = 0;
    double lostFor_ = 0;  // seconds that the player has waited for the graphics card
};

}  // namespace

std::unique_ptr<Machine> Machine::make() { return std::make_unique<Page>(); }

}  // namespace platform

extern "C" EMSCRIPTEN_KEEPALIVE bool framesNext(void* page, double time) {
    return static_cast<platform::Page*>(page)->takeMoment(time);
}
// Called by the script within framesAttempt, while the Part still exists.
extern "C" EMSCRIPTEN_KEEPALIVE void framesRun(void* part) { static_cast<platform::Part*>(part)->run(); }

extern "C" EMSCRIPTEN_KEEPALIVE void presenceChanged(void* page, bool isAway) {
    const auto& machine = *static_cast<platform::Page*>(page);
    if (isAway) platform::touches::forget();  // the game takes back those that it knows of
    // Nobody may have set onAway yet, so it is tested first.
    if (machine.onAway) machine.onAway(isAway);
}
