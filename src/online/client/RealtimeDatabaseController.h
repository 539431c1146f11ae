#pragma once
// The player's public record with the online service. The game writes it and makes it again when it is gone.
#include <functional>
#include <optional>
#include <string>

#include "online/wire/Requests.h"
#include "services/VornGameObject.h"

class RealtimeDatabaseController : public VornGameObject {
public:
    void Initialize() {}

    // Writes it for a guest; for everybody else looks after it from now on and writes it only where there is none.
    void CreateDataForDatabase(const std::string& userID, const std::string& playerName);
    void CreateNewPlayerNode(const std::string& userID, const std::string& playerName);
    void CheckDataBaseExist(const std::string& userID, const std::string& playerName);
    void GetDataBaseAsync(const std::string& userID,
                          std::function<void(bool isRead, const std::optional<PlayerDatabaseNode>&)> callback);

private:
    bool isOwn(const std::string& userID) const;
    engine::Routine watch();

    engine::RoutineHandle watching_;
};
