// The service inside the game, as its worlds see it.
#include <gtest/gtest.h>

#include "server/Services.h"

using online::Method;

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
    device.key = key;
    EXPECT_EQ(device.ask(Method::GET, "/v1/me/files/playerdata").body, "saved");
}

TEST(Embedded, ASecondGameFindsTheFolderHeldUntilTheFirstEnds) {
    engine::files::TemporaryFolder folder;
    auto first = std::make_shared<server::EmbeddedService>(folder.path());
    Device second(std::make_shared<server::EmbeddedService>(folder.path()));
    EXPECT_EQ(second.wire->checkDependencies(), 7);
    EXPECT_EQ(second.ask(Method::GET, "/v1/config").status, 0);
    first.reset();
    EXPECT_EQ(second.wire->checkDependencies(), 0);
    EXPECT_EQ(second.ask(Method::GET, "/v1/config").body, R"({"settings":[{"name":"wait_time_us","value":"5"}]})");
}

TEST(Embedded, LivesInMemoryWhereNothingCanBeWritten) {
    engine::files::TemporaryFolder folder;
    ASSERT_TRUE(engine::files::write(folder.path() / "file", ""));  // there can be no folder below it
    Device device(std::make_shared<server::EmbeddedService>(folder.path() / "file/online/service"));
    EXPECT_EQ(device.wire->checkDependencies(), 0);
    EXPECT_EQ(device.ask(Method::POST, "/v1/session").status, 200);
    // The player's key may lie beside this one.
    Device other(std::make_shared<server::EmbeddedService>(folder.path() / "file"));
    EXPECT_EQ(other.wire->checkDependencies(), 1);
}
