/*
 * Lets the aiming marks stay where they are in the world while the hero moves away, by hanging
 * them beside the hero, and later returns them to their first place.
 */
#include "game/player/aim_indicators.h"

#include "game/hud/gameplay_ui.h"
#include "game/match/tell.h"

COMPONENT(AimIndicators, leaveGuideToggle, indicators)

void AimIndicators::OnCreated() {
    hero = object->Parent();
    indicatorLocalPosition = object->LocalPosition();
}

void AimIndicators::Release() { leaveGuideToggle ? object->SetParentInPlace(hero->Parent()) : Hide(); }

void AimIndicators::Reset() {
    // Without the toggle Release has already hidden them and they never left the hero.
    if (!leaveGuideToggle) return;
    Tell(&GameplayUi::CancelToggle, true);
    object->SetParent(hero);
    // The stored position is relative to the hero, so the parent has to be set first.
    object->SetLocalPosition(indicatorLocalPosition);
    object->SetLocalRotation({});
    Hide();
}

void AimIndicators::Hide() {
    for (const auto& indicator : indicators) indicator->SetActive(false);
}
