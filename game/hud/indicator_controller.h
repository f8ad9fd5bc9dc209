#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

/// Shows the way to what teams fight for, and tells news in one line.
class IndicatorController : public Component {
public:
    static inline Ref<IndicatorController> Instance;

    // The owner is 0, or the number of a team.
    void SetContentionPointState(int owner);
    void SetOccupyPointState(int zoneIndex, int owner);

    /// The last one counts.
    void ShowNotice(const std::string& text, float seconds);

private:
    void OnCreated() override { Instance = this; }
    void OnStarted() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    struct Marker {
        Ref<Image> image;
        Vec3 target;
    };
    static void Place(const Marker& marker);
    void HideNotice() { indicator->SetActive(false); }

    Ref<Object> indicator;
    Ref<Text> indicatorText;
    Ref<Object> contentionMode;
    Ref<Image> contentionZoneIndicator;
    Ref<Object> occupyMode;
    std::vector<Ref<Image>> occupyZoneIcons;
    std::vector<Color> zoneColors;  // of nobody, team 1, team 2

    std::vector<Marker> markers;
};
