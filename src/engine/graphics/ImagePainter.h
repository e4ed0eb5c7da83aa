#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Image.h"

/// Draws a finished list without a display or graphics card: screenshots, tests and machines that have
/// neither.
Image PaintImage(const DrawList& list);
