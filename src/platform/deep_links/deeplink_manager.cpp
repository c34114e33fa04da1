#include "platform/deep_links/deeplink_manager.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "platform/native_bridge.h"
#include "platform/notification_bi_logger.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_main_controller.h"

#include <utility>

namespace velkor::platform {
namespace {

constexpr double kIdleCheckSeconds = 1;

/// Quoted and escaped, so that a link can't forge log lines.
std::string ForLog(const std::string& url) { return Json(url).ToText(); }

}  // namespace

DeeplinkManager::DeeplinkManager(CoroutineRunner& runner, EventManager& events, NativeBridge& bridge,
                                 Lazy<ui::IMainController> screens, Lazy<ui::IDialogQueueManager> dialogs,
                                 Lazy<sequencer::IActionRouter> router,
                                 const sequencer::PresetEventActionLoader& presets, analytics::IEventTracker& tracker,
                                 NotificationBILogger& appOpens, Lazy<sequencer::GameManifestModel> games,
                                 Lazy<player::UnlockablesManager> unlockables, Named<Logger, "DEEPLINK"> log)
    : events_(events),
      bridge_(bridge),
      screens_(screens),
      dialogs_(dialogs),
      router_(router),
      presets_(presets),
      tracker_(tracker),
      appOpens_(appOpens),
      games_(games),
      unlockables_(unlockables),
      log_(log),
      tasks_(runner) {}

void DeeplinkManager::Init() {
  firstScreen_ = events_.subViewOpenedSignal.AddOnce([this](ui::ISubViewController&) { BecomeReady(); });
}

bool DeeplinkManager::IsDeeplinkProcessing() const { return waiting_ || (!isReady_ && !bridge_.DeeplinkUrl().empty()); }

void DeeplinkManager::BecomeReady() {
  platformLinks_ = bridge_.DeeplinkHandleEvent().AddListener([this] {
    log_.Debug("onHandlingDeeplink in DeeplinkManager");
    CheckPlatformLink();
  });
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

Task<> DeeplinkManager::CoHandleWhenReady(std::string url, DeeplinkTriggerType trigger) {
  if (!isReady_) co_await Until([this] { return isReady_; });
  Handle(url, trigger);
}

void DeeplinkManager::Handle(const std::string& url, DeeplinkTriggerType trigger) {
  std::optional<DeepLinkInfo> link = DeepLinkInfo::Parse(url);
  if (!link) return log_.Warn("Dropped the malformed deep link {}", ForLog(url));
  log_.Info("OnDeeplink deeplinkType = {}", EnumName(link->type));
  if (waiting_ && link->type == DeeplinkType::None) return;
  if (!std::exchange(waiting_, Request{*std::move(link), trigger})) tasks_.Start(CoRouteWhenIdle());
}

Task<> DeeplinkManager::CoRouteWhenIdle() {
  do {
    co_await Seconds(kIdleCheckSeconds);
  } while (screens_->IsTransitioning() || !screens_->GetSubview() || !dialogs_->AreDialogsFinished());
  Route(*std::exchange(waiting_, std::nullopt));
}

bool DeeplinkManager::LeadsToLockedGame(const DeepLinkInfo& link) const {
  if (link.type != DeeplinkType::Game) return false;
  // A link names a game by its id or, together with its system type, by the id of its document.
  const auto game =
      link.systemType.empty() ? games_->GetFromGameName(link.actionId) : games_->GetFromConfigId(link.actionId);
  return game && !unlockables_->IsGameOrMetaFeatureUnlock(game->id);
}

void DeeplinkManager::Route(const Request& request) {
  log_.Debug("HandleDeeplinkContent");
  const DeepLinkInfo& link = request.link;
  if (LeadsToLockedGame(link)) return log_.Info("Dropped the deep link to the locked game {}", ForLog(link.actionId));
  try {
    if (link.type != DeeplinkType::None) router_->StartAction(link.ToEventAction(presets_));
  } catch (const std::exception& error) {
    return log_.Error(error, "The deep link of type {} can't be opened:", EnumName(link.type));
  }
  everProcessed_ = true;

  analytics::AWSBIEventDetails details;
  details.deeplinkType = EnumName(link.type);
  details.systemType = link.systemType;
  details.actionId = link.actionId;
  details.deeplinkSource = link.source;
  details.deeplinkTriggerType = static_cast<int>(request.trigger);
  tracker_.LogEvent(analytics::BIEventsList::Deeplink, details);
}

}  // namespace velkor::platform
