#pragma once

#include "engine/data/math.h"
#include "engine/object/object.h"

// What the parts of the HUD share.

bool IsMatchPlaying();
/// The match is on and the local player lives.
bool CanPlayerAct();

/// Something that draws attention, for a moment.
void Flash(const Ref<Object>& sign);

/// Tells the player that a button does nothing now. The one that is given also shakes its head.
void RefusePress();
void RefusePress(const Ref<Object>& button);
/// Seconds in which a press that has come too early is still followed.
constexpr double pressPatience = 0.25;

/// Where a point of the world lies on the canvas, from its lower left corner. False when it lies behind the
/// camera.
bool WorldToCanvas(Vec3 point, Vec2& position);
Vec2 CanvasSize();
