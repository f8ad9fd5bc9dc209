// Random thumbs press several buttons of the HUD at once, amid blows, deaths and late answers of the server.
// After each flurry others have to see the hero as he is, and he has to follow every button. Prints each time
// that this was not so, and how many presses were lost by what he was doing then:
//     deeds [minutes = 60] [seed = 1]

#include <cstdio>
#include <map>

#include "engine/application.h"
#include "engine/canvas/canvas.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/input/raw_event.h"
#include "engine/log/log.h"
#include "engine/object/world.h"
#include "engine/time/delayed_call.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/hud/skill_controls.h"
#include "game/match/check_afk.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "rules/catalogue.h"
#include "tests/game/player/yard_test.h"
#include "tests/whole_match.h"

namespace {

// Plays matches of ten minutes of game time and counts which presses had their effect. Thumbs
// picks from the list of deeds and feeds raw finger events to the application; a press with an
// expected effect leaves a hope, which is asked after each frame until it is fulfilled, runs out
// or is dropped. FarServer stands before the usual substitute of the server, delays some answers
// and sends the hero's movements back as those of a twin. PrepareMatch must come before Thumbs,
// whose deeds belong to the HUD and settings of that match. The counts outlive the matches and are
// printed at the end.
constexpr Vec3 perch{0, 60, 0};    // above the map
constexpr Vec3 aside{120, 0, 0};   // from there to his twin, who is the hero as others see him
constexpr float unhurried = 1.3f;  // seconds that an effect may take
constexpr float longestThrow = 3;  // after which a shot still follows

/// Answers late, and tells of the twin what the hero tells of himself.
class FarServer : public ServerSubstitute {
public:
    // Claims the movement samples even if the real one has no handler for them, as the twin lives
    // on them.
    bool HasHandler(int key) const override {
        return key == NetworkKey::MoveSamples || real->HasHandler(key);
    }
    // Movement samples end here and do not reach the real one. Of the rest, four kinds are held
    // back and others go on at once, so a later request can overtake an earlier one.
    void HandleRequest(int key, const Any& request) override {
        if (key == NetworkKey::MoveSamples) return Mirror(*request.As<MoveSamplesRequest>());
        const bool isAnswered = key == NetworkKey::SwitchWeapon || key == NetworkKey::ReloadWeapon ||
                                key == NetworkKey::UseSkill || key == NetworkKey::UseItem;
        if (!isAnswered || lateness == 0) return real->HandleRequest(key, request);
        // The lambda holds its own copy of the request, because the reference is gone by the time
        // it runs.
        CallAfter(lateness, {this, [this, key, request] { real->HandleRequest(key, request); }});
    }
    void ResetState() override { real->ResetState(); }

    // What answered before; PrepareMatch sets it as it puts this one in its place.
    Ref<ServerSubstitute> real;
    float lateness = 0;  // seconds

private:
    // Shifts just the x of each sample, which is what stands before the first slash: "3.5/" and
    // its rest become "123.500000/" and the same rest. Each sample must begin with a number, as
    // std::stof throws otherwise.
    void Mirror(const MoveSamplesRequest& samples) {
        std::string moves;
        for (const auto move : Parts(samples.SP, '_', Empty::Kept)) {
            const auto x = move.substr(0, move.find('/'));
            moves += Join(moves.empty() ? "" : "_", std::to_string(std::stof(std::string(x)) + aside.x),
                          move.substr(x.size()));
        }
        // Goes out at once, whatever the lateness. Rotation and view are passed on unchanged,
        // since the twin is only moved aside.
        const OtherPlayerMovedNews news{.N = "Twin", .SP = moves, .R = samples.R, .V = samples.V};
        NetworkManager::Instance->DispatchMessage(NetworkKey::OtherPlayerMoved, ToJson(news));
    }
};

/// Gives him wings and things to use up before he is dressed.
class Outfitter : public Component {
    // Waits frame by frame for the player's data, does its work once and switches itself off.
    void Update() override {
        constexpr int wings = 63, wingSlot = 10, firstAidKit = 106, medicine = 93;
        const auto& player = NetworkManager::PlayerData;
        if (!player) return;
        for (const auto& [kind, slot] : {std::pair(wings, wingSlot), {firstAidKit, 5}, {medicine, 6}}) {
            // Clears the slot first, so that no two worn things share it.
            std::erase_if(player->WE, [slot = slot](const auto& worn) { return worn->PK == slot; });
            // Changes a copy, so the units and slot set below stay out of the catalogue's own
            // record.
            const auto item = player->WE.emplace_back(Catalogue().items.at(kind)->MakeCopy());
            // Follows from the slot and so differs for the three: 100 for slot 10, 95 for 5 and 96
            // for 6.
            item->PIID = 90 + slot;
            item->PK = slot;
            item->TU = 10'000;
            item->UpdateData();
        }
        player->Initialize();
        SetEnabled(false);
    }
};

}  // namespace

COMPONENT(FarServer)
COMPONENT(Outfitter)

namespace {

// Needs a running match with a local player, as nothing here checks for null.
LocalPlayerController& Hero() { return *Gameplay::Current->LocalPlayer; }
Ref<Object> Control(const std::string& name) {
    return GameplayUi::Instance->object->Find("Match/Hero/" + name);
}

/// What he is doing.
const char* State() {
    const auto& hero = Hero();
    const auto& match = *Gameplay::Current;
    // The first that fits wins, so the order decides: who flies is also off the ground but is
    // counted as flying. The text becomes part of the key under which a press is counted.
    if (hero.LifeState != PlayerLifeState::Alive) return "dead";
    if (hero.CurrentFlyState != FlyState::Idle) return "flies";
    if (hero.IsThrown()) return "is thrown";
    if (hero.IsDashing) return "dashes";
    if (hero.IsSpinning) return "rolls";
    if (!hero.IsGrounded()) return "is in the air";
    if (match.IsWaitChangeWeaponRespond || !match.IsWaitUseSkillRespond.empty() ||
        !match.NumberWeaponWaitReloadRespond.empty())
        return "waits";
    return hero.CanFire() && hero.IsWeaponReady() ? "is free" : "loads";
}
// Through a string_view, since two const char* would be compared by address.
bool IsFree() { return State() == std::string_view("is free"); }

using Effect = std::function<bool()>;

// The effect is found in two stages. expect runs just before the press and can remember how things
// are; the Effect that it returns is then asked after each frame. An empty Effect means that the
// press is made but nothing is counted.
struct Deed {
    std::string control;
    Vec2 way;                        // of the finger, in pixels a second
    std::function<Effect()> expect;  // asked before the press; none: the button is cooling down
};

// Looks at the cooldown when the press is made, not when the list is built. The control must have
// a child named Cooldown.
Deed Cooled(std::string control, Effect effect) {
    const auto expect = [=] { return Control(control + "/Cooldown")->IsActive() ? Effect() : effect; };
    return {control, {}, expect};
}

// The deeds hold on to buttons of the present HUD, so the list is built anew for each match.
std::vector<Deed> ListDeeds() {
    // A shot shows in the weapon no longer being ready. If it was not ready before, this would
    // prove nothing, so nothing is expected then.
    const auto fire = [] {
        const auto isReady = [] { return Hero().IsWeaponReady(); };
        return isReady() ? Effect([=] { return !isReady(); }) : Effect();
    };
    // Keeps the direction from before the press. A dot product below 0.999 means a turn of more
    // than about 2.6 degrees.
    const auto turn = [] {
        const Vec3 before = CameraFollowPlayer::Instance->object->Forward();
        return [=] { return Dot(before, CameraFollowPlayer::Instance->object->Forward()) < 0.999f; };
    };
    const auto fly = [] {
        return Hero().CurrentFlyState == FlyState::Fly_Up || Hero().CurrentFlyState == FlyState::Fly_Forward;
    };
    const auto walk = [] { return Length(Level(Hero().Velocity())) > 1; };
    // The right button is pressed both with a still finger and with one that drags while it fires.
    // Reload and Zoom expect nothing; they are there to get in the way of the others.
    std::vector<Deed> deeds{{"Fire Right", {}, fire},
                            {"Fire Right", {200, 0}, fire},
                            {"Fire Left", {}, fire},
                            {"View", {500, 0}, turn},
                            {"Walk", {0, 500}, [=] { return walk; }},
                            {"Reload", {}, [] { return Effect(); }},
                            {"Zoom", {}, [] { return Effect(); }},
                            Cooled("Spin", [] { return Hero().IsSpinning; }),
                            Cooled("Jump/Button", [] { return !Hero().IsGrounded(); }),
                            Cooled("Jump/Fly", fly)};
    const auto& hud = GameplayUi::Instance->object;
    const auto& skills = hud->Get<SkillControls>()->Buttons();
    for (std::size_t i = 0; i < skills.size(); ++i) {
        const auto isUsed = [skill = skills[i]] {
            return skill->IsCountingDown || skill->IsWaitingLatentEnd;
        };
        // A skill already in use shows the sign before the press, so no effect is expected of it
        // then.
        const auto expect = [=] { return isUsed() ? Effect() : isUsed; };
        // Buttons without a skill are left out but keep their number: if the first is empty, the
        // second is still "Skill 2".
        if (skills[i]->Skill) deeds.push_back({"Skill " + std::to_string(i + 1), {}, expect});
    }
    const auto slots = hud->Get<ItemSlots>();
    for (int i = 0; i < slots->WeaponCount(); ++i) {
        const auto isHeld = [i] { return Hero().CurrentWeapon->WeaponIndex == i; };
        const auto slot = "Weapon Bar/Slot" + std::to_string(slots->SlotOfWeapon(i) + 1);
        deeds.push_back({slot, {}, [=] { return isHeld; }});
    }
    // Counted from zero here but from one in the names of the controls: slot 4 is "Slot5".
    for (const int slot : {4, 5}) {
        const auto isUsed = [button = slots->BarSlot(slot)] { return button->IsCoolingDown; };
        deeds.push_back(
            {"Weapon Bar/Slot" + std::to_string(slot + 1), {}, [=] { return isUsed() ? Effect() : isUsed; }});
    }
    return deeds;
}

// Game time passes here through RunFrame alone, in steps of frame_, so fingers, hopes and the game
// keep the same time.
class Thumbs {
public:
    explicit Thumbs(FarServer& server, float frame) : server_(server), frame_(frame), deeds_(ListDeeds()) {}

    void PlayFlurry() {
        story_.clear();
        // The upper bound is excluded, as the index in the next line needs it: three to six
        // presses. They can overlap, since a finger may stay down longer than the pause before the
        // next.
        for (int i = Random::Between(3, 7); i > 0; --i) {
            const auto& deed = deeds_[Random::Between(0, static_cast<int>(deeds_.size()))];
            Do(deed, Random::Between(0.05f, 0.9f), State());
            if (Random::Between(0, 3) == 0) Suffer();
            Wait(Random::Between(0.f, 0.5f));
        }
        Rest();
        // After a death he may stand far from the perch, so the twin is not compared and the hero
        // is brought back.
        const bool isStillThere = Length(Hero().object->Position() - perch) < 40;  // not after a death
        isStillThere ? CompareTwin() : Hero().Teleport(perch);
        // Then each deed by itself and from rest, where nothing else can excuse a lost press.
        for (const auto& deed : deeds_) {
            Do(deed, 0.3f, alone);
            Rest();
        }
    }

    // Runs whole frames and so may last a little longer: 0.05 seconds at 30 frames a second take
    // two frames.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= frame_) RunFrame();
    }

    // Static, because it is called when the Thumbs of the last match are gone.
    static void Print() {
        for (const auto& [press, count] : counts_)
            std::printf("%-42s %6d, lost %d\n", press.c_str(), count.all, count.lost);
    }

private:
    struct Finger {
        int number;
        Vec2 place, way;
        float left;  // seconds
    };
    // Ends in one of three ways: the effect comes, the time runs out, or it is dropped without
    // being counted, after a blow or a death.
    struct Hope {
        std::string press, state;
        Effect effect;
        float left;  // seconds
        int lives;
    };
    struct Count {
        int all = 0, lost = 0;
    };

    void Do(const Deed& deed, float seconds, const char* state) {
        const auto control = Control(deed.control);
        const Vec2 place = control->Get<RectTransform>()->ScreenRect().Center();
        // What the finger would really hit. If the control is covered or cannot be touched, the
        // press is neither made nor counted.
        const auto touched = Canvas::ObjectAt(place);
        if (!touched || !touched->IsIn(*control)) return;  // as the weapon in hand
        story_ += deed.control + ", ";
        // Allows for late answers: with a lateness of 0.2, a press of 0.3 seconds has 0.3 + 1.3 +
        // 0.6 = 2.2 seconds to show its effect, and 5.2 if he is being thrown.
        const float delay = 3 * server_.lateness + (Hero().IsThrown() ? longestThrow : 0);
        // Must come before the finger goes down, as expect compares with the state before the
        // press.
        if (const auto effect = deed.expect())
            hopes_.push_back({deed.control, state, effect, seconds + unhurried + delay, Hero().deathCount});
        rawEvents.push_back({.kind = RawEvent::Kind::FingerDown, .position = place, .finger = nextFinger_});
        // A new number for each press keeps fingers that are down together apart.
        fingers_.push_back({nextFinger_++, place, deed.way, seconds});
    }

    void Suffer() {
        auto& hero = Hero();
        const Vec3 beside = hero.object->Position() + Vec3{1, 0, 0.5f};
        const auto& session = NetworkManager::Instance;
        // From 0 to 8: shock wave, transfer and explosion have two chances in nine each, the fall
        // one and the hit two.
        const int blow = Random::Between(0, 9);
        story_ += Join("(blow ", std::to_string(blow), ") ");
        hopes_.clear();  // it may keep him from what he has just begun
        if (blow < 2) return hero.PushBackByShockWave(1, beside, 1);
        if (blow < 4) return hero.PushBackByTransfer(beside);
        if (blow < 6) return hero.PushBackByExplosion(beside, true);
        if (blow == 6)
            return session->SendDataToServer(NetworkKey::Fall, FallRequest{FallRequest::killZone}, {}, 5, 1);
        // Made up as news from the server, with 50 less than he has now; RunFrame fills him up
        // again while he lives.
        const PlayerHitNews hit{
            .PA = hero.Nickname, .HP = static_cast<int>(hero.Hp) - 50, .D = 50, .DP = "0/0"};
        session->DispatchMessage(NetworkKey::PlayerHit, ToJson(hit));
    }

    /// Until he has been free for a while.
    void Rest() {
        // Asks for half a second without a break: one frame in which he is busy, a finger is down
        // or a hope is open sets it back to zero. After 30 seconds it gives up, and it counts as
        // lost if he was not free in the last frame.
        float free = 0, all = 0;
        for (; free < 0.5f && all < 30; all += frame_) {
            RunFrame();
            free = IsFree() && fingers_.empty() && hopes_.empty() ? free + frame_ : 0;
        }
        Note("comes to rest", free > 0);
    }

    // Comes after Rest, so that the news of the last movements has had time to arrive. A missing
    // twin counts as not seen, and the other comparisons are left out.
    void CompareTwin() {
        const auto& hero = Hero();
        const auto twin = Gameplay::Current->FindPlayer("Twin");
        Note("is seen", twin && twin->LifeState == hero.LifeState);
        if (!twin) return;
        Note("is seen with his weapon", twin->CurrentWeapon->WeaponIndex == hero.CurrentWeapon->WeaponIndex);
        Note("is seen hidden or not", twin->IsLatent == hero.IsLatent);
        // Taking away the shift that Mirror adds should leave nearly nothing; up to half a unit is
        // allowed.
        const Vec3 off = twin->RootTransform()->Position() - hero.object->Position() - aside;
        Note("is seen in his place", Length(off) < 0.5f);
    }

    // The order matters: finger events are queued before the frame that handles them, and hopes
    // are asked after it, when an effect can show.
    void RunFrame() {
        auto& hero = Hero();
        if (hero.LifeState == PlayerLifeState::Alive) hero.Hp = static_cast<float>(hero.MaxHp);
        for (auto& finger : fingers_) {
            finger.place = finger.place + finger.way * frame_;
            finger.left -= frame_;
            // In the frame where its time runs out the finger sends its release instead of a move,
            // and is removed right after, so the release is sent once.
            const auto kind = finger.left > 0 ? RawEvent::Kind::FingerMoved : RawEvent::Kind::FingerUp;
            rawEvents.push_back({.kind = kind, .position = finger.place, .finger = finger.number});
        }
        std::erase_if(fingers_, [](const Finger& finger) { return finger.left <= 0; });
        Application::RunFrame(frame_);
        std::erase_if(hopes_, [this](Hope& hope) { return IsSettled(hope); });
    }

    // True takes the hope off the list. A death settles it uncounted, since the press could no
    // longer work. The effect is asked before the time is looked at, so one that comes in the very
    // last frame still counts.
    bool IsSettled(Hope& hope) {
        if (Hero().deathCount != hope.lives) return true;
        const bool isFollowed = hope.effect();
        hope.left -= frame_;
        if (!isFollowed && hope.left > 0) return false;
        Note(hope.press + " while he " + hope.state, isFollowed);
        return true;
    }

    void Note(const std::string& what, bool isGood) {
        auto& count = counts_[what];
        ++count.all;
        if (isGood) return;
        ++count.lost;
        // A press lost in the middle of a flurry is just counted, as another deed may have
        // hindered it. One made alone, or a failed comparison, is printed at once with all that
        // led to it.
        if (what.find("while he") == what.npos || what.ends_with(alone))
            std::printf("lost: %s, after %s\n", what.c_str(), story_.c_str());
    }

    // Takes the place of the state in the key, as in "Fire Left while he does nothing else"; Note
    // recognises such presses by this ending.
    static constexpr const char* alone = "does nothing else";
    static inline std::map<std::string, Count> counts_;
    FarServer& server_;
    float frame_;
    std::vector<Deed> deeds_;
    std::vector<Finger> fingers_;
    std::vector<Hope> hopes_;
    int nextFinger_ = 1;
    std::string story_;
};

FarServer& PrepareMatch() {
    auto& session = *NetworkManager::Instance;
    // Far longer than the 600 seconds that are played, so the match does not run out of time
    // meanwhile.
    session.MatchDurationSeconds = 1e6f;
    if (CheckAfk::Instance) CheckAfk::Instance->SetEnabled(false);
    for (const auto& [name, player] : Gameplay::Current->Players)
        if (player->IsBot()) player->RootTransform()->SetActive(false);
    const auto twin = Share(*NetworkManager::PlayerData);
    // The name must be the same here, in Mirror and in CompareTwin, or the news would find nobody.
    twin->N = "Twin";
    session.PlayersInRoom["Twin"] = twin;
    const auto server = World::Scene().Add<FarServer>();
    // Puts the new one in and hands back the old one in a single step, so requests keep their
    // former handler behind it.
    server->real = std::exchange(session.serverFake, server);
    AddBox(perch - Vec3{0, 0.5f, 0}, {400, 1, 400});
    Hero().Teleport(perch);

    auto& settings = *UserSettingManager::Current;
    settings.EnableAutoShoot = 0;
    settings.SwitchItemType = UserSettingData::SwitchItemType_Bar;
    settings.AutoSwitchGunType = Random::Between(0, 3);
    settings.ZoomAndShootType = Random::Between(0, 2);
    for (auto& element : settings.GameplayUiElementDefault) element.scale = 1;  // also the left fire button
    // Tells the game of the new settings once all of them are set. Thumbs looks up the controls
    // after this.
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    return *server;
}

}  // namespace

int main(int count, char** arguments) {
    const double minutes = count > 1 ? std::stod(arguments[1]) : 60;
    Random::engine.seed(count > 2 ? std::stoi(arguments[2]) : 1);
    // Counts in whole matches, so the minutes are rounded up: 25 gives three matches.
    for (double end = 0; end < minutes; end += 10) {
        // Must be there before the match, so that it can dress the player as soon as his data
        // exists.
        World::Kept().Add<Outfitter>();
        const WholeMatch match(static_cast<ClassType>(Random::Between(1, 4)), Random::Between(1, 47));
        if (!match.hasBegun) return std::puts("A match does not begin"), 1;
        auto& server = PrepareMatch();
        Thumbs thumbs(server, Random::Between(0, 2) == 0 ? 1 / 30.f : 1 / 60.f);
        // The first ten seconds pass with answers that are not delayed; the lateness is chosen
        // after them and holds for the whole match.
        thumbs.Wait(10);
        server.lateness = Random::Between(0.f, 0.3f);
        // Asked between flurries, so the last one is played to its end and the match may last a
        // little longer.
        for (const double start = Time::Now(); Time::Now() - start < 600;) thumbs.PlayFlurry();
    }
    Thumbs::Print();
    TakeLoggedErrors();
    Application::Close();
}
