/*
 * Plays one match with two processes of this same test binary and checks that both see the same.
 * The first process, Ada, sets up the server's tables, opens the room and forks; the child runs
 * the same test again and finds in its environment that it is Bob. From then on they share the
 * server and a folder of notes, through which each tells the other what it has not seen yet and,
 * at the end, which scores it was shown. Each test calls Meet first and End last, and Ada's part
 * also judges Bob's exit status.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "engine/data/text.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/storage/file.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/match_layers.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/bullet.h"
#include "tests/hud_player.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/paint.h"

/// Notes what a player of the match does.
struct Witness {
    // Compares the player with what the last call left in hp and first, so it has to be called
    // again and again while the match runs. The flags are only ever set, never cleared. Nobody to
    // watch is no error: the call changes nothing.
    void Watch(const Ref<IPlayerInGameplay>& player) {
        if (!player) return;
        const bool isAlive = player->LifeState == PlayerLifeState::Alive;
        // Being alive counts as a return only after a death by shooting has been seen.
        if (hasDied) hasReturned |= isAlive;
        hasDied |= player->LifeState == PlayerLifeState::Die_By_Shoot;
        // The new health is kept even if the look ends below. A look that follows health 0 is
        // skipped, or the refill after a return, say from 0 to 100, would pass for healing once
        // isHurt is set.
        const float before = std::exchange(hp, player->Hp);
        if (!isAlive || before == 0) return;
        const Vec3 place = player->RootTransform()->Position();
        // The origin stands for "no place noted yet". The distance is taken from this first place
        // and not added up step by step, so pacing to and fro within 3 units is no walk.
        if (!hasWalked && first == Vec3()) first = place;
        hasWalked |= Length(Level(place - first)) > 3;
        // The ray starts 0.1 above the player's position and is 0.5 long, so it misses the ground
        // once the player is more than 0.4 above it: at 0.3 it still hits, at 0.5 it does not.
        // Flying would pass the same check, which is why no jump is counted after the first
        // flight.
        hasJumped |= !hasFlown && !Physics::CastRay(place + Vec3{0, 0.1f, 0}, {0, -1, 0}, 0.5f,
                                                    {.layers = MaskOf(MatchLayer::Ground)});
        hasFlown |= player->CurrentFlyState == FlyState::Fly_Up;
        hasChangedWeapon |= player->CurrentWeapon && player->CurrentWeapon->WeaponIndex > 0;
        isHurt |= player->Hp < before;
        isHealed |= isHurt && player->Hp > before;
        // Spares the search through all bullets of the scene once a shot has been seen.
        if (hasShot) return;
        for (const auto& bullet : World::Scene().GetAllBelow<Bullet>())
            hasShot |= bullet->object->IsActive() && bullet->Owner == player;
    }
    // Empty when everything has been seen. The other process searches this text for parts such as
    // "jump", "change" or "healed", so the words here and those in SeeEachOtherFight must be
    // changed together. The space after each keeps them apart.
    std::string Missing() const {
        std::string missing;
        const auto check = [&](bool isSeen, const char* deed) { missing += isSeen ? "" : deed; };
        check(hasWalked, "walk ");
        check(hasJumped, "jump ");
        check(hasFlown, "fly ");
        check(hasChangedWeapon, "change weapons ");
        check(hasShot, "shoot ");
        check(isHurt, "be hurt ");
        check(isHealed, "be healed ");
        check(hasDied, "die ");
        check(hasReturned, "come back ");
        return missing;
    }

    bool hasWalked = false, hasJumped = false, hasFlown = false, hasChangedWeapon = false, hasShot = false;
    bool isHurt = false, isHealed = false, hasDied = false, hasReturned = false;
    Vec3 first;
    float hp = 0;
};

/// Two whole programs in one match. Ada opens a room and starts the other program, in which Bob joins her.
/// Both play by the buttons, and both must see what the other does and how it ends.
class People : public Journey {
protected:
    /// Both have wings that need no rest, the dead come back soon, little is enough to win, and who waits for
    /// the other is not taken for asleep.
    void MakeShortMatches() {
        const auto tables = OwnContentOfTheServer("tables") + "/";
        const auto change = [&](const std::string& table, const std::string& from, const std::string& to) {
            // The text looked for must stand in the table letter by letter. If it does not, find
            // returns npos and replace throws std::out_of_range, so a changed table is noticed
            // here and not by an odd match later.
            auto text = ReadFile(tables + table);
            text.replace(text.find(from), from.size(), to);
            ReplaceFile(tables + table, text);
        };
        change("class_stats.csv", "1;16;43;31;106", "1;16;43;31;106;62");
        change("items.csv", "Countdown_Time=3.5;Cooldown_Time=22", "Countdown_Time=1;Cooldown_Time=1");
        // Just the first brace is replaced, which puts the new keys at the head of the outermost
        // object.
        change("remote_config.json", "{",
               R"({"CRT": 2, "MTDSM": 2, "MTDSW": 0, "THCZTW": 5, "THOZTW": 25, "MTNTM": 600,)");
        // The server reads its tables when it starts, so this comes after the last change.
        server.Kill();
        server.Start();
    }

    /// Ada has painted her first weapon.
    void Paint() {
        ChangeAccount([](Account& account) {
            // The new skin is tied to the item in slot 1 by that item's Id, so the first character
            // must have one there. Skin 200003 is the one whose pattern PaintOn calls "waves".
            auto& hero = account.Characters.at(0);
            const auto weapon = std::ranges::find(hero.Items, 1, &Item::Slot);
            hero.Skins.push_back({.WSID = account.NextId(),
                                  .CO = R"(["1/0.8/0/1","0.9/0/0.5/1","0.1/0.2/1/1"])",
                                  .TI = "2/2",
                                  .OF = "0.5/0.25",
                                  .RO = "30",
                                  .SSTID = 200003,
                                  .IE = true,
                                  .PIID = weapon->Id});
        });
        StartAgain();
    }
    // Empty as long as there is no player or no weapon; the fight asks again until it gets a text.
    static std::string PaintOfFirstWeapon(const Ref<IPlayerInGameplay>& player) {
        if (!player || player->Weapons.empty()) return "";
        const auto model = player->Weapons[0]->object->GetBelow<MeshRenderer>();
        return PaintOn(*model->Materials().at(0));
    }

    // Nearer than 9 units and within about 14 degrees of the middle of the view, as the cosine of
    // 14 degrees is 0.97.
    static bool IsInFront(const IPlayerInGameplay& other) {
        const auto& eye = CameraFollowPlayer::Instance->mainCamera->object;
        const Vec3 way = other.CenterPosition() - eye->Position();
        return Length(way) < 9 && Dot(Unit(way), eye->Forward()) > 0.97f;
    }

    // Runs in both processes and ends when the match is being played. PEOPLE_SERVER is set by
    // StartBob for the child, so whoever lacks it is Ada. A failed ASSERT leaves just this
    // function, which is why the tests ask HasFatalFailure before they go on.
    void Meet(const std::string& mode) {
        const char* adasServer = getenv("PEOPLE_SERVER");
        isAda = !adasServer;
        if (isAda) {
            MakeShortMatches();
            // Set before the fork, so that Bob inherits it and both write their notes to the same
            // folder.
            setenv("PEOPLE_FOLDER", folder.path.c_str(), 1);
        } else {
            // Bob needs no server of his own. His client must be pointed at Ada's before it enters
            // the lobby.
            server.Kill();
            setenv("BOLTYARD_DEPLOYMENT", adasServer, 1);
        }
        EnterLobby();
        if (isAda) Paint();

        auto& session = *NetworkManager::Instance;
        if (isAda) {
            session.SendDataToServer(NetworkKey::CreateRoom, CreateRoomRequest{.GID = mode}, {}, 5, 1);
        } else {
            const JoinRoomRequest request{.RID = std::stoll(getenv("PEOPLE_ROOM"))};
            session.SendDataToServer(NetworkKey::JoinRoom, request, {}, 5, 1);
        }
        ASSERT_TRUE(WaitUntil([&] { return bool(session.RoomInfoRespondData); }));
        session.ChangeTeam(isAda ? 1 : 2, {});
        if (isAda) {
            StartBob();
            // Ada holds StartMatch back until Bob's record in her room shows what he sends in his
            // own branch.
            ASSERT_TRUE(WaitForLong([] {
                const auto bob = Other();
                return bob && bob->TI == 2 && bob->SR;
            })) << "Bob does not come";
            session.SendDataToServer(NetworkKey::StartMatch, StartMatchRequest{}, {}, 5, 1);
        } else {
            session.SendDataToServer(NetworkKey::Ready, nullptr, {}, 5, 1);
        }
        ASSERT_TRUE(WaitForLong([] { return Gameplay::Current->State == GameplayState::Playing; }));
        // End measures the pay against this, so it is taken before the match can be won.
        goldBefore = NetworkManager::PlayerData->G;
    }

    void StartBob() {
        const auto room = std::to_string(NetworkManager::Instance->RoomInfoRespondData->TId);
        // The child runs this one test and no other, for example with
        // --gtest_filter=People.SeeEachOtherFight.
        const auto filter =
            Join("--gtest_filter=People.", testing::UnitTest::GetInstance()->current_test_info()->name());
        // Ada goes on with the child's process id, which End waits for. The child sets up its
        // environment and then becomes a fresh program.
        bob = fork();
        if (bob != 0) return;
        setenv("PEOPLE_SERVER", getenv("BOLTYARD_DEPLOYMENT"), 1);
        setenv("PEOPLE_ROOM", room.c_str(), 1);
        // Numbers 0 to 2 stay open for Bob's output. Closing copies in the child leaves Ada's own
        // descriptors working, whereas copies that lived on in Bob would hold a connection open
        // after Ada has closed hers.
        for (int file = 3; file < 256; ++file) close(file);  // the connections are Ada's
        if (pictureFolder.empty()) execl("/proc/self/exe", "journeys", filter.c_str(), nullptr);
        const auto bobsPictures = pictureFolder + "/bob";
        execl("/proc/self/exe", "journeys", filter.c_str(), "--pictures", bobsPictures.c_str(), "1280x720",
              nullptr);
        // Reached only when execl has failed. _exit skips the exit handlers and buffers copied
        // from Ada, and the 1 makes End report a failure.
        _exit(1);
    }

    /// Whoever is in the room besides the player.
    static Shared<CharacterRecord> Other() {
        // Null while the player is alone. With more than two in the room it would be whichever
        // comes first.
        for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
            if (name != NetworkManager::PlayerData->N) return player;
        }
        return nullptr;
    }

    // What one of them tells the other beside the game.
    static std::string Note(const std::string& name) { return getenv("PEOPLE_FOLDER") + ("/" + name); }
    static void WriteNote(const std::string& name, const std::string& text) { ReplaceFile(Note(name), text); }
    /// A question mark as long as there is none.
    static std::string ReadNote(const std::string& name) {
        // The question mark names no deed, so nothing is asked of the player yet. It is not empty
        // either, so Ada does not take it for "Bob has seen everything".
        return std::filesystem::exists(Note(name)) ? ReadFile(Note(name)) : "?";
    }

    // Gives the condition up to sixteen times the patience of WaitUntil. The condition may act as
    // well as ask, as the play functions below do; it is called until it returns true.
    static bool WaitForLong(const std::function<bool()>& isSo) {
        for (int i = 0; i < 16; ++i) {
            if (WaitUntil(isSo)) return true;
        }
        return false;
    }

    static bool IsOver() { return Gameplay::Current->State == GameplayState::GameOver; }

    /// Both are told the same, are paid, and stand in the lobby again.
    void End() {
        // Called by both when the match is over. The result is read and noted down before
        // LeaveResult takes the player back to the lobby.
        ASSERT_TRUE(IsOver());
        const auto result = NetworkManager::Instance->MatchResultRespondData;
        ASSERT_TRUE(result && result->LocalPlayerScore);
        // The winner comes first, then one line for each player in the order of the result. Ada
        // compares the two notes as plain text, so a different order would count as a difference
        // too.
        std::string scores = Join(NameOf(result->W), "\n");
        for (const auto& player : result->LP) {
            scores += player->N;
            for (const std::int64_t value : {player->K, player->D, player->A})
                scores += " " + std::to_string(value);
            scores += Join(" ", std::to_string(player->MP), " ", std::to_string(player->G), "\n");
        }
        WriteNote(isAda ? "ada" : "bob", scores);
        const auto gold = result->LocalPlayerScore->G;
        EXPECT_GT(gold, 0);
        LeaveResult();
        EXPECT_EQ(NetworkManager::PlayerData->G, goldBefore + gold);
        EXPECT_FALSE(GameplayController::Instance);
        if (!isAda) return;
        int status = 1;
        // WNOHANG returns 0 at once while Bob still runs, so Ada's program is not blocked in
        // waitpid. The status starts at 1, so that a Bob who never ends fails the next check as
        // well.
        EXPECT_TRUE(WaitForLong([&] { return waitpid(bob, &status, WNOHANG) == bob; }));
        EXPECT_EQ(status, 0) << "Bob has missed something";
        // Bob has ended by now, so his note is complete.
        EXPECT_EQ(ReadNote("ada"), ReadNote("bob"));
    }

    /// Ada goes there and stays until she has won; both see that it is hers.
    void TakeZone(const Ref<AutoCheckPlayerTriggerZone>& zone) {
        HudPlayer hands;
        double last = Time::RealNow();
        bool isSeen = false;
        const auto play = [&] {
            const double now = Time::RealNow();
            // The real time since the last call, which tells the hands how long a step they play.
            const auto seconds = static_cast<float>(now - std::exchange(last, now));
            if (IsOver()) return true;
            const auto place = zone->object->Position();
            const bool isThere = Length(Gameplay::Current->LocalPlayer->object->Position() - place) < 2;
            // Bob rests throughout, which leaves the zone to Ada. She walks until she is less than
            // 2 units from its middle and then stands still.
            isAda && !isThere ? hands.Play(seconds, place) : hands.Rest();
            // 1 is the team that Ada chose in Meet.
            if (zone->ZoneState != 1) return false;
            if (!std::exchange(isSeen, true)) WaitFor("Score/Time");  // for its picture
            return false;
        };
        EXPECT_TRUE(WaitForLong(play));
        EXPECT_TRUE(isSeen);
        EXPECT_EQ(NetworkManager::Instance->MatchResultRespondData->W, MatchWinner::Team_Win_1);
        End();
    }

    bool isAda = true;
    pid_t bob = 0;
    std::int64_t goldBefore = 0;
};

TEST_F(People, SeeEachOtherFight) {
    Meet("TEAM_DEATH_PRACTICE");
    if (HasFatalFailure()) return;
    // Or who only waits to be hit kills the other one again, which ends the match.
    UserSettingManager::Current->EnableAutoShoot = UserSettingData::EnableAutoShoot_Off;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    HudPlayer hands;
    Witness own, others;
    double last = Time::RealNow();
    const auto press = [](const char* button) { GameplayUi::Instance->object->Call(button); };
    const auto takeMedicine = [] {
        const auto slots = GameplayUi::Instance->object->Get<ItemSlots>();
        // Uses the first slot that holds something other than a weapon, and does nothing if there
        // is none.
        for (int slot = 0; slots->HasSlot(slot); ++slot) {
            const auto& button = slots->BarSlot(slot);
            if (button->HasItem() && !button->IsWeaponSlot) return slots->UseItem(slot);
        }
    };
    // Written before the fight starts, so it is there when Bob compares it after the end.
    if (isAda) WriteNote("paint", PaintOfFirstWeapon(Gameplay::Current->LocalPlayer));
    std::string paint;  // as Bob sees it
    bool isPictured = false, hasFallen = false;
    // Medicine is for the wounded, and who is well falls from a height that hurts.
    const auto showHealing = [&](const IPlayerInGameplay& self) {
        // One fall is reported for each spell of full health. Unhurt, the player falls and
        // hasFallen is set, so the next calls send nothing; once Hp is below MaxHp, medicine is
        // taken and hasFallen is cleared, and when health is full again the next fall may follow.
        constexpr int height = 9;
        const bool isWounded = self.Hp < self.MaxHp;
        if (isWounded) takeMedicine();
        if (!isWounded && !hasFallen)
            NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{.H = height}, nullptr, 5,
                                                       1);
        hasFallen = !isWounded;
    };
    // Each does what the other has not seen yet, and dies once. Then Ada makes an end, if Bob has not done
    // so.
    const auto play = [&] {
        const double now = Time::RealNow();
        const auto seconds = static_cast<float>(now - std::exchange(last, now));
        if (IsOver()) return true;
        const auto& self = Gameplay::Current->LocalPlayer;
        const auto guest = Other();
        // Null until the other one is in the room and has a figure in the match. Watch ignores
        // that, and the player rests below.
        const auto other = guest ? Gameplay::Current->FindPlayer(guest->N) : nullptr;
        if (paint.empty()) paint = PaintOfFirstWeapon(other);
        if (!isPictured && other && IsInFront(*other)) {
            isPictured = true;
            TakePicture("the other one");
        }
        own.Watch(self);
        others.Watch(other);
        const auto missing = others.Missing();
        // The file is rewritten only when the list has changed, not at each call.
        if (missing != ReadNote(isAda ? "ada misses" : "bob misses"))
            WriteNote(isAda ? "ada misses" : "bob misses", missing);
        // The notes are read crosswise: Ada writes what she misses in Bob, and Bob reads it to
        // learn what he still has to show.
        const auto wanted = ReadNote(isAda ? "bob misses" : "ada misses");
        const auto wants = [&](const char* deed) { return wanted.find(deed) != wanted.npos; };
        // Each hunts until the other has died once. After that Bob lets Ada be, and she hunts
        // again only when both lists are empty: if Bob still misses "jump ", she jumps first and
        // the match goes on.
        const bool isHunting = !others.hasDied || (isAda && missing.empty() && wanted.empty());
        if (self->LifeState != PlayerLifeState::Alive || !other) {
            hands.Rest();
            hasFallen = false;
        } else if (wants("jump") || wants("fly")) {
            // The jump comes before the flight, because Witness counts no jump once it has seen a
            // flight.
            hands.Rest();
            if (self->IsGrounded()) press(wants("jump") ? "Click_Jump" : "Click_Fly");
        } else {
            isHunting ? hands.Play(seconds, other->RootTransform()->Position()) : hands.Rest();
            if (own.hasShot && wants("change")) GameplayUi::Instance->SelectSlot(1, false);
            if (wants("healed")) showHealing(*self);
        }
        return false;
    };
    // Only the end of the match ends this loop; whether every deed was seen is checked afterwards.
    EXPECT_TRUE(WaitForLong(play));
    EXPECT_EQ(others.Missing(), "") << "is not seen of the other one";
    if (!isAda) {
        EXPECT_EQ(paint, ReadNote("paint"));
    }
    End();
}

TEST_F(People, SeeWhoHoldsTheZone) {
    Meet("CONTENTION_PRACTICE");
    // Both processes run this body, but TakeZone lets Ada alone walk.
    if (!HasFatalFailure()) TakeZone(MapInfo::Instance->contentionPoint);
}

TEST_F(People, SeeWhoseFlagFlies) {
    Meet("OCCUPY_PRACTICE");
    if (!HasFatalFailure()) TakeZone(MapInfo::Instance->GetOccupyPoint(0));
}
