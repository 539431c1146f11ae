#pragma once
// Copies of the player's files with the online service. Only the signed-in player's own can be named.
#include <functional>
#include <string>

#include "engine/base/Files.h"
#include "engine/scene/World.h"

class ICloudFiles {
public:
    static inline engine::Singleton<ICloudFiles> Instance;  // null without a service
    virtual ~ICloudFiles() = default;

    virtual std::string SignedInUserID() const = 0;  // empty when nobody is

    // Each calls back once, in a later frame.
    using Uploaded = std::function<void(bool isGood, const std::string& address)>;
    virtual void UploadSaveFile(const std::string& userID, const std::string& fileName,
                                const engine::files::Path& localFilePath, Uploaded callback) = 0;
    // `ifMatch`: the copies that it may replace; see online::Request.
    virtual void UploadDataWithBytes(const std::string& userID, const std::string& fileName, std::string text,
                                     Uploaded callback, const std::string& ifMatch = "") = 0;

    static constexpr int DOWNLOADED = 1, NOT_FOUND = 0, FAILED = -1;
    using Downloaded = std::function<void(int code, const engine::files::Path& localFilePath)>;
    // Replaces the local file in one move, or leaves it alone.
    virtual void DownloadSaveFile(const std::string& userID, const std::string& fileName,
                                  const engine::files::Path& localFilePath, Downloaded callback) = 0;
};
