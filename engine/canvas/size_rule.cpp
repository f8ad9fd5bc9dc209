/*
 * Enters itself in its object's canvas parts while it lives.
 */
#include "engine/canvas/size_rule.h"

#include "engine/canvas/canvas_parts.h"

COMPONENT(SizeRule)

SizeRule::SizeRule() { CanvasParts::Of(*object).sizeRule = this; }
SizeRule::~SizeRule() { CanvasParts::Of(*object).sizeRule = nullptr; }
