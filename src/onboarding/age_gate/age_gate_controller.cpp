/*
 * Runs the age gate for players at level one and keeps its outcome in the player prefs. Without a
 * stored answer there are two tries; after a stored failure there is one, once the lockout has
 * passed. Each try opens a preset dialog whose callback delivers the age as text. A failure is
 * saved before the lockout screen appears, because that screen never returns: the caller goes on
 * only if the gate was passed or didn't apply.
 */
#include "onboarding/age_gate/age_gate_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/async/task_loop.h"
#include "base/exceptions.h"
#include "base/text/text.h"
#include "config/configs_map.h"
#include "engine/device/device.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::onboarding {
namespace {

// The values of "age_gate_passed".
constexpr int kUnanswered = -1, kFailed = 0, kPassed = 1;

ui::GenericDialog Notice(std::string title, std::string message) {
  ui::GenericDialog notice;
  notice.title = std::move(title);
  notice.message = std::move(message);
  notice.ok = "META/UI_OK_BUTTON";
  notice.hideCloseButton = true;
  return notice;
}

}  // namespace

Task<> AgeGateController::CoExecuteAgeGateIfNeeded() {
  if (!services_.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) co_return;
  const int state = prefs_.GetInt(PlayerPrefsKey::age_gate_passed, kUnanswered);
  if (state != kUnanswered && state != kFailed) co_return;
  const auto document =
      co_await services_.Get<config::ConfigsMap>().GetYendraConfig<AgeGateConfig>(config::ConfigKeys::AgeGate);
  if (!document) throw ConfigException("Whether to ask for the age isn't known: there is no document \"AgeGate\".");
  if (!document->editor || !document->editor->enabled) co_return;
  const AgeGatePlatformConfig& config = *document->editor;
  // The document had to be loaded first, as it holds the lockout time. A restart during the
  // lockout leads straight back to the lockout screen, without a question.
  if (state == kFailed && IsLockedOut(config.lockoutTime)) co_return co_await CoShowLockOut();

  bool hasPassed = co_await CoAsk(config);
  // With a passing age of 13, a new player who answers 10 sees the retry notice and is asked
  // again. One who had failed earlier goes directly to the lockout.
  if (!hasPassed && state == kUnanswered) {
    co_await CoShowRetry();
    hasPassed = co_await CoAsk(config);
  }
  // Date and state belong together: a failed state without a readable date wouldn't lock anyone
  // out. Both must be saved before `CoShowLockOut`, after which nothing in this method runs.
  if (!hasPassed) prefs_.SetString(PlayerPrefsKey::age_gate_check_date, time_.GetServerTime().ToIso());
  prefs_.SetInt(PlayerPrefsKey::age_gate_passed, hasPassed ? kPassed : kFailed);
  prefs_.SaveAndWait();
  if (!hasPassed) co_await CoShowLockOut();
}

// A missing or unreadable date means no lockout. The comparison is strict: with 24 hours and a
// failure at 10:00, the player may try again at exactly 10:00 the next day.
bool AgeGateController::IsLockedOut(TimeSpan lockoutTime) const {
  const std::optional<DateTime> failed = DateTime::Parse(prefs_.GetString(PlayerPrefsKey::age_gate_check_date));
  return failed && time_.GetServerTime() - *failed < lockoutTime;
}

// The config is taken by value so that the coroutine has its own copy across the waits. The age is
// shared with the callback, which can therefore still write to it if it runs after this coroutine
// has ended.
Task<bool> AgeGateController::CoAsk(AgeGatePlatformConfig config) {
  const auto age = std::make_shared<std::optional<int>>();
  sequencer::EventAction question = services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(
      sequencer::EventActionPreset::AgeGateDialog);
  question.actionParams[std::string(AgeGatePlatformConfig::kParam)] = Write(config);
  question.callback = [age](const sequencer::EventActionCallbackParams* answer) {
    // A null answer leaves the age unset, which leads to another attempt below.
    if (answer) *age = ParseInteger<int>(answer->result);
  };
  analytics::AWSBIEventDetails details;
  details.configInAppId = question.actionId;
  constexpr int kAttempts = 3;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    tracker_.LogEvent(analytics::BIEventsList::AgeGateDialogOpen, details);
    co_await ui::CoShowDialog(services_, question);
    // The first star goes through the shared pointer, the second into the optional. An age equal
    // to the passing age passes. Without an answer the same question is shown again, three times
    // at most.
    if (*age) co_return **age >= config.passingAge;
    // A dialog that failed to load leaves a notice, which paces the next attempt.
    co_await RealSeconds(1);
    co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }
  // The boot then starts over, with fresh documents and manifests.
  throw ConfigException("The age gate's dialog gives no answer.");
}

Task<> AgeGateController::CoShowRetry() {
  tracker_.LogEvent(analytics::BIEventsList::AgeGateRetry);
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(
      ui::DialogPriority::WARNING, Notice("META/AGE_GATE_RETRY_TITLE", "META/AGE_GATE_RETRY_MESSAGE"));
  // Only a second passes here, whether or not the notice has been closed by then.
  co_await RealSeconds(1);
}

/// Never ends. The dialog comes back when it was dismissed, or when the program runs on after its button.
Task<> AgeGateController::CoShowLockOut() {
  tracker_.LogEvent(analytics::BIEventsList::AgeGateLockDialogOpen);
  ui::GenericDialog lockout = Notice("META/AGE_GATE_LOCKOUT_TITLE", "META/AGE_GATE_LOCKOUT_MESSAGE");
  // Captures the device rather than the controller, so the button needs nothing else from this
  // object.
  lockout.okPressed = [&device = services_.Get<Device>()](ui::Dialog&) { device.Quit(); };
  while (true) {
    services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::WARNING, lockout);
    co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
    // Keeps the loop from spinning when the wait before it returns at once, such as when no dialog
    // came up.
    co_await RealSeconds(1);
  }
}

}  // namespace velkor::onboarding
