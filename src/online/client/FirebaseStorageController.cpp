#include "online/client/FirebaseStorageController.h"

#include "engine/base/Log.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"

namespace files = engine::files;
using online::Answer;
using online::Method;

namespace {

std::string addressOf(const std::string& fileName) { return "/v1/me/files/" + fileName; }

// Refuses for any but the signed-in player; the service knows no other's files anyway.
void ask(Method method, const std::string& userID, const std::string& fileName, std::string body,
         std::function<void(const Answer&)> callback, const std::string& ifMatch = "") {
    FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
    if (userID.empty() || userID != services.Authentication_GC->UserID())
        return services.world().post([callback = std::move(callback)] { callback({}); });
    services.Ask({method, addressOf(fileName), "", std::move(body), true, {}, ifMatch}, std::move(callback));
}

}  // namespace

void FirebaseStorageController::destroyed() {
    if (ICloudFiles::Instance.get() == this) ICloudFiles::Instance = nullptr;
    VornGameObject::destroyed();
}

std::string FirebaseStorageController::SignedInUserID() const {
    return FirebaseModuleManagerController::Instance->Authentication_GC->UserID();
}

void FirebaseStorageController::UploadDataWithBytes(const std::string& userID, const std::string& fileName,
                                                    std::string text, Uploaded callback, const std::string& ifMatch) {
    auto answered = [fileName, callback = std::move(callback)](const Answer& answer) {
        engine::log::info("<>===### Finished upload file name ", fileName, " status: ", answer.status);
        callback(answer.isGood(), answer.isGood() ? addressOf(fileName) : "");
    };
    ask(Method::PUT, userID, fileName, std::move(text), answered, ifMatch);
}

void FirebaseStorageController::UploadSaveFile(const std::string& userID, const std::string& fileName,
                                               const files::Path& localFilePath, Uploaded callback) {
    std::optional<std::string> content = files::read(localFilePath);
    if (content) return UploadDataWithBytes(userID, fileName, std::move(*content), std::move(callback));
    engine::log::error("<>===###: there is no file ", localFilePath.string());
    world().post([callback = std::move(callback)] { callback(false, ""); });
}

void FirebaseStorageController::DownloadDataWithBytes(const std::string& userID, const std::string& fileName,
                                                      std::function<void(bool, const std::string&)> callback) {
    ask(Method::GET, userID, fileName, "", [callback = std::move(callback)](const Answer& answer) {
        callback(answer.isGood(), answer.isGood() ? answer.body : "");
    });
}

void FirebaseStorageController::DownloadSaveFile(const std::string& userID, const std::string& fileName,
                                                 const files::Path& localFilePath, Downloaded callback) {
    ask(Method::GET, userID, fileName, "", [localFilePath, callback = std::move(callback)](const Answer& answer) {
        int code = answer.status == 404 ? NOT_FOUND : FAILED;
        if (answer.isGood() && files::write(localFilePath, answer.body)) code = DOWNLOADED;
        if (code != DOWNLOADED) engine::log::info("<>===### Storage download error: ", answer.status);
        callback(code, localFilePath);
    });
}
