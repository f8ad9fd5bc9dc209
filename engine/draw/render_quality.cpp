/*
 * Fills the levels of cost; what a row leaves out keeps its default.
 */
#include "engine/draw/render_quality.h"

RECORD(RenderQuality, renderScale, shadowSize, smoothing, lightsPixels, trianglesForPixel)

const RenderQuality RenderQuality::levels[4] = {{0.55f, 0, Smoothing::None, false, 5},
                                                {0.8f, 512, Smoothing::Filter, false},
                                                {1, 512, Smoothing::Filter},
                                                {1, 2048, Smoothing::Samples, true, 12}};

// Stays below levels, as statics of one file are set up in the order they stand.
RenderQuality RenderQuality::current = levels[2];
