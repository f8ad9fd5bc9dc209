#pragma once

#include "engine/data/math.h"
#include "engine/draw/texture.h"

/// A picture to draw into, or the window when there is none.
class RenderTarget {
public:
    enum class Holds {
        Colors,
        SmoothColors,  // without steps along edges; ready after Finish()
        ColorsAndDepths,
        Shadows,
    };

    RenderTarget(int width, int height, Holds holds = Holds::SmoothColors);

    /// From now on all drawing goes there.
    void Use();
    /// After the last drawing, before the texture is used.
    void Finish();
    /// Fills the target in use with this one. They have the same size, and neither has smooth colours.
    void Copy() const;
    static void UseWindow();

    /// What has been drawn.
    Picture Read();
    static Picture ReadWindow();

    const Shared<Texture> texture;
    const Shared<Texture> depths;  // none: they cannot be read
    const Holds holds;

private:
    void AttachBuffer(unsigned place, unsigned format, GpuName& buffer);

    GpuName frame_{GpuName::Kind::Frame};
    GpuName finished_{GpuName::Kind::Frame};
    GpuName colorBuffer_{GpuName::Kind::FrameBuffer};
    GpuName depthBuffer_{GpuName::Kind::FrameBuffer};
};

/// The target, made anew when it has another size.
RenderTarget& FitTarget(std::unique_ptr<RenderTarget>& target, float width, float height,
                        RenderTarget::Holds holds = RenderTarget::Holds::Colors);

/// Fills the target in use.
void ClearTarget(Color color);
/// Whatever is drawn next lies in front of what is there.
void ClearDepths();
