/*
 * Connects the actions for the catalogue and the wallet with their screens. StartAction of each
 * system decides if and when the transition begins, and CoInitSubView creates the view for it. The
 * catalogue opens at once, while the wallet first needs a signed-in player and then its list from
 * the server, which WalletOpener waits for. AddRewardScreens registers the bindings, the
 * components and the function that describes these screens for analytics.
 */
#include "lobby/rewards/rewards_feature.h"

#include "analytics/events/bi_event_details.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/rewards/reward_dialog.h"
#include "lobby/rewards/reward_menu_card.h"
#include "lobby/rewards/reward_sign_in.h"
#include "lobby/rewards/rewards_view.h"
#include "lobby/slider/legacy_lobby_system.h"
#include "platform/sharing/screen_describers.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/widgets/social_buttons.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/navigation/transitions.h"

namespace velkor::lobby {

using analytics::AWSBIEventDetails;
using sequencer::EventAction;

using RewardsFeatureServices = Uses<ConfigManager, LegacyLobbySystemServices>;

namespace {

Task<GameObject*> CoCreateScreen(RewardsFeatureServices services, std::string prefab, EventAction action) {
  CardSliderView* view = co_await CoCreateCardSliderView(
      services, {LobbyBundle(services.Get<ConfigManager>().Config()), std::move(prefab)}, std::move(action));
  // Null tells the caller that the view couldn't be created.
  co_return view ? &view->Object() : nullptr;
}

class RewardsSystem final : public sequencer::ISubViewResponder {
 public:
  using Dependencies = Uses<ConfigManager, EventManager, ui::ITransitions, LegacyLobbySystemServices>;

  INJECT(RewardsSystem(Dependencies services)) : services_(services) {}

  TaskHandle StartAction(const EventAction& action) override {
    ui::StartTransition(services_, action);
    // An empty handle, as there is no task here for the caller to follow.
    return {};
  }
  Task<GameObject*> CoInitSubView(EventAction action) override {
    co_return co_await CoCreateScreen(services_, "prefabs/subviews/RewardsView", std::move(action));
  }

 private:
  Dependencies services_;
};

/// Opens the wallet once the server has listed it, also when the dialog that asked for it has closed by then.
class WalletOpener final {
 public:
  INJECT(WalletOpener(CoroutineRunner& runner, EventManager& events, commerce::RewardsManager& rewards))
      : events_(events), rewards_(rewards), tasks_(runner) {}

  void Open(const EventAction& action, const sequencer::TransitionData& transition) {
    // While a request is running, further ones are dropped along with their action, so there is
    // one alert and one transition.
    if (!opening_.IsRunning()) opening_ = tasks_.Start(CoOpen(action, transition));
  }

 private:
  // Both parameters are copies, because Open returns while this is still waiting and the
  // references it was given may be gone by then.
  Task<> CoOpen(EventAction action, sequencer::TransitionData transition) {
    ui::WaitingAlertScope alert(events_);
    alert.Show("ALERT/REWARDS_WALLET_LOAD_LIST");
    const bool isListed = co_await rewards_.CoRequestWallet();
    // The alert is gone before the transition starts, and also when the request failed. In that
    // case the player stays where they are.
    co_await alert.CoHide();
    if (isListed) events_.transitionSignal.Dispatch(action, transition);
  }

  EventManager& events_;
  commerce::RewardsManager& rewards_;
  TaskHandle opening_;
  TaskScope tasks_;
};

class WalletSystem final : public sequencer::ISubViewResponder {
 public:
  using Dependencies = Uses<ConfigManager, ui::ILegacyDialogFactory, social::ISocialAuthFlowController,
                            ui::ITransitions, LegacyLobbySystemServices, RewardSignIn, WalletOpener>;

  INJECT(WalletSystem(Dependencies services)) : services_(services) {}

  TaskHandle StartAction(const EventAction& action) override {
    // A guest gets no transition from here. The dialog offers the sign-in, and RewardSignIn opens
    // the wallet after it succeeds.
    if (!services_.Get<social::ISocialAuthFlowController>().IsLoggedIn()) {
      services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
          {ui::DialogPriority::FACEBOOK, action.isUnasked},
          ui::MainDialogBundle(services_.Get<ConfigManager>().Config()), "FacebookLoginDialog",
          [&signIn = services_.Get<RewardSignIn>()](ui::Dialog& dialog) {
            dialog.SetMessage(true, "REWARDS/WALLET_NEEDS_SIGN_IN");
            if (auto* button = dialog.Object().GetComponentInChildren<social::FacebookLoginButton>())
              button->SetButtonCallback([&signIn] { signIn.OpenWalletAfterwards(); });
          });
      return {};
    }
    // The transition data is fetched now and handed over, so WalletOpener needs nothing from this
    // responder once the list has arrived.
    services_.Get<WalletOpener>().Open(action, services_.Get<ui::ITransitions>().GetTransitionData(action));
    return {};
  }
  Task<GameObject*> CoInitSubView(EventAction action) override {
    co_return co_await CoCreateScreen(services_, "prefabs/subviews/RewardsWalletView", std::move(action));
  }

 private:
  Dependencies services_;
};

class RewardScreensBindings final : public ContextBindingModule {
  void OnBind() override {
    using enum sequencer::EventActionSystem;
    // These two keep running tasks and, for the sign-in, the offer to return to. Bound per
    // context, they would lose them when the context changes, as the responders below do.
    Bind<WalletOpener>().ToSelf().CrossContext();
    Bind<RewardSignIn>().ToSelf().CrossContext();
    Bind<sequencer::IActionResponder>().To<RewardsSystem>().ToName(Rewards).PerContext();
    Bind<sequencer::IActionResponder>().To<WalletSystem>().ToName(Wallet).PerContext();
  }
};

// Gets screens of other features as well and leaves their details untouched.
void DescribeScreen(const ui::ISubViewController& screen, AWSBIEventDetails& details) {
  const auto* cards = dynamic_cast<const RewardCardsView*>(&screen);
  if (!cards) return;
  const auto* catalogue = dynamic_cast<const RewardsView*>(cards);
  details.lobbyCardPageNumber = cards->GetPageNumber();
  // Every reward screen that isn't a RewardsView is reported as the wallet, so a third kind would
  // need a case of its own.
  details.lobbyName = catalogue ? AWSBIEventDetails::kLobbyRewards : AWSBIEventDetails::kLobbyWallet;
  // A reward is selected only while RewardsView::CoSelect runs, so the offer is missing when the
  // player is just browsing.
  if (catalogue && catalogue->SelectedReward()) details.rewardOfferId = catalogue->SelectedReward()->offerId;
}

}  // namespace

void AddRewardScreens(FeatureRegistry& features) {
  features.AddRootModule<RewardScreensBindings>();
  features.AddComponent<RewardDialog>("RewardDialog");
  features.AddComponent<RewardMenuCard>("RewardMenuCard");
  features.AddComponent<RewardsView>("RewardsView");
  features.AddComponent<RewardsWalletView>("RewardsWalletView");
  features.Table<platform::ScreenDescribers>().lobbies.push_back(&DescribeScreen);
}

}  // namespace velkor::lobby
