/*
 * Widens the sprite for cameras broader than its default shape, and never shrinks it.
 */
#include "game/ui/auto_fit_to_screen.h"

COMPONENT(AutoFitToScreen, cameraRender, spriteRenderer, defaultSize)

void AutoFitToScreen::OnStarted() {
    if (!cameraRender) cameraRender = Camera::Main();
    if (!spriteRenderer) spriteRenderer = object->Get<SpriteRenderer>();
    const Vec2 picture = cameraRender->PictureSize();
    // A 20:9 picture over 16:9 gives 1.25.
    const float scale = std::max(picture.x / picture.y / (defaultSize.x / defaultSize.y), 1.0f);
    spriteRenderer->size = defaultSize * scale;
}
