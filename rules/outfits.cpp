/*
 * Trades a look for its other half when the worn one is for the other sex: 3 becomes 4 if an even
 * one is worn.
 */
#include "rules/outfits.h"

int FittingLook(int look, int worn) {
    const auto isHers = [](int id) { return id % 2 == 0; };
    return look + isHers(worn) - isHers(look);
}
