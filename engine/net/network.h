#pragma once

class Network {
public:
    /// Tells what has come over the network since the last frame. A step of the frame.
    static void Deliver();
};
