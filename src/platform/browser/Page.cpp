// The page of a web browser, on a phone or elsewhere.
#include <emscripten.h>
#include <emscripten/html5.h>

#include <utility>

#include "engine/base/Log.h"
#include "engine/controls/Input.h"
#include "engine/scene/Browser.h"
#include "engine/scene/Screen.h"
#include "platform/Machine.h"
#include "platform/Renderer.h"
#include "platform/browser/Speaker.h"
#include "platform/browser/Storage.h"

namespace platform {

namespace {

constexpr const char* kCanvas = "#canvas";

// clang-format off
EM_JS(void, pageFit, (), {  // gives the canvas as many pixels as it covers
    const canvas = document.getElementById('canvas'), density = window.devicePixelRatio || 1;
    const width = Math.round(canvas.clientWidth * density), height = Math.round(canvas.clientHeight * density);
    if (canvas.width != width || canvas.height != height) { canvas.width = width; canvas.height = height; }
});
EM_JS(void, pageSay, (const char* text), { alert(UTF8ToString(text)); });
EM_JS(void, pageShow, (const char* address), { window.open(UTF8ToString(address), '_blank', 'noopener'); });
// clang-format on

class Page final : public Machine {
public:
    engine::files::Path playerFolder() override { return "/player"; }

    bool open(const std::string&, const Options&, bool, std::string& problem) override {
        EmscriptenWebGLContextAttributes wanted;
        emscripten_webgl_init_context_attributes(&wanted);
        wanted.majorVersion = 2;
        wanted.alpha = wanted.stencil = wanted.antialias = false;
        wanted.depth = true;  // for layers
        context_ = emscripten_webgl_create_context(kCanvas, &wanted);
        if (context_ <= 0 || emscripten_webgl_make_context_current(context_) != EMSCRIPTEN_RESULT_SUCCESS) {
            problem = "no WebGL 2";
            return false;
        }
        renderer_ = std::make_unique<Renderer>();
        if (!renderer_->start()) {
            problem = "WebGL does not start";
            return false;
        }
        listen();
        speaker_.open();
        return true;
    }
    void serve(engine::World& world) override {
        world.part<engine::Browser>().opener = [](const std::string& address) { pageShow(address.c_str()); };
        keepFiles(world);
    }
    void say(const std::string& problem) override { pageSay(problem.c_str()); }

    void takeEvents(engine::World& world) override {
        engine::Input& input = world.system<engine::Input>();
        for (const Event& event : std::exchange(events_, {})) {
            const engine::Vec2 at = engine::screen().at(event.x, event.y);
            if (event.kind == Event::PRESS) input.press(event.finger, at);
            if (event.kind == Event::MOVE) input.move(event.finger, at);
            if (event.kind == Event::RELEASE) input.release(event.finger, at);
        }
    }
    engine::Vec2 pixels() const override {
        pageFit();
        int width = 1, height = 1;
        emscripten_get_canvas_element_size(kCanvas, &width, &height);
        return {static_cast<float>(width), static_cast<float>(height)};
    }
    void play(const engine::AudioSystem& audio) override { speaker_.follow(audio); }
    void show(const engine::DrawList& list) override {
        const engine::Vec2 size = pixels();
        renderer_->draw(list, static_cast<int>(size.x), static_cast<int>(size.y), engine::device().paintedPart);
    }
    void setSilent(bool isSilent) override { speaker_.setSilent(isSilent); }

    void repeat(std::function<bool()> moment) override {
        moment_ = std::move(moment);
        emscripten_request_animation_frame_loop(
            [](double, void* page) -> bool { return static_cast<Page*>(page)->moment_(); }, this);
    }

private:
    struct Event {
        enum Kind { PRESS, MOVE, RELEASE } kind;
        int finger;
        float x, y;  // from 0 to 1
    };

    void listen() {
        auto touched = [](int type, const EmscriptenTouchEvent* touch, void* page) -> bool {
            for (int i = 0; i < touch->numTouches; ++i)
                if (const EmscriptenTouchPoint& point = touch->touches[i]; point.isChanged)
                    static_cast<Page*>(page)->take(type == EMSCRIPTEN_EVENT_TOUCHSTART  ? Event::PRESS
                                                   : type == EMSCRIPTEN_EVENT_TOUCHMOVE ? Event::MOVE
                                                                                        : Event::RELEASE,
                                                   point.identifier, point.targetX, point.targetY);
            return true;
        };
        emscripten_set_touchstart_callback(kCanvas, this, false, touched);
        emscripten_set_touchmove_callback(kCanvas, this, false, touched);
        emscripten_set_touchend_callback(kCanvas, this, false, touched);
        emscripten_set_touchcancel_callback(kCanvas, this, false, touched);
        auto moused = [](int type, const EmscriptenMouseEvent* mouse, void* page) -> bool {
            if (type != EMSCRIPTEN_EVENT_MOUSEMOVE && mouse->button != 0) return false;
            static_cast<Page*>(page)->take(type == EMSCRIPTEN_EVENT_MOUSEDOWN   ? Event::PRESS
                                           : type == EMSCRIPTEN_EVENT_MOUSEMOVE ? Event::MOVE
                                                                                : Event::RELEASE,
                                           engine::Input::kMouse, mouse->targetX, mouse->targetY);
            return true;
        };
        emscripten_set_mousedown_callback(kCanvas, this, false, moused);
        emscripten_set_mousemove_callback(kCanvas, this, false, moused);
        emscripten_set_mouseup_callback(kCanvas, this, false, moused);
        emscripten_set_visibilitychange_callback(
            this, false, [](int, const EmscriptenVisibilityChangeEvent* change, void* page) -> bool {
                const Page& self = *static_cast<Page*>(page);
                if (self.onAway) self.onAway(change->hidden);
                return true;
            });
    }
    void take(Event::Kind kind, int finger, int x, int y) {
        double width = 1, height = 1;
        emscripten_get_element_css_size(kCanvas, &width, &height);
        events_.push_back({kind, finger, static_cast<float>(x / width), static_cast<float>(y / height)});
    }

    EMSCRIPTEN_WEBGL_CONTEXT_HANDLE context_ = 0;
    std::unique_ptr<Renderer> renderer_;
    Speaker speaker_;
    std::vector<Event> events_;
    std::function<bool()> moment_;
};

}  // namespace

std::unique_ptr<Machine> Machine::make() { return std::make_unique<Page>(); }

}  // namespace platform
