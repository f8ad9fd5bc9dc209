// Plays in the lobby with random fingers, also on slow lines, while others write and invite, and judges each
// frame: what blinks, leaps, lies over another text, cannot be read or pressed, does not answer a tap, says
// what is not so or in another language, and which lists lose their place. The number chooses bag, language
// and screen.
//     neat [seconds of the game = 600] [number: much the same again] [folder]
// With a folder there is a window, and flashes of the whole screen are seen, too. The last frames before each
// kind of fault lie in the folder then.

#include <regex>

#include "engine/canvas/scroll_view.h"
#include "engine/draw/screen.h"
#include "game/chat/chat_message.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "game/match/gameplay.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/client.h"
#include "tools/neat/judge.h"
#include "tools/wanderer/wanderer.h"

namespace {

int secondsToPlay = 600;
unsigned number = 0;
constexpr auto worldChannel = "English_1";

}  // namespace

class NeatPlayer : public Wanderer {
protected:
    // Reads the global number, so main has to set it before the tests run. Number 7 gives 7 / 4 %
    // 4 = 1, Vietnamese, and 7 % 3 = 1, a width of 1440. With an open window, width and speed stay
    // as they are.
    NeatPlayer() : Wanderer(number) {
        constexpr const char* languages[]{"English", "Vietnamese", "Thailand", "Indonesia"};
        language = languages[number / 4 % std::size(languages)];
        constexpr float widths[]{1920, 1440, 2400};
        if (Window::IsOpen()) return;
        Screen::width = widths[number % std::size(widths)];
        speed_ = 5;
    }

    void Play() {
        EnterLobbyWith([this](Account& account) { Endow(account, number); });
        // W and M are among the widest letters, so these names need the most room for their
        // length.
        for (const char* name : {"Visitor", "WWWWWWWWWWWWWW", "MMMMMMMMMMMMMM", "Iggy", "SamTheSecond"}) {
            auto& visitor = visitors_.emplace_back(server.Address(), name);
            visitor.SignIn();
            visitor.CreateCharacter(name, 1 + Below(3));
            visitor.Ask(NetworkKey::FriendService, FriendServiceRequest{Join("guest of ", name), name});
            visitor.Ask(NetworkKey::JoinChannel, ChannelRequest{worldChannel});
            visitor.Ask(NetworkKey::CreateRoom,
                        CreateRoomRequest{.GID = "TEAM_DEATH_PRACTICE", .PS = Below(2) ? "1234" : ""});
        }
        // The time is looked at only between visits, so the last visit may run past the limit.
        for (GoHome(); seconds_ < secondsToPlay; GoHome()) Visit();
        std::printf("%d kinds of faults in %.0f seconds, number %u\n", faults_, seconds_, number);
    }

private:
    void Visit() {
        // A deed is one string whose steps are parted by spaces; all its steps are taken in turn.
        for (const auto step : Parts(OneOf(LobbyDeeds()), ' ')) {
            Wait(3, [] { return !IsBusy(); });
            Wait(0.1 * Below(10));
            // One throw decides several things: 0 drags, 1 brings a visitor, 0 to 5 make the line
            // slow, 16 to 19 scroll after the step. A drag or a visitor therefore always comes
            // with a slow line.
            const int dice = Below(20);
            if (dice == 0) Drag();
            if (dice == 1) BeVisited();
            const bool isLineSlow = dice < 6;
            // The server stands still during the step and up to 1.3 seconds after it, so the
            // screen has to show something while no answer comes.
            if (isLineSlow) server.Pause(true);
            TakeStep(std::string(step));
            Wait(0.1 * Below(14));
            server.Pause(false);
            if (dice > 15) Scroll();
        }
    }

    void Drag() {
        Note("drags");
        const auto anywhere = [this](float size) { return size * static_cast<float>(Below(100)) / 100; };
        const auto place = [&] { return Vec2{anywhere(Screen::width), anywhere(Screen::height)}; };
        Drag({place(), place(), place(), place()});
    }

    // The four points are where the finger goes down, moves twice and is lifted. The wait after
    // each event spreads them over 1.2 seconds.
    void Drag(const std::array<Vec2, 4>& way) {
        using enum RawEvent::Kind;
        constexpr RawEvent::Kind kinds[]{FingerDown, FingerMoved, FingerMoved, FingerUp};
        for (std::size_t i = 0; i < way.size(); ++i) {
            rawEvents.push_back({.kind = kinds[i], .position = way[i]});
            Wait(0.3);
        }
    }

    void Scroll() {
        std::vector<Ref<ScrollView>> lists;
        for (const auto& list : World::Scene().GetAllBelow<ScrollView>())
            if (IsTouchable(*list->object)) lists.push_back(list);
        if (lists.empty()) return;
        const auto& list = *OneOf(lists);
        Note(Join("scrolls ", list.object->Path()));
        const auto place = list.object->Get<RectTransform>()->ScreenRect();
        const auto middle = place.Center();
        // A list 500 pixels high is dragged up by 200 from its middle. The last point is given
        // twice below, so the finger stands still before it is lifted.
        const Vec2 way{list.isHorizontal ? place.width * -0.4f : 0,
                       list.isVertical ? place.height * 0.4f : 0};
        Drag({middle, middle + way * 0.5f, middle + way, middle + way});
    }

    void BeVisited() {
        static constexpr const char* messages[]{
            "Are you in?", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW",
            "We are four and search somebody who can hold the bridge while the others go for the flag. Who "
            "can?"};
        auto& visitor = visitors_[static_cast<std::size_t>(Below(visitors_.size()))];
        Note(Join(visitor.device, " comes"));
        const auto id = AuthenticationServiceManager::GetPlayerId();
        // Does not wait for an answer; what comes back is taken in by SeeFrame.
        const auto send = [&](int key, const auto& request) {
            visitor.Send(key, ToJson(request, JsonForm::Full));
        };
        const ChatMessage message{.CharacterName = visitor.device, .ClassId = 2, .Message = OneOf(messages)};
        const auto text = ToJson(message, JsonForm::Full);
        send(NetworkKey::AddFriend, Relationship{.MemberId = id});
        send(NetworkKey::SendMessage, ServiceMessage{.RecipientId = id, .Text = text});
        send(NetworkKey::SendMessage, ServiceMessage{.ChannelName = worldChannel, .Text = text});
        send(NetworkKey::InviteFriend, InviteFriendRequest{.UID = NetworkManager::Instance->UserId});
    }

    // ---- What he sees

    void SeeFrame() override {
        // Messages to the visitors are read and dropped, so that they do not pile up over a long
        // run.
        for (auto& visitor : visitors_)
            while (visitor.HasMessage()) visitor.Receive();
        if (Window::IsOpen()) Film();
        // A running match is not judged, but its end is, once the state is GameOver.
        const bool isMatch = IsInMatch() && Gameplay::Current->State != GameplayState::GameOver;
        if (!isMatch && SceneState::CurrentSceneType != SceneType::Loading) judge_.Watch(seconds_);
    }

    /// Half of the screen looks otherwise for a frame or two, and then as before.
    void Film() {
        constexpr std::size_t length = 5;
        film_.push_back(RenderTarget::ReadWindow());
        if (film_.size() < length) return;
        constexpr int width = 32, height = 18;
        const auto before = film_[0].Scaled(width, height), amid = film_[1].Scaled(width, height);
        // Picture 0 is before the flash and picture 1 in it. If 2 is like 0 again, it lasted one
        // frame; if only 3 is, two frames.
        for (std::size_t end : {2, 3}) {
            const auto after = film_[end].Scaled(width, height);
            int flashed = 0;
            // Four bytes make a pixel, and the second is green.
            for (std::size_t i = 0; i < amid.pixels.size(); i += 4) {
                const auto change = [&](const Picture& a, const Picture& b) {
                    return std::abs(a.pixels[i + 1] - b.pixels[i + 1]);  // of the green
                };
                // Green going 100, 140, 103 counts: it changes by 40 and 37, yet ends only 3 from
                // where it began. A lasting change, such as a new popup, fails the last condition.
                flashed += change(before, amid) > 20 && change(after, amid) > 20 && change(before, after) < 7;
            }
            // More than 288 of the 576 points must flash at once.
            if (flashed > width * height / 2) Tell("the screen flashes", GamePopup::GetTop()->object->name);
        }
        // Comes after the check, so a flash is saved with all five pictures, while a fault from
        // judge_ later in the frame finds four at most.
        film_.pop_front();
    }

    /// Each kind once for each part of a screen.
    void Tell(const std::string& fault, const std::string& place) {
        static const std::regex part(
            "^((?:[^/]*/){3}[^/ ]*)[^]*");  // "Interface/Popups/ShopPanel copy/Money"
        // The key is the fault with the first four names of the path, the fourth up to its first
        // space. "A/B/C copy/Money/Amount" and "A/B/C copy/Money/Icon" share one key, so the
        // second is dropped. A place with fewer than three slashes stays whole.
        if (!known_.insert(fault + std::regex_replace(place, part, "$1")).second) return;
        // Of 12 notes the first 7 go; of 3 none does, since the minimum keeps the iterator from
        // stepping before the beginning.
        notes_.erase(notes_.begin(), notes_.end() - std::min<std::ptrdiff_t>(std::ssize(notes_), 5));
        Report(Join(place, " ", fault));
        // Without a window film_ is empty and nothing is written. Adding 1000 gives the numbers
        // four digits from the start, so the files sort by fault.
        for (std::size_t i = 0; i < film_.size(); ++i)
            std::ofstream(Format("{0}/{1} {2}.png", pictureFolder, 1000 + faults_, i), std::ios::binary)
                << film_[i].ToPng();
    }

    // The function reaches known_ and film_, which are built after judge_, so it must not be
    // called while the player is being constructed.
    Judge judge_{[this](const auto& fault, const auto& place) { Tell(fault, place); }};
    std::set<std::string> known_;
    std::deque<Picture> film_;
    // A deque leaves the clients where they are when another is added at the end, so references to
    // them stay valid.
    std::deque<Client> visitors_;
};

TEST_F(NeatPlayer, Plays) { Play(); }

int main(int count, char** words) {
    if (count > 1) secondsToPlay = std::atoi(words[1]);
    // A random number is below 10,000 and is printed at the end, so that the run can be repeated
    // with it.
    number = count > 2 ? std::atoi(words[2]) : std::random_device()() % 10'000;
    // The window has to be open before the tests run, because the constructor and SeeFrame ask for
    // it.
    if (count > 3) {
        Journey::pictureFolder = words[3];
        std::filesystem::create_directories(Journey::pictureFolder);
        Window::Open("Boltyard", 960, 540);
    }
    // Called without the words of the command line, so the test library does not take them for its
    // own.
    testing::InitGoogleTest();
    return RUN_ALL_TESTS();
}
