#pragma once

#include <utility>

/// Calls a method on the Instance of a match's singleton, and does nothing where there is none:
///     Tell(&GameplayUi::SetZoomNone);
template <class Singleton, class Result, class... Parameters, class... Args>
void Tell(Result (Singleton::*method)(Parameters...), Args&&... args) {
    if (const auto instance = Singleton::Instance) ((*instance).*method)(std::forward<Args>(args)...);
}
