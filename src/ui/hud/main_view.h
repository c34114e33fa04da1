#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/hud/i_main_view.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {
class ConfigManager;
class Resources;
}  // namespace velkor
namespace velkor::config {
class Localizer;
}
namespace velkor::network {
class CommonResponseProcessor;
}  // namespace velkor::network
namespace velkor::player {
class PlayerProgressManager;
}

namespace velkor::ui {

/// The HUD's first form: what the player owns, and the level. Claims don't hold anything back yet.
class MainView final : public IMainView {
 public:
  INJECT(MainView(CoroutineRunner& runner, Resources& resources, ConfigManager& config, const config::Localizer& texts,
                  const player::PlayerProgressManager& player, network::CommonResponseProcessor& replies));

  void Init(GameObject& parent) override;
  TaskHandle PrepareView() override;
  std::vector<std::string> GetBundleDependencies() const override { return {}; }

  Signal<>& MainViewHide() override { return hide_; }
  TaskHandle HideMainViewHudItems() override;
  TaskHandle ShowMainViewHudItems() override;
  void UpdateMainViewHudItems() override { ResetMeters(); }
  MainViewHudItem* GetHeaderBar() const override { return nullptr; }

  CameraNinePointAnchor& ViewAnchors() const override { return *anchors_; }
  GameObject& AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) override;
  GameObject& InstantiateAndAnchorPrefab(const Template& prefab, AnchorLocation location, Vector3 offset) override;

  int AddChipClaim(Decimal) override { return ++lastClaim_; }
  int AddLocalChipClaim(Decimal) override { return ++lastClaim_; }
  int AddLoyaltyClaim(Decimal) override { return ++lastClaim_; }
  int AddPremiumClaim(Decimal) override { return ++lastClaim_; }
  void ResetMeters() override;
  Vector3 GetResourceFlyoffTargetPos(ResourceFlyOffType type) const override;

  void SetBackButtonOverride(std::function<void()> callback) override { backButton_ = std::move(callback); }
  void CancelBackButtonOverride() override { backButton_ = nullptr; }
  bool TryActivateBackButtonOverride() override;

 private:
  Task<> CoShow();
  Task<> CoHide();
  void ShowProgress(const Decimal& points, const Decimal& levelTotal);

  Resources& resources_;
  ConfigManager& config_;
  const config::Localizer& texts_;
  const player::PlayerProgressManager& player_;
  Ref<CameraNinePointAnchor> anchors_;
  Ref<GameObject> hud_;
  std::function<void()> backButton_;
  Signal<> hide_;
  int lastClaim_ = 0;
  Subscriptions replies_;
  TaskHandle sliding_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
