#pragma once

/// No way leads anywhere, as on a phone in flight mode. What is connected stays connected.
inline bool isNetworkDown = false;
