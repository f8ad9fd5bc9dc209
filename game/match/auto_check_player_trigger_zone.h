#pragma once

#include "engine/draw/outline.h"

class IPlayerInGameplay;

/// An area of the map that teams fight for. The server decides who holds it; here it only looks like that.
class AutoCheckPlayerTriggerZone : public Component {
public:
    /// The owner is 0, or the number of a team; the index chooses the effect on the ground.
    void SetZoneState(int ownerFlag, Color color, int vfxIndex);
    Vec3 GetIndicatorPosition() const { return indicatorPoint->Position(); }

    int zoneId = -1;
    int ZoneState = 0;  // of the effects on the ground the one that is seen

private:
    void OnStarted() override;
    void Update() override;
    void OnStartNewGame();
    void Show(Color color);

    Vec2 checkSize{3, 5};  // radius and height of the cylinder that stands on it
    Ref<Outline> highlightEffect;
    Color defaultColor{1, 1, 1, 1};
    std::vector<Ref<Object>> vfxZones;  // of nobody, team 1, team 2
    Ref<Object> indicatorPoint;

    Ref<IPlayerInGameplay> localPlayer;  // none before the match
};
