#pragma once
// A player's device with the game's online side, and the online service in the same process.
//
//   OnlineDevice device(service, folder);   // the same folder again: a restart
//   device.auth().AnonymousSignIn(...);
//   EXPECT_TRUE(device.until([&] { return device.auth().User; }));
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "online/client/AuthenticationController.h"
#include "online/client/CurrentWire.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/IdentityProvider.h"
#include "profile/AchievementManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/IAPManagerController.h"
#include "profile/PlayerData.h"
#include "server/embedded/EmbeddedWire.h"

using EmbeddedService = std::shared_ptr<server::EmbeddedService>;

// The road to the service, which a test can close or watch.
struct TestWire final : online::Wire {
    TestWire(engine::World& world, EmbeddedService service) : world(world), inner(world, std::move(service)) {}
    void ask(online::Request request, std::function<void(online::Answer)> done) override {
        if (cookie) {
            request.cookie = *cookie;
            done = [this, done = std::move(done)](const online::Answer& answer) {
                if (!answer.cookie.empty()) *cookie = answer.cookie;
                done(answer);
            };
        }
        // Accounts are offered as if others vouched for the players; who has a device's key file is known by it.
        if (request.path == "/v1/config")
            done = [done = std::move(done)](online::Answer answer) {
                const std::string list = "\"settings\":[";
                if (const std::size_t at = answer.body.find(list + '{'); at != std::string::npos)
                    answer.body.insert(at + list.size(), R"({"name":"identities_elsewhere","value":"games social"},)");
                done(std::move(answer));
            };
        asked.push_back(request);
        if (isHeld && isHeld(request)) return held.push_back([=, this] { inner.ask(request, done); });
        const std::optional<online::Answer> instead = answerInstead ? answerInstead(request) : std::nullopt;
        // The service still does what it was asked for; only the answer is another one.
        if (instead && instead->status == 0 && !isLostOnTheWay)
            return inner.ask(request, [done, instead](const online::Answer&) { done(*instead); });
        if (instead) return world.post([done, instead] { done(*instead); });
        inner.ask(std::move(request), std::move(done));
    }
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener& listener, const std::string& node,
                                               const std::string& key) override {
        return inner.openPlay(listener, node, key);
    }
    int checkDependencies() override { return inner.checkDependencies(); }

    engine::World& world;
    server::EmbeddedWire inner;
    std::string* cookie = nullptr;  // of the browser, when the device is a web page
    std::vector<online::Request> asked;
    std::function<std::optional<online::Answer>(const online::Request&)> answerInstead;
    bool isLostOnTheWay = false;                         // such a request never reaches the service
    std::function<bool(const online::Request&)> isHeld;  // such a request waits until the test lets it go
    std::vector<std::function<void()>> held;
};

struct OnlineDevice {
    OnlineDevice(EmbeddedService service, const engine::files::Path& folder)
        : world(engine::World::Options{.dataFolder = folder / "saves"}) {
        wire = std::make_shared<TestWire>(world, std::move(service));
        online::currentWire = wire;
        player.LoadPlayerData();
        player.InitializePlayerDeckData();
        services.add<FacebookManagerController>();
        services.add<GoogleplayGameServiceController>();
        root = &services.add<FirebaseModuleManagerController>();
    }
    AuthenticationController& auth() { return *root->Authentication_GC; }

    template <class Condition>
    bool until(Condition condition) {
        for (int i = 0; i < 5000 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            world.step();
        }
        return static_cast<bool>(condition());
    }
    // Calls with a callback for one bool, and waits for that.
    template <class Call>
    bool answer(Call call) {
        int answers = 0;
        bool isGood = false;
        call([&](bool good, const auto&...) {
            ++answers;
            isGood = good;
        });
        EXPECT_EQ(answers, 0) << "answered inside the call";
        EXPECT_TRUE(until([&] { return answers > 0; }));
        world.run(0.1f);
        EXPECT_EQ(answers, 1);
        return isGood;
    }
    bool signInAsGuest() {
        return answer([&](auto done) { auth().AnonymousSignIn(done); });
    }
    // At the platform and then here, as the account dialog does it.
    bool signIn(AUTHENTICATION_METHOD method, bool isLink) {
        if (!answer([&](auto done) { IdentityProvider::of(method)->LogIn(done); })) return false;
        return answer([&](auto done) {
            if (isLink)
                auth().FirebaseLinkCredential(done, method);
            else
                auth().FirebaseSignIn(done, method);
        });
    }
    bool upload() {
        return answer([&](auto done) { GameDataHelper::UploadPlayerDataFilesToServer(player, done); });
    }
    bool download() {
        return answer([&](auto done) { GameDataHelper::DownloadPlayerDataFilesFromServer(player, done); });
    }

    engine::World world;
    engine::World::Use use{world};
    std::shared_ptr<TestWire> wire;
    engine::SceneObject& services = world.create("Services");
    PlayerData& player = services.add<PlayerData>();
    AchievementManagerController& achievements = services.add<AchievementManagerController>();
    IAPManagerController& shop = services.add<IAPManagerController>();
    FirebaseModuleManagerController* root = nullptr;
};
