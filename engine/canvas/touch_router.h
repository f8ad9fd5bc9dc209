#pragma once

/// Hands the fingers to the objects of the canvases.
class TouchRouter {
public:
    /// A step of the frame, before all updates.
    static void Step();

    /// Lets go of what has been hidden. A step of the frame.
    static void ReleaseHidden();
};
