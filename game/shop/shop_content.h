#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/data/protocol_enumerations.h"

/// A section of the shop: its title, and for daily offers the time until there are new ones.
class ShopContent : public Component {
public:
    void Setup(ShopTab tab);
    void SetHeight(float height);
    /// The title stands above the first card.
    void SetMargin(float left) { header->anchoredPosition.x = left; }

    Vec2 size;  // the least it takes

private:
    void OnCreated() override;
    void CancelCountdown() { countdownCancel.Cancel(); }
    Task<> CountdownToReset(CancelSource& cancel);

    Ref<RectTransform> rectTransform;
    Ref<RectTransform> header;
    Ref<Text> titleText;
    Ref<Object> timeRemain;
    Ref<Text> timeRemainText;
    ShopTab shopTab = {};
    CancelSource countdownCancel;
};
