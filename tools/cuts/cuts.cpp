// Goes to each screen of the lobby, chooses, types and scrolls there, then loses the line for two seconds or
// is called away for a minute; tells what has gone or come on the screen, which he would have to do again.
//     cuts [beginning of the names of some = all]

#include "engine/canvas/scroll_view.h"
#include "engine/data/lookup.h"
#include "engine/input/key.h"
#include "engine/time/time.h"
#include "server/tables.h"
#include "tests/journeys/network.h"
#include "tools/wanderer/onlooker.h"

namespace {

// Walks a table of errands through the real lobby and compares what stands on the screen before
// and after an interruption. Play takes an errand twice from home, once for the cut line and once
// for the call: Go performs its steps, then CompareOverLoss reads the screen into a map from place
// to look, interrupts, reads it again and prints what differs. GoBack uses the same table for
// another question, whether the back key leads home. The differences are printed and not asserted,
// so the text is the result. The account is endowed once a run, so what one errand buys or sells
// is still so for the next.
std::string chosen;

// Steps are parted at spaces, so neither a path nor a typed text can hold one.
struct Errand {
    const char* name;
    /// Taps one after the other: "Mails/Mail:2" is the second one that can be touched, "=text" types, and
    /// what begins with ? need not be there.
    const char* steps;
};

// Adjacent literals are glued together, so both macros must end with a space, or their last step
// would run into the next one.
#define ROOMS "LobbyPanel/Mode SelectGameModePanel/Rooms SelectGameModePanel/Done "
#define OWN_ROOM ROOMS "RoomListPanel/Create SettingRoomPanel/Create "

// Since the account lasts through the run, a step that an earlier errand may have made needless or
// impossible takes the ? in front.
constexpr Errand errands[]{
    {"sells", "LobbyPanel/Bag Things/Delete Things/Cell5 Things/Cell6"},
    {"sells outfits", "LobbyPanel/Bag Tabs/Outfits Things/Delete Things/Cell2"},
    {"repairs", "LobbyPanel/Bag Things/Repair Things/Cell5 Things/Cell6"},
    {"shares", "LobbyPanel/Bag Things/Share Things/Cell5 Things/Cell6"},
    {"takes back", "LobbyPanel/Bag Tabs/Shared Things/Take Things/Cell1"},
    {"chooses a thing", "LobbyPanel/Bag Tabs/Items Things/Cell3"},
    {"chooses an outfit", "LobbyPanel/Bag Tabs/Outfits Things/Cell2"},
    {"reads", "LobbyPanel/Bag Things/Cell5 Side/Details Details/Next"},
    {"enhances", "LobbyPanel/Bag Things/Cell5 Side/Details Tabs/Enhance Materials/Cell:2 Materials/Cell:3"},
    {"combines",
     "LobbyPanel/Bag Tabs/Gems Things/Cell3 Side/Details Tabs/Combine Materials/Cell:1 "
     "Materials/Cell:2"},
    {"paints", "LobbyPanel/Bag Things/Cell5 Side/Details Tabs/Skin Skins/New Patterns/Slot"},
    {"wears a pattern",
     "LobbyPanel/Bag Things/Cell5 Side/Details Tabs/Skin ?Skins/New ?Patterns/Slot ?Skins/Save Skins/Use"},
    {"plans a skill", "LobbyPanel/Hero Tabs/Skill Dials/Plus Dials/Plus"},
    {"puts a gem in", "LobbyPanel/Hero Tabs/Gem Bag/Gem3"},
    {"looks at heroes", "LobbyPanel/Swap ChangeCharacterPanel/Body:2"},
    {"deletes a hero",
     "LobbyPanel/Swap ChangeCharacterPanel/Body:1 ChangeCharacterPanel/Delete More/Field =Sec"},
    {"makes a hero", "LobbyPanel/Swap ChangeCharacterPanel/Free Classes/Assassin Who/Female"},
    {"shops", "LobbyPanel/Shop ShopPanel/Supplies"},
    {"buys", "LobbyPanel/Shop ShopPanel/Boxes ShopPanel/Buy"},
    {"buys gold for the bag", "LobbyPanel/Bag Gold/More"},
    {"sees what he has bought", "LobbyPanel/Shop ShopPanel/Supplies ShopPanel/Buy ConfirmBuyItemPopup/Buy"},
    {"opens a box", "LobbyPanel/Shop ShopPanel/Boxes ShopPanel/Buy ConfirmBuyItemPopup/Buy"},
    {"sees an upgrade", "LobbyPanel/Bag Things/Cell5 Side/Details Tabs/Enhance Materials/Cell:2 Bar/Enhance"},
    {"is asked whether to sell", "LobbyPanel/Bag Things/Delete Things/Cell5 Mode/Delete"},
    {"is asked about a skill", "LobbyPanel/Hero Tabs/Skill Dials/Plus Skills/Upgrade"},
    {"is asked about a gem", "LobbyPanel/Hero Tabs/Gem Bag/Gem3 Sockets/First"},
    {"searches a match", "LobbyPanel/Battle"},
    {"looks at an offer", "LobbyPanel/First"},
    {"reads a letter", "LobbyPanel/Mail Mails/Mail:2"},
    {"looks at quests", "LobbyPanel/Quests"},
    {"looks at the calendar", "LobbyPanel/Daily"},
    {"looks at the star road", "LobbyPanel/Road"},
    {"types a code", "LobbyPanel/GiftCode GiftCodePopup/Code =FIRST"},
    {"looks at rankings", "LobbyPanel/Ranking Period/Before Wheel/Kill"},
    {"looks at the race", "LobbyPanel/Race"},
    {"chooses a mode", "LobbyPanel/Mode SelectGameModePanel/Zone"},
    {"looks for a room", ROOMS "Modes/Zone RoomListPanel/Input =12"},
    {"makes a room", ROOMS "RoomListPanel/Create Modes/Zone Grid/MapCard:2 SettingRoomPanel/Input =123"},
    {"waits in a room", OWN_ROOM},
    {"changes a room", OWN_ROOM "RoomPanel/Change Modes/Zone"},
    {"writes in a room", OWN_ROOM "RoomPanel/Chat ChatPopup/Input =hello"},
    {"looks for a friend",
     "LobbyPanel/Friends ?FriendPanel/Google Side/Add Search/Input =wolf Search/Search"},
    {"writes to all", "LobbyPanel/Chat Tabs/World ?ChatPopup/Join ChatPopup/Input =hello"},
    {"changes settings", "LobbyPanel/Settings Tabs/Sensitivity"},
    {"chooses a language", "LobbyPanel/Settings Tabs/General Language/Change SelectLanguagePopup/Thailand"},
    {"moves his buttons", "LobbyPanel/Settings Tabs/Controls Choice/Own Own/Change"},
};

/// The mark of who types blinks, and the card of a thing begins at its first line.
bool IsLittle(const std::string& place) {
    // The second text relies on the key that LookAndScroll makes, the path of a list followed by "
    // scrolled"; change both together.
    return place.ends_with("/Caret") || place.find("Content/Body scrolled") != place.npos;
}

}  // namespace

// TEST_F derives its test from this class, so what the test calls may be protected but not
// private.
class Cuts : public Onlooker {
protected:
    Cuts() : Onlooker(1) { speed_ = 8; }

    // The way is walked anew for the call, so that nothing the cut line has changed on the screen
    // counts against it. An errand whose way cannot be walked is left out after Go has told of it.
    void Play() {
        EnterLobbyWith([this](Account& account) { Endow(account); });
        for (const auto& errand : errands) {
            // A beginning is enough: "sells" takes "sells" and "sells outfits". An empty text
            // begins each name, so without an argument all are taken.
            if (!std::string_view(errand.name).starts_with(chosen)) continue;
            for (const bool isCalled : {false, true}) {
                GoHome();
                if (Go(errand)) CompareOverLoss(errand, isCalled);
            }
        }
    }

    /// From each screen the back key leads home step by step.
    void GoBack() {
        EnterLobbyWith([this](Account& account) { Endow(account); });
        for (const auto& errand : errands) {
            if (!std::string_view(errand.name).starts_with(chosen)) continue;
            GoHome();
            if (!Go(errand)) continue;
            std::string way;
            // Nine tries at most, so a screen that ignores the key ends in "AND STAYS" and not in
            // an endless loop.
            for (int steps = 0; steps < 9 && !IsHome(); ++steps) {
                const auto top = GamePopup::GetTop();
                // Noted before the key is pressed, so the printed way begins with the screen that
                // the errand has reached.
                way += " < " + (top ? top->object->name : "nothing");
                // The key would stay with what he has painted.
                if (!TapIfThere("ConfirmPopup/Confirm")) player.PressKey(Key::Back);
                Wait(1);
            }
            std::printf("%s:%s%s\n", errand.name, way.c_str(), IsHome() ? "" : " AND STAYS");
            // Shows the line at once, even through a pipe, where it would otherwise wait in the
            // buffer and be lost in a crash.
            std::fflush(stdout);
        }
    }

private:
    // With no popup at all he does not count as being at home.
    static bool IsHome() {
        const auto top = GamePopup::GetTop();
        return top && top->object->name.starts_with("LobbyPanel");
    }

    // Lays out what the errands need: a full bag, a look besides the default ones, a shared thing
    // to take back, and a second hero to look at or delete.
    void Endow(Account& account) {
        FillBag(account);
        auto& hero = account.Characters.at(0);
        hero.Experience = 2'000'000;
        hero.Avatars.push_back({.Id = account.NextId(), .Kind = 100007});
        account.SharedItems.push_back({.Id = account.NextId(), .Kind = 8, .Order = 1, .SharedFrom = hero.Id});
        // A copy and not a reference: it is stripped without touching the first hero. The
        // push_back at the end may move the heroes in memory, so hero must not be used after it.
        auto second = hero;
        second.Id = account.NextId();
        second.Name = "Second";
        second.Experience = 0;
        std::erase_if(second.Items, [](const auto& item) { return !item.IsDefault; });
        std::erase_if(second.Avatars, [](const auto& look) { return !look.IsDefault; });
        // The copied things still carry the ids of the first hero's; fresh ones keep the two
        // apart.
        for (auto& item : second.Items) item.Id = account.NextId();
        for (auto& look : second.Avatars) look.Id = account.NextId();
        account.Characters.push_back(second);
    }

    // Tries each step until it succeeds or its time is over. A step with ? that is not found costs
    // the full wait and is passed over; another one ends the errand with false, and nothing is
    // compared.
    bool Go(const Errand& errand) {
        for (auto step : Parts(errand.steps, ' ')) {
            const bool mayBeMissing = step[0] == '?';
            if (mayBeMissing) step.remove_prefix(1);
            // The condition itself does the tap. It becomes true right after, which ends the wait,
            // so a step is not done twice; IsBusy comes first, so nothing is touched while the
            // game is busy.
            const bool isDone = Wait(4, [&] { return !IsBusy() && Take(step); });
            Wait(0.7);
            if (isDone || mayBeMissing) continue;
            std::printf("%s: there is no %s\n", errand.name, std::string(step).c_str());
            return false;
        }
        // Moves the lists off both ends, so that one which jumps back to its beginning is noticed.
        // A list that keeps this position is noted as "4 6".
        for (const auto& list : World::Scene().GetAllBelow<ScrollView>())
            if (list->object->IsActive()) list->SetPosition({0.4f, 0.6f});
        Wait(1);
        return true;
    }

    // For "Mails/Mail:2" the colon is at 10 and place is 2: the first touchable match lowers it to
    // 1 and is passed over, the second lowers it to 0 and is tapped. Without a colon the whole
    // step is the path and the first match is taken.
    bool Take(std::string_view step) {
        if (step[0] == '=') return player.Type(std::string(step.substr(1))), true;
        const auto colon = std::min(step.find(':'), step.size());
        // Reads a single digit, so the places go from 1 to 9.
        int place = colon < step.size() ? step[colon + 1] - '0' : 1;
        for (const auto& control : Player::FindAll(step.substr(0, colon))) {
            // The order matters: a control that cannot be touched is passed over before place is
            // lowered, so it does not count.
            if (!IsTouchable(*control) || --place > 0) continue;
            // Measured once before the press, so the finger lifts where it came down even if the
            // tap moves the control.
            const auto middle = control->Get<RectTransform>()->ScreenRect().Center();
            for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
                rawEvents.push_back({.kind = kind, .position = middle});
                // Gives the press and the release a frame of their own.
                WaitOneFrame();
            }
            return true;
        }
        return false;
    }

    void CompareOverLoss(const Errand& errand, bool isCalled) {
        const auto before = LookAndScroll();
        isCalled ? TakeCall() : LoseLine();
        const auto isBack = [] {
            return !IsBusy() && !Player::Find("ReconnectPopup") && !Player::Find("DisconnectPopup");
        };
        // The game may not have noticed the loss yet, and then isBack would hold at once.
        Wait(1);
        if (!Wait(30, isBack)) std::printf("%s: does not come back\n", errand.name);
        const auto after = LookAndScroll();
        // Insert leaves existing keys alone, so this gathers the places of both maps. The values
        // in it do not matter, as both looks are fetched again below.
        auto all = before;
        all.insert(after.begin(), after.end());
        std::erase_if(all, [&](const auto& entry) {
            return IsLittle(entry.first) || Lookup(before, entry.first) == Lookup(after, entry.first);
        });
        std::printf("%s, %s: %zu things have changed\n", errand.name,
                    isCalled ? "is called" : "loses the line", all.size());
        // Limits the list, not the number above it: with 11 changes it says 11 and shows the first
        // 8 by path.
        constexpr int most = 8;
        int count = 0;
        for (const auto& [place, look] : all) {
            if (++count > most) break;
            std::printf("    %s: '%s', then '%s'\n", place.c_str(), Lookup(before, place).c_str(),
                        Lookup(after, place).c_str());
        }
        std::fflush(stdout);
    }

    // Positions are rounded to tenths, so that a slight drift is no change: 0.38 and 0.42 both
    // become 4.
    std::map<std::string, std::string> LookAndScroll() {
        auto look = Look();
        for (const auto& list : World::Scene().GetAllBelow<ScrollView>()) {
            const auto place = list->Position();
            if (list->object->IsActive())
                look[list->object->Path() + " scrolled"] =
                    Format("{0} {1}", std::lround(place.x * 10), std::lround(place.y * 10));
        }
        return look;
    }

    // The flag is set before the cut, so that an attempt to connect again at once meets the
    // missing network too.
    void LoseLine() {
        isNetworkDown = true;
        CutConnections();
        Wait(2);
        isNetworkDown = false;
    }

    // Game and server both move on by the same 60 seconds, or their clocks would part. All of it
    // happens within the pause, so the game wakes with the minute gone and the connection cut.
    void TakeCall() {
        World::ChangePause(true);
        CutConnections();
        Time::Skip(60);
        server.Pass(TimeSpan::FromSeconds(60));
        World::ChangePause(false);
    }
};

// The variable need only exist; even an empty BACK chooses the way back.
TEST_F(Cuts, TakeNothingAway) { getenv("BACK") ? GoBack() : Play(); }

// The argument is stored before the tests run, since the fixture reads it there. GoogleTest is
// started without the arguments, so it does not look for its own flags among them.
int main(int count, char** words) {
    if (count > 1) chosen = words[1];
    testing::InitGoogleTest();
    return RUN_ALL_TESTS();
}
