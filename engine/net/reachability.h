#pragma once

/// Whether the device is in a network at all. Cheap enough to ask in every frame.
bool IsNetworkReachable();
