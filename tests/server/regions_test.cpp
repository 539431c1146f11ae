#include <gtest/gtest.h>

#include "online/client/RegionsWire.h"
#include "server/Services.h"

using enum online::Method;

// Two regions with one list of players; a third can't be reached.
TEST(Regions, TheFirstToAnswerIsKept) {
    engine::files::TemporaryFolder folder;
    std::vector<std::unique_ptr<RunningServer>> servers;
    for (const char* region : {"eu", "asia"}) {
        server::SocketServer::Options options;
        options.service.open = sqliteIn(folder.path() / "service.db");
        options.service.region = region;
        servers.push_back(std::make_unique<RunningServer>(std::move(options)));
    }
    Device device(servers[0]->address());
    ASSERT_EQ(device.ask(POST, "/v1/session").status, 200);
    std::vector<std::shared_ptr<online::Wire>> wires;
    for (const std::string& address : {std::string("http://127.0.0.1:1"), servers[0]->address(), servers[1]->address()})
        wires.push_back(std::make_shared<online::NetworkWire>(device.world, address));
    online::RegionsWire regions(wires);

    std::string first;
    for (int i = 0; i < 3; ++i) {
        Listener listener;
        const auto line = regions.openPlay(listener, "", device.key);
        ASSERT_TRUE(waitUntil(device.world, [&] { return listener.isOpen; }));
        line->send(R"({"op":"hello"})");
        ASSERT_TRUE(waitUntil(device.world, [&] { return !listener.notice("lobby").empty(); }));
        if (first.empty()) first = listener.notice("lobby");
        EXPECT_EQ(listener.notice("lobby"), first);
    }
    online::RegionsWire nowhere({wires[0]});
    Listener listener;
    const auto line = nowhere.openPlay(listener, "", device.key);
    EXPECT_TRUE(waitUntil(device.world, [&] { return listener.isClosed; }));
}
