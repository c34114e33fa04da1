/*
 * Turns tier names into colours and levels into badge text, fits a frame to its badge's size, and
 * toggles a tooltip from a button. The parts work independently of each other. VIPFrame has to
 * record its plaque's offset on creation before SetSize scales it, and DoubleXPBoostHUD connects
 * its button on the first frame.
 */
#include "ui/hud/vip_widgets.h"

#include "base/text/letter_case.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/tooltip.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

Color VIPColors::GetColorForString(std::string_view name) {
  constexpr std::pair<std::string_view, Color> kTiers[] = {{"BRONZE", BRONZE},   {"SILVER", SILVER},
                                                           {"GOLD", GOLD},       {"PLATINUM", PLATINUM},
                                                           {"DIAMOND", DIAMOND}, {"NOIRE", NOIRE}};
  for (const auto& [tier, color] : kTiers) {
    if (EqualIgnoringCase(tier, name)) return color;
  }
  return NOVICE;
}

void VIPIcon::SetLevel(int level) {
  if (auto* text = FindComponent<Text>(Object(), "LevelText")) text->SetText(std::to_string(level));
}

void VIPFrame::OnCreated() {
  if (plaque_) plaqueOffset_ = plaque_->LocalPosition().y;
}

void VIPFrame::SetSize(float height) {
  // The default scale is a divisor below, so with zero nothing moves.
  if (!plaque_ || defaultScale_ == 0) return;
  Vector3 position = plaque_->LocalPosition();
  // Scales the offset recorded at creation, not the current one: with an offset of -40 and a
  // default scale of 100, a height of 150 puts the plaque at -60 and shifts the frame by +20.
  position.y = plaqueOffset_ * height / defaultScale_;
  plaque_->SetLocalPosition(position);
  Object().SetLocalPosition(Object().LocalPosition() + Vector3(0, plaqueOffset_ - position.y, 0));
}

void Describe(Fields& f, VIPFrame& frame) {
  f("DefaultScale", frame.defaultScale_)("Plaque", frame.plaque_).Message("SetSize", &VIPFrame::SetSize);
}

void DoubleXPBoostHUD::OnFirstFrame() {
  if (button_) Keep(button_->ButtonPressedEvent().AddListener([this] { OnButtonPressed(); }));
}

void DoubleXPBoostHUD::OnButtonPressed() {
  if (!toolTip_) return;
  // A tap while the tooltip shows closes it instead of starting its duration again.
  if (toolTip_->IsShowing()) {
    toolTip_->Hide(true);
  } else {
    toolTip_->QuickShow(toolTipDuration_);
  }
}

void Describe(Fields& f, DoubleXPBoostHUD& hud) {
  f("Button", hud.button_)("ToolTip", hud.toolTip_)("ToolTipDuration", hud.toolTipDuration_);
}

}  // namespace velkor::ui
