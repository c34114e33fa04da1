#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "commerce/forward.h"
#include "commerce/store/purchase_decoration_config.h"
#include "engine/scene/game_object.h"
#include "framework/source.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::commerce {

struct PackageAmount;
struct PurchasePackageAward;

/// Makes an element a storefront: fills in the prices and amounts of its packages, again whenever they change, and
/// connects its buy buttons.
class ElementPurchasePackageDecorator {
 public:
  using Dependencies =
      Uses<analytics::BIEventFacts, CoroutineRunner, ISource<ui::ElementConfig>, ISource<sequencer::EventAction>,
           sequencer::IActionRouter, sequencer::IConfigVariableReplacer, network::IConsumables, ui::IDialogQueueManager,
           analytics::IEventTracker, network::INetworkErrorHandler, ui::InitializedSignal, config::Localizer,
           network::NetworkManager, ui::SoundManager, ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(ElementPurchasePackageDecorator(Dependencies element, PurchasePackageStore& store,
                                         Named<Logger, "LUNET"> log));

  void SetEnabled(bool isEnabled);

 private:
  struct BuyButton {
    Ref<ui::BaseButton> button;
    bool respondsToLock, hasPackage;
  };

  void Init();
  void SetDecorations();
  /// With the element's variables filled in.
  PurchaseDecorationConfig Resolve(PurchaseDecorationConfig config) const;
  /// Empty, and reported, when the server doesn't offer it.
  std::optional<std::string> FindPackageId(const PurchaseDecorationConfig& config) const;
  void Populate(const std::string& packageId, const PurchasePackageAward& award,
                const PurchaseDecorationConfig& config) const;
  void PopulateCurrency(const PackageAmount& amount, const PurchaseDecorationConfig::Currency& config) const;
  void PopulateConsumables(const PurchasePackageAward& award, const PurchaseDecorationConfig& config) const;
  void SetPurchaseButton(const std::optional<std::string>& packageId, const PurchaseDecorationConfig& config);
  void Buy(const std::string& packageId, const PurchaseDecorationConfig& config);
  Task<> CoReenable();
  void UpdateButtons() const;

  /// Null for an empty path, and logged for a wrong one.
  GameObject* Find(const std::string& path) const;
  void SetText(const std::string& path, std::string text) const;
  void ShowParent(const std::string& path, bool isShown) const;
  analytics::AWSBIEventDetails DetailsOf(const PurchaseDecorationConfig& config) const;

  Dependencies element_;
  PurchasePackageStore& store_;
  Logger& log_;
  std::vector<BuyButton> buttons_;
  bool enabled_ = true, locked_ = false, purchaseTimeout_ = false;
  TaskScope tasks_;
  Subscriptions subscriptions_, presses_;
};

}  // namespace velkor::commerce
