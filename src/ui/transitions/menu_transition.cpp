/*
 * Plays a loading screen as a coroutine. StartTransition stores the caller's callbacks and starts
 * CoPlay, which answers readyToLoad, waits out the start delay, animates in, answers
 * waitingForLoad and idles until EndTransition raises isEnding_; then it animates out and answers
 * completion. Meanwhile signals refresh the status line, the bar and the version line. isPlaying_
 * and isEnding_ are raised but not lowered again, so an instance plays once.
 */
#include "ui/transitions/menu_transition.h"

#include "base/text/text.h"
#include "base/time/clock.h"
#include "config/assets/asset_manifest_model.h"
#include "config/localizer.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "network/account/device_profile.h"
#include "network/session_controller.h"
#include "ui/transitions/loading_bar.h"

#include <string_view>
#include <utility>

namespace velkor::ui {
namespace {

constexpr float kAnimationSeconds = 1.5;
constexpr std::string_view kEllipsis = " . . .";

// Empties the member before the call, so that a callback runs at most once, even if it starts or
// ends the transition again. The local keeps the function alive while it runs.
void Answer(std::function<void()>& callback) {
  if (const auto once = std::exchange(callback, nullptr)) once();
}

}  // namespace

void MenuTransition::Inject(ConfigManager& config, config::Localizer& texts, LoadingProgressModel& progress,
                            EventManager& events, const config::AssetManifestModel& content,
                            const network::DeviceProfile& device, const network::SessionController& session) {
  config_ = &config;
  texts_ = &texts;
  progress_ = &progress;
  events_ = &events;
  content_ = &content;
  device_ = &device;
  session_ = &session;
}

void MenuTransition::SetLogo(GameObject& logo) {
  if (logo_) logo_->SetActive(false);
  logo_ = logo;
}

void MenuTransition::OnCreated() {
  Object().SetLocalScale({});  // until it comes
  ShowStatus("META/LOADING");
  ShowInfo();
  Keep(events_->playerProgressUpdatedSignal.AddListener([this] { ShowInfo(); }));
  Keep(events_->assetManifestUpdatedSignal.AddListener([this] { ShowInfo(); }));
}

void MenuTransition::OnFirstFrame() {
  Keep(progress_->BootstrapSignal().AddListener([this](const std::string& textKey, float percentage) {
    ShowStatus(textKey);
    if (bar_) bar_->RollUpProgress(percentage);
  }));
}

void MenuTransition::ShowStatus(const std::string& textKey) {
  texts_->SetLocalizeComponentAndKey(status_->Object(), textKey);
  const Vector3 middle = status_->Object().LocalPosition();
  // Has to follow the new text, as the offset is half its measured width: a status centred at x =
  // 100 and 80 wide puts the ellipsis at 140.
  ellipsis_->Object().SetLocalPosition({middle.x + status_->TextSize().x / 2, middle.y, middle.z});
}

/// Players quote this line to customer support.
void MenuTransition::ShowInfo() {
  const std::string version = device_->ClientVersion() + device_->ClientEnvironment();  // may end with a blank
  const std::string& code = session_->Session().accountSupportCode;  // empty before the first session
  texts_->SetLocalizeComponentAndKey(info_->Object(),
                                     code.empty() ? "META/LOADING_VERSION_ALONE" : "META/LOADING_VERSION",
                                     {std::string(Trim(version)), code, content_->ContentKey()});
}

// The new set replaces the old one, whose unanswered callbacks are dropped. On a running screen,
// completion still waits for the end.
void MenuTransition::StartTransition(Callbacks callbacks) {
  callbacks_ = std::move(callbacks);
  if (!isPlaying_) {
    StartTask(CoPlay());
  } else {
    Answer(callbacks_.readyToLoad);
    Answer(callbacks_.waitingForLoad);
  }
}

void MenuTransition::EndTransition() {
  isEnding_ = true;
  if (isPlaying_) return;
  Answer(callbacks_.readyToLoad);
  Answer(callbacks_.completion);
}

Task<> MenuTransition::CoPlay() {
  // Raised before the first callback, so that an EndTransition called from readyToLoad leaves
  // completion to this coroutine instead of answering it at once.
  isPlaying_ = true;
  Answer(callbacks_.readyToLoad);
  const FrameClock& clock = GetScene().Clock();
  const double comesAt = clock.RealTime() + callbacks_.minStartDelay;
  co_await Until([this, &clock, comesAt] { return isEnding_ || clock.RealTime() >= comesAt; });
  // Ended within the delay: the object still has scale zero, so there is nothing to animate out.
  // With a delay of 1 from time 10, that is an end before 11.
  if (isEnding_) co_return Answer(callbacks_.completion);
  Object().SetLocalScale({1, 1, 1});
  co_await CoAnimate(true);
  Answer(callbacks_.waitingForLoad);
  const TaskHandle ellipsis = StartTask(CoMoveEllipsis());
  co_await Until([this] { return isEnding_; });
  // Stopped first, or the loop could overwrite the full ellipsis set below.
  ellipsis.Stop();
  ellipsis_->SetText(std::string(kEllipsis));
  co_await NextFrame();
  co_await CoAnimate(false);
  Answer(callbacks_.completion);
}

Task<> MenuTransition::CoAnimate(bool isComing) {
  const float seconds = config_->Config().MasterAnimationTuner(kAnimationSeconds);
  if (auto* animator = GetComponent<Animator>()) {
    animator->SetBool("LoadingIn", isComing);
    animator->SetBool("LoadingOut", !isComing);
  }
  if (logo_ && isComing) {
    logo_->SetLocalScale({});
    Tween(*logo_, seconds, Ease::BackOut).ScaleTo(1).Start();
  } else if (logo_) {
    if (auto* animator = logo_->GetComponent<Animator>()) animator->SetBool("FadeOut", true);
    // Takes two thirds of the wait below, so the logo is gone before the coroutine goes on: 1 of
    // 1.5 seconds if the tuner leaves the constant as it is.
    Tween(*logo_, seconds * 2 / 3, Ease::BackIn).ScaleTo(0).Start();
  }
  if (seconds > 0) co_await Seconds(seconds);
}

Task<> MenuTransition::CoMoveEllipsis() {
  for (size_t dots = 0;; ++dots) {
    // Two characters per step: dots % 4 of 0, 1, 2 and 3 shows no dot, one, two and three, over
    // and over until CoPlay stops the task.
    ellipsis_->SetText(std::string(kEllipsis.substr(0, 2 * (dots % 4))));
    co_await Seconds(0.5);
  }
}

void Describe(Fields& f, MenuTransition& transition) {
  f("Status", transition.status_)("Ellipsis", transition.ellipsis_)("Info", transition.info_);
  f("Logo", transition.logo_)("LoadingBar", transition.bar_);
}

}  // namespace velkor::ui
