#include "app/SaveNotice.h"

#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"

void SaveNotice::created() {
    VornGameObject::created();
    object().keep();
    Notice->setAlpha(0);
}

void SaveNotice::update(float) { Notice->setAlpha(PlayerData::Instance->IsSaved() ? 0 : 1); }

COMPONENT(SaveNotice) { NEEDS(Notice); }
