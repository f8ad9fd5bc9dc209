#pragma once

/// The keys without a letter in RawEvent; the others are known by their small letter.
namespace Key {
inline constexpr int Backspace = 8, Return = 13, Escape = 27, Delete = 127;
inline constexpr int Home = 0x4000004a, End = 0x4000004d;
inline constexpr int Right = 0x4000004f, Left = 0x40000050, Down = 0x40000051, Up = 0x40000052;
inline constexpr int Back = 0x4000010e;  // of a phone
inline constexpr int LeftCtrl = 0x400000e0, RightCtrl = 0x400000e4;
inline constexpr int LeftShift = 0x400000e1;
// The buttons of a captured mouse
inline constexpr int MouseLeft = -1, MouseMiddle = -2, MouseRight = -3;
}  // namespace Key
