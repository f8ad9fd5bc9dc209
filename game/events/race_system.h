#pragma once

class RaceSystem {
public:
    static inline int targetPoint = 0;
};
