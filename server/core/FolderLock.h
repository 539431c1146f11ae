#pragma once
#include "engine/base/Files.h"

namespace server {

// One process at a time keeps its data in a folder. The lock goes with the process, however it ends.
class FolderLock {
public:
    explicit FolderLock(const engine::files::Path& folder);  // makes the folder; only its owner may look into it
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    bool isHeld() const { return file_ >= 0; }
    bool isTaken() const { return isTaken_; }  // by another process; if neither, nothing can be kept there

private:
    int file_ = -1;
    bool isTaken_ = false;
};

}  // namespace server
