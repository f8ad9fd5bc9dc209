/*
 * Lets two bare clients, Bob and Cem, start a match before the player's whole program joins it,
 * and checks that the player sees what happened without him. The constructor brings the match up
 * to its start, and the tests then let somebody fall while the player loads, is cut off or lags
 * behind. While Cem is meant to stand there, waiting goes through Sees, which keeps sending his
 * position; once he has fallen, plain WaitUntil is used.
 */
#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/data/match_result_records.h"
#include "game/data/match_state_records.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "game/weapons/machine_heal.h"
#include "server/match_start.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

/// Bob and Cem fight already when the player comes.
class Latecomer : public Company {
protected:
    Latecomer() {
        cem.SignIn();
        cem.CreateCharacter("CemBear", 1);
        // Both have to be searching before the room is waited for.
        for (auto* searcher : {&bob, &cem})
            searcher->Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
        const auto room = BobHears<RoomRecord>(NetworkKey::Room);
        cemsTeam = std::ranges::find(room.P, "CemBear", [](const auto& each) { return each->N; })->get()->TI;
        // News of other spawns is passed over until Cem's comes. The place is the part before the
        // first '&', so "1/2/3&1" would give "1/2/3".
        while (cemsPlace.empty()) {
            const auto spawn = BobHears<PlayerSpawnedNews>(NetworkKey::PlayerSpawned);
            if (spawn.P == "CemBear") cemsPlace = spawn.N.substr(0, spawn.N.find('&'));
        }
        // Skips the countdown on the server's clock. The news of the match time then shows that
        // the start has been reached.
        server.Pass(TimeSpan::FromSeconds(secondsUntilStart));
        BobHears<MatchTimeNews>(NetworkKey::MatchTime);
        // Taken before the player's program has begun, so his connection is not among them.
        others = Connections();
    }
    // A failed ASSERT leaves the test before the line that brings the network back, so it is done
    // here too.
    ~Latecomer() override { isNetworkDown = false; }

    void Fall(Client& client) { client.Send(NetworkKey::Fall, ToJson(FallRequest{FallRequest::killZone})); }

    /// While Cem stands there.
    bool Sees(const std::function<bool()>& isSo) {
        // Zero makes the first position go out at once, the next ones about every 0.3 seconds. The
        // place is read anew each time, so a test can change cemsPlace between two calls.
        double last = 0;
        return WaitUntil([&] {
            if (Time::RealNow() - last > 0.3) {
                last = Time::RealNow();
                cem.Send(NetworkKey::MoveSamples,
                         ToJson(MoveSamplesRequest{.SP = Join(cemsPlace, "&1&0&", std::to_string(cemsTeam)),
                                                   .R = "0/0/0",
                                                   .V = "&0/0/0"}));
            }
            return isSo();
        });
    }
    static int DeathsOf(const std::string& name) {
        const auto score = Gameplay::Current->FindScore(name);
        // A missing score gives -1, which cannot be taken for a player without deaths.
        return score ? score->D : -1;
    }

    Client cem{server.Address(), "cem"};
    std::string cemsPlace;
    int cemsTeam = 0;
    std::set<int> others;  // connections, beside the player's
};

TEST_F(Latecomer, FindsTheMatchAsItIs) {
    EnterLobby();
    // Placed before the player joins, so he can only learn of the machine from the state of the
    // match.
    cem.Ask(NetworkKey::UseSkill, UseSkillRequest{static_cast<std::uint8_t>(SkillType::Machine_Heal)});
    cem.Send(NetworkKey::PlaceMachineHeal, ToJson(PlaceMachineHealRequest{.I = 1, .P = cemsPlace}));
    Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return SceneState::IsChangingScene; }));
    Fall(bob);  // the player still loads
    ASSERT_TRUE(Sees([] { return Gameplay::Current->State == GameplayState::Playing; }));
    EXPECT_FALSE(NetworkManager::Instance->UseFakeServer);
    const auto& match = *Gameplay::Current;
    const auto cemsMachine = [&] { return Lookup(match.MachineHeals, "CemBear"); };
    EXPECT_TRUE(Sees([&] { return DeathsOf("BobWolf") == 1; }));
    // Bob's death counts for Cem's team, and which of the two that is was decided by the server.
    EXPECT_EQ(cemsTeam == 1 ? match.TeamScore1 : match.TeamScore2, 1);
    EXPECT_TRUE(Sees([&] { return cemsMachine() && cemsMachine()->IsActive; }));
    ASSERT_TRUE(Sees([&] { return match.FindPlayer("CemBear")->LifeState == PlayerLifeState::Alive; }));

    // Down before the cut, or the player could be back before anything is missed.
    isNetworkDown = true;
    CutConnections(others);
    ASSERT_TRUE(WaitUntil([] { return ReconnectPopup::IsReconnecting; }));
    // Cem's own connection was spared, so his fall reaches the server while the player hears
    // nothing.
    Fall(cem);
    isNetworkDown = false;
    EXPECT_TRUE(WaitUntil([] { return !ReconnectPopup::IsReconnecting; }));
    EXPECT_TRUE(WaitUntil([] { return DeathsOf("CemBear") == 1; }));
    EXPECT_TRUE(
        WaitUntil([&] { return match.FindPlayer("CemBear")->LifeState == PlayerLifeState::Die_By_Falling; }));
    EXPECT_TRUE(cemsMachine() && cemsMachine()->IsActive);
}

TEST_F(Latecomer, SeesAtOnceWhoHasComeBackWhileTheLineWasHeldUp) {
    EnterLobby();
    Tap("LobbyPanel/Battle");
    const auto cemIs = [](PlayerLifeState state) {
        const auto player = Gameplay::Current->FindPlayer("CemBear");
        return player && player->LifeState == state;
    };
    ASSERT_TRUE(Sees([] { return Gameplay::Current->State == GameplayState::Playing; }));
    const double begin = Time::RealNow();  // he still asks how the match stands
    // More than a second has to pass, so that the first question about the match is over and
    // cannot bring the news by chance.
    ASSERT_TRUE(Sees([&] { return cemIs(PlayerLifeState::Alive) && Time::RealNow() - begin > 1; }));
    Fall(cem);
    ASSERT_TRUE(WaitUntil([&] { return cemIs(PlayerLifeState::Die_By_Falling); }));
    const double death = Time::RealNow();
    // Only the server's clock jumps. For it Cem's death is 7 seconds older than the player's clock
    // says.
    server.Pass(TimeSpan::FromSeconds(7));  // the player has heard of it so late
    WaitUntil([=] { return Time::RealNow() - death > 2.5; });
    const auto cemNow = cem.Ask<SpawnInfoReply>(NetworkKey::SpawnInfo);
    ASSERT_GT(cemNow.HP, 0);
    // Cem has come back at another place. Sees must send this one from now on, not the place where
    // he stood before.
    cemsPlace = CommonUtils::ParseVector3ToString({cemNow.SP.at(0), cemNow.SP.at(1), cemNow.SP.at(2)});
    EXPECT_TRUE(Sees([&] { return cemIs(PlayerLifeState::Alive); }));
    // Measured on the player's clock: had he waited out those 7 seconds himself, he would be too
    // late.
    EXPECT_LT(Time::RealNow() - death, 5);
}
