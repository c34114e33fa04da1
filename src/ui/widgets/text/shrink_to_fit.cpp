/*
 * Rescales an object by a factor of at most 1 whenever its text or permitted width changes.
 */
#include "ui/widgets/text/shrink_to_fit.h"

#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor::ui {

void ShrinkToFit::SetWidth(float width) {
  width_ = width;
  Fit();
}

void ShrinkToFit::OnCreated() {
  if (auto* text = GetComponent<Text>()) Keep(text->Changed().AddListener([this] { Fit(); }));
  Fit();
}

void ShrinkToFit::Fit() {
  const auto* text = GetComponent<Text>();
  if (!text || width_ <= 0) return;
  // Dividing by the old factor replaces the earlier shrinking and keeps other scaling. With width
  // 100, a text of 200 gives 0.5; at 125 the factor becomes 0.8 and the change 1.6.
  const float factor = width_ / std::max(text->TextSize().x, width_), change = factor / factor_;
  factor_ = factor;
  Object().SetLocalScale(Scale(Object().LocalScale(), {change, change, 1}));
}

void Describe(Fields& f, ShrinkToFit& shrink) {
  f("Width", shrink.width_);
  f("Factor", shrink.factor_);  // for copies of objects that have been scaled
}

}  // namespace velkor::ui
