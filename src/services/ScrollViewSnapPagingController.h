#pragma once
// The row of dots that shows on which page of a paged view the player is. A single page has none.
#include "engine/controls/Image.h"
#include "engine/controls/SnapView.h"
#include "services/VornGameObject.h"

class ScrollViewSnapPagingController : public VornGameObject {
public:
    void Initialize(const engine::SnapView& view);  // again when there are more pages or fewer
    void update(float) override;

    const engine::Sprite *ActiveSprite = nullptr, *InActiveSprite = nullptr;

private:
    void SetPageColor();

    engine::Ref<const engine::SnapView> view_;
    std::vector<engine::Image*> pages_;
    int currentPage_ = 0;
};
