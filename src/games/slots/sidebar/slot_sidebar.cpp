/*
 * Builds the accumulators that the slot's model asks for, gives them their first values and then
 * subscribes to later changes. The loyalty bar gets its blocks through an event signal, while the
 * free spin count is read from the latest spin when a hook fires. Accumulators aren't stored here
 * but looked up by type in items_, so they have to be on the side bar before they are set up.
 */
#include "games/slots/sidebar/slot_sidebar.h"

#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slot_options.h"
#include "games/slots/sidebar/accumulator_coin.h"
#include "games/slots/sidebar/accumulator_factory.h"
#include "games/slots/sidebar/game_sidebar_controller.h"
#include "games/slots/sidebar/loyalty_bar_accumulator.h"
#include "games/slots/sidebar/loyalty_unavailable_tooltip.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

namespace {
constexpr float kFirstItemY = -355;
}

Task<> SlotSidebar::CoBuild() {
  // Clears the list of items and sets the first row, so it has to precede the factory's work.
  items_.Initialize(kFirstItemY);
  AccumulatorFactory factory(services_.Get<config::IAssetBundleLoader>(), services_.Get<config::ConfigsMap>());
  const auto& model = services_.Get<BasicSlotsModel>();
  // Only spins on the server bring loyalty points.
  if (model.ShouldShowLoyaltyAccumulator() && !services_.Get<SlotOptions>().isLocal) {
    co_await factory.CoCreateLoyaltyAccumulator(items_);
    SetUpLoyalty();
  }
  // Second, since the panel of free spins covers that place.
  if (model.ShouldShowFreeSpinAccumulator()) {
    // The configuration must hold a freeSpinAccumulator whenever the model asks for one, as it is
    // dereferenced here.
    co_await factory.CoCreateFreeSpinAccumulator(items_,
                                                 *services_.Get<Source<BasicSlotsConfig>>().Get().freeSpinAccumulator);
    // Shows the count so far, since the listener below runs only when the hook fires.
    UpdateAccumulatedFreeSpin();
    subscriptions_ +=
        services_.Get<SlotHooks>().updateAccumulatedFreeSpin.AddListener([this] { UpdateAccumulatedFreeSpin(); });
  }
}

void SlotSidebar::SetUpLoyalty() {
  const Ref<LoyaltyBarAccumulator> accumulator = items_.GetSideItem<LoyaltyBarAccumulator>();
  if (!accumulator) return;
  const auto& player = services_.Get<player::PlayerProgressManager>();
  // Without a balance the bar starts from a default block.
  accumulator->Setup(player.LoyaltyAccumulatorBalance().value_or(network::LoyaltyAccumulator()),
                     player.LoyaltyIsAvailable());
  subscriptions_ += services_.Get<EventManager>().loyaltyAccumulatorSignal.AddListener(
      [accumulator](const network::LoyaltyAccumulator* loyalty, bool isAvailable) {
        // The lambda holds a Ref and tests it at each signal, since the accumulator may be gone by
        // then. A null block is ignored, and then the availability isn't taken over either.
        if (accumulator && loyalty) accumulator->HandleLoyaltyAccumulation(*loyalty, isAvailable);
      });
}

TextIconAccumulator* SlotSidebar::FreeSpinAccumulator() const { return items_.GetSideItem<TextIconAccumulator>(); }

void SlotSidebar::UpdateAccumulatedFreeSpin() const {
  if (TextIconAccumulator* accumulator = FreeSpinAccumulator())
    accumulator->SetAccumulation(services_.Get<LatestSpinSource>().Get().freeSpinAccumulatorSymbols);
}

void AddSidebarComponents(FeatureRegistry& features) {
  features.AddComponent<AccumulatorCoin>("AccumulatorCoin");
  features.AddComponent<LoyaltyBarAccumulator>("LoyaltyBarAccumulator");
  features.AddComponent<LoyaltyUnavailableTooltip>("LoyaltyUnavailableTooltip");
  features.AddComponent<TextIconAccumulator>("TextIconAccumulator");
}

}  // namespace velkor::slots
