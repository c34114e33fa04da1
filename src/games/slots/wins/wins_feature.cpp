#include "games/slots/wins/wins_feature.h"

#include "framework/feature_registry.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/wins/paylines/payline_segment_view.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/configured_contexts.h"

namespace velkor::slots {

namespace {

/// The next spin cuts short the boost celebration that an element plays for the last one.
class SkipCelebrationCommand final : public ContextBindingModule {
  void OnBind() override {}
  void OnInit() override {
    spinInitiated_ = GetInstance<SharedSlotSignals>().initiateSpinSignal.AddListener(
        [this] { GetInstance<sequencer::IEventExecutor>().FastForwardEvent("SpinBoostActivated"); });
  }
  void OnRemove() override { spinInitiated_ = {}; }

  Subscription spinInitiated_;
};

}  // namespace

void AddSlotWins(FeatureRegistry& features) {
  features.AddComponent<PaylineSegment>("PaylineSegment");
  features.Table<ui::ContextModules>().AddToElements<SkipCelebrationCommand>();
}

}  // namespace velkor::slots
