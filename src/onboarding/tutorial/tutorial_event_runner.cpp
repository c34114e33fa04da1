/*
 * Plays an event's steps in order, each in a coroutine that answers whether the next may follow.
 * Dialog steps wait on the dialog queue, while shroud steps find their target, load their
 * templates and hand over to the ShroudPresenter. A false answer or an exception ends the event,
 * and running_ keeps a second copy of the same event from starting meanwhile.
 */
#include "onboarding/tutorial/tutorial_event_runner.h"

#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/game_object.h"
#include "framework/config_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "onboarding/tutorial/tutorial_manager.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/interruptions.h"

namespace velkor::onboarding {

void TutorialEventRunner::Run(std::shared_ptr<const TutorialConfig> config, const TutorialEventConfig& event,
                              TutorialContext context) {
  // The event is a reference into the config, so the shared pointer travels with the coroutine to
  // keep it valid if the manager loads another.
  tasks_.Start(CoRun(std::move(config), event, std::move(context)));
}

Task<> TutorialEventRunner::CoRun(std::shared_ptr<const TutorialConfig> config, const TutorialEventConfig& event,
                                  TutorialContext context) {
  if (!running_.insert(event.name).second) co_return;
  // Frees the name on every way out, so the event can run again after a failure.
  const Subscription done([this, name = event.name] { running_.erase(name); });
  const Subscription announced = services_.Get<ui::Interruptions>().Announce();
  try {
    for (const TutorialEventMappingConfig& step : event.steps) {
      if (step.eventAction || step.tutorialDialog) {
        if (!co_await CoShowDialog(step)) break;
        continue;
      }
      // The spin hint's delay comes from the player's progress, and the step's own is ignored.
      const double delay = event.name == kSpinHintEvent ? GetSpinHintDelay() : step.delay;
      if (!co_await CoShowShroud(*config, step, delay, context)) break;
    }
  } catch (const std::exception& error) {
    Logger::Get("TUTORIAL").Error(error, "The tutorial can't go on:");
    manager_.OnShroudFailed();
  }
}

Task<bool> TutorialEventRunner::CoShowDialog(const TutorialEventMappingConfig& step) {
  if (step.eventAction) {
    sequencer::EventAction action =
        services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*step.eventAction);
    action.isUnasked = true;
    co_await services_.Get<sequencer::IActionRouter>().StartAction(action);
  } else if (step.tutorialDialog->name == kBenefitsDialog) {
    co_return co_await CoOfferSignIn();
  } else {
    const config::AssetData& prefab = step.tutorialDialog->prefab;
    services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::Unasked(ui::DialogPriority::NONE),
                                                                      prefab.bundle, prefab.asset, {}, [] {});
  }
  // Waits for the whole queue, not just this dialog, so the next step doesn't appear among others.
  co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  co_return true;
}

/// Signing in may bring another account, so the event ends there.
Task<bool> TutorialEventRunner::CoOfferSignIn() {
  auto& signIn = services_.Get<network::ISignInFlow>();
  if (signIn.IsLoggedIn()) co_return true;
  // Shared with the button's callback, so the flag stays valid for as long as the dialog keeps
  // that callback.
  const auto isConnecting = std::make_shared<bool>(false);
  co_await ui::CoShowDialog(
      services_, ui::Unasked(ui::DialogPriority::FACEBOOK),
      ui::MainDialogBundle(services_.Get<ConfigManager>().Config()), std::string(kBenefitsDialog),
      [isConnecting](ui::Dialog& dialog) { ui::MakeOkSignIn(dialog, [isConnecting] { *isConnecting = true; }); });
  // Closed without choosing to sign in: the account is the same, so the next step may follow.
  if (!*isConnecting) co_return true;
  co_await signIn.Login(network::sign_in_origin::kBenefitsDialog);
  co_return false;
}

Task<bool> TutorialEventRunner::CoShowShroud(const TutorialConfig& config, const TutorialEventMappingConfig& step,
                                             double delay, const TutorialContext& context) {
  // An object that was given but has since been destroyed still counts as forced. The step then
  // fails instead of pointing at whatever targetId finds.
  const bool isForced = context.forceShroudObject || context.forceShroudObject.IsGone();
  ShroudData data{
      .step = step,
      .target = isForced ? context.forceShroudObject.Get() : manager_.GetTutorialGameObject(step.targetId, context)};
  if (!data.target) {
    // Reported here because the presenter, which reports its own failures, isn't reached.
    manager_.OnShroudFailed();
    co_return false;
  }
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  if (step.effect) data.effectPrefab = co_await bundles.GetAssetFromBundle<Template>(step.effect->prefab);
  if (step.dialog) data.dialogPrefab = co_await bundles.GetAssetFromBundle<Template>(step.dialog->prefab);
  // A template that failed to load is added as null, which keeps the list in step with
  // maskTargets.
  for (const TutorialMaskTargetConfig& mask : step.maskTargets)
    data.maskPrefabs.push_back(co_await bundles.GetAssetFromBundle<Template>(mask.prefab, {.bypassLoadQueue = true}));
  co_return co_await shrouds_.CoActivateShrouding(config, std::move(data), delay);
}

/// One second at the start of the level, five at its end.
double TutorialEventRunner::GetSpinHintDelay() const {
  const auto& progress = services_.Get<player::PlayerProgressManager>();
  const double total = progress.GetLevelInfo().levelIndexPointTotal.ToDouble();
  // With 50 of 100 points the delay is 50 / 100 * 4 + 1 = 3 seconds. Without a total there is
  // nothing to divide by, and it is 1.
  return total > 0 ? progress.LevelIndexPointBalance().ToDouble() / total * 4 + 1 : 1;
}

}  // namespace velkor::onboarding
