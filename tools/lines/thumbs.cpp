/*
 * Plays a match through its HUD as a restless person would. Three countdowns run side by side: one
 * for a new way and view, one for the next button, one for how long the trigger is held. Play is
 * called in each frame with the seconds gone by, and steers before it presses.
 */
#include "tools/lines/thumbs.h"

#include "engine/data/random.h"
#include "game/hud/action_controls.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/hud/skill_button.h"
#include "game/hud/variable_joystick.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"

void Thumbs::Play(float seconds) {
    const auto& hero = Gameplay::Current->LocalPlayer;
    const auto& hud = GameplayUi::Instance;
    if (!hud || !hero || hero->LifeState != PlayerLifeState::Alive) {
        // A dead hero holds no trigger, so the next shot begins with a fresh press.
        fireFor_ = 0;
        return;
    }
    if ((turnIn_ -= seconds) < 0) {
        turnIn_ = Random::Between(0.4f, 2.5f);
        // Stands still one time in four. Otherwise the circle is moved up by half, so that he goes
        // forward more often than back.
        way_ = Random::Between(0, 4) == 0 ? Vec2{} : Random::InUnitCircle() + Vec2{0, 0.5f};
        view_ = {Random::Between(-20.f, 10.f), Random::Between(0.f, 360.f), 0};
        aims_ = Random::Between(0, 2) == 0;
    }
    const auto stick = hud->object->GetBelow<VariableJoystick>();
    const bool walks = !(way_ == Vec2());
    if (walks != Gameplay::Current->IsMoving) walks ? stick->onBeginDragCallback() : stick->Release();
    if (walks) stick->Lean(way_);
    Look();

    if (fireFor_ > 0 && (fireFor_ -= seconds) <= 0) hud->OnFireButtonReleased(1);
    if ((pressIn_ -= seconds) > 0) return;
    pressIn_ = Random::Between(0.15f, 1.2f);
    if (Random::Between(0, 4) > 0) return Press();
    // If the trigger is held already it is not pressed again; only its time is set anew.
    if (fireFor_ <= 0) hud->OnFireButtonPressed(1);
    fireFor_ = Random::Between(0.1f, 2.f);
}

void Thumbs::Look() const {
    const auto& camera = CameraFollowPlayer::Instance;
    const auto& match = *Gameplay::Current;
    Vec3 view = view_;
    // The last living enemy in the list wins. Without one, or when not aiming, the random view
    // stays.
    for (const auto& [name, player] : match.Players) {
        if (!aims_ || player->TeamId == match.LocalTeamId || player->LifeState != PlayerLifeState::Alive)
            continue;
        view = ToAngles(::Look(player->CenterPosition() - camera->mainCamera->object->Position()));
    }
    camera->SteerTowards(view, 0.15f);
}

void Thumbs::Press() {
    const auto& hud = *GameplayUi::Instance;
    const auto slots = hud.object->Get<ItemSlots>();
    constexpr const char* moves[]{"Click_Jump", "Click_Spin", "Click_Fly"};
    // Moves have two chances in six, the other cases one each.
    switch (Random::Between(0, 6)) {
        case 0:
        case 1:
            return void(hud.object->Call(moves[Random::Between(0, 3)]));
        case 2:
            return GameplayUi::Instance->SelectSlot(
                slots->SlotOfWeapon(Random::Between(0, slots->WeaponCount())), false);
        case 3:
            return hud.object->Get<ActionControls>()->Click_Zoom();
        case 4:
            return hud.object->Get<WeaponControls>()->Click_ReloadAmmo();
        default:
            const auto skills = hud.object->GetAllBelow<SkillButton>();
            const auto& skill = skills[Random::Between(0, static_cast<int>(skills.size()))];
            if (!skill->Skill) return;
            skill->Click_UseSkill();
            skill->Release_UseSkill();
    }
}
