#pragma once
#include <string>

#include "engine/base/Notice.h"
#include "engine/controls/Typing.h"
#include "engine/scene/Tween.h"

namespace engine {

class Image;
class TextControl;

// A line that the player types into; it stands on a text, which shows it. A touch begins it, Enter or a touch elsewhere
// ends it.
class InputField final : public Component, public Tinted, public PointerClickHandler, public TypingHandler {
public:
    Notice<> changed;  // also when code changes the text
    Notice<> ended;    // once; not when the field vanishes while it is edited
    int limit = 0;     // characters; 0 for no limit
    bool isInteractable = true;

    const std::string& text() const { return text_; }
    void setText(std::string text);
    const std::string& placeholder() const { return placeholder_; }
    void setPlaceholder(std::string text);  // shows, paler, while there is no text
    Color color() const override { return color_; }
    void setColor(Color color) override;

    void activate();    // as if it had been touched
    void selectAll();   // what is typed next replaces the text
    void deactivate();  // ends editing
    bool isEditing() const;

    void created() override;
    void activated(bool active) override;
    void update(float) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnType(std::string_view text) override;
    void OnKey(TypingKey key) override;
    void OnEndTyping() override;
    void OnTypeWhole(std::string_view text) override { setText(std::string(text)); }

private:
    std::string_view part(int from, int to) const;
    float width(int from, int to) const;  // of these letters
    float left() const;                   // where the first of those that show begins
    float place(int caret) const;         // where the caret stands after so many characters
    void replace(int from, int to, std::string_view by);
    void show();

    Checked<TextControl> label_;
    Image* mark_ = nullptr;  // the caret, or what lies behind a selected text
    std::string text_, placeholder_;
    Color color_ = Color::rgb(0xfffdf4);
    int caret_ = 0;             // characters before it
    int first_ = 0, last_ = 0;  // those that show, where there is no room for all
    bool selected_ = false;
};

}  // namespace engine
