/*
 * Places the health bars over players, healing machines and snares once a frame, after the objects
 * have moved. Bars of the own team follow their targets whenever these are on the canvas; an
 * enemy's bar shows only while the player aims at him or his machine. Bars are kept by the name of
 * the player or owner and used again. The aimed target is also written to Gameplay for others to
 * read. KeepApart runs last, since it needs the bars of this frame in place.
 */
#include "game/hud/hp_bar_controller.h"

#include "engine/draw/camera.h"
#include "engine/physics/physics.h"
#include "engine/time/time.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(HpBarController, hpBarItemPrefab)

namespace {

bool IsOnCanvas(Vec2 place) {
    const Vec2 canvas = CanvasSize();
    return place.x >= 0 && place.x <= canvas.x && place.y >= 0 && place.y <= canvas.y;
}

template <class Target>
HpBarItem::Look LookOf(const Target& target, Vec2 place) {
    HpBarItem::Look look(target);
    look.position = place;
    return look;
}

// More specific than the template, so snares come here: their look is built without the target and
// carries only the place.
HpBarItem::Look LookOf(const Snare&, Vec2 place) {
    HpBarItem::Look look;
    look.position = place;
    return look;
}

bool IsCovered(Vec3 place) {
    const auto camera = Camera::Main();
    // Only the ground hides a target; players or machines in between do not count. Without a
    // camera nothing is covered.
    return camera &&
           Physics::CastLine(camera->object->Position(), place, {.layers = MaskOf(MatchLayer::Ground)});
}

}  // namespace

void HpBarController::LateUpdate() {
    if (!IsMatchPlaying()) return;
    UpdateAllyBars();
    UpdateThingBars(Gameplay::Current->MachineHeals, machineHealBars, HpBarTargetType::Machine_heal);
    UpdateThingBars(Gameplay::Current->Snares, snareBars, HpBarTargetType::Snare);
    UpdateAimedTarget();
    KeepApart();
}

// ---- Bars

const Ref<HpBarItem>& HpBarController::BarOf(Bars& bars, HpBarTargetType type, const std::string& key) {
    // The first use of a key adds an empty entry, which is then filled with a clone. A bar that is
    // no longer initialized is set up again instead of being replaced.
    auto& bar = bars[key];
    if (!bar) bar = Clone(hpBarItemPrefab, object);
    if (!bar->IsInitialized) bar->Init(type, key);
    return bar;
}

void HpBarController::HideBar(const Bars& bars, const std::string& key) {
    // Looks the key up with find, so that hiding does not create a bar for a target never shown.
    if (const auto bar = bars.find(key); bar != bars.end()) bar->second->Hide();
}

// Of those that would lie on each other the upper one moves up. Which one that is goes by where they are
// seen, so that neighbours do not change places all the time; and it moves the less, the less they share.
void HpBarController::KeepApart() {
    struct Shown {
        Ref<HpBarItem> bar;
        Vec2 place, size;
    };
    std::vector<Shown> shown;
    for (const auto* bars : {&playerBars, &machineHealBars, &snareBars}) {
        for (const auto& [key, bar] : *bars) {
            bar->FollowTarget();
            if (bar->object->IsActive()) shown.push_back({bar, bar->Place(), bar->Size()});
        }
    }
    // Sorted by the place including the present raise, which is where the bar is seen.
    std::ranges::sort(shown, {}, [](const Shown& each) { return each.place.y + each.bar->Raise(); });
    for (auto upper = shown.begin(); upper != shown.end(); ++upper) {
        const float wanted = upper->place.y;
        // Bars earlier in the order already have their final height, so a raise carries on upwards
        // through a whole stack.
        for (auto lower = shown.begin(); lower != upper; ++lower) {
            const float shared =
                (upper->size.x + lower->size.x) / 2 - std::abs(upper->place.x - lower->place.x);
            if (shared <= 0) continue;
            constexpr float much = 60;
            // Say the lower bar is at 100 and 20 high, the upper at 105, and they share 30 in
            // width: the upper needs 100 + 20 * 0.5 = 110 and rises by 5. From 60 shared it would
            // clear the full height and go to 120.
            upper->place.y =
                std::max(upper->place.y, lower->place.y + lower->size.y * std::min(shared / much, 1.0f));
        }
        // Without a bar in the way the difference is 0, which lets an earlier raise go back.
        upper->bar->RaiseTowards(upper->place.y - wanted);
    }
}

void HpBarController::Forget(const std::string& player) {
    // Machines and snares are filed under their owner, so one name finds what belongs to the
    // player in each map.
    for (auto* bars : {&playerBars, &machineHealBars, &snareBars}) {
        if (const auto bar = bars->find(player); bar != bars->end()) bar->second->Retire();
    }
}

// ---- Friends

void HpBarController::UpdateAllyBars() {
    for (const auto& player : Gameplay::Current->AllyPlayers) {
        if (!player || player->Nickname.empty() || !player->RootTransform()->IsActive() ||
            player->IsLocal() || player->TeamId != Gameplay::Current->LocalTeamId) {
            continue;
        }
        Vec2 place;
        // The order matters: WorldToCanvas fills in the place that IsOnCanvas then checks.
        const bool isVisible = player->LifeState == PlayerLifeState::Alive &&
                               WorldToCanvas(player->HpBarPosition(), place) && IsOnCanvas(place);
        if (!isVisible) {
            HideBar(playerBars, player->Nickname);
            continue;
        }
        const auto& bar = BarOf(playerBars, HpBarTargetType::Player, player->Nickname);
        auto look = LookOf(*player, place);
        look.isCovered = IsCovered(player->HpBarPosition());
        bar->UpdateBar(look);
        bar->SetFightWarning(Gameplay::Current->IsFighting(*player));
    }
}

template <class Things>
void HpBarController::UpdateThingBars(const Things& things, Bars& bars, HpBarTargetType type) {
    for (const auto& [owner, thing] : things) {
        // Enemy things are left to UpdateAimedTarget. An empty entry goes on, so that the bar of a
        // thing now gone is hidden below.
        if (thing && thing->TeamId != Gameplay::Current->LocalTeamId) continue;
        Vec2 place;
        if (thing && thing->IsActive && WorldToCanvas(thing->HpBarPosition(), place) && IsOnCanvas(place)) {
            BarOf(bars, type, owner)->UpdateBar(LookOf(*thing, place));
        } else {
            HideBar(bars, owner);
        }
    }
}

// ---- What the player aims at

void HpBarController::UpdateAimedTarget() {
    const auto& target = Gameplay::Current->AimHit.collider;
    // Without a hit the layer counts as ground, so neither lookup touches the missing target.
    const auto layer = target ? static_cast<MatchLayer>(target->layer) : MatchLayer::Ground;
    const auto player =
        layer == MatchLayer::PlayerBody ? target->object->GetAbove<IPlayerInGameplay>() : nullptr;
    const auto machine = layer == MatchLayer::HealMachine ? target->object->GetAbove<MachineHeal>() : nullptr;
    const auto isEnemy = [](const auto& each) {
        return each && each->TeamId != Gameplay::Current->LocalTeamId;
    };
    Gameplay::Current->AimedPlayer = player;
    Gameplay::Current->IsAimOnEnemy = isEnemy(player);

    // Who hides is not given away, though the aiming aids know him.
    Ref<HpBarItem> bar;
    Vec2 place;
    if (isEnemy(player) && !player->IsLatent && WorldToCanvas(player->HpBarPosition(), place)) {
        bar = BarOf(playerBars, HpBarTargetType::Player, player->Nickname);
        bar->UpdateBar(LookOf(*player, place));
    } else if (isEnemy(machine) && WorldToCanvas(machine->HpBarPosition(), place)) {
        bar = BarOf(machineHealBars, HpBarTargetType::Machine_heal, machine->OwnerName);
        bar->UpdateBar(LookOf(*machine, place));
    }
    // Hidden only when the aim has moved to something else or to nothing. An ally's bar never gets
    // here, since only enemies set it.
    if (aimedBar && aimedBar != bar) aimedBar->Hide();
    aimedBar = bar;
    GameplayUi::Instance->SetCrosshairStyle(bar ? HpBarStyle::Enemy : HpBarStyle::Normal);
}
