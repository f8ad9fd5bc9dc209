#pragma once

#include "engine/draw/render_target.h"
#include "engine/draw/renderer.h"

class RenderRound;
class WorldPicture;

ENUM(CameraClear, Sky, Color, Depth)  // Depth: draws over what other cameras have drawn

/// Draws what lies before its object, into the window or a picture of its own.
class Camera : public Component {
public:
    float fieldOfView = 60;  // degrees from top to bottom
    float halfHeight = 0;    // above 0: no perspective
    float nearest = 0.1f;
    float farthest = 150;
    DrawLayers layers = ~DrawLayers(0);
    int drawOrder = 0;  // a higher one draws later
    CameraClear clear = CameraClear::Sky;
    Color background{0, 0, 0, 1};

    /// Softens by so many pixels of a screen that is 1080 high what lies farther away than the sharp things.
    float blur = 0;
    float sharpUntil = 0;
    /// Draws once, without the shadows of what moves, and shows that picture from then on, until Refresh(),
    /// or until it looks from or at somewhere else.
    bool isStill = false;
    void Refresh() { drawnIn_ = 0; }
    /// Bends the picture: below 0 outwards at the edges, above 0 inwards.
    float lensDistortion = 0;

    /// While something dark lies over the world, the window keeps the last picture of it.
    static inline bool areCovered = false;

    /// False when the window shows only pictures that stand still.
    static bool IsAnyMoving();

    /// None: the window.
    void SetTarget(std::shared_ptr<RenderTarget> target) { target_ = std::move(target); }
    const std::shared_ptr<RenderTarget>& Target() const { return target_; }

    /// Draws into its target now, also while its object is inactive.
    void Render();

    /// Pixels from the lower left corner of its picture; z is how far the point lies ahead, below 0 behind.
    Vec3 WorldToScreen(Vec3 point) const;
    /// The way from the camera through a pixel.
    Vec3 DirectionThrough(Vec2 pixel) const;
    Vec2 PictureSize() const;

    /// The active one that draws into the window, the lowest order first.
    static Ref<Camera> Main();

    /// Called by the program each frame.
    static void DrawAll();

    View CurrentView() const;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    static void Draw(const std::vector<Camera*>& all);
    void Gather(RenderRound& round, Vec2 windowSize);
    void Draw(RenderRound& round, WorldPicture& world);
    void DrawInto(RenderTarget& target, RenderRound& round, int view) const;
    void DrawWorld(RenderRound& round, int view) const;
    void DrawOwnPicture(RenderRound& round, Vec2 size);
    bool HasFinishedPicture(Vec2 size) const;
    void Soften();

    std::shared_ptr<RenderTarget> target_;
    std::unique_ptr<RenderTarget> own_;              // of what is blurred or stands still
    std::unique_ptr<RenderTarget> sharp_, between_;  // before it is blurred
    int drawnIn_ = 0;                                // the driver's context that holds it
    std::array<Vec4, 4> drawnRows_{};                // of the view that it shows

    int view_ = 0;  // of this round, as it counts them
};
