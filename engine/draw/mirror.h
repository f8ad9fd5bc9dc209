#pragma once

#include "engine/draw/render_target.h"
#include "engine/draw/renderer.h"

/// A flat mirror, such as still water, that looks along its object's up axis.
class Mirror : public Renderer {
public:
    Vec2 size{1, 1};             // along x and z
    Color color{1, 1, 1, 0.5f};  // alpha: how much of what lies below is hidden
    float sharpness = 0.5f;      // of its picture, compared with the screen

    bool IsSeenBy(const View& view) const;
    /// What it shows to that view.
    View Reflect(const View& view) const;
    RenderTarget& Picture(Vec2 screen);

    void Draw(DrawList& list) override;

    static const std::vector<Mirror*>& All();

private:
    void OnEnabled() override;
    void OnDisabled() override;

    std::unique_ptr<RenderTarget> picture_;
    Material material_;
};
