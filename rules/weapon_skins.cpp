/*
 * Gives the price and the number of weapon skins for grades 2 to 5, and 0 for others.
 */
#include "rules/weapon_skins.h"

int SkinPrice(int patternGrade) {
    switch (patternGrade) {
        case 2:
            return 2'000;
        case 3:
            return 6'000;
        case 4:
            return 20'000;
        case 5:
            return 60'000;
        default:
            return 0;
    }
}

// Grade 2 has 3 slots, and each further grade 3 more, up to 12.
int SkinSlotsOf(int weaponGrade) { return weaponGrade >= 2 && weaponGrade <= 5 ? 3 * weaponGrade - 3 : 0; }
