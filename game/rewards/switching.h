#pragma once

#include "engine/data/text.h"
#include "game/core/firebase_manager.h"

/// The entry of a grade, which count from 1. None, and a line in the log, for a grade that has no entry.
template <class Entry>
const Entry* ByGrade(const std::vector<Entry>& entries, int grade) {
    if (grade >= 1 && grade <= std::ssize(entries)) return &entries[grade - 1];
    FirebaseManager::LogError("ByGrade", Join("no entry for grade ", std::to_string(grade)));
    return nullptr;
}

/// The same for objects that are shown by grade.
inline void SwitchByGrade(const std::vector<Ref<Object>>& objects, int grade, bool on) {
    if (const auto* object = ByGrade(objects, grade)) (*object)->SetActive(on);
}

inline void SwitchAll(std::initializer_list<Ref<Object>> objects, bool on) {
    for (const auto& object : objects) object->SetActive(on);
}
