/*
 * Builds a row of segments, one for each choice of the current round, and places them for a given
 * spin position. CoInit sets the segment width and the list of segments, which both CreateSpin and
 * SetPosition depend on. The controller then steps the ReelSpin and hands each new position back
 * to SetPosition.
 */
#include "games/bonus/reel/basic_reel_view.h"

#include "base/log/log.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/engine/configured_choice_views.h"
#include "games/core/require_view.h"
#include "ui/elements/views/configurable_view_builder.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::bonus {

Task<> BasicReelView::CoInit() {
  // Shared for the whole method, which suspends while segments are built.
  const auto config = config_.Share();
  const int stage = game_.CurrentStageIndex();
  const int width = stage < std::ssize(config->stages) ? config->stages[stage].spin.segmentWidth : 0;
  if (width <= 0) services_.Get<Named<Logger, "OMBRANT">>().Error("The reel has no segment width for stage {}.", stage);
  segmentWidth_ =
      static_cast<float>(std::max(width, 1));  // the segments cover each other, but the player gets the prize

  const auto& views = services_.Get<sequencer::ViewLookup>();
  const Ref<GameObject> reel = games::RequireView(views, config->reelSpinner.target);
  for (const BonusGameStateChoice& choice : std::vector(game_.CurrentRound().choices)) {
    ReelFormatConfig format = services_.Get<ChoiceKeyMap>().GetFormatConfig(config->choiceKeyFormats, choice.choiceId);
    // Events name a segment by its path, so two of one format need different names.
    if (reel && reel->Find(format.view.gameObjectName)) format.view.gameObjectName += std::to_string(segments_.size());
    segments_.emplace_back(
        co_await CoBuildChoiceViews(services_.Get<ui::ConfigurableViewBuilder>(), format.view, format.children, reel));
    // The empty entry stays, so that a segment's index is still the index of its choice.
    if (!segments_.back()) services_.Get<Named<Logger, "OMBRANT">>().Error("Error creating BasicReelView.");
  }
  SetPosition(0);

  // Hooked up last, so a press can't start a spin before the segments are laid out.
  button_ = games::RequireComponent<ui::BaseButton>(views, config->spinButton.target);
  pressing_ = button_->ButtonPressedEvent().AddListener([this] { pressed_.Dispatch(); });
}

ReelSpin BasicReelView::CreateSpin(int targetIndex) const {
  return {config_.Get().reelSpinner, segmentWidth_, static_cast<int>(segments_.size()), targetIndex};
}

void BasicReelView::SetPosition(float position) {
  const Vector3 velocity = config_.Get().reelSpinner.velocity;
  // The spacing takes only its direction from the velocity: (0, -600) with a width of 100 gives
  // (0, -100), so offset 2 lies at (0, -200). With no velocity the segments run along (0, 1).
  const Vector3 spacing = (velocity == Vector3() ? Vector3(0, 1) : Normalized(velocity)) * segmentWidth_;
  const int count = static_cast<int>(segments_.size());
  for (int index = 0; index < count; ++index) {
    if (segments_[index]) segments_[index]->SetLocalPosition(spacing * GetSegmentOffset(index, position, count));
  }
}

std::string BasicReelView::GetSegmentName(int index) const {
  const Ref<GameObject>& segment = segments_.at(index);
  return segment ? services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*segment) : "";
}

bool BasicReelView::IsSpinButtonShown() const { return button_ && button_->Object().IsActiveInHierarchy(); }

void BasicReelView::DisableSpinButton() {
  if (button_) button_->SetButtonEnabled(false);
}

}  // namespace velkor::bonus
