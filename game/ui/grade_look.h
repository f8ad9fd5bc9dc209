#pragma once

#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"

/// Shows the grade of a thing, 1 to 5, by the colours of its card and of a text, and by as many pips. What it
/// has not got stays as it is.
class GradeLook : public Component {
public:
    void SetGrade(int grade);

private:
    void OnCreated() override { SetGrade(grade); }

    int grade = 1;
    std::vector<Paint> paints;  // of each grade
    Ref<Text> text;
    std::vector<Color> textColors;
    Ref<Object> pips;
};
