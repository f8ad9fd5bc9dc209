/*
 * Names the stages of a load, keeping failed apart from not begun.
 */
#pragma once

#include "engine/data/enumeration.h"

ENUM(DataLoadState, None, InProgress, Success, Error)
