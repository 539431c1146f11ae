// Pages whose content stands in assets/layouts/gallery/.
#include "Gallery.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/controls/TextControl.h"
#include "engine/controls/Toggle.h"
#include "engine/templates/Template.h"

namespace gallery {

using namespace engine;

namespace {
SceneObject& layout(const char* name) { return load<Template>(join("layouts/gallery/", name))->spawn(); }
}  // namespace

// Buttons and toggles report into the text named "Told", which the layout must have, as it is
// dereferenced for each subscription. Among several of that name the last one found wins. The
// subscriptions are made in the name of that text, since the handlers write to it.
void buildControls(World&) {
    SceneObject& page = layout("controls");
    TextControl* told = nullptr;
    for (TextControl* text : page.findAll<TextControl>())
        if (text->object().name() == "Told") told = text;
    for (Button* button : page.findAll<Button>())
        button->clicked.subscribe(*told,
                                  [told, button] { told->setText(join(button->object().name(), " was pressed")); });
    for (Toggle* toggle : page.findAll<Toggle>())
        toggle->changed.subscribe(*told, [told, toggle](bool on) {
            told->setText(join(toggle->object().name(), on ? " is on" : " is off"));
        });
}

// Works like buildControls(): a field's `ended` signal copies what it holds at that moment into
// "Told".
void buildLists(World&) {
    SceneObject& page = layout("lists");
    TextControl* told = nullptr;
    for (TextControl* text : page.findAll<TextControl>())
        if (text->object().name() == "Told") told = text;
    for (InputField* field : page.findAll<InputField>())
        field->ended.subscribe(*told, [told, field] { told->setText("You wrote " + field->text()); });
}

// This page needs no code beyond its layout; nothing is subscribed.
void buildScreens(World&) { layout("screens"); }

}  // namespace gallery
