/*
 * Lets the rest of the game reach a user's files with the online service through ICloudFiles.
 * Files are named by user and file name, travel from or to a local path or as text, and each
 * transfer takes a callback for its outcome. Initialize has to run before ICloudFiles::Instance
 * leads here.
 */
#pragma once
// The player's files with the online service. Which ones go when is for GameDataHelper to say.
#include "services/CloudFiles.h"
#include "services/VornGameObject.h"

class FirebaseStorageController : public VornGameObject, public ICloudFiles {
public:
    // A later object that is initialized takes the place of the earlier one.
    void Initialize() { ICloudFiles::Instance = this; }
    void destroyed() override;

    std::string SignedInUserID() const override;
    void UploadSaveFile(const std::string& userID, const std::string& fileName,
                        const engine::files::Path& localFilePath, Uploaded callback) override;
    void UploadDataWithBytes(const std::string& userID, const std::string& fileName, std::string text,
                             Uploaded callback, const std::string& ifMatch = "") override;
    void DownloadSaveFile(const std::string& userID, const std::string& fileName,
                          const engine::files::Path& localFilePath, Downloaded callback) override;

    void DownloadDataWithBytes(const std::string& userID, const std::string& fileName,
                               std::function<void(bool isGood, const std::string& text)> callback);
};
