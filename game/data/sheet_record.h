#pragma once

/// What things change about their character, as ItemPluses and EnhancePluses name it.
struct SheetRecord {
    static constexpr auto armor = "armor", HP = "HP", cureQuantity = "cureQuantity", recovery = "recovery",
                          arp = "arp", stamina = "stamina";
};

/// And what enhancing changes about a weapon.
struct SheetRecordExtended : SheetRecord {
    static constexpr auto DN = "DN", FS = "FS", CD = "CD", CR = "CR", OC = "OC", SS = "SS";
};
