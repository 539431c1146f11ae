/*
 * Draws stamina as lengths: lengthOf turns an amount into a share of the full bar, and fills,
 * marks, arrows and frames are placed by it. Each update goes through showFigures first, which
 * stores the maximum that lengthOf divides by and lays the marks anew when it changes. The home
 * side's version keeps two fills, one that follows the stamina evenly and one that springs to
 * whole units. Initialize has to come before the first update, because it takes the full length
 * from the layout.
 */
#include "battle/screen/GUIStamina.h"

#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {
constexpr Color kLineColor{0.17f, 0.1f, 0.18f, 0.45f};
constexpr float kSweepSpeed = 1000;  // logical pixels a second
constexpr float kCurvedEnd = 4;      // a closed frame ends so much earlier

void setWidth(Rectangle& rectangle, float width) { rectangle.setSize({width, rectangle.size().y}); }
void setAnchoredX(Rectangle& rectangle, float x) { rectangle.setAnchoredPosition({x, rectangle.anchoredPosition().y}); }
Rectangle& rectangleOf(const Component& component) { return *component.object().rectangle(); }
}  // namespace

void GUIStamina::Initialize(const std::string& clientID) {
    ClientID = clientID;
    // Has to be read before an update narrows the fill, as all lengths are measured against it.
    MaxSizeEnergyCore = EnergyCore->size();
}

float GUIStamina::lengthOf(float energy) const {
    // Without a maximum the length is 0, which avoids a division by zero; amounts beyond the
    // maximum stop at the bar's end. On a bar 400 wide with a maximum of 10, 2.5 gives 100.
    return _MaxEnergy > 0 ? clamp01(energy / _MaxEnergy) * MaxSizeEnergyCore.x : 0;
}

void GUIStamina::showFigures(float currentEnergy, float maxEnergy) {
    EnergyCurrentText->setText(text(cutToInt(currentEnergy)));
    // The marks depend on the maximum alone, so they are left as they are while it stays the same.
    if (maxEnergy == _MaxEnergy) return;
    _MaxEnergy = maxEnergy;
    if (EnergyMaxText) EnergyMaxText->setText(join("Max: ", maxEnergy));
    RefreshSpacingLines();
}

void GUIStamina::UpdateGUIStamina(float currentEnergy, float maxEnergy, float) {
    showFigures(currentEnergy, maxEnergy);
    setWidth(*EnergyCore, lengthOf(currentEnergy));
}

// The opponent's units are nobody's business in a live battle.
bool GUIStamina::showsLines() const {
    const GameManagerController& battle = *GameManagerController::Instance;
    return battle.GetIsHome(ClientID) || battle.kind().isReplay();
}

void GUIStamina::RefreshSpacingLines() {
    // The marks stand between units, so a maximum of 10 needs 9. The lower bound of 0 keeps a
    // maximum below 1 from wrapping round in the unsigned count.
    std::size_t count = showsLines() ? static_cast<std::size_t>(std::max(0, cutToInt(_MaxEnergy) - 1)) : 0;
    while (_SpacingLines.size() < count) {
        SceneObject& line = world().create(join("Line_", _SpacingLines.size()), SpacingLineGroup);
        Rectangle::of(line).setSize(SpacingLineSize);
        Image& image = line.add<Image>();
        image.setColor(kLineColor);
        image.catchesTouches = false;
        _SpacingLines.push_back(&line);
    }
    // Marks are kept and reused: a smaller maximum only switches the surplus off, and those in use
    // move to the new scale.
    for (std::size_t i = 0; i < _SpacingLines.size(); ++i) {
        _SpacingLines[i]->setActive(i < count);
        _SpacingLines[i]->setLocalPosition({lengthOf(static_cast<float>(i + 1)), 0});
    }
}

// ---- the home side's bar ----

void GUIStaminaType2::Initialize(const std::string& clientID) {
    GUIStamina::Initialize(clientID);
    _StoreCurrentEnergy = 0;
    // Taken before the first update, which may set the width to 0.
    _LongArrowOriginWidth = rectangleOf(*LongArrowImg).size().x;
    ArrowImg->setAlpha(0);
    LongArrowImg->setAlpha(0);
    MissingImg->setAlpha(0);
    HideConsumeArea();
}

bool GUIStaminaType2::showsLines() const { return GameManagerController::Instance->GetIsHome(ClientID); }

void GUIStaminaType2::UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime) {
    // Has to be compared before showFigures, which overwrites _MaxEnergy.
    bool isNewScale = maxEnergy != _MaxEnergy;
    showFigures(currentEnergy, maxEnergy);
    float length = lengthOf(currentEnergy);
    setWidth(*EnergyCoreUnder, length);
    setAnchoredX(rectangleOf(*ArrowImg), length);

    // A new maximum counts too, since the same whole number then has another length. From 3.9 to
    // 4.1 the fill springs to the length of 4; from 4.1 to 4.8 it stays. The old tween is
    // cancelled so that two don't set the width at once.
    if (int whole = cutToInt(currentEnergy); whole != _StoreCurrentEnergy || isNewScale) {
        _StoreCurrentEnergy = whole;
        tween::cancel(EnergyCore->object());
        tween::value(EnergyCore->object(), EnergyCore->size().x, lengthOf(static_cast<float>(whole)), 0.25f,
                     [this](float width) { setWidth(*EnergyCore, width); })
            .ease(Ease::OUT_BOUNCE);
        tween::fade(ArrowImg->object(), *ArrowImg, 1, 0.25f).from(0).thereAndBack();
    }

    if (currentEnergy == maxEnergy && !GameManagerController::Instance->kind().isLesson()) {
        // An alpha of 0 means that the last run has faded out or none has begun, so this starts
        // the next one.
        if (LongArrowImg->color().a <= 0) LongArrowImg->setAlpha(1);
        UpdateWhenFullStamina(updateTime);
    } else {
        LongArrowImg->setAlpha(0);
        setAnchoredX(rectangleOf(*LongArrowImg), 0);
        setWidth(rectangleOf(*LongArrowImg), 0);
    }
}

// Grows out of the bar's beginning, slides to its end and fades there; then the next one comes.
void GUIStaminaType2::UpdateWhenFullStamina(float updateTime) {
    Rectangle& arrow = rectangleOf(*LongArrowImg);
    float x = arrow.anchoredPosition().x, width = arrow.size().x, alpha = LongArrowImg->color().a;
    float end = EnergyCoreUnder->size().x;
    if (x < end) {
        x = std::min(x + kSweepSpeed * updateTime, end);
        // The position is that of the head, so the width grows with it until the arrow is whole;
        // before that the tail stays at the bar's beginning. The fade at the end takes half a
        // second.
        width = std::min(x, _LongArrowOriginWidth);
    } else if (alpha -= 2 * updateTime; alpha <= 0) {
        x = width = alpha = 0;
    }
    setAnchoredX(arrow, x);
    setWidth(arrow, width);
    LongArrowImg->setAlpha(alpha);
}

void GUIStaminaType2::DisplayConsumeArea(float consumedEnergy) {
    // Compared with whole units: with 4.7 in store, a cost of 4 already takes all.
    bool isAll = consumedEnergy >= static_cast<float>(_StoreCurrentEnergy);
    float length = lengthOf(std::trunc(consumedEnergy));
    setWidth(rectangleOf(*WhiteFrameImg), length);
    setWidth(rectangleOf(*WhiteFrameAllImg), length - kCurvedEnd);
    WhiteFrameImg->setAlpha(isAll ? 0 : 1);
    WhiteFrameAllImg->setAlpha(isAll ? 1 : 0);
}

void GUIStaminaType2::HideConsumeArea() {
    WhiteFrameImg->setAlpha(0);
    WhiteFrameAllImg->setAlpha(0);
}

void GUIStaminaType2::ShowMissing(float neededEnergy) {
    constexpr float kBlink = 0.12f;
    const float from = EnergyCoreUnder->size().x;
    setAnchoredX(rectangleOf(*MissingImg), from);
    // With 3.5 of 10 on a bar 400 wide, a need of 5 gives a strip from 140 that is 60 wide. If
    // there is enough, the width is 0.
    setWidth(rectangleOf(*MissingImg), std::max(0.0f, lengthOf(neededEnergy) - from));
    tween::cancel(MissingImg->object());
    tween::fade(MissingImg->object(), *MissingImg, 1, kBlink).from(0).thereAndBack(2);
}

COMPONENT(GUIStamina) {
    NEEDS(EnergyCore, EnergyCurrentText, SpacingLineGroup);
    TAKES(EnergyMaxText, SpacingLineSize);
}
COMPONENT(GUIStaminaType2) {
    EXTENDS(GUIStamina);
    NEEDS(EnergyCoreUnder, MissingImg, ArrowImg, LongArrowImg, WhiteFrameImg, WhiteFrameAllImg);
}
