#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "platform/deep_links/deep_link_info.h"
#include "platform/forward.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::platform {

enum class DeeplinkTriggerType : uint8_t { Url, RemotePush };

/// Opens the target of a link once the first screen is shown and no transition or dialog is in the way. Links are not
/// queued: of several that wait, the last one with a target is opened. Anybody can write one, so they open only the
/// games of the manifest and the dialogs that allow it. Others are logged and dropped. Of what opens at a higher level,
/// the player is told the level.
class DeeplinkManager {
 public:
  INJECT(DeeplinkManager(CoroutineRunner& runner, EventManager& events, NativeBridge& bridge,
                         Lazy<ui::IMainController> screens, Lazy<ui::IDialogQueueManager> dialogs,
                         Lazy<ui::ILegacyDialogFactory> messages, Lazy<sequencer::IActionRouter> router,
                         const sequencer::PresetEventActionLoader& presets, config::IYendraConfigLoader& documents,
                         analytics::IEventTracker& tracker, NotificationBILogger& appOpens,
                         Lazy<sequencer::GameManifestModel> games, Lazy<player::UnlockablesManager> unlockables,
                         Named<Logger, "DEEPLINK"> log));

  void Init();
  /// For links that don't come through `NativeBridge`. The caller logs the app open.
  void ForceHandleDeepLink(std::string url, DeeplinkTriggerType triggerType);
  /// A link waits to be routed, or the app was started with one that hasn't been read yet.
  bool IsDeeplinkProcessing() const;
  bool EverProcessedDeeplink() const { return everProcessed_; }

 private:
  struct Request {
    DeepLinkInfo link;
    DeeplinkTriggerType trigger;
  };

  void BecomeReady();
  void CheckPlatformLink();
  Task<> CoHandleWhenReady(std::string url, DeeplinkTriggerType trigger);
  void Handle(const std::string& url, DeeplinkTriggerType trigger);
  Task<> CoRouteWhenIdle();
  Task<> CoRoute(Request request);
  Task<sequencer::EventAction> CoGetTarget(DeepLinkInfo link);
  sequencer::EventAction GetGame(const DeepLinkInfo& link) const;
  void RequireUnlocked(const std::string& game) const;

  EventManager& events_;
  NativeBridge& bridge_;
  Lazy<ui::IMainController> screens_;
  Lazy<ui::IDialogQueueManager> dialogs_;
  Lazy<ui::ILegacyDialogFactory> messages_;
  Lazy<sequencer::IActionRouter> router_;
  const sequencer::PresetEventActionLoader& presets_;
  config::IYendraConfigLoader& documents_;
  analytics::IEventTracker& tracker_;
  NotificationBILogger& appOpens_;
  Lazy<sequencer::GameManifestModel> games_;
  Lazy<player::UnlockablesManager> unlockables_;
  Logger& log_;
  std::optional<Request> waiting_;
  bool isReady_ = false, everProcessed_ = false;
  TaskScope tasks_;
  Subscription firstScreen_, platformLinks_;
};

}  // namespace velkor::platform
