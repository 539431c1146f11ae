#pragma once
// What a dragged team would do: marks over the enemies it would attack first, its name, and how far it may go.
#include <vector>

#include "battle/session/BattleInterfaces.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

class ClientSoldier;
class ClientTeamSoldier;

class AlertObjectManager : public VornGameObject {
public:
    void UpdateAlertManager(const ClientTeamSoldier& dragged);  // every frame of a drag, after the team has moved
    void Clean();

    engine::Checked<const engine::Template> SwordAlertPrefabs;

private:
    struct Alert {
        engine::SceneObject* mark;  // lives until it is taken off this list
        engine::Ref<ClientSoldier> soldier;
        double since;  // on the world's clock
        bool isConfirmed;
    };
    void confirm(ClientSoldier& target);
    void place(const Alert& alert) const;
    std::vector<Alert> AlertObjectList;
};

class DeployTextObject : public VornGameObject {
public:
    void created() override;
    void AssignData(const std::string& text) { Text->setText(text); }
    void DisplayDeployText(bool isAnim);
    void HideDeployText(bool isAnim);
    void SetColor(engine::Color color) { Text->setColor(color); }

    engine::TextControl* Text = nullptr;
};

// The ground where a team may be dropped, in blue, and the rest in red. Their border follows the limit line.
class FieldGUI : public VornGameObject, public IBattleController {
public:
    void Initialize() override;
    void UpdateController(float updateTime) override;
    void DisplayRedArea() { show(true); }
    void HideRedArea() { show(false); }

    engine::Rectangle *RedAreaImg = nullptr, *BlueAreaImg = nullptr;

private:
    void show(bool isDisplay);
    void updateAreas();
    bool _IsDisplay = false;
};
