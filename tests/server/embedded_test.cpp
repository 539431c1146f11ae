// The service inside the game, as its worlds see it.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/base/Json.h"
#include "online/wire/Key.h"
#include "online/wire/Requests.h"
#include "server/embedded/EmbeddedWire.h"

using online::Answer;
using online::Method;

namespace {

struct Device {
    engine::World world;
    server::EmbeddedWire wire;
    const std::string key = online::newKey();

    explicit Device(std::shared_ptr<server::EmbeddedService> service) : wire(world, std::move(service)) {}
    Answer ask(Method method, const std::string& path, std::string body = "") {
        int answers = 0;
        Answer answer;
        wire.ask({method, path, key, std::move(body)}, [&](Answer given) {
            ++answers;
            answer = std::move(given);
        });
        EXPECT_EQ(answers, 0) << "answered inside the call";
        for (int i = 0; i < 5000 && answers == 0; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            world.step();
        }
        EXPECT_EQ(answers, 1);
        return answer;
    }
};

}  // namespace

TEST(Embedded, KeepsAPlayersFilesFromOneStartToTheNext) {
    engine::files::TemporaryFolder folder;
    std::string key;
    {
        Device device(std::make_shared<server::EmbeddedService>(folder.path() / "online"));
        key = device.key;
        ASSERT_EQ(device.ask(Method::POST, "/v1/session").status, 200);
        EXPECT_EQ(device.ask(Method::PUT, "/v1/me/files/playerdata", "saved").status, 204);
    }
    Device device(std::make_shared<server::EmbeddedService>(folder.path() / "online"));
    const_cast<std::string&>(device.key) = key;
    EXPECT_EQ(device.ask(Method::GET, "/v1/me/files/playerdata").body, "saved");
}

TEST(Embedded, ASecondGameFindsTheFolderHeldUntilTheFirstEnds) {
    engine::files::TemporaryFolder folder;
    auto first = std::make_shared<server::EmbeddedService>(folder.path());
    Device second(std::make_shared<server::EmbeddedService>(folder.path()));
    EXPECT_EQ(second.wire.checkDependencies(), 7);
    EXPECT_EQ(second.ask(Method::GET, "/v1/config").status, 0);
    first.reset();
    EXPECT_EQ(second.wire.checkDependencies(), 0);
    EXPECT_EQ(second.ask(Method::GET, "/v1/config").body, R"({"settings":[{"name":"wait_time_us","value":"5"}]})");
}
