#pragma once
// Keeps a text smaller the longer it is, by steps that its layout gives.
#include <vector>

#include "engine/controls/TextControl.h"

class UITextAutoScaleFontSizeController : public engine::Component {
public:
    void created() override;
    void started() override;

    std::vector<int> TextCharNumberLevels;       // up to so many characters, ascending …
    std::vector<int> TextFontSizeLevels;         // … the text has this size; longer ones have the last
    engine::TextControl* RelationTxt = nullptr;  // its length counts in place of the text's own
    engine::TextControl* UIText = nullptr;       // the text of the same object unless another one is bound

private:
    engine::Routine follow();
};
