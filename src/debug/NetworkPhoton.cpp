#include "debug/NetworkPhoton.h"

#include "engine/base/Log.h"
#include "engine/controls/Input.h"
#include "engine/scene/ComponentTable.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RealtimeService.h"
#include "online/client/RemoteConfigController.h"

using namespace engine;

namespace {

// The line between two devices knows the game's calls alone. All of the sandbox go as its messages: what is called,
// then its arguments, with a bar between them.
constexpr const char* kVersion = "1.0.0";  // players of the game have another one
constexpr const char* kMessage = "OnPhotonRecieveMessage";
constexpr const char* kFilter = "C0 <= 0 AND C0 >= 0";  // rooms of any game of this version have 0

std::vector<std::string> withPlace(std::vector<std::string> arguments, Vec3 place) {
    for (float part : {place.x, place.y}) arguments.push_back(text(part));
    return arguments;
}

}  // namespace

void TestPhoton::UpdateSphere() {
    const Input& input = world().system<Input>();
    const float direction = input.wentDown(Key::LEFT) ? -1 : input.wentDown(Key::RIGHT) ? 1 : 0;
    if (direction == 0) return;
    object().setPosition(object().position() + Vec3(direction * world().deltaTime() * 20, 0, 0));
    NetworkPhoton::Instance->tellPosition(*this);
}

void NetworkPhoton::created() {
    VornGameObject::created();
    Instance = this;
}

void NetworkPhoton::destroyed() {
    if (service_) {
        service_->disconnect();
        service_->setListener(nullptr);
    }
    if (Instance == this) Instance = nullptr;
    VornGameObject::destroyed();
}

void NetworkPhoton::setService(IRealtimeService* service) {
    service_ = service;
    if (service_) service_->setListener(this);
}

void NetworkPhoton::started() {
    const FirebaseModuleManagerController* online = FirebaseModuleManagerController::Instance;
    if (service_) return service_->connect(kVersion, {});
    if (!online || !online->Realtime) return engine::log::error("There is no online service");
    setService(online->Realtime);
    auto connect = [self = Ref(this), online](bool isSuccess, AUTHENTICATION_METHOD) {
        if (self && isSuccess) self->service_->connect(kVersion, online->RemoteConfig_GC->GetPhotonSettingBestRegion());
    };
    // Who is somebody already must not become a new guest.
    if (online->Authentication_GC->User) return connect(true, {});
    online->Authentication_GC->AnonymousSignIn(connect);
}

void NetworkPhoton::update(float) {
    if (_SphereHome) _SphereHome->UpdateSphere();
}

void NetworkPhoton::OnConnectedToMaster() { engine::log::info("<>===### Connect To Master "); }

void NetworkPhoton::OnJoinedLobby() {
    engine::log::info("<>#####== OnJoinedLobby ");
    service_->joinRandomRoom("", kFilter);
}

void NetworkPhoton::OnPhotonRandomJoinFailed() {
    engine::log::info("No room waits for a second player");
    service_->createRoom("", 0);
}

void NetworkPhoton::OnJoinedRoom() {
    for (TestPhoton* sphere : _SphereList) sphere->object().destroy();  // of a room from before the line was cut
    _SphereList.clear();
    const int number = service_->playersInRoom();
    const float place = 3 * world().cosmetic.unit();
    _SphereHome = &addSphere(join("Sphere: ", number), number, {place, place, 0});
    if (number >= 2)
        call("OnPlayerJoinedRoom",
             withPlace({_SphereHome->object().name(), text(number)}, _SphereHome->object().position()));
}

TestPhoton& NetworkPhoton::addSphere(const std::string& name, int id, Vec3 position) {
    SceneObject& object = SpherePrefab->spawn();
    object.setName(name);
    object.setPosition({position.x, position.y, 0});
    auto& sphere = *object.component<TestPhoton>();
    sphere.Initialize(id);
    _SphereList.push_back(&sphere);
    return sphere;
}

// ---- calls ----

void NetworkPhoton::call(std::string_view what, const std::vector<std::string>& arguments) {
    std::string message(what);
    for (const std::string& argument : arguments) message += "|" + argument;
    service_->call(kMessage, {message});
}

void NetworkPhoton::tellPosition(const TestPhoton& sphere) {
    call("OnPlayerUpdatePosition", withPlace({text(sphere.ID)}, sphere.object().position()));
}

void NetworkPhoton::onRemoteCall(std::string_view method, const std::vector<std::string>& arguments) {
    if (method != kMessage || arguments.size() != 1 || !_SphereHome) return;
    const std::vector<std::string> parts = split(arguments[0], '|');
    auto number = [&](std::size_t i) { return i < parts.size() ? parseFloat(parts[i]).value_or(0) : 0; };
    auto id = [&](std::size_t i) { return cutToInt(number(i)); };
    if (parts[0] == "OnPlayerJoinedRoom" && parts.size() == 5)
        OnPlayerJoinedRoom(parts[1], id(2), {number(3), number(4), 0});
    else if (parts[0] == "OnNewPlayerUpdateOtherPlayer" && parts.size() == 6)
        OnNewPlayerUpdateOtherPlayer(id(1), parts[2], id(3), {number(4), number(5), 0});
    else if (parts[0] == "OnPlayerUpdatePosition" && parts.size() == 4)
        OnPlayerUpdatePosition(id(1), {number(2), number(3), 0});
}

void NetworkPhoton::OnPlayerJoinedRoom(const std::string& name, int id, Vec3 position) {
    addSphere(name, id, position);
    call("OnNewPlayerUpdateOtherPlayer",
         withPlace({text(id), _SphereHome->object().name(), text(_SphereHome->ID)}, _SphereHome->object().position()));
}

void NetworkPhoton::OnNewPlayerUpdateOtherPlayer(int newPlayerID, const std::string& name, int id, Vec3 position) {
    if (_SphereHome->ID == newPlayerID) addSphere(name, id, position);
}

void NetworkPhoton::OnPlayerUpdatePosition(int id, Vec3 position) {
    for (TestPhoton* sphere : _SphereList)
        if (sphere->ID == id) sphere->object().setPosition(position);
}

COMPONENT(TestPhoton) {}
COMPONENT(NetworkPhoton) { TAKES(SpherePrefab); }
