#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "game/core/user_setting_data.h"
#include "game/ui/super_image.h"

/// Leads new players by the hand. In the lobby it darkens everything but one control, says what that is for
/// and waits for the tap; the screens decide what comes when.
class TutorialController : public Component {
public:
    static inline Ref<TutorialController> Instance;  // the last one made

    /// The position is that of the control in the world, the size is in units of the canvas. The overlay
    /// stays after the tap, until somebody hides it.
    void ShowHighlight(Vec3 position, Vec2 size, const std::string& tooltip, int tooltipPosition,
                       const Callback<>& onClick, int shape);
    void Click_Highlight();

    void ShowSkipLobbyAutoMatch() { ShowOverlay(skipLobbyAutoMatch); }
    void HideSkipLobbyAutoMatch() { HideOverlay(skipLobbyAutoMatch); }
    void ShowSkipLobbyInventory() { ShowOverlay(skipLobbyInventory); }
    void HideSkipLobbyInventory() { HideOverlay(skipLobbyInventory); }
    void ShowSkipInventory() { ShowOverlay(skipInventory); }
    void HideSkipInventory() { HideOverlay(skipInventory); }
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
    void OnDestroyed() override { isOutgameTutorialShowing = isLobbyVarnokRoadHintShown = false; }

    void ShowOverlay(const Ref<Object>& skipButton);
    void HideOverlay(const Ref<Object>& skipButton = {});
    void ShowEffect(int shape);
    void ForgetHighlight();
    void Skip(const Ref<Object>& skipButton, bool UserSettingData::*done);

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

    int tooltipPositionIndex = 0;
    Callback<> onHighlightClick;
};
