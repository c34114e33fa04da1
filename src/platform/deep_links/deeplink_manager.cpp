/*
 * Receives links from the platform or from a caller, holds at most one in waiting_ and opens its
 * target when the screen is idle. Init waits for the first screen; after that, links go through
 * Handle, which parses them and starts CoRouteWhenIdle if none was waiting. That coroutine takes
 * the link out and passes it to CoRoute, which has the target checked, starts the action and
 * reports the link to analytics. A check fails by throwing, and CoRoute catches that, logs it and
 * drops the link.
 */
#include "platform/deep_links/deeplink_manager.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/exceptions.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "config/config_loader.h"
#include "framework/event_manager.h"
#include "platform/native_bridge.h"
#include "platform/notification_bi_logger.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/lunet_dialog_config.h"
#include "ui/navigation/i_main_controller.h"

#include <utility>

namespace velkor::platform {

using sequencer::EventAction;

namespace {

constexpr double kIdleCheckSeconds = 1;

/// Quoted and escaped, so that a link can't forge log lines.
std::string ForLog(const std::string& url) { return Json(url).ToText(); }

}  // namespace

DeeplinkManager::DeeplinkManager(CoroutineRunner& runner, EventManager& events, NativeBridge& bridge,
                                 Lazy<ui::IMainController> screens, Lazy<ui::IDialogQueueManager> dialogs,
                                 Lazy<ui::ILegacyDialogFactory> messages, Lazy<sequencer::IActionRouter> router,
                                 const sequencer::PresetEventActionLoader& presets,
                                 config::IYendraConfigLoader& documents, analytics::IEventTracker& tracker,
                                 NotificationBILogger& appOpens, Lazy<sequencer::GameManifestModel> games,
                                 Lazy<player::UnlockablesManager> unlockables, Named<Logger, "DEEPLINK"> log)
    : events_(events),
      bridge_(bridge),
      screens_(screens),
      dialogs_(dialogs),
      messages_(messages),
      router_(router),
      presets_(presets),
      documents_(documents),
      tracker_(tracker),
      appOpens_(appOpens),
      games_(games),
      unlockables_(unlockables),
      log_(log),
      tasks_(runner) {}

void DeeplinkManager::Init() {
  // Init has to run before the first screen opens, or readiness would wait for the next one.
  firstScreen_ = events_.subViewOpenedSignal.AddOnce([this](ui::ISubViewController&) { BecomeReady(); });
}

// A link stops counting once CoRouteWhenIdle takes it out of waiting_, before its action starts.
bool DeeplinkManager::IsDeeplinkProcessing() const { return waiting_ || (!isReady_ && !bridge_.DeeplinkUrl().empty()); }

void DeeplinkManager::BecomeReady() {
  platformLinks_ = bridge_.DeeplinkHandleEvent().AddListener([this] {
    log_.Debug("onHandlingDeeplink in DeeplinkManager");
    CheckPlatformLink();
  });
  // A link that started the app may have come before the listener existed, so it is read here. It
  // is handled ahead of the forced links, which wait for isReady_.
  CheckPlatformLink();
  isReady_ = true;
}

void DeeplinkManager::CheckPlatformLink() {
  const std::string url = bridge_.DeeplinkUrl();
  if (url.empty()) return;
  bridge_.ResetDeeplinkUrl();  // or each return to the foreground would handle it again
  log_.Info("Deeplink url = {}", ForLog(url));
  appOpens_.LogAppOpen({.hasDeeplink = true});
  Handle(url, DeeplinkTriggerType::Url);
}

void DeeplinkManager::ForceHandleDeepLink(std::string url, DeeplinkTriggerType triggerType) {
  tasks_.Start(CoHandleWhenReady(std::move(url), triggerType));
}

// The text is taken by value because the coroutine can outlast the caller's string.
Task<> DeeplinkManager::CoHandleWhenReady(std::string url, DeeplinkTriggerType trigger) {
  if (!isReady_) co_await Until([this] { return isReady_; });
  Handle(url, trigger);
}

void DeeplinkManager::Handle(const std::string& url, DeeplinkTriggerType trigger) {
  std::optional<DeepLinkInfo> link = DeepLinkInfo::Parse(url);
  if (!link) return log_.Warn("Dropped the malformed deep link {}", ForLog(url));
  log_.Info("OnDeeplink deeplinkType = {}", EnumName(link->type));
  // A link that only opens the app must not displace one that waits.
  if (waiting_ && link->type == DeeplinkType::None) return;
  // Only the first link starts the coroutine; a later one just replaces the request it will read.
  // If links to games A and B arrive within the same second, B alone is routed.
  if (!std::exchange(waiting_, Request{*std::move(link), trigger})) tasks_.Start(CoRouteWhenIdle());
}

Task<> DeeplinkManager::CoRouteWhenIdle() {
  do {
    // The wait comes before the first test, so even an idle screen takes a second.
    co_await Seconds(kIdleCheckSeconds);
  } while (screens_->IsTransitioning() || !screens_->GetSubview() || !dialogs_->AreDialogsFinished());
  // Emptied before the routing, so that a link arriving meanwhile starts a coroutine of its own.
  // Nothing else empties waiting_, so there is a request to take.
  co_await CoRoute(*std::exchange(waiting_, std::nullopt));
}

/// Throws a `ConfigException` when the link may not open its target.
Task<EventAction> DeeplinkManager::CoGetTarget(DeepLinkInfo link) {
  if (link.type == DeeplinkType::Game) co_return GetGame(link);
  if (link.type == DeeplinkType::Dialog) {
    const auto dialog = co_await documents_.GetYendraConfig<ui::DialogLinkConfig>(link.actionId);
    if (!dialog || !dialog->allowDeepLinks) throw ConfigException("No dialog of that name allows deep links.");
  }
  EventAction action = link.ToEventAction(presets_);
  const auto game = games_->GetFromAction(action, true);  // such as the saga map
  if (game) RequireUnlocked(game->id);
  co_return action;
}

/// A link names a game by its id or, together with its system type, by the id of its document.
EventAction DeeplinkManager::GetGame(const DeepLinkInfo& link) const {
  // With only actionid=LanternMoor, that is looked up as the game's name; with
  // systemtype=BasicSlots as well, it is taken as the document's id, and the system type must
  // match below.
  const bool isById = link.systemType.empty();
  const auto game = isById ? games_->GetFromGameName(link.actionId) : games_->GetFromConfigId(link.actionId);
  if (!game || !game->eventAction) throw ConfigException("There is no such game.");
  RequireUnlocked(game->id);
  EventAction action = presets_.CreateEventAction(*game->eventAction);
  if (!isById && action.systemType != link.systemType) throw ConfigException("The game has another system type.");
  return action;
}

void DeeplinkManager::RequireUnlocked(const std::string& game) const {
  if (unlockables_->IsGameOrMetaFeatureUnlock(game)) return;
  const int level = unlockables_->GetUnlockLevelForGameOrMetaFeature(game);
  // A game that no level unlocks has no number to show, so it is refused without a dialog.
  if (level != player::UnlockablesManager::kNeverUnlocked) {
    ui::GenericDialog dialog;
    dialog.title = "DIALOG/LINK_LOCKED_TITLE";
    dialog.message = "DIALOG/LINK_LOCKED_CONTENT";
    dialog.messageParams = {level};
    dialog.ok = "META/UI_OK_BUTTON";
    messages_->ShowDialog(ui::DialogPriority::SETTINGS, dialog);
  }
  throw ConfigException("It is locked.");
}

Task<> DeeplinkManager::CoRoute(Request request) {
  log_.Debug("HandleDeeplinkContent");
  const DeepLinkInfo& link = request.link;
  try {
    // A link without a target skips the routing but still counts as processed and is reported. For
    // a dropped link neither happens.
    if (link.type != DeeplinkType::None) router_->StartAction(co_await CoGetTarget(link));
  } catch (const std::exception& error) {
    co_return log_.Warn(error, "Dropped the deep link to {} {}:", EnumName(link.type), ForLog(link.actionId));
  }
  everProcessed_ = true;

  analytics::AWSBIEventDetails details;
  details.deeplinkType = EnumName(link.type);
  details.systemType = link.systemType;
  details.actionId = link.actionId;
  details.deeplinkSource = link.source;
  // Reported as a number, 0 for Url and 1 for RemotePush, so the order of the enumerators matters
  // to the reports.
  details.deeplinkTriggerType = static_cast<int>(request.trigger);
  tracker_.LogEvent(analytics::BIEventsList::Deeplink, details);
}

}  // namespace velkor::platform
