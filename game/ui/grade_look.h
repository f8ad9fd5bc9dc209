#pragma once

#include "engine/canvas/shape.h"

/// Shows the grade of a thing, 1 to 5, by the colours of its card and by as many pips.
class GradeLook : public Component {
public:
    void SetGrade(int grade);

private:
    void OnCreated() override { SetGrade(grade); }

    int grade = 1;
    std::vector<Paint> paints;  // of each grade
    Ref<Object> pips;
};
