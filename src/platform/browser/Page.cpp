// The page of a web browser, on a phone or elsewhere.
#include <emscripten.h>
#include <emscripten/html5.h>

#include "engine/scene/Browser.h"
#include "engine/scene/Glyphs.h"
#include "platform/Machine.h"
#include "platform/browser/Speaker.h"
#include "platform/browser/Storage.h"
#include "platform/browser/TextField.h"
#include "platform/browser/Touches.h"
#include "platform/browser/Window.h"

// clang-format off
// The player is away while another page, another application or a dark screen covers this one. Browsers tell it in
// several ways, and some of them only in one. That it is turned, too.
EM_JS(void, pageWatch, (void* page), {
    let isGone = false;
    const tell = to => {
        if (to != undefined) isGone = to;
        _pageAway(page, isGone || document.hidden);
    };
    document.addEventListener('visibilitychange', () => tell());
    document.addEventListener('freeze', () => tell(true));
    document.addEventListener('resume', () => tell(false));
    addEventListener('pagehide', () => tell(true));
    addEventListener('pageshow', () => tell(false));
    const turned = () => _pageTurned(page);
    matchMedia('(orientation: portrait)').addEventListener('change', turned);
    addEventListener('orientationchange', turned);  // also from one side to the other
});
// Upright there is no room for the game; the page says so. It shows the picture, only smaller, where the game can't wait.
EM_JS(int, pageIsUpright, (int isAwaited), {
    if (!Module.upright) {
        Module.upright = matchMedia('(orientation: portrait) and (pointer: coarse)');
        Module.isUpright = Module.upright.matches;
        Module.upright.addEventListener('change', () => { Module.isUpright = Module.upright.matches; });
    }
    if (Module.isAwaited !== isAwaited) document.documentElement.classList.toggle('awaited', !!(Module.isAwaited = isAwaited));
    return Module.isUpright && !Module.isTyping;
});
EM_JS(int, pageAndroid, (), {  // API level
    const [, version, part] = /Android ([0-9]+)(?:[.]([0-9]+))?/.exec(navigator.userAgent) || [];
    const levels = {'5.0': 21, '5.1': 22, '6.0': 23, '7.0': 24, '7.1': 25, '8.0': 26, '8.1': 27, '9.0': 28, '10.0': 29};
    return version ? levels[version + '.' + (part || 0)] || 30 : 0;
});
EM_JS(void, pageFont, (const char* bytes, int size), {  // what the page itself writes looks like the game's texts
    new FontFace('game', HEAPU8.slice(bytes, bytes + size)).load().then(font => document.fonts.add(font)).catch(() => {});
});
EM_JS(void, pageSay, (const char* text), { sorry(UTF8ToString(text)); });
EM_JS(void, pageShow, (const char* address), { window.open(UTF8ToString(address), '_blank', 'noopener'); });
// clang-format on

namespace platform {

namespace {

class Page final : public Machine {
public:
    engine::files::Path playerFolder() override { return "/player"; }

    bool open(const std::string&, const Options&, bool, std::string& problem) override {
        if (!window_.open(problem)) return false;
        touches::listen();
        pageWatch(this);
        speaker_.open();
        return true;
    }
    void serve(engine::World& world) override {
        world.part<engine::Browser>().opener = [](const std::string& address) { pageShow(address.c_str()); };
        engine::device().androidVersion = pageAndroid();
        const std::string font = engine::files::read(engine::glyphs::fontFile()).value_or("");
        pageFont(font.data(), static_cast<int>(font.size()));
        keepFiles(world);
    }
    void say(const std::string& problem) override { pageSay(problem.c_str()); }

    void takeEvents(engine::World& world) override {
        touches::handOn(world);
        textField::follow(world);
    }
    double now() const override { return now_; }
    bool isSeen() const override { return !pageIsUpright(engine::device().isAwaited) && !window_.isLost(); }
    engine::Vec2 pixels() override {
        window_.fit();
        return window_.pixels();
    }
    engine::Insets insets() const override { return window_.insets(); }
    void play(const engine::AudioSystem& audio) override { speaker_.follow(audio); }
    void show(const engine::DrawList& list) override { window_.paint(list); }
    void setSilent(bool isSilent) override { speaker_.setSilent(isSilent); }

    void repeat(std::function<bool()> moment) override {
        moment_ = std::move(moment);
        emscripten_request_animation_frame_loop(
            [](double time, void* page) -> bool { return static_cast<Page*>(page)->takeMoment(time / 1000); }, this);
    }

private:
    // The browser names the moment in which the picture will be seen. Its calls come a little early or late, and steps
    // that followed them would make everything that moves tremble.
    bool takeMoment(double time) {
        const double before = std::exchange(now_, std::max(now_, time));
        const double begin = emscripten_get_now();
        const bool goesOn = moment_();
        if (before > 0) window_.count(now_ - before, (emscripten_get_now() - begin) / 1000);
        return goesOn;
    }

    Window window_;
    Speaker speaker_;
    std::function<bool()> moment_;
    double now_ = 0;
};

}  // namespace

std::unique_ptr<Machine> Machine::make() { return std::make_unique<Page>(); }

}  // namespace platform

extern "C" EMSCRIPTEN_KEEPALIVE void pageTurned(void* page) {
    if (const auto& machine = *static_cast<platform::Page*>(page); machine.onTurn) machine.onTurn();
}
extern "C" EMSCRIPTEN_KEEPALIVE void pageAway(void* page, int isAway) {
    const auto& machine = *static_cast<platform::Page*>(page);
    if (isAway) platform::touches::forget();  // the game takes back those that it knows of
    if (machine.onAway) machine.onAway(isAway != 0);
}
