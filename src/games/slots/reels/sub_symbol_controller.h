#pragma once

#include "base/async/signal.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "engine/scene/component.h"
#include "engine/templates/templates.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// A sub-symbol with remaining spins stays in place while its reel spins, whatever its strategy.
enum class SubSymbolAttachmentStrategy {
  PreReel,     // shown before its reel stops, follows the whole reel, and ends with the next spin
  SymbolLand,  // shown on the symbol that lands at its cell, and leaves with it
  Sticky,      // placed at that symbol but left hidden for its owner to show
};

/// Keeps its object at the world position of another one.
class SlotSubSymbolView final : public Component {
 public:
  GameObject* Target() const { return target_.Get(); }
  void Track(GameObject& target);
  void StopTracking() { target_ = nullptr; }
  void OnLateUpdate() override;

 private:
  Ref<GameObject> target_;
};

struct SubSymbolInfo {
  SymbolCoordinate location;
  SubSymbolAttachmentStrategy strategy = SubSymbolAttachmentStrategy::PreReel;
  int remainingSpins = 0;
  bool transformsNextSpin = false;  // only its owner reads this
};

struct SlotSubSymbolState : SubSymbolInfo {
  Ref<SlotSubSymbolView> subSymbol;
};

/// Owns the objects that features lay over cells: sticky symbols, jackpot and quest tokens. A feature registers one by
/// id; it is created when its reel is about to stop.
class SubSymbolController {
 public:
  using SubSymbolSignal = CoroutineSignal<std::string, SymbolCoordinate>;

  INJECT(SubSymbolController(Lazy<ReelsView> reelsView, CoroutineRunner& runner));

  // For features.

  /// Nobody waits for the listeners' tasks.
  SubSymbolSignal& SubSymbolCreatedSignal() { return createdSignal_; }
  /// The reel's landing waits for the listeners' tasks.
  SubSymbolSignal& SubSymbolLandedSignal() { return landedSignal_; }

  /// It will replace an existing sub-symbol with this id. Registering an id twice is logged and ignored.
  void AddSubSymbol(const std::string& id, Shared<Template> prefab, const SubSymbolInfo& info);
  /// Creates one at once on this position, for a slot that is entered with sticky symbols. Throws for `PreReel`.
  void RecoverSubSymbol(const std::string& id, const Template& prefab, const SubSymbolInfo& info,
                        SlotSymbolView& symbolView);
  /// Gives the sub-symbols at that cell another template.
  void UpdateSubSymbol(SymbolCoordinate location, SlotSymbolView& symbol, const Template& prefab);
  /// Takes effect with the next landing at which the sub-symbol exists; the last value counts.
  void SetSubSymbolSpinsRemaining(const std::string& id, int remainingSpins) { pendingUpdates_[id] = remainingSpins; }
  /// Throws `std::out_of_range` for an unknown id.
  void ClearSubSymbol(const std::string& id);

  // Null when there is none; valid until a sub-symbol is created or cleared.
  SlotSubSymbolState* GetSubSymbol(std::string_view id) { return existing_.Find(id); }
  const SlotSubSymbolState* GetSubSymbol(SymbolCoordinate location,
                                         std::optional<SubSymbolAttachmentStrategy> strategy = {}) const;
  std::vector<std::string> GetSubSymbolsOnReel(int reelIndex) const;
  /// Throws `std::invalid_argument` for an object that is no sub-symbol.
  SymbolCoordinate GetSubSymbolCoordinate(const GameObject& subSymbol) const;

  // For the reels view, in the order of a spin.

  void Init(GameObject& parent) { parent_ = parent; }
  void ReelSpinStarted(const ReelView& reel);
  /// A position that had landed at this row has left the reel.
  void CycleLandedSubSymbols(int reelIndex, SlotSymbolView& symbol, int row);
  void CreatePreReelSubSymbols(const ReelView& reel);
  void CreateLandingSubSymbols(const ReelView& reel);
  /// The position that will land at this row has entered the reel.
  void UpdateLandingSubSymbols(int reelIndex, SlotSymbolView& symbol, int row);
  Task<> CoReelLanded(int reelIndex);
  void UpdateTumblePositions(const Tumble& tumble);

  // Both leave sticky ones to their owner.
  void HideSubSymbols();
  void ShowSubSymbolsForReel(int reelIndex);

 private:
  struct PendingSubSymbol {
    Shared<Template> prefab;
    SubSymbolInfo info;
  };

  SlotSubSymbolView& Create(const std::string& id, const Template& prefab, const SubSymbolInfo& info);
  void CreatePending(const ReelView& reel, bool isPreReel);

  Lazy<ReelsView> reelsView_;
  Ref<GameObject> parent_;
  OrderedMap<std::string, PendingSubSymbol> pending_;
  OrderedMap<std::string, SlotSubSymbolState> existing_;
  std::map<std::string, int> pendingUpdates_;  // remaining spins
  SubSymbolSignal createdSignal_, landedSignal_;
};

}  // namespace velkor::slots
