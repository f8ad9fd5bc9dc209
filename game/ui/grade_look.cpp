#include "game/ui/grade_look.h"

COMPONENT(GradeLook, grade, paints, pips, SetGrade)

void GradeLook::SetGrade(int newGrade) {
    grade = std::clamp<int>(newGrade, 1, paints.size());
    object->Get<Shape>()->paint = paints[grade - 1];
    for (int i = 0; pips && i < pips->ChildCount(); ++i) pips->Child(i)->SetActive(i < grade);
}
