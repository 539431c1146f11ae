#pragma once
// Two devices in a room, each with a ball that its arrow keys move; each shows both.
#include "battle/session/RealtimeService.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

class TestPhoton : public engine::Component {
public:
    void Initialize(int id) { ID = id; }
    void UpdateSphere();  // every frame, for the device's own one
    int ID = 0;           // of its player, from 1
};

class NetworkPhoton : public VornGameObject, private IRealtimeListener {
public:
    static inline engine::Singleton<NetworkPhoton> Instance;

    void created() override;
    void started() override;
    void update(float) override;
    void destroyed() override;

    void setService(IRealtimeService* service);  // before the scene starts; else it takes the game's own
    void tellPosition(const TestPhoton& sphere);

    // What the other device calls.
    void OnPlayerJoinedRoom(const std::string& name, int id, engine::Vec3 position);
    void OnNewPlayerUpdateOtherPlayer(int newPlayerID, const std::string& name, int id, engine::Vec3 position);
    void OnPlayerUpdatePosition(int id, engine::Vec3 position);

    engine::Checked<const engine::Template> SpherePrefab;
    const std::vector<TestPhoton*>& spheres() const { return _SphereList; }

private:
    void OnConnectedToMaster() override;
    void OnJoinedLobby() override;
    void OnPhotonRandomJoinFailed() override;
    void OnJoinedRoom() override;
    void OnPhotonPlayerConnected() override {}
    void OnPhotonPlayerDisconnected(int) override {}
    void OnDisconnectedFromPhoton() override {}
    void onRemoteCall(std::string_view method, const std::vector<std::string>& arguments) override;

    TestPhoton& addSphere(const std::string& name, int id, engine::Vec3 position);
    void call(std::string_view what, const std::vector<std::string>& arguments);

    IRealtimeService* service_ = nullptr;
    std::vector<TestPhoton*> _SphereList;
    TestPhoton* _SphereHome = nullptr;  // this device's; null before it sits in a room
};
