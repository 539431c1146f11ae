/*
 * Connects the game with a service in the same process. Requests cross to the service's thread by
 * EmbeddedService::post(), and answers return through WayBack and PlayNotices. A line for playing
 * has two ends around one shared PlayNotices: GameEnd passes on what the game sends, and
 * ServiceEnd what the rooms send.
 */
#include "server/embedded/EmbeddedWire.h"

namespace server {

using online::Answer;
using online::PlayNotices;

namespace {

constexpr int kBroken = 1, kFolderIsHeld = 7;

class ServiceEnd : public Rooms::Line {
public:
    explicit ServiceEnd(std::shared_ptr<PlayNotices> notices) : notices_(std::move(notices)) {}
    void send(const std::string& text) override { notices_->text(text); }
    void close() override { notices_->closed(); }

private:
    std::shared_ptr<PlayNotices> notices_;
};

class GameEnd : public online::PlayLine {
public:
    GameEnd(std::shared_ptr<EmbeddedService> service, std::shared_ptr<PlayNotices> notices,
            std::shared_ptr<ServiceEnd> line)
        : service_(std::move(service)), notices_(std::move(notices)), line_(std::move(line)) {}
    ~GameEnd() override { close(); }
    // The call runs later, maybe after this object is gone, so it holds a share of the line and
    // not `this`.
    void send(std::string text) override {
        if (notices_->isHeard())
            service_->post([line = line_, text = std::move(text)](Service& s) { s.rooms().received(*line, text); });
    }
    void close() override {
        // close() comes again from the destructor; hangUp() decides whether the rooms are told.
        if (notices_->hangUp()) service_->post([line = line_](Service& s) { s.rooms().closed(*line); });
    }

private:
    std::shared_ptr<EmbeddedService> service_;
    std::shared_ptr<PlayNotices> notices_;
    std::shared_ptr<ServiceEnd> line_;
};

}  // namespace

void EmbeddedWire::ask(online::Request request, std::function<void(Answer)> done) {
    auto answer = back_->answerTo(std::move(done));
    // The caller gets an empty Answer rather than waiting for one that can't come.
    if (!service_->start()) return answer({});
    service_->post([request = std::move(request), answer = std::move(answer)](Service& service) {
        service.ask(request, "", answer);
    });
}

std::unique_ptr<online::PlayLine> EmbeddedWire::openPlay(online::PlayListener& listener, const std::string&,
                                                         const std::string& key) {
    auto notices = std::make_shared<PlayNotices>(listener, back_);
    auto line = std::make_shared<ServiceEnd>(notices);
    // Goes on without a return: post() does nothing without a service, and the caller still gets a
    // line, though a closed one.
    if (!service_->start()) notices->closed();
    service_->post([line, notices, key](Service& service) {
        // With any status but 200 the line never gets to the rooms. Otherwise they take it in
        // before the game is told that it is open.
        service.greet(key, "", [&service, line, notices](int status, const std::string& uid) {
            if (status != 200) return notices->closed();
            service.rooms().opened(line, uid);
            notices->opened();
        });
    });
    return std::make_unique<GameEnd>(service_, notices, line);
}

int EmbeddedWire::checkDependencies() {
    if (service_->start()) return 0;
    return service_->isBroken() ? kBroken : kFolderIsHeld;
}

}  // namespace server
