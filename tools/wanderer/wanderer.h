#pragma once

#include <deque>
#include <random>

#include "engine/data/format.h"
#include "tests/journeys/journey.h"

/// Somebody who plays on by himself and by chance. When something is wrong he tells what he has done before.
class Wanderer : public Journey {
protected:
    explicit Wanderer(unsigned number);

    // ---- Time goes by

    /// Until it is so; false when that does not come to pass in this time.
    bool Wait(
        double seconds, const std::function<bool()>& isSo = [] { return false; });
    void WaitOneFrame() { Wait(0.001); }
    /// After each wait.
    virtual void Watch() {}
    /// After each frame.
    virtual void SeeFrame() {}
    /// What the server says, but for the deeds of a fight.
    virtual void Hear(int, const std::string&) {}
    /// As a phone does it, without a warning; then it starts again.
    virtual void KillGame();

    double seconds_ = 0;        // of the game
    double speed_ = 1;          // so many of them are one real second
    bool losesNoTime_ = false;  // as on a phone, also when the machine is slow

    // ---- What he can touch

    static bool IsTouchable(const Object& control);
    /// All on the screen, in any order.
    std::vector<Ref<Object>> Controls();
    /// That does not lead out of the game.
    Ref<Object> AnyControl();
    void Touch(const Object& control);
    /// Any one of those called so: "Materials/Cell", "ConfirmPopup/Confirm|Cancel". # is a figure:
    /// "Things/Cell#".
    bool TapIfThere(const std::string& control);
    /// The same; "*" is any control that does not lead out of the game, "=text" types. False: there is none.
    bool TakeStep(const std::string& step);
    /// In a match, if he carries something.
    void UseSomething();

    /// One of them is a visit to the lobby: what he does there one after another, as in TakeStep.
    static const std::vector<std::string>& LobbyDeeds();

    // ---- Home, by the ways that lead out of each screen

    /// In the lobby with nothing before it, and no match is looked for.
    static bool IsHome();
    static bool IsInMatch() { return ChangeSceneManager::CurrentSceneType == SceneType::Gameplay; }
    void GoHome();
    /// One step of it.
    void TapWayHome();
    virtual void LeaveMatch();

    // ---- What he has

    /// Each fourth player is new, each fourth has a full bag.
    void Endow(Account& account, unsigned number);
    /// As somebody who has played for long: money, letters, and some of most things, partly worn out.
    void FillBag(Account& account);
    void AddItem(Account& account, int kind, int units = 1);

    // ---- Chance

    int Below(std::size_t end) { return static_cast<int>(chance_() % end); }
    template <class List>
    const auto& OneOf(const List& list) {
        return list[static_cast<std::size_t>(Below(std::size(list)))];
    }

    // ---- What goes wrong

    void Note(const std::string& what);
    virtual void Report(const std::string& fault);
    /// Starts anew, so that he can go on.
    void GiveUp(const std::string& fault);

    std::mt19937 chance_;
    std::deque<std::string> notes_;  // of what he has done last
    int faults_ = 0;

private:
    void TouchBoth(const Object& one, const Object& other);
    void RunNextFrame();
    void ListenToServer();
    void ReadErrors();

    std::chrono::steady_clock::time_point lastFrame_;
    Ref<NetworkManager> session_;  // to which he listens
};
