#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/templates/templates.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/reels/symbols/slot_symbol_view.h"

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// Chooses the kind of position; a kind of reel that needs another one rebinds it.
class SlotSymbolViewFactory {
 public:
  virtual ~SlotSymbolViewFactory() = default;
  virtual SlotSymbolView& AddSlotSymbolView(GameObject& container) const {
    return container.AddComponent<SlotSymbolView>();
  }
};

/// Loads the symbols' templates once, and makes the positions of the reels from them.
class SlotsSymbolFactory {
 public:
  static constexpr double kLoadTimeoutSeconds = 60;

  INJECT(SlotsSymbolFactory(const Source<BasicSlotsConfig>& config, config::IAssetBundleLoader& bundles,
                            const SlotSymbolViewFactory& viewFactory, sequencer::ViewPools& pools,
                            CoroutineRunner& runner));

  /// Always ends: a symbol whose template is missing or late is logged and becomes an empty object.
  TaskHandle LoadSymbols();
  bool IsLoaded() const { return isLoaded_; }
  /// Null, and logged, for a symbol whose template is not loaded.
  Shared<Template> GetPrefab(const std::string& symbolId) const;

  /// A new position under the reel, which shows no symbol yet. Throws before loading has finished.
  SlotSymbolView& GetSymbol(int reelIndex, GameObject& reel, std::string name) const;
  /// Destroys the position and returns a fresh one with its name, place and landing state, but no symbol shown.
  SlotSymbolView& ReplaceSymbol(SlotSymbolView& old, int reelIndex, GameObject& reel) const;

 private:
  struct LoadedSymbolAsset {
    std::string id;
    std::optional<std::vector<int>> reels;  // absent means all
    Shared<Template> prefab;                // null means an empty object
  };

  Task<> CoLoadSymbols();
  Task<> CoLoadSymbol(size_t index, config::AssetData prefab);

  const Source<BasicSlotsConfig>& config_;
  config::IAssetBundleLoader& bundles_;
  const SlotSymbolViewFactory& viewFactory_;
  sequencer::ViewPools& pools_;
  CoroutineRunner& runner_;
  std::vector<LoadedSymbolAsset> symbolAssets_;
  bool isLoaded_ = false;
  TaskHandle loading_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
