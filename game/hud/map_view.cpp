/*
 * Draws one picture of the map and puts icons on it, turning world places into picture places with
 * OnMap. Open sets up the ground and the zones for the current mode; after that the owner calls
 * ShowFriends and ShowPlaced again and again. Both hand out icons from pools that only grow, then
 * hide those left over from the call before.
 */
#include "game/hud/map_view.h"

#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/data/game_data.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"
#include "rules/game_modes.h"

COMPONENT(MapView, ground, mapScale, contentionZoneIcon, occupyZoneIcons, occupyZoneVfx, zoneColors, allyIcon,
          allyPaints, itemIcon)

void MapView::Open() {
    const auto goal = GoalOf(AppState::CurrentGameMode);
    const auto& map = MapInfo::Instance;
    contentionZoneIcon->object->SetActive(map && goal == Goal::Zone);
    // Both kinds of zone icon are switched before the early return, so without a map none stays
    // visible.
    for (const auto& icon : occupyZoneIcons) icon->object->SetActive(map && goal == Goal::Flags);
    if (!map) return;
    ground->sprite = map->miniMapSprite;
    ground->SetNativeSize();
    if (goal == Goal::Zone) {
        contentionZoneIcon->object->Get<RectTransform>()->anchoredPosition = OnMap(map->contentionPosition);
        // Nobody owns a zone until an owner is told, so opening again also clears old colours.
        SetContentionOwner(0);
    }
    if (goal != Goal::Flags) return;
    for (int i = 0; i < std::ssize(occupyZoneIcons); ++i) {
        occupyZoneIcons[static_cast<std::size_t>(i)]->object->Get<RectTransform>()->anchoredPosition =
            OnMap(map->GetOccupyPosition(i));
        SetOccupyOwner(i, 0);
    }
}

// Icons are made once and used again.
Ref<RectTransform> MapView::Take(Icons& icons, std::size_t index, const Ref<RectTransform>& original) {
    // The index may be at most one past the last icon. Callers count up from 0 without gaps, so
    // one new copy is always enough.
    if (index == icons.size()) icons.push_back(Clone(original, original->object->Parent()));
    icons[index]->object->SetActive(true);
    return icons[index];
}

void MapView::HideFrom(const Icons& icons, std::size_t index) {
    // If five icons were shown before and three are needed now, the index is 3 and icons 3 and 4
    // go dark.
    for (; index < icons.size(); ++index) icons[index]->object->SetActive(false);
}

void MapView::ShowFriends(Vec2 center, float radius) {
    std::size_t shown = 0;
    for (const auto& player : Gameplay::Current->AllyPlayers) {
        if (!player || player->LifeState != PlayerLifeState::Alive || player->Nickname.empty() ||
            player->TeamId != Gameplay::Current->LocalTeamId || player->IsLocal()) {
            continue;
        }
        const auto root = player->RootTransform();
        const bool fights = Gameplay::Current->IsFighting(*player);
        // At the default scale 15.15 metres of the world make 100 units here.
        Vec2 place = OnMap(root->Position());
        const float distance = Length(place - center);
        if (fights && radius > 0 && distance > radius) {
            // Pulls the friend back along the line to the centre. With the centre at (0, 0) and a
            // radius of 50, (60, 80) is 100 away and lands on (30, 40). Friends who do not fight
            // keep their true place, even beyond the rim.
            place = center + (place - center) * (radius / distance);
        }
        const auto icon = Take(allyIcons, shown++, allyIcon);
        icon->anchoredPosition = place;
        icon->object->SetLocalRotation(FromAngles({0, 0, -ToAngles(root->Rotation()).y}));
        icon->object->Child(0)->SetActive(fights);
        // A call for help wins over the team colour: teams 1 and 2 take paints 0 and 1, help takes
        // 2.
        const auto look = player->NeedsHelp() ? 2 : player->TeamId - 1;
        icon->object->Child(1)->Get<Shape>()->paint = allyPaints.at(static_cast<std::size_t>(look));
    }
    HideFrom(allyIcons, shown);
}

void MapView::ShowPlaced() {
    std::size_t shown = 0;
    // Both kinds of placed things share one pool and one running count, so the second call goes on
    // where the first stopped. The picture is set each time because an icon may have stood for the
    // other kind before.
    const auto show = [&](const auto& placed, SkillType skill) {
        for (const auto& [owner, each] : placed) {
            if (!each || !each->IsActive || each->TeamId != Gameplay::Current->LocalTeamId) continue;
            const auto icon = Take(itemIcons, shown++, itemIcon);
            icon->anchoredPosition = OnMap(each->object->Position());
            icon->object->Child(0)->Get<Image>()->sprite =
                Texture::Load(GameData::SkillData.at(static_cast<int>(skill))->SkillIcon);
        }
    };
    show(Gameplay::Current->MachineHeals, SkillType::Machine_Heal);
    show(Gameplay::Current->Snares, SkillType::Snare);
    HideFrom(itemIcons, shown);
}

void MapView::SetUpright() {
    // Sets the rotation in the world, not the local one, which cancels the turn of the map above
    // it.
    contentionZoneIcon->object->SetRotation({});
    for (const auto& icon : occupyZoneIcons) icon->object->SetRotation({});
}

void MapView::SetContentionOwner(int owner) {
    contentionZoneIcon->color = zoneColors.at(static_cast<std::size_t>(owner));
}

void MapView::SetOccupyOwner(int zone, int owner) {
    occupyZoneIcons.at(static_cast<std::size_t>(zone))->color =
        zoneColors.at(static_cast<std::size_t>(owner));
}

void MapView::ShowAlert(int zone) { Flash(occupyZoneVfx.at(static_cast<std::size_t>(zone))); }
