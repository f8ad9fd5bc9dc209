#pragma once

/// What gold and gems are called where replies and tables list them among items.
inline constexpr int goldKind = 1000000, gemKind = 1000001;
