/*
 * Turns a press of the back key into one step back on the screen. LateUpdate looks for the press
 * among the frame's raw events and calls GoBack, which tries one way after another and stops at
 * the first that works. Bubbles and the item panel come first, then buttons known by their names,
 * and the topmost popup itself comes last. The order matters, since an earlier way hides the later
 * ones.
 */
#include "game/startup/back_key.h"

#include "engine/application.h"
#include "engine/canvas/button.h"
#include "engine/canvas/touch_router.h"
#include "engine/input/key.h"
#include "engine/input/raw_event.h"
#include "engine/input/touches.h"
#include "engine/object/world.h"
#include "game/characters/create_character_panel.h"
#include "game/core/localize_system.h"
#include "game/inventory/item_information_panel.h"
#include "game/lobby/lobby_panel.h"
#include "game/startup/login_panel.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/closes_outside.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(BackKey)

namespace {

/// The topmost button of these names that a finger can reach, if any. Each hint has a Skip of its own.
bool TapOneOf(std::initializer_list<std::string_view> names) {
    // Any name that begins with Skip counts as plain Skip, so SkipHint is found by asking for
    // Skip.
    const auto isWanted = [&](const std::string& name) {
        return std::ranges::count(names, name.starts_with("Skip") ? "Skip" : std::string_view(name)) > 0;
    };
    const auto buttons = World::Scene().GetAllBelow<Button>();
    // The tap is the last condition and any_of stops at the first success, so at most one button
    // is tapped, and none that is inactive or has another name.
    return std::any_of(buttons.rbegin(), buttons.rend(), [&](const Ref<Button>& button) {
        return button->object->IsActive() && isWanted(button->object->name) &&
               TouchRouter::Tap(button->object);
    });
}

/// A menu or an explanation that lies over its screen, if a finger can reach it.
bool CloseBubble() {
    for (const auto& bubble : World::Scene().GetAllBelow<ClosesOutside>()) {
        const auto middle = Canvas::ObjectAt(bubble->object->Get<RectTransform>()->ScreenRect().Center());
        // The bubble's middle stands for the whole: if something else lies there, or nothing, the
        // bubble is passed over.
        if (!bubble->IsEnabled() || !middle || !middle->IsIn(*bubble->object)) continue;
        bubble->Close();
        return true;
    }
    return false;
}

/// By a hint or the loading overlay.
bool IsCovered(GamePopup& popup) {
    const auto middle = Canvas::ObjectAt(popup.GetRectTransform()->ScreenRect().Center());
    // Nothing at all in the middle counts as not covered.
    return middle && !middle->IsIn(*popup.object);
}

template <class... Popups>
bool IsAnyOf(const Ref<GamePopup>& popup) {
    return (popup.As<Popups>() || ...);
}

void AskToQuit() {
    const ConfirmPopupData question{
        .content = LocalizeSystem::GetText(StringKey::Confirm_quit_game_content),
        .confirmText = LocalizeSystem::GetText(StringKey::Button_yes),
        .onConfirm = &Application::Quit,
        .showCancelButton = true,
        .cancelText = LocalizeSystem::GetText(StringKey::Button_no),
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void GoBack() {
    if (CloseBubble()) return;
    const auto top = GamePopup::GetTop();
    const auto item = top.As<ItemInformationPanel>();
    if (item && !IsCovered(*item) && item->AskForPaint({})) return;  // Cancel would take it away
    if (TapOneOf({"Back", "Close", "Cancel", "Quit", "Lobby"})) return;
    if (TapOneOf({"Confirm", "Restart", "Next"})) return;            // a notice; the pages of a result
    if (LobbyPanel::IsAutoMatching && TapOneOf({"Battle"})) return;  // ends the search
    const bool isFighting = !top && Touches::Count() > 0;
    if (isFighting) return;  // a thumb has strayed to the edge
    // From here on there is a popup on top, which the lines below rely on.
    if (!top) return void(TapOneOf({"FullMap", "Settings"}));
    if (TapOneOf({"Skip"})) return;
    if (TouchRouter::Tap(top->object)) return;
    if (IsCovered(*top)) return;
    // The main screens have nothing to go back to, so they ask about quitting; other popups act as
    // if their background had been clicked.
    IsAnyOf<LobbyPanel, LoginPanel, CreateCharacterPanel>(top) ? AskToQuit() : top->Click_BackgroundPopup();
}

}  // namespace

void BackKey::LateUpdate() {
    const bool isMouseFree = bool(GamePopup::GetTop());
    // A key held down counts once, and several presses in one frame make a single step back.
    const bool isPressed = std::ranges::any_of(rawEvents, [&](const RawEvent& event) {
        return event.kind == RawEvent::Kind::KeyDown && !event.isRepeated &&
               (event.key == Key::Back || (event.key == Key::Escape && isMouseFree));
    });
    if (isPressed && UiManager::isReady) GoBack();
}
