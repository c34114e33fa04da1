#pragma once

#include "base/reflect/services.h"
#include "framework/context_binding_module.h"
#include "framework/source.h"

namespace velkor {
class Logger;
}
namespace velkor::games {
class IBetModel;
}
namespace velkor::sequencer {
class EventSequencerActionMap;
class IActionRouter;
}  // namespace velkor::sequencer
namespace velkor::ui {
class ILegacyDialogFactory;
}

namespace velkor::slots {

class BasicSlotsBILogger;
struct BasicSlotsConfig;

using PayTableServices = Uses<BasicSlotsBILogger, sequencer::IActionRouter, games::IBetModel, ui::ILegacyDialogFactory,
                              ISource<BasicSlotsConfig>, Named<Logger, "OMBRANT">>;

/// Opens the pay table that the document of this slot's context names.
void ShowPayTable(PayTableServices slot);

/// For the element of a pay table: the sequence actions "BuildPayTable", "SetPageIndicator" and "SetLeftRightButton",
/// to be played in this order. Turning a page raises "OnMoveToNextPage" or "OnMoveToPreviousPage".
class PaytableBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

void AddPayTableActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
