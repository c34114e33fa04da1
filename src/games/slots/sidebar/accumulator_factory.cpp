/*
 * Fetches the templates of an accumulator one after another, then adds it to the side bar,
 * initializes it and colours it. Nothing is added until the loads are over, so giving up on a
 * missing template leaves the side bar untouched. The main template and the roundel are required;
 * the other art is optional.
 */
#include "games/slots/sidebar/accumulator_factory.h"

#include "config/configs_map.h"
#include "config/i_asset_bundle_loader.h"
#include "games/slots/sidebar/game_sidebar_controller.h"
#include "games/slots/sidebar/loyalty_bar_accumulator.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "ui/hud/hud_meta_config.h"

namespace velkor::slots {

namespace {
constexpr Color kLoyaltyColor{1, 0.9215686f, 0.0156863f, 1};
}

Task<Shared<Template>> AccumulatorFactory::CoLoad(config::AssetData asset) {
  if (asset.asset.empty()) co_return {};
  co_return co_await bundles_.GetAssetFromBundle<Template>(asset);
}

Task<> AccumulatorFactory::CoCreateLoyaltyAccumulator(GameSidebarController& sidebar) {
  const auto hud = co_await configs_.GetYendraConfig<ui::HudMetaConfig>(config::ConfigKeys::HudMeta);
  if (!hud || !hud->loyaltyAccumulator) co_return;
  const Shared<Template> prefab = co_await CoLoad(hud->loyaltyAccumulator->accumulatorPrefab);
  const Shared<Template> roundel = co_await CoLoad(hud->loyaltyAccumulator->roundelPrefab);
  const Shared<Template> meterEffect = co_await CoLoad(hud->loyaltyAccumulator->meterEffectPrefab);
  if (!prefab || !roundel) co_return;

  auto& accumulator = sidebar.AddSideItem(*prefab, "LoyaltyAccumulator").Require<LoyaltyBarAccumulator>();
  // The roundel is lent as a plain pointer, which the local handle keeps valid during the call.
  // The meter effect may be null here.
  accumulator.Initialize(&*roundel, meterEffect);
  accumulator.SetColor(kLoyaltyColor, kLoyaltyColor);
  accumulator.Object().SetLayerRecursively(RenderLayer::Default);
}

// The configuration is taken by value because the coroutine reads it after suspending. The side
// bar is a reference and must outlive the loads.
Task<> AccumulatorFactory::CoCreateFreeSpinAccumulator(GameSidebarController& sidebar, ui::AccumulatorConfig config) {
  const Shared<Template> prefab = co_await CoLoad(config.accumulatorPrefab);
  const Shared<Template> iconBurst = co_await CoLoad(config.iconBurstPrefab);
  const Shared<Template> roundel = co_await CoLoad(config.roundelPrefab);
  const Shared<Template> meterEffect = co_await CoLoad(config.meterEffectPrefab);
  const Shared<Template> filled = co_await CoLoad(config.iconFilledPrefab);
  const Shared<Template> empty = co_await CoLoad(config.iconEmptyPrefab);
  if (!prefab || !roundel) co_return;

  auto& accumulator = sidebar.AddSideItem(*prefab, "FreeSpinAccumulator").Require<TextIconAccumulator>();
  accumulator.Initialize(&*roundel, meterEffect);
  // The count icon needs both of its states; the burst may be null.
  if (filled && empty) accumulator.SetCountIcon(*filled, *empty, iconBurst);
  // The meter colour decides whether colours are set at all: a bar colour alone is ignored, and a
  // meter colour alone is used for both.
  if (config.meterFillColor)
    accumulator.SetColor(config.barFillColor.value_or(*config.meterFillColor), *config.meterFillColor);
  accumulator.Object().SetLayerRecursively(RenderLayer::Default);
}

}  // namespace velkor::slots
