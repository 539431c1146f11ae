#pragma once
#include "engine/base/Notice.h"
#include "engine/controls/Input.h"
#include "engine/controls/TextControl.h"

namespace engine {

// A line that the player types into. A touch begins it; Enter or a touch elsewhere ends it.
class InputField final : public TextControl, public PointerClickHandler, public TypingHandler {
public:
    Notice<std::string> changed;  // also when code changes the text
    Notice<std::string> ended;    // once, with the final text; not when the field vanishes while it is edited
    int limit = 0;                // characters; 0 for no limit
    bool isInteractable = true;

    InputField() { setTagged(false); }

    void setText(std::string text) override;
    const std::string& placeholder() const { return placeholder_; }
    void setPlaceholder(std::string text);  // shows, paler, while there is no other
    void activate();                        // as if it had been touched
    void selectAll();                       // what is typed next replaces the text
    void deactivate();                      // ends editing
    bool isEditing() const;

    void paint(const Painter& painter) const override;
    void activated(bool active) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnType(std::string_view text) override;
    void OnKey(Key key) override;
    void OnEndTyping() override;

private:
    const std::string& shown() const override { return text().empty() ? placeholder_ : text(); }
    float widthBefore(int letter) const;
    float slide() const;  // of a text that is too long, so that the caret shows
    void replace(int from, int to, std::string_view by);

    std::string placeholder_;
    int caret_ = 0;  // characters before it
    bool selected_ = false;
};

}  // namespace engine
