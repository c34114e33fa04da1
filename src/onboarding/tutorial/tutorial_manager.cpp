/*
 * Decides when tutorials start and leaves playing them to the runner. Screen signals hold shrouds
 * back during loading and then trigger a check for the opened screen, while other callers ask for
 * particular events, which pass through Run. Flags, the last hinted experience and stored
 * preferences keep tutorials from repeating. Until CoLoad has finished there is no config, and
 * requests do nothing.
 */
#include "onboarding/tutorial/tutorial_manager.h"

#include "base/log/log.h"
#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"
#include "player/player_progress_manager.h"
#include "ui/navigation/i_main_controller.h"

#include <utility>

namespace velkor::onboarding {

TutorialManager::TutorialManager(Dependencies services)
    : services_(services),
      prefs_(services.Get<PlayerPrefs>()),
      progress_(services.Get<player::PlayerProgressManager>()),
      log_(Logger::Get("TUTORIAL")),
      targets_(services),
      shrouds_(services, *this),
      runner_(services, *this, shrouds_) {
  auto& events = services.Get<EventManager>();
  subscriptions_ += events.subViewLoadSignal.AddListener([this] { shrouds_.SetScreenLoading(true); });
  subscriptions_ += events.subViewOpenedSignal.AddListener([this](ui::ISubViewController&) { OnScreenOpened(); });
}

Task<> TutorialManager::CoLoad() {
  config_ =
      co_await services_.Get<config::ConfigsMap>().GetYendraConfig<TutorialConfig>(config::ConfigKeys::TutorialMeta);
}

void TutorialManager::OnScreenOpened() {
  // Comes before the early returns, or shrouds would go on waiting on a screen without a current
  // action.
  shrouds_.SetScreenLoading(false);
  const sequencer::EventAction* current = services_.Get<ui::IMainController>().GetCurrentAction();
  if (!current) return;
  const sequencer::EventAction screen = *current;  // an event may change the screen
  log_.Info("CheckTutorialStates currentAction: {}", screen.ToString());
  if (config_ && !screen.systemType.empty()) CheckTutorialStates(screen);
}

bool TutorialManager::IsPlayerNew() const { return PlayerIsLevelOne() && progress_.ExperienceBalance() == 0; }

bool TutorialManager::PlayerIsLevelOne() const { return progress_.CurrentLevel() < 2; }

// True once for each experience value at level one. After a hint at 0, another call at 0 gives
// false, and a call at 10 gives true again. From level two on, the stored value isn't touched.
bool TutorialManager::TakeSpinHint() {
  const Decimal experience = progress_.ExperienceBalance();
  return PlayerIsLevelOne() && std::exchange(hintedAt_, experience) != experience;
}

bool TutorialManager::IsSignedIn() const { return services_.Get<network::ISignInFlow>().IsLoggedIn(); }

void TutorialManager::ShowTutorialIfNeeded() {
  if (std::exchange(shouldShowBetlineTutorial_, false)) Run("ShroudMaxBetButton");
}

void TutorialManager::DoSlotsIntroTutorial() {
  // The level is tested first, so a call at a higher level doesn't use up the flag.
  if (PlayerIsLevelOne() && !std::exchange(isTutorialSlotIntroDone_, true)) Run("ShroudSpinButton");
}

void TutorialManager::Run(std::string_view tutorialEventId, TutorialContext context) {
  if (!config_) return;
  const TutorialEventConfig* event = config_->events.Find(tutorialEventId);
  // The runner gets its own share of the config, which keeps the event valid while it plays.
  event ? runner_.Run(config_, *event, std::move(context)) : OnMissingEvent(tutorialEventId);
}

// Needs a loaded config. An empty system type would match the events that have none, which is why
// OnScreenOpened stops at such a screen.
std::vector<std::string> TutorialManager::GetEventsOf(const sequencer::EventAction& screen) const {
  std::vector<std::string> names;
  for (const auto& [id, event] : config_->events) {
    if (event.systemType == screen.systemType) names.push_back(event.name);
  }
  return names;
}

// Handles flags of either sense. With a shownValue of 1, a missing key reads as 0, which is due; 1
// is stored, and the next call gives false. With 0, a missing key reads as 1 and 0 is stored.
bool TutorialManager::TakeFirstTime(std::string_view key, int shownValue) {
  const int dueValue = 1 - shownValue;
  if (prefs_.GetInt(key, dueValue) != dueValue) return false;
  prefs_.SetInt(key, shownValue);
  prefs_.Save();
  return true;
}

}  // namespace velkor::onboarding
