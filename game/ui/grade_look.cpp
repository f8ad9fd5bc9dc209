/*
 * Applies a grade to the card, the text and the pips, each only if present.
 */
#include "game/ui/grade_look.h"

#include "engine/log/log.h"

COMPONENT(GradeLook, grade, paints, text, textColors, pips, SetGrade)

void GradeLook::SetGrade(int newGrade) {
    // A grade of 7 is logged and shown as 5, which keeps the indices below within 0 to 4.
    grade = std::clamp(newGrade, 1, 5);
    if (grade != newGrade) LogError("no entry for grade " + std::to_string(newGrade));
    if (!paints.empty()) object->Get<Shape>()->paint = paints.at(grade - 1);
    if (text) text->color = textColors.at(grade - 1);
    for (int i = 0; pips && i < pips->ChildCount(); ++i) pips->Child(i)->SetActive(i < grade);
}
