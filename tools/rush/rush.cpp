// Whole games without windows, each behind a line of its own, whose players press at random in lobby, search,
// room and invitation, often in the moment of an answer; in each fourth round some answers come too late.
//     rush [rounds = 20] [players = 3] [milliseconds one way, at most = 300] [number: much the same again]
// After each round everybody must come to rest, see the same as the others and the server, and be able to
// search a match or to open a room. Tells after "!!" who was not, and what he had done and heard before.

#include <sys/mman.h>
#include <sys/wait.h>

#include <deque>
#include <random>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/log/log.h"
#include "game/core/user_setting_manager.h"
#include "game/data/friend_records.h"
#include "game/data/match_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/journeys/journey.h"
#include "tools/lines/bad_line.h"
#include "tools/lines/fork.h"

namespace {

/// What all games know.
struct Meeting {
    struct Seat {
        std::atomic<int> step;
        std::atomic<std::int64_t> user, room;
        char friendsId[100], view[1000];  // the room as he sees it
    };
    Seat seats[8];
    std::atomic<int> faults;
};

Meeting* meeting;
std::string deployment;
pid_t serverProcess = 0;
int rounds = 20, players = 3, seed = 0;
int number = 0;  // of this game

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Write(char (&place)[1000], const std::string& text) { std::snprintf(place, 1000, "%s", text.c_str()); }

}  // namespace

class HastyPlayer : public Journey {
protected:
    HastyPlayer() : chance_(seed * 10 + number) {
        server.Kill();  // all play on the same one
        setenv("BOLTYARD_DEPLOYMENT", deployment.c_str(), 1);
    }

    void Play() {
        SignIn();
        ASSERT_FALSE(HasFatalFailure());
        Player::Find("CreateCharacterPanel/Who/Name")->Get<InputField>()->text =
            "Hasty" + std::to_string(number);
        Tap("CreateCharacterPanel/Create");
        Arrive();
        MakeFriends();
        for (round_ = 1; round_ <= rounds; ++round_) {
            GoHome();
            Meet();
            Press();
            if (!Wait(60, IsAtRest)) GiveUp("does not come to rest");
            Meet();
            Compare();
            GoHome();
            Below(2) ? Search() : OpenRoom();
        }
    }

private:
    void Arrive() {
        Wait(60, [] { return bool(Player::Find("LobbyPanel/Battle")); });
        auto& settings = *UserSettingManager::Current;
        settings.IsTutorialLobbyAutoMatchDone = settings.IsTutorialInventoryDone =
            settings.IsTutorialEnhanceDone = settings.IsTutorialIngameDone = true;
        const auto session = NetworkManager::Instance;
        const auto hear = [this](int key, const std::string& text) {
            ++heard_;
            Note(Join("  hears ", std::to_string(key), " ", text.substr(0, 80)));
        };
        for (int key = NetworkKey::AutoMatch; key <= NetworkKey::HostChanged; ++key)
            session->AddMessageListener(key, {session, hear});
    }

    void MakeFriends() {
        auto& session = *NetworkManager::Instance;
        auto& seats = meeting->seats;
        const auto id = AuthenticationServiceManager::GetPlayerId();
        std::snprintf(seats[number].friendsId, sizeof seats[number].friendsId, "%s", id.c_str());
        seats[number].user = session.UserId;
        session.SendDataToServer(NetworkKey::FriendService, FriendServiceRequest{.FI = id, .FN = id}, {}, 5,
                                 1);
        Wait(1);
        Meet();
        for (int i = 0; i < players; ++i) {
            const Relationship wish{.MemberId = seats[i].friendsId};
            if (i != number) session.SendDataToServer(NetworkKey::AddFriend, wish, {}, 5, 1);
        }
    }

    // ---- What he does

    void Press() {
        Note("---- round " + std::to_string(round_));
        if (round_ % 3 == 1) Gather();
        const double begin = Now(), end = begin + 6 + Below(10);
        bool isPaused = false;
        const auto pauseServer = [&](bool wanted) {
            if (wanted != std::exchange(isPaused, wanted)) kill(serverProcess, wanted ? SIGSTOP : SIGCONT);
        };
        while (Now() < end) {
            if (number == 0 && round_ % 4 == 0) pauseServer(Now() > begin + 1 && Now() < begin + 7);
            Act();
            const int before = heard_;
            const bool isListening = Below(5) < 2;
            const double pause = isListening ? 1 : (IsSearchRound() ? 0.5 : 0.15) * Below(12);
            Wait(pause, [&] { return isListening && heard_ != before; });
            const auto room = NetworkManager::Instance->RoomInfoRespondData;
            meeting->seats[number].room = room ? room->TId : 0;
        }
        pauseServer(false);
        Note("rests");
    }

    /// In one room, ready to begin.
    void Gather() {
        auto& host = meeting->seats[0];
        const auto& room = NetworkManager::Instance->RoomInfoRespondData;
        host.room = 0;
        Meet();
        if (number == 0) {
            CreateRoom();
            Wait(5, [&] { return bool(room); });
            host.room = room ? room->TId : -1;
        } else {
            Wait(10, [&] { return host.room != 0; });
            JoinRoom(host.room);
            Wait(5, [&] { return TapIfThere("RoomPanel/Ready"); });
        }
        Meet();
    }

    bool IsSearchRound() const { return round_ % 3 == 2; }

    void Act() {
        if (IsSearchRound() && Below(5) > 0 && TapIfThere("LobbyPanel/Battle")) return;
        if (Below(3) == 0 && (TapIfThere("RoomPanel/Start") || TapIfThere("RoomPanel/Ready"))) return;
        const int other = Below(players);
        const auto room = meeting->seats[other].room.load();
        if (IsIdle() && Below(3) > 0) return room != 0 && Below(4) > 0 ? JoinRoom(room) : CreateRoom();
        if (NetworkManager::Instance->RoomInfoRespondData && Below(5) == 0) {
            Note("invites " + std::to_string(other));
            const InviteFriendRequest invitation{.UID = meeting->seats[other].user};
            return NetworkManager::Instance->SendDataToServer(NetworkKey::InviteFriend, invitation, {}, 5, 1);
        }
        static const auto controls = Parts(
            "LobbyPanel/Battle ConfirmPopup/Confirm ConfirmPopup/Cancel RoomPanel/Back RoomPanel/Play "
            "RoomPanel/Red1 RoomPanel/Blue1 RoomPanel/Menu/Kick RoomPanel/Menu/MakeHost "
            "RoomPanel/Sheet/Close "
            "RoomPanel/Red3/ChangeTeam RoomPanel/Blue3/ChangeTeam RoomPanel/Map/Change "
            "SettingRoomPanel/MapCard SettingRoomPanel/Save SettingRoomPanel/Back",
            ' ');
        for (int tries = 0; tries < 60 && !TapIfThere(std::string(controls[Below(controls.size())]));)
            ++tries;
    }

    void JoinRoom(std::int64_t room) {
        Note("joins " + std::to_string(room));
        RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = room});
    }
    void CreateRoom() {
        Note("opens a room");
        RoomEntrance::Instance->Enter(NetworkKey::CreateRoom,
                                      CreateRoomRequest{.GID = "TEAM_DEATH_PRACTICE"});
    }

    bool TapIfThere(const std::string& control) {
        const auto object = Player::Find(control);
        if (!object || !object->Get<RectTransform>()) return false;
        if (const auto button = object->Get<Button>(); button && !button->IsInteractable()) return false;
        const auto touched = Canvas::ObjectAt(object->Get<RectTransform>()->ScreenRect().Center());
        if (!touched || !touched->IsIn(*object)) return false;
        Note("taps " + control);
        player.Tap(control);
        return true;
    }

    // ---- Where he is

    static bool IsInMatch() { return ChangeSceneManager::CurrentSceneType == SceneType::Gameplay; }
    static bool IsAtRest() {
        return !IsBusy() && !LobbyPanel::IsAutoMatching && (IsInMatch() || GameManager::MapIndex == -1);
    }
    /// In the lobby, with nothing before it.
    static bool IsIdle() {
        const auto top = GamePopup::GetTop();
        return IsAtRest() && !IsInMatch() && top && top.As<LobbyPanel>();
    }

    void GoHome() {
        double patience = 15;
        for (double last = Now(); !IsIdle();) {
            if (IsInMatch() && !IsBusy()) GameManager::Instance->LeaveRoomToLobby();
            if (LobbyPanel::IsAutoMatching) TapIfThere("LobbyPanel/Battle");
            for (const char* way :
                 {"ConfirmPopup/Cancel", "ConfirmPopup/Confirm", "SettingRoomPanel/Back",
                  "RoomPanel/Sheet/Close", "RoomPanel/Back", "DailyLoginPanel/Back", "MonetiLobbyPopup/Close",
                  "RaceIsCommingPopup/Close", "CharacterLevelUpPanel", "Tutorial/Skip"}) {
                if (!IsBusy() && TapIfThere(way)) break;
            }
            Wait(0.3);
            const double now = Now(), passed = now - std::exchange(last, now);
            if (!ChangeSceneManager::IsChangingScene) patience -= passed;
            if (patience < 0) return GiveUp("does not come home");
        }
    }

    void Compare() {
        Wait(1.5);  // the last news may still be on its way
        const auto& session = *NetworkManager::Instance;
        const auto room = session.RoomInfoRespondData;
        auto& seat = meeting->seats[number];
        std::string view;
        if (room && !IsInMatch()) {
            view = Join(std::to_string(room->TId), " ", room->M, std::to_string(room->MId), " of ", room->H);
            for (const auto& [name, member] : session.PlayersInRoom)
                view += Join(" ", name, std::to_string(member->TI), member->SR ? "r" : "");
        }
        Write(seat.view, view);
        seat.room = room ? room->TId : 0;
        const auto shown = Player::Find("RoomPanel/Facts/Number/Text");
        if (shown && shown->Get<Text>()->text.find(std::to_string(seat.room)) == std::string::npos)
            Report(Join("reads ", shown->Get<Text>()->text, " but is in ", view));
        Meet();
        int members = 0;
        for (int i = 0; i < players && !view.empty(); ++i) {
            const auto& other = meeting->seats[i];
            if (other.room != seat.room) continue;
            ++members;
            if (other.view != view) Report(Join("sees ", view, "; another one sees ", other.view));
        }
        if (!view.empty() && members != std::ssize(session.PlayersInRoom))
            Report(Join("sees ", view, ", but there are ", std::to_string(members)));
        int tries = 0;
        while (!AgreesWithServer() && ++tries < 15) Wait(1);
        if (tries == 15) Report(room ? "is in no room, says the server" : "is in a room, says the server");
        Meet();
    }

    /// A match that was cancelled is told after a while.
    bool AgreesWithServer() {
        int answer = 1;
        const auto& session = NetworkManager::Instance;
        session->RequestPlayerInfo("nobody", {session, [&](int, int code) { answer = code; }});
        Wait(6, [&] { return answer != 1; });
        return (answer == Reason::NoRoom) == !session->RoomInfoRespondData || !IsAtRest() ||
               Player::Find("ConfirmPopup");
    }

    // ---- What he must be able to do

    void Search() {
        Note("must find a match");
        bool isFound = false;
        const auto session = NetworkManager::Instance;
        const NetworkMessageHandler onFound{session, [&](int, int code) { isFound = code == 0; }};
        session->AddResponseHandler(NetworkKey::MatchFound, onFound);
        const auto search = [&] {
            if (!LobbyPanel::IsAutoMatching && !isFound && !TapIfThere("LobbyPanel/Battle"))
                TapIfThere("Tutorial/Skip");
            return isFound;
        };
        if (!Wait(15, search)) GiveUp("cannot search");
        if (session) session->RemoveResponseHandler(NetworkKey::MatchFound, onFound);
    }

    void OpenRoom() {
        CreateRoom();
        const auto isOpen = [] { return !IsBusy() && Player::Find("RoomPanel/Start"); };
        if (!Wait(15, isOpen)) GiveUp("cannot open a room");
    }

    // ---- Time goes by

    bool Wait(
        double seconds, const std::function<bool()>& isSo = [] { return false; }) {
        constexpr double frame = 1 / 30.0;
        for (const double end = Now() + seconds; !isSo();) {
            if (last_ >= end) return false;
            std::this_thread::sleep_for(std::chrono::duration<double>(last_ + frame - Now()));
            const double now = Now();
            RunFrame(static_cast<float>(std::min(now - std::exchange(last_, now), 0.2)));
            ReadErrors();
        }
        return true;
    }

    /// Waits for all others.
    void Meet() {
        const int step = ++meeting->seats[number].step;
        const auto isThere = [=](const auto& seat) { return seat.step >= step; };
        if (!Wait(300, [&] { return std::all_of(meeting->seats, meeting->seats + players, isThere); }))
            std::_Exit(1);
    }

    int Below(std::size_t end) { return static_cast<int>(chance_() % end); }

    // ---- What goes wrong

    void ReadErrors() {
        for (const auto errors = TakeLoggedErrors(); const auto error : Parts(errors, '\n')) {
            const auto has = [&](const char* part) { return error.find(part) != error.npos; };
            if (!error.empty() && !has("Network Key Error") && !has("have team id") && !has("result -100") &&
                !has("has not confirmed"))
                Report(Join("error: ", error));
        }
    }

    void Note(const std::string& what) {
        notes_.push_back(Join(std::to_string(std::fmod(Now(), 1000)), " ", what, "\n"));
        if (notes_.size() > 40) notes_.pop_front();
    }

    void Report(const std::string& fault) {
        ++meeting->faults;
        const auto top = GamePopup::GetTop();
        std::string text =
            Join("!! round ", std::to_string(round_), ", player ", std::to_string(number), " ", fault,
                 "; before him ", top ? top->object->name : "nothing", ", loading ",
                 std::to_string(GameManager::Instance ? GameManager::Instance->loadingCount : 0), "\n");
        for (const auto& note : notes_) text += note;
        std::fputs(text.c_str(), stdout);
        std::fflush(stdout);
    }

    /// So that the others can go on.
    void GiveUp(const std::string& fault) {
        Report(fault);
        World::Empty(World::Scene());
        Restart();
        Arrive();
    }

    std::mt19937 chance_;
    std::deque<std::string> notes_;
    int round_ = 0, heard_ = 0;
    double last_ = Now();
};

TEST_F(HastyPlayer, Plays) { Play(); }

int main(int count, char** words) {
    const auto read = [=](int place, int usual) { return count > place ? std::atoi(words[place]) : usual; };
    rounds = read(1, rounds);
    players = std::clamp(read(2, players), 1, static_cast<int>(std::size(Meeting().seats)));
    const double latest = read(3, 300);
    seed = read(4, static_cast<int>(std::random_device()() % 10'000));
    void* shared = mmap(nullptr, sizeof(Meeting), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    meeting = new (shared) Meeting();
    const TemporaryFolder folder;
    const LocalServer server(folder.path + "/server");
    serverProcess = server.Process();
    deployment = getenv("BOLTYARD_DEPLOYMENT");
    const auto address = server.Address();
    const int port = std::stoi(address.substr(address.find(':') + 1));

    testing::InitGoogleTest();
    const std::atomic<bool> isNarrow = false;
    std::vector<pid_t> games;
    for (number = 0; number < players; ++number) {
        BadLine line({.delay = latest / 2, .jitter = 1}, port);
        const int linePort = line.Port();
        Fork([&]() -> int { line.Run(isNarrow); });
        games.push_back(Fork([&] {
            BadLine::Take(linePort, port);
            return RUN_ALL_TESTS();
        }));
    }
    for (const auto game : games) {
        int status = 0;
        waitpid(game, &status, 0);
        meeting->faults += status != 0;
    }
    std::printf("%d faults in %d rounds of %d players, number %d\n", meeting->faults.load(), rounds, players,
                seed);
    return meeting->faults > 0;
}
