#include "game/devtools/ui_infinite_scroll.h"

#include "engine/application.h"
#include "engine/log/log.h"

COMPONENT(UI_InfiniteScroll, scrollRectIcon, viewPortTransform, contentPanelTransform, horizontal, iconList)

void UI_InfiniteScroll::OnStarted() {
    Application::frameRate = 60;
    if (iconList.empty()) {
        LogError(object->Path() + " has no icons");
        return SetEnabled(false);
    }
    const float cells = std::ceil(viewPortTransform->LocalRect().width / CellWidth());
    const int copies = std::isfinite(cells) ? static_cast<int>(cells) : 0;
    const int count = static_cast<int>(iconList.size());
    const auto copy = [&](int icon) { return Clone(iconList[icon], contentPanelTransform->object)->object; };
    for (int i = 0; i < copies; ++i) copy(i % count)->MoveLast();
    for (int i = 0; i < copies; ++i) copy(count - 1 - i % count)->MoveTo(0);
    contentPanelTransform->anchoredPosition.x = -CellWidth() * static_cast<float>(copies);
}

void UI_InfiniteScroll::Update() {
    if (iconList.empty()) return;
    if (std::exchange(velocityPending, false)) scrollRectIcon->velocity = savedVelocity;
    const float round = CellWidth() * static_cast<float>(iconList.size());
    const float& place = contentPanelTransform->anchoredPosition.x;
    if (place > 0) Jump(-round);
    if (place < -round) Jump(round);
}

void UI_InfiniteScroll::Jump(float way) {
    savedVelocity = scrollRectIcon->velocity;
    velocityPending = true;
    contentPanelTransform->anchoredPosition.x += way;
}
