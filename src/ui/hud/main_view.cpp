/*
 * Builds the HUD's items, wires their taps to actions and moves them in and out as screens change.
 * Init must come first, since it creates the anchors that everything is attached to and starts the
 * watch for the back key and orientation. PrepareView then loads the templates, and each item is
 * built, connected and added to items_, which the show and hide cascades walk from the end. The
 * current sub view decides which items a cascade shows. Building and cascading are separate tasks,
 * so items_ may grow while a cascade pauses.
 */
#include "ui/hud/main_view.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/drawing.h"
#include "engine/input/input.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "ui/client_config_loader.h"
#include "ui/hud/back_key_handler.h"
#include "ui/hud/hud_actions.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/hud_meta_config.h"
#include "ui/hud/hud_meters.h"
#include "ui/hud/i_main_menu.h"
#include "ui/hud/main_view_hud_item.h"
#include "ui/hud/vip_meter.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/widgets/roll_up_text_field.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {
namespace {

using enum MainViewHudItemType;
using sequencer::EventActionPreset;

// Currency items get their type from the currency table. GENERIC marks an id that the HUD doesn't
// know: such an item is built, but neither placed nor shown by the cascades.
MainViewHudItemType TypeOfId(std::string_view id) {
  constexpr std::pair<std::string_view, MainViewHudItemType> kTypes[] = {
      {"VipMeter", VIP},      {"BackButton", BACKBUTTON},     {"HeaderBar", HEADERBAR},
      {"MainMenu", MAINMENU}, {"MenuButton", MAINMENUBUTTON}, {"StoreButton", STOREBUTTON}};
  for (const auto& [known, type] : kTypes) {
    if (known == id) return type;
  }
  const HudCurrency* currency = FindBy(kHudCurrencies, id, &HudCurrency::itemId);
  return currency ? currency->item : GENERIC;
}

const HudItemConfig* FindConfig(const std::vector<HudItemConfig>& configs, std::string_view id) {
  const auto found = std::ranges::find(configs, id, &HudItemConfig::id);
  return found == configs.end() ? nullptr : &*found;
}

}  // namespace

MainView::MainView(CoroutineRunner& runner, ConfigManager& config, const ClientConfigLoader& documents,
                   config::IAssetBundleLoader& bundles, EventManager& events, HudMeters& meters,
                   Lazy<HudActions> actions, Lazy<BackKeyHandler> backKey, Lazy<IMainController> navigation,
                   Named<Logger, "VIEW"> log)
    : config_(config),
      documents_(documents),
      bundles_(bundles),
      events_(events),
      meters_(meters),
      actions_(actions),
      backKey_(backKey),
      navigation_(navigation),
      log_(log),
      tasks_(runner) {}

void MainView::Init(GameObject& parent) {
  anchors_ = parent.GetScene().Create("ViewAnchors", &parent).AddComponent<CameraNinePointAnchor>();
  tasks_.Start(CoWatch());
}

TaskHandle MainView::PrepareView() {
  if (!hasItems_) return {};
  // Two builds at once could both find an item missing and create it twice.
  building_.Stop();
  return building_ = tasks_.Start(CoBuildItems());
}

std::vector<std::string> MainView::GetBundleDependencies() const {
  return {config_.Config().bundleRootPath + "/_menus/_lobby/share"};
}

/// A restart builds only what is still missing.
Task<> MainView::CoBuildItems() {
  // A copy, so that the loop's references hold across the awaits whatever happens to the document.
  // Only the usual list is built from; an entry that is just in the portrait list creates nothing.
  const std::vector<HudItemConfig> configs = documents_.HudConfig().hudItemConfigs;
  for (const HudItemConfig& config : configs) {
    if (FindItem(config.id)) continue;
    if (const Shared<Template> prefab = co_await bundles_.GetAssetFromBundle<Template>(config.prefab)) {
      BuildItem(config, *prefab);
    }
  }
  // Waits for all items, since the button and the menu may come in either order. The check keeps a
  // restart from adding a second tap handler, which would open the menu and close it again.
  if (!menu_) ConnectMenu();
  // New counters start at the current balances instead of rolling up to them.
  meters_.Reset();
}

void MainView::BuildItem(const HudItemConfig& config, const Template& prefab) {
  GameObject& object = InstantiateAndAnchorPrefab(prefab, config.anchor, config.hidingPosition);
  object.SetName(config.id);
  auto& item = object.AddComponent<MainViewHudItem>();
  // Has to precede Connect, which goes by the item's type both for the wiring and for finding the
  // button.
  item.SetUp(config.id, config.parent, TypeOfId(config.id));
  Connect(item);
  // Only items built so far are found, so a parent has to come before its children in the
  // document. Otherwise the child stays at its own anchor.
  if (const MainViewHudItem* parent = FindItem(config.parent); parent && parent->ItemType() != GENERIC) {
    object.SetParent(&parent->Object(), false);
  }
  // Known items wait for CoShowItems. It passes generic ones by, so these would stay invisible if
  // they were switched off here.
  if (item.ItemType() != GENERIC) object.SetActive(false);
  items_.emplace_back(item);
}

void MainView::Connect(MainViewHudItem& item) {
  GameObject& object = item.Object();
  if (const HudCurrency* currency = FindBy(kHudCurrencies, item.ItemType(), &HudCurrency::item)) {
    // Without a counter in "Text" the currency gets no meter, and claims on it are empty, but the
    // item can still be tapped.
    auto* counter = FindComponent<RollUpTextField>(object, "Text");
    if (counter) meters_.SetMeter(*currency, *counter, object.Find(currency->icon));
  }
  switch (item.ItemType()) {
    case CHIPS:
      if (GameObject* banner = object.Find("PromoAlertBanner")) banner->SetActive(false);
      [[fallthrough]];
    case LOCALCHIPS:
    case STOREBUTTON:
      return item.OnTap([this] { actions_->BuyButtonPressed(); });
    case LOYALTY:
      return item.OnTap([this] { actions_->OpenRewardsEducationDialog(); });
    case PREMIUM:
      return item.OnTap([this] { actions_->Start(EventActionPreset::MainPremiumDialog); });
    case VIP:
      meters_.SetVipMeter(object.GetComponent<VIPMeter>(), object.Find("VIPIcon"));
      return item.OnTap([this] { actions_->OpenVIPLevelEducationDialog(); });
    case BACKBUTTON:
      if (GameObject* label = object.Find("NP-backText")) label->SetActive(false);
      return item.OnTap([this] { events_.transitionToPreviousSignal.Dispatch(); });
    default:
      return;
  }
}

void MainView::ConnectMenu() {
  MainViewHudItem* button = GetItem(MAINMENUBUTTON);
  const MainViewHudItem* menuItem = GetItem(MAINMENU);
  if (button && menuItem) menu_ = FindComponent<IMainMenu>(menuItem->Object(), "MenuUI");
  if (!menu_)
    return log_.Warn("The HUD has no menu: it needs \"MenuButton\", and \"MainMenu\" with a child \"MenuUI\".");
  menu_->SetMenuButton(button->Object());
  button->OnTap([this] {
    // Checked at each tap, as the menu may be gone by then.
    if (menu_) menu_->OnPopMenu();
  });
}

MainViewHudItem* MainView::FindItem(std::string_view id) const {
  // Skips items whose objects no longer exist, so that another PrepareView builds them anew.
  const auto found = std::ranges::find_if(items_, [id](const auto& item) { return item && item->Id() == id; });
  return found == items_.end() ? nullptr : found->Get();
}

MainViewHudItem* MainView::GetItem(MainViewHudItemType type) const {
  const auto found =
      std::ranges::find_if(items_, [type](const auto& item) { return item && item->ItemType() == type; });
  return found == items_.end() ? nullptr : found->Get();
}

bool MainView::LeadsSomewhere(MainViewHudItemType type) const {
  switch (type) {
    case CHIPS:
    case LOCALCHIPS:
    case STOREBUTTON:
      return actions_->IsAvailable(EventActionPreset::MainPurchaseDialog);
    case PREMIUM:
      return actions_->IsAvailable(EventActionPreset::MainPremiumDialog);
    case LOYALTY:
      return actions_->HasRewardsEducationDialog();
    case MAINMENUBUTTON:
      return static_cast<bool>(menu_);
    default:
      return true;
  }
}

/// On a portrait screen, an item's entry in the document's portrait list replaces its usual one.
void MainView::PlaceItems() {
  const HudMetaConfig& hud = documents_.HudConfig();
  for (const Ref<MainViewHudItem>& item : items_) {
    if (!item || item->ItemType() == GENERIC) continue;
    // Judged again at every show and every turn of the screen, so a feature that has become
    // available since makes its item tappable.
    item->SetTappable(LeadsSomewhere(item->ItemType()));
    const HudItemConfig* config = isPortrait_ ? FindConfig(hud.hudItemConfigsPortrait, item->Id()) : nullptr;
    if (!config) config = FindConfig(hud.hudItemConfigs, item->Id());
    // An item that neither list has any more keeps its position and anchor.
    if (!config) continue;
    item->SetPositions(
        {.showing = config->showingPosition, .hiding = config->hidingPosition, .visible = config->visiblePosition});
    // An item that names a parent isn't moved to an anchor, as that would tear it off the parent
    // that BuildItem gave it.
    if (item->Parent().empty()) item->Object().SetParent(&anchors_->GetAnchor(config->anchor), false);
  }
}

TaskHandle MainView::StartCascade(Task<> cascade) {
  // Showing and hiding must not run side by side. Items that the stopped cascade has reached keep
  // their state, and the new one starts from there.
  cascade_.Stop();
  return cascade_ = tasks_.Start(std::move(cascade));
}

bool MainView::ScreenShows(MainViewHudItemType type) const {
  // These two vanish when they lead nowhere; other items still show then, but can't be tapped.
  if ((type == STOREBUTTON || type == MAINMENUBUTTON) && !LeadsSomewhere(type)) return false;
  if (type == LOCALCHIPS && ScreenShows(CHIPS)) return false;  // they share a place
  const ISubViewController* screen = navigation_->GetSubview();
  return screen && screen->IsMainViewHudItemVisible(type);
}

Task<> MainView::CoShowItems() {
  // A cascade that is replaced within the same frame has thus not touched any item.
  co_await NextFrame();
  if (!navigation_->GetSubview()) co_return;
  PlaceItems();
  UpdateMainViewHudItems();
  // The header bar comes in ahead of the cascade and without a pause; CoHideItems takes it out
  // last.
  if (MainViewHudItem* bar = GetHeaderBar(); bar && ScreenShows(HEADERBAR)) bar->Show();
  // Goes by index because items_ may grow during a pause, which would invalidate iterators. With
  // five items it visits 4 down to 0; later additions wait for the next cascade.
  for (size_t i = items_.size(); i-- > 0;) {
    const Ref<MainViewHudItem> item = items_[i];
    if (!item || item->ItemType() == GENERIC) continue;
    if (!ScreenShows(item->ItemType())) {
      // Hiding takes no pause, so unwanted items don't delay those that follow.
      item->Hide();
    } else if (item->ItemType() != HEADERBAR) {
      item->Show();
      co_await CoCascadePause();
    }
  }
}

Task<> MainView::CoHideItems() {
  co_await NextFrame();
  if (!navigation_->GetSubview()) co_return;
  if (menu_) menu_->Reset();
  for (size_t i = items_.size(); i-- > 0;) {
    const Ref<MainViewHudItem> item = items_[i];
    // Items with a parent are left to go along with it, and hidden ones are passed by so that they
    // cost no pause.
    if (!item || !item->IsShown() || !item->Parent().empty() || item->ItemType() == HEADERBAR) continue;
    item->Hide();
    co_await CoCascadePause();
  }
  if (MainViewHudItem* bar = GetHeaderBar()) bar->Hide();
}

Task<> MainView::CoCascadePause() const {
  const AppConfig& config = config_.Config();
  // With a tuned interval of 0 nothing is awaited, and the whole cascade runs within one frame.
  if (const float pause = config.MasterAnimationTuner(config.mainviewHudItemsCascadeInterval); pause > 0) {
    co_await Seconds(pause);
  }
}

Task<> MainView::CoWatch() {
  while (anchors_) {
    Scene& scene = anchors_->GetScene();
    const Screen screen = scene.System<Drawing>().GetScreen();
    // The exchange stores the new orientation, so the branch runs once per turn. A 1080 by 1920
    // screen is portrait, a square one is not. As isPortrait_ starts out false, a portrait screen
    // counts as a turn on the first pass.
    if (const bool isPortrait = screen.height > screen.width; std::exchange(isPortrait_, isPortrait) != isPortrait) {
      PlaceItems();
      for (const Ref<MainViewHudItem>& item : items_) {
        // PlaceItems only sets new positions; without the jump, items on screen would stay where
        // the old orientation had them. Children move with their parents.
        if (item && item->IsShown() && item->Parent().empty()) item->JumpToVisiblePosition();
      }
    }
    if (scene.System<Input>().WasReleased(Key::Back)) {
      const MainViewHudItem* back = GetBackButton();
      // An exception that got out would end this coroutine, and with it the watch for both the
      // back key and the orientation.
      try {
        backKey_->ProcessAndroidBackButton(back ? back->Button() : nullptr);
      } catch (const std::exception& error) {
        log_.Error(error, "The back key failed.");
      }
    }
    co_await NextFrame();
  }
}

void MainView::UpdateMainViewHudItems() { meters_.Update(); }

VIPMeter* MainView::GetVIPMeter() const { return meters_.GetVIPMeter(); }

CameraNinePointAnchor& MainView::ViewAnchors() const { return *anchors_; }

GameObject& MainView::AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) {
  return anchors_->AnchorGameObject(object, location, offset);
}

GameObject& MainView::InstantiateAndAnchorPrefab(const Template& prefab, AnchorLocation location, Vector3 offset) {
  return anchors_->AnchorPrefab(prefab, location, offset);
}

Subscription MainView::Claim(network::MetaCurrencyTypes currency, Decimal amount) {
  return meters_.Claim(currency, amount);
}

Subscription MainView::HoldMeters() { return meters_.Hold(); }

void MainView::ResetMeters() { meters_.Reset(); }

void MainView::DisplayStore(std::string eventTriggeringAgent) {
  actions_->DisplayStore(std::move(eventTriggeringAgent));
}

bool MainView::TryActivateBackButtonOverride() {
  if (!backButtonOverride_) return false;
  const auto callback = backButtonOverride_;  // which may set another
  // The override stays set afterwards, so the next press calls it again unless the callback
  // cancels or replaces it.
  callback();
  return true;
}

}  // namespace velkor::ui
