/*
 * Takes a game card from locked through download to launch and reports each step to the card's
 * sequences. Setup collects the bundles that the game needs and that aren't cached; once that list
 * is empty, an unlocked game can be launched. Unlocks and newly cached bundles lead back to one
 * function that raises the present state, and a press chooses between a notice, a launch and a
 * download from the same facts. While a download runs, a flag holds back those state events, and
 * the download raises its outcome itself.
 */
#include "lobby/cards/game_card_controller.h"

#include "analytics/events/event_action_context.h"
#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "engine/text/text.h"
#include "games/core/context/game_kinds.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "lobby/i_game_download_bundles.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_auth_flow_controller.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

using sequencer::EventAction;
using sequencer::EventParams;

// `IsSet` tells whether the card has been told a game; the game that was set can still be null,
// and that case ends here.
const sequencer::GameManifestItem& ElementGameCardController::GetGame() const {
  if (!games_.GetCurrent()) throw ConfigException("This card's game is not in the game manifest.");
  return *games_.GetCurrent();
}

// The full list, cached bundles included. `InitGameCard` filters it, while `CoDownload` passes it
// on as it is.
std::vector<std::string> ElementGameCardController::GetRequiredBundles() {
  std::vector<std::string> bundles;
  AddRangeDistinct(bundles, GetGame().requiredBundles);
  AddRangeDistinct(bundles, services_.Get<IGameDownloadBundles>().GetGameDownloadBundles());
  return bundles;
}

void ElementGameCardController::InitGameCard(ui::BaseButton& button, GameObject* percentText) {
  if (!games_.IsSet()) return;
  missingBundles_ = GetRequiredBundles();
  // Of a, b and c with b cached, a and c remain. The listener below strikes them out as they
  // arrive.
  std::erase_if(missingBundles_, [this](const std::string& bundle) { return bundles_.IsBundleCached(bundle); });
  button_ = button;
  button.SetButtonEnabled(isEnabled_);
  // An object without a `Text` component counts as no object, so that progress goes out as events
  // instead.
  percentText_ = percentText && percentText->GetComponent<Text>() ? percentText : nullptr;
  autoGoAfterDownload_ = services_.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne();

  // The assignment replaces the subscriptions of an earlier call, and the lines below add to the
  // new set.
  subscriptions_ = card_.WatchUnlocks([this] { SetState(); });
  subscriptions_ += button.ButtonPressedEvent().AddListener([this] { OnPress(); });
  subscriptions_ += bundles_.BundleCachedSignal().AddListener([this](const std::string& bundle) {
    // A bundle that this game isn't waiting for erases nothing and raises nothing. For an unlocked
    // game that lacks a and c, the arrival of a raises "GameDownloadRequired" again, and that of c
    // raises "GameReady".
    if (std::erase(missingBundles_, bundle) > 0) SetState();
  });
  // After a login attempt, a finished download stops at "GameReady" and waits for a press.
  subscriptions_ += services_.Get<social::ISocialAuthFlowController>().LoginAttemptedSignal().AddListener(
      [this] { autoGoAfterDownload_ = false; });
  SetState();
}

void ElementGameCardController::SetEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  if (button_) button_->SetButtonEnabled(isEnabled);
}

void ElementGameCardController::SetState() {
  // Without this, a bundle cached midway would raise "GameDownloadRequired" in the middle of the
  // download.
  if (isDownloading_) return;
  const std::string& id = GetGame().id;
  // The lock comes before the bundles: a locked game is shown as locked even if nothing is left to
  // download.
  if (card_.IsUnlocked(id)) return card_.Raise(missingBundles_.empty() ? "GameReady" : "GameDownloadRequired");
  card_.Raise("GameLocked", [&](EventParams& params) { params.unlockLevel = card_.GetUnlockLevel(id); });
}

// The order of the checks is the order of precedence. During a download, a press does nothing as
// long as a bundle is missing.
void ElementGameCardController::OnPress() {
  if (!card_.IsUnlocked(GetGame().id)) return card_.Raise("GameLockPressed");
  if (missingBundles_.empty()) return Launch();
  if (!isDownloading_ && card_.RequireNetwork()) tasks_.Start(CoDownload());
}

void ElementGameCardController::Launch() {
  const auto& config = GetGame().eventAction;
  if (!config) return;
  // A game of the `LocalSlots` loader may start without a network; other games have to pass
  // `RequireNetwork` first.
  const bool playsOffline = config->systemType == EnumName(games::GameLoaderType::LocalSlots);
  if (!playsOffline && !card_.RequireNetwork()) return;
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  const std::string trigger = presets.GetActionFromPreset(sequencer::EventActionPreset::Games).GetLoggingName();
  const EventAction action = presets.CreateEventAction(*config)
                                 .WithTriggeringContext(std::make_shared<analytics::EventActionContext>(trigger))
                                 .WithOrigin(services_.Get<ISource<EventAction>>().Get());
  // Disabled before the action opens, so that a second press doesn't launch again. This also
  // clears the stored flag, so the button stays disabled until `SetEnabled(true)` is called.
  SetEnabled(false);
  card_.Raise("GameReadyPressed");
  card_.Open(action);
}

Task<> ElementGameCardController::CoDownload() {
  isDownloading_ = true;
  card_.Raise("GameDownloadStarted");
  OnProgress(0);
  // The download goes on when the card is destroyed; this listener doesn't.
  const auto progress = std::make_shared<Signal<int>>();
  // The callback below shares ownership of the signal, so it still has a valid object to dispatch
  // to when this coroutine is gone.
  const Subscription listener = progress->AddListener([this](int percent) { OnProgress(percent); });
  const bool isSuccess = co_await bundles_.CoDownloadBundles(
      GetRequiredBundles(), {.priority = config::AssetBundleLoadPriority::GameDownload,
                             .loadAfterDownload = false,
                             .bypassLoadQueue = true,
                             .onProgress = [progress](int percent) { progress->Dispatch(percent); }});
  isDownloading_ = false;
  // Success stands for the whole list, whether or not the cached signal has come for each bundle.
  // With a bundle left over, `OnPress` below would start another download instead of the game.
  if (isSuccess) missingBundles_.clear();
  card_.Raise(isSuccess ? "GameDownloadSuccess" : "GameDownloadFail");
  card_.Raise(isSuccess ? "GameReady" : "GameDownloadRequired");
  // Going through `OnPress` instead of `Launch` checks the lock once more.
  if (isSuccess && autoGoAfterDownload_) OnPress();
}

void ElementGameCardController::OnProgress(int percent) {
  if (percentText_) return ui::SetLabelText(percentText_.Get(), fmt::format("{}%", percent));
  card_.Raise("GameDownloadProgress",
              [=](EventParams& params) { params.progressPercent = static_cast<float>(percent); });
}

Task<> ElementGameCardController::CoInitProgressives(Ref<GameObject> parent) {
  if (!games_.IsSet()) co_return;
  auto& jackpots = services_.Get<jackpots::ProgressivesMetaModel>();
  const auto widgets =
      co_await jackpots.CoGetLobbyWidgetInstances(jackpots.GetProgressiveIdForVelkorGame(GetGame().id));
  for (const Ref<GameObject>& widget : widgets) {
    if (!widget) continue;
    // The parent may have been destroyed while the widgets were loading. They would be left over
    // without an owner, so they are destroyed as well.
    if (!parent) {
      widget->Destroy();
      continue;
    }
    widget->SetParent(parent.Get(), false);
    widget->SetLayerRecursively(parent->Layer());
    // Activated last, when the widget already has its parent and layer.
    widget->SetActive(true);
  }
}

}  // namespace velkor::lobby
