#pragma once

#include "engine/canvas/list_layout.h"
#include "engine/canvas/scroll_view.h"

/// A row of icons that scrolls without end: copies go on at both of its ends, and whoever reaches them is put
/// back by a whole round. The content hangs on the left edge of the view.
class UI_InfiniteScroll : public Component {
public:
    Ref<ScrollView> scrollRectIcon;
    Ref<RectTransform> viewPortTransform;
    Ref<RectTransform> contentPanelTransform;
    Ref<ListLayout> horizontal;
    std::vector<Ref<RectTransform>> iconList;  // all as wide as the first

private:
    void OnStarted() override;
    void Update() override;

    float CellWidth() const { return iconList[0]->LocalRect().width + horizontal->spacing; }
    void Jump(float way);

    Vec2 savedVelocity;
    bool velocityPending = false;
};
