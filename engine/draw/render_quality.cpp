#include "engine/draw/render_quality.h"

RECORD(RenderQuality, renderScale, shadowSize, smoothsEdges)

RenderQuality RenderQuality::current;
