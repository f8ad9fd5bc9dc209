#pragma once

#include <string>

#include "engine/data/type.h"

/// A field that scene files fill with the address of a file: texture = pictures/logo.png
template <class T>
inline constexpr Type contentType{
    .kind = Type::Kind::Link,
    .size = sizeof(Shared<T>),
    .copy = Copy<Shared<T>>,
    .link = [](void* value, std::string_view address,
               Object&) { *static_cast<Shared<T>*>(value) = T::Load(std::string(address)); },
    .redirect = [](void*) {},
};
