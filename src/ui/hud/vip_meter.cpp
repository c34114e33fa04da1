/*
 * Writes the level as text and turns collected points into the width of a bar. RollUpIndexPoint
 * divides by the total that SetLevel reads, so SetLevel has to come first, as in JumpToValues. The
 * percentage goes to a roll-up counter, and the value that the counter displays sets the bar's
 * width on each late update.
 */
#include "ui/hud/vip_meter.h"

#include "base/text/number_format.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "player/player_progress_manager.h"
#include "ui/widgets/roll_up_text_field.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>
#include <cmath>

namespace velkor::ui {
namespace {

constexpr std::string_view kLevelText = "VIPIcon/LevelText", kIndexPointText = "IndexPoint/IndexPointText";

}  // namespace

void VIPMeter::Inject(EventManager& events, const player::PlayerProgressManager& player) {
  player_ = &player;
  Keep(events.updatedUserLevelSignal.AddListener([this](int level) { SetLevel(level); }));
}

void VIPMeter::OnCreated() {
  if (Text* points = FindComponent<Text>(Object(), kIndexPointText)) points->SetEnabled(false);
}

// The text shows the argument, while the total comes from the player's own level info, so Inject
// must have run.
void VIPMeter::SetLevel(int level) {
  if (Text* text = FindComponent<Text>(Object(), kLevelText)) text->SetText(std::to_string(level));
  totalLevelIndexPoint_ = player_->GetLevelInfo().levelIndexPointTotal;
}

void VIPMeter::RollUpIndexPoint(Decimal indexPoint) {
  if (!indexPointRollUp_ || totalLevelIndexPoint_ <= 0) return;
  // 150 of 400 points give 37.5, floored to 37 percent; 500 of 400 are capped at 100.
  indexPointRollUp_->SetRollUpTarget(std::min<Decimal>((indexPoint * 100 / totalLevelIndexPoint_).Floor(), 100), true);
  // Applies the counter's value at once, so that the bar needn't wait for the next late update.
  OnLateUpdate();
  if (Text* points = FindComponent<Text>(Object(), kIndexPointText)) {
    points->SetText(FormatNumber(indexPoint) + "/" + FormatNumber(totalLevelIndexPoint_));
  }
}

void VIPMeter::JumpToValues(int level, Decimal indexPoint) {
  SetLevel(level);
  RollUpIndexPoint(indexPoint);
}

void VIPMeter::UpdateBarFill(float share) {
  if (!progressFill_) return;
  // With the default widths a share of 0.37 gives 206 * 0.37 = 76.22; the height is kept.
  const float width = std::lerp(emptyWidth_, fullWidth_, std::clamp(share, 0.0f, 1.0f));
  progressFill_->SetSize(Vector2(width, progressFill_->Size().y));
}

void VIPMeter::CutOff() {
  if (experienceRollUp_) experienceRollUp_->CutOff();
}

void VIPMeter::OnLateUpdate() {
  if (indexPointRollUp_) UpdateBarFill(indexPointRollUp_->DisplayedValue().ToInteger<int>() / 100.0f);
}

void Describe(Fields& f, VIPMeter& meter) {
  f("EmptyWidth", meter.emptyWidth_)("FullWidth", meter.fullWidth_)("ProgressFill", meter.progressFill_);
  f("ExperienceRollUp", meter.experienceRollUp_)("IndexPointRollUp", meter.indexPointRollUp_);
}

}  // namespace velkor::ui
