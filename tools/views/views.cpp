// Whole games without windows play matches together and do whatever one can do there, by chance. Their lines
// break or fall silent, their devices are held up, their programs end and start again, and some come late.
//     views [matches = 6] [players = 4] [milliseconds one way, at most = 100] [number: much the same again]
//           [how fast time goes by for all of them = 4]
// Every few seconds all stand still. Then each device must show everybody as his own device does, the match
// as the server has it, and each player must be able to move, jump, shoot, reload and change his weapon.
// Tells after "!!" who was not, and what he had done before. One player alone plays against bots.

#include "engine/data/lookup.h"
#include "engine/storage/file.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/hud/jump_button.h"
#include "game/hud/skill_button.h"
#include "game/hud/variable_joystick.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "tests/hud_player.h"
#include "tests/journeys/network.h"
#include "tools/fellow/fellow.h"
#include "tools/lines/fork.h"
#include "tools/views/view.h"

namespace {

/// What all games know.
struct Meeting {
    // One seat belongs to each process. The games are forks, so a seat must hold its data within
    // itself: a std::string would point into memory the others do not have.
    struct Seat {
        // Votes: the owner of the seat writes them before a Meet(), and everybody counts them
        // after it.
        std::atomic<bool> isFighting, isContent;
        char view[30000];
    };
    Seat seats[Fellow::most];
    // Written by the one who asked the server, read by everybody after the next Meet().
    std::atomic<bool> isServerRight;
};

// Set in main before the games begin, so that it points to the same shared memory in each of them.
Meeting* meeting;

// Differences() tells players from everything else by the first four letters, so a longer or
// shorter stem must be changed there too.
std::string NameOf(int player) { return "Seer" + std::to_string(player); }

}  // namespace

class Seer : public Fellow {
public:
    /// Everybody has wings and uses skills often, the dead come back soon, and a match is short.
    static void MakeContent(const std::string& content) {
        // The last entry puts its values behind the opening brace and ends with a comma, therefore
        // that file needs a value of its own to follow them.
        Journey::MakeContent(
            content,
            {{"class_stats.csv", ";31;106", ";31;106;62"},
             {"items.csv", "Countdown_Time=3.5;Cooldown_Time=22", "Countdown_Time=1.5;Cooldown_Time=1"},
             {"skills.csv", "Cooldown=[0-9]+", "Cooldown=5"},
             {"game_modes.csv", ",[35],1_", ",1,1_"},
             {"remote_config.json", "^\\{",
              R"({"CRT": 2, "MTDSM": 12, "MTDSW": 0, "THCZTW": 60, "THOZTW": 300, "MTNTM": 6000,)"}});
    }

protected:
    Seer() { losesNoTime_ = true; }

    void Play() {
        EnterAs(NameOf(number));
        // Everybody must reach the same Meet() calls in the same order. What ends the inner loop
        // is therefore decided from the shared seats, which gives each device the same answer.
        for (match_ = 1; match_ <= rounds; ++match_) {
            MeetAtHome();
            FindMatch();
            for (phase_ = 1; phase_ < 25 && IsPlayedByAll(); ++phase_) {
                Agree();
                TryControls();
                Fight();
            }
            // The count starts at 1 and is one too high when the loop ends: 25 after 24 rounds, 1
            // after none.
            if (number == 0) std::printf("match %d: all have stood still %d times\n", match_, phase_ - 1);
            Show(SeeResult());
            Meet();
            // This stands between two meetings: the first waits until the results are written, the
            // second keeps a seat from being written anew while others still read it.
            for (const auto& [what, how] : Differences(SeeResult())) Report(Join("reads ", what, ": ", how));
            Meet();
        }
    }

private:
    Meeting::Seat& Self() const { return meeting->seats[number]; }

    // ---- The match

    void FindMatch() {
        constexpr GameMode modes[]{GameMode::TEAM_DEATH, GameMode::CONTENTION, GameMode::OCCUPY};
        // With seed 0 the matches 1, 2 and 3 are CONTENTION, OCCUPY and TEAM_DEATH. Someone alone
        // gets TEAM_DEATH each time.
        const auto mode = players == 1 ? modes[0] : modes[(match_ + seed) % 3];
        SaveLoadData::Data.LastGameModePlay = mode;
        Note(Format("---- match {0}, {1}", match_, NameOf(mode)));
        if (number > 1) Wait(Below(20));  // they come later
        TapIfThere("LobbyPanel/Battle");
        // About half of the time trouble strikes between the choice of the map and the start.
        // ComeBack() must follow, as Suffer() may have ended the game or left a question on the
        // screen.
        if (Below(2) && Wait(60, [] { return GameManager::MapIndex != -1; })) {
            Wait(0.1 * Below(120));  // it loads
            Suffer();
            ComeBack();
        }
        if (!Wait(90, CanAct)) Report("does not come into the match");
        // Shots that go off by themselves would disturb the standing still in Agree() and the ammo
        // that TryControls() compares.
        UserSettingManager::Current->EnableAutoShoot = UserSettingData::EnableAutoShoot_Off;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    }

    // Stricter than being in a match: the dead and those who are reconnecting cannot act either.
    // Waits use it to stop early, and Act() relies on it having been checked just before.
    static bool CanAct() {
        const auto& hero = Gameplay::Current->LocalPlayer;
        return Gameplay::Current->State == GameplayState::Playing && Gameplay::Current->IsPlaying() && hero &&
               hero->LifeState == PlayerLifeState::Alive && NetworkManager::Instance->IsConnected() &&
               !ReconnectPopup::IsReconnecting && !IsBusy();
    }
    static bool IsOver() {
        return IsInMatch() ? Gameplay::Current->State == GameplayState::GameOver
                           : !IsBusy() && SceneState::CurrentSceneType != SceneType::Loading;
    }

    /// Until he plays or has no match. Presses what he is offered.
    void ComeBack() {
        // At most one button is pressed at a time, the first of the list that is there. Then it
        // says "not settled", so that the screen is looked at afresh. At the end of a match
        // nothing is pressed.
        const auto isSettled = [this] {
            if (!IsBusy() && !(IsInMatch() && Gameplay::Current->State == GameplayState::GameOver))
                for (const char* way : {"ReconnectPopup/Again", "DisconnectPopup/Restart",
                                        "ConfirmPopup/Confirm", "LoginPanel/Guest", "CharacterLevelUpPanel"})
                    if (TapIfThere(way)) return false;
            return CanAct() || IsOver();
        };
        // Being settled for one frame is not enough: it has to last half a second in play and
        // three seconds elsewhere. The inner Wait() looks for the opposite and succeeds when
        // something changes.
        const auto isLongSettled = [&] {
            const double moment = CanAct() ? 0.5 : 3;  // in the lobby he may be offered his match
            return isSettled() && !Wait(moment, [&] { return !isSettled(); });
        };
        if (!Wait(90, isLongSettled)) GiveUp("does not come back");
    }

    /// Either all or none.
    bool IsPlayedByAll() {
        // Of four players, a count of 4 means yes and 0 means no, at once. With 1 to 3 they wait
        // and vote again, five times at most, then each tells on which side he was.
        for (int tries = 0; tries < 5; ++tries) {
            ComeBack();
            Self().isFighting = CanAct();
            Meet();
            const auto count = std::count_if(meeting->seats, meeting->seats + players,
                                             [](const auto& seat) { return seat.isFighting.load(); });
            // Without this second meeting a fast device could vote for the next try while a slow
            // one still counts, and they would part ways.
            Meet();
            if (count == 0 || count == players) return count > 0;
            Wait(3);
        }
        Report(Self().isFighting ? "plays on, others do not" : "is not in the match of the others");
        return false;
    }

    // ---- What he does

    void Fight() {
        Note(Format("-- fights, {0}", phase_));
        // A fight lasts at least 4 seconds. The first trouble may be due later than its end, so
        // some fights pass without one.
        const double end = seconds_ + 4 + Below(10);
        double trouble = seconds_ + Below(10);
        HudPlayer hands;
        double last = seconds_, next = 0;
        int deed = 0;
        while (seconds_ < end) {
            if (seconds_ > trouble) {
                Suffer();
                trouble = seconds_ + Below(10);  // perhaps again
            }
            // Taken before the check below, so that the time he was dead or away is not handed to
            // the hands in one piece when he is back.
            const auto passed = static_cast<float>(seconds_ - std::exchange(last, seconds_));
            if (!CanAct()) {
                hands.Rest();
                WaitOneFrame();
                continue;
            }
            if (seconds_ > next) {
                next = seconds_ + 0.1 * Below(10);
                // One number in four lets the hands rest until the next deed is due.
                deed = Below(4);
                Act();
            }
            deed == 0 ? hands.Rest() : hands.Play(passed);
            WaitOneFrame();
        }
        // Nothing may stay pressed or zoomed, for standing still comes next. The match may have
        // ended meanwhile, therefore the look whether the HUD is still there.
        hands.Rest();
        if (const auto hud = GameplayUi::Instance) hud->SetZoomNone();
    }

    // Call it only right after CanAct(): the HUD is used without a check.
    void Act() {
        const auto& hud = GameplayUi::Instance;
        // A name that stands here more often is drawn more often: "skill" has 3 chances in 14,
        // "weapon" and "tap" have 2.
        static const std::vector<std::string> buttons{
            "Click_Jump", "Click_Spin", "Click_Fly", "Click_Zoom", "Click_ReloadAmmo",
            "skill",      "skill",      "skill",     "weapon",     "weapon",
            "item",       "fall",       "tap",       "tap"};
        const auto& button = OneOf(buttons);
        if (button == "weapon") {
            const auto slots = hud->object->Get<ItemSlots>();
            const int slot = slots->SlotOfWeapon(Below(slots->WeaponCount()));
            Note(Format("takes {0}", slot));
            hud->SelectSlot(slot, false);
        } else if (button == "skill") {
            const auto skills = World::Scene().GetAllBelow<SkillButton>();
            const auto skill = skills.empty() ? nullptr : OneOf(skills);
            if (!skill || !skill->Skill) return;
            Note(Format("uses skill {0}", NameOf(static_cast<SkillType>(skill->Skill->SID))));
            skill->object->Call("Click_UseSkill");
            // Mostly press and release fall into the same frame, in about a third of the cases a
            // frame lies between them. Both ways have to work.
            if (Below(3) == 0) WaitOneFrame();
            skill->object->Call("Release_UseSkill");
        } else if (button == "tap") {
            const std::string side = OneOf(std::vector<std::string>{"(1)", "(2)"});
            Note("taps fire " + side);
            hud->object->Call("Click_StartFire" + side);
            Wait(0.05 * Below(10));
            // The match can end during the wait, so the HUD is looked up again before the button
            // is released.
            if (GameplayUi::Instance) GameplayUi::Instance->object->Call("Click_EndFire" + side);
        } else if (button == "item") {
            UseSomething();
        } else if (button == "fall") {
            // Two of three draws do nothing, which leaves a fall about one chance in 42.
            if (Below(3) > 0) return;
            Note("falls from the map");
            NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{FallRequest::killZone},
                                                       {}, 5, 1);
        } else {
            Note(button);
            hud->object->Call(button);
        }
    }

    // ---- What befalls him

    void Suffer() {
        // A quarter of the troubles may last up to 40 seconds, the others stay below 8.
        const double seconds = Below(4) == 0 ? Below(40) : 0.1 * Below(80);
        // Two of the six numbers have no branch below: then up to three quick deeds are all that
        // happens.
        const int trouble = Below(6);
        for (int deeds = Below(4); deeds > 0 && CanAct(); --deeds) Act();  // nobody hears how they end
        if (trouble == 0) {
            Note(Format("loses his line for {0} s", CommonUtils::FormatFloat(static_cast<float>(seconds))));
            // The flag goes up before the lines are cut and stays up for the whole wait, so that
            // this is more than a short break.
            isNetworkDown = true;
            CutConnections();
            Wait(seconds);
            isNetworkDown = false;
        } else if (trouble == 1) {
            Note(Format("hears nothing for {0} s", CommonUtils::FormatFloat(static_cast<float>(seconds))));
            // The stopped process keeps its connections open but passes nothing on, so it is
            // silence and not a break. SIGCONT must follow on each way out, or the line stays
            // frozen.
            kill(line, SIGSTOP);
            Wait(seconds);
            kill(line, SIGCONT);
        } else if (trouble == 2) {
            Note(Format("is held up for {0} s", CommonUtils::FormatFloat(static_cast<float>(seconds))));
            // Unlike Wait() this stops the whole thread, and no frame runs. It sleeps in real
            // time: 8 seconds of the game at speed 4 are 2 real ones.
            std::this_thread::sleep_for(std::chrono::duration<double>(seconds / speed));
        } else if (trouble == 3) {
            KillGame();
            Wait(seconds);
        }
    }

    // ---- What he sees

    /// Everything must be the same once, after a moment.
    void Agree() {
        Wait(2);
        Note("stands still");
        MatchView wrong;
        const double begin = seconds_;
        const auto isSlow = [](const auto& each) {  // a poison lasts, and the server is asked for scores
            return each.first.ends_with(" effects") || each.first.ends_with(" score");
        };
        bool isFirst = true;
        // The devices go round together until all are content. The votes need no meeting of their
        // own after the count: the next ones are written behind the first Meet() of the next
        // round.
        for (bool isDone = false; !isDone; isFirst = false) {
            // Outside of play the view is empty, and one empty view makes Differences() find
            // nothing for anybody. So the end of a match does not count as a fault.
            const auto own = Gameplay::Current->State == GameplayState::Playing ? SeeMatch() : MatchView();
            Show(own);
            Meet();
            auto now = Differences(own);
            // merge() keeps what is already there: if both find the same thing, the difference to
            // the other device is told.
            if (!own.empty()) now.merge(SeeFaultsOfScreen());
            if (isFirst) wrong = now;
            // What was right in a single round is forgiven. A weapon that differs in rounds 1 and
            // 3 but not in 2 is dropped, and what first goes wrong in round 2 is not taken up.
            std::erase_if(wrong, [&](const auto& each) { return !now.contains(each.first); });
            // Content also means out of patience: after 5 seconds, or 14 if something slow is
            // among what is left. Otherwise a lasting fault would keep everybody here.
            Self().isContent =
                wrong.empty() || seconds_ > begin + (std::ranges::any_of(wrong, isSlow) ? 14 : 5);
            Meet();
            isDone = std::all_of(meeting->seats, meeting->seats + players,
                                 [](const auto& seat) { return seat.isContent.load(); });
            Wait(0.3);
        }
        for (const auto& [what, how] : wrong) {
            // "Seer2 weapon" leads to "Seer2 place", which tells where to look for the fault.
            const auto place = Lookup(SeeMatch(), what.substr(0, what.find(' ')) + " place");
            Report(Join("sees ", what, ": ", how, place.empty() ? "" : " at ", place));
        }
        CompareWithServer();
        Meet();
        // The meeting before it lets all reports come in first. If the number has grown since the
        // last time, each one adds his own story.
        if (std::exchange(knownFaults_, CountFaults()) != CountFaults()) Tell();
        Meet();
    }

    void Show(const MatchView& own) const {
        // Text that does not fit is cut off at 29999 characters. An empty one leaves a zero in
        // front, which Differences() reads as "has no match".
        std::snprintf(Self().view, sizeof Self().view, "%s", ToText(own).c_str());
    }

    /// Each device knows best about its own player, the first one about all else.
    MatchView Differences(const MatchView& own) const {
        MatchView differences;
        const auto isOver = [](const auto& seat) { return seat.view[0] == 0; };
        if (std::any_of(meeting->seats, meeting->seats + players, isOver)) return differences;
        for (int i = 0; i < players; ++i) {
            const auto other = ReadView(meeting->seats[i].view);
            // The blank behind the name keeps "Seer1" apart from "Seer10". What does not begin
            // with "Seer" is judged by seat 0.
            const auto isHis = [&](const std::string& what) {
                return what.starts_with(NameOf(i) + " ") ||
                       (i == 0 && !what.starts_with(NameOf(0).substr(0, 4)));
            };
            for (const auto& [what, how] : other) {
                const auto shown = Lookup(own, what);
                if (isHis(what) && !IsSame(shown, how))
                    differences[what] = Join("'", shown, "' instead of '", how, "'");
            }
            // The loop before finds what is missing or different here, this one what is shown here
            // although its owner knows nothing of it.
            for (const auto& [what, how] : own)
                if (isHis(what) && !other.contains(what)) differences[what] = how + " instead of nothing";
        }
        return differences;
    }

    /// The answer also mends what he sees, therefore one of them asks. Something may have happened on its
    /// way: then the next one agrees.
    void CompareWithServer() {
        // In phase 5 with four players number 1 asks, and number 2 if that one found differences.
        // Only the second one reports. The text stays empty for those who do not ask.
        for (int asker = phase_; players > 1 && asker < phase_ + 2; ++asker) {
            std::string differences;
            if (asker % players == number) differences = DifferencesToServer();
            if (asker % players == number) meeting->isServerRight = differences.empty();
            Meet();
            if (meeting->isServerRight) return;
            if (!differences.empty() && asker > phase_)
                Report("and others do not agree with the server: " + differences);
            Meet();
        }
    }
    std::string DifferencesToServer() {
        const auto session = NetworkManager::Instance;
        auto own = SeeMatch();
        // The handler holds its own share, so an answer that arrives after this method has
        // returned still has a place to go.
        const auto answer = std::make_shared<std::optional<MatchStateReply>>();  // it may come too late
        session->SendDataToServer(NetworkKey::MatchState, nullptr,
                                  {session,
                                   [answer](int, int code, const std::string& text) {
                                       if (code == 0) *answer = FromJson<MatchStateReply>(text);
                                   }},
                                  5, 1);
        // The view is taken again until the answer is there, and the answer is checked first. So
        // what is compared is the last view before the answer could mend it.
        Wait(5.5, [&] {
            if (*answer || !CanAct()) return true;
            own = SeeMatch();
            return false;
        });
        std::string differences;
        // No answer in time, or one with an error code, gives an empty view and thus no
        // differences. Things that are shown here but not named by the server are not compared.
        for (const auto& [what, how] : *answer ? ViewOf(**answer) : MatchView()) {
            const auto shown = Lookup(own, what);
            const bool isComing =
                what.ends_with(" health") && shown == "0";  // it brings him back a bit earlier
            if (!isComing && !IsSame(shown, how))
                differences += Format("{0}: {1} instead of {2}; ", what, shown, how);
        }
        return differences;
    }

    // ---- What he must be able to do

    void TryControls() {
        if (!CanAct()) return;
        const auto hero = Gameplay::Current->LocalPlayer;
        const auto& hud = GameplayUi::Instance;
        const int deaths = hero->deathCount;
        const auto expect = [&](const char* deed, double seconds, const std::function<bool()>& isDone) {
            // Who dies or drops out is excused. The number of deaths is needed too, because he may
            // be dead and back again between two looks. The deed itself runs only while he can
            // act.
            if (Wait(seconds, [&] { return !CanAct() || hero->deathCount != deaths || isDone(); })) return;
            const auto weapon = hero->CurrentWeapon;
            Report(Format("cannot {0}; weapon {1} with {2} of {3}", deed, weapon ? weapon->WeaponIndex : -1,
                          weapon ? weapon->Ammo : -1, weapon ? weapon->MagazineSize : -1));
        };
        expect("touch his buttons", 3, [] {
            const auto jump = World::Scene().GetBelow<JumpButton>();
            const auto skill = World::Scene().GetBelow<SkillButton>();
            return !GamePopup::GetTop() && jump && IsTouchable(*jump->object) && skill &&
                   IsTouchable(*skill->object);
        });
        const Vec3 place = hero->object->Position();
        const auto stick = hud->object->GetBelow<VariableJoystick>();
        if (!stick) return Report("has no stick");
        const double begin = seconds_;
        stick->onBeginDragCallback();
        expect("walk", 6, [&] {
            constexpr Vec2 ways[]{{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
            // The direction changes each second, so a wall on one side does not hold him: after
            // 2.7 seconds it is the third one, {0, -1}.
            stick->Lean(ways[static_cast<int>(seconds_ - begin) % 4]);
            return Length(Level(hero->object->Position() - place)) > 0.5f;
        });
        if (CanAct()) stick->onEndDragCallback();
        expect("jump", 6, [&] {
            hud->object->Call("Click_Jump");
            return !hero->IsGrounded();
        });
        expect("land", 6, [&] { return hero->IsGrounded(); });
        expect("fly", 12, [&] {
            hud->object->Call("Click_Fly");
            return hero->CurrentFlyState != FlyState::Idle;
        });
        if (!CanAct()) return;
        // Without a weapon this is -1, and the first weapon, number 0, is chosen next.
        const int before = hero->CurrentWeapon ? hero->CurrentWeapon->WeaponIndex : -1;
        const auto slots = hud->object->Get<ItemSlots>();
        expect("change his weapon", 6, [&] {
            hud->SelectSlot(slots->SlotOfWeapon((before + 1) % slots->WeaponCount()), false);
            return hero->CurrentWeapon && hero->CurrentWeapon->WeaponIndex != before;
        });
        expect("shoot", 8, [&] {
            const auto weapon = hero->CurrentWeapon;
            const int ammo = weapon ? weapon->Ammo : 0;
            hud->object->Call("Click_StartFire(1)");
            Wait(0.3);
            // expect() has checked this before the press, but 0.3 seconds have gone by since. True
            // ends the waiting without a report.
            if (!CanAct()) return true;
            hud->object->Call("Click_EndFire(1)");
            // Less ammo counts only for the same weapon. One that cannot shoot at the moment is
            // accepted as well, as an empty magazine is no fault of the button.
            return weapon && hero->CurrentWeapon == weapon && (weapon->Ammo < ammo || !weapon->CanShoot());
        });
        expect("use a skill", 12, [&] {
            const auto skills = World::Scene().GetAllBelow<SkillButton>();
            const auto isUsed = [](const auto& skill) { return skill->IsCountingDown; };
            for (const auto& skill : skills) {
                skill->object->Call("Click_UseSkill");
                skill->object->Call("Release_UseSkill");
            }
            // One skill that counts down is enough, for others may still be unavailable.
            return std::ranges::any_of(skills, isUsed);
        });
        // It comes after the shooting, so that there is usually something to fill. A full magazine
        // passes at once.
        expect("reload", 8, [&] {
            const auto& weapon = hero->CurrentWeapon;
            hud->object->Call("Click_ReloadAmmo");
            return weapon && weapon->Ammo >= weapon->MagazineSize;
        });
    }

    // ---- Others

    void Report(const std::string& fault) override {
        Fellow::Report(Format("match {0}.{1}, {2} {3}", match_, phase_, NameOf(number), fault));
    }
    /// What he has done when somebody else has found a fault.
    void Tell() { Wanderer::Report(Format("match {0}.{1}, story of {2}", match_, phase_, NameOf(number))); }

    int match_ = 0, phase_ = 0, knownFaults_ = 0;
};

TEST_F(Seer, Plays) { Play(); }

int main(int count, char** words) {
    // These hold unless the command line says otherwise, so they must be set before ReadWords().
    Fellow::rounds = 6, Fellow::players = 4, Fellow::latest = 100, Fellow::speed = 4;
    Fellow::ReadWords(count, words);
    // It must be shared before PlayTogether(), or each game would have a meeting of its own and
    // wait there alone.
    meeting = ShareWithForks<Meeting>();
    return Fellow::PlayTogether(Seer::MakeContent) > 0;
}
