#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "game/core/string_key.h"
#include "game/core/user_setting_data.h"
#include "game/data/protocol_enumerations.h"
#include "game/offline/tutorial_voice_data.h"
#include "game/ui/game_popup.h"
#include "game/ui/super_image.h"

class AudioSource;
class LocalPlayerController;
class RadialSelection;
class SkillButton;

ENUM(TutorialStep, Countdown = -1, Move, Aim, Spin_And_Jump, Fight, Reload, Change_Weapon, Weapon_Wheel,
     Skipped, Finished)

/// Leads new players by the hand. In a match it explains one control after the other, when it is of use,
/// until the player has used it. In the lobby it darkens everything but one control, says what that is for
/// and waits for the tap; the screens decide what comes when.
class TutorialController : public Component {
public:
    static inline Ref<TutorialController> Instance;  // the last one made

    // ---- In a match

    void OnStartNewGame();
    void Click_HideIngame();
    /// From the beginning.
    void ClickShowTutorial() { step = TutorialStep::Countdown; }

    // ---- In the lobby

    /// The position is that of the control in the world, the size is in units of the canvas. The overlay
    /// stays after the tap, until somebody hides it.
    void ShowHighlight(Vec3 position, Vec2 size, const std::string& tooltip, int tooltipPosition,
                       const Callback<>& onClick, int shape);
    /// The same around a control.
    void PointAt(const Ref<Object>& control, Vec2 size, TextKey tooltip, int tooltipPosition,
                 const Callback<>& onClick, int shape);
    void Click_Highlight();

    void ShowSkipLobbyAutoMatch() { ShowOverlay(skipLobbyAutoMatch); }
    /// Another hint stays.
    void HideSkipLobbyAutoMatch() {
        if (skipLobbyAutoMatch->IsActive()) HideOverlay(skipLobbyAutoMatch);
    }
    void ShowSkipLobbyInventory() { ShowOverlay(skipLobbyInventory); }
    void HideSkipLobbyInventory() { HideOverlay(skipLobbyInventory); }
    void ShowSkipInventory() { ShowOverlay(skipInventory); }
    void HideSkipInventory() { HideOverlay(skipInventory); }
    void ShowSkipRepairWeapon() { ShowOverlay(skipRepairWeapon); }
    void HideSkipRepairWeapon() { HideOverlay(skipRepairWeapon); }
    void ShowSkipEnhance() { ShowOverlay(skipEnhance); }
    void HideSkipEnhance() { HideOverlay(skipEnhance); }
    void ShowSkipWpSkin() { ShowOverlay(skipWpSkin); }
    void HideSkipWpSkin() { skipWpSkin->SetActive(false); }
    void ShowSkipVarnokRoad() { ShowOverlay(skipVarnokRoad); }
    void HideSkipVarnokRoad() { HideOverlay(skipVarnokRoad); }
    /// Leaves a ring round the last control, whose screen can be used again.
    void ShowCircleHint();
    void HideCircleHint() { HideOverlay(); }
    void HideArrowHint() { HideOverlay(); }
    void HideOutgameTutorial() { HideOverlay(); }
    void ShowLobbyVarnokRoadHint();
    void HideLobbyVarnokRoadHint() { vfxLobbyVarnokRoad->SetActive(false); }
    /// Whatever is shown in the lobby.
    void HideTutorials();

    void Click_HideLobbyAutomatch();
    void Click_HideLobbyInventory();
    void Click_HideInventory();
    void Click_HideEnhance();
    void Click_HideRepairWeapon();
    void Click_HideLobbyWeaponExpired();
    void Click_HideWpkin();
    void Click_HideVarnokRoad();

    static inline bool isOutgameTutorialShowing = false;  // over the screens of the lobby
    static inline bool isLobbyTutorialAllowed = true;     // nothing else greets the player
    static inline bool isLobbyVarnokRoadHintShown = false;

private:
    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

    // The steps of a match
    static bool HasWheel();      // or the bar
    static bool IsFirstMatch();  // later ones explain only the fight
    void ShowIngamePanel();
    void RunStep();
    void CountDown();
    void ExplainMove();
    void ExplainAim();
    void ExplainSpinAndJump();
    void ExplainReload();
    void ExplainChangeWeapon();
    void ExplainWheel();
    void GoTo(TutorialStep next) { step = next; }
    void AlignTipsToControls();
    /// That of the player's class.
    const Ref<Object>& TabOfSkill(int skill) const;
    void OnLocalPlayerDie();

    /// Whether the tip for a control has been on the screen. It closes a moment after the control was used.
    enum class Showing { Not_Yet, Now, Closing, Over };
    static bool IsUp(Showing tip) { return tip == Showing::Now || tip == Showing::Closing; }
    void Guide(Showing& tip, const Ref<Object>& sign, bool isUsed, const Callback<>& onOver);

    /// What is explained in the fight, once there is a use for it.
    struct FightTip {
        std::function<bool()> isTime;   // none: this class has no such tip
        std::function<bool()> isDone;   // by the player
        std::function<bool()> isUnfit;  // meanwhile: it comes again later
        TextKey text = StringKey::None;
        Ref<Text> label;
        std::string TutorialVoiceData::*voice = nullptr;
        bool isQuiet = false;  // while the voice of another such tip may still be heard
        std::vector<Ref<Object>> signs;
        float closingSeconds = 3;

        bool isShown = false, isShowing = false, isOver = false;
    };
    enum { Fire_Tip, Melee_Tip, Wheel_Tip, Pistol_Tip, Skill_Tip_A, Skill_Tip_B, Skill_Tip_C, Tip_Count };
    void FillTips();
    FightTip WeaponTip(std::vector<SubItemType> weapons, std::vector<SubItemType> unfit, TextKey text,
                       std::string TutorialVoiceData::*voice, const Ref<Object>& sign,
                       const std::function<bool()>& seesEnemy);
    FightTip SkillTip(int skill, TextKey text, std::string TutorialVoiceData::*voice,
                      const std::function<bool()>& isTime);
    void RunFightTips();
    void Run(FightTip& tip);
    void WriteFightTips();
    static void Close(FightTip& tip);
    void End(FightTip& tip);
    bool IsWheelUsed();
    bool HasChosenWeapon() const;
    bool HoldsOneOf(const std::vector<SubItemType>& weapons) const;
    bool IsMagazineLow() const;

    struct EnemySearch {
        float range = 0;
        bool isInSight = false;
        bool isLevel = false;      // hardly higher or lower
        bool isFirstOnly = false;  // the first one in range decides
    };
    bool SeesEnemy(EnemySearch search) const;

    void Say(std::string TutorialVoiceData::*clip);
    void SayOnce(std::string TutorialVoiceData::*clip);
    void EndDucking();

    // The overlay of the lobby
    void ShowOverlay(const Ref<Object>& skipButton);
    void HideOverlay(const Ref<Object>& skipButton = {});
    /// Nobody could answer a dialog that has come meanwhile.
    void GiveWayToDialogs();
    void PutHighlight(Vec2 center);
    void ShowEffect(int shape);
    void ForgetHighlight();
    void Skip(const Ref<Object>& skipButton, bool UserSettingData::*done);

    Ref<Object> tutorialIngame, skipIngame, title;
    Ref<Text> timeCountdown;
    Ref<Object> swipeToMove, swipeToAim, spin, jump, reload, changeWeapon;
    Ref<Object> tabChangeWeapon, titleChangeWeapon;
    Ref<RadialSelection> radianSelect;
    Ref<Object> tabFireSnipper, tabFirePistolKnife;  // they hold the signs on the buttons
    Ref<Object> titleFireOrKnife, tabFireSmgRpg, tabForKnife, tabFireRight_Assassin;
    Ref<Text> textFireOrKnife;
    // Skills that are aimed have a sign of their own.
    Ref<Object> tabSkill1, tabSkill2_Gunner, tabSkill2_Guardian_Assassin, tabSkill3_Gunner,
        tabSkill3_Guardian_Assassin;
    std::vector<Ref<Object>> titleSkills;
    std::vector<Ref<Text>> textSkills;
    std::vector<Ref<SkillButton>> skillButtons;
    Ref<Object> joystickMove, buttonFireLeft, buttonFireRight, buttonspin, buttonjump, buttonReload,
        weaponBar;
    Ref<AudioSource> audioSource;
    std::vector<TutorialVoiceData> voiceDatas;

    Ref<GamePopup> explained;  // the screen below the overlay

    TutorialStep step = TutorialStep::Countdown;
    bool isRunning = false;
    Ref<LocalPlayerController> localPlayer;
    float countdownTime = 0;
    float stepTimer = 0;      // of the tip that is up
    float tutorialClock = 0;  // up to 5 seconds
    Showing moveTip = {}, aimTip = {}, spinTip = {}, jumpTip = {}, reloadTip = {}, changeTip = {},
            lastWheelTip = {};
    std::array<FightTip, Tip_Count> fightTips;
    float wheelTimer = 0;
    bool wheelUsed = false, wheelInvite = false;
    bool isVoicePlaying = false;

    Ref<Object> tutorialOutgame;  // the overlay
    Ref<SuperImage> bg;
    Ref<RectTransform> highlight;
    Ref<Image> imageHighlight;  // dark, with a hole for the control
    std::vector<Shared<Texture>> imagesHighlight;
    Ref<RectTransform> effects;  // they frame the control, also without the overlay
    Ref<Object> vfxQuare, vfxCircle, vfxArrow, vfxQuareWpSkin, vfxVarnokRoad;
    Ref<Text> tooltipRectTransform;
    Ref<RectTransform> positionText;
    std::vector<Ref<RectTransform>> tooltipRectTransformPositions;
    Ref<Object> skipLobbyAutoMatch, skipLobbyInventory, skipInventory, skipEnhance, skipRepairWeapon,
        skipVarnokRoad, skipWpSkin;
    Ref<Object> vfxLobbyVarnokRoad;

    Ref<RectTransform> pointedAt;  // what the highlight lies round; it may move
    int tooltipPositionIndex = 0;
    Callback<> onHighlightClick;
};
