#include "server/core/Service.h"

#include <sodium.h>

#include <chrono>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/wire/Key.h"

namespace server {

using online::Answer;

namespace {

constexpr double kSettingsEvery = 5, kCleanEvery = 3600, kWriteEvery = 1;  // seconds

double systemTime() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

std::string kindsOf(const IdentityProviders& providers) {
    std::string kinds;
    for (const auto& [kind, provider] : providers) kinds += (kinds.empty() ? "" : " ") + kind;
    return kinds;
}

std::string newBoot() {
    if (sodium_init() < 0) throw std::runtime_error("libsodium can't start");
    return online::newKey().substr(0, 16);
}

}  // namespace

Service::Service(Options options, Post post)
    : post_(std::move(post)),
      now_(options.now ? options.now : systemTime),
      boot_(newBoot()),
      api_(boot_, kindsOf(options.providers)),
      store_(std::move(options.open), options.databaseThreads),
      identities_(store_, std::move(options.providers)),
      openRooms_(store_, options.region, post_, now_),
      rooms_(openRooms_, {options.node, options.region, boot_}, steadyTime) {
    if (options.firstSettings.empty()) return;
    store_.runNow([&](Database& database) {
        for (const online::Setting& setting : options.firstSettings)
            database.run("INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT DO NOTHING",
                         {setting.name, setting.value});
    });
}

Service::~Service() = default;

void Service::tick() {
    rooms_.tick();
    const double time = steadyTime();
    if (time >= settingsAt_) {
        settingsAt_ = time + kSettingsEvery;
        readSettings();
    }
    if (time >= cleanAt_) {
        cleanAt_ = time + kCleanEvery;
        store_.run([now = now_()](Database& database) { accounts::clean(database, static_cast<std::int64_t>(now)); },
                   [](bool) {});
    }
}

// They can be changed while the service runs.
void Service::readSettings() {
    auto limits = std::make_shared<Limits>();
    auto neighbours = std::make_shared<Neighbours>();
    store_.run(
        [limits, neighbours](Database& database) {
            *limits = {};
            for (const Row& row : database.run("SELECT name, value FROM setting WHERE name LIKE 'limit%'"))
                if (const auto value = engine::parseInt(row.text(1))) limits->set(row.text(0).substr(6), *value);
            auto read = [&](const char* name) {
                const Rows rows = database.run("SELECT value FROM setting WHERE name = $1", {name});
                return rows.empty() ? std::string() : rows[0].text(0);
            };
            *neighbours = {read("regions"), read("pages")};
        },
        [this, limits, neighbours](bool isGood) {
            if (isGood)
                post_([this, limits, neighbours] {
                    limits_ = limits;
                    neighbours_ = *neighbours;
                    rooms_.setLimits(*limits);
                });
        });
}

void Service::ask(online::Request request, std::string address, std::function<void(Answer)> done) {
    if (const int wait = addresses_.wait(address, limits_->address_requests))
        return done(refuse(429, "too_many_requests", wait));
    if (request.path == "/v1/health" && request.method == online::Method::GET) return tellHealth(std::move(done));
    if (request.path == "/v1/credentials" && request.method == online::Method::POST)
        return prove(request, address, std::move(done));
    run([this, request = std::move(request), address = std::move(address), limits = limits_,
         now = now_()](Database& database) { return api_.answer(database, request, address, *limits, now); },
        std::move(done));
}

void Service::run(std::function<Answer(Database&)> job, std::function<void(Answer)> done) {
    auto answer = std::make_shared<Answer>();
    store_.run([answer, job = std::move(job)](Database& database) { *answer = job(database); },
               [this, answer, done = std::move(done)](bool isGood) {
                   post_([answer, done, isGood] { done(isGood ? std::move(*answer) : refuse(500, "internal")); });
               });
}

// It has to be able to write: a full disk lets everybody read, and keeps nothing.
void Service::tellHealth(std::function<void(Answer)> done) {
    if (steadyTime() < isWritable_) return done(api_.health());
    store_.run([this](Database& database) { accounts::tryToWrite(database, boot_); },
               [this, done = std::move(done)](bool isGood) {
                   post_([this, done, isGood] {
                       if (isGood) isWritable_ = steadyTime() + kWriteEvery;
                       done(isGood ? api_.health() : refuse(503, "nothing_can_be_written"));
                   });
               });
}

void Service::prove(const online::Request& request, const std::string& address, std::function<void(Answer)> done) {
    auto asked = engine::json::fromText<online::CredentialRequest>(request.body);
    if (!asked || request.body.size() > static_cast<std::size_t>(limits_->body)) return done(refuse(400, "broken"));
    // Nobody needs to know anything for it, and each new password costs 20 ms of work.
    if (asked->provider == "email" && asked->isNew)
        if (auto refusal = api_.refuseNew(address, *limits_)) return done(std::move(*refusal));
    identities_.prove(std::move(*asked), address, limits_,
                      [this, done = std::move(done)](std::optional<accounts::Proof> proof, Answer refusal) {
                          if (!proof) return post_([done, refusal = std::move(refusal)] { done(refusal); });
                          run([this, proof = std::move(*proof),
                               now = now_()](Database& database) { return api_.credential(database, proof, now); },
                              done);
                      });
}

void Service::greet(const std::string& key, const std::string& address,
                    std::function<void(int, const std::string&)> done) {
    if (addresses_.wait(address, limits_->address_requests)) return done(429, "");
    struct Answer {
        int status = 500;
        std::string uid;
    };
    auto answer = std::make_shared<Answer>();
    store_.run(
        [answer, key, now = static_cast<std::int64_t>(now_())](Database& database) {
            const auto uid = accounts::playerOf(database, key, now);
            *answer = {!uid ? 401 : accounts::isShutOut(database, *uid) ? 403 : 200, uid.value_or("")};
        },
        [this, answer, done = std::move(done)](bool isGood) {
            post_([answer, done, isGood] { done(isGood ? answer->status : 500, answer->uid); });
        });
}

}  // namespace server
