#include "app/SaveNotice.h"

#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"

void SaveNotice::created() {
    VornGameObject::created();
    object().keep();
    Notice->setAlpha(0);
    BrowserNotice->setAlpha(0);
}

void SaveNotice::update(float seconds) {
    Notice->setAlpha(PlayerData::Instance->IsSaved() ? 0 : 1);
    const auto& keepsFiles = world().part<engine::Browser>().keepsFiles;
    const bool isTelling = browserSeconds_ > 0 && world().sceneName() != SCENE_NAME::SPLASH &&
                           (BrowserNotice->alpha() > 0 || (keepsFiles && !keepsFiles()));
    if (isTelling) browserSeconds_ -= seconds;
    BrowserNotice->setAlpha(isTelling ? 1 : 0);
}

COMPONENT(SaveNotice) { NEEDS(Notice, BrowserNotice); }
