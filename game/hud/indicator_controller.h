#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"

/// Shows the way to what teams fight for, and tells news in one line.
class IndicatorController : public Component {
public:
    static inline Ref<IndicatorController> Instance;

    // The owner is 0, or the number of a team.
    void SetContentionPointState(int owner);
    void SetOccupyPointState(int zoneIndex, int owner);

    /// The last one counts. Bad news are red.
    void ShowNotice(const std::string& text, float seconds, bool isBad = false);

private:
    void OnCreated() override { Instance = this; }
    void OnStarted() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    struct Marker {
        Ref<Image> image;
        Vec3 target;
    };
    /// False when it is out of sight; then it waits at the edge.
    bool Place(const Marker& marker) const;
    Rect Ground() const;
    struct Parked {
        Ref<RectTransform> rect;
        float height = 0;
        float before = -1;  // where it was at this edge, and glides from
    };
    void KeepApart(std::vector<Parked>& parked, bool isLeft) const;
    struct Stretch {
        float from = 0, to = 0;
    };
    Stretch FindFreeEdge(bool isLeft) const;
    void HideNotice() { indicator->SetActive(false); }

    Ref<Object> indicator;
    Ref<Text> indicatorText;
    Ref<Shape> noticePlate;
    std::vector<Paint> noticePaints;  // usual and bad
    Ref<Object> contentionMode;
    Ref<Image> contentionZoneIndicator;
    Ref<Object> occupyMode;
    std::vector<Ref<Image>> occupyZoneIcons;
    std::vector<Shared<Texture>> zoneSprites;  // of nobody, team 1, team 2
    std::vector<Ref<RectTransform>> readings;  // that markers keep clear of, as of all controls

    std::vector<Marker> markers;
};
