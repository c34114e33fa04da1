/*
 * Loads the bet bar's template, places it on the screen and connects its parts to the game. CoInit
 * places the bar first, then hands the message line its text and animator, and then sets up the
 * buttons, which look up their views inside the bar. From then on signals refresh the bet buttons
 * until CleanUp drops the listeners.
 */
#include "games/slots/machine/bet_bar/new_popsicle.h"

#include "base/exceptions.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/animation/animator.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "games/slots/machine/bet_bar/bet_buttons.h"
#include "games/slots/machine/bet_bar/mode_and_help_buttons.h"
#include "games/slots/machine/bet_bar/new_popsicle_message.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "ui/elements/views/view_container.h"
#include "ui/hud/main_view_hud_item.h"
#include "ui/navigation/i_view_controller.h"

namespace velkor::slots {

namespace {
constexpr Vector3 kVisiblePosition{0, 130, -300};
}

Task<> NewPopsicle::CoInit() {
  // Shared ownership keeps this config alive while the template loads; the asset below is a
  // reference into it.
  const auto config = services_.Get<ISource<BasicSlotsConfig>>().Share();
  if (!config->popsicle || !config->popsicle->prefab) {
    throw ConfigException("The slot's document has no \"Popsicle\".\"Prefab\".");
  }
  const config::AssetData& asset = *config->popsicle->prefab;
  const Shared<Template> prefab =
      co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(asset);
  if (!prefab) throw MissingBundleException(fmt::format("Could not load the bet bar '{}'.", asset.asset));
  Place(*prefab);

  // The message text is optional: a null text makes the message line ignore its requests.
  const GameObject* message = bar_->Find("Frame/Slider/Text");
  services_.Get<NewPopsicleMessage>().Init(*config->popsicle, message ? message->GetComponent<Text>() : nullptr,
                                           bar_->GetComponent<Animator>());
  InitBetButtons();
  modeAndHelpButtons_.Init();
}

void NewPopsicle::Place(const GameObject& prefab) {
  bar_ = services_.Get<ui::ViewContainer>().InstantiateAndAnchorPrefab(prefab, AnchorLocation::LowerCenter);
  // The buttons look up their views by paths that start with "Popsicle/", so the name must be set
  // before they are initialized.
  bar_->SetName("Popsicle");
  // It exists all the same, as the game's sequences may name it.
  if (!services_.Get<BasicSlotsModel>().ShouldShowPopsicle()) return bar_->SetActive(false);
  auto& item = bar_->GetOrAddComponent<ui::MainViewHudItem>();
  item.SetUp("Popsicle", "", ui::MainViewHudItemType::POPSICLE);
  // The first two positions are both the place where the bar was instantiated; only the third
  // differs.
  item.SetPositions({bar_->LocalPosition(), bar_->LocalPosition(), kVisiblePosition});
  services_.Get<ui::ISubViewController>().AddSubViewHudItem(item);
}

void NewPopsicle::InitBetButtons() {
  // The buttons are built before the listeners below can ask for an update.
  betButtons_.Init();
  auto& events = services_.Get<EventManager>();
  subscriptions_ +=
      services_.Get<SharedSlotSignals>().betChangedSignal.AddListener([this](int, int) { betButtons_.Update(false); });
  // During a spin the player's level follows only after this signal.
  subscriptions_ += events.updatedUserLevelSignal.AddListener(
      [this](int level) { betButtons_.Update(level > services_.Get<player::PlayerProgressManager>().CurrentLevel()); });
  // Bets may change only while the slot waits for input, so each change of state can enable or
  // disable the buttons.
  subscriptions_ += services_.Get<BasicSlotsSignals>().spinStateChangedSignal.AddListener(
      [this](SpinState, SpinState) { betButtons_.Update(false); });
  subscriptions_ += services_.Get<commerce::PurchaseFlowController>().StorePurchaseSuccess().AddListener(
      [this] { betButtons_.Update(false); });
}

// The listeners capture this object and must not outlive its use.
void NewPopsicle::CleanUp() {
  subscriptions_.Clear();
  modeAndHelpButtons_.CleanUp();
}

void NewPopsicle::ShowLastWin(const Decimal& amount) const {
  // Without a bar or without the text there is nowhere to show the win, and the call does nothing.
  GameObject* text = bar_ ? bar_->Find("Frame/Win/Amount") : nullptr;
  if (text && amount > 0) services_.Get<config::Localizer>().SetLocalizeComponentAndKey(*text, "SLOT/AMOUNT", {amount});
}

GameObject* NewPopsicle::GetTutorialUnlockedItem(int level) const {
  // A bet line of -1 means that this level unlocks no bet.
  return services_.Get<player::UnlockablesManager>().GetUnlockingBetLine(level) != -1 ? betButtons_.MaxButton()
                                                                                      : nullptr;
}

GameObject* NewPopsicle::GetBetPlusButton() const { return betButtons_.PlusButton(); }

}  // namespace velkor::slots
