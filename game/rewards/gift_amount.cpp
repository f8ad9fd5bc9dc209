/*
 * Gives the time left for Expires, otherwise "x" and the count, where WearsOut reads "x1" whatever
 * its units.
 */
#include "game/rewards/gift_amount.h"

#include "game/common/common_utils.h"
#include "game/data/protocol_enumerations.h"

std::string GiftAmount(int unitType, int units) {
    if (unitType == UnitType::Expires) return CommonUtils::FormatSecondsLeft(units, true);
    return "x" + std::to_string(unitType == UnitType::WearsOut ? 1 : units);
}
