#pragma once

#include "base/reflect/services.h"
#include "framework/context_binding_module.h"

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::slots {

/// Opens the pay table that the document of this slot's context names.
void ShowPayTable(Services& slot);

/// For the element of a pay table: the sequence actions "BuildPayTable", "SetPageIndicator" and "SetLeftRightButton",
/// to be played in this order. Turning a page raises "OnMoveToNextPage" or "OnMoveToPreviousPage".
class PaytableBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

void AddPayTableActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::slots
