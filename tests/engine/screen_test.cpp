/*
 * Builds controls from short XML layouts and works them as a player would. ScreenTest turns the
 * XML into objects in a world; the helpers in player and typing, or the world's Input directly,
 * send touches, keys and wheel turns, which take effect in the steps of the world. Small test
 * components write what reaches them into a shared diary, and told() reads and empties it. Most
 * tests compare that text, others the places of objects or the number of painted quads.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/controls/Button.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/InputField.h"
#include "engine/controls/LayoutGroup.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/SnapView.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/DrawList.h"
#include "engine/scene/Screen.h"
#include "engine/templates/Template.h"
#include "engine/templates/TreeBuilder.h"
#include "support/Player.h"
#include "support/Typing.h"

namespace engine {
namespace {

std::vector<std::string> diary;
// Empties the diary as it reads it, so each check sees only what has happened since the last one.
std::string told() {
    std::string all;
    for (auto& entry : std::exchange(diary, {})) all += (all.empty() ? "" : " ") + entry;
    return all;
}

// A card that can be dragged, and a slot that takes it.
struct TestCard : Component, DragHandler {
    void OnBeginDrag(const PointerEvent&) override { diary.push_back("begin"); }
    void OnDrag(const PointerEvent&) override {}
    void OnEndDrag(const PointerEvent&) override { diary.push_back("end"); }
};
struct TestSlot : Component, DropHandler, PointerClickHandler {
    // Names the dragged object, so a test sees which card arrived, not just that one did.
    void OnDrop(const PointerEvent& event) override { diary.push_back("drop:" + event.dragged->name()); }
    void OnPointerClick(const PointerEvent&) override { diary.push_back("click"); }
};
struct TestPage : Component {
    TextControl* Title = nullptr;
    std::vector<Button*> Slots;
    SceneObject* Other = nullptr;
    float Speed = 0;
    // Reads Title without asking whether it is there: NEEDS below promises that it is filled
    // before this runs.
    void created() override { diary.push_back(join(Title->text(), ":", Slots.size())); }
    // A handler with two parameters, whose values come from the text of the layout, as in
    // "OnSelect(1, false)".
    void OnSelect(int number, bool twice) { diary.push_back(join("select ", number, " ", twice)); }
    void OnTyped() { diary.push_back("typed"); }
};
COMPONENT(TestCard) {}
COMPONENT(TestSlot) {}
// Title and Slots are found by their names and must exist. Other and Speed may be left out and are
// given by ref- and set-. A layout can call only handlers that are listed here.
COMPONENT(TestPage) {
    NEEDS(Title, Slots);
    TAKES(Other, Speed);
    HANDLES(OnSelect, OnTyped);
}

class ScreenTest : public testing::Test {
protected:
    // The diary is a global and would otherwise carry entries over from the test before.
    void SetUp() override { diary.clear(); }

    // The elements of a test on a canvas of 1334 x 750.
    SceneObject& show(const std::string& xml, bool forReading = false) {
        // The canvas is put around the layout without a line break, so the lines named in problems
        // are those of the test's own text. The source is a member because it has to stay while
        // its elements are in use.
        source = std::make_unique<TemplateSource>("test.xml",
                                                  xml.starts_with("<canvas") ? xml : "<canvas>" + xml + "</canvas>");
        // Stays until the end of show() and so spans both building and binding. The tests of
        // mistakes pass forReading, as created() could not run with a Title that was not found.
        World::Building building(world, forReading);
        TreeBuilder builder(world);
        SceneObject* made = builder.build(*source, source->root(), nullptr);
        // Comes after the whole tree is built, because a field or reference may point to an
        // element further down.
        builder.bind();
        problems = builder.problems();
        return *made;
    }
    template <class T>
    T& find(std::string_view name) {
        // The name must exist and have such a component; nothing here checks it.
        return *world.find(name)->component<T>();
    }
    std::size_t quads() {
        DrawList list;
        paintWorld(world, list);
        return list.vertices().size() / 4;
    }

    World world;
    std::unique_ptr<TemplateSource> source;
    std::vector<std::string> problems;
};

}  // namespace

TEST_F(ScreenTest, FieldsTakeTheNearestObjectsOfTheirName) {
    // Two objects are called Title and four Slots. The ones directly below the page win over those
    // in Deep, although Deep comes first; only the path "Deep/Title" reaches the far one.
    show(R"xml(<group id="Page" class="TestPage" set-Speed="2.5" ref-Other="Deep/Title">
              <group id="Deep"><text id="Title" text="deep"/><button id="Slots"/></group>
              <text id="Title" text="near"/>
              <button id="Slots" name="Slot{i}" repeat="3" step="100 0" at="-50 7" on-click="OnSelect({i}, true)"/>
            </group>)xml");
    EXPECT_TRUE(problems.empty()) << problems[0];
    EXPECT_EQ(told(), "near:3");  // the creation hook finds all in its place
    auto& page = find<TestPage>("Page");
    EXPECT_EQ(page.Speed, 2.5f);
    EXPECT_EQ(page.Other->component<TextControl>()->text(), "deep");
    // The number of a repeated element starts at 0, so the third lies at -50 + 2 * 100 = 150.
    EXPECT_EQ(page.Slots[2]->object().localPosition(), Vec3(150, 7));
    player::press("Slot2");
    EXPECT_EQ(told(), "select 2 True");
}

TEST_F(ScreenTest, EveryMistakeNamesItsLine) {
    struct {
        const char *xml, *problem;
    } cases[] = {
        {"\n<text txt='a'/>", "test.xml:2: <text> does not understand txt=\"a\""},
        {"<text size='a'/>", "test.xml:1: cannot read size=\"a\""},
        {"<blob/>", "test.xml:1: there is no element <blob>"},
        {"<group class='Nobody'/>", "test.xml:1: there is no class Nobody"},
        {"<group class='TestPage'><text id='Title'/></group>", "test.xml:1: TestPage needs Slots"},
        {"<group class='TestPage'><button id='Title'/><button id='Slots'/></group>",
         "test.xml:1: TestPage::Title finds 1 object of that name, not with what it takes"},
        {"\n\n<button on-click='Nothing'/>", "test.xml:3: nobody here or above has the handler Nothing"},
        {"<use file='none.xml'/>", "test.xml:1: there is no layouts/none.xml"},
    };
    for (auto& c : cases) {
        show(c.xml, true);
        EXPECT_EQ(problems, std::vector<std::string>{c.problem});
    }
    // The handler exists here, but it takes two values and gets one.
    show("<group class='TestPage'><text id='Title'/><button id='Slots' on-click='OnSelect(1)'/></group>", true);
    EXPECT_EQ(problems, std::vector<std::string>{"test.xml:1: TestPage::OnSelect(1) has other parameters"});
}

TEST_F(ScreenTest, ADragMovesTheCardOnItsPictureAndTheListBesideIt) {
    show(R"(<scroll id="List" size="400 300">
              <group size="400 900">
                <image id="Slot" class="TestSlot" at="0 -380" size="100 100"/>
                <image id="Beside" at="100 -250" size="50 50"/>
                <image id="Picture" class="TestCard" at="0 -200" size="100 100"/>
              </group>
            </scroll>)");
    auto& list = find<ScrollView>("List");
    // (0, 0) is the lower end, where the slot, the card and the picture beside them are in view.
    list.setNormalizedPosition({0, 0});
    Vec2 bottom = list.contentPosition();
    player::drag("Picture", "Slot");
    // The slot hears of the drop before the card hears of the end.
    EXPECT_EQ(told(), "begin drop:Picture end");
    EXPECT_EQ(list.contentPosition(), bottom);

    Vec2 beside = player::placeOf("Beside");
    // The card does not take this drag, so the list gets it. The content is 600 higher than the
    // window; 100 down is a sixth of the way, about 0.17.
    player::drag(beside, beside - Vec2{0, 100});
    EXPECT_EQ(told(), "");
    EXPECT_GT(list.normalizedPosition().y, 0.1f);
    EXPECT_LT(list.normalizedPosition().y, 1);
}

TEST_F(ScreenTest, AFingerOnAGlidingListOnlyHoldsIt) {
    show(R"xml(<group id="Page" class="TestPage"><text id="Title"/>
              <scroll id="List" at="-300 0" size="400 300"><group size="400 3000">
                <button id="Slots" size="400 3000" on-click="OnSelect(1, false)"/>
                <image class="TestCard" at="150 0" size="100 3000"/>
              </group></scroll>
              <snap id="Pages" at="300 0" size="400 300"><group>
                <button id="Slots" repeat="3" size="400 300" on-click="OnSelect(2, false)"/>
              </group></snap>
            </group>)xml");
    // Drops the entry that the page wrote when it was created.
    world.step();
    told();
    const ScrollView& list = find<ScrollView>("List");
    const SnapView& pages = find<SnapView>("Pages");
    const Vec2 onList = list.object().position().xy(), onCard = onList + Vec2{150, 0},
               onPages = pages.object().position().xy();
    // Lets go while moving and waits only 0.1 s, so the list is still gliding when the next touch
    // comes.
    const auto flick = [&](Vec2 from, Vec2 way) {
        player::drag(from, from + way);
        world.run(0.1f);
    };
    flick(onList, {0, 100});
    // The button fills the whole list, so this touch hits it for certain. It stops the list and
    // must not count as a click; the second one, on a list at rest, does.
    player::press(onList);
    const Vec2 place = list.contentPosition();
    world.run(1);
    EXPECT_EQ(list.contentPosition(), place);
    EXPECT_EQ(told(), "");
    player::press(onList);
    EXPECT_EQ(told(), "select 1 False") << "now he means it";

    flick(onList, {0, 100});
    // On a list at rest this stroke would drag the card. On a gliding one it moves the list
    // further, and the card hears nothing.
    player::drag(onCard, onCard + Vec2{0, 60});
    EXPECT_EQ(told(), "") << "who turns a list with many strokes takes no card along";
    EXPECT_GT(list.contentPosition().y, place.y + 100);

    // 230 of 400 is more than half a page, so the view heads for page 1. A touch on the way is no
    // click and does not keep it from arriving.
    flick(onPages, {-230, 0});
    player::press(onPages);
    EXPECT_EQ(told(), "");
    world.run(1);
    EXPECT_EQ(pages.contentPosition(), pages.pagePosition(1)) << "it still rests on a page";
    player::press(onPages);
    EXPECT_EQ(told(), "select 2 False");
}

TEST_F(ScreenTest, AClickNeedsAStillFingerOnAControlThatCanBeTouched) {
    SceneObject& canvas = show(R"(<group id="Group"><image id="Slot" class="TestSlot" size="100 100"/></group>
                                  <image id="Cover" active="false" alpha="0" size="500 500"/>)");
    // Taken once, before anything moves, so each press goes to the same spot.
    Vec2 middle = player::placeOf("Slot");
    auto clicks = [&](auto change) {
        change();
        player::press(middle);
        return told();
    };
    // Each case changes what the one before has left, so their order counts. The cover catches
    // touches though its alpha is 0, until it is told not to; it stays active from then on.
    EXPECT_EQ(clicks([] {}), "click");
    EXPECT_EQ(clicks([&] { canvas.child("Cover")->setActive(true); }), "");
    EXPECT_EQ(clicks([&] { find<Image>("Cover").catchesTouches = false; }), "click");
    EXPECT_EQ(clicks([&] { find<CanvasGroup>("Group").blocksTouches = false; }), "");
    EXPECT_EQ(clicks([&] { find<CanvasGroup>("Group").blocksTouches = true; }), "click");
    EXPECT_EQ(clicks([&] { world.find("Group")->setLocalPosition({0, 10000}); }), "");
    EXPECT_EQ(clicks([&] { world.find("Group")->setLocalPosition({}); }), "click");

    auto& input = world.system<Input>();
    // Press and release both come before the step. Neither may be lost, and the click is there
    // after two steps.
    input.press(3, middle);  // a tap that is shorter than a frame
    input.release(3, middle);
    world.step();
    world.step();
    EXPECT_EQ(told(), "click");

    input.press(3, middle);
    world.step();
    // A cancelled touch counts as gone up, but no control takes it for a click.
    input.cancelAll();
    world.step();
    EXPECT_EQ(input.touches()[0].phase, Touch::Phase::CANCELED);
    EXPECT_TRUE(input.pointerWentUp());
    EXPECT_EQ(told(), "");
}

TEST_F(ScreenTest, AThumbBesideASmallButtonPressesIt) {
    // The first button is 30 wide, so its edge is 15 from its middle, and it stands on a card that
    // takes clicks and drags itself. The second lies 50 further right, beyond the card's edge at
    // 100.
    show(R"xml(<group id="Page" class="TestPage"><text id="Title"/>
              <image id="Card" class="TestSlot TestCard" size="200 200"/>
              <button id="Slots" at="80 80" size="30 30" on-click="OnSelect(1, false)"/>
              <button id="Slots" at="130 80" size="30 30" on-click="OnSelect(2, false)"/>
              <image id="Cover" at="80 400" size="100 640" active="false"/>
            </group>)xml");
    told();
    const Vec2 small = world.find("Slots")->position().xy();
    struct {
        Vec2 from;
        const char* told;
    } cases[] = {{{0, 0}, "select 1 False"},  {{-30, -30}, "select 1 False"},  // on the card
                 {{-45, 0}, "click"},                                          // the card's own
                 {{20, 0}, "select 1 False"},                                  // the nearer of both
                 {{36, 0}, "select 2 False"}, {{50, 37}, "select 2 False"}};
    for (const auto& c : cases) {
        player::press(small + c.from);
        EXPECT_EQ(told(), c.told) << c.from.x << " " << c.from.y;
    }
    // The same place that pressed the button as a tap now moves the card. The card is a slot too
    // and lies under the finger, so it receives its own drop.
    player::drag(small + Vec2{-30, -30}, small + Vec2{-90, -90});
    EXPECT_EQ(told(), "begin drop:Card end") << "a drag takes what lies under the finger";
    world.find("Page")->child("Cover")->setActive(true);
    // The cover begins at height 80, the button's middle, and the touch at 110 falls on it. The
    // button's wider reach must not go through what lies in front.
    player::press(small + Vec2{0, 30});
    EXPECT_EQ(told(), "") << "it lies in front of the button";
}

TEST_F(ScreenTest, QuickTapsPressOnceWhatCosts) {
    // With once, further quick taps on a button do nothing.
    show(R"xml(<group class="TestPage"><text id="Title"/>
              <button id="Slots" size="200 200" once="true" on-click="OnSelect(1, false)"/></group>)xml");
    told();
    struct {
        int taps;
        float every;  // seconds
        const char* told;
    } cases[] = {{3, 0.3f, "select 1 False"},
                 {5, 0.3f, "select 1 False select 1 False"},  // who goes on for a second means it
                 {2, 0.6f, "select 1 False select 1 False"}};
    for (const auto& c : cases) {
        for (int i = 0; i < c.taps; ++i) {
            // Moves each tap by 9 pixels, as a finger does not hit the same spot twice; the fifth
            // is 36 from the middle, well within the button.
            player::press(player::placeOf("Slots") + Vec2{static_cast<float>(i) * 9, 0});
            // A press itself takes two steps, which are taken off so that the taps begin c.every
            // apart.
            world.run(c.every - 2 * kStep);
        }
        EXPECT_EQ(told(), c.told) << c.taps << " taps every " << c.every;
        // A pause, so the taps of one case do not count in the next.
        world.run(1);
    }
}

TEST_F(ScreenTest, WhatIsDestroyedDuringADragGetsNothingMore) {
    show(R"(<image id="Picture" class="TestCard" size="100 100"/>)");
    auto& input = world.system<Input>();
    Vec2 middle = player::placeOf("Picture");
    input.press(0, middle);
    world.step();
    input.move(0, middle + Vec2{50, 0});
    world.step();
    // The finger is still down and the drag has begun. Neither an end nor a drop may reach the
    // object after this.
    world.find("Picture")->destroy();
    world.step();
    input.release(0, middle);
    world.step();
    EXPECT_EQ(told(), "begin");
}

TEST_F(ScreenTest, ASubscriptionEndsWithItsOwner) {
    Notice<int> notice;
    int heard = 0;
    SceneObject &pooled = world.create("pooled"), &gone = world.create("gone");
    for (SceneObject* owner : {&pooled, &gone}) notice.subscribe(*owner, [&](int by) { heard += by; });
    notice.send(1);
    EXPECT_EQ(heard, 2);
    // Retired, the object keeps its subscription; destroyed, it loses it. So the 10 arrives once:
    // 2 + 10 = 12.
    pooled.retire();
    gone.destroy();
    world.step();
    // A new object may take over the place of the destroyed one and must not inherit what that one
    // had subscribed to.
    world.create("in its place");
    notice.send(10);
    EXPECT_EQ(heard, 12) << "a pool's next life keeps what the object has subscribed to";
}

TEST_F(ScreenTest, AKeyGoesDownInOneFrame) {
    auto& input = world.system<Input>();
    input.press(Key::LEFT);
    world.step();
    EXPECT_TRUE(input.wentDown(Key::LEFT) && !input.wentDown(Key::RIGHT));
    // The key is still held, but wentDown() is true only in the step after the press.
    world.step();
    EXPECT_FALSE(input.wentDown(Key::LEFT));
}

TEST_F(ScreenTest, AFieldTakesWhatIsTypedUntilATouchElsewhere) {
    show(R"(<group class="TestPage"><text id="Title"/><button id="Slots" at="0 200"/>
              <input id="Name" size="300 40" limit="6" placeholder="Your name" on-end="OnTyped"/>
            </group>)");
    told();
    auto& name = find<InputField>("Name");
    int changes = 0;
    name.changed.subscribe(name, [&] { ++changes; });
    // Nobody is being edited yet, so the letters go nowhere and the placeholder stays.
    typing::type("lost");
    EXPECT_EQ(player::text("Name"), "Your name");

    player::press("Name");
    // The line break is not taken and does not end the editing. Left of the ë, Backspace removes
    // the o, and of the six ö four fit into the limit: Z and ë are two of six.
    typing::type("Zoë\n");
    typing::press(TypingKey::LEFT);
    typing::press(TypingKey::BACKSPACE);
    typing::type("öööööö");  // as many as there is room for
    EXPECT_EQ(name.text(), "Zööööë");
    // Two texts and one deletion. Moving the cursor is no change, and a text typed in one go
    // counts as one.
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(told(), "");
    // A touch on another control ends the editing and calls on-end; what is typed afterwards is
    // lost.
    player::press("Slots");
    EXPECT_EQ(told(), "typed");
    typing::type("x");
    EXPECT_EQ(player::text("Name"), "Zööööë");

    name.activate();
    name.selectAll();
    typing::type("Al");
    typing::press(TypingKey::ENTER);
    EXPECT_EQ(told() + name.text(), "typedAl");

    // Accents and vowels come one by one, and a joined emoji goes as one.
    name.activate();
    name.selectAll();
    // A letter, a vowel sign that joins it, a character that turns the direction of writing and a
    // family joined from several emoji. The third is not taken; Backspace then removes the whole
    // family and leaves letter and vowel.
    for (const char* typed : {"न", "ि", "\u202E", "👨‍👩‍👧"}) typing::type(typed);
    EXPECT_EQ(name.text(), "नि👨‍👩‍👧");
    typing::press(TypingKey::BACKSPACE);
    typing::press(TypingKey::ENTER);
    EXPECT_EQ(told() + name.text(), "typedनि");

    // A text field of the platform knows the whole text and shows it in the control's place.
    Typing& typing = world.system<Typing>();
    typing.isShownByPlatform = true;
    name.activate();
    // While the platform shows its own field the control paints no text, or it would be seen
    // twice.
    EXPECT_EQ(player::text("Name"), "");
    // Replaces the whole text instead of adding to it, and reaches the control with the next step.
    typing.typeWhole("Alma");
    world.step();
    EXPECT_EQ(name.text() + player::text("Name"), "Alma");
    typing::press(TypingKey::ENTER);
    EXPECT_EQ(told() + player::text("Name"), "typedAlma");

    name.isInteractable = false;
    player::press("Name");
    EXPECT_FALSE(name.isEditing());
    name.isInteractable = true;
    name.activate();
    // Hiding the field ends the editing without calling on-end.
    name.object().setActive(false);
    EXPECT_EQ(world.system<Typing>().typist(), nullptr);
    EXPECT_EQ(told(), "");
}

TEST_F(ScreenTest, ControlsKeepToTheirAnchorsOnAnyDisplay) {
    // The anchor is the upper left corner: 750 - 20 = 730, and on a display 1000 high 980.
    show(R"(<group id="Corner" anchor="0 1" at="10 -20" size="40 30"/>)");
    EXPECT_EQ(world.find("Corner")->position(), Vec3(10, 730));
    screen() = Screen::of(1334, 1000);
    world.step();
    EXPECT_EQ(world.find("Corner")->position(), Vec3(10, 980));

    Rectangle& corner = *world.find("Corner")->rectangle();
    corner.object().setLocalScale({-1, 1, 1});  // mirrored: what was left lies right
    // The middle is at (10, 980) and the size 40 x 30. The first corner, otherwise at 10 - 20, is
    // mirrored to 10 + 20 = 30, while the heights stay 965 and 995.
    EXPECT_EQ(corner.worldCorners()[0], (Vec2{30, 965}));
    EXPECT_EQ(corner.worldCorners()[2], (Vec2{-10, 995}));
}

TEST_F(ScreenTest, LayoutGroupsLeaveOutWhatIsInactiveOrDying) {
    show(R"(<group id="Row" layout="HORIZONTAL" spacing="10 0" size="500 100">
              <image id="A" size="100 100"/><image id="B" size="100 100"/><image id="C" size="100 100"/>
            </group>)");
    auto xs = [&] {
        // The layout follows a change with the next step; the destroyed object, too, is gone only
        // then.
        world.step();
        std::string all;
        for (const char* name : {"A", "B", "C"})
            if (SceneObject* o = world.find(name)) all += join(o->localPosition().x, " ");
        return all;
    };
    // Three times 100 and two gaps of 10 make 320, centred on 0. With two left it is 210, so the
    // middles lie at -55 and 55.
    EXPECT_EQ(xs(), "-110 0 110 ");
    world.find("B")->setActive(false);
    EXPECT_EQ(xs(), "-55 55 ");
    world.find("A")->destroy();
    EXPECT_EQ(xs(), "0 ");
}

// A pressed item of a shop shrinks for a moment.
TEST_F(ScreenTest, AScaledItemOfAGridMovesNobody) {
    show(R"(<group id="List" layout="VERTICAL" size="300 300" align="0.5 1">
              <group id="Grid" layout="GRID" spacing="10 0" size="300 50" fitsChildren="true">
                <image id="A" size="100 100"/><image id="B" size="100 100"/>
              </group><image id="Below" size="10 10"/>
            </group>)");
    auto places = [&] {
        world.step();
        std::string all;
        for (const char* name : {"A", "B", "Below"}) {
            const Vec3 place = world.find(name)->position();
            all += join(place.x, ",", place.y, " ");
        }
        return all;
    };
    const std::string before = places();
    // The layout must count the size without the scale, or B and what lies below the grid would
    // move.
    world.find("A")->setLocalScale({0.8f, 0.8f, 1});
    EXPECT_EQ(places(), before);
}

TEST_F(ScreenTest, APagedViewRestsOnWholePages) {
    // The fourth image is inactive and must not count as a page.
    show(R"(<snap id="Snap" size="200 100"><group>
              <image repeat="3" name="Page{i}" size="200 100"/><image active="false"/>
            </group></snap>)");
    world.step();
    auto& snap = find<SnapView>("Snap");
    Vec2 middle = player::placeOf("Page0");
    // 130 of 200 is more than half, so the view goes on to the next page when the finger leaves.
    player::drag(middle, middle - Vec2{130, 0});
    EXPECT_EQ(snap.currentPage(), 1);
    world.run(1);
    EXPECT_EQ(snap.contentPosition(), snap.pagePosition(1));
    // There is no page 3. After this and nextPage() the view rests on the last one, two widths of
    // 200 to the left.
    snap.changePage(3);
    snap.nextPage();
    world.run(1);
    EXPECT_EQ(snap.contentPosition(), (Vec2{-400, 0}));
}

TEST_F(ScreenTest, AWheelScrollsWhatLiesBelowIt) {
    show(R"(<scroll id="Down" size="400 300" at="-400 0"><group size="400 900"/></scroll>
            <scroll id="Along" size="400 300" horizontal="true" vertical="false"><group size="900 300"/></scroll>
            <snap id="Pages" size="300 300" at="400 0"><group size="300 300">
              <image size="300 300"/><image size="300 300"/><image size="300 300"/><image size="300 300"/>
            </group></snap>)");
    auto &down = find<ScrollView>("Down"), &along = find<ScrollView>("Along");
    const auto& pages = find<SnapView>("Pages");
    down.setNormalizedPosition({0, 1});
    along.setNormalizedPosition({0, 0});
    const Vec2 top = down.contentPosition(), left = along.contentPosition();
    // Sends one movement of the wheel after another with some frames between them, then waits
    // until all has come to rest.
    const auto turn = [&](const char* over, std::vector<Vec2> ways, int frames) {
        for (const Vec2 way : ways) {
            world.system<Input>().scroll(world.find(over)->position().xy(), way);
            for (int i = 0; i < frames; ++i) world.step();
        }
        world.run(1);
    };
    const Vec2 notch{0, Input::kNotch};
    turn("Down", {notch}, 1);
    EXPECT_LT(distance(down.contentPosition(), top + notch), 0.1f);
    turn("Down", {-notch * 9}, 1);
    EXPECT_EQ(down.contentPosition(), top) << "no further than its end";
    // This list moves only sideways, so a turn of the wheel moves it along: one notch and 40 more
    // to the left.
    turn("Along", {notch, {-40, 0}}, 1);
    EXPECT_LT(distance(along.contentPosition(), left - Vec2{Input::kNotch + 40, 0}), 0.1f);

    // Fifteen frames lie between the notches, so each is a step of its own and turns a page.
    turn("Pages", {notch, notch}, 15);
    EXPECT_EQ(pages.currentPage(), 2) << "a page for each step of a wheel";
    // A stroke over a touchpad, which runs out after the fingers have left.
    std::vector<Vec2> stroke{{4, 0}, {20, 0}, {50, 0}};
    // Some sixty movements, one per frame, that grow smaller by 7 percent each. They belong to one
    // stroke and turn one page, here back from 2 to 1.
    for (float way = 90; way > 1; way *= 0.93f) stroke.push_back({way, 0});
    turn("Pages", stroke, 1);
    EXPECT_EQ(pages.currentPage(), 1);
    EXPECT_EQ(down.contentPosition(), top);
}

TEST_F(ScreenTest, OnlyWhatCanBeSeenIsPainted) {
    show(R"(<image size="100 100"/>
            <group id="Faded" alpha="0.5"><image id="Half" size="10 10"/></group>
            <scroll size="100 100"><group size="100 100"><image at="300 0" size="10 10"/></group></scroll>)");
    // The first image and Half; the image in the scroll lies at 300, outside a window of 100, and
    // makes no quad.
    EXPECT_EQ(quads(), 2u);
    find<CanvasGroup>("Faded").setAlpha(0);
    EXPECT_EQ(quads(), 1u);
    find<CanvasGroup>("Faded").setAlpha(1);
    // At full alpha again, so now only the place keeps it from being painted.
    world.find("Faded")->setLocalPosition({0, 10000});
    EXPECT_EQ(quads(), 1u);
}

TEST_F(ScreenTest, ACanvasInTheWorldIsSeenByTheCamera) {
    world.create("Camera").add<Camera>();
    show(R"(<canvas inWorld="true" at="1 0" scale="0.01"><image size="100 60"/></canvas>)");
    DrawList list;
    paintWorld(world, list);
    ASSERT_EQ(list.vertices().size(), 4u);
    // One unit is 100 pixels. The canvas stands one unit right of the middle, 667, and its scale
    // of 0.01 makes the image 100 x 60 pixels again, so the corner is 50 further left and 30
    // lower.
    EXPECT_NEAR(list.vertices()[0].x, 667 + 100 - 50, 0.01f);
    EXPECT_NEAR(list.vertices()[0].y, 375 - 30, 0.01f);
}

TEST_F(ScreenTest, TemplatesAreReadWithoutACopyAndComeToLifeWhenSpawned) {
    auto scene = [&](const char* slots) {
        return Template(world, "test",
                        std::make_shared<TemplateSource>("test.xml", join(R"(<scene>
            <group id="Page" class="TestPage" set-Speed="3"><text id="Title" text="menu"/>)",
                                                                          slots, "</group></scene>")));
    };
    // TestPage needs Slots; the mistake comes up when the template is read, not when it is
    // spawned.
    EXPECT_THROW(scene(""), std::runtime_error);
    Template menu = scene("<button id='Slots'/>");
    // The values can be read at once, but the objects are not part of the world: no creation hook
    // has run and the world does not find them.
    EXPECT_EQ(menu.find<TestPage>()->Speed, 3);
    world.step();
    EXPECT_EQ(told(), "");
    EXPECT_EQ(world.find("Page"), nullptr);
    menu.spawnContent();
    EXPECT_EQ(told(), "menu:1");
    // The content arrives without the scene element around it, so the page is at the top of the
    // tree.
    EXPECT_EQ(world.find("Page")->parent(), nullptr);
}

}  // namespace engine
