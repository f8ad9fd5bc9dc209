/*
 * Walks through the lobby twice, before and after a restart of game and server, and reports what
 * looks different. CompareWithNewProgram leads: it waits for a quiet moment, copies the files of
 * server and player, lets LookAround take the first walk, puts the files back, restarts both and
 * walks again. Look describes a settled screen as texts by path, and DifferencesBetween sets the
 * two rows of views against each other. This works because both walks start from the same files
 * and record the same number of views.
 */
#include "tools/wanderer/onlooker.h"

#include <regex>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/data/lookup.h"
#include "game/data/room_records.h"
#include "game/player/avatar_picture.h"
#include "server/goods.h"
#include "tests/journeys/network.h"

/// Through a door of the lobby, and what one sees behind it without changing anything.
struct Way {
    // Steps parted by spaces that lead to the place; no view is recorded between them.
    const char* entry;
    // A view is recorded after each of these; a way without steps has one for its entry instead.
    const char* steps = "";
    const char* screen = "";  // that can be compared as it is; others keep what the player has begun there
};

namespace {

// Where a screen has tabs, the entry often presses one, so that the steps begin there whichever
// tab was open. The shop, for example, gives eight views: one for each of its seven steps and one
// for the lobby afterwards.
constexpr Way ways[]{
    {"LobbyPanel/Shop Tabs/Starter",
     "Tabs/Recommended Tabs/Daily Tabs/Boxes Tabs/Season Tabs/Supplies Tabs/Gold Tabs/Gems", "ShopPanel"},
    {"LobbyPanel/Bag Tabs/Shared", "Tabs/Weapons Things/Cell1 Things/Cell2 Tabs/Rings Things/Cell1"},
    {"LobbyPanel/Bag Tabs/Shared",
     "Tabs/Wings Tabs/Gems Things/Cell1 Tabs/Items Things/Cell1 Tabs/Outfits Things/Cell1 Tabs/Shared"},
    {"LobbyPanel/Bag Tabs/Weapons",
     "Things/Cell1 Side/Details Tabs/Enhance Tabs/Skin Tabs/Detail Details/Next"},
    {"LobbyPanel/Bag Tabs/Gems", "Things/Cell1 Side/Details Tabs/Combine"},
    {"LobbyPanel/Hero Tabs/Detail", "Tabs/Skill Dials/First Dials/Third Tabs/Gem Bag/Gem1 Tabs/Detail",
     "CharacterInformationPanel"},
    {"LobbyPanel/Settings Tabs/General", "Tabs/Controls Tabs/Sensitivity Tabs/Sound", "SettingPanel"},
    {"LobbyPanel/Quests", "", "DailyQuestPopup"},
    {"LobbyPanel/Daily", "", "DailyLoginPanel"},
    {"LobbyPanel/Road", "", "VarnokRoadPanel"},
    {"LobbyPanel/Mode"},
    {"LobbyPanel/Race"},  // its invitation also comes by itself, to those who see the board when they press
    {"LobbyPanel/Ranking"},
    {"LobbyPanel/Ranking", "Period/Next Wheel/Score Period/Next Wheel/Kill"},
    {"LobbyPanel/Friends Tabs/Friends", "", "FriendPanel"},
    {"LobbyPanel/Friends Tabs/Add", "Tabs/Favorites Tabs/Social Tabs/Requests"},
    {"LobbyPanel/Mode SelectGameModePanel/Rooms SelectGameModePanel/Done"},
    {"LobbyPanel/Swap", "Roster/First/Body"},
    {"LobbyPanel/Mail", "Mails/Mail"},
    {"LobbyPanel/Chat", "Tabs/World Tabs/Friends"},
};

/// What the program forgets with its end, and what changes by itself.
bool IsOfTheMoment(const std::string& path) {
    // Parts of paths, found anywhere in a path; a graphic that matches is left out of both walks.
    static constexpr const char* places[]{"LobbyPanel copy/Offers/", "/Marks/New",      "Events/Race/New",
                                          "Events/Quests/NewDay",    "Interface/Toast", "Battle/Lock"};
    return std::ranges::any_of(places, [&](const char* place) { return path.find(place) != path.npos; });
}

/// They are kept, so that whoever loads one again gets the same.
std::size_t NumberOf(const Shared<Texture>& picture) {
    // The list outlasts KillGame, which restarts the game within the same process; so a picture
    // that comes back as the same object has the same number in both walks. Numbers follow first
    // sight, beginning with 0.
    static std::vector<Shared<Texture>> known;
    const auto at = std::ranges::find(known, picture);
    if (at != known.end()) return at - known.begin();
    known.push_back(picture);
    return known.size() - 1;
}

// Puts into words what can be compared. Colours are cut to whole ninths, so 0.5 becomes 4 and a
// slight change of shade mostly goes unnoticed; transparency is left out.
std::string LookOf(const Graphic& graphic) {
    // Running clocks would differ in each walk: "12:05" and "2d 5h" both become "(time)", while
    // "10/20" stays as it is.
    static const std::regex clock("\\d+(:\\d\\d)+|\\d+ ?[dhms]\\b( \\d+ ?[hms]\\b)*");
    const auto tint = graphic.color;
    auto look = Format("#{0}{1}{2}", static_cast<int>(tint.r * 9), static_cast<int>(tint.g * 9),
                       static_cast<int>(tint.b * 9));
    if (const auto text = dynamic_cast<const Text*>(&graphic))
        look += " " + std::regex_replace(text->text, clock, "(time)");
    const auto image = dynamic_cast<const Image*>(&graphic);
    if (image && image->sprite) look += Format(" picture {0}", NumberOf(image->sprite));
    return look + "; ";
}

// An active object can still be invisible through a group above it whose alpha is 0, so the
// parents are asked up to the root. A half faded group still counts as seen.
bool IsSeen(const Object& object) {
    if (!object.IsActive()) return false;
    for (Ref<Object> above = object.Parent(); above; above = above->Parent())
        if (const auto group = above->Get<CanvasGroup>(); group && group->alpha <= 0) return false;
    return true;
}

std::map<std::string, std::string> CurrentLook() {
    std::map<std::string, std::string> look;
    for (const auto* top : {&World::Scene(), &World::Kept()}) {
        for (const auto& graphic : top->GetAllBelow<Graphic>()) {
            if (!IsSeen(*graphic->object) || graphic->object->Get<AvatarPicture>()) continue;
            const auto path = graphic->object->Path();
            // Objects may share a path, so their looks are strung together instead of replacing
            // each other.
            if (!IsOfTheMoment(path)) look[path] += LookOf(*graphic);
        }
    }
    return look;
}

// The target is emptied first, so that no file written since the last copy stays among the older
// ones. A failure throws, and may leave the target missing or incomplete.
void Copy(const std::string& from, const std::string& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

}  // namespace

// Reads the file of the server directly, for the user who is signed in; there must be a
// NetworkManager. The result is a copy, and changing it doesn't change what is stored.
Account Onlooker::Stored() {
    Database database(folder.path + "/server/accounts.db");
    return AccountStore(database).Load(NetworkManager::Instance->UserId);
}

void Onlooker::CompareWithNewProgram() {
    const auto isReady = [] { return !IsBusy() && !Player::Find("ReconnectPopup") && HearsTheServer(); };
    // When the game isn't ready in time, the comparison is dropped without a report.
    if (!Wait(20, isReady)) return;
    if (HasLooseStacks()) CutConnections();  // whoever signs in has one of each kind
    if (!Wait(20, isReady) || IsInMatch()) return;
    const auto now = NetworkManager::GetServerTime();
    // Minutes since midnight by the server's clock: 00:15 gives 15 and 23:45 gives 1425, and both
    // are too near to the change of day, as the limits are 20 and 1420.
    const double minute = (now - now.Date()).TotalSeconds() / 60;
    if (minute < 20 || minute > 24 * 60 - 20) return;  // the lobby asks for the new day only now and then

    // What lies over the screen is closed first.
    for (int i = 0; i < 5 && !WayToOpenScreen() && !IsHome(); ++i, Wait(1)) TapWayHome();
    if (!Wait(20, isReady) || IsInMatch()) return;
    // Both walks write many notes, and the oldest fall out. The earlier ones are put back at the
    // end, so that a later report tells what led to it.
    const auto notes = notes_;
    std::vector<const Way*> chosen;
    if (const auto* open = WayToOpenScreen()) chosen.push_back(open);
    const bool isInside = !chosen.empty();
    if (!isInside) GoHome();
    // The same way may be drawn more than once; the open screen, if it has a way, stays first.
    for (int i = 0; i < 4; ++i) chosen.push_back(&OneOf(ways));

    World::ChangePause(true);  // the open screen keeps what the player has chosen
    SaveLoadData::Save();
    World::ChangePause(false);
    HearsTheServer();
    // Both folders are copied during the pause, so that they belong to the same moment. The first
    // walk comes afterwards, and what it changes is undone when the copies return.
    server.Pause(true);
    Copy(folder.path + "/server", folder.path + "/old server");
    Copy(folder.path + "/player", folder.path + "/old player");
    server.Pause(false);
    const auto before = LookAround(chosen, isInside);
    ++comparisons_;
    // The server has to be gone before its files are replaced, and back before the new game looks
    // for it.
    server.Kill();
    Copy(folder.path + "/old server", folder.path + "/server");
    Copy(folder.path + "/old player", folder.path + "/player");
    server.Start();
    KillGame();
    // The new game has no screen open, so this walk starts from the lobby even if the first one
    // didn't.
    const auto after = LookAround(chosen, false, before);

    const auto differences = DifferencesBetween(before, after);
    if (!differences.empty()) Report(differences);
    notes_ = notes;
}

/// They come from the shop, and are joined when their owner signs in.
bool Onlooker::HasLooseStacks() {
    // Joins the stacks in a loaded copy and sees whether the list has become shorter; "things"
    // refers to that same list, so its size is the new one.
    auto account = Stored();
    const auto& things = account.Current()->Items;
    const auto count = things.size();
    JoinStacks(*account.Current());
    return things.size() != count;
}

const Way* Onlooker::WayToOpenScreen() const {
    const auto isOpen = [](const auto& popup) { return popup->object->IsActive(); };
    // Two popups may be open: the lobby and the screen above it. With more, the way couldn't lead
    // to the same picture again.
    const auto openOnes = std::ranges::count_if(World::Scene().GetAllBelow<GamePopup>(), isOpen);
    const auto top = GamePopup::GetTop();
    const bool isPlanned = bool(Player::Find("Dials/Minus"));  // a new program has no plans for skills
    const bool isAlone = openOnes <= 2 && !isPlanned && !Player::Find("Help/Text");
    if (!top || !isAlone || NetworkManager::Instance->RoomInfoRespondData) return nullptr;
    const auto way = std::ranges::find(ways, top->object->name,
                                       [](const Way& each) { return Join(each.screen, " copy"); });
    return way == std::end(ways) ? nullptr : way;
}

// A control that is missing or covered is passed over, but its view is recorded all the same. The
// number of views thus depends on the chosen ways alone, and the views of two walks can be matched
// by their index.
std::vector<Onlooker::View> Onlooker::LookAround(const std::vector<const Way*>& chosen, bool isInside,
                                                 const std::vector<View>& expected) {
    std::vector<View> views;
    const auto look = [&](const std::string& step) {
        views.push_back({step, Look()});
        // Without expected views, or when the look agrees, there is no more waiting; otherwise a
        // second look replaces the first.
        if (expected.empty() || expected[views.size() - 1].look == views.back().look) return;
        Wait(60);  // the last pictures come
        views.back().look = Look();
    };
    const auto take = [this](std::string_view step) {
        const auto control = Player::Find(step);
        if (control && IsTouchable(*control)) player.Tap(step);
    };
    for (const auto* way : chosen) {
        // At most the first way starts on the open screen; the exchange clears the flag for those
        // that follow.
        if (!std::exchange(isInside, false)) GoHome();
        for (const auto step : Parts(way->entry, ' ')) {
            // Called for its waiting: the screen must settle before the next control can be found.
            Look();
            take(step);
        }
        Look();
        if (!*way->steps) look(way->entry);
        for (const auto step : Parts(way->steps, ' ')) {
            take(step);
            look(Join(way->entry, " ", way->steps, " at ", step));
        }
        GoHome();
        look(Join(way->entry, " and back"));
    }
    return views;
}

/// Each thing once, and not all of what has changed together.
std::string Onlooker::DifferencesBetween(const std::vector<View>& before, const std::vector<View>& after) {
    constexpr int most = 4;
    std::string text;
    std::set<std::string> told;
    for (std::size_t i = 0; i < before.size(); ++i) {
        // The union of the places, so that something that has vanished or is new is compared, too.
        // The texts in it aren't used.
        auto all = before[i].look;
        all.insert(after[i].look.begin(), after[i].look.end());
        int count = 0;
        for (const auto& [place, look] : all) {
            const auto here = Lookup(before[i].look, place), there = Lookup(after[i].look, place);
            // The order counts: a place is marked as told before the limit is checked. If seven
            // places change in one view, four are written, and the other three are not brought up
            // by later views either.
            if (here == there || !told.insert(place).second || ++count > most) continue;
            text += Format("{0}, {1}: it was '{2}', and is '{3}' after a new start\n", before[i].step, place,
                           here, there);
        }
    }
    return text;
}

/// As soon as it stays as it is.
std::map<std::string, std::string> Onlooker::Look() {
    constexpr int mostChanges = 20;
    std::map<std::string, std::string> last;
    // The speed is set for this look and given back at the end.
    const double speed = std::exchange(speed_, 8);
    for (int i = 0; i < mostChanges; ++i) {
        Wait(0.4);
        Wait(20, [] { return !IsBusy(); });
        HearsTheServer();
        auto look = CurrentLook();
        // Pressability becomes part of the look, so a button that is dead in one walk shows as a
        // difference. Controls come shuffled, which doesn't matter, as they are entered by path.
        for (const auto& control : Controls())
            if (const auto found = look.find(control->Path()); found != look.end())
                found->second += "can be pressed; ";
        // Two equal looks in a row end the loop. If the screen never rests, the last of twenty
        // looks is returned.
        if (std::exchange(last, look) == look) break;
    }
    speed_ = speed;
    return last;
}
