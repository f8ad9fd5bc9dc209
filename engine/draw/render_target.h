#pragma once

#include "engine/data/math.h"
#include "engine/draw/texture.h"

/// A picture to draw into, or the window when there is none.
class RenderTarget {
public:
    enum class Holds { Colors, Depths };

    RenderTarget(int width, int height, Holds holds = Holds::Colors);

    /// From now on all drawing goes there.
    void Use();
    static void UseWindow();

    /// What has been drawn.
    Picture Read();
    static Picture ReadWindow();

    const Shared<Texture> texture;

private:
    GpuName frame_{GpuName::Kind::Frame};
    GpuName depths_{GpuName::Kind::FrameBuffer};
};

/// The target, made anew when it has another size.
RenderTarget& FitTarget(std::unique_ptr<RenderTarget>& target, float width, float height);

/// Fills the target in use.
void ClearTarget(Color color);
/// Whatever is drawn next lies in front of what is there.
void ClearDepths();
