/*
 * Loads the template of each symbol that names one, then builds reel positions that hold a hidden
 * copy of every symbol their reel may show. LoadSymbols fills symbolAssets_ once and raises
 * isLoaded_ at its end; GetSymbol throws until then, and ReplaceSymbol relies on GetSymbol. A
 * symbol without a loaded template keeps its entry with a null prefab and turns into an empty
 * object, so one bad asset doesn't hold up the reels.
 */
#include "games/slots/reels/symbols/slots_symbol_factory.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "config/i_asset_bundle_loader.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

namespace {

/// Parts of tall symbols need no template: the main part draws all of them.
bool NeedsPrefab(const BasicSlotsConfig& config, const std::string& id) {
  // The answer only decides whether a symbol without a prefab is logged. Ids on no reel strip are
  // left out too.
  return std::ranges::none_of(config.tallSymbols, [&](const auto& tall) { return Contains(tall.symbols, id); }) &&
         std::ranges::any_of(config.reelStrips, [&](const auto& strip) { return Contains(strip.second.symbols, id); });
}

}  // namespace

SlotsSymbolFactory::SlotsSymbolFactory(const Source<BasicSlotsConfig>& config, config::IAssetBundleLoader& bundles,
                                       const SlotSymbolViewFactory& viewFactory, sequencer::ViewPools& pools,
                                       CoroutineRunner& runner)
    : config_(config), bundles_(bundles), viewFactory_(viewFactory), pools_(pools), runner_(runner), tasks_(runner) {}

TaskHandle SlotsSymbolFactory::LoadSymbols() {
  // Later callers share the handle of the first load, so symbolAssets_ isn't filled twice.
  if (!loading_) loading_ = tasks_.Start(CoLoadSymbols());
  return loading_;
}

Task<> SlotsSymbolFactory::CoLoadSymbols() {
  std::vector<TaskHandle> loads;
  for (const auto& [id, symbol] : config_.Get().slotsSymbols) {
    symbolAssets_.push_back({id, symbol.reels, {}});
    if (symbol.prefab) {
      // The load gets an index instead of a reference, because later push_back calls may
      // reallocate symbolAssets_ while it is suspended.
      loads.push_back(tasks_.Start(CoLoadSymbol(symbolAssets_.size() - 1, *symbol.prefab)));
    } else if (NeedsPrefab(config_.Get(), id)) {
      QvLog::LogError("Symbol [{}] appeared in ReelStrips is not mapped to any prefab.", id);
    }
  }

  // One deadline covers all loads together, which run side by side: 60 seconds in total, not for
  // each symbol.
  const double deadline = runner_.Time() + kLoadTimeoutSeconds;
  co_await Until([&] { return std::ranges::none_of(loads, &TaskHandle::IsRunning) || runner_.Time() >= deadline; });
  // A late load must not store its template after isLoaded_ is set, or positions built before and
  // after it would differ.
  for (const TaskHandle& load : loads) load.Stop();

  for (const LoadedSymbolAsset& asset : symbolAssets_) {
    const SymbolConfig* symbol = config_.Get().slotsSymbols.Find(asset.id);
    // Symbols that name no prefab were dealt with in the first loop, so they aren't reported again
    // here.
    if (asset.prefab || !symbol || !symbol->prefab) continue;
    QvLog::LogError("Symbol [{}] stays empty: could not load '{}' from bundle '{}'.", asset.id, symbol->prefab->asset,
                    symbol->prefab->bundle);
  }
  isLoaded_ = true;
}

Task<> SlotsSymbolFactory::CoLoadSymbol(size_t index, config::AssetData prefab) {
  Shared<Template> loaded = co_await bundles_.GetAssetFromBundle<Template>(std::move(prefab));
  symbolAssets_[index].prefab = std::move(loaded);
}

Shared<Template> SlotsSymbolFactory::GetPrefab(const std::string& symbolId) const {
  const auto asset = std::ranges::find(symbolAssets_, symbolId, &LoadedSymbolAsset::id);
  if (asset != symbolAssets_.end() && asset->prefab) return asset->prefab;
  QvLog::LogError("Symbol [{}] has no template.", symbolId);
  return {};
}

SlotSymbolView& SlotsSymbolFactory::GetSymbol(int reelIndex, GameObject& reel, std::string name) const {
  if (!isLoaded_) throw std::logic_error("Cannot get symbol before loading.");
  Scene& scene = reel.GetScene();
  GameObject& container = scene.Create(std::move(name), &reel);
  SlotSymbolView::Copies copies;
  for (const LoadedSymbolAsset& asset : symbolAssets_) {
    // A symbol limited to reels 0 and 4, for example, gets no copy on reel 2.
    if (asset.reels && !Contains(*asset.reels, reelIndex)) continue;
    GameObject& copy =
        asset.prefab ? scene.InstantiateInactive(*asset.prefab, &container) : scene.Create(asset.id, &container);
    copy.SetName(asset.id);
    copy.SetActive(false);
    copies[asset.id] = copy;
  }
  SlotSymbolView& view = viewFactory_.AddSlotSymbolView(container);
  view.Init(std::move(copies));
  return view;
}

SlotSymbolView& SlotsSymbolFactory::ReplaceSymbol(SlotSymbolView& old, int reelIndex, GameObject& reel) const {
  SlotSymbolView& clone = GetSymbol(reelIndex, reel, old.Object().Name());
  clone.Object().SetLocalPosition(old.Object().LocalPosition());
  clone.isLandingSymbol = old.isLandingSymbol;
  clone.landedVisibleSymbolIndex = old.landedVisibleSymbolIndex;
  clone.startPosition = old.startPosition;
  // This comes last because the name, place and landing state are read from the old position
  // above. Callers must drop their references to it.
  old.CleanUp(pools_);
  return clone;
}

}  // namespace velkor::slots
