/*
 * Drives the player's own hero through running, rolling, dashing, flying, blows, death and
 * respawn, and checks his state, place and looks after set spans of game time. The fixture fills
 * in the player's record first and then calls Enter, which builds the hero from his prefab and
 * spawns him at the origin. He faces along +x there, so many tests read forward motion from x.
 * Tests about what others get to see put MoveNotes in the server's place and count the movement
 * messages that the hero sends meanwhile.
 */
#include "engine/animation/rigs.h"
#include "engine/data/text.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/object/scene_file.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/match_state_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_entry.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "game/weapons/wing.h"
#include "tests/game/player/yard_test.h"

/// Notes what the server hears of a movement, and how many moments of it at once.
class MoveNotes : public ServerSubstitute {
public:
    bool HasHandler(int key) const override { return key == NetworkKey::MoveSamples; }
    void HandleRequest(int, const Any& request) override {
        const auto text = request.As<MoveSamplesRequest>()->SP;
        // Moments are joined by '_', so two separators mean three moments. The maximum is kept
        // over the whole test and never falls again.
        most = std::max(most, std::ranges::count(text, '_') + 1);
        // The fifth '&' field of a moment is the code of the deed, so a moment ending in "&403"
        // after four other fields counts under "403".
        for (const auto moment : Parts(text, '_')) ++deeds[std::string(Parts(moment, '&').at(4))];
        // The velocities are split in the same way; one that begins with '&' has an empty first
        // part and counts as a rest. An entry must not be empty, since front() reads its first
        // character.
        for (const auto motion : Parts(request.As<MoveSamplesRequest>()->V, '_'))
            rests += motion.front() == '&';
    }
    void ResetState() override {}

    std::ptrdiff_t most = 0;
    std::map<std::string, int> deeds;  // how often each was told
    int rests = 0;                     // moments without a velocity
};

COMPONENT(MoveNotes)

/// The hero of this device in an empty yard, with an SMG, a knife and wings.
class LocalPlayerTest : public YardTest {
protected:
    LocalPlayerTest() {
        player->TI = 1;
        player->RS = 4;
        player->RO = 8;
        player->AV->SAI = 100003;
        player->ScoreLastBattle->D = 3;  // before his program was started anew
        player->WE = {Item(3, 1), Item(28, 2), Item(62, 10)};
        // The index must stay that of the wings in the list above. The flight tests rest on these
        // numbers: a climb of 0.6 s at 3, then 8 forwards.
        player->WE[2]->ParameterWing = {
            {WingParamKey::Fly_Up_Speed_Y, 3.f},    {WingParamKey::Time_To_Reach_Max_Height, 0.6f},
            {WingParamKey::Fly_Forward_Speed, 6.f}, {WingParamKey::Fly_Forward_Speed_2, 8.f},
            {WingParamKey::Countdown_Time, 5.f},    {WingParamKey::Cooldown_Time, 3.f}};
        NetworkManager::WeaponFireStatsById = {{0, {}}};
        Enter();
    }

    // Builds and spawns a hero from what the player's record holds at that moment, so changes to
    // WE must come before it. The turn of 90 degrees makes +x his forwards and +z his left. The
    // half second at the end lets the spawn finish before a test looks at him.
    void Enter() {
        BuildFromFile("Gameplay/LocalPlayer.prefab", World::Scene());
        hero = World::Scene().Find("LocalPlayer")->Get<LocalPlayerController>();
        Gameplay::Current->LocalPlayer = hero;

        hero->SetMaxHp(100);
        hero->SpawnAsync("Lan", {}, {0, 90, 0});
        Run(0.5f);
    }

    // Counting begins with this call, so it must come before the movement that a test wants to
    // hear of.
    Ref<MoveNotes> TakeNotes() {
        const auto notes = session->object->Add<MoveNotes>();
        session->serverFake = notes;
        session->UseFakeServer = true;
        return notes;
    }

    // Here hp is the health that is left after the hit, not the loss, so Hit(0) kills. The damage
    // is given apart because a shield is worn down by it: 30 less 12 leaves 18.
    static PlayerHitNews Hit(int hp, int damage = 10) {
        PlayerHitNews hit;
        hit.HP = hp;
        hit.D = damage;
        return hit;
    }
    float Height() const { return hero->object->Position().y; }

    Ref<LocalPlayerController> hero;
};

TEST_F(LocalPlayerTest, ComesWithAllThatItWears) {
    ASSERT_EQ(hero->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(hero->Hp, 100);
    ASSERT_EQ(hero->Weapons.size(), 2u);
    EXPECT_EQ(hero->CurrentWeapon, hero->Weapons[0]);
    EXPECT_FALSE(hero->Weapons[1]->object->IsActive());
    EXPECT_TRUE(hero->HasWing);
    EXPECT_TRUE(hero->IsImmortal);
    // Longer than the protection after a spawn lasts.
    Run(6);
    EXPECT_FALSE(hero->IsImmortal);

    hero->ChangeWeapon(1, false);
    EXPECT_TRUE(hero->IsHoldingMeleeWeapon);
    EXPECT_FALSE(hero->CanFire()) << "while it is being drawn";
    Run(0.52f);
    EXPECT_TRUE(hero->CanFire());
}

TEST_F(LocalPlayerTest, BothWingsAreSeenFromBehindWhileAGunTurnsItsBack) {
    Run(2);
    const auto wing = hero->object->GetBelow<Wing>()->object;
    for (const char* half : {"WingLeft", "WingRight"}) {
        // Undoing the hero's own turn gives the wing's x axis as he sees it, so the way he faces
        // plays no part. More than 0.9 keeps it within about 26 degrees of his right.
        const Vec3 way = Inverse(hero->object->Rotation()) * wing->Find(half)->Rotation() * Vec3{1, 0, 0};
        EXPECT_GT(way.x, 0.9f) << half;
    }
}

TEST_F(LocalPlayerTest, RunsJumpsAndRollsWhereItLooks) {
    hero->SetMoveInput(0, 1);
    Run(1);
    EXPECT_NEAR(hero->Velocity().x, 4.8f, 0.01f) << "forwards it is faster";
    EXPECT_NEAR(hero->object->Position().z, 0, 0.01f);
    hero->SetMoveInput(-1, 0);
    Run(0.5f);
    // Sideways he makes 4, and forwards 1.2 times as much, the 4.8 above.
    EXPECT_NEAR(hero->Velocity().z, 4, 0.01f) << "to its left";

    // The stick still points left, so the roll goes along +z, at twice the sideways speed. It is
    // over within the 0.6 s that follow.
    hero->Spin();
    EXPECT_FALSE(hero->CanAct());
    Run(0.3f);
    EXPECT_NEAR(hero->Velocity().z, 8, 0.01f);
    Run(0.3f);
    EXPECT_FALSE(hero->IsSpinning);

    hero->StopMoveInput();
    Run(0.5f);
    EXPECT_EQ(hero->Velocity(), Vec3());
    hero->Jump();
    Run(0.3f);
    EXPECT_GT(Height(), 0.5f);
    Run(1);
    EXPECT_TRUE(hero->CanAct());
}

TEST_F(LocalPlayerTest, RollsForwardsOutOfAStand) {
    // The half second lets him come to rest, so that the roll has no stick and no motion to follow
    // and must take the way he faces. The last second ends the roll before the next case.
    const auto expectForwards = [&] {
        Run(0.5f);
        hero->Spin();
        Run(0.3f);
        EXPECT_NEAR(hero->Velocity().x, 8, 0.01f);
        Run(1);
    };
    // The near face of this wall is at z = 1, so he is pressed against it when the stick is let
    // go.
    AddBox({0, 1, 1.5f}, {50, 2, 1});
    hero->SetMoveInput(-1, 0);
    Run(1);  // along to the wall at its left
    hero->StopMoveInput();
    expectForwards();

    // The stick is not let go in this case: he dies with it pushed to the right, and that old
    // direction must not steer the first roll of his next life.
    hero->SetMoveInput(1, 0);
    Run(0.5f);
    hero->TakeHit(Hit(0), nullptr, true);
    Run(3);
    hero->Respawn("Lan", {}, {0, 90, 0});
    expectForwards();
}

TEST_F(LocalPlayerTest, HasLegsThatGoAsItDoes) {
    AddBox({3, 1, 0}, {1, 2, 50});
    const auto& animator = *hero->object->GetBelow<ModelAnimator>();
    const auto run = [&](Vec2 stick) {
        hero->SetMoveInput(stick.x, stick.y);
        // The stick is fed by hand here, so the flag that says he wants to move is set by hand
        // too.
        Gameplay::Current->IsMoving = true;
        Run(1);
    };
    run({-0.6f, 0.8f});  // along the wall before it
    EXPECT_EQ(animator.Current(0), "Run");
    // The wall takes the forward 0.8 of the stick and leaves the 0.6 to the left. The legs go by
    // the motion that remains: wholly to the left, at about 0.6 * 1.2 = 0.72.
    EXPECT_NEAR(animator.Get("Move_X"), -1, 0.01f);
    EXPECT_NEAR(animator.Get("Parameter_Move_Speed"), 0.6f * 1.2f, 0.1f);
    // Straight at the wall nothing of the motion remains, so the legs must rest although IsMoving
    // is still true.
    run({0, 1});
    EXPECT_EQ(animator.Current(0), "Idle") << "nobody runs on the spot";
    run({0, -1});
    EXPECT_EQ(animator.Current(0), "Run");
    EXPECT_NEAR(animator.Get("Move_Z"), -1, 0.01f);
}

TEST_F(LocalPlayerTest, JumpsNoFartherOutOfARoll) {
    hero->SetMoveInput(0, 1);
    Run(0.5f);
    hero->Spin();
    while (hero->IsSpinning) Run(0.02f);
    // This comes at most one short frame after the roll has ended, when its speed of 8 could still
    // be carried into the air. The jump must go at the running speed of 4.8 instead.
    hero->Jump();
    Run(0.3f);
    EXPECT_GT(Height(), 0.5f);
    EXPECT_NEAR(hero->Velocity().x, 4.8f, 0.01f);
}

// Its speed follows what it does, also while the stick rests in one place.
TEST_F(LocalPlayerTest, RunsSlowerWhileItShootsOrFlies) {
    RemoteConfigManager::Config->SRWRASD = 0.5f;
    hero->SetMoveInput(0, 1);
    Gameplay::Current->FireButtonsHeld = 1;
    Run(0.5f);
    // The half applies to the plain speed: 4 * 0.5 = 2. Were the forward bonus kept while
    // shooting, it would be 2.4.
    EXPECT_NEAR(hero->Velocity().x, 2, 0.01f);
    Gameplay::Current->FireButtonsHeld = 0;
    Run(0.5f);
    EXPECT_NEAR(hero->Velocity().x, 4.8f, 0.01f);
    hero->StartFly();
    Run(1);
    hero->FlyDown();
    Run(2.5f);
    // The stick was set once at the start, so the running speed has to come back after the landing
    // without new input.
    EXPECT_NEAR(hero->Velocity().x, 4.8f, 0.01f);
}

TEST_F(LocalPlayerTest, TellsNoHeapOfOldPlacesAfterAnOutage) {
    const auto notes = TakeNotes();
    // Turns the hero a little in each frame, so that there is always something new to tell. Fifty
    // frames make one second.
    const auto lookAround = [&](int frames) {
        for (; frames > 0; --frames) {
            hero->SetLookAngles(0, static_cast<float>(frames), 0);
            Run(0.02f);
        }
    };
    hero->SetMoveInput(0, 1);
    lookAround(50);
    // Must be read before the outage, as the notes keep only the highest count.
    const auto usual = notes->most;
    EXPECT_GT(usual, 0);
    ReconnectPopup::IsReconnecting = true;
    // Ten seconds without a connection. If these moments were kept, the first message afterwards
    // would hold far more of them than usual.
    lookAround(500);
    ReconnectPopup::IsReconnecting = false;
    lookAround(50);
    EXPECT_LE(notes->most, usual + 1);
}

TEST_F(LocalPlayerTest, TellsHowItTurnsAlsoWhenTheThumbHasLeftTheScreen) {
    const auto notes = TakeNotes();
    for (int i = 0; i < 15; ++i) {
        // Two degrees a frame for 0.3 s with the stick untouched, so turning is the only thing
        // there is to tell.
        hero->SetLookAngles(0, static_cast<float>(2 * i), 0);
        Run(0.02f);
    }
    EXPECT_GE(notes->deeds["0"], 4);
}

TEST_F(LocalPlayerTest, DashesStraightToTheirEnd) {
    RemoteConfigManager::Config->EFBCG = false;
    hero->UseTransferSkill();
    Run(1);
    EXPECT_NEAR(hero->object->Position().x, 7.5f, 0.4f);
    EXPECT_EQ(hero->Velocity(), Vec3());
    // Back to the origin, because the next way is read from the absolute position.
    hero->Teleport({});
    hero->UseKnifeSkill();
    Run(1.2f);
    EXPECT_NEAR(hero->object->Position().x, 3 * 8 * 0.5f, 0.6f);
}

TEST_F(LocalPlayerTest, DashesNoFartherWhenThePhoneIsHeldUp) {
    RemoteConfigManager::Config->EFBCG = false;
    // Puts one long frame at moments 0.04 s apart, from the start of the dash to about its end,
    // since an overshoot may show only where that frame falls across the end.
    for (float moment = 0; moment < 1.1f; moment += 0.04f) {
        const auto expectWay = [&](float metres) {
            Run(moment);
            // One single frame of a quarter of a second. Speed times frame time must be cut off at
            // the end of the dash, or he would land beyond the mark.
            RunFrames(1, 0.25f);
            Run(1.2f);
            EXPECT_NEAR(hero->object->Position().x, metres, 0.1f) << "after " << moment;
            hero->Teleport({});
        };
        hero->UseTransferSkill();
        expectWay(7.5f);
        hero->UseKnifeSkill();
        expectWay(3 * 8 * 0.5f);
    }
}

TEST_F(LocalPlayerTest, RollsNoFartherWhenThePhoneIsHeldUp) {
    for (float moment = 0; moment < 0.6f; moment += 0.04f) {
        hero->Spin();
        Run(moment);
        // At the roll's speed of 8 this one frame could carry him 3.2 metres, nearly the whole way
        // of 3.4, if the end of the roll did not cut it short.
        RunFrames(1, 0.4f);
        Run(1);
        EXPECT_NEAR(hero->object->Position().x, 3.4f, 0.5f) << "after " << moment;
        hero->Teleport({});
    }
}

TEST_F(LocalPlayerTest, RunsOnOutOfARollAtAnyFrameRate) {
    hero->SetMoveInput(0, 1);
    Run(0.5f);
    for (const float framesInASecond : {27.f, 54.f, 61.f, 64.f}) {
        hero->Spin();
        // The 0.8 s outlast the roll, so the frame in which it hands over to the run is among
        // those checked. The limit of 4.7 lies just below the running speed of 4.8; a single frame
        // at rest between the two would fail.
        for (float passed = 0; passed < 0.8f; passed += 1 / framesInASecond) {
            RunFrames(1, 1 / framesInASecond);
            EXPECT_GT(hero->Velocity().x, 4.7f) << framesInASecond << ", after " << passed;
        }
    }
}

// Whoever sees it begin anew with each moment never sees its trail.
TEST_F(LocalPlayerTest, TellsOnceThatADashBegins) {
    const auto notes = TakeNotes();
    hero->UseKnifeSkill();
    Run(1.2f);
    // The first and last codes may come once only, while the one between them is repeated as long
    // as the dash goes on.
    EXPECT_EQ(notes->deeds["403"], 1);
    EXPECT_GT(notes->deeds["404"], 1);
    EXPECT_EQ(notes->deeds["405"], 1);
}

TEST_F(LocalPlayerTest, StopsAmidADashWhenItDiesOrTheMatchEnds) {
    hero->UseKnifeSkill();
    Run(0.7f);
    const float place = hero->object->Position().x;
    // Makes sure that he is under way: the whole dash would be 12 metres long.
    EXPECT_GT(place, 3);
    const auto aim = hero->object->GetBelow<AimRig>();
    hero->TakeHit(Hit(0), nullptr, true);
    Run(1);
    EXPECT_NEAR(hero->object->Position().x, place, 0.5f);
    EXPECT_EQ(aim->weight, 0) << "the dead look at nothing";

    hero->Respawn("Lan", {}, {0, 90, 0});
    EXPECT_EQ(aim->weight, 1);
    hero->UseKnifeSkill();
    Run(0.7f);
    const auto lane = hero->GetIndicator(AimIndicators::Transfer);
    lane->SetActive(true);  // a finger still aims
    // The state is set before the event is raised, so that whoever hears the event finds the match
    // already over.
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    Run(1);
    EXPECT_FALSE(lane->IsActive());
    // The same place as in the first half, since this dash also began at the origin and ran for
    // 0.7 s.
    EXPECT_NEAR(hero->object->Position().x, place, 0.5f);
    EXPECT_EQ(aim->weight, 0) << "he poses";
}

TEST_F(LocalPlayerTest, FliesAsFarAsItIsThrownAlsoOutOfADash) {
    hero->UseKnifeSkill();
    Run(0.6f);
    const float place = hero->object->Position().x;
    // The blast is one metre before him, so it must throw him back against the way of the dash. If
    // the dash went on, the velocity along x would stay positive.
    hero->PushBackByShockWave(true, {place + 1, 0, 0}, 5);
    Run(0.6f);
    EXPECT_FALSE(hero->IsDashing);
    EXPECT_TRUE(hero->IsFalling());
    EXPECT_LT(hero->Velocity().x, -3);
}

// The wings may open between the press and the server's answer.
TEST_F(LocalPlayerTest, ADashEndsAFlight) {
    hero->StartFly();
    Run(0.3f);
    // At 0.3 s he is still climbing. The skill has to end the flight at once, before another frame
    // runs.
    hero->UseTransferSkill();
    EXPECT_TRUE(hero->IsFalling());
    Run(1);
    EXPECT_TRUE(hero->IsGrounded());
}

TEST_F(LocalPlayerTest, ARainOfArrowsEndsAlsoWithAnEmptyBow) {
    constexpr int bow = 43;
    BuildFromFile("Gameplay/CameraRig.prefab", World::Scene());
    // The old hero must be gone first, because Enter looks up the new one by name.
    hero->object->DestroyNow();
    player->WE = {Item(bow, 1)};
    Enter();
    EXPECT_EQ(hero->CurrentWeapon->Ammo, 0);
    const auto rain = Share(SkillRecord{.SID = static_cast<int>(SkillType::Rain_Of_Arrow)});
    // The skill is looked up by its id, so the entry has to stand under the id of the record that
    // is used below.
    GameData::SkillData[rain->SID] =
        Share(SkillDatabase{.LevelInfo = {{.Stats = {{SkillStatKey::Energy, 3.f}}}}});
    hero->UseSkill(rain);
    // The skill holds him from the first moment although there is no arrow to shoot, so its end
    // must not depend on a shot.
    EXPECT_TRUE(hero->IsDashing);
    Run(1);
    EXPECT_FALSE(hero->IsDashing) << "it could do nothing more in this life";
}

TEST_F(LocalPlayerTest, AShieldTakesTheDamageOfEnemiesFirst) {
    hero->ApplyBuff(BuffType::Buff_Shield, 30);
    // The last argument says whether an enemy struck. With false, neither shield nor health is
    // touched and the call reports no death.
    EXPECT_FALSE(hero->TakeHit(Hit(100, 12), nullptr, false));
    EXPECT_EQ(hero->ShieldHp, 30) << "team mates do no harm";
    hero->TakeHit(Hit(100, 12), nullptr, true);
    EXPECT_EQ(hero->ShieldHp, 18);
    EXPECT_TRUE(hero->IsImmortal);
    // The shield has 18 left and the blow is 20, so it breaks and its buff goes with it.
    hero->TakeHit(Hit(100, 20), nullptr, true);
    EXPECT_EQ(hero->MaxShieldHp, -1);
    EXPECT_FALSE(hero->HasBuff(BuffType::Buff_Shield));

    hero->TakeHit(Hit(60), nullptr, true);
    EXPECT_EQ(hero->Hp, 60);
    // Protection outlasted the blows that the shield took; the one that lowers his health ends it.
    EXPECT_FALSE(hero->IsImmortal);
    hero->HealBySkill(140);
    // 60 + 140 would be 200, but the health stops at its maximum.
    EXPECT_EQ(hero->Hp, 100);
}

TEST_F(LocalPlayerTest, DiesAndComesBack) {
    // A fall that leaves him 40 does not kill, so the answer is false; the deadly hit below
    // answers true. Once he is dead, further hits and falls answer false and do not change how he
    // died.
    EXPECT_FALSE(hero->TakeFallDamage(40));
    EXPECT_TRUE(hero->TakeHit(Hit(-5), nullptr, true));
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Die_By_Shoot);
    EXPECT_FALSE(hero->TakeHit(Hit(0), nullptr, true));
    EXPECT_FALSE(hero->TakeFallDamage(-1));
    // Neither the stick nor a blast may move a dead hero, so x has to stay at 0.
    hero->SetMoveInput(0, 1);
    hero->PushBackByShockWave(true, {-1, 0, 0}, 5);
    hero->PushBackByExplosion({-1, 0, 0}, true);
    Run(1);
    EXPECT_TRUE(hero->object->IsActive()) << "its fall is seen";
    EXPECT_NEAR(hero->object->Position().x, 0, 0.01f);
    Run(1.1f);
    EXPECT_FALSE(hero->object->IsActive());

    hero->Respawn("Lan", {5, 0, 5}, {0, 180, 0});
    Run(0.1f);
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(hero->Hp, 100);
    // Three deaths from the record that the fixture filled in, and this one: 3 + 1 = 4.
    EXPECT_EQ(hero->deathCount, 4);
    hero->SetMoveInput(0, 1);
    Run(1);
    // Turned by 180 degrees he runs towards -z. From z = 5, a second at up to 4.8 brings him close
    // to 0.
    EXPECT_LT(hero->object->Position().z, 1);
}

TEST_F(LocalPlayerTest, DiesOnceForWhatTheServerHasCountedMeanwhile) {
    session->PlayersInRoom["Lan"] = player;
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    Gameplay::Current->LocalPlayer = hero;
    Gameplay::Current->AddPlayer("Lan", hero, 1);
    PlayerEntry::Instance->CompleteReconnect(true, {});
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
    // The count goes from 3 to 5, two deaths more than he knows of, yet he falls only once. After
    // the respawn the same 5 must not kill him again.
    player->ScoreLastBattle->D = 5;
    PlayerEntry::Instance->CompleteReconnect(true, {});
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Die_By_Falling);
    hero->Respawn("Lan", {}, {});
    PlayerEntry::Instance->CompleteReconnect(true, {});
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
}

TEST_F(LocalPlayerTest, DoesNotShineAsIfItWereSafeWhenItComesBackIntoAMatch) {
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    Gameplay::Current->AddPlayer("Lan", hero, 1);
    // Protected comes first, so that the second message has something to take away.
    for (const bool isSafe : {true, false}) {
        Receive(NetworkKey::MatchState, Join(R"({"Fighters":[{"Name":"Lan","Health":40,"IsProtected":)",
                                             isSafe ? "true" : "false", "}]}"));
        EXPECT_EQ(hero->IsImmortal, isSafe);
        EXPECT_EQ(hero->Hp, 40);
    }
}

TEST_F(LocalPlayerTest, HasTheTimeOfTheMatchAlsoWhenItCameBeforeTheStart) {
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    Gameplay::Current->State = GameplayState::Playing;
    // The message bears the server's present time, so nothing of the 200 seconds has passed yet.
    Receive(NetworkKey::MatchTime,
            Join(R"({"TimeMatch":200,"T":")", NetworkManager::GetServerTime().ToIso(), R"("})"));
    EXPECT_NEAR(Gameplay::Current->TimeLeft, 200, 1);
}

TEST_F(LocalPlayerTest, AnExplosionThrowsItsBody) {
    const auto killer = hero;  // anybody who holds a rocket launcher
    killer->Weapons[0]->subItemType = SubItemType::Rpg;
    auto hit = Hit(0);
    // The hit names the weapon by its id, which ties it to the launcher made above.
    hit.SI = killer->Weapons[0]->Item->SIID;
    const auto head = hero->object->GetBelow<Ragdoll>()->parts[2];
    hit.SP = "-9/0/0";  // too far to throw it
    hero->ApplyBuff(BuffType::Debuff_Poison, 0);
    hero->TakeHit(hit, killer, true);
    Run(2.5f);
    EXPECT_LT(Length(Level(head->object->Position())), 1.2f) << "it falls where it stood";
    hero->Respawn("Lan", {}, {});
    EXPECT_FALSE(hero->HasBuff(BuffType::Debuff_Poison));
    Run(0.5f);

    hit.SP = "-1/0/0";
    // This blast is only one metre away on the -x side, so the body must be thrown towards +x and
    // still lie there after 2.5 s.
    hero->TakeHit(hit, killer, true);
    Run(2.5f);
    EXPECT_TRUE(hero->object->IsActive());
    EXPECT_LT(head->object->Position().y, 0.7f);
    EXPECT_GT(head->object->Position().x, 0.2f);
    hero->object->GetBelow<ModelAnimator>()->isSeen = false;  // his killer was
    hero->Respawn("Lan", {}, {});
    // One short frame is all he gets. The head lay below 0.7 and must be above 0.8 again, even
    // though the animator was told that nobody sees it.
    Run(0.02f);
    EXPECT_GT(head->object->Position().y, 0.8f) << "from the first picture on";
}

TEST_F(LocalPlayerTest, FliesUntilABlowEndsItForAMoment) {
    hero->StartFly();
    Run(0.3f);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Fly_Up);
    Run(0.6f);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Fly_Forward);
    // The second forward speed of the fixture's wings, 8 and not 6, reached without any stick.
    EXPECT_NEAR(hero->Velocity().x, 8, 0.01f);
    const auto wind = hero->object->Find("Effects/Fly");
    EXPECT_TRUE(wind->IsActive());
    const float height = Height();
    EXPECT_GT(height, 1);

    hero->TakeHit(Hit(90), nullptr, true);
    // The blow drops him for a moment: after 0.3 s he is lower, after 0.6 s he flies again.
    // Another blow right after that is ignored, or repeated hits could hold him down.
    hero->PushBackByShockWave(true, {}, 1);
    Run(0.3f);
    EXPECT_LT(Height(), height - 0.2f);
    Run(0.3f);
    EXPECT_EQ(hero->Mode(), MovementMode::Flying);
    hero->PushBackByShockWave(true, {}, 1);
    EXPECT_EQ(hero->Mode(), MovementMode::Flying) << "not again so soon";

    hero->EndFly();  // its time is up
    EXPECT_FALSE(wind->IsActive());
    Run(2);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Idle);
    EXPECT_TRUE(hero->IsGrounded());
}

TEST_F(LocalPlayerTest, RisesAlsoWhenItTakesOffJustBeforeItLands) {
    for (const bool landsSoon : {true, false}) {
        hero->object->SetPosition({0, 3, 0});
        while (Height() > (landsSoon ? 0.4f : 1.5f)) Run(0.02f);
        // Near the ground he climbs first: 0.4 and 3 * 0.6 = 1.8 make about 2.2, above the 1.5
        // that is checked. From 1.5 he goes straight forwards and gains no height.
        hero->StartFly();
        EXPECT_EQ(hero->CurrentFlyState, landsSoon ? FlyState::Fly_Up : FlyState::Fly_Forward);
        Run(1);
        EXPECT_EQ(Height() > 1.5f, landsSoon);
        hero->EndFly();
        Run(2);
    }
}

TEST_F(LocalPlayerTest, LiesDownOnTheAirAndRisesToShootWithoutALeap) {
    const auto& body = hero->animationController->object;
    float farthest = 0;
    // Keeps the longest way that the body has moved against the hero in one frame, over the whole
    // test, so a leap at any change of pose is caught by the check at the end.
    const auto watch = [&](float seconds) {
        for (float left = seconds; left > 0; left -= 0.02f) {
            const Vec3 before = body->LocalPosition();
            Run(0.02f);
            farthest = std::max(farthest, Length(body->LocalPosition() - before));
        }
    };
    hero->StartFly();
    watch(1);
    EXPECT_LT(body->LocalPosition().z, -0.4f);
    Gameplay::Current->FireButtonsHeld = 1;
    watch(0.3f);
    // Back from beyond -0.4 within 15 frames: about 0.03 a frame if spread evenly, well below the
    // 0.1 that counts as a leap.
    EXPECT_NEAR(body->LocalPosition().z, 0, 0.01f);
    Gameplay::Current->FireButtonsHeld = 0;
    watch(0.3f);
    hero->EndFly();
    watch(0.3f);
    EXPECT_LT(farthest, 0.1f);
}

TEST_F(LocalPlayerTest, DoesNotLieAslantWhenItDiesInATurnOfItsFlight) {
    const auto& body = hero->animationController->object;
    hero->StartFly();
    Run(1);
    body->SetLocalRotation(FromAngles({0, 0, 40}));  // as the camera leads it
    // Kills him in mid-air while the body is still aslant.
    hero->TakeFallDamage(0);
    Run(0.5f);
    // More than 0.99 means within about 8 degrees of upright, so the tilt of 40 has to be gone.
    EXPECT_GT((body->Rotation() * Vec3{0, 1, 0}).y, 0.99f);
}

TEST_F(LocalPlayerTest, HoldsTheWeaponThatItTakesInADeepFall) {
    hero->object->SetPosition({0, 15, 0});
    Run(0.3f);
    EXPECT_FALSE(hero->RightHandPoint->IsActive());
    // He is still high in the air, where the hand was just seen empty; taking a weapon has to show
    // it again before he lands.
    hero->ChangeWeapon(1, false);
    Run(0.1f);
    EXPECT_TRUE(hero->RightHandPoint->IsActive());
}

TEST_F(LocalPlayerTest, HoldsTheWeaponWithWhichItShootsOnTheWayDown) {
    hero->StartFly();
    Run(1);
    hero->FlyDown();
    Run(0.1f);
    EXPECT_FALSE(hero->RightHandPoint->IsActive());
    // Shooting shows the weapon without ending the descent, and letting go hides it again, so the
    // hand follows the trigger and not the flight state alone.
    Gameplay::Current->FireButtonsHeld = 1;
    Run(0.1f);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Fly_Down);
    EXPECT_TRUE(hero->RightHandPoint->IsActive());
    Gameplay::Current->FireButtonsHeld = 0;
    Run(0.1f);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Fly_Down);
    EXPECT_FALSE(hero->RightHandPoint->IsActive());
}

TEST_F(LocalPlayerTest, TellsHowFastABlastThrowsItOffItsFeet) {
    Run(1);
    const auto notes = TakeNotes();
    hero->PushBackByExplosion({-1, 0, 0}, false);
    Run(0.5f);
    // Proves that moments were told at all; otherwise silence would also leave the count of rests
    // at 0.
    EXPECT_GT(notes->deeds["0"], 5);
    EXPECT_EQ(notes->rests, 0) << "others would see him fly by fits and starts";
}

TEST_F(LocalPlayerTest, IsSeenToRestAfterAFlightOutOfABlast) {
    hero->SetMoveInput(0, 1);
    Run(0.3f);
    hero->PushBackByExplosion({-1, 0, 0}, false);
    Run(0.1f);
    // Takes off while the blast still throws him. What is left of that push must not come back as
    // motion once he has landed and stands still.
    hero->StartFly();
    Run(1);
    hero->FlyDown();
    Run(2.5f);
    hero->StopMoveInput();
    Run(0.5f);
    EXPECT_EQ(hero->Velocity(), Vec3());
    EXPECT_FALSE(hero->IsMoving()) << "others would see him run on the spot";
}

TEST_F(LocalPlayerTest, ComesDownWhenTheMatchEnds) {
    hero->StartFly();
    Run(0.9f);
    hero->TakeHit(Hit(90), nullptr, true);
    // The blow interrupts the flight, which would go on again within 0.6 s. The match ends before
    // that, and the flight must not resume afterwards.
    hero->PushBackByShockWave(true, {}, 1);
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    EXPECT_EQ(hero->CurrentFlyState, FlyState::Idle);
    Run(3);
    EXPECT_NEAR(Height(), 0, 0.01f);
}

TEST_F(LocalPlayerTest, PosesWithoutWhatTheFightHasLeftOnIt) {
    // Ended before the materials are read, so that the look to compare with is the one without
    // protection.
    hero->EndSpawnProtection();
    const auto skin = hero->object->GetBelow<SkinnedMeshRenderer>();
    const auto whole = skin->Materials();
    const auto& effects = *hero->object->GetBelow<PlayerEffects>();
    hero->StartFly();
    Run(0.9f);
    EXPECT_TRUE(effects.flyFx->IsActive());
    hero->ApplyBuff(BuffType::Debuff_Poison, 0);
    hero->SetLatent(true, false);
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    EXPECT_EQ(skin->Materials(), whole) << "it was hidden";
    EXPECT_FALSE(hero->HasBuff(BuffType::Debuff_Poison)) << "it would go on hissing";
    EXPECT_FALSE(effects.flyFx->IsActive());
    EXPECT_FALSE(effects.poisonFx->IsActive());
}

TEST_F(LocalPlayerTest, IsSeenToFallAlsoWhenItWasHidden) {
    hero->EndSpawnProtection();
    const auto skin = hero->object->GetBelow<SkinnedMeshRenderer>();
    const auto whole = skin->Materials();
    hero->SetLatent(true, false);
    EXPECT_NE(skin->Materials(), whole);
    // The materials are compared without running a frame, so his death itself has to make him
    // visible.
    hero->TakeFallDamage(0);
    EXPECT_EQ(skin->Materials(), whole);
}

TEST_F(LocalPlayerTest, ExplosionsThrowItFartherInAJump) {
    // Watches for two seconds and gives the greatest height. That is also long enough for him to
    // come down before the next blast.
    const auto peak = [this] {
        float highest = 0;
        for (int i = 0; i < 100; ++i) {
            Run(0.02f);
            highest = std::max(highest, Height());
        }
        return highest;
    };
    hero->PushBackByExplosion({-1, 0.5f, 0}, false);  // beside it, too high to lift it
    EXPECT_NEAR(peak(), 0, 0.01f);
    hero->PushBackByExplosion({-1, 0, 0}, false);
    const float standing = peak();
    EXPECT_GT(standing, 0.8f);
    hero->Jump();
    Run(0.1f);
    hero->PushBackByExplosion({-1, 0, 0}, false);
    // The jump is only 0.1 s old when the same blast hits, yet it must carry him more than twice
    // as high as from a stand.
    EXPECT_GT(peak(), 2 * standing);
}
