#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"
#include "ui/hud/i_main_view.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

class BackKeyHandler;
struct HudItemConfig;

/// Builds the HUD from the document "HudMeta", and slides its items out and in around each change of screen. An item
/// that the document lacks, or whose template fails to load, is left out.
class MainView final : public IMainView {
 public:
  INJECT(MainView(CoroutineRunner& runner, ConfigManager& config, const ClientConfigLoader& documents,
                  config::IAssetBundleLoader& bundles, EventManager& events, HudMeters& meters,
                  Lazy<HudActions> actions, Lazy<BackKeyHandler> backKey, Lazy<IMainController> navigation,
                  Named<Logger, "VIEW"> log));

  void Init(GameObject& parent) override;
  TaskHandle PrepareView() override;
  std::vector<std::string> GetBundleDependencies() const override;
  /// `PrepareView` will build no items.
  void LeaveOutItems() { hasItems_ = false; }

  Signal<>& MainViewHide() override { return hide_; }
  TaskHandle HideMainViewHudItems() override { return StartCascade(CoHideItems()); }
  TaskHandle ShowMainViewHudItems() override { return StartCascade(CoShowItems()); }
  void UpdateMainViewHudItems() override;
  MainViewHudItem* GetItem(MainViewHudItemType type) const override;
  VIPMeter* GetVIPMeter() const override;

  CameraNinePointAnchor& ViewAnchors() const override;
  GameObject& AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) override;
  GameObject& InstantiateAndAnchorPrefab(const Template& prefab, AnchorLocation location, Vector3 offset) override;

  Subscription Claim(network::MetaCurrencyTypes currency, Decimal amount) override;
  Subscription HoldMeters() override;
  void ResetMeters() override;

  void DisplayStore(std::string eventTriggeringAgent) override;
  void SetBackButtonOverride(std::function<void()> callback) override { backButtonOverride_ = std::move(callback); }
  void CancelBackButtonOverride() override { backButtonOverride_ = nullptr; }
  bool TryActivateBackButtonOverride() override;

 private:
  Task<> CoBuildItems();
  void BuildItem(const HudItemConfig& config, const Template& prefab);
  void Connect(MainViewHudItem& item);
  void ConnectMenu();
  MainViewHudItem* FindItem(std::string_view id) const;
  /// Whether the feature that a tap on the item leads to exists.
  bool LeadsSomewhere(MainViewHudItemType type) const;

  void PlaceItems();
  TaskHandle StartCascade(Task<> cascade);
  Task<> CoShowItems();
  Task<> CoHideItems();
  Task<> CoCascadePause() const;
  bool ScreenShows(MainViewHudItemType type) const;
  /// Watches the back key and the screen's orientation.
  Task<> CoWatch();

  ConfigManager& config_;
  const ClientConfigLoader& documents_;
  config::IAssetBundleLoader& bundles_;
  EventManager& events_;
  HudMeters& meters_;
  Lazy<HudActions> actions_;
  Lazy<BackKeyHandler> backKey_;
  Lazy<IMainController> navigation_;
  Logger& log_;

  Ref<CameraNinePointAnchor> anchors_;
  std::vector<Ref<MainViewHudItem>> items_;  // in the document's order
  Ref<IMainMenu> menu_;
  bool hasItems_ = true, isPortrait_ = false;
  std::function<void()> backButtonOverride_;
  Signal<> hide_;
  TaskHandle building_, cascade_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
