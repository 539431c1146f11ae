#pragma once
#include "engine/base/Files.h"

namespace engine::files {

// Keeps a folder for one running program. The system lets go of it when the program ends, however it ends.
class FolderLock {
public:
    explicit FolderLock(const Path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    bool isTaken() const { return isTaken_; }  // somebody else keeps it

private:
    int folder_;
    bool isTaken_;
};

}  // namespace engine::files
