/*
 * Plays the controls of a match through their buttons, fingers and keys, with the test giving the
 * server's answers. The usual path is a press, a request checked with Expect or Count, a reply
 * through Receive, and then a look at the hero, the hud and Gameplay::Current, where the input
 * state is shared. What happens before the reply, after a refusal or across a death is therefore
 * as much a subject as the plain case. Frames run by hand, so cooldowns and animations advance
 * exactly as far as a test lets them.
 */
#include "game/hud/gameplay_ui.h"

#include "engine/input/key.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_records.h"
#include "game/data/match_state_records.h"
#include "game/data/skill_records.h"
#include "game/hud/buff_icon.h"
#include "game/hud/buff_list.h"
#include "game/hud/gameplay_item_ui.h"
#include "game/hud/joystick_rotation.h"
#include "game/hud/radial_selection.h"
#include "game/hud/skill_button.h"
#include "game/hud/skill_controls.h"
#include "game/hud/variable_joystick.h"
#include "game/match/match_timer.h"
#include "game/player/aim_indicators.h"
#include "game/player/camera_follow_player.h"
#include "game/player/desktop_controls.h"
#include "game/player/local_player_skills.h"
#include "game/startup/reconnect_popup.h"
#include "game/weapons/wing.h"
#include "tests/game/hud/hud_test.h"
#include "tests/game/weapons/arena_test.h"
#include "tests/player.h"

using GameplayUiTest = HudTest;

// The weapon in hand changes with the server's answer and not with the tap. A slot chosen while an
// answer is outstanding sends nothing, so the first answer brings slot 1, the sniper rifle. Slots
// count from zero here but from one in the names of objects, where slot 1 is "Slot2".
TEST_F(GameplayUiTest, TakesAnotherWeaponWhenTheServerAllowsIt) {
    EXPECT_EQ(InHand(), SubItemType::SMG);
    hud->SelectSlot(1, false);
    Expect(NetworkKey::SwitchWeapon, 1);
    EXPECT_EQ(InHand(), SubItemType::SMG);
    hud->SelectSlot(2, false);  // one after the other
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    EXPECT_EQ(InHand(), SubItemType::Sniper);
    EXPECT_TRUE(Part("Match/Hero/Zoom")->IsActive());

    Click("Click_SwitchWeaponByDoubleTap");
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    EXPECT_EQ(InHand(), SubItemType::SMG);
    EXPECT_FALSE(Part("Match/Hero/Zoom")->IsActive());

    // Refused three times, it asks which weapon it holds.
    hud->SelectSlot(2, false);
    // The first request and two retries are refused; after the third refusal the game stops trying
    // and asks for its state. The 5 requests counted below are the two switches above and these
    // three.
    for (int i = 0; i < 3; ++i) ReceiveRefusal(NetworkKey::SwitchWeapon, R"({"EC": 5})");
    Expect(NetworkKey::SpawnInfo, 1);
    EXPECT_EQ(received->Count(NetworkKey::SwitchWeapon), 5);
    // This answer overrules what the game believed: weapon in hand, ammunition and health are
    // taken from it.
    Receive(NetworkKey::SpawnInfo, R"({"WI": 2, "WE": "0/7/0/0", "HP": 90})");
    EXPECT_EQ(InHand(), SubItemType::Knife);
    EXPECT_EQ(hero->Weapons[0]->Ammo, 7);
    EXPECT_EQ(hero->Hp, 90);
}

TEST_F(GameplayUiTest, ShowsWhoseEnemiesAreGoneWhenHeWins) {
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    Gameplay::Current->State = GameplayState::Playing;
    Gameplay::Current->LocalPlayer = hero;
    session->MatchDurationSeconds = 300;
    // The match has run for 39.5 of its 300 seconds. A victory at 100 leaves 60.5, shown rounded
    // up as 01:01; without one 260.5 are left, shown as 04:21.
    session->MatchStartTime = NetworkManager::GetServerTime() - TimeSpan::FromSeconds(39.5);
    const auto clock = [this] { return Part<Text>("Match/Score/Fight/Time/Label")->text; };
    Receive(NetworkKey::EnemiesGone, R"({"Victory": 100})");
    EXPECT_EQ(clock(), "01:01");
    EXPECT_TRUE(Part("Match/News/Notice")->IsActive());
    EXPECT_TRUE(MatchTimer::IsNearlyWon());
    // A zero takes the early victory back, and the clock counts to the full length of the match
    // again.
    Receive(NetworkKey::EnemiesGone, R"({"Victory": 0})");
    EXPECT_EQ(clock(), "04:21");
    EXPECT_FALSE(MatchTimer::IsNearlyWon());
}

TEST_F(GameplayUiTest, CountsTheTimeOnceForWhichSomebodyWasAway) {
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    Gameplay::Current->State = GameplayState::Playing;
    session->CurrentRoomState = RoomState::Playing;
    session->MatchDurationSeconds = 300;
    session->MatchStartTime = NetworkManager::GetServerTime();
    AppState::HasServer = false;  // the connection is not watched
    // The second message is heard after three seconds were skipped but before a frame has run. If
    // it set the clock by the server's time and the next frame added the skipped time as well, the
    // result would be 6. The last skip is followed by no frame, so 3 is expected.
    for (int i = 0; i < 2; ++i) {
        Receive(NetworkKey::EnemiesGone, R"({"Victory": 0})");
        RunFrames(1);
        Time::Skip(3);  // what comes meanwhile is heard first
    }
    AppState::HasServer = true;
    EXPECT_NEAR(Gameplay::Current->MatchClock, 3, 0.3f);
}

TEST_F(GameplayUiTest, ReloadsForAsLongAsTheServerSays) {
    hero->CurrentWeapon->Ammo = 8;
    // The ammunition was changed behind the slot's back, so the slot has to be told before it can
    // warn.
    hud->UpdateWeaponSlot(hero->CurrentWeapon);
    const auto slot = Part<GameplayItemUi>("Match/Hero/Weapon Bar/Slot1");
    EXPECT_TRUE(slot->IsLowAmmo);
    Click("Click_ReloadAmmo");
    // The second tap falls on a reload that is already asked for and sends nothing; the count at
    // the end is still 1.
    Click("Click_ReloadAmmo");
    Expect(NetworkKey::ReloadWeapon, 1);
    EXPECT_TRUE(hero->CurrentWeapon->IsReloading);
    Receive(NetworkKey::ReloadWeapon, R"({"T": -1992, "I": 0})");
    EXPECT_TRUE(slot->IsCoolingDown);
    // Eight frames bring the slot about halfway, and nine more take it past its end. By then the
    // magazine is full without a further request.
    RunFrames(8);
    EXPECT_NEAR(slot->CooldownProgress, 0.5f, 0.07f);
    EXPECT_TRUE(Part("Match/Hero/Aim/Reload")->IsActive());
    RunFrames(9);
    EXPECT_FALSE(slot->IsCoolingDown);
    EXPECT_EQ(hero->CurrentWeapon->Ammo, 30);
    EXPECT_EQ(received->Count(NetworkKey::ReloadWeapon), 1);
}

TEST_F(GameplayUiTest, CountsShotsOnlyOfWeaponsThatShoot) {
    hero->RefillAllWeapons();
    EXPECT_EQ(Part<Text>("Match/Hero/Weapon Bar/Slot1/Amount")->text, "30");
    EXPECT_EQ(Part<Text>("Match/Hero/Weapon Bar/Slot3/Amount")->text, "") << "a knife";
}

TEST_F(GameplayUiTest, AsksHowItsWeaponsAreWhenNobodyAnswersAReload) {
    UserSettingManager::Current->AutoSwitchGunType = UserSettingData::AutoSwitchGunType_SwapPreviousRobin;
    const auto rifle = hero->CurrentWeapon;
    rifle->Ammo = 0;
    hud->HandleEmptyMagazine();
    EXPECT_TRUE(rifle->IsReloading);
    // No reply to the reload comes during these frames, so the game moves on to another weapon. It
    // then asks for the state of its weapons, because it cannot know whether the server has
    // reloaded the rifle.
    RunFrames(42);
    Expect(NetworkKey::SwitchWeapon, 1);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    Expect(NetworkKey::SpawnInfo, 1);
    Receive(NetworkKey::SpawnInfo, R"({"WI": 1, "WE": "0/0/0/0", "HP": 90})");
    EXPECT_EQ(InHand(), SubItemType::Sniper);
    // A reload that was never answered must not mark the rifle as busy for good.
    EXPECT_FALSE(rifle->IsReloading);
}

TEST_F(GameplayUiTest, AnEmptyMagazineHandsOverNoWeaponThatIsStillLoadingOrThrown) {
    // With slot 0 in hand, both ways of switching lead to slot 1. A cooldown or a grenade there
    // makes it unfit, and the choice has to move on to the knife in slot 2.
    const auto last = Part<GameplayItemUi>("Match/Hero/Weapon Bar/Slot2");  // and the next one
    for (const auto& [type, isThrown] :
         {std::pair(UserSettingData::AutoSwitchGunType_SwapPreviousRobin, false),
          std::pair(UserSettingData::AutoSwitchGunType_SwapRoundRobin, false),
          std::pair(UserSettingData::AutoSwitchGunType_SwapPreviousRobin, true)}) {
        // Begins a new life for each round, since the one before ended with the knife in hand.
        hud->BindLocalPlayer();
        hero->RefillAllWeapons();
        UserSettingManager::Current->AutoSwitchGunType = type;
        // The cast to void gives both branches of the conditional the same type.
        isThrown ? void(last->ItemData->SubItemType = SubItemType::Grenade) : last->StartCooldown(6, 0, true);
        hero->CurrentWeapon->Ammo = 0;
        hud->HandleEmptyMagazine();
        Receive(NetworkKey::ReloadWeapon, R"({"T": -1992, "I": 0})");
        Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
        EXPECT_EQ(InHand(), SubItemType::Knife);
    }
}

TEST_F(GameplayUiTest, AnEmptyMagazineHandsOverTheNextWeaponAlsoAfterARollOrSkill) {
    UserSettingManager::Current->AutoSwitchGunType = UserSettingData::AutoSwitchGunType_SwapPreviousRobin;
    for (const auto skill : {SkillType::None, SkillType::Shield, SkillType::Spurt}) {
        hud->BindLocalPlayer();
        hero->RefillAllWeapons();
        hero->CurrentWeapon->Ammo = 0;
        hud->HandleEmptyMagazine();
        auto& asked = Gameplay::Current->IsWaitUseSkillRespond;
        // A roll, or a skill that waits for its answer, gets in the way of the switch. The skill
        // is put straight into the waiting list and taken out after the reload's reply, as if its
        // own answer had come.
        skill == SkillType::None ? hero->Spin() : asked.push_back(skill);
        Receive(NetworkKey::ReloadWeapon, R"({"T": -1992, "I": 0})");
        asked.clear();
        RunFrames(50, 0.02f);
        Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
        // Roll and shield merely delay the switch to the sniper rifle; after a spurt he must not
        // end up with it.
        EXPECT_EQ(InHand() == SubItemType::Sniper, skill != SkillType::Spurt) << "which gives him a knife";
    }
}

TEST_F(GameplayUiTest, ShootsTheSniperRifleOnRelease) {
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    RunFrames(5);  // until it is drawn
    // The argument is also the value found in FireButtonsHeld: 2 belongs to "Fire Right", 1 to the
    // other button. With the sniper rifle a press opens the scope, and the shot waits for the
    // release.
    Click("Click_StartFire(2)");
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::Zoom_Snap_Shoot);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 2);
    Click("Click_StartFire(1)");  // drops the shot
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::None);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
    // The thumb is still on the button whose shot was dropped, so its release comes before the
    // next press.
    Click("Click_EndFire(2)");

    Click("Click_StartFire(2)");
    Click("Click_EndFire(2)");
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::None);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}

TEST_F(GameplayUiTest, AimsAgainAfterARollIfHisThumbIsStillOnTheButton) {
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    // A roll closes the scope. If the press lasts through the roll, the scope opens again
    // afterwards; if the release came during the roll, it stays shut.
    for (const bool staysOn : {true, false}) {
        RunFrames(30, 0.1f);  // until he may roll
        Click("Click_StartFire(2)");
        Click("Click_Spin");
        RunFrames(1, 0.02f);
        ASSERT_TRUE(hero->IsSpinning);
        EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::None);
        if (!staysOn) Click("Click_EndFire(2)");
        RunFrames(10, 0.1f);
        EXPECT_EQ(Gameplay::Current->CurrentZoomMode == ZoomMode::Zoom_Snap_Shoot, staysOn);
        Click("Click_EndFire(2)");
    }
}

TEST_F(GameplayUiTest, TheOtherFireButtonDoesNotHoldOneThatWaitsForItsShotThroughTheScope) {
    UserSettingManager::Current->ZoomAndShootType = UserSettingData::ZoomAndShootType_StayInZoom;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    // Pressed and released before the rifle is drawn, the shot has to wait. A tap on the other
    // button meanwhile must not leave either of them marked as held two seconds later.
    Click("Click_StartFire(2)");  // it is not drawn yet
    Click("Click_EndFire(2)");
    Click("Click_StartFire(1)");
    Click("Click_EndFire(1)");
    RunFrames(20, 0.1f);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}

TEST_F(GameplayUiTest, LeavesTheScopeAlsoInFlight) {
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    Click("Click_Zoom");  // as it glides
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::Zoom_Hold);
    // The state is set directly, so no real flight is needed. The first tap closes the scope and
    // the second must not open it: in flight there is a way out of it but no way in.
    hero->CurrentFlyState = FlyState::Fly_Forward;
    for (int i = 0; i < 2; ++i) {  // and does not look through it again
        Click("Click_Zoom");
        EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::None);
    }
}

/// That are not to be seen.
static void GiveWings(LocalPlayerController& hero) {
    const auto wing = Object::Create("Wing");
    wing->SetActive(false);
    hero.wing = wing->Add<Wing>();
    hero.HasWing = true;
}

TEST_F(GameplayUiTest, StillAimsWhenHisWingsOpenUnlessHisThumbHasLeftTheButton) {
    GiveWings(*hero);
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    // Put high up and left to fall for 0.2 s, so that the wings open in the air while the button
    // is held.
    hero->Teleport({0, 9, 0});
    RunFrames(10, 0.02f);
    Click("Click_StartFire(2)");
    hero->StartFly();
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Fly_Forward);
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::Zoom_Snap_Shoot);

    // Cleared directly, because a release through Click_EndFire would close the scope by itself
    // and hide whether StartFly did so.
    Gameplay::Current->FireButtonsHeld = 0;
    hero->StartFly();
    EXPECT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::None);
}

TEST_F(GameplayUiTest, WeaponsAreSeenToRefuseInFlight) {
    GiveWings(*hero);
    // A control that refuses shakes, so shortly after the press it is turned away from zero about
    // the z axis. It must be active as well, because the wheel and the bar take each other's place
    // depending on the settings.
    const auto isSeenToRefuse = [this](const char* control, FlyState state, const auto& press) {
        hero->CurrentFlyState = state;
        press();
        RunFrames(2, 0.02f);
        return Part(control)->IsActive() && std::abs(Part(control)->LocalRotation().z) > 0.01f;
    };
    const auto reload = [this] { Click("Click_ReloadAmmo"); };
    // On the ground the same press causes no shaking, which shows that the flight is the reason
    // for it.
    EXPECT_FALSE(isSeenToRefuse("Match/Hero/Reload", FlyState::Idle, reload));
    EXPECT_TRUE(isSeenToRefuse("Match/Hero/Reload", FlyState::Fly_Forward, reload));

    const auto choose = [this] { hud->SelectSlot(1, false); };
    EXPECT_TRUE(isSeenToRefuse("Match/Hero/Weapon Wheel", FlyState::Fly_Forward, choose));
    // With the bar instead of the wheel, the chosen slot itself has to shake.
    UserSettingManager::Current->SwitchItemType = UserSettingData::SwitchItemType_Bar;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    EXPECT_TRUE(isSeenToRefuse("Match/Hero/Weapon Bar/Slot2", FlyState::Fly_Forward, choose));
}

TEST_F(GameplayUiTest, WingsThatAreAskedForJustBeforeTheEndOfARollFollow) {
    GiveWings(*hero);
    hero->Spin();
    // At 0.34 s the roll still goes on, as the assertion below makes sure. The tap on the wings
    // cannot be served yet and has to be remembered until the roll is over.
    RunFrames(17, 0.02f);
    Click("Click_Fly");
    ASSERT_TRUE(hero->IsSpinning);
    bool hasFlown = false;  // these carry him only for a moment
    // The flight may begin and end within these 0.24 s, so the state is looked at after each frame
    // and not once at the end.
    for (int i = 0; i < 12; ++i) {
        RunFrames(1, 0.02f);
        hasFlown |= hero->CurrentFlyState != FlyState::Idle;
    }
    EXPECT_TRUE(hasFlown);
}

TEST_F(GameplayUiTest, ADoubleTapOnTheWingsOnlyTakesOff) {
    const auto flies = [this] {
        return hero->CurrentFlyState == FlyState::Fly_Up || hero->CurrentFlyState == FlyState::Fly_Forward;
    };
    GiveWings(*hero);
    Click("Click_Fly");
    // The second of two quick taps must not undo the first. Half a second later a single tap does
    // end the flight.
    Click("Click_Fly");
    EXPECT_TRUE(flies());
    RunFrames(10, 0.05f);
    Click("Click_Fly");
    EXPECT_FALSE(flies());
}

TEST_F(GameplayUiTest, ARollOrJumpThatIsAskedForJustBeforeHeLandsFollows) {
    for (const char* move : {"Click_Spin", "Click_Jump"}) {
        // From a height of 0.5 he lands soon after the tap and the move follows. From 4 the ground
        // is too far away, and the wish has lapsed before he reaches it.
        for (const bool landsSoon : {true, false}) {
            hero->Teleport({0, landsSoon ? 0.5f : 4.f, 0});
            RunFrames(6, 0.02f);
            ASSERT_FALSE(hero->IsGrounded());
            Click(move);
            EXPECT_FALSE(hero->IsSpinning);
            const auto tilt = [this] { return std::abs(Part("Match/Hero/Spin")->LocalRotation().z); };
            bool hasMoved = false, hasShaken = false;
            // A roll shows in IsSpinning and a jump in an upward speed above 1. Both are short, so
            // they are gathered over two seconds of frames. The button for the roll shakes when a
            // roll was refused, and it must be at rest by the end.
            for (int i = 0; i < 100; ++i) {
                RunFrames(1, 0.02f);
                hasMoved |= hero->IsSpinning || hero->Velocity().y > 1;
                hasShaken |= tilt() > 0.05f;
            }
            EXPECT_EQ(hasMoved, landsSoon) << move;
            EXPECT_EQ(hasShaken, !landsSoon && move == std::string("Click_Spin")) << "its button refuses";
            EXPECT_LT(tilt(), 0.001f);
        }
    }
}

TEST_F(GameplayUiTest, OtherWeaponsDoNotShowThatTheSniperRifleIsLoaded) {
    const auto chamber = Part("Match/Hero/Aim/Chamber");
    for (const int slot : {1, 2}) {
        hud->SelectSlot(slot, false);
        Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
        // The cooldown of a shot brings up the chamber mark for the sniper rifle. In the next
        // round the knife is taken, and the mark has to go with the rifle.
        if (slot == 1) hud->ShowFireCooldown(2);  // a shot from the hip
        EXPECT_EQ(chamber->IsActive(), slot == 1);
    }
}

TEST_F(GameplayUiTest, ShootsByItselfWhileAnEnemyIsInView) {
    const auto foe = Object::Create("Foe")->Add<StillPlayer>();
    foe->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
    const auto& eye = *CameraFollowPlayer::Instance->mainCamera->object;
    // Puts the enemy 15 units in front of the camera and a little below its axis, where the
    // automatic fire finds him.
    foe->object->SetPosition(eye.ToWorld({0, -1, 15}));
    hero->CurrentWeapon->Item->RE = 20;
    RunFrames(20, 0.1f);
    EXPECT_NE(Gameplay::Current->FireButtonsHeld, 0);
    Click("Click_StartFire(1)");
    Click("Click_EndFire(1)");
    EXPECT_NE(Gameplay::Current->FireButtonsHeld, 0) << "a tap does not end it";
    hero->IsLatent = true;
    RunFrames(1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0) << "it would give him away";
    hero->IsLatent = false;

    // Now the player's own press is held. When the enemy is moved out of view the automatic fire
    // ends, but the 1 of this press stays until its release.
    Click("Click_StartFire(1)");
    foe->object->SetPosition({0, 0, -20});
    RunFrames(20, 0.1f);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 1) << "the player holds it still";
    Click("Click_EndFire(1)");
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}

TEST_F(GameplayUiTest, DoesNotShootByItselfIntoTheCornerThatTheCameraLooksPast) {
    hero->CurrentWeapon->Item->RE = 20;
    const auto foe = Object::Create("Foe")->Add<StillPlayer>();
    foe->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
    foe->object->SetPosition(CameraFollowPlayer::Instance->mainCamera->object->ToWorld({0, -1, 15}));
    // The box stands one unit in front of the muzzle and is narrow, so the camera still looks past
    // it. Aiming at an enemy and having a free line for the shot are separate conditions, and
    // shooting needs both.
    const auto corner = AddBox(hero->FirePoint->ToWorld({0, 0, 1}), {0.6f, 2, 0.1f});
    RunFrames(20, 0.1f);
    EXPECT_TRUE(Gameplay::Current->IsAimOnEnemy);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
    // Shooting starts soon after the box is gone, so nothing else had held it back.
    corner->object->Destroy();
    RunFrames(2, 0.1f);
    EXPECT_NE(Gameplay::Current->FireButtonsHeld, 0);
}

// The shot would close the scope.
TEST_F(GameplayUiTest, DoesNotShootByItselfAfterWhomOthersHaveKilledBesideTheScope) {
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    const auto foe = Object::Create("Foe")->Add<StillPlayer>();
    foe->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
    Gameplay::Current->Players["Foe"] = foe;
    const auto& eye = *CameraFollowPlayer::Instance->mainCamera->object;
    enum class End { Leaves, Dies, Hides };
    // The enemy slips out of the scope in three ways. Alive and in sight, he draws the automatic
    // shot, which closes the scope. If he has died, or a wall at 20 hides him at 30, the scope
    // stays open. The wall is not removed, so Hides has to come last.
    for (const auto end : {End::Leaves, End::Dies, End::Hides}) {
        // He begins out of view, so the press opens the scope without a target. He then appears
        // close beside the middle.
        foe->object->SetPosition({0, 0, -20});
        Click("Click_StartFire(2)");
        RunFrames(20, 0.1f);
        foe->object->SetPosition(eye.ToWorld({1, -1, 30}));
        RunFrames(5, 0.1f);
        ASSERT_EQ(Gameplay::Current->CurrentZoomMode, ZoomMode::Zoom_Snap_Shoot);
        if (end == End::Dies) foe->LifeState = PlayerLifeState::Die_By_Shoot;
        if (end == End::Hides) AddBox(eye.ToWorld({3, 0, 20}), {8, 8, 0.1f});
        foe->object->SetPosition(eye.ToWorld({4, -1, 30}));
        RunFrames(5, 0.1f);
        EXPECT_EQ(Gameplay::Current->CurrentZoomMode,
                  end == End::Leaves ? ZoomMode::None : ZoomMode::Zoom_Snap_Shoot);
        Click("Click_EndFire(2)");
        // The same enemy serves all three rounds and has to be alive for the next one.
        foe->LifeState = PlayerLifeState::Alive;
    }
}

TEST_F(GameplayUiTest, StrikesByItselfButNotAtWalls) {
    const auto& knife = hero->Weapons[2];
    knife->Item->RS = 3;
    // The item is changed first, then its stats are made from it, and then the weapon is set up
    // again. In another order the weapon could go on with old values.
    NetworkManager::WeaponFireStatsById[knife->Item->PIID] = WeaponFireStats(*knife->Item);
    knife->Initialize(hero, knife->Item, 2);
    hud->SelectSlot(2, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    const auto foe = Object::Create("Foe")->Add<StillPlayer>();
    foe->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
    Gameplay::Current->Players["Foe"] = foe;
    // Places are counted from the hero's middle. Two units to the side is too far, 0.9 to the side
    // touches him, close behind is not struck, and two ahead is. The enemy stays at the last place
    // for the wall below.
    for (const auto& [place, strikes] : {std::pair(Vec3{2, -1, 0}, false),
                                         {Vec3{0.9f, -1, 0}, true},  // he touches him
                                         {Vec3{0, -1, -0.9f}, false},
                                         {Vec3{0, -1, 2}, true}}) {
        foe->object->SetPosition(hero->CenterPoint->ToWorld(place));
        RunFrames(20, 0.1f);
        EXPECT_EQ(Gameplay::Current->FireButtonsHeld != 0, strikes) << place.x << " " << place.z;
    }
    // The wall stands halfway to the enemy, who has not moved, so it alone can end the strikes.
    AddBox(hero->CenterPoint->ToWorld({0, 0, 1}), {2, 2, 0.1f});
    RunFrames(20, 0.1f);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}

TEST_F(GameplayUiTest, WarnsOfLittleHealth) {
    struct Case {
        float hp;
        float alpha;  // of the red edges; 0: there are none
        const char* text;
    };
    // The red edges begin at exactly half of the health: 501 of 1000 shows none, 500 shows them at
    // half strength and 300 at full. At 0 they are gone again.
    const Case cases[] = {{1000, 0, "1000<size=75%>/1000"},
                          {501, 0, "501<size=75%>/1000"},
                          {500, 0.5f, "500<size=75%>/1000"},
                          {300, 1, "300<size=75%>/1000"},
                          {0, 0, "0<size=75%>/1000"}};
    const auto edges = Part<CanvasGroup>("Match/Hero/Weak");
    for (const auto& [hp, alpha, text] : cases) {
        hero->Hp = hp;
        hud->UpdateHp(0, false);
        // An inactive object counts as 0, whatever alpha it was left with.
        EXPECT_EQ(edges->object->IsActive() ? edges->alpha : 0, alpha) << hp;
        EXPECT_EQ(Part<Text>("Match/Hero/Information/Value")->text, text);
    }
    EXPECT_TRUE(Part("Match/Hero/Hurt")->IsActive());
}

TEST_F(GameplayUiTest, ShotsPointAtWhoHasFiredButPoisonDoesNot) {
    hero->EndSpawnProtection();
    for (const auto kind : {HitKind::Plain, HitKind::ByBite}) {
        // Worked out from the present health, so the second hit goes on from the first and takes
        // another 50.
        const int health = static_cast<int>(hero->Hp) - 50;
        hero->TakeHit(PlayerHitNews{.HP = health, .D = 50, .F = kind}, hero, true);
        EXPECT_TRUE(Part("Match/Hero/Hurt")->IsActive());
        // Both hits show that he is hurt, but the arrow toward the shooter belongs to the plain
        // one.
        EXPECT_EQ(Part("Match/Hero/Hurt/Direction")->IsActive(), kind == HitKind::Plain);
        EXPECT_EQ(Part<Text>("Match/Hero/Information/Value")->text,
                  Join(std::to_string(health), "<size=75%>/1000"));
        RunFrames(15);
    }
}

TEST_F(GameplayUiTest, ASkillThatIsAllowedAfterDeathIsNotUsed) {
    constexpr int latent = static_cast<int>(SkillType::Latent);
    player->SE = {Share(SkillRecord{.SID = latent, .LV = 0})};
    SkillLevelInfo level;
    level.Stats[SkillStatKey::Duration] = 5;
    GameData::SkillData[latent] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/lock.png", .IsActive = true, .LevelInfo = {level}});
    // The player's skills and their table have to be filled before this event, which sets up the
    // skills for the new game.
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    hero->object->Get<LocalPlayerSkills>()->ReadSkills();
    for (const bool lives : {false, true}) {
        hud->BindLocalPlayer();
        hero->LifeState = PlayerLifeState::Alive;
        Part("Match/Hero/Skill 1")->Call("Click_UseSkill");
        Expect(NetworkKey::UseSkill, lives ? 2 : 1);
        // Death comes between the request and its reply, and the reply must then change nothing.
        // The second round takes the same steps with a living hero and does make him latent, which
        // shows that the reply itself works.
        if (!lives) hero->LifeState = PlayerLifeState::Wait_To_Die;
        Receive(NetworkKey::UseSkill, Join(R"({"SI": )", std::to_string(latent), "}"));
        RunFrames(3);
        EXPECT_EQ(hero->IsLatent, lives);
    }
}

TEST_F(GameplayUiTest, ASkillIsStillAimedWhenTheWeaponChanges) {
    constexpr int spurt = static_cast<int>(SkillType::Spurt);
    player->SE = {Share(SkillRecord{.SID = spurt, .LV = 0})};
    GameData::SkillData[spurt] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/lock.png", .IsActive = true, .LevelInfo = {{}}});
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    RunFrames(1);
    const auto way = hero->object->GetBelow<AimIndicators>()->At(AimIndicators::Spurt);
    Player thumb;
    // The switch is asked for first, so that its answer falls into the middle of the aiming.
    // Taking the new weapon must neither hide the mark on the ground nor end the press; lifting
    // the thumb then uses the skill once.
    hud->SelectSlot(1, false);
    thumb.Press("Skill 1");
    EXPECT_TRUE(way->IsActive());
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    RunFrames(1);
    EXPECT_EQ(InHand(), SubItemType::Sniper);
    EXPECT_TRUE(way->IsActive());
    thumb.Lift();
    EXPECT_FALSE(way->IsActive());
    Expect(NetworkKey::UseSkill, 1);
}

TEST_F(GameplayUiTest, ASkillIsAimedWithoutDroppingItWhereverItsButtonIs) {
    constexpr int spurt = static_cast<int>(SkillType::Spurt);
    player->SE = {Share(SkillRecord{.SID = spurt, .LV = 0})};
    GameData::SkillData[spurt] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/lock.png", .IsActive = true, .LevelInfo = {{}}});
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    const auto button = Part<RectTransform>("Match/Hero/Skill 1");
    const auto skills = hud->object->Get<SkillControls>();
    const auto hasMarkInReach = [&] {
        // Distances run between centres on the screen, and the nearer of the two marks counts.
        const auto away = [&](const char* mark) {
            return Length(Part<RectTransform>(mark)->ScreenRect().Center() - button->ScreenRect().Center());
        };
        return std::min(away("Match/Drop Zones/DropBelow"), away("Match/Drop Zones/DropAbove")) < 600;
    };
    // The button is tried at places on the right and on the left, low and high, with a move of 60
    // in four directions from each. A mark has to be near enough to be reached, yet not so near
    // that a short aiming move lands on it and drops the skill.
    for (const Vec2 place :
         {Vec2{-305, 480}, {-290, 690}, {-420, 790}, {-480, 620}, {-200, 900}, {-1615, 480}, {-1440, 620}}) {
        button->anchoredPosition = place;
        for (const Vec2 way : {Vec2{0, 60}, {0, -60}, {60, 0}, {-60, 0}}) {
            Player thumb;
            thumb.Press("Skill 1");
            // Gives the marks time to come in before their distance is measured.
            RunFrames(10);
            EXPECT_TRUE(hasMarkInReach()) << place.x << " " << place.y;
            thumb.Move(way);
            EXPECT_FALSE(skills->IsCancelToggled) << place.x << " " << place.y;
        }
    }
}

TEST_F(GameplayUiTest, ASkillIsDroppedAtAMarkThatGoesWithWhoeverDiesMeanwhile) {
    constexpr int spurt = static_cast<int>(SkillType::Spurt);
    player->SE = {Share(SkillRecord{.SID = spurt, .LV = 0})};
    GameData::SkillData[spurt] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/lock.png", .IsActive = true, .LevelInfo = {{}}});
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    const auto mark = Part<RectTransform>("Match/Drop Zones/DropBelow");
    const auto skills = hud->object->Get<SkillControls>();
    // A mark that is not in use waits beyond the right edge of the screen, so its position tells
    // whether it is seen.
    const auto isSeen = [&] { return mark->ScreenRect().Center().x < Screen::width; };
    for (const bool dies : {false, true}) {
        hud->SetCharacterControlVisible(true);
        RunFrames(1);
        Player thumb;
        thumb.Press("Skill 1");
        RunFrames(10);
        EXPECT_TRUE(isSeen());
        // Moving onto the mark drops the skill and sends the mark away, although the thumb is
        // still down. When the controls vanish with the hero's death the mark goes too, but that
        // must not count as dropping.
        if (dies) {
            hud->SetCharacterControlVisible(false);
        } else {
            thumb.Move(mark->ScreenRect().Center() -
                       Part<RectTransform>("Match/Hero/Skill 1")->ScreenRect().Center());
        }
        RunFrames(2);
        EXPECT_EQ(skills->IsCancelToggled, !dies);
        EXPECT_FALSE(isSeen());
    }
}

TEST_F(GameplayUiTest, ASkillThatIsAskedForJustBeforeItIsReadyFollows) {
    constexpr int gallop = static_cast<int>(SkillType::Gallop);
    player->SE = {Share(SkillRecord{.SID = gallop, .LV = 0})};
    SkillLevelInfo level;
    level.Stats[SkillStatKey::Cooldown] = 1;
    GameData::SkillData[gallop] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/lock.png", .IsActive = true, .LevelInfo = {level}});
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    const auto use = [this] { Part("Match/Hero/Skill 1")->Call("Click_UseSkill"); };
    use();
    Receive(NetworkKey::UseSkill, Join(R"({"SI": )", std::to_string(gallop), "}"));
    // The cooldown is one second. A press at 0.5 s has sent nothing by 0.8 s. The next press, made
    // then and 0.2 s too early, is remembered and has gone out by 1.1 s.
    RunFrames(5, 0.1f);
    use();  // too early
    RunFrames(3, 0.1f);
    EXPECT_TRUE(Gameplay::Current->IsWaitUseSkillRespond.empty());
    use();
    RunFrames(3, 0.1f);
    EXPECT_FALSE(Gameplay::Current->IsWaitUseSkillRespond.empty());
}

TEST_F(GameplayUiTest, OnlyLastingBuffsSurviveDeath) {
    // A duration of -1 stands for a buff without an end. The shield's single second passes within
    // the nine frames. Gallop and poison still have time left, but a new life removes them, and
    // with no debuff remaining their group hides itself.
    hud->ShowBuffIcon(BuffType::Buff_Heavy, -1, true, false);
    hud->ShowBuffIcon(BuffType::Buff_Gallop, 5, true, false);
    hud->ShowBuffIcon(BuffType::Buff_Shield, 1, true, false);
    hud->ShowBuffIcon(BuffType::Debuff_Poison, 5, true, false);
    const auto buffs = hud->object->Get<BuffList>();
    RunFrames(9);
    EXPECT_FALSE(buffs->Find(BuffType::Buff_Shield));
    EXPECT_TRUE(buffs->Find(BuffType::Buff_Gallop));
    hud->BindLocalPlayer();
    EXPECT_TRUE(buffs->Find(BuffType::Buff_Heavy));
    EXPECT_FALSE(buffs->Find(BuffType::Buff_Gallop));
    EXPECT_FALSE(buffs->Find(BuffType::Debuff_Poison));
    EXPECT_FALSE(Part("Match/Hero/Buffs And Debuffs/Debuffs")->IsActive());
}

TEST_F(GameplayUiTest, ALifeBeginsWithoutTheSignsOfTheLastOne) {
    hud->SetAimPoint(true, {900, 500});
    hero->CurrentWeapon->Ammo = 8;
    hud->UpdateWeaponSlot(hero->CurrentWeapon);
    Click("Click_ReloadAmmo");
    Expect(NetworkKey::ReloadWeapon, 1);
    Receive(NetworkKey::ReloadWeapon, R"({"T": -1992, "I": 0})");
    RunFrames(1);
    const Ref<Object> signs[] = {Part("Match/Hero/Aim/Reload"), Part("Match/Hero/Blocked")};
    EXPECT_TRUE(signs[0]->IsActive());
    // The reload is still running when the controls go and the next life begins, so its sign has
    // to be cleared away and cannot wait for its time to end.
    hud->SetCharacterControlVisible(false);
    hud->BindLocalPlayer();
    for (const auto& sign : signs) EXPECT_FALSE(sign->IsActive()) << sign->name;
}

TEST_F(GameplayUiTest, CountsWhatIsUsedUp) {
    const auto slot = Part<GameplayItemUi>("Match/Hero/Weapon Bar/Slot4");
    hero->Hp = 500;
    // The replies carry a time. The one of 1000 leaves a single piece, the one of 900 is older
    // than what was last heard and is ignored, and the one of 1100 uses up the last. Choosing the
    // empty slot then sends no fourth request.
    const auto use = [&](const std::string& time) {
        hud->SelectSlot(3, false);
        Receive(NetworkKey::UseItem, R"({"HP": 700, "TC": )" + time + "}");
    };
    use("1000");
    EXPECT_EQ(slot->ItemData->TU, 1);
    use("900");  // comes late
    EXPECT_EQ(slot->ItemData->TU, 1);
    use("1100");
    EXPECT_FALSE(slot->HasItem());
    hud->SelectSlot(3, false);
    Expect(NetworkKey::UseItem, 3);
    EXPECT_EQ(received->Count(NetworkKey::UseItem), 3);

    // The server's account replaces the hud's own count, so the emptied slot is filled again.
    hud->RequestSpawnInfo();
    Receive(NetworkKey::SpawnInfo, R"({"IE": "3/0/5", "HP": 700})");
    EXPECT_EQ(slot->ItemData->TU, 5);
    // A slot that cools down makes the wheel shake when it is chosen. Time spent away from the
    // game counts as well: 30 seconds outlast the cooldown of 20.
    slot->StartCooldown(20, 0, true);
    hud->SelectSlot(3, false);
    RunFrames(2, 0.02f);
    EXPECT_GT(std::abs(Part("Match/Hero/Weapon Wheel")->LocalRotation().z), 0.01f) << "it refuses";
    CallAway(30);
    EXPECT_FALSE(slot->IsCoolingDown);
}

TEST_F(GameplayUiTest, TwoThingsInQuickSuccessionAreBothUsed) {
    AddItem(SubItemType::First_Aid_Kit);
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    // Three taps come before the first answer. Slot 3 is asked for at once, slot 4 waits for its
    // turn, and the repeated 3 is dropped. So both things are used once, with two requests in all.
    for (const int slot : {3, 4, 3}) hud->SelectSlot(slot, false);
    Receive(NetworkKey::UseItem, R"({"HP": 700, "TC": 1000})");
    Expect(NetworkKey::UseItem, 2);
    Receive(NetworkKey::UseItem, R"({"HP": 800, "TC": 1100})");
    EXPECT_EQ(player->WE[3]->TU, 1);
    EXPECT_EQ(player->WE[4]->TU, 0);
    EXPECT_EQ(received->Count(NetworkKey::UseItem), 2);
}

TEST_F(GameplayUiTest, ASkillWhoseReplyWasLostIsUsedButNotOneFromBeforeARestart) {
    player->SE = {Share(SkillRecord{.SID = static_cast<int>(SkillType::Gallop), .LV = 1})};
    SkillLevelInfo level;
    level.Stats[SkillStatKey::Cooldown] = 20;
    // LevelInfo is read by level, counted from zero. The skill stands at level 1 here, so an empty
    // entry has to come before the one with the cooldown.
    GameData::SkillData[player->SE[0]->SID] =
        Share(SkillDatabase{.SkillIcon = "pictures/glyphs/skill_gallop.png", .LevelInfo = {{}, level}});
    int uses = 0;
    GameEventHub::Register(GameEvent::Daily_Quest_Use_Gallop, {listener, [&uses] { ++uses; }});
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    const auto button = hud->object->GetBelow<SkillButton>();
    // The refusal tells when the skill was last used, and the age of that use decides. Fifteen
    // seconds ago it cannot have been the click just made, so nothing is counted. At 0.1 s ahead
    // of the present it can, and the use counts although its reply was lost. The countdown runs in
    // both cases.
    const auto isUsed = [&](double secondsAgo) {
        const auto cast = NetworkManager::GetServerTime() - TimeSpan::FromSeconds(secondsAgo);
        const auto milliseconds = (cast - NetworkManager::unixEpoch).Microseconds() / 1000;
        // Without this the countdown of the earlier call would keep the click from asking.
        button->ResetCountdown();
        button->Click_UseSkill();
        ReceiveRefusal(NetworkKey::UseSkill,
                       Join(R"({"EC": 22, "SI": 4, "TC": )", std::to_string(milliseconds), "}"));
        EXPECT_TRUE(button->IsCountingDown);
        // Reads the counter and clears it, so that the two calls do not add up.
        return std::exchange(uses, 0) > 0;
    };
    EXPECT_FALSE(isUsed(15));
    EXPECT_TRUE(isUsed(-0.1));
    CallAway(25);
    EXPECT_FALSE(button->IsCountingDown);
    // The listener holds a reference to the local counter and has to be gone before the test
    // returns.
    GameEventHub::ClearAll();
}

TEST_F(GameplayUiTest, PassiveSkillsHelpOnAfterALostConnection) {
    SkillLevelInfo level;
    level.Stats = {{SkillStatKey::Total_Hp_Recovery, 100}, {SkillStatKey::Cooldown, 1}};
    long uses = 0;
    for (const auto skill : {SkillType::Auto_Heal, SkillType::Tenacity}) {
        const int id = static_cast<int>(skill);
        player->SE = {Share(SkillRecord{.SID = id, .LV = 0})};
        GameData::SkillData[id] = Share(SkillDatabase{.IsActive = false, .LevelInfo = {level}});
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        hero->Hp = 400;
        hud->UpdateHp(0, false);
        // The first use is answered, and then the connection is lost for two seconds, in which the
        // cooldown of one second ends. The use that falls due must not be forgotten, so the second
        // round expects a new request. The count runs on over both skills: 1 and 2, then 3 and 4.
        for (const bool isLost : {true, false}) {
            Expect(NetworkKey::UseSkill, ++uses);
            Receive(NetworkKey::UseSkill, Join(R"({"SI": )", std::to_string(id), "}"));
            ReconnectPopup::IsReconnecting = isLost;
            RunFrames(isLost ? 20 : 1, 0.1f);
            ReconnectPopup::IsReconnecting = false;
        }
    }
}

TEST_F(GameplayUiTest, PutsControlsWhereThePlayerWantsThem) {
    auto& settings = *UserSettingManager::Current;
    settings.LayoutType = UserSettingData::LayoutType_CustomLayout;
    settings.SwitchItemType = UserSettingData::SwitchItemType_Bar;
    // An entry holds name, place, scale and opacity. "Gone" names no control of the hud and has to
    // be passed over. Information is wanted at 90 but ends up at 185.
    settings.GameplayUiElementData = {{"Jump", {-200, 300}, 0.8f, 0.5f},
                                      {"Joystick", {1200, 700}, 1, 1},
                                      {"Information", {0, 90}, 1, 1},  // gives way to the bar
                                      {"Gone", {}, 1, 1}};
    GameEventHub::Trigger(GameEvent::Gameplay_Ui_Element_Changed);
    const auto jump = Part<RectTransform>("Match/Hero/Jump");
    EXPECT_EQ(jump->anchoredPosition, Vec2(-200, 300));
    EXPECT_EQ(jump->object->LocalScale().x, 0.8f);
    EXPECT_EQ(jump->object->Get<CanvasGroup>()->alpha, 0.5f);
    EXPECT_EQ(Part<RectTransform>("Match/Hero/Information")->anchoredPosition, Vec2(0, 185));
    EXPECT_TRUE(Part("Match/Hero/Weapon Bar")->IsActive());
    EXPECT_FALSE(Part("Match/Hero/Weapon Wheel")->IsActive());
    // The area that takes the walking thumb has to move along with the joystick. Its old corner
    // then belongs to the view.
    EXPECT_EQ(Canvas::ObjectAt({1100, 800})->name, "Walk") << "on the stick";
    EXPECT_EQ(Canvas::ObjectAt({200, 200})->name, "View") << "where it was";

    const auto fly = Part<RectTransform>("Match/Hero/Jump/Fly");
    EXPECT_LT(fly->ScreenRect().XMax(), jump->ScreenRect().Center().x);
    // With Jump at the right the button to fly lies to its left. With Jump at the far left it has
    // to change sides.
    settings.GameplayUiElementData = {{"Jump", {-1770, 142}, 1, 1}};  // of left-handed players
    GameEventHub::Trigger(GameEvent::Gameplay_Ui_Element_Changed);
    EXPECT_GT(fly->ScreenRect().xMin, jump->ScreenRect().Center().x);
}

TEST_F(GameplayUiTest, TwoThumbsPlayAtOnce) {
    // With this setting off the joystick comes to the thumb. Its place is therefore compared with
    // home twice: away from it while walking, back on it at the end.
    UserSettingManager::Current->FixedMovementJoystick = UserSettingData::FixedMovementJoystick_Off;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    const auto stick = Part<VariableJoystick>("Match/Hero/Walk");
    const auto ground = Part<RectTransform>("Match/Hero/Joystick");
    const Vec2 home = ground->anchoredPosition;
    Player thumbs;
    thumbs.Press("Walk", 0);
    EXPECT_FALSE(Gameplay::Current->IsMoving);
    // The push of 400 goes far beyond the ring, yet the output is limited to a length of 1.
    thumbs.Move({0, 400}, 0);
    EXPECT_TRUE(Gameplay::Current->IsMoving);
    EXPECT_EQ(stick->LastOutput(), Vec2(0, 1));
    EXPECT_NE(ground->anchoredPosition, home);

    // The second thumb fires, and by dragging the button it turns the view as well. Lifting it
    // ends both but must not touch the walk of the first thumb.
    thumbs.Press("Fire Right", 1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 2);
    thumbs.Move({-60, 0}, 1);
    EXPECT_TRUE(Gameplay::Current->IsRotating);
    thumbs.Lift(1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
    EXPECT_FALSE(Gameplay::Current->IsRotating);
    EXPECT_TRUE(Gameplay::Current->IsMoving);

    // The controls disappear below a thumb.
    thumbs.Press("Fire Right", 1);
    // The thumbs are not lifted, so the hidden controls have to let go by themselves. Otherwise
    // fire, walk and the count of presses would carry over into the next life.
    hud->SetCharacterControlVisible(false);
    RunFrames(1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
    EXPECT_FALSE(Gameplay::Current->IsMoving);
    EXPECT_EQ(Gameplay::Current->PressedCount, 0);
    EXPECT_EQ(ground->anchoredPosition, home);
}

TEST_F(GameplayUiTest, GesturesDoWhatTheyMean) {
    struct Gesture {
        const char* name;
        std::function<void(Player&)> make;
        const char* result;
    };
    // Hides the controls and shows them again while the thumbs stay where they are.
    const auto dieAndReturn = [&] {
        for (const bool isAlive : {false, true}) {
            hud->SetCharacterControlVisible(isAlive);
            RunFrames(1);
        }
    };
    // A gesture is made with fresh thumbs, and afterwards the state is written out in words in a
    // fixed order: walks, fires, takes another weapon, turns. The expected text must keep to this
    // order and to the space after each part; an empty text means that nothing may happen. The
    // number after "turns" is the sum of the sideways moves, rounded.
    const Gesture gestures[] = {
        {"a small correction of the aim",
         [](Player& thumbs) {
             // 3 and 2 add up to 5: the view has no dead zone that would swallow a fine
             // correction.
             thumbs.Press("View");
             thumbs.Move({3, 0});
             thumbs.Move({2, 0});
         },
         "turns 5 "},
        {"a thumb that rests on the stick",
         [](Player& thumbs) {
             // A move of 5 stays within the dead zone of the stick, so a thumb at rest does not
             // make him walk.
             thumbs.Press("Walk");
             thumbs.Move({0, 5});
         },
         ""},
        {"a double tap on the view",
         [](Player& thumbs) {
             // Two short taps ask for the other weapon, while their small moves still turn the
             // view by 3 + 3.
             for (int i = 0; i < 2; ++i) {
                 thumbs.Press("View");
                 thumbs.Move({3, 0});
                 thumbs.Lift();
             }
         },
         "takes another weapon turns 6 "},
        {"a fast thumb that misses the fire button",
         [&](Player&) {
             // Two taps 15 pixels to the left of the button would be a double tap elsewhere on the
             // view. So close to the fire button they must not change the weapon in the middle of
             // a fight.
             const Rect button = Part<RectTransform>("Match/Hero/Fire Right")->ScreenRect();
             const Vec2 beside{button.xMin - 15, button.Center().y};
             for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp,
                                     RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
                 rawEvents.push_back({.kind = kind, .position = beside});
                 RunFrames(1, 1 / 60.f);
             }
         },
         ""},
        {"two quick swipes",
         [](Player& thumbs) {
             // The rhythm is that of the double tap, but moves of 300 make these swipes: they turn
             // the view by 600 together and leave the weapon alone.
             for (int i = 0; i < 2; ++i) {
                 thumbs.Press("View");
                 thumbs.Move({300, 0});
                 thumbs.Lift();
             }
         },
         "turns 600 "},
        {"a thumb that turns the view beside a palm",
         [](Player& thumbs) {
             // Both touches turn the view, 1 + 30, so a palm that came first does not shut out the
             // thumb.
             thumbs.Press("View", 1);
             thumbs.Move({1, 0}, 1);
             thumbs.Press("View", 0);
             thumbs.Move({30, 0}, 0);
         },
         "turns 31 "},
        {"a tap on fire that is shorter than a frame",
         [&](Player&) {
             // Finger down and finger up arrive within one frame. The press has to be held over
             // until that frame has run, or the shot would be lost.
             const auto place = Part<RectTransform>("Match/Hero/Fire Right")->ScreenRect().Center();
             for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp})
                 rawEvents.push_back({.kind = kind, .position = place});
             RunFrames(1);
         },
         "fires "},
        {"one of two fingers leaves the fire button",
         [](Player& thumbs) {
             // Lifting the first finger must not end the fire that the second one still holds.
             thumbs.Press("Fire Right", 0);
             thumbs.Press("Fire Right", 1);
             thumbs.Lift(0);
         },
         "fires "},
        {"one of two fingers leaves the stick",
         [](Player& thumbs) {
             // When the first finger leaves, the second takes over the stick, and its next small
             // move keeps him walking.
             thumbs.Press("Walk", 0);
             thumbs.Move({0, 200}, 0);
             thumbs.Press("Walk", 1);
             thumbs.Move({0, 100}, 1);
             thumbs.Lift(0);
             thumbs.Move({0, 1}, 1);
         },
         "walks "},
        {"a thumb stays on the stick through a death",
         [&](Player& thumbs) {
             // The stick lets go when the controls vanish. The next move of the thumb that stayed
             // down picks the walk up again.
             thumbs.Press("Walk");
             thumbs.Move({0, 200});
             dieAndReturn();
             thumbs.Move({0, 1});
         },
         "walks "},
        {"a thumb stays on the fire button through a death",
         [&](Player& thumbs) {
             // Unlike walking, firing does not resume by itself after the return; the thumb goes
             // on turning the view.
             thumbs.Press("Fire Right");
             dieAndReturn();
             thumbs.Move({4, 0});
         },
         "turns 4 "},
        {"both thumbs come before the match, when only one is allowed",
         [](Player& thumbs) {
             // While one touch is allowed the second press goes unheard. Later the first move of
             // that thumb takes the place of the press and turns nothing, so of 1 and 4 just the 4
             // arrives.
             Touches::allowsSeveral = false;
             thumbs.Press("Walk", 0);
             thumbs.Press("View", 1);
             Touches::allowsSeveral = true;
             thumbs.Move({0, 200}, 0);
             thumbs.Move({1, 0}, 1);
             thumbs.Move({4, 0}, 1);
         },
         "walks turns 4 "},
        {"a tap on the wheel, which chooses the first weapon",
         [](Player& thumbs) {
             // A move of 3 still counts as a tap, while the 60 of the next gesture make a flick
             // that chooses a weapon.
             thumbs.Press("Weapon Wheel");
             thumbs.Move({3, 0});
             thumbs.Lift();
         },
         ""},
        {"a flick on the wheel",
         [](Player& thumbs) {
             thumbs.Press("Weapon Wheel");
             thumbs.Move({60, 0});
             thumbs.Lift();
         },
         "takes another weapon "},
    };
    hud->SelectSlot(1, false);
    Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");

    float turned = 0;
    // The view and the fire button can both turn the camera, so they report into the same sum.
    for (const auto* area : {"Match/Hero/View", "Match/Hero/Fire Right"})
        Part<JoystickRotation>(area)->onDragCallback.Add({hud, [&](Vec2 way) { turned += way.x; }});
    for (const auto& [name, make, result] : gestures) {
        RunFrames(3);  // no tap is the second one of a pair
        turned = 0;
        Player thumbs;
        make(thumbs);
        std::string done;
        if (Gameplay::Current->IsMoving) done += "walks ";
        if (Gameplay::Current->FireButtonsHeld != 0) done += "fires ";
        if (Gameplay::Current->IsWaitChangeWeaponRespond) done += "takes another weapon ";
        if (turned != 0) done += "turns " + std::to_string(std::lround(turned)) + " ";
        EXPECT_EQ(done, result) << name;
        // A switch left unanswered would still be pending in the next gesture and show up in its
        // result.
        if (Gameplay::Current->IsWaitChangeWeaponRespond)
            Receive(NetworkKey::SwitchWeapon, R"({"T": -1992})");
    }
}

TEST_F(GameplayUiTest, ThePhoneTurnsTheViewAsFarAtEveryFrameRate) {
    UserSettingManager::Current->GyroMode = UserSettingData::GyroMode_AlwaysOn;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    // The left key takes the part of turning the phone. It is held for half a second, split into
    // the given number of frames, and then 1.5 s pass so that the view comes to rest before it is
    // measured.
    const auto turn = [](int frames) {
        const auto yaw = [] { return ToAngles(CameraFollowPlayer::Instance->object->Rotation()).y; };
        const float before = yaw();
        rawEvents.push_back({.kind = RawEvent::Kind::KeyDown, .key = Key::Left});
        RunFrames(frames, 0.5f / static_cast<float>(frames));
        rawEvents.push_back({.kind = RawEvent::Kind::KeyUp, .key = Key::Left});
        RunFrames(30, 0.05f);
        // Brings the difference into the range from -180 to 180: a turn from 350 to 10 gives -340,
        // which becomes 20.
        return std::remainder(yaw() - before, 360.0f);
    };
    const float way = turn(10);
    // Makes sure that there is a turn at all, since two results of zero would agree as well.
    EXPECT_GT(std::abs(way), 5);
    EXPECT_NEAR(turn(60), way, 0.5f);

    // With this sensitivity at zero the same key must leave the yaw as it was.
    UserSettingManager::Current->VerticalSensGyro = 0;  // around the vertical axis
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    EXPECT_NEAR(turn(10), 0, 0.5f);
}

TEST_F(GameplayUiTest, TheHeroStandsWhileTheConnectionIsMadeAnew) {
    player->RS = 4;
    Player thumbs;
    thumbs.Press("Walk", 0);
    thumbs.Move({0, 400}, 0);
    thumbs.Press("Fire Right", 1);
    RunFrames(3);
    EXPECT_GT(Length(hero->Velocity()), 1);

    ReconnectPopup::IsReconnecting = true;
    // Three frames let him come to a stop before his place is noted.
    RunFrames(3);
    const Vec3 place = hero->object->Position();
    RunFrames(3);
    // The thumbs leave while the connection is being made. These releases must not be missed, or
    // he would go on running and firing after the return.
    thumbs.Lift(0);
    thumbs.Lift(1);
    ReconnectPopup::IsReconnecting = false;
    RunFrames(3);
    EXPECT_NEAR(Length(hero->object->Position() - place), 0, 0.01f);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}

TEST_F(GameplayUiTest, TheHeroStandsWhileTheThumbRestsInTheMiddle) {
    player->RS = 4;
    const auto middle = Part<RectTransform>("Match/Hero/Joystick")->ScreenRect();
    Player thumb;
    thumb.Press("Walk");
    // The press lands in the middle of the Walk area. This brings the thumb to the centre of the
    // ring, from which the distances below count.
    thumb.Move(middle.Center() - Part<RectTransform>("Match/Hero/Walk")->ScreenRect().Center());
    const float tremor = middle.width / 16;
    // The moves add up, in sixteenths of the ring's width. 4 up makes him run; 3 back leaves 1,
    // and he stands; 0.5 aside makes about 1.1, still too little; 2 more make about 2.7, and he
    // runs.
    for (const auto& [way, runs] :
         {std::pair(Vec2{0, 4}, true), {Vec2{0, -3}, false}, {Vec2{0.5f, 0}, false}, {Vec2{2, 0}, true}}) {
        thumb.Move(way * tremor);
        RunFrames(10);
        EXPECT_EQ(Length(hero->Velocity()) > 1, runs) << way.x << " " << way.y;
    }
}

TEST_F(GameplayUiTest, KeysAreLetGoWithTheMouse) {
    Object::Create("keys")->Add<DesktopControls>();
    // Sends the key down and no key up, so a key counts as held until something else lets it go.
    const auto press = [](int key) {
        rawEvents.push_back({.kind = RawEvent::Kind::KeyDown, .key = key});
        RunFrames(1);
    };
    const auto stick = Part<VariableJoystick>("Match/Hero/Walk");
    press('w');
    press(Key::MouseLeft);
    EXPECT_EQ(stick->LastOutput(), Vec2(0, 1));
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 1);
    press(Key::Escape);
    EXPECT_FALSE(Gameplay::Current->IsMoving);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
    // The output points exactly to the right. Had 'w' still counted as held, the direction would
    // be slanted.
    press('d');
    EXPECT_EQ(stick->LastOutput(), Vec2(1, 0));
}

TEST_F(GameplayUiTest, TheWheelOpensWithTheWeaponInHand) {
    const auto mark = Part("Match/Hero/Weapon Wheel/Open/Slot1/Chosen");
    Player thumb;
    // The second round opens the wheel in a new life, where the weapon in hand has to be marked
    // again.
    for (int life = 0; life < 2; ++life) {
        thumb.Press("Weapon Wheel");
        RunFrames(3);
        EXPECT_TRUE(mark->IsActive()) << life;
        thumb.Lift();
        hud->BindLocalPlayer();
    }
}

TEST_F(GameplayUiTest, AllOfTheWheelIsSeenWhereverThePlayerHasPutIt) {
    const auto button = Part<RectTransform>("Match/Hero/Weapon Wheel");
    // Enlarged by a fifth, so that the opened wheel needs more room than usual.
    button->object->SetLocalScale({1.2f, 1.2f, 1});
    // One place is low at the right, one at the far left and one between them. The wheel opens
    // around the button and has to be shifted to fit the screen; one pixel is allowed for
    // rounding.
    for (const Vec2 corner : {Vec2{-80, 90}, {-1800, 690}, {-599, 352}}) {
        button->anchoredPosition = corner;
        Player thumb;
        thumb.Press("Weapon Wheel");
        RunFrames(3);
        const Rect wheel = Part<RectTransform>("Match/Hero/Weapon Wheel/Open")->ScreenRect();
        EXPECT_GT(std::min(wheel.xMin, wheel.yMin), -1) << corner.x;
        EXPECT_LT(wheel.XMax(), Screen::width + 1) << corner.x;
        EXPECT_LT(wheel.YMax(), Screen::height + 1) << corner.x;
    }
}

TEST(RadialSelectionTest, ChoosesByDirection) {
    // Most angles lie just beside a border. Sectors 0 to 2 share the upper half with 60 degrees
    // each, and the outer two reach 15 degrees further down: 194 is still sector 2 and 196 is 3,
    // while 344 is 5 and 346 is 0 again.
    const std::pair<float, int> sectors[] = {{0, 0},   {59, 0},  {90, 1},  {121, 2}, {194, 2},
                                             {196, 3}, {241, 4}, {301, 5}, {344, 5}, {346, 0}};
    for (const auto& [angle, sector] : sectors) {  // clockwise from the left
        // 57.29578 is the number of degrees in one radian.
        const float radians = angle / 57.29578f;
        const Vec2 way{-std::cos(radians) * 50, std::sin(radians) * 50};
        EXPECT_EQ(RadialSelection::SectorOf(way, 6), sector) << angle;
        // With four slots the upper three stay as they are and the whole lower part belongs to
        // slot 3, so 241, 301 and 344 give 3.
        EXPECT_EQ(RadialSelection::SectorOf(way, 4), std::min(sector, 3)) << angle;
    }
    // A way of no length has no direction, and the answer is sector 0.
    EXPECT_EQ(RadialSelection::SectorOf({}, 6), 0);
}
