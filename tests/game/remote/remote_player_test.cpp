/*
 * Feeds the controller of a remote player with movement texts and server messages, lets time pass
 * and checks her place, pose, weapon, health and sounds. RemotePlayerTest builds Ann; Message
 * writes her moments as text, Tell and Do hand them over, and Enter brings her to life first.
 * Tests with server messages call BeginMatch before Receive, so that somebody listens, and
 * AddPlayer so that the match knows her. The last part sends samples over simulated lines and
 * measures how smoothly and how late she follows.
 */
#include "engine/animation/model_animator.h"
#include "engine/content/content.h"
#include "engine/data/lookup.h"
#include "engine/data/random.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/object/scene_file.h"
#include "engine/physics/body.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/match_state_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/match_timer.h"
#include "game/match/player_entry.h"
#include "game/match/skill_objects.h"
#include "game/player/move_samples.h"
#include "game/player/player_body.h"
#include "game/remote/remote_player_controller.h"
#include "game/weapons/bullet.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/explosion_ults.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"
#include "tests/game/player/yard_test.h"
#include "tests/game/remote/slow_line.h"

/// Ann, an assassin of the other team, as the player's device shows her: in an empty yard, with an SMG, a
/// knife and wings.
class RemotePlayerTest : public YardTest {
protected:
    RemotePlayerTest() {
        // Ann's team is 2, so to this device she is an enemy.
        Gameplay::Current->LocalTeamId = 1;
        // The times in Moment count from this value.
        Gameplay::Current->MatchClock = 60;
        // Her record has to be in the room before her first message, as it says what she wears.
        // Tests that change her weapons do so before Enter.
        const auto data = session->PlayersInRoom["Ann"] = Share<CharacterRecord>();
        data->N = "Ann";
        data->CID = static_cast<std::uint8_t>(ClassType::Assassin);
        data->TI = 2;
        data->HP = 100;
        data->AV->SAI = 100005;
        // Slots 1 and 2 become her weapons 0 and 1; the wings in slot 10 are not counted among
        // them.
        data->WE = {Item(3, 1), Item(28, 2), Item(62, 10)};
        // The range of hiding for one who is found hidden already, since "0&0&True" carries no
        // range, unlike "400&10".
        GameData::SkillData[static_cast<int>(SkillType::Latent)] =
            Share(SkillDatabase{.LevelInfo = {{.Stats = {{SkillStatKey::Radius, 6.f}}}}});
        BuildFromFile("Gameplay/RemotePlayer.prefab", World::Scene());
        ann = World::Scene().Find("RemotePlayer")->Get<RemotePlayerController>();
    }

    /// What her device says of one moment, some time after the 60th second.
    struct Moment {
        float second = 0;
        Vec3 place{};
        float yaw = 0;
        std::string velocity = "";
        // Key 0 is followed by the number of the weapon in hand and by whether she hides. This
        // plain state also puts right what was missed, such as the end of a flight, a skill or a
        // weapon change.
        std::string deed = "0&0&False";
        int deaths = 0;
    };
    static Shared<OtherPlayerMovedNews> Message(const std::vector<Moment>& moments) {
        const auto message = Share<OtherPlayerMovedNews>();
        message->N = "Ann";
        for (const auto& moment : moments) {
            // A separator goes before an entry unless it is the first, so the three texts keep the
            // same number of entries.
            for (auto* text : {&message->SP, &message->R, &message->V}) *text += text->empty() ? "" : "_";
            // Place, time, deaths, team and deed. A plain moment at second 1 and place (3, 0, 2)
            // gives "3/0/2&61&0&2&0&0&False".
            message->SP += Join(CommonUtils::ParseVector3ToString(moment.place), "&",
                                CommonUtils::FormatFloat(60 + moment.second), "&",
                                std::to_string(moment.deaths), "&2&", moment.deed);
            message->R += Join("0/", CommonUtils::FormatFloat(moment.yaw), "/0");
            // An empty velocity is what MoveSamples writes for a sample without one. The point she
            // aims at is the same in all messages.
            message->V += moment.velocity + "&0/1/5";
        }
        return message;
    }
    void Tell(const std::vector<Moment>& moments) { ann->EnqueueMoveSamples(Message(moments), false); }
    // The deed is told for the 60th second, which is reached already when she enters, and takes
    // effect within the call. Tests can check it without running frames.
    void Do(const std::string& deed) { Tell({{.deed = deed}}); }
    void Enter() {
        ann->ReceiveMoveData(Message({{}}));
        // Her prefab, look and weapons are loaded meanwhile; the assertion shows at once when that
        // was not enough.
        Run(0.5f);
        ASSERT_EQ(ann->LifeState, PlayerLifeState::Alive);
    }

    /// With all that carries it on.
    void BeginMatch() {
        // The team is set before the match objects are built.
        player->TI = 1;
        BuildFromFile("Gameplay/Match.prefab", World::Scene());
        World::Scene().GetBelow<MatchTimer>()->SetEnabled(false);  // there is no server
    }

    // Hides the Run of YardTest. With the timer off nobody else moves the match clock, so it
    // advances here in the same steps as the frames; in one leap, her samples would seem old.
    static void Run(float seconds) {
        for (long i = std::lround(seconds * 50); i > 0; --i) {
            Gameplay::Current->MatchClock += 0.02f;
            RunFrames(1, 0.02f);
        }
    }
    static PlayerHitNews Hit(int hp, int damage = 10) {
        PlayerHitNews hit;
        hit.HP = hp;
        hit.D = damage;
        return hit;
    }
    Vec3 Place() const { return ann->object->Position(); }
    float Yaw() const { return ToAngles(ann->object->Rotation()).y; }

    Ref<RemotePlayerController> ann;
};

TEST_F(RemotePlayerTest, ComesWithAllThatSheWears) {
    ann->ReceiveMoveData(Message({{.place = {3, 0, 2}, .yaw = 90}}));
    EXPECT_FALSE(ann->object->IsActive()) << "nobody sees how she is put together";
    Run(0.5f);
    EXPECT_TRUE(ann->object->IsActive());
    EXPECT_EQ(Place(), Vec3(3, 0, 2));
    EXPECT_NEAR(Yaw(), 90, 0.1f);
    EXPECT_EQ(ann->Hp, 100);
    ASSERT_EQ(ann->Weapons.size(), 2u);
    EXPECT_TRUE(ann->Weapons[0]->object->IsActive());
    EXPECT_TRUE(ann->HasWing);
    // She is protected when she enters, and no longer after six more seconds.
    EXPECT_TRUE(ann->IsImmortal);
    Run(6);
    EXPECT_FALSE(ann->IsImmortal);
}

TEST_F(RemotePlayerTest, ComesLaterWhenHerFirstMessageCannotBeRead) {
    const auto broken = Message({{}});
    // The time cannot be read as a number. The call throws, but her state stays None, so that the
    // next good message can still bring her in.
    broken->SP = "0/0/0&sixty&0&2";
    EXPECT_THROW(ann->ReceiveMoveData(broken), std::exception);
    EXPECT_EQ(ann->LifeState, PlayerLifeState::None);
    ann->EnqueueMoveSamples(Message({{.place = {1, 0, 0}}}), true);
    Run(0.5f);
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(Place(), Vec3(1, 0, 0));
}

TEST_F(RemotePlayerTest, IsSeenAsSheIsByWhoComesLater) {
    BeginMatch();
    Gameplay::Current->State = GameplayState::Playing;
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    ann->ReceiveMoveData(Message({{.deed = "0&0&True"}}));
    // Both messages arrive while she is still being put together. They must be kept and applied in
    // this order, 60 and then 40, when she is ready.
    Receive(NetworkKey::MatchState, R"({"Fighters":[{"Name":"Ann","Health":60,"Kills":2}],"Score2":2})");
    Receive(NetworkKey::PlayerFell, R"({"N":"Ann","H":40})");
    Run(0.5f);
    EXPECT_EQ(ann->Hp, 40);
    EXPECT_EQ(ann->MaxHp, 100);
    EXPECT_FALSE(ann->IsImmortal) << "she has been there for long";
    EXPECT_TRUE(ann->IsLatent);
    EXPECT_EQ(ann->LatentRange, 6) << "nobody can see her";
    EXPECT_EQ(Gameplay::Current->FindScore("Ann")->K, 2);
    EXPECT_EQ(Gameplay::Current->TeamScore2, 2);
}

TEST_F(RemotePlayerTest, KillsAndIsKilledAlsoWhileHerBodyIsNotThere) {
    AppState::CurrentGameMode = GameMode::TEAM_DEATH;
    session->PlayersInRoom["Lan"] = player;
    BeginMatch();
    const auto& scores = Gameplay::Current->Book.scores;
    Receive(NetworkKey::PlayerHit, R"({"N":"Lan","PA":"Ann","D":50,"HP":50})");
    // The second hit kills: Lan gets the kill and the 50 points, Ann her first death, and "3/1"
    // sets the team scores.
    Receive(NetworkKey::PlayerHit, R"({"N":"Lan","PA":"Ann","D":50,"HP":0,"KP":50,"DP":"3/1"})");
    // A fall is her second death and one more point for the other team, so 3 becomes 4. No body is
    // needed for this bookkeeping.
    Receive(NetworkKey::PlayerFell, R"({"N":"Ann","H":0})");
    EXPECT_EQ(scores.at("Lan")->K, 1);
    EXPECT_EQ(scores.at("Lan")->MP, 50);
    EXPECT_EQ(scores.at("Ann")->D, 2);
    EXPECT_EQ(Gameplay::Current->TeamScore1, 4);
    EXPECT_EQ(Gameplay::Current->TeamScore2, 1);

    RunFrames(1);
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    ann->ReceiveMoveData(Message({{}}));
    // She dies between her first message and the arrival of her body, and must not stand there
    // alive once it is loaded.
    Receive(NetworkKey::PlayerHit, R"({"N":"Lan","PA":"Ann","D":100,"HP":0})");
    Run(0.5f);
    EXPECT_NE(ann->LifeState, PlayerLifeState::Alive);
}

TEST_F(RemotePlayerTest, IsHurtAndKilledAlsoBySomebodyWhoWasNotSeenYet) {
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Enter();
    // There is no Kim in the room. The hit counts nevertheless, as her health comes from the
    // message and not from the one who shot.
    Receive(NetworkKey::PlayerHit, R"({"N":"Kim","PA":"Ann","D":40,"HP":60})");
    EXPECT_EQ(ann->Hp, 60);
    Receive(NetworkKey::PlayerHit, R"({"N":"Kim","PA":"Ann","D":60,"HP":0})");
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Die_By_Shoot);
}

TEST_F(RemotePlayerTest, IsSeenHurtWhenSheHasComeBackDuringAnOutage) {
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Enter();
    Receive(NetworkKey::PlayerFell, R"({"N":"Ann","H":0})");
    // The same text is received twice. Before the server reports her as healthy it does not raise
    // her, and afterwards it does.
    const auto move = ToJson(*Message({{.deaths = 1}}));
    Receive(NetworkKey::OtherPlayerMoved, move);
    EXPECT_NE(ann->LifeState, PlayerLifeState::Alive) << "as far as this device knows";
    // From here her health changes while she lies dead on this device: 50, then 10 after the hit
    // and 30 after the healing. The last hit leaves 20.
    Receive(NetworkKey::MatchState, R"({"Fighters":[{"Name":"Ann","Health":50}]})");
    Receive(NetworkKey::PlayerHit, R"({"N":"Lan","PA":"Ann","D":40,"HP":10})");
    Receive(NetworkKey::OtherItemHealed, R"({"N":"Ann","HP":30})");
    Receive(NetworkKey::OtherPlayerMoved, move);
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Alive) << "she may have died long ago";
    Receive(NetworkKey::PlayerHit, R"({"N":"Lan","PA":"Ann","D":10,"HP":20})");
    Run(0.1f);
    EXPECT_EQ(ann->Hp, 20);
    // She has been back for a while, so she gets no protection of a newcomer here.
    EXPECT_FALSE(ann->IsImmortal);
}

TEST_F(RemotePlayerTest, LiesThereWhenSheHasDiedDuringAnOutageAndComesBack) {
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Enter();
    const auto move = ToJson(*Message({{.place = {4, 0, 0}, .deaths = 2}}));
    // With 30 she lives on; with 0 she dies, though no message of her death has come.
    for (const int health : {30, 0}) {
        Receive(NetworkKey::MatchState,
                Join(R"({"Fighters":[{"Name":"Ann","Health":)", std::to_string(health), "}]}"));
        EXPECT_EQ(ann->LifeState == PlayerLifeState::Alive, health > 0);
    }
    // Long enough for her death to be seen and her body to be taken away, so that the next message
    // has to bring both back.
    Run(2.1f);
    EXPECT_FALSE(ann->object->IsActive());
    Receive(NetworkKey::OtherPlayerMoved, move);
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Alive);
    EXPECT_TRUE(ann->object->IsActive());
    EXPECT_EQ(Place(), Vec3(4, 0, 0));
}

TEST_F(RemotePlayerTest, DoesNotFlyOrShootOnForeverWhenTheEndWasMissed) {
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Gameplay::Current->State = GameplayState::Playing;
    Enter();
    Tell({{.second = 1, .place = {0, 3, 0}, .deed = "102"}});
    Run(1.5f);
    // The second moment is a shot, and no message will tell that the shooting has ended.
    Tell({{.second = 2, .place = {0, 3, 0}}, {.second = 2.2f, .place = {0, 3, 0}, .deed = "4&0/0/1&1"}});
    Gameplay::Current->State = GameplayState::None;  // nobody is asked where the player stands
    PlayerEntry::Instance->CompleteReconnect(true, {});
    Gameplay::Current->State = GameplayState::Playing;
    Run(0.5f);
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Fly_Forward) << "she may still fly";
    // A plain moment, without the keys for landing or for the end of the fire, has to end both.
    Tell({{.second = 2.8f}});
    Run(2);
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Idle);
    EXPECT_EQ(ann->object->GetBelow<ModelAnimator>()->Get("IsShooting"), 0);
}

TEST_F(RemotePlayerTest, StandsStillWhileNothingIsHeardOfHer) {
    Enter();
    const auto body = ann->object->GetBelow<ModelAnimator>();
    for (float second = 1; second < 2; second += 0.1f) {
        // Place and velocity agree: 4 units for each second.
        Tell({{.second = second, .place = {4 * second, 0, 0}, .velocity = "4/0/0"}});
        Run(0.1f);
    }
    EXPECT_EQ(body->Current(0), "Run");
    // She was running in her last sample. Without news she must come to rest instead of running on
    // the spot.
    Run(2);
    EXPECT_EQ(body->Current(0), "Idle");
    // Two samples lead her on from where she was, and the pose must return with them.
    Tell({{.second = 4, .place = {8, 0, 0}, .velocity = "4/0/0"},
          {.second = 4.5f, .place = {10, 0, 0}, .velocity = "4/0/0"}});
    Run(0.3f);
    EXPECT_EQ(body->Current(0), "Run");
}

TEST_F(RemotePlayerTest, StandsBeforeAWallThatSheRunsAgainst) {
    Enter();
    const auto body = ann->object->GetBelow<ModelAnimator>();
    for (const auto& [velocity, pose] :
         {std::pair{4.f, "Run"}, {0.1f, "Idle"}, {0.f, "Idle"}, {4.f, "Run"}}) {
        for (int i = 0; i < 10; ++i) {
            const float second = Gameplay::Current->MatchClock - 60;
            // The place stays at the origin while the velocity changes. At 4 she runs on the spot;
            // at 0.1 it is too little for a step.
            Tell({{.second = second, .velocity = CommonUtils::FormatFloat(velocity) + "/0/0"}});
            Run(0.1f);
        }
        EXPECT_EQ(body->Current(0), pose) << velocity;
    }
}

TEST_F(RemotePlayerTest, StandsOnTheEdgeOfAStep) {
    Enter();
    const float radius = ann->object->Get<CapsuleCollider>()->radius;
    // The near side of the box is at 0.96 of her radius and its top at 0.4, so just the rim of her
    // capsule rests on it while the ground below her middle is lower.
    AddBox({0.96f * radius + 1, 0.2f, 0}, {2, 0.4f, 2});
    const auto body = ann->object->GetBelow<ModelAnimator>();
    for (const float rise : {0.f, 0.5f}) {  // at last a blast throws her up
        for (int i = 0; i < 10; ++i) {
            // In the first round she stays at 0.4 and must stand. In the second she rises by 0.5
            // with each message, up to 4.9, and must not.
            const float height = 0.4f + rise * static_cast<float>(i);
            Tell({{.second = Gameplay::Current->MatchClock - 60, .place = {0, height, 0}}});
            Run(0.1f);
        }
        EXPECT_EQ(body->Current(0) == "Idle", rise == 0);
    }
}

TEST_F(RemotePlayerTest, MayBeOnHerWayWhenTheConnectionComesBack) {
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    ann->ReceiveMoveData(Message({{}}));
    // She is still being loaded at this point. Completing the reconnection must not end that.
    PlayerEntry::Instance->CompleteReconnect(true, {});
    Run(0.5f);
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Alive);
}

TEST_F(RemotePlayerTest, FliesWithEmptyHandsUnlessSheShoots) {
    Enter();
    Tell({{.second = 1, .place = {0, 3, 0}, .deed = "102"}});
    Run(1.5f);
    EXPECT_FALSE(ann->RightHandPoint->IsActive());
    // A shot in the air brings the weapon back into her hand and turns the aim on.
    Tell({{.second = 2, .place = {0, 3, 0}, .deed = "4&0/0/1&41"}});
    Run(1);
    EXPECT_TRUE(ann->RightHandPoint->IsActive());
    const auto aim = ann->object->GetBelow<AimRig>();
    EXPECT_EQ(aim->weight, 1);
    Tell({{.second = 2.5f, .place = {0, 3, 0}, .deed = "102"}});
    Run(0.3f);
    EXPECT_TRUE(ann->RightHandPoint->IsActive()) << "she has shot as she rose, and will again";
    // Two deeds of the same second are played in the order of the list; after the second one the
    // weapon is put away and the aim is released.
    Tell({{.second = 3, .place = {0, 3, 0}, .deed = "102"}, {.second = 3, .place = {0, 3, 0}, .deed = "10"}});
    Run(1);
    EXPECT_FALSE(ann->RightHandPoint->IsActive());
    EXPECT_EQ(aim->weight, 0) << "she lies in the air again";
}

TEST_F(RemotePlayerTest, ShootsArrowsThatExplodeWhenTheyHurt) {
    const auto bow = session->PlayersInRoom["Ann"]->WE[0] = Item(43, 1);
    // The arrow bursts 0.8 seconds after it was shot. It still flies after 0.7 seconds, and is
    // gone after 0.9.
    bow->ET = 0.8f;
    Enter();
    Tell({{.second = 1, .deed = "4&0/0/1&1"}});
    const auto flies = [] {
        const auto arrow = World::Scene().GetBelow<Bullet>();
        return arrow && arrow->object->IsActive();
    };
    // Waits for the arrow, at most two seconds, so that the time is counted from the moment it
    // flies and not from the telling.
    for (int i = 0; i < 100 && !flies(); ++i) Run(0.02f);
    Run(0.7f);
    EXPECT_TRUE(flies());
    Run(0.2f);
    EXPECT_FALSE(flies());
}

TEST_F(RemotePlayerTest, IsSeenToHitWithRocketsThatHurtBeforeTheirShotIsTold) {
    session->PlayersInRoom["Ann"]->WE = {Item(36, 1)};
    BeginMatch();
    BuildFromFile("effects/Effects.prefab", World::Scene());
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Gameplay::Current->State = GameplayState::Playing;
    Enter();
    // The server reports what the rocket with this number has hit and where, with no regard to
    // whether its shot was seen here.
    const auto hit = [&](int rocket) {
        Receive(NetworkKey::PlayerHit,
                Join(R"({"N":"Ann","SI":36,"PA":"Ann","SP":"2/0.5/3","B":255,"HP":100,"I":)",
                     std::to_string(rocket), "}"));
    };
    const auto shoot = [&](float second, const char* deed) {
        Tell({{.second = second, .deed = deed}});
        Run(0.06f);
    };
    const auto takeBlast = [] {
        bool isThere = false;
        // Removes the blasts after looking at them, so that the next call finds new ones alone;
        // the frame afterwards carries out the removal.
        for (const auto& blast : World::Scene().GetAllBelow<Explosion_Ults>()) {
            isThere = isThere || Length(blast->object->Position() - Vec3{2, 0.5f, 3}) < 0.6f;
            blast->object->Destroy();
        }
        RunFrames(1);
        return isThere;
    };
    // The hit waits for its shot. Number 6 does not match it, while number 7 bursts at the told
    // place as soon as it is shot.
    hit(7);
    shoot(1, "4&0/0/1&6");
    EXPECT_FALSE(takeBlast()) << "this is another one";
    shoot(1.1f, "4&0/0/1&7");
    EXPECT_TRUE(takeBlast());
    hit(7);
    Run(0.5f);
    EXPECT_FALSE(takeBlast()) << "it has hurt two, but exploded once";
    // No shot with number 8 follows. After a short wait the blast is shown all the same.
    hit(8);
    Run(0.5f);
    EXPECT_TRUE(takeBlast()) << "she has died before she could tell of it";
}

TEST_F(RemotePlayerTest, IsSeenToHitWithArrowsThatHitBeforeTheirShotIsTold) {
    session->PlayersInRoom["Ann"]->WE = {Item(43, 1)};
    BeginMatch();
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Gameplay::Current->State = GameplayState::Playing;
    Enter();
    // This hit names arrow 7 and body part 1 before the shot is known. When the shot is told, the
    // arrow has to stick in that part instead of flying off.
    Receive(NetworkKey::OtherBulletHitObstacle, R"({"N":"Ann","PA":"Ann","I":7,"SP":"0/0/0.1","B":1})");
    Tell({{.second = 1, .deed = "4&0/0/1&7"}});
    Run(0.06f);
    const auto arrow = World::Scene().GetBelow<Bullet>();
    ASSERT_TRUE(arrow);
    EXPECT_TRUE(arrow->object->IsIn(*ann->GetBodyPartCollider(1)->object));
}

TEST_F(RemotePlayerTest, ShootsAtOnceWithAWeaponThatASkillHasDrawn) {
    session->PlayersInRoom["Ann"]->WE[1] = Item(43, 2);
    Enter();
    // Both deeds belong to the same second. The change of weapon must be complete before the shot
    // is played, or it would come from the SMG or not at all.
    Tell({{.second = 1, .deed = "6&1"}, {.second = 1, .deed = "4&0/0/1&1"}});
    Run(0.02f);
    EXPECT_TRUE(World::Scene().GetBelow<Bullet>());
}

TEST_F(RemotePlayerTest, FallsAfterAFlightInsteadOfLeaping) {
    Enter();
    // The tangent of 56.3 degrees is 1.5, the slope of her way from (0, 6) to (4, 0), so the rock
    // lies along it.
    const auto rock = AddBox({1.6f, 2.6f, 0}, {9, 1, 4})->object;  // too steep to stand on, along her way
    rock->SetRotation(FromAngles({0, 0, -56.3f}));
    Tell({{.second = 1, .place = {0, 6, 0}, .deed = "102"}});
    Run(0.8f);
    const auto body = ann->object->GetBelow<ModelAnimator>();
    EXPECT_EQ(body->Current(0), "Fly Forward");
    // The flight ends at height 6, and the next sample is a second later on the ground. The way
    // between must look like a fall.
    Tell({{.second = 2, .place = {0, 6, 0}, .deed = "100"}, {.second = 3, .place = {4, 0, 0}}});
    std::vector<std::string> poses;
    for (int i = 0; i < 100; ++i) {
        Run(0.02f);
        // Notes a pose when it differs from the last one, so the list shows the order of poses
        // without their length.
        if (poses.empty() || poses.back() != body->Current(0)) poses.emplace_back(body->Current(0));
    }
    EXPECT_EQ(poses, (std::vector<std::string>{"Fall", "Land", "Idle"}));
}

TEST_F(RemotePlayerTest, SlidesDownASteepRoofInsteadOfRunning) {
    Enter();
    const float radius = ann->object->Get<CapsuleCollider>()->radius;
    AddBox({1.6f, 2.6f, 0}, {9, 1, 4})->object->SetRotation(FromAngles({0, 0, -56.3f}));
    // Her place for a given way down the roof: from its middle half its thickness and her radius
    // outwards, then along the slope, and a radius down because her position is at her feet.
    const auto onRoof = [radius](float way) {
        // Sine and cosine of 56.3 degrees are 0.832 and 0.555, which gives the direction away from
        // the surface and the one down along it.
        const Vec3 away{0.832f, 0.555f, 0}, down{0.555f, -0.832f, 0};
        return Vec3{1.6f, 2.6f, 0} + away * (0.5f + radius) + down * way - Vec3{0, radius, 0};
    };
    Tell({{.second = 1, .place = onRoof(-2), .deed = "102"}});
    Run(1.5f);
    // At first she hardly moves though her velocity says 1, and then she slides, 3 down for 2
    // across. Neither may be taken for running.
    Tell({{.second = 3, .place = onRoof(-2), .velocity = "1/0/0", .deed = "100"},
          {.second = 3.15f, .place = onRoof(-1.99f), .velocity = "1/0/0"},
          {.second = 4, .place = onRoof(1), .velocity = "2/-3/0"}});
    const auto body = ann->object->GetBelow<ModelAnimator>();
    for (int i = 0; i < 45; ++i) {
        Run(0.02f);
        EXPECT_NE(body->Current(0), "Run") << i;
    }
}

TEST_F(RemotePlayerTest, DoesNotFlyOnForeverWhenSheLandedWithoutAConnection) {
    Enter();
    Tell({{.second = 1, .place = {0, 3, 0}, .deed = "102"}});
    // Silence alone does not end a flight, as she may really be flying on. One plain moment
    // afterwards does.
    Run(10);
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Fly_Forward);
    Tell({{.second = 10.5f}});
    Run(1);
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Idle);
}

TEST_F(RemotePlayerTest, WhoComesLaterSeesWhatSheHasThrownBefore) {
    BeginMatch();
    Gameplay::Current->State = GameplayState::Playing;
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Enter();
    const auto loading = Content::Load("Gameplay/MachineHeal.prefab"),
               loadingSnare = Content::Load("Gameplay/Snare.prefab");
    // A frame without duration lets both loads finish while no time passes in the match.
    RunFrames(1, 0);
    GameData::MachineHealPrefabLoaded = *loading.Result();
    GameData::SnarePrefabLoaded = *loadingSnare.Result();
    GameData::SkillData[static_cast<int>(SkillType::Machine_Heal)] =
        Share(SkillDatabase{.LevelInfo = {{.Stats = {{SkillStatKey::Total_Hp_Recovery, 900.f}}}}});
    Receive(NetworkKey::MatchState, R"({"Machines":[{"N":"Ann","I":4,"P":"5/0/5","H":900,"U":500}],
                                        "Snares":[{"N":"Ann","I":2,"P":"3/0/3","R":"0/1/0"}]})");
    ann->Hp = 10;
    // The machine itself is not built yet. What is left in it, 300, has to be kept and given to it
    // when it comes.
    Receive(NetworkKey::MachineHealed, R"({"N":"Ann","HP":50,"E":"Ann","HE":300})");
    EXPECT_EQ(ann->Hp, 50) << "though the machine is not seen yet";
    Run(0.5f);
    const auto snare = Lookup(Gameplay::Current->Snares, "Ann");
    ASSERT_TRUE(snare);
    EXPECT_EQ(snare->object->Position(), Vec3(3, 0, 3));
    const auto machine = Lookup(Gameplay::Current->MachineHeals, "Ann");
    ASSERT_TRUE(machine);
    EXPECT_TRUE(machine->IsActive);
    EXPECT_EQ(machine->object->Position(), Vec3(5, 0, 5));
    EXPECT_EQ(machine->Hp, 300);
    // The full amount comes from the skill's 900 and not from the 300 that were left when it
    // appeared.
    EXPECT_EQ(machine->MaxHp, 900) << "its bar is not full";

    // While the connection was lost she may have thrown another snare, or somebody has stepped on it.
    Receive(NetworkKey::MatchState, R"({"Snares":[{"N":"Ann","I":3,"P":"5/0/3","R":"0/1/0"}]})");
    EXPECT_FALSE(machine->IsActive) << "it is worn out";
    Run(0.5f);
    EXPECT_EQ(Lookup(Gameplay::Current->Snares, "Ann")->object->Position(), Vec3(5, 0, 3));
    Receive(NetworkKey::MatchState, "{}");
    EXPECT_FALSE(Lookup(Gameplay::Current->Snares, "Ann"));

    // This device has seen no throw, since she was still dead here.
    Receive(NetworkKey::MachineHealPlaced, R"({"N":"Ann","I":5,"P":"5/0/5","H":900})");
    Run(4);
    ASSERT_TRUE(Lookup(Gameplay::Current->MachineHeals, "Ann"));
    Receive(NetworkKey::MachineHealPlaced, R"({"N":"Ann","I":6,"P":"5/0/5","H":900})");
    // The hit names no machine. It was reported after number 6 was placed, so it belongs to that
    // one although number 5 still stands here.
    Receive(NetworkKey::MachineHealHit, R"({"E":"Ann","H":"800"})");
    Run(4);
    EXPECT_EQ(Lookup(Gameplay::Current->MachineHeals, "Ann")->Hp, 800) << "the last one stood here still";
    Receive(NetworkKey::MachineHealHit, R"({"E":"Ann","H":"0"})");
    Receive(NetworkKey::MachineHealPlaced, R"({"N":"Ann","I":7,"P":"5/0/5","H":900})");
    // Number 7 is used up before it is seen. The message must be remembered, or a full machine
    // would appear and stay.
    Receive(NetworkKey::MachineHealHit, R"({"E":"Ann","H":"0"})");
    Run(4);
    EXPECT_FALSE(Lookup(Gameplay::Current->MachineHeals, "Ann")) << "it is worn out before it comes";

    // This device was held up, and sees the throw after its end.
    Receive(NetworkKey::SnareRemoved, R"({"N":"Ann","Id":3})");
    Do("402&0/1/0&0/0/1&3/0/0");
    Run(0.1f);
    const auto late = World::Scene().GetBelow<Snare>();
    ASSERT_TRUE(late && late->object->IsActive());
    Run(2);
    EXPECT_FALSE(late->object->IsActive());
}

TEST_F(RemotePlayerTest, MovesAtThePaceOfHerSamples) {
    Enter();
    // Playback begins with the first new sample and keeps its pace: half a second later she is at
    // second 1.5 of the samples, which is x = 1.
    Tell({{.second = 1, .yaw = 350, .velocity = "2/0/0"},
          {.second = 2, .place = {2, 0, 0}, .yaw = 10, .velocity = "2/0/0"},
          {.second = 3, .place = {4, 0, 0}, .yaw = 10}});
    Run(0.5f);
    EXPECT_NEAR(Place().x, 1, 0.05f);
    // Halfway from 350 to 10 degrees lies 0; the plain mean of the numbers would be 180.
    EXPECT_NEAR(TurnBetween(0, Yaw()), 0, 2) << "the short way";
    Run(1);
    EXPECT_NEAR(Place().x, 3, 0.05f);
    Run(1);
    EXPECT_NEAR(Place().x, 4, 0.01f);

    Gameplay::Current->MatchClock = 80;  // what is long past is not played any more
    // The samples are for the 70th and the 75th second, well behind the clock. At their own pace
    // they would take five seconds, but she arrives within two.
    Tell({{.second = 10}, {.second = 15, .place = {-2, 0, 0}}});
    Run(0.02f);
    // She was at 4, and one frame later she is still beyond 3: catching up is fast but not a jump.
    EXPECT_GT(Place().x, 3) << "nobody leaps";
    Run(2);
    EXPECT_NEAR(Place().x, -2, 0.01f);
}

// The rest of her way is late.
TEST_F(RemotePlayerTest, GoesNeitherThroughAWallNorFartherThanADashLeads) {
    Enter();
    // The farthest place within 1.2 seconds, for each axis, since she may be drawn back when no
    // further sample comes.
    const auto farthest = [this] {
        Vec3 most;
        for (int i = 0; i < 60; ++i) {
            Run(0.02f);
            most = {std::max(most.x, Place().x), 0, std::max(most.z, Place().z)};
        }
        return most;
    };
    // The side of the wall that faces her is at x = 1.5, and her last sample at x = 1 with speed 4
    // would carry her through it.
    AddBox({2, 1, 0}, {1, 2, 4});
    Tell({{.second = 1, .velocity = "4/0/0"}, {.second = 1.25f, .place = {1, 0, 0}, .velocity = "4/0/0"}});
    EXPECT_LT(farthest().x, 1.4f);
    player->RO = 6;
    float second = 4, start = 0;
    for (const auto& [dash, length] : {std::pair{300, RemoteConfigManager::Config->GTS}, {403, 9.f}}) {
        Run(1);
        // Five units in 0.2 seconds at speed 25: the dash is told from its beginning, and then she
        // is silent. She may go on from there up to the length of the dash and no farther.
        Tell({{.second = second, .place = {0, 0, start}, .deed = std::to_string(dash)},
              {.second = second + 0.2f,
               .place = {0, 0, start + 5},
               .velocity = "0/0/25",
               .deed = std::to_string(dash + 1)}});
        EXPECT_NEAR(farthest().z, start + length, 0.5f);
        // The next dash starts where the last one was told to be, at z = 5.
        second += 4, start += 5;
    }
}

TEST_F(RemotePlayerTest, TurnsHardlyFartherThanSheHasWhenSheStands) {
    Enter();
    Tell({{.second = 1},
          {.second = 1.05f, .yaw = 40},
          {.second = 1.1f, .yaw = 80},
          {.second = 1.15f, .yaw = 90}});
    float farthest = 0;
    for (int i = 0; i < 25; ++i) {
        Run(0.02f);
        farthest = std::max(farthest, Yaw());
    }
    EXPECT_LT(farthest, 100);
    EXPECT_NEAR(Yaw(), 90, 3);
}

// Her first message was late, and later this device was held up for a second.
TEST_F(RemotePlayerTest, IsSoonSeenWhereSheIsAgain) {
    constexpr float speed = 4, delay = 0.05f;
    float second = 0.5f, told = 0;
    Enter();
    // Returns how many seconds she is behind at the end. The time and the last told sample are
    // kept outside, so a later call goes on where this one stopped.
    const auto runUntil = [&](float end) {
        for (float nextMessage = second; second < end; second += 0.02f) {
            if (second >= nextMessage) {
                std::vector<Moment> moments;
                // Sends what has gathered since the last message, up to 0.05 seconds ago. The
                // first call therefore starts with about half a second of samples at once.
                for (; told <= second - delay; told += 0.05f)
                    moments.push_back({.second = told, .place = {told * speed, 0, 0}, .velocity = "4/0/0"});
                Tell(moments);
                nextMessage += 0.1f;
            }
            Run(0.02f);
        }
        return second - Place().x / speed;
    };
    EXPECT_GT(runUntil(0.7f), 0.3f);
    EXPECT_LT(runUntil(5), 0.25f);
    // The device stands still for a second while Ann runs on. The count here is moved along, and
    // the next message brings the samples of the whole gap.
    Time::Skip(1);
    second += 1;
    EXPECT_LT(runUntil(7), 0.25f);
}

TEST_F(RemotePlayerTest, IsHeardToJumpAndLandsOnceAfterEachJump) {
    const auto height = [](float second) {
        // A jump starts every two seconds and lasts 0.9 of them; its highest point is 7 * 0.45 *
        // 0.45, about 1.4.
        const float jump = std::fmod(second, 2.f);
        return std::max(0.f, 7 * jump * (0.9f - jump));
    };
    Enter();
    // The box reaches from x = 16.55 to 19.05. Her second jump begins at 16 and ends at 19.6, so
    // the box must not count as ground in between.
    AddBox({17.8f, 0.35f, 0.7f}, {2.5f, 0.7f, 1});  // she leaps over its edge
    int landings = 0, jumps = 0;
    bool wasHeard = false;
    float heightBefore = 0;
    std::string_view before;
    float told = 2;
    // Frames 100 to 399 are the seconds from 2 to 8, which hold three jumps.
    for (int frame = 100; frame < 400; ++frame) {
        const float second = static_cast<float>(frame) * 0.02f;
        if (frame % 5 == 0) {
            std::vector<Moment> moments;
            for (; told <= second; told += 0.05f)
                moments.push_back(
                    {.second = told, .place = {told * 4, height(told), 0}, .velocity = "4/0/0"});
            Tell(moments);
        }
        Run(0.02f);
        const auto pose = ann->object->GetBelow<ModelAnimator>()->Current(0);
        // A landing is counted in the frame in which the pose becomes "Land", however long it
        // lasts.
        landings += std::exchange(before, pose) != pose && pose == "Land";
        const float now = ann->object->Position().y;
        const bool rises = now > std::exchange(heightBefore, now);
        const bool isHeard =
            std::ranges::count(ann->object->Get<AudioSource>()->OneShots(), "sounds/player_jump.ogg") > 0;
        // Goes on just in the first frame in which the sound is heard. At that moment she still
        // has to be rising.
        if (std::exchange(wasHeard, isHeard) || !isHeard) continue;
        EXPECT_TRUE(rises) << "she is heard too late";
        ++jumps;
    }
    EXPECT_EQ(landings, 3);
    EXPECT_EQ(jumps, 3);
}

TEST_F(RemotePlayerTest, RepeatsWhatSheDoes) {
    // Set before she enters, because her weapon is made from this record. An interval of 0.1 gives
    // the speed 2 that is checked further down.
    session->PlayersInRoom["Ann"]->WE[0]->FS = 0.1f;
    Enter();
    Do("6&1");
    EXPECT_EQ(ann->CurrentWeapon, ann->Weapons[1]);
    EXPECT_TRUE(ann->IsHoldingMeleeWeapon);
    // She has weapons 0 and 1. A number outside of these leaves the one in her hand.
    for (const auto* nothing : {"6&-1", "6&7"}) Do(nothing);
    EXPECT_EQ(ann->CurrentWeapon, ann->Weapons[1]);
    Do("0&0&False");  // the change has been missed
    EXPECT_EQ(ann->CurrentWeapon, ann->Weapons[0]);

    Run(0.2f);  // its projectile is loaded
    // Two directions make two bullets, and the number at the end belongs to the last one, so they
    // are 40 and 41.
    Do("4&0/0/1&0/0.1/1&41");
    std::vector<int> numbers;
    for (const auto& bullet : World::Scene().GetAllBelow<Bullet>()) {
        if (bullet->object->IsActive()) numbers.push_back(bullet->BulletId);
    }
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{40, 41}));
    EXPECT_NEAR(ann->object->GetBelow<ModelAnimator>()->Get("Parameter_Shoot_Speed"), 2, 0.01f)
        << "her gun kicks with each shot";

    Do("101");
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Fly_Up);
    // Starting a transfer ends the flight on its own, since no landing has been told.
    Do("300");
    EXPECT_EQ(ann->CurrentFlyState, FlyState::Idle);
    EXPECT_TRUE(ann->IsTransferring);
    Do("302");
    EXPECT_FALSE(ann->IsTransferring);
    const auto body = ann->object->GetBelow<ModelAnimator>();
    Do("403");
    EXPECT_EQ(body->Get("Skill_ID"), static_cast<float>(SkillType::Spurt));
    Do("0&0&False");  // the end has been missed
    EXPECT_EQ(body->Get("Skill_ID"), static_cast<float>(SkillType::None));
    // An unknown key must be passed over without an exception.
    Do("999");  // of a later version
}

TEST_F(RemotePlayerTest, IsHeardWithEachSkill) {
    Enter();
    const auto voice = ann->object->Get<AudioSource>();
    const std::pair<std::string, std::string> skills[] = {
        {"201", "shock_wave"}, {"203&0/1/0&0/0/1&1/1/0", "machine_heal"}, {"300", "transfer"},
        {"400&10", "latent"},  {"402&0/1/0&0/0/1&1/0/0", "snare"},        {"403", "spurt"}};
    for (const auto& [deed, sound] : skills) {
        // Clears the sounds of the last skill, so that the comparison finds exactly the one of
        // this deed.
        voice->Stop();
        Do(deed);
        EXPECT_EQ(voice->OneShots(), std::vector{Join("sounds/use_skill_", sound, ".ogg")}) << deed;
    }
}

TEST_F(RemotePlayerTest, IsHeardToSwallowOnceWhatHealsForLong) {
    Enter();
    const auto voice = ann->object->Get<AudioSource>();
    voice->Stop();
    for (int second = 0; second < 3; ++second) {
        // The healing arrives in three portions, and the last argument is true for the first
        // alone; the others must be silent.
        ann->Heal(static_cast<int>(SubItemType::Food), 120, 50, second == 0);
        Run(0.1f);
    }
    EXPECT_EQ(voice->OneShots(), std::vector<std::string>{"sounds/use_item_food.ogg"});
}

TEST_F(RemotePlayerTest, IsSeenAndHeardToStrike) {
    BeginMatch();
    BuildFromFile("effects/Effects.prefab", World::Scene());
    Gameplay::Current->AddPlayer("Ann", ann, 2);
    Enter();
    // A copy saves loading another player. It has not entered the match, so its state is set by
    // hand.
    const auto bo = Clone(ann->object)->Get<RemotePlayerController>();
    bo->object->SetPosition({0, 0, 1});
    bo->LifeState = PlayerLifeState::Alive;
    Gameplay::Current->AddPlayer("Bo", bo, 1);
    Receive(NetworkKey::PlayerHit, R"({"N":"Ann","SI":28,"PA":"Bo","I":-1,"D":10,"HP":90})");
    const auto blow = World::Scene().Find("KnifeHit");
    ASSERT_TRUE(blow && blow->IsActive());
    // Ann stands at 0 and Bo at 1. The blow is seen on the side of him that faces her, 0.3 before
    // his middle.
    EXPECT_NEAR(blow->Position().z, 0.7f, 0.01f);
    EXPECT_TRUE(blow->Get<AudioSource>()->IsPlaying());
}

TEST_F(RemotePlayerTest, HidesFromEnemiesTheMoreTheFartherTheyAre) {
    Enter();
    const auto aimTarget = ann->object->Find("AimTarget");
    const auto shadows = [this] {
        return std::ranges::count_if(ann->object->GetAllBelow<MeshRenderer>(), &MeshRenderer::castsShadow);
    };
    // The number is kept so that afterwards exactly as many parts cast a shadow as before.
    const auto all = shadows();
    EXPECT_TRUE(aimTarget->IsActive());
    Do("400&10");
    EXPECT_TRUE(ann->IsLatent);
    EXPECT_EQ(ann->LatentRange, 10);
    EXPECT_FALSE(aimTarget->IsActive());
    EXPECT_FALSE(ann->object->Find("Effects")->IsActive());
    EXPECT_EQ(shadows(), 0);
    Do("0&0&False");
    EXPECT_FALSE(ann->IsLatent);
    EXPECT_TRUE(aimTarget->IsActive());
    EXPECT_EQ(shadows(), all);
}

TEST_F(RemotePlayerTest, KeepsNoGlowWhenSheHidesWhileSheIsProtected) {
    Enter();
    const auto glows = [this] {
        // The "_Speed" value is what marks a glowing material here.
        return std::ranges::any_of(ann->object->GetAllBelow<MeshRenderer>(), [](const auto& renderer) {
            return std::ranges::any_of(renderer->Materials(),
                                       [](const auto& material) { return material->Has("_Speed"); });
        });
    };
    EXPECT_TRUE(glows());
    Do("400&10");
    // The protection runs out while she is hidden. The materials given back afterwards must be the
    // plain ones and not those she wore when she hid.
    Run(6);
    Do("0&0&False");
    Run(0.1f);
    EXPECT_FALSE(ann->IsLatent);
    EXPECT_FALSE(glows());
}

TEST_F(RemotePlayerTest, AShieldTakesTheDamageOfEnemiesFirst) {
    Enter();
    ann->ApplyBuff(BuffType::Buff_Shield, 50);
    // The last argument says whether the damage goes to the shield. Without it the 50 remain; with
    // it 30 are taken and 20 are left.
    ann->TakeHit(Hit(100, 30), nullptr, false);
    EXPECT_EQ(ann->ShieldHp, 50);
    ann->TakeHit(Hit(100, 30), nullptr, true);
    EXPECT_EQ(ann->ShieldHp, 20);
    EXPECT_TRUE(ann->HasBuff(BuffType::Buff_Shield));
    // 30 is more than the 20 that are left, so the shield breaks: its buff ends and its maximum
    // becomes -1.
    ann->TakeHit(Hit(100, 30), nullptr, true);
    EXPECT_EQ(ann->MaxShieldHp, -1);
    EXPECT_FALSE(ann->HasBuff(BuffType::Buff_Shield));
    ann->HealBySkill(130);
    EXPECT_EQ(ann->MaxHp, 130) << "the server knows better";
}

TEST_F(RemotePlayerTest, EndsWhatSheWasDoingDiesAndComesBack) {
    Enter();
    Tell({{.second = 1, .place = {0, 1, 0}, .velocity = "1/0/0"},
          {.second = 1.5f, .place = {1, 1, 0}, .velocity = "1/0/0"}});
    // The first deadly hit returns true and a repeated one false, so one death is not taken for
    // two.
    EXPECT_TRUE(ann->TakeHit(Hit(0), nullptr, true));
    EXPECT_FALSE(ann->TakeHit(Hit(0), nullptr, true));
    Run(0.6f);
    // She is dead, but still goes to the place of her last sample before she falls, and from
    // height 1 she sinks to the ground.
    EXPECT_NEAR(Place().x, 1, 0.1f);
    Run(1);
    EXPECT_TRUE(ann->object->IsActive()) << "her fall is seen";
    EXPECT_NEAR(Place().y, 0, 0.1f);
    Run(1.1f);
    EXPECT_FALSE(ann->object->IsActive());

    ann->EnqueueMoveSamples(Message({{.second = 9, .place = {5, 0, 5}, .deaths = 1}}), true);
    // She is alive within the call and stands at the new place at once, without a way from where
    // she died.
    EXPECT_EQ(ann->LifeState, PlayerLifeState::Alive);
    EXPECT_EQ(Place(), Vec3(5, 0, 5));
    EXPECT_EQ(ann->Hp, 100);
    EXPECT_EQ(ann->CurrentWeapon, ann->Weapons[0]);
    // Longer than the dying took, so a leftover step of it would hide or move her by now.
    Run(3);
    EXPECT_TRUE(ann->object->IsActive());
    EXPECT_EQ(Place(), Vec3(5, 0, 5)) << "nothing of the fall goes on";
}

TEST_F(RemotePlayerTest, WadesSlowlyAndGoesDownInWater) {
    Enter();
    // The water reaches from the ground to height 0.5. It is a trigger, so she walks through it
    // and not on it.
    const auto pool = AddBox({0, 0.25f, 0}, {20, 0.5f, 20}, MatchLayer::Zone);
    pool->isTrigger = true;
    pool->object->Add<WaterInteract>();
    Run(0.1f);
    // The speed is 0.3 of her running speed, and the pace of the animation must come out as the
    // same 0.3.
    const auto pace = std::to_string(ann->PlayerData->RS * 0.3f) + "/0/0";  // she shoots, too
    Tell({{.second = 1, .velocity = pace}, {.second = 2, .place = {2, 0, 0}, .velocity = pace}});
    Run(1);
    EXPECT_NEAR(ann->object->GetBelow<ModelAnimator>()->Get("Parameter_Move_Speed"), 0.3f, 0.001f);

    // Built after the wading, so that the bubbles found below come from her death.
    BuildFromFile("effects/Effects.prefab", World::Scene());
    ann->TakeHit(Hit(0), nullptr, true);
    Run(1.2f);  // she ends what she did
    EXPECT_TRUE(World::Scene().Find("WaterBubbles")) << "she goes down";
    Run(2);
    EXPECT_FALSE(ann->object->IsActive());
    EXPECT_FALSE(World::Scene().Find("WaterDrip")) << "she does not climb out";
}

TEST_F(RemotePlayerTest, FallsWhenHerDeathEndsTheMatch) {
    Enter();
    Tell({{.second = 1, .velocity = "1/0/0"}, {.second = 1.5f, .place = {1, 0, 0}, .velocity = "1/0/0"}});
    ann->TakeHit(Hit(0), nullptr, true);
    Gameplay::Current->State = GameplayState::GameOver;
    // The match ends while she is still finishing her last steps. The end must not stop her before
    // the death pose is reached.
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    Run(1);
    EXPECT_EQ(ann->object->GetBelow<ModelAnimator>()->Current(0), "Death");
}

// ---- Over all kinds of lines

struct Line {
    const char* name;
    // The delay is in seconds, for the allowed lag at the end is this value plus 0.2.
    float delay, jitter, lateShare;
};

class RemotePlayerLineTest : public RemotePlayerTest, public testing::WithParamInterface<Line> {};

// The name of the line becomes part of the test's name.
INSTANTIATE_TEST_SUITE_P(Lines, RemotePlayerLineTest,
                         testing::Values(Line{"Near", 0, 0, 0}, Line{"Usual", 0.08f, 0.03f, 0.05f},
                                         Line{"Far", 0.2f, 0.05f, 0.05f}),
                         [](const auto& info) { return info.param.name; });

// She runs in a circle, looks where she runs and tells of it ten times a second.
TEST_P(RemotePlayerLineTest, NobodySeesHerStopOrJump) {
    constexpr float radius = 5, speed = 4.8f, frame = 1 / 60.f;
    // A fixed seed makes the irregularities of the line the same in each run.
    Random::engine.seed(3);
    SlowLine<Shared<OtherPlayerMovedNews>> line(GetParam().delay, GetParam().jitter, GetParam().lateShare);
    Enter();
    const auto angleAt = [](double time) { return static_cast<float>(time) * speed / radius; };
    MoveSamples samples;
    double nextSample = 0, nextBatch = 0;
    float longestStep = 0, shortestStep = 1;
    std::array<double, 2> lag{};  // of the first half and of the second one
    std::array<int, 2> frames{};
    constexpr float minute = 60, start = 2;
    Vec3 before;
    float yawBefore = 0;
    for (double time = 0; time < minute; time += frame) {
        // The clock is set from the time itself instead of through Run, so that both stay together
        // over the 3600 frames.
        Gameplay::Current->MatchClock = static_cast<float>(60 + time);
        const float angle = angleAt(time);
        if (time >= nextSample) {
            samples.Add({.position = Vec3{std::sin(angle), 0, std::cos(angle)} * radius,
                         .facing = {0, 90 + angle * 57.29578f, 0},
                         .velocity = Vec3{std::cos(angle), 0, -std::sin(angle)} * speed,
                         .matchClock = Gameplay::Current->MatchClock,
                         .team = 2,
                         .parts = "&0&False"});
            nextSample = time + 0.05;
        }
        // Samples are taken every 0.05 seconds and sent every 0.1, so a message usually carries
        // two of them.
        if (time >= nextBatch) {
            const auto& told = samples.Take({});
            line.Send(time, Share(OtherPlayerMovedNews{.N = "Ann", .SP = told.SP, .R = told.R, .V = told.V}));
            nextBatch = time + 0.1;
        }
        for (const auto& message : line.Receive(time)) ann->EnqueueMoveSamples(message, false);
        RunFrames(1, frame);

        const Vec3 place = Place();
        // Measured in steps of the real run: 1 is the 0.08 units that she covers in one frame.
        const float step = Length(place - std::exchange(before, place)) / (speed * frame);
        const float turned = TurnBetween(std::exchange(yawBefore, Yaw()), Yaw()) / 57.29578f;
        // Turned into the way along the circle, so that an even turn is also 1 and the same limits
        // serve for both.
        const float turn = turned * radius / (speed * frame);
        // The place and direction before are already stored above, so the first frame that counts
        // is compared with its neighbour and not with the start.
        if (time < start) continue;
        longestStep = std::max({longestStep, step, turn});
        shortestStep = std::min({shortestStep, step, turn});
        const std::size_t half = time < minute / 2 ? 0 : 1;
        // The angle grows to about 57 while atan2 stays within half a turn, so the difference is
        // brought into that range, too. Times radius through speed it is seconds: 0.1 gives about
        // 0.104.
        const float behind = std::remainder(angle - std::atan2(place.x, place.z), 6.2831853f);
        lag[half] += behind * radius / speed;
        ++frames[half];
    }
    const double early = lag[0] / frames[0], late = lag[1] / frames[1];
    RecordProperty("longest step", std::to_string(longestStep));
    RecordProperty("shortest step", std::to_string(shortestStep));
    RecordProperty("seconds behind", std::to_string(late));
    EXPECT_LT(longestStep, 1.8f) << "of the usual one";
    EXPECT_GT(shortestStep, 0.3f);
    // Equal lag in both halves means that she neither falls behind nor runs ahead bit by bit.
    EXPECT_NEAR(late, early, 0.03) << "seconds behind her";
    EXPECT_LT(late, GetParam().delay + 0.2);
}
