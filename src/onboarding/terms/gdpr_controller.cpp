/*
 * Checks whether the current terms version has been accepted and, if not, shows the terms and
 * waits until the dialogs are gone. The check loads the version document, compares it with the
 * stored version, runs the configured action and stores the new version once the terms have been
 * seen. While it runs, termsOfServiceVersion_ holds the version being asked about; the events and
 * OpenPage depend on it.
 */
#include "onboarding/terms/gdpr_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/async/task_loop.h"
#include "base/async/wait_at_most.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/client_meta_config.h"
#include "config/config_keys.h"
#include "config/config_loader.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/stored_credentials.h"
#include "sequencer/ombr_config.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <stdexcept>

namespace velkor::onboarding {
namespace {

analytics::AWSBIEventDetails DetailsOf(const std::string& termsVersion) {
  analytics::AWSBIEventDetails details;
  details.termsVersion = termsVersion;
  return details;
}

/// Stores the version that the present account has accepted.
std::string GetAccountKey(const PlayerPrefs& prefs) {
  // With "42" in user_qvaid the key is "42_" followed by the name of gdpr_tos_version, so accounts
  // on one device don't share an answer.
  return prefs.GetString(PlayerPrefsKey::user_qvaid) + "_" + std::string(EnumName(PlayerPrefsKey::gdpr_tos_version));
}

}  // namespace

Task<> GdprController::CoVerifyLatestTermsAccepted() {
  if (!services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().gdprEnabled) co_return;
  const auto terms =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<sequencer::GdprVersionConfig>(
          std::string(config::ConfigKeys::GdprVersion.key));
  // A document that can't be had counts as nothing to ask, so the player isn't held up by it.
  if (!terms || terms->termsAndConditionsVersion == GetAcceptedVersion()) co_return;

  // Must be set before the blocker is shown, since the events logged on the way read it.
  termsOfServiceVersion_ = terms->termsAndConditionsVersion;
  // Clears the version on each way out, early returns and exceptions included.
  const Subscription forget([this] { termsOfServiceVersion_.reset(); });
  try {
    if (!co_await CoShowBlocker(terms->onTermsAndConditionVersionMismatch)) co_return;
  } catch (const std::exception& error) {
    Logger::Get("LUNET").Error(error, "The terms can't be shown:");
    co_return;
  }
  co_await CoLogAcknowledged(analytics::BIEventsList::GdprAccepted);
  auto& prefs = services_.Get<PlayerPrefs>();
  // The plain key serves guests, the account's key serves signed-in players; GetAcceptedVersion
  // reads just one of them.
  prefs.SetString(PlayerPrefsKey::gdpr_tos_version, terms->termsAndConditionsVersion);
  prefs.SetString(GetAccountKey(prefs), terms->termsAndConditionsVersion);
  prefs.Save();
}

std::string GdprController::GetAcceptedVersion() const {
  const auto& prefs = services_.Get<PlayerPrefs>();
  return services_.Get<network::StoredCredentials>().HasSocialAuthCredentials()
             ? prefs.GetString(GetAccountKey(prefs))
             : prefs.GetString(PlayerPrefsKey::gdpr_tos_version);
}

Task<bool> GdprController::CoShowBlocker(const sequencer::EventActionConfig& config) {
  using enum sequencer::EventActionSystem;
  sequencer::EventAction action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(config);
  if (action.system == None) throw ConfigException("GdprVersion names no action that shows them.");
  // Set before the action starts and before the comparison below, which looks for a dialog with
  // this same action.
  action.actionParams["Priority"] = static_cast<int>(ui::DialogPriority::WARNING);
  co_await CoLogAcknowledged(analytics::BIEventsList::GdprBlockerDisplayed);
  bool hasBeenSeen = action.system != Dialog;  // such as a page in the browser
  co_await services_.Get<sequencer::IActionRouter>().StartAction(action);
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  // The wait goes on until no dialog is due, including others in the queue. By then the terms
  // dialog is no longer current, so hasBeenSeen is collected on each pass and, once true, stays
  // true.
  co_await Until([&] {
    const ui::IActiveDialog* dialog = dialogs.CurrentDialog();
    hasBeenSeen |= dialog && dialog->Action() && *dialog->Action() == action && dialog->HasBeenSeen();
    return !dialogs.IsDialogDue();
  });
  co_return hasBeenSeen;
}

Task<> GdprController::CoLogAcknowledged(const analytics::BIEvent& event) {
  constexpr double kLongestWait = 2;
  TaskHandle sending =
      services_.Get<analytics::IEventTracker>().LogAckedEvent(event, DetailsOf(GetTermsOfServiceVersion()));
  // A slow or absent acknowledgement delays the check by 2 seconds at most for each event.
  co_await CoWaitAtMost(services_.Get<CoroutineRunner>(), std::move(sending), kLongestWait);
}

// The reference is valid only until the check ends and resets the optional; copy the string to
// keep it longer.
const std::string& GdprController::GetTermsOfServiceVersion() const {
  if (!termsOfServiceVersion_)
    throw std::logic_error("Cannot get Terms of Service version while GDPR blocker is not being displayed.");
  return *termsOfServiceVersion_;
}

void GdprController::OpenPage(sequencer::EventActionPreset page) const {
  // Reading the version throws when no check is running, and then the page isn't opened either.
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::TermsOfServiceOrPrivacyPolicyPressed,
                                                     DetailsOf(GetTermsOfServiceVersion()));
  services_.Get<sequencer::IActionRouter>().StartAction(page);
}

}  // namespace velkor::onboarding
