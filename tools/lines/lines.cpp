// Whole games without windows play one match, each behind a line of its own. Each writes down where it is and
// where it sees the others; then this tells how late they are shown, and how far from their true way:
//     lines run LINE...     everybody runs, jumps, rolls, flies and dashes by the same timetable
//     lines fight LINE...   with all weapons and with skills, for two minutes; also tells whether all have
//     seen the same scores
//     lines play LINE...    with random thumbs, on some map, for five minutes; some are called away or lose
//     their line. Tells how often others are seen to do what they do not do, or not seen to do what they do
// A line is the milliseconds one way and, if wanted, by which share they vary, which share of the packets is
// lost at first, how many kilobytes go through in a second, and for how many milliseconds nothing does every
// 4 s:
//     lines run 0 80,0.3,0.02 80,0.3,0.02 40,0,0,12 40,0,0,0,300

#include <sys/wait.h>

#include "engine/canvas/input_field.h"
#include "engine/data/random.h"
#include "engine/navigation/navigation.h"
#include "engine/storage/file.h"
#include "game/bots/patrol_setup.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "tests/hud_player.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/network.h"
#include "tools/lines/bad_line.h"
#include "tools/lines/fork.h"
#include "tools/lines/sights.h"
#include "tools/lines/thumbs.h"
#include "tools/lines/witness.h"

namespace {

/// What all devices know.
struct Meeting {
    // Stays 0 until device 0 has its room; the others wait for another value before they join.
    std::atomic<std::int64_t> room;
    // Each device sets it when its match has begun. The first to do so narrows all lines, as every
    // line process reads this same flag.
    std::atomic<bool> isPlaying;
};

// Points into memory that is shared before the first fork. The other globals here are copied by a
// fork, so a change to them in one process reaches nobody else.
Meeting* meeting;
std::string deed, deployment, folder;
int devices = 0;
// The counter of the loop in main. A forked process keeps the value of that moment, and so knows
// which device it is.
int number = 0;  // of this device

// In the order of the timetable. The numbers are written into the notes, and All is both their
// count and the sign that the run is over.
enum Act { Running, Sidesteps, Jumps, Rolls, Flights, Halts, Dashes, All };

// Tell cuts the number off the end again, so it has to stay the last part of the name.
std::string NameOf(int device) { return "Runner" + std::to_string(device); }
std::string FileOf(int device) { return Join(folder, "/", std::to_string(device), ".txt"); }

// Seconds of the steady clock, which all processes of one machine share. Only so can times from
// different files be compared.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

// One device, as a test fixture that runs in a forked process of its own. It goes from the lobby
// into the common room and the match, does its deed frame by frame inside Wait, and collects its
// notes in memory until the deed is over.
class LinePlayer : public Journey {
public:
    /// Everybody has wings and all weapons, and dashes often.
    static void MakeContent(const std::string& content) {
        // The changes are patterns with their replacements: a skill line that starts with
        // 11,0,1,Cooldown=20 keeps its start and ends with Cooldown=3.
        Journey::MakeContent(
            content,
            {{"items.csv", "Countdown_Time=3.5;Cooldown_Time=22", "Countdown_Time=1.5;Cooldown_Time=1"},
             {"skills.csv", "\n(1[12],0,[01]),Cooldown=[0-9]+", "\n$1,Cooldown=3"}});
        // At random play people shall die and come back. In the other deeds a death would tear a
        // hole into the tracks, as Note leaves out the dead.
        const std::string health = deed == "play" ? "600" : "30000";
        ReplaceFile(
            content + "/tables/class_stats.csv",
            Join("classType,Health,WeaponSlots,StartItems\nGuardian,", health, ",8,1;43;31;62\nGunner,",
                 health, ",8,16;36;56;62\nAssassin,", health, ",8,6;21;26;62\n"));
    }

protected:
    // The base class brings a server of its own, which is not wanted here. The variable has to
    // lead to the common one before Play signs in.
    LinePlayer() {
        server.Kill();  // all play on the same one
        setenv("BOLTYARD_DEPLOYMENT", deployment.c_str(), 1);
    }

    // A failed ASSERT only leaves the function it stands in, so each stage asks whether the one
    // before has failed. The notes are written in any case, with whatever has been collected until
    // then.
    void Play() {
        EnterLobby();
        if (!HasFatalFailure()) Meet();
        if (!HasFatalFailure()) deed == "run" ? Run() : deed == "fight" ? Fight() : PlayAtRandom();
        ReplaceFile(FileOf(number), seen_);
    }

private:
    void EnterLobby() {
        SignIn();
        if (HasFatalFailure()) return;
        // Dealt out in turn: devices 0 and 3 are Assassins, 1 is a Gunner, 2 a Guardian.
        const char* const classes[]{"Assassin", "Gunner", "Guardian"};  // two of them can dash
        Tap(Join("CreateCharacterPanel/", classes[number % 3]));
        Player::Find("CreateCharacterPanel/Who/Name")->Get<InputField>()->text = NameOf(number);
        Tap("CreateCharacterPanel/Create");
        WaitFor("LobbyPanel/Battle");
    }

    // Device 0 opens the room and starts the match, the others follow. Each step waits for what
    // the step before has brought about, since the devices have no common order but this.
    void Meet() {
        auto& session = *NetworkManager::Instance;
        Wait(0.1);  // the steps until here were no true time
        session.GetUtcTime({UiManager::Instance, [](int, int) {}}, 15);
        Wait(1.5);
        const auto send = [&](auto key, const auto& request) {
            session.SendDataToServer(key, request, {}, 5, 1);
        };
        if (number == 0) {
            // A map from 0 to 3 at random play; otherwise the same one each time, so that runs can
            // be compared.
            const int map = deed == "play" ? static_cast<int>(std::random_device()() % 4) : 0;
            send(NetworkKey::CreateRoom, CreateRoomRequest{.GID = "TEAM_DEATH_PRACTICE", .MID = map});
            ASSERT_TRUE(Wait(20, [&] { return bool(session.RoomInfoRespondData); }));
            // Told only after the answer has come, as there is no number to join before.
            meeting->room = session.RoomInfoRespondData->TId;
        } else {
            ASSERT_TRUE(Wait(120, [] { return meeting->room != 0; }));
            send(NetworkKey::JoinRoom, JoinRoomRequest{.RID = meeting->room});
            ASSERT_TRUE(Wait(20, [&] { return bool(session.RoomInfoRespondData); }));
        }
        // Even devices go to team 1, odd ones to team 2, so that even two devices are enemies.
        session.ChangeTeam(number % 2 + 1, {});
        Wait(0.5);
        if (number > 0) {
            session.SendDataToServer(NetworkKey::Ready, nullptr, {}, 5, 1);
        } else {
            // Device 0 passes by its name, because it never sends Ready itself.
            const auto isReady = [&](const auto& player) {
                return player.second->N == NameOf(0) || (player.second->SR && player.second->TI != 0);
            };
            // The count has to be right as well: while device 0 is still alone in the room, all of
            // those present are ready.
            ASSERT_TRUE(Wait(120, [&] {
                return std::ssize(session.PlayersInRoom) == devices &&
                       std::ranges::all_of(session.PlayersInRoom, isReady);
            }));
            send(NetworkKey::StartMatch, StartMatchRequest{});
        }
        ASSERT_TRUE(Wait(120, [] { return Gameplay::Current->State == GameplayState::Playing; }));
        // Without automatic fire, what a device does depends on the buttons that its deed presses.
        UserSettingManager::Current->EnableAutoShoot = 0;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
        meeting->isPlaying = true;
    }

    // ---- Time goes by, 60 frames a second

    static bool Wait(
        double seconds, const std::function<bool()>& isSo = [] { return false; }) {
        // Returns true as soon as isSo holds and false when the time is up. isSo is asked once
        // before every frame, so the deeds do their whole work in it and return true to end. A
        // frame that took 0.4 s is split: 0.15 s are skipped and 0.25 s are played, so that no
        // step gets too long and the game still keeps up with the clock.
        constexpr double frame = 1 / 60.0, longest = 0.25;
        // The distance between the two clocks, taken at the first call and kept for all later
        // ones. Time lost between two calls is therefore made up for in the next.
        static const double begin = Now() - Time::RealNow();
        for (const double end = Now() + seconds; !isSo();) {
            const double last = begin + Time::RealNow();
            if (last >= end) return false;
            // Until the next frame is due. If it is overdue the duration is negative, and the
            // sleep ends at once.
            std::this_thread::sleep_for(std::chrono::duration<double>(last + frame - Now()));
            const double passed = Now() - last, step = std::min(passed, longest);
            Time::Skip(passed - step);
            RunFrame(static_cast<float>(step));
        }
        return true;
    }

    // Writes a line for each living player, this one included: act, name, time and place, parted
    // by spaces. A device's line about itself is the truth with which Tell compares what the
    // others saw.
    void Note(int act) {
        const auto now = std::to_string(Now());
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player || !player->RootTransform() || player->LifeState != PlayerLifeState::Alive) continue;
            const Vec3 place = player->RootTransform()->Position();
            for (const auto& word : {std::to_string(act), name, now, std::to_string(place.x),
                                     std::to_string(place.y), std::to_string(place.z)})
                seen_ += word + " ";
            seen_ += '\n';
        }
    }

    // ---- What it does, by the HUD

    static void Steer(Vec2 way) {
        // Goes by whether the hero moves, so it can be called in every frame: the drag is begun
        // before the first lean and ended only if there is one.
        const auto stick = GameplayUi::Instance->object->GetBelow<VariableJoystick>();
        if (!stick) return;
        if (way == Vec2{}) {
            if (Gameplay::Current->IsMoving) stick->onEndDragCallback();
            return;
        }
        if (!Gameplay::Current->IsMoving) stick->onBeginDragCallback();
        stick->Lean(way);
    }

    // Steering is done with the camera, as the stick points forward in most acts. Corners nearer
    // than 0.7 m on the level are dropped, and when none is left the next call looks for a way to
    // another random point. A search may find nothing; then the view stays as it is.
    void LookAlongWay() {
        const Vec3 place = Gameplay::Current->LocalPlayer->object->Position();
        if (way_.empty()) {
            const auto& goals = PatrolSetup::Instance;
            way_ = Navigation::FindPath(place, goals->GetRandomGlobalPoint()->Position());
        }
        while (!way_.empty() && Length(Level(way_.front() - place)) < 0.7f) way_.erase(way_.begin());
        if (!way_.empty())
            CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(Level(way_.front() - place))), 0.15f);
    }

    /// Those that lead to others.
    static void UseSkills() {
        // A button without a skill counts as None and is passed over. Press and release come in
        // the same frame, and whether the skill has cooled down is not asked.
        for (const auto& button : World::Scene().GetAllBelow<SkillButton>()) {
            const auto type = button->Skill ? static_cast<SkillType>(button->Skill->SID) : SkillType::None;
            if (type != SkillType::Spurt && type != SkillType::Transfer && type != SkillType::Snare) continue;
            button->object->Call("Click_UseSkill");
            button->object->Call("Release_UseSkill");
        }
    }

    void Run() {
        constexpr double length = 9;  // seconds of each act
        double next = 0;
        Wait(600, [&] {
            // The clock of the match is common to all, so all do the same act at the same time.
            // One second is left free at the start; then seven acts of 9 s follow, and the run
            // ends at 64 s.
            const double clock = Gameplay::Current->MatchClock - 1;
            const int act = static_cast<int>(clock / length);
            // Asked before the hero is looked at, so that somebody who is dead at the end does not
            // wait for the 600 s.
            if (act >= All) return true;
            const auto& hero = Gameplay::Current->LocalPlayer;
            if (clock < 0 || !hero || hero->LifeState != PlayerLifeState::Alive) return false;
            Note(act);
            LookAlongWay();
            // Changes sides after each span: with 0.6 s it is false at 0.5, true at 0.7 and false
            // again at 1.3.
            const auto turn = [&](double seconds) { return static_cast<int>(clock / seconds) % 2 == 1; };
            Steer(act == Sidesteps            ? Vec2{turn(0.6) ? 1.f : -1.f, 0}
                  : act == Halts && turn(0.7) ? Vec2{}
                                              : Vec2{0, 1});
            // Walking and looking go on in each frame, but buttons are pressed at most every 1.1
            // s.
            if (clock < next) return false;
            const auto& hud = GameplayUi::Instance->object;
            if (act == Jumps) hud->Call("Click_Jump");
            if (act == Rolls) hud->Call("Click_Spin");
            // Pressed only out of Idle, unlike the jump and the roll, which go by time alone.
            if (act == Flights && hero->CurrentFlyState == FlyState::Idle) hud->Call("Click_Fly");
            if (act == Dashes) UseSkills();
            next = clock + 1.1;
            return false;
        });
    }

    void Fight() {
        constexpr double length = 120, secondsOfAWeapon = 8;
        HudPlayer hands;
        double last = Now(), skills = 0;
        int slot = 0;
        Wait(600, [&] {
            const double clock = Gameplay::Current->MatchClock;
            if (clock > length) return true;
            Note(Running);
            const double now = Now();
            // The hands get the true seconds since their last call, however long the frame was.
            hands.Play(static_cast<float>(now - std::exchange(last, now)));
            const auto& hero = Gameplay::Current->LocalPlayer;
            // Comes after the hands have played, so that with a melee weapon this way forward
            // replaces theirs.
            if (hero && hero->IsHoldingMeleeWeapon && Gameplay::Current->IsMoving) Steer({0, 1});
            if (clock > skills) {
                UseSkills();
                skills = clock + 1.1;
            }
            // Changes every 8 s: slot 1 at 8 s, slot 2 at 16 s, slot 0 again at 24 s. The exchange
            // lets only the first frame of each span pass. The hands rest before the weapon
            // changes under them.
            const int next = static_cast<int>(clock / secondsOfAWeapon);
            if (next == std::exchange(slot, next)) return false;
            hands.Rest();
            GameplayUi::Instance->SelectSlot(next % 3, false);
            return false;
        });
        Wait(3);  // the last news may still be on its way
        // One line in the order of the devices, so that equal scores give equal text on all of
        // them. It begins with a word where the lines of Note begin with a number, by which Read
        // tells them apart.
        seen_ += "scores";
        for (int i = 0; i < devices; ++i) {
            const auto& score = *Gameplay::Current->Book.scores.at(NameOf(i));
            for (const int points : {int{score.K}, int{score.D}, int{score.A}, int{score.MP}})
                seen_ += " " + std::to_string(points);
        }
        seen_ += '\n';
    }

    void PlayAtRandom() {
        constexpr double length = 300;
        // A fork copies the state of the generator too; without a new seed all devices would draw
        // the same numbers.
        Random::engine.seed(std::random_device()());
        Thumbs thumbs;
        // The next break is set by the clock of the match, the return of the line by that of the
        // machine.
        double last = Now(), lineBreaksAt = 10, lineIsBackAt = 0;
        Wait(2 * length, [&] {
            const double now = Now(), clock = Gameplay::Current->MatchClock;
            if (clock > length || Gameplay::Current->State != GameplayState::Playing) return true;
            // Answers the popups that offer a way back, but not before the line is there again.
            for (const char* way : {"ReconnectPopup/Again", "DisconnectPopup/Restart"})
                if (!isNetworkDown && Player::Find(way)) player.Tap(way);
            // Sights are noted only in the last of these cases. The frames without notes leave a
            // hole in the times, by which the witness later knows when somebody was cut off and
            // excuses him.
            if (isNetworkDown) {
                isNetworkDown = now < lineIsBackAt;
            } else if (clock > lineBreaksAt) {
                lineBreaksAt = clock + Random::Between(15.f, 40.f);
                // One time in two the player is called away, otherwise the line is cut for up to 4
                // s.
                if (Random::Between(0, 2) == 0) {
                    BeCalledAway();
                } else {
                    isNetworkDown = true;
                    CutConnections();
                    lineIsBackAt = now + Random::Between(0.5f, 4.f);
                }
            } else if (!ReconnectPopup::IsReconnecting) {
                NoteSights(seen_, now);
            }
            thumbs.Play(static_cast<float>(now - std::exchange(last, now)));
            return false;
        });
    }

    // The process truly sleeps, so no frame runs and nothing is answered meanwhile. The same
    // seconds are skipped in the game, which keeps its clock level with the machine's, as Wait
    // expects.
    static void BeCalledAway() {
        const float seconds = Random::Between(0.5f, 5.f);
        World::ChangePause(true);
        std::this_thread::sleep_for(std::chrono::duration<float>(seconds));
        Time::Skip(seconds);
        World::ChangePause(false);
    }

    // The corners still ahead, the next one first.
    std::vector<Vec3> way_;
    // The text of this device's file. Random play fills it in the form of NoteSights, the other
    // deeds in that of Note.
    std::string seen_;
};

TEST_F(LinePlayer, Plays) { Play(); }

namespace {

struct Seen {
    // Also holds the track of the device's own player. Acts are kept apart so that lateness is
    // found for each of them.
    std::map<std::pair<std::string, int>, Track> tracks;  // by name and act
    std::string scores;
};

// Reverses Note: the words are act, name, time, x, y and z. A line with fewer of them throws.
Seen Read(const std::string& file) {
    Seen seen;
    const auto text = ReadFile(file);
    for (const auto line : Parts(text, '\n')) {
        if (line.starts_with("scores")) {
            seen.scores = line;
            continue;
        }
        const auto words = Parts(line, ' ');
        int act = 0;
        Track::Point point{};
        ReadNumber(words.at(0), act);
        ReadNumber(words.at(2), point.time);
        ReadNumber(words.at(3), point.place.x);
        ReadNumber(words.at(4), point.place.y);
        ReadNumber(words.at(5), point.place.z);
        seen.tracks[{std::string(words[1]), act}].points.push_back(point);
    }
    return seen;
}

void TellSights() {
    std::vector<Sights> sights;
    for (int i = 0; i < devices; ++i) sights.push_back(ReadSights(ReadFile(FileOf(i))));
    Witness witness;
    for (int viewer = 0; viewer < devices; ++viewer) {
        for (int other = 0; other < devices; ++other) {
            const auto name = NameOf(other);
            // Somebody may never have been in sight of this viewer. The truth about him is what he
            // noted of himself.
            if (other != viewer && sights[viewer].contains(name))
                witness.Compare(sights[viewer][name], sights[other][name],
                                Join(name, " on ", std::to_string(viewer)));
        }
    }
    witness.Print();
}

void Tell(const std::vector<std::string>& lines) {
    std::vector<Seen> seen;
    for (int i = 0; i < devices; ++i) seen.push_back(Read(FileOf(i)));
    std::puts(
        "the others, seen through the line |    late | at most | wrong by | jump in a frame | in a dash");
    for (int viewer = 0; viewer < devices; ++viewer) {
        std::vector<double> late;
        float wrong = 0, jump = 0, inDash = 0;
        for (const auto& [key, track] : seen[viewer].tracks) {
            const auto& [name, act] = key;
            if (name == NameOf(viewer)) continue;
            // Takes the number from the name: the prefix has six letters, so Runner7 gives 7.
            const int other = std::stoi(name.substr(NameOf(0).size() - 1));
            // The other must have noted himself in the same act, otherwise at throws.
            const auto sight = Compare(seen[other].tracks.at(key), track);
            late.push_back(sight.late);
            // Dashes are kept out of this and have a jump column of their own, so that their long
            // steps do not hide what goes wrong in the other acts.
            if (act != Dashes) wrong = std::max(wrong, sight.wrong);
            float& most = act == Dashes ? inDash : jump;
            most = std::max(most, sight.jump);
        }
        if (late.empty()) continue;
        // Sorted for the middle and the last value: of five, the third is printed as usual and the
        // fifth as the most.
        std::ranges::sort(late);
        std::printf("%-33s | %4.0f ms | %4.0f ms | %6.2f m | %13.2f m | %6.2f m\n", lines[viewer].c_str(),
                    late[late.size() / 2] * 1000, late.back() * 1000, wrong, jump, inDash);
    }
    const auto isSame = [&](const Seen& each) { return each.scores == seen[0].scores; };
    if (deed == "fight")
        std::puts(std::ranges::all_of(seen, isSame) ? "all have seen the same scores"
                                                    : "!! THE SCORES DIFFER");
}

}  // namespace

int main(int count, char** words) {
    deed = count > 1 ? words[1] : "";
    // The smaller of count and 2 keeps the range empty when no deed is given, instead of beginning
    // behind its end.
    const std::vector<std::string> lines(words + std::min(count, 2), words + count);
    devices = static_cast<int>(lines.size());
    if ((deed != "run" && deed != "fight" && deed != "play") || devices < 2 || devices > 10) {
        std::fputs(
            "lines run LINE...\nlines fight LINE...\nlines play LINE...\ntwo to ten lines, such as 80,0.3\n",
            stderr);
        return 2;
    }
    // Has to come before the forks; memory shared later would belong to one process alone.
    meeting = ShareWithForks<Meeting>();
    folder = std::filesystem::temp_directory_path() / "lines";
    // Notes of an earlier run must not be taken for those of this one.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);

    // Needs the deed, which decides on the health, and has to be done before the server starts
    // with this content.
    LinePlayer::MakeContent(folder + "/content");
    LocalServer server(folder + "/server", folder + "/content");
    // Must be set by now, as no string can be made from null. Each game sets it again after it has
    // killed its own server.
    deployment = getenv("BOLTYARD_DEPLOYMENT");
    const auto address = server.Address();
    // What follows the colon: host:7000 gives 7000.
    const int serverPort = std::stoi(address.substr(address.find(':') + 1));

    testing::InitGoogleTest();
    std::vector<pid_t> games;
    for (number = 0; number < devices; ++number) {
        // Made before both forks, so that the line and its game know the same port.
        BadLine line(BadLine::Read(lines[number]), serverPort);
        const int port = line.Port();
        // Its process is not kept for waiting, since it never returns. It is killed when this one
        // ends.
        Fork([&]() -> int { line.Run(meeting->isPlaying); });
        // The result of the tests becomes the exit status, 0 if all went well.
        games.push_back(Fork([&] {
            BadLine::Take(port, serverPort);
            return RUN_ALL_TESTS();
        }));
    }
    bool areFine = true;
    for (const auto game : games) {
        int status = 0;
        // Waits for every game even after one has failed. A game that was killed by a signal has a
        // status other than 0 as well.
        waitpid(game, &status, 0);
        areFine = areFine && status == 0;
    }
    // Compared only if all games succeeded, because each device needs the notes of the others. The
    // folder is told in any case.
    if (areFine) deed == "play" ? TellSights() : Tell(lines);
    std::printf("what each has seen is in %s\n", folder.c_str());
    return !areFine;
}
