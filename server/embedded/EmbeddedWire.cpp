#include "server/embedded/EmbeddedWire.h"

#include <utility>

namespace server {

using online::Answer;

namespace {

constexpr int kFolderIsHeld = 7;

// Both ends of a play line. The game's end belongs to its thread, the other one to the thread of the service.
struct Ends {
    online::PlayListener* listener;  // the game's thread; null once it has closed the line
    std::shared_ptr<EmbeddedWire::Return> back;

    void tell(std::function<void(online::PlayListener&)> notice, const std::shared_ptr<Ends>& self) {
        back->post([self, notice = std::move(notice)] {
            if (self->listener) notice(*self->listener);
        });
    }
};

class ServiceEnd : public Rooms::Line {
public:
    explicit ServiceEnd(std::shared_ptr<Ends> ends) : ends_(std::move(ends)) {}
    void send(const std::string& text) override {
        ends_->tell([text](online::PlayListener& listener) { listener.onText(text); }, ends_);
    }
    void close() override {
        ends_->back->post([ends = ends_] {
            if (auto* listener = std::exchange(ends->listener, nullptr)) listener->onClosed();
        });
    }
    void tellOpen() {
        ends_->tell([](online::PlayListener& listener) { listener.onOpen(); }, ends_);
    }

private:
    std::shared_ptr<Ends> ends_;
};

class GameEnd : public online::PlayLine {
public:
    GameEnd(std::shared_ptr<EmbeddedService> service, std::shared_ptr<Ends> ends, std::shared_ptr<ServiceEnd> line)
        : service_(std::move(service)), ends_(std::move(ends)), line_(std::move(line)) {}
    ~GameEnd() override { close(); }
    void send(std::string text) override {
        if (ends_->listener)
            service_->post([line = line_, text = std::move(text)](Service& s) { s.rooms().received(*line, text); });
    }
    void close() override {
        if (std::exchange(ends_->listener, nullptr))
            service_->post([line = line_](Service& s) { s.rooms().closed(*line); });
    }

private:
    std::shared_ptr<EmbeddedService> service_;
    std::shared_ptr<Ends> ends_;
    std::shared_ptr<ServiceEnd> line_;
};

}  // namespace

void EmbeddedWire::Return::post(std::function<void()> call) {
    std::lock_guard lock(mutex_);
    if (world_) world_->post(std::move(call));
}

void EmbeddedWire::Return::end() {
    std::lock_guard lock(mutex_);
    world_ = nullptr;
}

EmbeddedWire::EmbeddedWire(engine::World& world, std::shared_ptr<EmbeddedService> service)
    : service_(std::move(service)), return_(std::make_shared<Return>(world)) {}

EmbeddedWire::~EmbeddedWire() { return_->end(); }

void EmbeddedWire::ask(online::Request request, std::function<void(Answer)> done) {
    if (!service_->start()) return return_->post([done = std::move(done)] { done({}); });
    service_->post([back = return_, request = std::move(request), done = std::move(done)](Service& service) {
        service.ask(request, "",
                    [back, done](Answer answer) { back->post([done, answer = std::move(answer)] { done(answer); }); });
    });
}

std::unique_ptr<online::PlayLine> EmbeddedWire::openPlay(online::PlayListener& listener, const std::string&,
                                                         const std::string& key) {
    auto ends = std::make_shared<Ends>(Ends{&listener, return_});
    auto line = std::make_shared<ServiceEnd>(ends);
    if (!service_->start()) line->close();
    service_->post([line, key](Service& service) {
        service.openPlay(key, line, [line](int status) { status == 200 ? line->tellOpen() : line->close(); });
    });
    return std::make_unique<GameEnd>(service_, ends, line);
}

int EmbeddedWire::checkDependencies() { return service_->start() ? 0 : kFolderIsHeld; }

}  // namespace server
