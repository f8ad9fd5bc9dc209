/*
 * Lists the error fields that all replies derived from Respond inherit.
 */
#include "game/data/respond.h"

#include "engine/data/record.h"

RECORD(Respond, EC, EM)
