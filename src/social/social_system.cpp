/*
 * Carries out the two social actions and reports both to the analytics. `StartAction` branches on
 * the action's `systemType`; an invitation is logged and then handed to the provider's request
 * controller, while a share is handed to the native controller and then logged. The log of an
 * invitation starts from the details of whatever triggered it, that of a share from the screen now
 * open.
 */
#include "social/social_system.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "config/localizer.h"
#include "framework/feature_registry.h"
#include "platform/sharing/native_share_controller.h"
#include "platform/sharing/screen_describers.h"
#include "social/requests/social_request_controller.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::social {

TaskHandle SocialSystem::StartAction(const sequencer::EventAction& action) {
  if (action.systemType == "AppRequest") {
    LogAppRequestStart(action);
    // The caller gets the dialog's own task and can wait for it. The other paths return an empty
    // handle.
    return services_.Get<ISocialRequestController>().OpenInviteDialog(action.isUnasked);
  }
  if (action.systemType != "NativeShare") return {};
  const auto& texts = services_.Get<config::Localizer>();
  services_.Get<platform::NativeShareController>().ShareText(texts.GetTranslation("META/UI_SHARE_TEXT"),
                                                             texts.GetTranslation("META/UI_SHARE_EMAIL_SUBJECT"),
                                                             texts.GetTranslation("META/UI_SHARE_URL"));
  LogNativeShareStart();
  return {};
}

void SocialSystem::LogAppRequestStart(const sequencer::EventAction& action) const {
  // A copy, so the changes below don't reach the context, which may trigger further actions.
  // Without a context the details start out blank.
  auto details = action.triggeringContext ? action.triggeringContext->loggingDetails : analytics::AWSBIEventDetails();
  if (details.configInAppId) details.eventTriggeringAgent = "Dialog";
  // The "Invite" that `FacebookButtonController` sends parses to `Invite`, the first enumerator,
  // and is logged as 0. An unknown id only leaves an error in the log: the event is still sent,
  // and the dialog still opens.
  if (const auto type = ParseEnum<AppRequestType>(action.actionId)) {
    details.facebookAppRequestType = static_cast<int>(*type);
  } else {
    Logger::Get("SOCIAL").Error("Wrong AppRequestType in Action!");
  }
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::AppRequestStart, details);
}

void SocialSystem::LogNativeShareStart() const {
  analytics::AWSBIEventDetails details;
  // With no screen open, the event goes out with blank details.
  if (const ui::ISubViewController* screen = services_.Get<ui::IMainController>().GetSubview()) {
    const auto& describers = services_.Get<FeatureRegistry>().Table<platform::ScreenDescribers>();
    // The describers run in turn on the same details, so a later one sees what an earlier one has
    // filled in.
    for (const auto describe : describers.lobbies) describe(*screen, details);
  }
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::NativeShareStart, details);
}

}  // namespace velkor::social
