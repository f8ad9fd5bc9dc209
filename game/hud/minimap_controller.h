#pragma once

#include "engine/time/tween.h"
#include "game/hud/map_view.h"

/// The small map, which turns with the local player in its middle, and the full one, which is opened by a
/// touch.
class MinimapController : public Component {
public:
    static inline Ref<MinimapController> Instance;

    // The owner is 0, or the number of a team.
    void SetContentionPointState(int owner);
    void SetOccupyPointState(int zoneIndex, int owner);
    /// Somebody is taking a flag from those who hold it.
    void ShowOccupyZoneAlert(int zoneIndex);

    void Click_ShowFullMap();
    void Click_HideFullMap();

private:
    void OnCreated() override { Instance = this; }
    void OnEnabled() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    void FollowPlayer();
    void ShowFarZones();
    void UpdateFullMap();

    Ref<RectTransform> miniMap;  // turns
    Ref<MapView> miniMapView, fullMapView;
    Ref<Graphic> miniMapBorder;
    std::vector<Color> miniMapBorderColors;                     // by team
    std::vector<Ref<RectTransform>> indicatorOccupyZoneInMaps;  // at the rim; the first child warns
    float indicatorOccupyZoneRange = 110;                       // the radius of the small map
    Ref<Object> fullMap;
    Ref<RectTransform> localPlayerIcon2;

    Tween rotateTween;
};
