#include "engine/draw/render_quality.h"

RECORD(RenderQuality, renderScale, shadowSize, smoothing, trianglesForPixel)

const RenderQuality RenderQuality::levels[4] = {{0.6f, 0, Smoothing::None, 5},
                                                {0.8f, 512, Smoothing::Filter},
                                                {1, 1024, Smoothing::Filter},
                                                {1, 2048, Smoothing::Samples, 12}};

RenderQuality RenderQuality::current = levels[2];
