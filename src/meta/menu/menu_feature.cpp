/*
 * Registers the menu's components under the names that templates use, and binds a default daily
 * gift.
 */
#include "meta/menu/menu_feature.h"

#include "framework/feature_registry.h"
#include "meta/menu/main_menu.h"
#include "meta/menu/main_menu_tooltip.h"
#include "meta/menu/menu_alerts.h"

namespace velkor::meta {
namespace {

class MenuBindings final : public ContextBindingModule {
  // The interface's own bodies answer false and do nothing, so this binding stands for a menu
  // without a gift.
  void OnBind() override { Bind<IDailyGift>().ToSelf().CrossContext(); }
};

}  // namespace

void AddMenu(FeatureRegistry& features) {
  features.AddRootModule<MenuBindings>();
  features.AddComponent<MainMenu>("MainMenu");
  features.AddComponent<MainMenuAlertBanner>("MainMenuAlertBanner");
  features.AddComponent<MainMenuTooltip>("MainMenuTooltip");
  features.AddComponent<MenuAlerts>("MenuAlerts");
}

}  // namespace velkor::meta
