#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/shape.h"
#include "game/match/player_in_gameplay.h"

/// A picture of the map with the friends of the local player, what they have placed, and the zones that teams
/// fight for. Enemies are never on it.
class MapView : public Component {
public:
    /// Shows the map that is being played.
    void Open();

    /// Where a point of the world lies on the picture.
    Vec2 OnMap(Vec3 point) const { return Vec2{point.x, point.z} * (1 / mapScale); }

    /// Friends in a fight are at least seen at the rim of a disc with this radius; 0: there is none.
    void ShowFriends(Vec2 center, float radius);
    void ShowPlaced();

    // The owner is 0, or the number of a team.
    void SetContentionOwner(int owner);
    void SetOccupyOwner(int zone, int owner);
    void ShowAlert(int zone);
    const std::vector<Ref<Image>>& OccupyZones() const { return occupyZoneIcons; }
    /// Zones stand upright, however the map is turned.
    void SetUpright();

    Ref<Image> ground;

private:
    using Icons = std::vector<Ref<RectTransform>>;
    static Ref<RectTransform> Take(Icons& icons, std::size_t index, const Ref<RectTransform>& original);
    static void HideFrom(const Icons& icons, std::size_t index);

    float mapScale = 0.1515f;  // metres in a unit of the picture
    Ref<Image> contentionZoneIcon;
    std::vector<Ref<Image>> occupyZoneIcons;
    std::vector<Ref<Object>> occupyZoneVfx;
    std::vector<Color> zoneColors;  // of nobody, team 1, team 2
    Ref<RectTransform> allyIcon;    // to copy; its first child marks a fight, its second one is the dot
    std::vector<Paint> allyPaints;  // of team 1, team 2, and of those who need help
    Ref<RectTransform> itemIcon;    // to copy; its child is the picture

    Icons allyIcons, itemIcons;
};
