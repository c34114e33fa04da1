/*
 * Holds plain configuration values; the rectangle is stored by its centre and converted on demand.
 */
#pragma once

#include "engine/math.h"
#include "ui/forward.h"

namespace velkor::ui {

// Values in configuration documents.

struct IntVector2 {
  int x = 0, y = 0;
};
void Describe(Fields& f, IntVector2& v);

struct RectConfig {
  // A centre of (10, 10) with a size of 4 by 2 gives a rectangle that starts at (8, 9).
  Rectangle ToRect() const { return {centerX - width / 2, centerY - height / 2, width, height}; }
  float centerX = 0, centerY = 0, width = 0, height = 0;
};
void Describe(Fields& f, RectConfig& r);

}  // namespace velkor::ui
