#pragma once

#include "base/decimal.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "ui/forward.h"
#include "ui/navigation/i_view_controller.h"

#include <cstdint>
#include <functional>
#include <string>

namespace velkor::network {
enum class MetaCurrencyTypes : int32_t;
}

namespace velkor::ui {

class MainViewHudItem;

/// The HUD that all sub views share: balances, level, menu, back button.
class IMainView : public IViewController {
 public:
  virtual void Init(GameObject& parent) = 0;
  virtual TaskHandle PrepareView() = 0;

  /// The main controller dispatches it when a change of sub views hides the HUD.
  virtual Signal<>& MainViewHide() = 0;
  virtual TaskHandle HideMainViewHudItems() = 0;
  virtual TaskHandle ShowMainViewHudItems() = 0;
  /// Refreshes the level. Unless held, the meters roll to the balances, and drop all claims.
  virtual void UpdateMainViewHudItems() = 0;
  // Null before the HUD has been prepared, and when it has no such item.
  virtual MainViewHudItem* GetItem(MainViewHudItemType type) const = 0;
  MainViewHudItem* GetHeaderBar() const { return GetItem(MainViewHudItemType::HEADERBAR); }
  MainViewHudItem* GetBackButton() const { return GetItem(MainViewHudItemType::BACKBUTTON); }
  virtual VIPMeter* GetVIPMeter() const = 0;

  virtual CameraNinePointAnchor& ViewAnchors() const = 0;
  virtual GameObject& AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset = {}) = 0;
  virtual GameObject& InstantiateAndAnchorPrefab(const Template& prefab, AnchorLocation location,
                                                 Vector3 offset = {}) = 0;

  /// Keeps an amount that the balance has already off its meter until the subscription ends. Empty without a meter.
  virtual Subscription Claim(network::MetaCurrencyTypes currency, Decimal amount) = 0;
  /// Keeps gains off the meters until they are claimed. For presentations that don't lock the screen.
  virtual Subscription HoldMeters() = 0;
  /// The meters jump to the balances. Drops all claims.
  virtual void ResetMeters() = 0;

  /// Starts the preset "MainPurchaseDialog"; its source goes to analytics.
  virtual void DisplayStore(std::string eventTriggeringAgent) = 0;

  /// The back button calls this instead of going back, until it is cancelled. A new one replaces it.
  virtual void SetBackButtonOverride(std::function<void()> callback) = 0;
  virtual void CancelBackButtonOverride() = 0;
  /// False when there is none.
  virtual bool TryActivateBackButtonOverride() = 0;
};

}  // namespace velkor::ui
