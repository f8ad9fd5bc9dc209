// Whole games without windows, each behind a line of its own, whose players press by chance and often in the
// moment of an answer: they search and play matches, open rooms and invite, become friends and part, race,
// and use up what they own. In each fourth round some answers come too late.
//     rush [rounds = 20] [players = 6] [milliseconds one way, at most = 300] [number: much the same again]
//          [how fast time goes by for all of them = 4]
// After each round everybody must come to rest, see the same as the others and the server, own what the
// server and the book of money say, and be able to search a match or to open a room. Tells after "!!" who was
// not, and what he had done and heard before.

#include "game/chat/vivox_manager.h"
#include "game/data/match_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/rooms/room_entrance.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/journeys/network.h"
#include "tools/fellow/fellow.h"
#include "tools/lines/fork.h"
#include "tools/wanderer/belongings.h"

namespace {

/// What all games know.
struct Meeting {
    // Except that Gather lets everybody clear the host's room, a player writes to his own seat
    // alone and reads the others. The players are separate processes, so a seat holds plain
    // numbers and characters: a std::string would keep a pointer that means nothing to another
    // process.
    struct Seat {
        std::atomic<std::int64_t> user, room;
        std::atomic<unsigned> friends;        // a bit for each seat
        // These have no lock. They are written before a Meet and read after it, so nobody may
        // write them between the Meet in the middle of Compare and the one at its end.
        char friendsId[100], view[1000];      // the room as he sees it
        std::atomic<int> told[Fellow::most];  // the last word to each friend that the server has confirmed
    };
    Seat seats[Fellow::most];
};

Meeting* meeting;
std::string accounts;
// Needed by player 0, who freezes the server and wakes it again with signals.
pid_t serverProcess = 0;

std::string NameOf(int player) { return "Hasty" + std::to_string(player); }

// The size comes from the array itself, so the call cannot name a wrong one. Text that is too long
// loses its end, but the place always ends with a zero.
template <std::size_t size>
void Write(char (&place)[size], const std::string& text) {
    std::snprintf(place, size, "%s", text.c_str());
}

}  // namespace

// One player in a process of his own. He presses by chance, comes to rest, publishes in his seat
// what he sees, compares it with the other seats, the server and the database, and then proves
// that he can still play.
class HastyPlayer : public Fellow {
protected:
    void Play() {
        EnterAs(NameOf(number));
        GoHome();
        // Must be in the seat before Endow, where player 0 looks up everybody's account by this
        // number.
        Self().user = NetworkManager::Instance->UserId;
        Endow();
        Tap("LobbyPanel/Places/Friends");  // only who has linked an account has any
        Tap("FriendPanel/Google");
        WaitFor("FriendPanel/Side/Requests");
        // Others need this to befriend him or to write to him, so it is published before the first
        // round begins.
        Write(Self().friendsId, AuthenticationServiceManager::GetPlayerId());
        for (round_ = 1; round_ <= rounds; ++round_) {
            MeetAtHome();
            Press();
            // Asked from left to right: IsBack may press a button to get back into the game, and
            // the server is asked only once the rest is in order.
            if (!Wait(60, [this] { return IsBack() && IsAtRest() && HearsTheServer(); }))
                GiveUp("does not come to rest");
            // Whoever rests early waits here; otherwise he would compare himself with players who
            // are still pressing.
            Meet();
            Compare();
            GoHome();
            CompareBelongings();
            Below(2) ? Search() : OpenRoom();
        }
    }

private:
    Meeting::Seat& Self() const { return meeting->seats[number]; }

    /// The races are open to them, and they carry what matches use up.
    void Endow() {
        World::Empty(World::Scene());
        World::Empty(World::Kept());  // the server keeps the account of whoever is there
        Wait(3);
        Meet();
        // Only player 0 enters the loop, and he endows everybody. The others go straight on to the
        // next Meet and wait there until he has written the last account.
        for (int i = 0; i < players && number == 0; ++i) {
            Database database(accounts);
            const auto endow = [](Account& account) {
                auto& hero = account.Characters.at(0);
                hero.Experience = 60'000;
                hero.Gold = 100'000;
                // Slots are counted on from 4: kind 93 goes to slot 4 and kind 106 to slot 5, with
                // 50 units of each.
                for (int place = 4; const int kind : {93, 106})
                    hero.Items.push_back(
                        {.Id = account.NextId(), .Kind = kind, .Units = 50, .Slot = place++});
            };
            ::ChangeAccount(database, meeting->seats[i].user, endow, NetworkManager::GetServerTime());
        }
        // Nobody may enter again before the accounts are written, or he would play on with the old
        // one.
        Meet();
        KillGame();
        GoHome();
    }

    // ---- What he does

    void Press() {
        Note(Format("---- round {0}", round_));
        if (round_ % 3 == 1) Gather();
        // Rounds 4, 8, 12 and so on. As the other kinds of round repeat every three, late answers
        // meet each kind in turn: round 4 gathers, round 8 searches, round 12 does neither.
        const bool areAnswersLate = round_ % 4 == 0;
        // A late round lasts 9 seconds, another one 4 to 9.
        const double begin = seconds_, end = begin + (areAnswersLate ? 9 : 4 + Below(6));
        bool isPaused = false;
        const auto pauseServer = [&](bool wanted) {
            // The exchange keeps the wish and gives back the former one, so a signal goes out only
            // on a change. A stopped process keeps its connections; what was sent to it waits
            // until SIGCONT, and then the answers come late.
            if (wanted != std::exchange(isPaused, wanted)) kill(serverProcess, wanted ? SIGSTOP : SIGCONT);
        };
        while (seconds_ < end) {
            // The server stands still from about second 1 to second 7, which leaves some two
            // seconds in which the late answers meet players who still press.
            if (number == 0 && areAnswersLate) pauseServer(seconds_ > begin + 1 && seconds_ < begin + 7);
            Act();
            // Read after Act, so that only news arriving after the press can end the pause.
            const int before = heard_;
            const bool isListening = Below(5) < 2;
            // Two times in five he listens for up to a second and acts as soon as he hears
            // something. Otherwise he pauses by chance: up to 5.5 seconds (0.5 * 11) in a search
            // round, up to 1.65 in the others.
            const double pause = isListening ? 1 : (IsSearchRound() ? 0.5 : 0.15) * Below(12);
            Wait(pause, [&] { return isListening && heard_ != before; });
            const auto room = NetworkManager::Instance->RoomInfoRespondData;
            // Lets the others join him in their next turns; 0 means that he is in no room.
            Self().room = room ? room->TId : 0;
        }
        // The loop can end while the server still stands, since it looks at the time only once a
        // turn. Without this the server would never answer again. If it already runs, no signal is
        // sent.
        pauseServer(false);
        Note("rests");
    }

    /// In one room, ready to begin.
    void Gather() {
        auto& host = meeting->seats[0];
        // A reference, so that the wait below sees the room as soon as the answer puts it there.
        const auto& room = NetworkManager::Instance->RoomInfoRespondData;
        // Everybody clears it before the Meet, so a number left from an earlier round cannot be
        // taken for the new room.
        host.room = 0;
        Meet();
        if (number == 0) {
            CreateRoom();
            Wait(5, [&] { return bool(room); });
            // With -1 for a failure the others stop waiting at once, instead of after their ten
            // seconds.
            host.room = room ? room->TId : -1;
        } else {
            // Longer than the five seconds the host allows himself, so his word, good or bad,
            // comes within it.
            Wait(10, [&] { return host.room != 0; });
            JoinRoom(host.room);
            Wait(5, [&] { return TapIfThere("RoomPanel/Ready"); });
        }
        Meet();
    }

    bool IsSearchRound() const { return round_ % 3 == 2; }

    // One turn: chances are drawn one after another, and the first deed that applies ends it. Only
    // a word to a friend lets the turn go on, so it can fall together with another deed.
    void Act() {
        if (IsInMatch() && Below(2)) return UseSomething();
        if (Below(25) == 0) {
            Note("loses his line");
            return CutConnections();
        }
        if (Below(6) == 0) return Befriend(Below(players));
        if (const int other = Below(players);
            Below(2) && FriendManager::Instance->IsFriendByName(NameOf(other))) {
            // The numbers rise through all rounds and begin at 1, so no word is sent twice and 0
            // can mean that nothing was told.
            TellFriend(other, ++word_);
        }
        if (IsSearchRound() && Below(5) > 0 && TapIfThere("LobbyPanel/Battle")) return;
        if (Below(3) == 0 && TapIfThere("RoomPanel/Start|Ready")) return;
        const int other = Below(players);
        // May be out of date, as its owner renews it once a turn; players therefore also ask for
        // rooms that are already gone.
        const auto room = meeting->seats[other].room.load();
        if (IsHome() && Below(3) > 0) return room != 0 && Below(4) > 0 ? JoinRoom(room) : CreateRoom();
        if (NetworkManager::Instance->RoomInfoRespondData && Below(5) == 0) {
            // Invitations go to friends only; with anybody else he tries his luck at friendship
            // instead.
            if (!FriendManager::Instance->IsFriendByName(NameOf(other))) return Befriend(other);
            Note("invites " + NameOf(other));
            const InviteFriendRequest invitation{.UID = meeting->seats[other].user};
            return NetworkManager::Instance->SendDataToServer(NetworkKey::InviteFriend, invitation, {}, 5, 1);
        }
        static const std::vector<std::string> controls{"LobbyPanel/Battle|Race|Mode",
                                                       "LobbyPanel/Shop|Bag|Mail|Quests|Chat|Friends",
                                                       "ShopPanel/Buy|Daily|Supplies|Back",
                                                       "ConfirmBuyItemPopup/Buy|Close",
                                                       "ReceiveGiftPanel",
                                                       "InventoryPanel/Cell1|Cell2|Cell3|Equip|TakeOff|Back",
                                                       "MailboxPopup/TakeAll|Close",
                                                       "DailyQuestPopup/Take|Close",
                                                       "ChatPopup/Bottom/Send",
                                                       "ChatPopup/Close",
                                                       "FriendPanel/Back",
                                                       "RaceIsCommingPopup/Join|Go|Close",
                                                       "RacePopup/Back",
                                                       "ConfirmPopup/Confirm|Cancel",
                                                       "RoomPanel/Back|Play|Red1|Blue1|Change",
                                                       "Menu/Kick|MakeHost",
                                                       "RoomPanel/Sheet/Close",
                                                       "Red3/ChangeTeam",
                                                       "Blue3/ChangeTeam",
                                                       "SettingRoomPanel/MapCard|Save|Back"};
        // Much of the list is not on the screen at a given moment, so up to 30 draws are made
        // until one can be pressed. If none can, the turn passes without a press.
        for (int tries = 0; tries < 30 && !TapIfThere(OneOf(controls));) ++tries;
    }

    void JoinRoom(std::int64_t room) {
        Note(Format("joins {0}", room));
        RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = room});
    }
    void CreateRoom() {
        Note("opens a room");
        RoomEntrance::Instance->Enter(NetworkKey::CreateRoom,
                                      CreateRoomRequest{.GID = "TEAM_DEATH_PRACTICE"});
    }

    void Befriend(int other) {
        const auto& friends = FriendManager::Instance;
        const std::string id = meeting->seats[other].friendsId;
        if (other == number || !friends->IsReady()) return;
        // One time in four he parts, one in four he accepts and in the other two he asks, whether
        // or not there is a friendship or a request to match.
        const int deed = Below(4);
        Note(Format("friendship of {0}: {1}", NameOf(other), deed));
        if (deed == 0) {
            friends->RemoveFriend(id, {});
        } else if (deed == 1) {
            friends->AcceptFriendRequest(id, {});
        } else {
            friends->SendFriendRequest(id, {}, false);
        }
    }

    // Goes on after Act has returned, so it is static and takes its numbers by value. A word
    // counts as told only when an id comes back; Compare does not ask for words that failed.
    static Task<> TellFriend(int other, int word) {
        const auto text = ToJson(ChatMessage{.Message = std::to_string(word)}, JsonForm::Full);
        try {
            const auto sending =
                VivoxManager::Instance->SendMessageAsync(true, meeting->seats[other].friendsId, text);
            const auto id = co_await sending;
            if (!id.empty()) meeting->seats[number].told[other] = word;
        } catch (const std::exception&) {  // he is no friend, or hears too much
        }
    }

    /// Not all wait until it begins.
    void LeaveMatch() override {
        const auto isPlaying = [] { return Gameplay::Current->State == GameplayState::Playing; };
        // One time in four he does not wait, and may leave while the match is still being
        // prepared.
        if (Below(3) > 0) Wait(12, isPlaying);
        for (int uses = Below(4); uses > 0 && isPlaying(); --uses) {
            UseSomething();
            Wait(0.3 * Below(10));
        }
        // The match may have ended by itself during the uses above, and then there is nothing left
        // to leave.
        if (IsInMatch() && !IsBusy()) Wanderer::LeaveMatch();
    }

    // ---- What he sees

    /// After a lost line. Presses what he is offered.
    bool IsBack() {
        // After a press the answer is no, even if that press was enough: the caller asks again and
        // sees what came of it.
        for (const char* way : {"ReconnectPopup/Again", "DisconnectPopup/Restart", "LoginPanel/Guest"})
            if (TapIfThere(way)) return false;
        return NetworkManager::Instance->IsConnected() && !Player::Find("ReconnectPopup");
    }

    static bool IsAtRest() {
        // A map that is set while he is not in a match means that he is on his way in or out.
        return !IsBusy() && !LobbyPanel::IsAutoMatching && (IsInMatch() || GameManager::MapIndex == -1);
    }

    // Everybody writes his view, room and friends, meets the others and only then reads their
    // seats. Each game makes the same comparison, so a disagreement is usually told by both sides.
    void Compare() {
        Wait(1.5);  // the last news may still be on its way
        const auto& session = *NetworkManager::Instance;
        const auto room = session.RoomInfoRespondData;
        std::string view;
        if (room && !IsInMatch()) {
            // The whole room in one line that can be compared as text, such as "12
            // TEAM_DEATH_PRACTICE0 of Hasty0 Hasty01r Hasty12": Hasty0 has TI 1 and is marked with
            // r, Hasty1 has TI 2 and is not.
            view = Format("{0} {1}{2} of {3}", room->TId, room->M, room->MId, room->H);
            for (const auto& [name, member] : session.PlayersInRoom)
                view += Format(" {0}{1}{2}", name, member->TI, member->SR ? "r" : "");
        }
        Write(Self().view, view);
        Self().room = room ? room->TId : 0;
        Self().friends = 0;
        for (int i = 0; i < players; ++i)
            Self().friends |= static_cast<unsigned>(FriendManager::Instance->IsFriendByName(NameOf(i))) << i;
        const auto shown = Player::Find("RoomPanel/Facts/Number/Text");
        if (shown && shown->Get<Text>()->text.find(std::to_string(Self().room)) == std::string::npos)
            Report(Join("reads ", shown->Get<Text>()->text, " but is in ", view));
        Meet();
        int members = 0;
        for (int i = 0; i < players; ++i) {
            const auto& other = meeting->seats[i];
            // Bit of me in his set against bit of him in mine. If player 2 looks at seat 0, he
            // takes bit 2 there and bit 0 of his own.
            if ((other.friends >> number & 1) != (Self().friends >> i & 1))
                Report(Format("and {0} do not agree whether they are friends", NameOf(i)));
            if (view.empty() || other.room != Self().room) continue;
            ++members;
            if (other.view != view) Report(Join("sees ", view, "; another one sees ", other.view));
        }
        // His own seat is counted too. A room that shows three players while only two seats name
        // it holds somebody who has left.
        if (!view.empty() && members != std::ssize(session.PlayersInRoom))
            Report(Format("sees {0}, but there are {1}", view, members));
        for (int i = 0; i < players; ++i)
            if (const int word = meeting->seats[i].told[number]; word != 0 && !HasRead(i, word))
                Report(Format("does not read word {0} of {1}", word, NameOf(i)));
        int tries = 0;
        while (!AgreesWithServer() && ++tries < 15) Wait(1);
        // Reached only if all fifteen questions failed; had the last one agreed, tries would have
        // stayed at 14.
        if (tries == 15) Report(room ? "is in no room, says the server" : "is in a room, says the server");
        // Keeps the seats as they are until the slowest has read them.
        Meet();
    }

    bool HasRead(int other, int word) {
        const auto& chat = VivoxManager::Instance;
        // The callback holds a share of its own, so an answer after the 15 seconds still has a
        // place to go. The optional tells no answer yet from an empty log.
        const auto words =
            std::make_shared<std::optional<std::set<std::string>>>();  // they may come too late
        const auto read = [words](const std::string&, const ChatLog& log) {
            words->emplace();
            for (const auto& entry : log ? *log : ChatLog::element_type())
                if (!entry->FromSelf) (*words)->insert(entry->Message.Message);
        };
        chat->GetMessagesAsync(meeting->seats[other].friendsId, true, {chat, read});
        Wait(15, [&] { return words->has_value(); });
        return *words && (*words)->contains(std::to_string(word));
    }

    /// A match that was cancelled is told after a while.
    bool AgreesWithServer() {
        // 1 stands for no answer yet.
        int answer = 1;
        const auto& session = NetworkManager::Instance;
        // The player asked for does not matter, only the reason given: NoRoom says that the server
        // has him in no room.
        session->RequestPlayerInfo("nobody", {session, [&](int, int code) { answer = code; }});
        Wait(6, [&] { return answer != 1; });
        // Both must say the same about being in a room. While something is under way, or a
        // question is open on the screen, the two may differ for a moment, and that passes.
        return (answer == Reason::NoRoom) == !session->RoomInfoRespondData || !IsAtRest() ||
               Player::Find("ConfirmPopup");
    }

    void CompareBelongings() {
        std::string differences;
        const auto agree = [&] {
            // Opened anew for each try, to see what the server has written since. The book of
            // money concerns everybody, so player 0 alone checks it.
            Database database(accounts);
            differences = DifferencesTo(AccountStore(database).Load(Self().user));
            if (number == 0) differences += MoneyFaults(database);
            return differences.empty();
        };
        for (int tries = 0; tries < 5 && !agree(); ++tries) Wait(2);
        if (!differences.empty()) Report("owns something else: " + differences);
    }

    // ---- What he must be able to do

    void Search() {
        Note("must find a match");
        const auto search = [this] {
            for (const char* offer : {"MonetiLobbyPopup/Close", "RaceIsCommingPopup/Close"})
                TapIfThere(offer);  // they come by themselves
            // Pressed again whenever no search is running, so one that broke off does not use up
            // the whole patience.
            if (!LobbyPanel::IsAutoMatching && GameManager::MapIndex == -1) TapIfThere("LobbyPanel/Battle");
            return IsInMatch();
        };
        constexpr double patience = 40;  // the server waits half of it for others
        if (!Wait(patience, search)) GiveUp("finds no match");
    }

    void OpenRoom() {
        CreateRoom();
        if (!Wait(15, [] { return !IsBusy() && Player::Find("RoomPanel/Start"); }))
            GiveUp("cannot open a room");
    }

    // ---- Others

    void Hear(int, const std::string&) override { ++heard_; }

    // Puts round and name in front, as the reports of all players run together.
    void Report(const std::string& fault) override {
        Fellow::Report(Format("round {0}, {1} {2}", round_, NameOf(number), fault));
    }

    int round_ = 0, heard_ = 0, word_ = 0;
};

TEST_F(HastyPlayer, Plays) { Play(); }

int main(int count, char** words) {
    // Set first, so that the words of the command line can replace them.
    Fellow::rounds = 20, Fellow::players = 6, Fellow::latest = 300, Fellow::speed = 4;
    Fellow::ReadWords(count, words);
    meeting = ShareWithForks<Meeting>();
    // Declared before the server, hence removed after it: the server's files outlive the server.
    const TemporaryFolder folder;
    LocalServer server(folder.path + "/server");
    server.SetClock(DateTime(2030, 5, 8, 12));  // a Wednesday, when boats race
    // This and the process number must be set before PlayTogether, as the players use both.
    accounts = folder.path + "/server/accounts.db";
    serverProcess = server.Process();
    return Fellow::PlayTogether(server) > 0;
}
