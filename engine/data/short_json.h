#pragma once

#include "engine/data/json.h"

/// The same without the fields that are as in a new record, since FromJson leaves them so. A fifth as much
/// for records of which few fields are in use.
std::string ToShortJson(const Type& type, const void* record, void* fresh, JsonForm form);
template <class T>
std::string ToShortJson(const T& record, JsonForm form = JsonForm::Plain) {
    T fresh;
    return ToShortJson(TypeOf<T>(), &record, &fresh, form);
}
