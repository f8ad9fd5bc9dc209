#pragma once

#include "engine/draw/material.h"

/// What wears the colours of a team. All of a team share it: copy it before you change it.
Shared<Material> TeamMaterial(int team);

/// Around its players and what they place, when they are enemies.
Color OutlineOf(int team);
