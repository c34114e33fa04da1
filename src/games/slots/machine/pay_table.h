#pragma once

#include "base/reflect/inject.h"
#include "framework/context_binding_module.h"
#include "framework/source.h"
#include "games/forward.h"

namespace velkor::slots {

/// The pay table that the document of this slot's context names.
class PayTableDialog {
 public:
  using Dependencies = Uses<BasicSlotsBILogger, sequencer::IActionRouter, games::IBetModel, ui::ILegacyDialogFactory,
                            ISource<BasicSlotsConfig>, Named<Logger, "OMBRANT">>;

  INJECT(PayTableDialog(Dependencies services)) : services_(services) {}

  void Show();

 private:
  Dependencies services_;
};

/// For the element of a pay table: the sequence actions "BuildPayTable", "SetPageIndicator" and "SetLeftRightButton",
/// to be played in this order. Turning a page raises "OnMoveToNextPage" or "OnMoveToPreviousPage".
class PaytableBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

void AddPayTableActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
