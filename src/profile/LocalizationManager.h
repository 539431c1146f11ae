#pragma once
// Replaces what stands in the texts of a screen by the interface text table. Until a language is set, every text keeps
// what its layout says. The table holds one language, which serves for all.
#include <string>
#include <string_view>

#include "design/DesignHelper.h"
#include "services/VornGameObject.h"

class LocalizationManager : public VornGameObject {
public:
    static inline engine::Singleton<LocalizationManager> Instance;
    void created() override;

    LANGUAGE CurrentLanguage = LANGUAGE::ENGLISH;
    DesignHelper::TextDictionary LocalizationDictionary;  // empty until a language is set
    void Initialize(LANGUAGE language) { SetLanguage(language); }
    void SetLanguage(LANGUAGE language);
    std::string_view GetLocalizationText(std::string_view textID) const;  // empty when there is none
    void LocalizeGameTexts();                                             // all that can be seen
};

// Stands beside a text.
class LocalizationTextController : public engine::Component {
public:
    std::string TextID;  // empty: what the text says at first is its id
    void started() override { RefreshLocalizationText(); }
    void RefreshLocalizationText();
};
