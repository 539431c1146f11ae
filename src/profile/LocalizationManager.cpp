#include "profile/LocalizationManager.h"

#include "engine/controls/TextControl.h"
#include "engine/scene/ComponentTable.h"

void LocalizationManager::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}

void LocalizationManager::SetLanguage(LANGUAGE language) {
    CurrentLanguage = language;
    LocalizationDictionary.clear();
    DesignHelper::GetDesignLanguage(language, LocalizationDictionary);
}

std::string_view LocalizationManager::GetLocalizationText(std::string_view textID) const {
    auto found = LocalizationDictionary.find(textID);
    return found == LocalizationDictionary.end() ? std::string_view() : found->second;
}

void LocalizationManager::LocalizeGameTexts() {
    if (LocalizationDictionary.empty()) return;
    for (LocalizationTextController* text : world().findAll<LocalizationTextController>())
        text->RefreshLocalizationText();
}

void LocalizationTextController::RefreshLocalizationText() {
    auto control = object().component<engine::TextControl>();
    if (!control) return;
    if (TextID.empty()) TextID = control->text();
    if (!LocalizationManager::Instance) return;
    std::string_view text = LocalizationManager::Instance->GetLocalizationText(TextID);
    if (!text.empty()) control->setText(std::string(text));
}

COMPONENT(LocalizationManager) {}
COMPONENT(LocalizationTextController) { TAKES(TextID); }
