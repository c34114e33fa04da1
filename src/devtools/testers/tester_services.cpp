#include "devtools/testers/tester_services.h"

#include "analytics/dummy_event_tracker.h"
#include "commerce/purchases/cheat_store.h"
#include "framework/prefs/player_prefs.h"
#include "games/slots/model/basic_slots_model.h"
#include "meta/level_up/i_level_up_controller.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_loader.h"
#include "platform/notifications/notification_manager.h"
#include "platform/support/i_support_desk.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/i_action_responder.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/partner/i_cross_promo_controller.h"
#include "ui/hud/main_view.h"

namespace velkor::devtools {
namespace {

using sequencer::EventActionSystem;
using sequencer::IActionResponder;

class DummyNotificationScheduler final : public platform::ILocalNotificationScheduler {
  void ScheduleLocalNotifications() override {}
};

// Drops each request, so a caller that asks for the unread count gets no answer through the
// callback.
class DummySupportDesk final : public platform::ISupportDesk {
  void Install(platform::HelpshiftCallback&) override {}
  void Login(const std::string&, const std::string&) override {}
  void Logout() override {}
  void ShowFAQs(const std::string&, const Json&) override {}
  void RequestUnreadMessagesCount() override {}
};

/// Reports each login and logout as done, but nobody is ever signed in.
class DummySocialAuthFlowController final : public social::ISocialAuthFlowController {
  // Starting up counts as a failed login, which matches `IsLoggedIn` and tells those who wait for
  // an outcome that there is no user.
  TaskHandle Init() override { return Report(loginFailure_); }
  TaskHandle Login(std::string) override {
    // Publishes the attempt before the success, so listeners see the two in that order. The
    // success changes no state: `IsLoggedIn` stays false and the user stays null.
    Report(loginAttempted_);
    return Report(loginSuccess_);
  }
  TaskHandle Logout() override { return Report(logoutSuccess_); }
  bool IsLoggedIn() const override { return false; }

  ReadOnlySignal<>& LoginAttemptedSignal() override { return loginAttempted_; }
  // Nothing in this class publishes this signal, so code that waits for it keeps waiting, even
  // after `Login`.
  ReadOnlySignal<std::string>& LoginSDKSuccessSignal() override { return loginSdkSuccess_; }
  ReadOnlySignal<>& LoginSuccessSignal() override { return loginSuccess_; }
  ReadOnlySignal<>& LoginFailureSignal() override { return loginFailure_; }
  ReadOnlySignal<>& LogoutSuccessSignal() override { return logoutSuccess_; }
  const network::AuthResponse* GetAuthResponse() const override { return nullptr; }
  const social::SocialUser* GetCurrentUser() const override { return nullptr; }

  /// Also to later listeners.
  static TaskHandle Report(Signal<>& outcome) {
    outcome.Publish();
    return {};
  }

  Signal<> loginAttempted_, loginSuccess_, loginFailure_, logoutSuccess_;
  Signal<std::string> loginSdkSuccess_;
};

// Accepts any action and does nothing with it; the empty handle leaves the caller no work to wait
// for.
class DummyLobbySystem final : public IActionResponder {
  TaskHandle StartAction(const sequencer::EventAction&) override { return {}; }
};

}  // namespace

void TesterServicesModule::OnBind() {
  Rebind<analytics::IEventTracker>().To<analytics::DummyEventTracker>().CrossContext();
  Rebind<sequencer::ITessivarController>().ToSelf().CrossContext();
  Rebind<platform::ILocalNotificationScheduler>().To<DummyNotificationScheduler>().CrossContext();
  Rebind<platform::ISupportDesk>().To<DummySupportDesk>().CrossContext();
}

void NoMetaFeaturesModule::OnBind() {
  // The account of a profile that is signed in only opens with a token from the provider.
  if (!GetInstance<PlayerPrefs>().HasKey(PlayerPrefsKey::fb_access_token)) {
    // Both interfaces lead to the same dummy, so code that knows only the general sign-in flow
    // gets the same answers as code that uses the social one.
    Rebind<network::ISignInFlow>()
        .Bind<social::ISocialAuthFlowController>()
        .To<DummySocialAuthFlowController>()
        .CrossContext();
  }
  Rebind<social::ICrossPromoController>().ToSelf().CrossContext();
  Rebind<commerce::IStorePurchaser>().To<commerce::CheatStore>();
  Rebind<meta::ILevelUpController>().ToSelf().CrossContext();
  // This system gets no replacement, unlike `Lobby2` below, which has its responder removed first
  // and then a dummy bound under the same name. Actions for `Lobby2` therefore still find a
  // responder.
  Unbind<IActionResponder>(EventActionSystem::Pellaq);
  Unbind<IActionResponder>(EventActionSystem::Lobby2);
  Bind<IActionResponder>().To<DummyLobbySystem>().ToName(EventActionSystem::Lobby2).CrossContext();
}

// These two models keep their bindings, and are turned off as instances instead.
void NoMetaFeaturesModule::OnInit() {
  GetInstance<meta::QuestMetaModel>().Disable();
  GetInstance<meta::SagaLoader>().Disable();
}

void NoControlsModule::OnBind() { Bind<slots::NoSlotControls>().ToSelf().CrossContext(); }

// The cast is to a reference, so it throws `std::bad_cast` if another class than `MainView` is
// bound to the interface.
void NoControlsModule::OnInit() { dynamic_cast<ui::MainView&>(GetInstance<ui::IMainView>()).LeaveOutItems(); }

}  // namespace velkor::devtools
