#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"
#include "sequencer/routing/i_action_responder.h"

#include <cstdint>
#include <string>

namespace velkor::platform {

class ICollectionBookActions;

/// The `systemType` of a utility action. Its `actionId` is the one parameter.
enum class UtilAction : int32_t {
  GoToURL,
  WebView,
  TevashWebView,
  TevashCustomerCenter,
  LoginToFacebook,
  PlayLastSlotGame,
  OpenCollectionBook,
  ShowFAQs,
  ShowReviewReminder
};
ENUM_NAMES(UtilAction, GoToURL, WebView, TevashWebView, TevashCustomerCenter, LoginToFacebook, PlayLastSlotGame,
           OpenCollectionBook, ShowFAQs, ShowReviewReminder)

/// Responds to actions of the system `UtilActions`: small jobs that buttons and campaigns can start.
class UtilActionSystem final : public sequencer::IActionResponder {
 public:
  using Dependencies = Uses<ConfigManager, Device, EventManager, sequencer::GameManifestModel, HelpshiftManager,
                            sequencer::IActionRouter, ICollectionBookActions, network::ISignInFlow, ISocialController,
                            sequencer::ITessivarController, config::Localizer, NativeBridge, PlayerPrefs,
                            sequencer::PresetEventActionLoader, player::UnlockablesManager>;

  INJECT(UtilActionSystem(Dependencies services, Named<Logger, "ACTIONROUTER"> log)) : services_(services), log_(log) {}

  /// Throws a `ConfigException` for a system type that is neither a name nor a number.
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  void Perform(UtilAction job, const sequencer::EventAction& action) const;
  bool CheckWebAddress(const std::string& url) const;
  void LoadTevashWebView(const std::string& url) const;
  void OpenTevashCustomerCenter() const;
  void PlayLastGame() const;
  void OpenCollectionBook(const sequencer::EventAction& action) const;

  Dependencies services_;
  Logger& log_;
};

}  // namespace velkor::platform
