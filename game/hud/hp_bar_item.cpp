/*
 * Draws the label over one player, machine or snare. Init ties it to a target by kind and key, and
 * UpdateBar then shows a Look, a snapshot of place and values. Hide lets the label fade for two
 * seconds; meanwhile FollowTarget takes new snapshots itself through FindTarget. The fade and the
 * fight warning run as tweens, and both end when the object is switched off.
 */
#include "game/hud/hp_bar_item.h"

#include "engine/data/format.h"
#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"
#include "game/ui/medal_picture.h"
#include "game/weapons/machine_heal.h"

COMPONENT(HpBarItem, rectTransform, teamColors, warningFightColor, weakColor, canvasGroup, nicknameText,
          hpSlider, armorSlider, fillImage, iconRank, nameTop, showLastRank)

static float Share(float part, int whole) { return whole > 0 ? part / static_cast<float>(whole) : 0; }

// The position is not filled in here: whoever builds a Look from a target has to add it.
HpBarItem::Look::Look(const IPlayerInGameplay& player)
    : health(Share(player.Hp, player.MaxHp)),
      shield(player.MaxShieldHp < 1 ? -1 : Share(player.ShieldHp, player.MaxShieldHp)),
      rank(player.PlayerData ? player.PlayerData->HighestLastRank : nullptr),
      needsHelp(player.NeedsHelp()) {}

HpBarItem::Look::Look(const MachineHeal& machine)
    : health(Share(static_cast<float>(machine.Hp), machine.MaxHp)) {}

// Things belong to the team of the player who has placed them.
void HpBarItem::Init(HpBarTargetType type, const std::string& key) {
    IsInitialized = true;
    targetType = type;
    targetKey = key;
    // May stay empty, for instance when the owner is not in the room; then there is neither
    // picture nor team.
    playerData = Lookup(NetworkManager::Instance->PlayersInRoom, key);
    const int picture = type == HpBarTargetType::Snare          ? 6
                        : type == HpBarTargetType::Machine_heal ? 7
                        : playerData                            ? playerData->CID + 12
                                                                : -1;
    // The label is read as markup because of the sprite tag, so tags within a name must not count.
    const auto name = EscapeTags(key);
    nicknameText->text =
        picture < 0 ? name : Format("<sprite=\"sprite_assets\" index={0}> {1}", picture, name);
    hpSlider->object->SetActive(type != HpBarTargetType::Snare);
    armorSlider->object->SetActive(false);
    ShowSide();
}

void HpBarItem::ShowSide() {
    // Without a record the team is -1, and SideColor then gives the second colour, as for team 2.
    teamId = playerData ? playerData->TI : -1;
    nicknameText->color = fillImage->color = SideColor();
}

// In a match between people a friend may be red, as his clothes and his line in the list.
Color HpBarItem::SideColor() const { return teamColors.at(teamId != 1); }

// After a change of team the bar goes away in its old role; ShowSide stores the new team first, so
// this happens once per change.
void HpBarItem::Update() {
    if (!IsInitialized || !playerData || playerData->TI == teamId) return;
    ShowSide();
    Remove();
}

// It changes softly, or names would flicker while friends run past edges.
void HpBarItem::UpdateBar(const Look& look) {
    constexpr float seconds = 0.2f;
    const float opacity = look.isCovered ? 0.5f : 1;
    // A fade still running would go on lowering the opacity and remove the bar at its end.
    fadeTween.Kill();
    // A bar that was off starts at its full opacity at once, so this has to be asked before
    // SetActive. Otherwise a frame of 0.02 s allows a step of 0.1.
    canvasGroup->alpha =
        object->IsActive() ? Toward(canvasGroup->alpha, opacity, Time::Delta() / seconds) : opacity;
    object->SetActive(true);
    ShowValues(look);
    SetRank(look.rank);
}

void HpBarItem::ShowValues(const Look& look) {
    // Kept without the raise, so that RaiseTowards can move the bar without knowing its target.
    place = look.position;
    rectTransform->anchoredPosition = place + Vec2{0, raise};
    hpSlider->SetValueSilently(look.health);
    fillImage->color = look.needsHelp ? weakColor : SideColor();
    armorSlider->object->SetActive(look.shield > 0);
    armorSlider->SetValueSilently(look.shield);
}

Vec2 HpBarItem::Size() const {
    constexpr float gap = 16, medal = 44;
    // A name 100 wide gives 116 by 54; with a title 90 wide below the medal line it is max(116,
    // 150) by 94.
    const float name = nicknameText->PreferredSize(0).x + gap;
    if (!showLastRank->IsSwitchedOn()) return {name, 54};
    return {std::max(name, nameTop->PreferredSize(0).x + medal + gap), 94};
}

void HpBarItem::RaiseTowards(float height) {
    // The share depends on time, not on frames: one frame of 0.1 s covers 45% of the way, and so
    // do two of 0.05 s.
    raise = Mix(raise, height, 1 - std::exp(-6 * Time::Delta()));
    rectTransform->anchoredPosition = place + Vec2{0, raise};
}

void HpBarItem::SetRank(const Shared<AchievementRecord>& rank) {
    showLastRank->SetActive(rank && rank->rank > 0);
    if (!showLastRank->IsSwitchedOn()) return;
    nameTop->text = TitleOf(rank->rankTop);
    iconRank->sprite = Texture::Load(MedalOf(*rank));
}

// ---- Fading

void HpBarItem::Hide() {
    // Repeated calls must not start the two seconds anew.
    if (!object->IsActive() || fadeTween.IsRunning()) return;
    SetFightWarning(false);
    Look look;
    // Snares end here too, as FindTarget knows only players and machines: they vanish without a
    // fade.
    if (!FindTarget(look)) return Remove();
    fadeTween =
        Tween::To(canvasGroup, &CanvasGroup::alpha, 0, {.seconds = 2, .onEnd = {this, &HpBarItem::Remove}});
}

void HpBarItem::FollowTarget() {
    if (!fadeTween.IsRunning()) return;
    Look look;
    // ShowValues leaves the opacity to the tween; UpdateBar would stop the fade.
    FindTarget(look) ? ShowValues(look) : Remove();
}

// Who hides or dies is not given away.
bool HpBarItem::FindTarget(Look& look) const {
    if (targetType == HpBarTargetType::Player) {
        const auto player = Gameplay::Current->FindPlayer(targetKey);
        if (!player || player->LifeState != PlayerLifeState::Alive || player->IsLatent) return false;
        // This replaces the whole Look, so the position can only be written after it.
        look = Look(*player);
        return WorldToCanvas(player->HpBarPosition(), look.position);
    }
    const auto machine = Lookup(Gameplay::Current->MachineHeals, targetKey);
    if (targetType != HpBarTargetType::Machine_heal || !machine || !machine->IsActive) return false;
    look = Look(*machine);
    return WorldToCanvas(machine->HpBarPosition(), look.position);
}

void HpBarItem::OnDisabled() {
    fadeTween.Kill();
    SetFightWarning(false);
}

void HpBarItem::Retire() {
    IsInitialized = false;
    Remove();
}

void HpBarItem::SetFightWarning(bool isOn) {
    // The tween itself is the flag, so calling this in each frame does not restart the pulse.
    if (isOn == warningTween.IsRunning()) return;
    // A stopped pulse may leave the name between two colours, and a new one has to start from the
    // plain colour.
    nicknameText->color = SideColor();
    warningTween.Kill();
    if (!isOn) return;
    warningTween = Tween::To(nicknameText, &Text::color, warningFightColor,
                             {.seconds = 0.2f, .passes = 0, .loop = Loop::Yoyo});
}
