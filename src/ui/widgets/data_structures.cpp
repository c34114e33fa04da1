/*
 * Ties the members of the configuration values to their keys in the documents, such as "CenterX".
 */
#include "ui/widgets/data_structures.h"

#include "base/reflect/fields.h"

namespace velkor::ui {

void Describe(Fields& f, IntVector2& v) { f("x", v.x)("y", v.y); }

void Describe(Fields& f, RectConfig& r) {
  f("CenterX", r.centerX)("CenterY", r.centerY)("Width", r.width)("Height", r.height);
}

}  // namespace velkor::ui
