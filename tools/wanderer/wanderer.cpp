/*
 * Plays the game as a restless user would: it runs the frames itself, puts finger events into the
 * queue and watches what comes of it. Time goes by in RunNextFrame, which Wait repeats, and which
 * also listens to a new session, reads the errors and restarts a game that quits. Steps become
 * touches through TakeStep, TapIfThere and Touch, while GoHome finds the way back to the lobby
 * from wherever he is. What happens is kept in a short row of notes, which Report prints with a
 * fault.
 */
#include "tools/wanderer/wanderer.h"

#include "engine/canvas/button.h"
#include "engine/data/random.h"
#include "engine/draw/screen.h"
#include "engine/log/log.h"
#include "engine/time/time.h"
#include "game/core/user_setting_manager.h"
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/data/skill_records.h"
#include "game/hud/gameplay_item_ui.h"
#include "game/hud/item_slots.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/offline/tutorial_controller.h"
#include "server/tables.h"

// The number seeds both his own choices and the random engine of the game, so that the same number
// draws the same row of chances.
Wanderer::Wanderer(unsigned number) : chance_(number) {
    setenv("PATH", "/nowhere", 1);  // keep out of the developer's browser
    Random::engine.seed(number);
    LoadTables();  // to read what the server keeps
    // Comes after LoadTables, so that the game starts with its data marked as not loaded.
    GameData::IsInitialized = DataLoadState::None;
}

// ---- Time goes by

bool Wanderer::Wait(double seconds, const std::function<bool()>& isSo) {
    // Counted in seconds of the game, not of the clock. The condition is asked before the first
    // frame and again after the last, so one that already holds costs no frame, and one that comes
    // true in the last frame still counts.
    const double end = seconds_ + seconds;
    bool isThere = false;
    while (!(isThere = isSo()) && seconds_ < end) RunNextFrame();
    // Once for each wait, whether or not the condition came true.
    Watch();
    return isThere;
}

void Wanderer::RunNextFrame() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    // In game seconds. At speed 8 a frame waits 0.05 / 8 = 6.25 ms of real time.
    constexpr double frame = 0.05, longestFrame = 0.1;
    const bool isLoading = IsBusy() || SceneState::CurrentSceneType == SceneType::Loading;
    const double speed = isLoading ? std::min(speed_, 8.0) : speed_;  // servers take their time
    const Seconds pause(frame / speed);
    // Counts from the last frame and not from now, so the work done in between is part of the
    // pause; if that took longer, there is no sleep.
    std::this_thread::sleep_until(lastFrame_ + std::chrono::duration_cast<Clock::duration>(pause));
    const auto now = Clock::now();
    const Seconds passed = now - std::exchange(lastFrame_, now);
    // A slow frame doesn't make the game leap: 20 ms at speed 8 would be 0.16 s, and is cut to
    // 0.1.
    const double seconds = std::min(passed.count() * speed, longestFrame);
    // The part cut off, 0.06 s in that example, is passed to the clock without being played.
    if (losesNoTime_) Time::Skip(passed.count() * speed - seconds);
    RunFrame(static_cast<float>(seconds));
    seconds_ += seconds;
    SeeFrame();
    // A restart or a new sign-in may bring another NetworkManager, which has none of his listeners
    // yet.
    if (session_ != NetworkManager::Instance) ListenToServer();
    ReadErrors();
    if (Application::isQuitting) KillGame();
}

/// Their numbers lie among those of rooms and searches.
static bool IsOfFight(int key) {
    using namespace NetworkKey;
    // These keys are taken out of the two ranges below, which include both of their ends, so he
    // still listens to them.
    static constexpr int others[]{NetworkKey::PlayerInfo, SpawnInfo, EnterRoom, MatchFound, PlayerLeft};
    return ((key >= MoveSamples && key <= RemoveSnare) || (key >= OtherPlayerMoved && key <= SnarePlaced)) &&
           std::ranges::count(others, key) == 0;
}

void Wanderer::ListenToServer() {
    // Remembered even when it is null, or each frame would call this again.
    session_ = NetworkManager::Instance;
    // The note keeps the first 100 characters, while Hear gets the whole text. The listener holds
    // "this", so the Wanderer must outlive the session.
    const auto hear = [this](int key, const std::string& text) {
        Note(Format("    hears {0} {1}", key, text.substr(0, 100)));
        Hear(key, text);
    };
    // The keys are walked as plain numbers. Those of the fight and the server's time are left out,
    // and reach neither the notes nor Hear.
    for (int key = NetworkKey::CreateCharacter; session_ && key <= NetworkKey::OfflineResult; ++key)
        if (!IsOfFight(key) && key != NetworkKey::ServerTime)
            session_->AddMessageListener(key, {session_, hear});
}

// The process goes on, so what a real start would clear must be reset by hand before Restart.
void Wanderer::KillGame() {
    // Its downloads would go on beside those of the new one.
    WaitUntil([] { return GameData::IsInitialized != DataLoadState::InProgress; });
    Note("the game starts again");
    // If it stayed set, the next frame would kill the new game as well.
    Application::isQuitting = false;
    GameManager::MapIndex = -1;  // a new program knows of no match
    World::Empty(World::Scene());
    Restart();
}

// ---- What he can touch

bool Wanderer::IsTouchable(const Object& control) {
    // What counts is the centre: if something else lies over it, the control can't be touched,
    // even where its edges show. A label or picture within the control counts as the control
    // itself.
    const auto rect = control.Get<RectTransform>();
    if (!rect || !control.IsActive()) return false;
    if (const auto button = control.Get<Button>(); button && !button->IsInteractable()) return false;
    const auto touched = Canvas::ObjectAt(rect->ScreenRect().Center());
    return touched && touched->IsIn(control);
}

std::vector<Ref<Object>> Wanderer::Controls() {
    std::vector<Ref<Object>> controls;
    for (const auto* top : {&World::Scene(), &World::Kept()}) {
        for (const auto& handler : top->GetAllBelow<PressHandler>()) {
            const auto control = handler.As<Component>()->object;
            if (IsTouchable(*control)) controls.push_back(control);
        }
    }
    // Callers take the first that suits them, and through this it is a random one.
    std::ranges::shuffle(controls, chance_);
    return controls;
}

// Whatever can be pressed, except what would end the session or the account; null if nothing is
// left.
Ref<Object> Wanderer::AnyControl() {
    const auto leadsOut = [](const auto& control) {
        const auto path = control->Path();
        const auto leadsTo = [&](const char* place) { return path.find(place) != path.npos; };
        return leadsTo("LogOut") || leadsTo("DeleteAccount") || leadsTo("Quit");
    };
    const auto controls = Controls();
    const auto found = std::ranges::find_if_not(controls, leadsOut);
    return found == controls.end() ? nullptr : *found;
}

// The control must have a RectTransform; those that passed IsTouchable do.
static Vec2 PlaceOf(const Object& control) { return control.Get<RectTransform>()->ScreenRect().Center(); }

/// Two controls in the same moment.
void Wanderer::TouchBoth(const Object& one, const Object& other) {
    Note(Join("taps ", one.Path(), " and ", other.Path()));
    // Taken before the first press, since the controls may be gone once a frame has run.
    const Vec2 places[]{PlaceOf(one), PlaceOf(other)};
    // Half of the time both fingers go down in one frame and up in the next. Otherwise each press
    // and each release has its own frame, and the order can matter to the game.
    const bool isSameFrame = Below(2);
    for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
        for (const int finger : {0, 1}) {
            rawEvents.push_back({.kind = kind, .position = places[finger], .finger = finger});
            if (!isSameFrame) WaitOneFrame();
        }
        WaitOneFrame();
    }
}

void Wanderer::Touch(const Object& control) {
    // In one case of eight a second finger joins in; if there is no other control, it goes on as a
    // plain touch.
    const auto other = Below(8) == 0 ? AnyControl() : nullptr;
    if (other) return TouchBoth(control, *other);
    const int taps = Below(8) == 0 ? 2 : 1;  // the second one meets whatever is there by then
    Note(Join(taps == 2 ? "taps twice " : "taps ", control.Path()));
    // The place is kept, not the control, because the first tap may already close its screen.
    const auto place = PlaceOf(control);
    // Even numbers press and odd ones release, so two taps are four events, each with a frame of
    // its own.
    for (int i = 0; i < taps * 2; ++i) {
        const auto kind = i % 2 == 0 ? RawEvent::Kind::FingerDown : RawEvent::Kind::FingerUp;
        rawEvents.push_back({.kind = kind, .position = place});
        WaitOneFrame();
    }
}

bool Wanderer::TapIfThere(const std::string& control) {
    // Without a slash rfind gives npos, and adding 1 makes it 0: the whole text is then the name.
    // For "ConfirmPopup/Cancel|Confirm" the front part is "ConfirmPopup/", and the names are
    // Cancel and Confirm.
    const auto nameAt = control.rfind('/') + 1;
    std::vector<Ref<Object>> found;
    for (const auto part : Parts(std::string_view(control).substr(nameAt), '|')) {
        std::string name(part);
        // One digit is drawn for each call, so an empty cell makes the step fail although its
        // neighbours are full.
        if (name.ends_with('#')) name.back() = static_cast<char>('1' + Below(9));
        for (const auto& object : Player::FindAll(control.substr(0, nameAt) + name))
            if (IsTouchable(*object)) found.push_back(object);
    }
    if (found.empty()) return false;
    // Drawn from everything touchable that was found; the order of the names gives no precedence.
    Touch(*OneOf(found));
    return true;
}

// Tells whether there was something to do, not whether it had an effect. Typing counts as done in
// any case.
bool Wanderer::TakeStep(const std::string& step) {
    if (step[0] == '=') return player.Type(step.substr(1)), true;
    if (step != "*") return TapIfThere(step);
    const auto control = AnyControl();
    if (control) Touch(*control);
    return bool(control);
}

void Wanderer::UseSomething() {
    const auto slots = World::Scene().GetBelow<ItemSlots>();
    std::vector<int> full;
    // Without slots on the screen the loop doesn't begin, and nothing is used.
    for (int slot = 0; slots && slots->HasSlot(slot); ++slot) {
        const auto& button = slots->BarSlot(slot);
        if (button->HasItem() && !button->IsWeaponSlot) full.push_back(slot);
    }
    if (full.empty()) return;
    const int slot = OneOf(full);
    Note(Format("uses {0}", slots->BarSlot(slot)->ItemData->SIID));
    // Goes straight to the slots, without a touch.
    slots->UseItem(slot);
}

// ---- Home

bool Wanderer::IsHome() {
    // The lobby must be on top and at rest: no loading, no match, no search for one and no
    // tutorial. GoHome would otherwise stop too early.
    const auto top = GamePopup::GetTop();
    return !IsBusy() && !IsInMatch() && top && top.As<LobbyPanel>() && !LobbyPanel::IsAutoMatching &&
           GameManager::MapIndex == -1 && !TutorialController::isOutgameTutorialShowing;
}

void Wanderer::GoHome() {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds patience(60);  // true ones, as servers have
    // Being home counts once it has lasted half a second of the game, since a popup may still open
    // over the lobby. Otherwise another attempt follows after 0.3 s.
    for (auto end = Clock::now() + patience; !IsHome() || Wait(0.5, [] { return !IsHome(); }); Wait(0.3)) {
        if (Clock::now() > end) {
            // Reports and starts the game again, then gives it a new minute; the loop goes on
            // until he is home.
            GiveUp("does not come home");
            end = Clock::now() + patience;
        } else if (!IsBusy() && !TapIfThere("ReconnectPopup/Again") &&
                   !TapIfThere("DisconnectPopup/Restart")) {
            IsInMatch() ? LeaveMatch() : TapWayHome();
        }
    }
    auto& settings = *UserSettingManager::Current;  // nobody shows him around
    settings.IsTutorialLobbyAutoMatchDone = settings.IsTutorialInventoryDone =
        settings.IsTutorialEnhanceDone = settings.IsTutorialIngameDone = settings.IsTutorialWpSkin =
            settings.IsTutorialVarnokRoadDone = true;
}

/// When it is over nobody can leave any more: its result follows, or a notice that it was cancelled.
void Wanderer::LeaveMatch() {
    // There must be a current Gameplay, so IsInMatch is asked before this is called.
    const bool isOver = Gameplay::Current->State == GameplayState::GameOver;
    isOver ? TapWayHome() : GameManager::Instance->LeaveRoomToLobby();
}

void Wanderer::TapWayHome() {
    // The order is the precedence: the first entry with something to touch gets the tap, and the
    // rest wait for the next call. Within one entry the choice is random.
    static const std::vector<std::string> ways{"Tutorial/Skip|SkipMatch|SkipBag|SkipInventory",
                                               "SelectLanguagePopup/Close",
                                               "LoginPanel/Guest",
                                               "CreateCharacterPanel/Create",
                                               "ConfirmPopup/Cancel|Confirm",
                                               "ScoreboardPanel/Lobby|Next",
                                               "ReceiveGiftPanel",
                                               "GachaBoxPanel/Skip|Open",
                                               "UpgradeItemResultPanel/Tap",
                                               "CharacterLevelUpPanel",
                                               "ShowResultRankPopup/Next|Confirm"};
    for (const auto& way : ways)
        if (TapIfThere(way)) return;
    // One tap at most for each call, as the screen may look different afterwards; GoHome repeats
    // it.
    const auto top = GamePopup::GetTop();
    if (top && top.As<LobbyPanel>()) {
        // In the lobby the search for a match is what keeps him from being home, so the battle
        // button is pressed again.
        if (LobbyPanel::IsAutoMatching) TapIfThere("LobbyPanel/Battle");
    } else if (!top || !TapIfThere(top->object->name + "/Close|Back|Cancel")) {
        if (const auto controls = Controls(); !controls.empty()) Touch(*controls[0]);
    }
}

// ---- What he has

void Wanderer::Endow(Account& account, unsigned number) {
    // The number decides what he starts with. With a remainder of 0 by four he stays as he is,
    // with 1 he has 2,000,000 experience, and with 2 or 3 he has 60,000.
    if (number % 4 == 0) return;
    auto& hero = account.Characters.at(0);
    hero.Experience = number % 4 == 1 ? 2'000'000 : 60'000;
    FillBag(account);
    // Runs for a remainder of 3 alone: 11 gives 11 % 8 = 3 and 85 things of kind 2, while 7 gives
    // 85 of kind 109.
    for (int i = 0; i < 85 && number % 4 == 3; ++i) AddItem(account, number % 8 == 3 ? 2 : 109);
}

void Wanderer::AddItem(Account& account, int kind, int units) {
    auto& items = account.Characters.at(0).Items;
    const bool isStack = ItemOf(kind).MainItemType == MainItemType::Items;
    // A further stack takes the slot of the first one of its kind; other things start with slot 0.
    // The slot is read before the list grows, which could make this iterator invalid.
    const auto same = std::ranges::find(items, kind, &Item::Kind);
    items.push_back({.Id = account.NextId(),
                     .Kind = kind,
                     .Units = units,
                     .Slot = isStack && same != items.end() ? same->Slot : 0,
                     .Order = static_cast<int>(items.size()) + 1,
                     .Durability = isStack ? 100 : 40 + Below(60)});
}

// The sums replace what was there, while things, patterns and mails are added. Gold, stars and
// skill points belong to the first character, gems and mails to the account; without a character,
// at(0) throws.
void Wanderer::FillBag(Account& account) {
    auto& hero = account.Characters.at(0);
    hero.Gold = 3'000'000;
    hero.Stars = 120;  // the first rewards are on the screen
    hero.SkillPoints = 300;
    account.Gems = 50'000;
    for (const int kind : {3, 3, 3, 4, 8, 8, 13, 13, 18, 23, 45, 58, 86, 86, 87, 88, 91, 95, 62, 63})
        AddItem(account, kind);
    for (const int kind : {230, 230, 230, 231, 231, 231, 231, 236, 241}) AddItem(account, kind);
    // 106 and 109 stand here twice, so there are two stacks of each, with 2 to 10 units apiece.
    for (const int kind : {106, 107, 93, 120, 109, 111, 113, 440, 109, 106})
        AddItem(account, kind, 2 + Below(9));
    for (const int pattern : {200001, 200003, 220003})
        hero.SkinTextures.push_back({.SSTID = pattern, .QU = 5});
    // The gifts alternate: mails 0, 2 and 4 bring kinds 93 and 10001, mails 1 and 3 bring 106 and
    // 3.
    for (int i = 0; i < 5; ++i) {
        account.Mails.push_back({.Id = account.NextId(),
                                 .Sent = DateTime::UtcNow(),
                                 .Title = "Mail_title_2",
                                 .Content = "Mail_content_2",
                                 .Gifts = {{1000000, 100}, {i % 2 ? 106 : 93, 2}, {i % 2 ? 3 : 10001, 1}}});
    }
}

// ---- What goes wrong

void Wanderer::Note(const std::string& what) {
    // The 101st note pushes out the oldest, so a report shows the last steps and not the whole
    // walk.
    constexpr std::size_t most = 100;
    notes_.push_back(Format("{0} {1}\n", static_cast<int>(seconds_), what));
    if (notes_.size() > most) notes_.pop_front();
}

void Wanderer::Report(const std::string& fault) {
    ++faults_;
    // May be called while the game starts or ends, when there is neither a popup nor a
    // GameManager.
    const auto top = GamePopup::GetTop();
    std::string text =
        Format("!! {0}; before him {1}, loading {2}\n", fault, top ? top->object->name : "nothing",
               GameManager::Instance ? GameManager::Instance->loadingCount : 0);
    for (const auto& note : notes_) text += "    " + note;
    std::fputs(text.c_str(), stdout);
    // Flushed at once, so that the text is out even if the program dies right after it.
    std::fflush(stdout);
}

void Wanderer::GiveUp(const std::string& fault) {
    // Whatever lies in the middle of the screen is often what holds the touches back. It is asked
    // before KillGame, which empties the scene.
    const auto touched = Canvas::ObjectAt({Screen::width / 2, Screen::height / 2});
    Report(Join(fault, ", touches go to ", touched ? touched->Path() : "nothing"));
    KillGame();
}

/// Those are expected that tell of a lost line, or what the player reads, too.
void Wanderer::ReadErrors() {
    // Parts of lines, with upper and lower case told apart; a line that contains one of them
    // anywhere is passed over.
    static constexpr const char* expected[]{"Connection refused",
                                            "Connection reset",
                                            "Broken pipe",
                                            "Network is unreachable",
                                            "end of stream",
                                            "Host not found",
                                            "Network Key Error",
                                            "Initialize game data failed",
                                            "Could not prepare game data",
                                            "RespondData = null",
                                            "Get data player too long",
                                            "no reply in time",
                                            "result -100",
                                            "result -200",
                                            "have team id",
                                            "has not confirmed",
                                            "GetPlayerInfo",
                                            "Total Dead",
                                            "Cannot find spawn point",
                                            "Friend"};
    // The errors are named in the loop's head so that they live as long as the parts cut from
    // them. Each line that isn't expected becomes a report of its own.
    for (const auto errors = TakeLoggedErrors(); const auto error : Parts(errors, '\n')) {
        const auto isIn = [=](const char* part) { return error.find(part) != error.npos; };
        if (!error.empty() && std::ranges::none_of(expected, isIn)) Report(Join("error: ", error));
    }
}
