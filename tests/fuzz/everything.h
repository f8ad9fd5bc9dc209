/*
 * Declares one record that the other fuzzers fill from text, so that a single reader meets
 * numbers, text, times, lists, a map and nested records of the same type.
 */
#pragma once

#include "engine/data/date_time.h"
#include "engine/data/math.h"
#include "engine/data/ordered_map.h"
#include "engine/data/record.h"

// The numbers 1 to 4 lie between the two moods and name none.
ENUM(Mood, Calm, Wild = 5)

/// A record with fields of all kinds.
struct Everything {
    bool flag = false;
    std::int16_t small = 0;
    std::int64_t large = 0;
    float real = 0;
    double precise = 0;
    std::string text;
    Mood mood = Mood::Calm;
    DateTime since;
    TimeSpan left;
    Color color;
    std::vector<int> numbers;
    std::vector<Vec3> places;
    OrderedMap<std::int64_t, std::string> names;
    Shared<Everything> next;
    std::vector<Shared<Everything>> list;
};
RECORD(Everything, flag, small, large, real, precise, text, mood, since, left, color, numbers, places, names,
       next, list)
