/*
 * Runs the game without pictures in a world of its own, with its own save folder, line and clock.
 * begin or join binds a new device to the account and leaves it open; after that open and close
 * start and end the game on the same files, and step runs one frame with its saves. The game's
 * singletons are reached only while this device's world is in use, so that several devices fit
 * into one process. A power cut is armed by failAfter, happens inside the hook for file changes,
 * and takes effect in close, where the copied files replace the live ones.
 */
#include "tools/devices/Device.h"

#include <sys/resource.h>

#include "engine/base/FileChanges.h"
#include "engine/base/Log.h"
#include "menu/shell/SaveFileComparison.h"
#include "names/GameSettings.h"
#include "online/client/AuthenticationController.h"
#include "online/client/CurrentWire.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/IdentityProvider.h"
#include "profile/AchievementManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/IAPManagerController.h"
#include "services/SaveQueue.h"

namespace fs = std::filesystem;

namespace {

constexpr AUTHENTICATION_METHOD kAccount = AUTHENTICATION_METHOD::GOOGLE;
// Frame 0 of the network for every device; each clock is counted from here.
const engine::DateTime kStart = engine::DateTime::of(2024, 5, 14, 12);

AuthenticationController& accounts() { return *FirebaseModuleManagerController::Instance->Authentication_GC; }

// What a disk holds in the moment in which its power fails. Files are written on two threads.
struct PowerCut {
    fs::path disk, copy;
    // Changes that still go through before the power fails.
    int writes;
    std::atomic<bool>& hasFailed;
};
// Guards cut, which the hook reads and resets on whichever thread writes.
std::mutex cutMutex;
std::optional<PowerCut> cut;

// Called for files of all devices, so the path is tested before anything is counted. With writes
// at 2, two changes pass and the third one copies the disk.
void onWrite(const fs::path& path) {
    std::lock_guard lock(cutMutex);
    if (!cut || !path.string().starts_with(cut->disk.string()) || cut->writes-- > 0) return;
    std::error_code gone;  // a file that is just being written
    // A folder comes before what is in it, so the target folder exists when its files are copied.
    for (const fs::path& file : fs::recursive_directory_iterator(cut->disk)) {
        const fs::path copy = cut->copy / file.lexically_relative(cut->disk);
        fs::is_directory(file, gone) ? fs::create_directories(copy, gone) : fs::copy_file(file, copy, gone);
    }
    // From now on the wire drops what the device asks, and Play stops its time. Later writes still
    // reach the live folder, but close throws that away.
    cut->hasFailed = true;
    cut.reset();
}

// Lets no file grow while it lives. The limit holds for the whole process, so it must not outlast
// one device's step, and SIGXFSZ has to be ignored, or the first write would end the program.
class FullDisk {
public:
    FullDisk() {
        ::getrlimit(RLIMIT_FSIZE, &before_);
        // The hard limit stays as it was; once lowered, an ordinary process could not raise it
        // again.
        const rlimit none{0, before_.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before_); }

private:
    rlimit before_{};
};

}  // namespace

// ---- the account ----

template <class Call>
void Device::ask(Call call) {
    // Empty until the answer has come. The world is in use only while the call is made, since each
    // step takes it anew.
    std::optional<bool> isGood;
    act([&](PlayerData&) { call([&isGood](bool isSuccess, const auto&...) { isGood = isSuccess; }); });
    while (!isGood) {
        network_.step();
        step();
    }
    if (!*isGood) throw std::runtime_error(name + " is refused");
}

// The order matters: the credential is linked to the guest who signed in first, and linking needs
// the login with the provider.
void Device::begin() {
    open();
    ask([](auto done) { accounts().AnonymousSignIn(done); });
    ask([](auto done) { IdentityProvider::of(kAccount)->LogIn(done); });
    ask([](auto done) { accounts().FirebaseLinkCredential(done, kAccount); });
    act([](PlayerData& player) {
        SavedPlayerData& profile = player.PlayerDataFile;
        profile.IsPassedGamePlayTutorial = profile.IsPassedMenuTutorial = true;
    });
    belongToAccount();
}

// For a device that was never opened: the folder has to be made by hand, and copying would throw
// if the key were there already. The first device may be closed, because only its files are read.
void Device::join(const Device& first) {
    fs::create_directories(saves() / "online");
    fs::copy(first.saves() / "online/games.key", saves() / "online/games.key");
    open();
    ask([](auto done) { IdentityProvider::of(kAccount)->LogIn(done); });
    ask([](auto done) { accounts().FirebaseSignIn(done, kAccount); });
    ask([](auto done) { GameDataHelper::DownloadPlayerDataFilesFromServer(*PlayerData::Instance, done); });
    belongToAccount();
}

// Comes after the sign-in, as the user's id is known only then. The flush puts the binding on the
// disk before anything else happens.
void Device::belongToAccount() {
    act([](PlayerData& player) {
        player.SetAuthenticationMethod(kAccount);
        player.PlayerDataFile.FirebaseUserID = accounts().UserID();
        player.SavePlayerData();
        player.flush();
    });
}

// ---- the game ----

void Device::open() {
    hasFailed_ = false;
    world_ = std::make_unique<engine::World>(engine::World::Options{.dataFolder = saves()});
    const engine::World::Use use(*world_);
    world_->clock().set(kStart);
    advanceClock();
    world_->setSceneBuilder([this](engine::World&, const std::string& scene) { build(scene); });
    online::currentWire = network_.wireOf(*world_, line, hasFailed_);
    engine::SceneObject& services = world_->create("Services");
    services.add<PlayerData>();
    services.add<AchievementManagerController>();
    services.add<IAPManagerController>();
    services.add<GoogleplayGameServiceController>();
    // Built directly, once PlayerData exists, because the splash scene loads the kingdom through
    // its singleton.
    build(std::string(SCENE_NAME::SPLASH));
    services.add<FirebaseModuleManagerController>();
}

// Does nothing on a closed device, so the destructor may call it again.
void Device::close() {
    if (!world_) return;
    {
        const engine::World::Use use(*world_);
        world_.reset();
    }
    // Locked only when the world is gone: a write during its end would call onWrite, which needs
    // the same mutex. A cut that has not happened by now is called off.
    std::lock_guard lock(cutMutex);
    cut.reset();
    if (!hasFailed_) return;
    // The folder has to go first, since a rename does not replace one that has files in it.
    fs::remove_all(saves());
    fs::rename(saved(), saves());
}

void Device::copyFilesTo(const engine::files::Path& folder) const {
    fs::remove_all(folder);
    fs::copy(saves(), folder, fs::copy_options::recursive);
}

void Device::takeFilesFrom(const engine::files::Path& folder) {
    fs::remove_all(saves());
    fs::copy(folder, saves(), fs::copy_options::recursive);
}

void Device::step() {
    const engine::World::Use use(*world_);
    // Built in place, because the destructor of a temporary would lift the limit at once.
    const std::optional<FullDisk> full = isFull ? std::optional<FullDisk>(std::in_place) : std::nullopt;
    advanceClock();
    world_->step();
    // Waits for the writer's thread, so that the saves of this frame meet this frame's full disk
    // and not a later one.
    world_->part<SaveQueue>().wait();
}

// Moves the clock by the difference to where it should be, so a device that slept catches up in
// one go. At 3600 seconds on the network and two hours ahead, it shows 15:00 on the first day.
void Device::advanceClock() {
    engine::Clock& clock = world_->clock();
    clock.advance(kStart + engine::TimeSpan::seconds(network_.time()) + ahead_ - clock.utcNow());
}

// There is one cut for the whole process; arming another replaces it. The copy lies beside the
// saves, not in them, so it is not copied into itself.
void Device::failAfter(int writes) {
    std::lock_guard lock(cutMutex);
    engine::files::onChange = onWrite;
    fs::create_directories(saved());
    cut.emplace(saves(), saved(), writes, hasFailed_);
}

void Device::show(std::string_view scene) {
    // Cleared before loading, so that a later true belongs to this visit.
    isFree_ = false;
    world_->loadScene(std::string(scene));
}

// Splash loads the kingdom and goes on to the menu, which frees the player once the comparison is
// done. Any other scene, such as a battle, stays empty.
void Device::build(const std::string& scene) {
    if (scene == SCENE_NAME::SPLASH) {
        PlayerData::Instance->LoadPlayerData();
        PlayerData::Instance->InitializePlayerDeckData();
        world_->loadScene(std::string(SCENE_NAME::MENU));
    } else if (scene == SCENE_NAME::MENU) {
        world_->post(
            [this] { world_->create("Menu").add<SaveFileComparison>().CompareOnVisit([this] { isFree_ = true; }); });
    }
}
