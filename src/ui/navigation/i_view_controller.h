#pragma once

#include "base/async/signal.h"
#include "base/async/started_task.h"
#include "base/reflect/enum_names.h"
#include "ui/forward.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor::ui {

class HUDItem;

/// The items of the common HUD. Configuration knows them by these names.
enum class MainViewHudItemType : uint8_t {
  HEADERBAR,
  BACKBUTTON,
  MAINMENU,
  MAINMENUBUTTON,
  CHIPS,
  LOCALCHIPS,
  LOYALTY,
  PREMIUM,
  PREMIUMSILVER,
  PREMIUMGOLD,
  VIP,
  POPSICLE,
  ACCUMULATOR,
  SPINBUTTON,
  STOREBUTTON,
  GENERIC,
};
ENUM_NAMES(MainViewHudItemType, HEADERBAR, BACKBUTTON, MAINMENU, MAINMENUBUTTON, CHIPS, LOCALCHIPS, LOYALTY, PREMIUM,
           PREMIUMSILVER, PREMIUMGOLD, VIP, POPSICLE, ACCUMULATOR, SPINBUTTON, STOREBUTTON, GENERIC)

/// The controls of slots, and the chips of offline ones: other screens hide them.
constexpr bool IsSlotHudItem(MainViewHudItemType type) {
  using enum MainViewHudItemType;
  return type == LOCALCHIPS || type == POPSICLE || type == ACCUMULATOR || type == SPINBUTTON || type == GENERIC;
}

class IViewController {
 public:
  virtual ~IViewController() = default;
  /// The asset bundles that it needs as long as it is there.
  virtual std::vector<std::string> GetBundleDependencies() const = 0;
};

/// A full-screen view: the lobby, a game, the rewards. There is one at a time; the main controller changes them.
class ISubViewController : public IViewController {
 public:
  virtual GameObject& Object() const = 0;
  /// Null when the sub view has no context of its own.
  virtual Context* GetContext() const = 0;
  /// Whether the common background shows behind it.
  virtual bool UseDefaultBackground() const = 0;
  /// Which items of the common HUD stay while it is shown.
  virtual bool IsMainViewHudItemVisible(MainViewHudItemType type) const = 0;
  virtual void AddSubViewHudItem(HUDItem& item) = 0;
  /// False when it had no such item.
  virtual bool RemoveSubViewHudItem(HUDItem& item) = 0;

  // Its life, in this order.
  virtual TaskHandle PrepareView() = 0;
  /// Latched: tells whether preparing has succeeded.
  virtual ReadOnlySignal<bool>& OnInitializationComplete() = 0;
  virtual void OnViewWillAppear() = 0;
  virtual TaskHandle PlayOpeningAnimation() = 0;
  virtual void OnViewOpeningAnimationPlayComplete() = 0;
  virtual void OnViewDidAppear() = 0;
  virtual void OnViewWillDisappear() = 0;
  virtual TaskHandle PlayClosingAnimation() = 0;
  virtual void DestroyView() = 0;
};

}  // namespace velkor::ui
