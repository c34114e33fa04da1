/*
 * Turns event actions into calls on the dialog queue or the legacy factory. StartAction parses the
 * system type and passes the queue's commands on, while ShowLegacyDialog looks for a dialog by
 * asset, then in the features' table, then among the ids it knows itself. Commands that start
 * nothing to wait for return an empty handle.
 */
#include "ui/dialogs/dialog_system.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "network/account/i_sign_in_flow.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/lunet_dialog_controller.h"

#include <string>

namespace velkor::ui {

TaskHandle DialogSystem::StartAction(const sequencer::EventAction& action) {
  const std::optional<DialogType> type = ParseEnum<DialogType>(action.systemType);
  if (!type) throw ConfigException(fmt::format("'{}' is not a dialog type.", action.systemType));
  switch (*type) {
    case DialogType::LunetDialog:
      if (!action.isUnasked) queue_.RemoveUnasked(action);  // it comes once
      // Compares the extra parameters too, so the same dialog with other parameters is queued as
      // well.
      if (!queue_.QueueContainsDialog(action, true)) return queue_.AddDialog(MakeQueuedLunetDialog(services_, action));
      log_.Info("Rejected duplicate dialog.");
      return {};
    case DialogType::CloseCurrent:
      // Passes true, so the dialog closes as if by its close button.
      return queue_.CloseCurrentDialog(true, action.callbackParams ? &*action.callbackParams : nullptr);
    case DialogType::CleanQueue:
      queue_.CleanQueue();
      return {};
    case DialogType::LegacyDialog:
      return ShowLegacyDialog(action);
    case DialogType::Advance:
      return queue_.AdvanceCurrentDialog();
    case DialogType::ChangePage:
      // Without a page id the action does nothing.
      if (const Json page = action.Param("PageId")) queue_.ChangePageCurrentDialog(page.AsInt());
      return {};
  }
  log_.Error("No dialog engine found for {}. Returning null.", static_cast<int>(*type));
  return {};
}

TaskHandle DialogSystem::ShowLegacyDialog(const sequencer::EventAction& action) {
  const DialogRank rank(PriorityOf(action, DialogPriority::NONE), action.isUnasked);
  // A missing parameter gives an empty text, and the callback below then leaves the prefab's title
  // or message as it is.
  const auto text = [&action](const char* name) {
    const Json value = action.Param(name);
    return std::string(value.AsText(""));
  };
  if (action.actionId.empty() && action.Param("Bundle") && action.Param("Asset")) {
    // The callback holds copies, because it can run after `action` is gone.
    return dialogs_.ShowDialogInAssetBundle(rank, text("Bundle"), text("Asset"),
                                            [action, title = text("Title"), message = text("Message")](Dialog& dialog) {
                                              dialog.SetAction(action);
                                              if (!title.empty()) dialog.SetTitle(true, title);
                                              if (!message.empty()) dialog.SetMessage(true, message);
                                            });
  }
  // Searched before the ids below, so a feature can take over any of them.
  const auto& featureDialogs = services_.Get<FeatureRegistry>().Table<LegacyDialogs>().byId;
  if (const auto dialog = featureDialogs.find(action.actionId); dialog != featureDialogs.end()) {
    return dialog->second(services_.Container(), action);
  }
  if (action.actionId == "FacebookBenefitsDialog") {
    const std::string bundle = MainDialogBundle(services_.Get<ConfigManager>().Config());
    // The sign-in service is looked up only when OK is pressed.
    return dialogs_.ShowDialogInAssetBundle(rank, bundle, action.actionId, [this](Dialog& dialog) {
      MakeOkSignIn(dialog,
                   [this] { services_.Get<network::ISignInFlow>().Login(network::sign_in_origin::kBenefitsDialog); });
    });
  }
  // Opens at WARNING whatever priority the action has, and gives the caller no handle to wait on.
  if (action.actionId == "TEvashCrossPromoIntro") {
    dialogs_.ShowDialogInAssetBundle(DialogPriority::WARNING,
                                     services_.Get<ConfigManager>().Config().edition.publisherBundle, "IntroDialogKO");
  }
  return {};
}

}  // namespace velkor::ui
