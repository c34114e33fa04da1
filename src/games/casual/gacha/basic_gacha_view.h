#pragma once

#include "framework/source.h"
#include "games/casual/gacha/drawer_view.h"
#include "games/forward.h"
#include "player/unlock_configs.h"

#include <vector>

namespace velkor::casual {

using GachaCostTier = player::GachaCostTierInfo::CostTierInfo;

/// A strip of pages, each with a machine, its buttons and its collection. The UI lock disables all controls.
class BasicGachaView final : public games::IGameEngineView {
 public:
  using Dependencies =
      Uses<sequencer::IActionRouter, config::IAssetBundleLoader, Named<Logger, "OMBRANT">, player::UnlockablesManager,
           ui::ViewInstantiatorMap, ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(BasicGachaView(Dependencies services, const ISource<BasicGachaConfig>& config))
      : services_(services), config_(config) {}

  Task<> CoInit() override;

  /// With the page of the button itself, which during a glide isn't the current one.
  ReadOnlySignal<int, GachaCostTier>& DrawPressedSignal() { return drawPressed_; }
  ReadOnlySignal<int>& PageChangedSignal() { return pageChanged_; }
  /// Glides there, unless it is the current page.
  void ShowPage(int page);

  DrawerView& GetDrawer(int page) { return pages_.at(page).drawer; }
  /// Null for a page without an inventory.
  meta::CollectionInventoryController* GetInventory(int page) const;
  int CurrentPage() const { return currentPage_; }
  /// The first of the current page; null when it has none.
  GameObject* GetDrawButtonGameObject() const;

 private:
  struct Page {
    Ref<GameObject> object;
    DrawerView drawer;
    std::vector<Ref<ui::BaseButton>> drawButtons = {};
    Ref<ui::Element> inventory = {};
  };

  void InitButtons();
  Task<> CoCreateDrawer(int index);
  Task<GameObject*> CoCreatePart(DrawerConfig::Part part, Ref<GameObject> parent);
  Task<> CoCreateDrawButton(int page, DrawButtonConfig config, GachaCostTier tier);
  Task<> CoCreateInventory(int page, InventoryConfig config);
  void SetCurrentPage(int page);
  void SetControlsEnabled(bool isEnabled);

  Dependencies services_;
  const ISource<BasicGachaConfig>& config_;
  Ref<ui::GachaScrollViewSnap> strip_;
  Ref<ui::BaseButton> leftButton_, rightButton_;
  std::vector<Ref<ui::BaseButton>> controls_;
  std::vector<Page> pages_;
  int currentPage_ = 0;
  Signal<int, GachaCostTier> drawPressed_;
  Signal<int> pageChanged_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::casual
