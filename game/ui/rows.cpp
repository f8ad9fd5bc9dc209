/*
 * Joins the texts of a row, so that FillRows can see whether filling changed them.
 */
#include "game/ui/rows.h"

#include "engine/canvas/text.h"

std::string TextsOf(const Object& row) {
    std::string all;
    if (!row.IsSwitchedOn()) return all;
    for (const auto& text : row.GetAllBelow<Text>()) all += text->text + '\n';
    return all;
}
