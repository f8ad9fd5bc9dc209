#pragma once

#include "engine/draw/material.h"

/// What wears the colours of a team. All of a team share it: copy it before you change it.
Shared<Material> TeamMaterial(int team);
