/*
 * Runs the catalogue and the wallet as sliders of reward cards. SetupCardConfig makes one entry
 * per reward, and DecorateCard and the tap both use the entry's index to look the reward up in
 * RewardsManager. In the catalogue, a tap or an offer kept over a sign-in starts CoSelect, which
 * loads the details, shows the dialog and goes on to CoBuy or to the sign-in. `selected_` holds
 * the reward for all that time, and LogSelected relies on it.
 */
#include "lobby/rewards/rewards_view.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/purchase_details.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "config/localizer.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/game_manager.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/rewards/reward_dialog.h"
#include "lobby/rewards/reward_menu_card.h"
#include "lobby/rewards/reward_sign_in.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

using commerce::PurchasedReward;
using commerce::Reward;

namespace {

void ShowRedemptionCode(Uses<ui::ILegacyDialogFactory, config::Localizer> services, const PurchasedReward& reward) {
  const auto& texts = services.Get<config::Localizer>();
  ui::GenericDialog dialog;
  // The texts below are translated already, so they mustn't be looked up as keys.
  dialog.useKeys = false;
  dialog.title = reward.name;
  dialog.message = fmt::format("{}\n{}", texts.GetTranslation("REWARDS/CODE", {reward.redemptionCode}),
                               reward.redemptionInstructionsExtended);
  dialog.ok = texts.GetTranslation("META/UI_OK_BUTTON");
  // Holds a copy of the reward, since the caller's may be gone when the dialog appears: CoBuy
  // passes one from its own local result.
  dialog.shown = [reward](const ui::Dialog& shown) {
    ShowRewardLink(shown, reward.links, commerce::RewardLinkType::Post);
    if (auto* card = ui::FindComponent<RewardMenuCard>(shown.Object(), "Body/Image")) card->Show(reward);
  };
  services.Get<ui::ILegacyDialogFactory>().ShowCustomGenericDialog(ui::DialogPriority::REWARDS,
                                                                   "Prefabs/Dialogs/RewardCode", dialog);
}

}  // namespace

void RewardCardsView::OnViewWillAppear() {
  CardSliderView::OnViewWillAppear();
  const auto open = [this] {
    services_.Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(OtherScreen()));
  };
  // One button for the filled screen and one for the empty one. A template may lack either.
  for (const char* name : {"Switch", "Empty/Switch"}) {
    if (auto* button = ui::FindComponent<ui::BaseButton>(Object(), name))
      switchPressed_ += button->ButtonPressedEvent().AddListener(open);
  }
}

commerce::RewardsManager& RewardCardsView::Rewards() const { return services_.Get<commerce::RewardsManager>(); }

CardSliderView::CardConfigs RewardCardsView::MakeCardConfigs(size_t count, std::function<void(int)> onPressed) const {
  ui::ShowPart(Object().Find("Empty"), count == 0);
  // Hidden only when there are no cards and "Empty" has a switch of its own, so an empty screen
  // still has a way out.
  ui::ShowPart(Object().Find("Switch"), count > 0 || !Object().Find("Empty/Switch"));
  CardConfigs configs;
  configs.defaults = {
      .bundleName = LobbyBundle(services_.Get<ConfigManager>().Config()),
      .assetPath = "prefabs/cards/RewardCard",
      .buttonCallback = [onPressed = std::move(onPressed)](GameObject&, int dataIndex) { onPressed(dataIndex); }};
  // The tag is stored as a size_t, and DecorateCard must cast it to exactly that type, or
  // std::any_cast throws.
  for (size_t i = 0; i < count; ++i) configs.entries.push_back({.buttonTag = i});
  return configs;
}

Task<CardSliderView::CardConfigs> RewardsView::SetupCardConfig() {
  // Awaited first, because the number of cards is taken from the list right after it.
  co_await Rewards().CoRequestCatalogue();
  co_return MakeCardConfigs(Rewards().Rewards().size(), [this](int index) {
    // A tap is ignored while another reward is selected. The index is checked again, as the list
    // may have become shorter since the cards were made.
    if (!selected_ && index < std::ssize(Rewards().Rewards())) StartTask(CoSelect(Rewards().Rewards()[index]));
  });
}

void RewardsView::DecorateCard(GameObject& card, const CardConfig& config) {
  const auto index = std::any_cast<size_t>(config.buttonTag);
  if (index < Rewards().Rewards().size()) card.Require<RewardMenuCard>().Show(Rewards().Rewards()[index]);
}

void RewardsView::OnLobbyDisplayed() {
  auto& games = services_.Get<GameManager>();
  games.gameId = games.previousGameId = std::nullopt;  // the way back from here no longer leads to a game's card
  services_.Get<social::SocialAnalyticsTracker>().LogAppEvent("m_vl RewardsLobby", {});
  auto& campaigns = services_.Get<sequencer::ITessivarController>();
  campaigns.TriggerEvent("LobbyDisplayed");
  campaigns.TriggerEvent("RewardsLobbyDisplayed");
  // TakeOffer gives the offer only once, so a later visit doesn't open the dialog again. Without
  // an offer, or when the catalogue no longer has it, nothing is found.
  const Reward* wanted = FindBy(Rewards().Rewards(), services_.Get<RewardSignIn>().TakeOffer(), &Reward::offerId);
  if (wanted) StartTask(CoSelect(*wanted));
}

// Takes the reward by value, since the catalogue's list can change during the waits.
Task<> RewardsView::CoSelect(Reward reward) {
  selected_ = std::move(reward);
  // This and the lock end with the coroutine, whichever way it is left, so a new card can be
  // selected again. The lock goes first, as it was made last.
  const Subscription deselect([this] { selected_.reset(); });
  const Subscription lock = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::RewardsView);
  const std::optional<commerce::RewardDetails> details = co_await Rewards().CoGetDetails(selected_->offerId);
  if (!details) co_return;
  // RewardDialog counts earlier purchases in the wallet, which matters only for a reward with a
  // limit per player.
  if (details->HasPlayerPurchaseLimitations()) co_await Rewards().CoRequestWallet();
  LogSelected(analytics::BIEventsList::ViewRewardDetails);

  commerce::RewardBuyer known = Rewards().GetLastBuyer();
  const social::SocialUser* user = services_.Get<social::ISocialAuthFlowController>().GetCurrentUser();
  // The account's data is used only when the last buyer has no email, and then replaces the names
  // as well.
  if (known.email.empty() && user) known = {user->firstName, user->lastName, user->email};
  // Stays unset unless "Ok" is pressed, which is how closing the dialog is told from confirming
  // it. It is shared, as both this coroutine and the callback need it.
  const auto buyer = std::make_shared<std::optional<commerce::RewardBuyer>>();
  co_await ui::CoShowDialog(services_, ui::DialogPriority::REWARDS,
                            LobbyBundle(services_.Get<ConfigManager>().Config()), "prefabs/dialogs/RewardDialog",
                            [this, details = *details, known, buyer](ui::Dialog& dialog) {
                              auto& form = dialog.Object().Require<RewardDialog>();
                              // True only for a player who can buy, so a guest or a blocked player
                              // isn't logged as having seen the form.
                              if (form.Show(details, Rewards().FindRestriction(details.partnerId), known))
                                LogSelected(analytics::BIEventsList::ViewRewardPurchaseForm);
                              // The fields are read as "Ok" is pressed, while the form still
                              // exists.
                              form.SetOkCallback([&form, buyer](ui::Dialog&) { *buyer = form.GetBuyer(); });
                            });
  if (!*buyer) co_return;
  if (services_.Get<network::ISignInFlow>().IsLoggedIn()) co_return co_await CoBuy(**buyer);
  // For a guest only the offer is remembered, not what the form held. After the sign-in,
  // OnLobbyDisplayed picks it up and the dialog opens anew.
  services_.Get<RewardSignIn>().Start(selected_->offerId);
}

Task<> RewardsView::CoBuy(commerce::RewardBuyer buyer) {
  LogSelected(analytics::BIEventsList::RewardPurchaseStart);
  ui::WaitingAlertScope alert(services_.Get<EventManager>());
  alert.Show("ALERT/PURCHASE_WAITING");
  const auto bought = co_await Rewards().CoPurchase(selected_->offerId, std::move(buyer));
  co_await alert.CoHide();
  // Without an answer only the failure is logged, and the cards aren't reloaded.
  if (!bought) co_return LogSelected(analytics::BIEventsList::RewardPurchaseFailed);

  // An answer can still be a refusal: a code other than 0, or no reward in it. An unset code
  // counts as 0.
  if (bought->rewardErrorCode.value_or(0) != 0 || bought->rewards.empty()) {
    LogSelected(analytics::BIEventsList::RewardPurchaseFailed, bought->rewardErrorCode);
    ui::ShowMessage(services_, ui::DialogPriority::REWARDS, "META/HOME_CARD_REWARDS", "REWARDS/REFUSED");
  } else {
    LogSelected(analytics::BIEventsList::RewardPurchaseComplete);
    ShowRedemptionCode(services_, bought->rewards.front());
  }
  // Reached after a purchase and after a refusal alike.
  Reload();
}

// `selected_` must be set, as it is read without a check. That holds within CoSelect and the CoBuy
// that it awaits.
void RewardsView::LogSelected(const analytics::BIEvent& event, std::optional<int> errorCode) const {
  analytics::AWSBIEventDetails details;
  analytics::AddRewardInfo(details, {analytics::AWSBIEventDetails::kLobbyRewards,
                                     GetPageNumber(),
                                     selected_->biCardSliderIndex,
                                     {},
                                     {},
                                     selected_->cost,
                                     selected_->offerId});
  if (errorCode) details.errorCode = std::to_string(*errorCode);
  services_.Get<analytics::IEventTracker>().LogEvent(event, details);
}

Task<CardSliderView::CardConfigs> RewardsWalletView::SetupCardConfig() {
  // Requests nothing itself: WalletOpener starts the transition to this screen only after the
  // server has listed the wallet.
  co_return MakeCardConfigs(Rewards().Wallet().size(), [this](int index) {
    if (index < std::ssize(Rewards().Wallet())) ShowRedemptionCode(services_, Rewards().Wallet()[index]);
  });
}

void RewardsWalletView::DecorateCard(GameObject& card, const CardConfig& config) {
  const auto index = std::any_cast<size_t>(config.buttonTag);
  // A card whose index is past the end of the list is left as it is.
  if (index < Rewards().Wallet().size()) card.Require<RewardMenuCard>().Show(Rewards().Wallet()[index]);
}

}  // namespace velkor::lobby
