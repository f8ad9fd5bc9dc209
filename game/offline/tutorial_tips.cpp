// What new players are told in the fight, by their class, and the voice that says it.

#include "engine/physics/physics.h"
#include "engine/sound/audio_source.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/radial_selection.h"
#include "game/hud/skill_button.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/player/local_player_controller.h"
#include "game/texts/tutorial.h"

using Clips = TutorialVoiceData;

// Sets up the slots that RunFightTips goes through: the wheel tip for everyone, the others by
// class. A slot without isTime, such as Melee_Tip of a guardian, is passed over by Run.
// Skill_Tip_A to Skill_Tip_C stand for the order of checking, not for skill numbers: the
// guardian's are skills 2, 3 and 1.
void TutorialController::FillTips() {
    using enum SubItemType;
    const auto sees = [this](EnemySearch search) { return [this, search] { return SeesEnemy(search); }; };
    const auto health = [this] { return localPlayer->Hp / static_cast<float>(localPlayer->MaxHp); };
    const auto isSettled = [this] { return tutorialClock > 4; };
    // Wraps the end test of a tip so that its latest result is also kept in wheelInvite. Once the
    // skill is used the tip is over and its test is no longer called, so the true result remains
    // and Wheel_Tip can come without a low magazine. The wrapped test is copied, which lets a tip
    // replace its own isDone.
    const auto invites = [this](const std::function<bool()>& isDone) {
        return [this, isDone] { return wheelInvite = isDone(); };
    };
    const auto anySeen = sees({.range = 40, .isInSight = true});
    const auto firstSeen = sees({.range = 40, .isInSight = true, .isFirstOnly = true});
    const auto near = sees({.range = 10, .isLevel = true});
    const auto melee = [&] {
        return WeaponTip({Shield, Knife}, {Pistol, Sniper, Machinegun, Rpg}, StringKey::Use_Knife,
                         &Clips::knife, tabForKnife, sees({.range = 15, .isInSight = true}));
    };
    const auto fire = [&] {
        // An empty list admits whatever is in hand, so only the shield keeps this tip away.
        return WeaponTip({}, {Shield}, StringKey::Fire_left_guardian_gunner, &Clips::fire, tabFireSmgRpg,
                         anySeen);
    };

    auto& tips = fightTips;
    tips[Wheel_Tip] = {.isTime = [this] { return IsMagazineLow() || (wheelInvite && !wheelUsed); },
                       .isDone = [this] { return IsWheelUsed(); },
                       .voice = &Clips::changeWeapons,
                       .isQuiet = true,
                       .signs = {tabChangeWeapon, titleChangeWeapon}};
    switch (static_cast<ClassType>(NetworkManager::PlayerData->CID)) {
        case ClassType::Guardian:
            tips[Fire_Tip] = fire();
            tips[Skill_Tip_A] = SkillTip(2, StringKey::Arrow_storm, &Clips::hv_skill2, anySeen);
            // With a MaxHp of 100 this comes at 60 Hp or less.
            tips[Skill_Tip_B] = SkillTip(3, StringKey::Heal_station, &Clips::hv_skill3,
                                         [health] { return health() <= 0.6f; });
            tips[Skill_Tip_B].closingSeconds = 2;
            tips[Skill_Tip_C] = SkillTip(1, StringKey::Shock_wave, &Clips::hv_skill1, sees({.range = 4}));
            break;
        case ClassType::Gunner:
            tips[Fire_Tip] = fire();
            tips[Melee_Tip] = melee();
            // SkillTip would call the condition given here, and an empty std::function throws when
            // called, so isTime has to be replaced before the tip runs. A skill that is cooling
            // down still brings no tip, because Run finds isDone true already.
            tips[Skill_Tip_A] = SkillTip(2, StringKey::Haste, &Clips::pt_skill2, {});
            tips[Skill_Tip_A].isTime = isSettled;
            tips[Skill_Tip_B] =
                SkillTip(1, StringKey::Shield, &Clips::pt_skill1, [health] { return health() < 1; });
            tips[Skill_Tip_C] = SkillTip(3, StringKey::Unstoppable, &Clips::pt_skill3, near);
            tips[Skill_Tip_C].isDone = invites(tips[Skill_Tip_C].isDone);
            break;
        case ClassType::Assassin:
            tips[Fire_Tip] = WeaponTip({Sniper}, {Pistol, Knife}, StringKey::Fire_left_assasin, &Clips::fire,
                                       tabFireRight_Assassin, firstSeen);
            tips[Melee_Tip] = melee();
            // The sniper and the pistol have a tip each, with the same label and clip but
            // different signs. The step waits for the one in Fire_Tip, not for this one.
            tips[Pistol_Tip] = WeaponTip({Pistol}, {Knife, Sniper}, StringKey::Fire_left_guardian_gunner,
                                         &Clips::fire, tabFireSmgRpg, firstSeen);
            tips[Skill_Tip_A] = SkillTip(1, StringKey::Stealth, &Clips::st_skill1, {});
            tips[Skill_Tip_A].isTime = [this, isSettled] { return !localPlayer->IsLatent && isSettled(); };
            tips[Skill_Tip_A].isDone = [this] { return skillButtons.at(0)->IsWaitingLatentEnd; };
            tips[Skill_Tip_B] = SkillTip(2, StringKey::Deadly_sprint, &Clips::st_skill2, near);
            tips[Skill_Tip_B].isDone = invites(tips[Skill_Tip_B].isDone);
            tips[Skill_Tip_B].closingSeconds = 2;
            tips[Skill_Tip_C] = SkillTip(3, StringKey::Trap, &Clips::st_skill3, sees({.range = 6}));
            break;
        default:
            break;
    }
}

/// For some weapons, or for all. It goes and comes again when the player takes an unfit one in hand.
TutorialController::FightTip TutorialController::WeaponTip(std::vector<SubItemType> weapons,
                                                           std::vector<SubItemType> unfit, TextKey text,
                                                           std::string Clips::*voice, const Ref<Object>& sign,
                                                           const std::function<bool()>& seesEnemy) {
    // The same test keeps the tip from coming and, through Run, takes it down again. With {Sniper}
    // and {Pistol, Knife}, a sniper rifle can bring it, a pistol hides it, and a weapon in neither
    // list leaves a visible tip up.
    const auto isUnfit = [this, unfit] { return HoldsOneOf(unfit); };
    return {
        .isTime = [=, this] { return (weapons.empty() || HoldsOneOf(weapons)) && !isUnfit() && seesEnemy(); },
        .isDone = [] { return Gameplay::Current->FireButtonsHeld > 0; },
        .isUnfit = isUnfit,
        .text = text,
        .label = textFireOrKnife,
        .voice = voice,
        .isQuiet = true,
        .signs = {titleFireOrKnife, sign}};
}

/// It comes when the skill is ready and ends when that cools down.
TutorialController::FightTip TutorialController::SkillTip(int skill, TextKey text, std::string Clips::*voice,
                                                          const std::function<bool()>& isTime) {
    // Skills count from 1 but the lists from 0, so skill 3 is at place 2. A list that is too short
    // makes at() throw.
    const auto place = static_cast<std::size_t>(skill - 1);
    const auto isCooling = [this, place] { return skillButtons.at(place)->IsCountingDown; };
    const auto isUsable = [this, place] { return !skillButtons.at(place)->IsLocked(); };
    // The lambda holds a copy of isTime, so the caller's function may go away. There is no
    // isUnfit: once up, the tip stays until isDone holds.
    return {.isTime = [=] { return isUsable() && !isCooling() && isTime(); },
            .isDone = isCooling,
            .text = text,
            .label = textSkills.at(place),
            .voice = voice,
            .signs = {TabOfSkill(skill), titleSkills.at(place)}};
}

const Ref<Object>& TutorialController::TabOfSkill(int skill) const {
    const bool isGunner = NetworkManager::PlayerData->CID == static_cast<int>(ClassType::Gunner);
    if (skill == 1) return tabSkill1;
    if (skill == 2) return isGunner ? tabSkill2_Gunner : tabSkill2_Guardian_Assassin;
    // Any number other than 1 and 2 ends here.
    return isGunner ? tabSkill3_Gunner : tabSkill3_Guardian_Assassin;
}

// ---- One after the other

void TutorialController::RunFightTips() {
    // A tip that has ended keeps isShowing until its closing seconds are over, so it still holds
    // back the others.
    const auto isAnotherUp = [this](const FightTip& tip) {
        return std::ranges::any_of(fightTips,
                                   [&](const auto& other) { return other.isShowing && &other != &tip; });
    };
    // The order is the priority when several tips could come in the same frame. It does not
    // interrupt: while a later tip is up, the earlier ones are skipped and the loop goes on to
    // that one.
    for (const int place :
         {Fire_Tip, Melee_Tip, Wheel_Tip, Pistol_Tip, Skill_Tip_A, Skill_Tip_B, Skill_Tip_C}) {
        auto& tip = fightTips[place];
        if (tip.isOver) continue;
        if (place == Wheel_Tip && !HasWheel()) {
            Close(tip);
            tip.isOver = true;
            return;
        }
        // A tip taken down here for an unfit weapon leaves isShowing false, so the next ones get
        // their chance in the same pass.
        if (!isAnotherUp(tip)) Run(tip);
        if (tip.isShowing) return;
    }
    // The melee, wheel and pistol tips are not waited for, since their moment may never come; a
    // guardian does not even have the first and the last.
    const bool areOver = std::ranges::all_of(
        std::array{Fire_Tip, Skill_Tip_A, Skill_Tip_B, Skill_Tip_C},
        [this](int place) { return fightTips[place].isOver && !fightTips[place].isShowing; });
    if (areOver) GoTo(IsFirstMatch() ? TutorialStep::Reload : TutorialStep::Weapon_Wheel);
}

// Moves one tip along by a frame. A tip that is up either ends, goes away for now, or stays; one
// that is not up appears when its time has come.
void TutorialController::Run(FightTip& tip) {
    if (tip.isShown) {
        if (tip.isDone()) return End(tip);
        if (!tip.isUnfit || !tip.isUnfit()) return;
        Close(tip);
        // The next quiet tip may speak again, as End will not be called for this one.
        isVoicePlaying = false;
    } else if (tip.isTime && tip.isTime()) {
        // Weapons chosen earlier must not count as the answer to a wheel tip that is only now
        // about to appear.
        Gameplay::Current->IsWeaponChosenByHand = false;
        if (tip.isDone()) return;  // he is told when he does not do it just now
        // The flags come before the text, because WriteFightTips fills only the labels of tips
        // that are showing.
        tip.isShown = tip.isShowing = true;
        WriteFightTips();
        for (const auto& sign : tip.signs) sign->SetActive(true);
        tip.isQuiet ? SayOnce(tip.voice) : Say(tip.voice);
    }
}

/// Anew when the player changes the language.
void TutorialController::WriteFightTips() {
    for (const auto& tip : fightTips) {
        // Tips share labels, so one that is not showing must not write to its own. The wheel tip
        // has no label at all.
        if (tip.isShowing && tip.label) tip.label->text = LocalizeSystem::GetText(tip.text);
    }
}

void TutorialController::Close(FightTip& tip) {
    // isOver is left alone, so a tip that was merely taken down can come back.
    tip.isShown = tip.isShowing = false;
    for (const auto& sign : tip.signs) sign->SetActive(false);
}

/// No other one comes for a moment.
void TutorialController::End(FightTip& tip) {
    tip.isOver = true;
    for (const auto& sign : tip.signs) sign->SetActive(false);
    // The signs vanish at once, but isShowing lasts for the closing seconds and keeps RunFightTips
    // from bringing another tip. The reference stays good during the wait because the tips are
    // held in the controller's own array.
    CallAfter(tip.closingSeconds, {this, [this, &tip] {
                                       tip.isShowing = false;
                                       if (tip.isQuiet) isVoicePlaying = false;
                                   }});
}

/// Or ignored for so long that the player is told of it again later.
bool TutorialController::IsWheelUsed() {
    constexpr float longestWait = 10;
    // Every call adds the frame's time, so this may be asked only once a frame. After more than 10
    // seconds the tip ends although wheelUsed is still false.
    wheelTimer += Time::Delta();
    wheelUsed = HasChosenWeapon();
    return wheelUsed || wheelTimer > longestWait;
}

/// A flick chooses without opening the wheel, and so does a key.
bool TutorialController::HasChosenWeapon() const {
    return radianSelect->IsWheelOpen() || Gameplay::Current->IsWeaponChosenByHand;
}

// ---- What the player has in hand and before him

bool TutorialController::HoldsOneOf(const std::vector<SubItemType>& weapons) const {
    const auto& weapon = localPlayer->CurrentWeapon;
    // Empty hands match no list, so they are never unfit.
    return weapon && std::ranges::count(weapons, weapon->subItemType) > 0;
}

bool TutorialController::IsMagazineLow() const {
    constexpr float low = 0.2f;
    const auto& weapon = localPlayer->CurrentWeapon;
    return weapon && weapon->AmmoRatio() <= low;
}

// True when a living enemy is within range, at most 60 degrees off the direction ahead, and passes
// the optional tests for height and sight.
bool TutorialController::SeesEnemy(EnemySearch search) const {
    constexpr float cosineOf60Degrees = 0.49999f;
    const Vec3 here = localPlayer->CenterPosition(), ahead = localPlayer->CenterPoint->Forward();
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->TeamId == Gameplay::Current->LocalTeamId ||
            player->LifeState != PlayerLifeState::Alive)
            continue;
        const Vec3 way = player->CenterPosition() - here;
        const float distance = Length(way);
        // Comparing with the cosine times the distance avoids a division and relies on a forward
        // vector of length 1. At 10 units the product must reach about 5: straight ahead gives 10,
        // directly sideways 0.
        const bool isInView = distance == 0 || Dot(way, ahead) >= cosineOf60Degrees * distance;
        if (distance > search.range || !isInView ||
            (search.isLevel && std::abs(way.y) >= localPlayer->BodyHeight()))
            continue;
        if (!search.isInSight ||
            !Physics::CastLine(localPlayer->FirePoint->Position(), player->FirePoint->Position(),
                               {.layers = MaskOf(MatchLayer::Ground)}))
            return true;
        // The first one is the first in the order of Players, not the nearest. If ground hides
        // that enemy, a visible one later in the list no longer counts.
        if (search.isFirstOnly) return false;
    }
    return false;
}

// ---- The voice

/// Music and effects make room for it. The first language stands in for one without a voice.
void TutorialController::Say(std::string Clips::*clip) {
    if (voiceDatas.empty()) return;
    const auto own = std::ranges::find(voiceDatas, LocalizeSystem::CurrentLanguage, &Clips::languageType);
    const auto& sound = (own == voiceDatas.end() ? voiceDatas.front() : *own).*clip;
    // The fallback is for a language without a record. A record whose clip is empty stays silent,
    // and the volumes are not lowered for it.
    if (sound.empty()) return;
    audioSource->PlayOneShot(sound);
    if (!SoundManager::Instance) return;
    SoundManager::Instance->DuckVolumes();
    constexpr float secondsOfSpeech = 4;
    // Dropping the pending call makes the time run from the latest clip: with clips at 0 and 3
    // seconds the volumes return at 7, not at 4.
    CancelCalls(Callback<>{this, &TutorialController::EndDucking});
    CallAfter(secondsOfSpeech, {this, &TutorialController::EndDucking});
}

/// Unless somebody speaks already.
void TutorialController::SayOnce(std::string Clips::*clip) {
    // The flag follows the tips, not the sound: it stays set until End's delay or Run clears it.
    // Tips that are not quiet call Say directly and neither read nor set it.
    if (!std::exchange(isVoicePlaying, true)) Say(clip);
}

void TutorialController::EndDucking() {
    // The manager may be gone by the time the delayed call arrives.
    if (SoundManager::Instance) SoundManager::Instance->ApplyVolumeSettings();
}
