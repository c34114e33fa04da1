/*
 * Creates the main view and the background, and keeps the loading screens that cover changes
 * between views. StartSystemLoader picks a loader by type; Replace and StartMenuLoader put new
 * ones last in loaders_, and Start hooks the completion so that a finished loader leaves the list.
 * EndLoader asks the last one to go. isEnding_ speaks of that last one alone: while it is set, the
 * next start adds a new loader and leaves the old one to finish.
 */
#include "ui/transitions/view_manager.h"

#include "config/localizer.h"
#include "engine/device/device.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"
#include "sequencer/routing/event_action.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/transitions/configured_transition.h"
#include "ui/transitions/view_loader.h"
#include "ui/viewport/viewport_manager.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace velkor::ui {
namespace {

/// Covers nothing and is ready at once: the earlier loading screen stays until then.
class EmptyTransition final : public ITransition {
 public:
  void StartTransition(Callbacks callbacks) override {
    // Stored first, as either callback below may already end this transition.
    completion_ = std::move(callbacks.completion);
    if (callbacks.readyToLoad) callbacks.readyToLoad();
    if (callbacks.waitingForLoad) callbacks.waitingForLoad();
  }
  void EndTransition() override {
    if (completion_) completion_();
  }

 private:
  std::function<void()> completion_;
};

}  // namespace

ViewManager::ViewManager(CoroutineRunner& runner, Dependencies services, Scene& scene, Resources& resources,
                         ConfigManager& config, config::Localizer& texts, Device& device, ViewportManager& viewport,
                         Lazy<IMainController> main, Lazy<IMainView> mainView, Named<Logger, "VIEW"> log)
    : runner_(runner),
      services_(services),
      scene_(scene),
      resources_(resources),
      config_(config),
      texts_(texts),
      device_(device),
      viewport_(viewport),
      main_(main),
      mainView_(mainView),
      log_(log) {}

ViewManager::~ViewManager() = default;

void ViewManager::LoadFirstView() {
  if (viewport_.GetDepthAnchor("ViewAnchor")->Find("MainView")) return;  // a boot that failed begins anew
  GameObject& view = scene_.Create("MainView", &viewport_.Viewport());
  // Hidden while it is set up and attached; showing it is the last step.
  view.SetActive(false);
  mainView_->Init(view);
  viewport_.AttachGameObjectToDepthAnchor(view, {}, "ViewAnchor");
  CreateBackground();
  log_.Debug("Time Since Startup {} Opening: {}", scene_.Clock().RealTime(), "Main");
  view.SetActive(true);
}

GameObject* ViewManager::SubviewObject() const {
  ISubViewController* subView = main_->GetSubview();
  return subView ? &subView->Object() : nullptr;
}

void ViewManager::CreateBackground() {
  // DestroyBackground doesn't reset background_, so this relies on the Ref testing false once its
  // object is gone.
  if (background_) return;
  const Shared<Template> original = resources_.Load<Template>(config_.Config().edition.menuBackground);
  if (!original) return;
  background_ = scene_.Instantiate(*original, viewport_.GetDepthAnchor("BackgroundAnchor"));
}

void ViewManager::DestroyBackground() {
  if (background_) background_->Destroy();
}

void ViewManager::StartSystemLoader(const sequencer::TransitionData& transition, LoaderCallbacks callbacks) {
  switch (transition.type) {
    case sequencer::TransitionType::None:
      return Replace(std::make_unique<EmptyTransition>(), std::move(callbacks));
    case sequencer::TransitionType::Menu:
      return StartMenuLoader(std::move(callbacks));
    case sequencer::TransitionType::Configurable:
      return Replace(std::make_unique<ConfiguredTransition>(services_, transition), std::move(callbacks));
  }
  // Reached when type holds none of the values above.
  throw std::out_of_range(fmt::format("No loading screen is of type {}.", static_cast<int>(transition.type)));
}

/// Where everything is on the device, the lobby comes before it does.
void ViewManager::ShowStartingLoader() {
  constexpr double kStartDelay = 1;
  StartMenuLoader({.readyToLoad = {}, .waitingForLoad = {}, .completion = {}, .minStartDelay = kStartDelay});
}

/// The earlier loading screen stays until this one covers the screen.
void ViewManager::Replace(std::unique_ptr<ITransition> loader, LoaderCallbacks callbacks) {
  // Read before the new loader becomes the last. A loader that is ending has had its EndTransition
  // already and isn't given a second one.
  ITransition* earlier = loaders_.empty() || isEnding_ ? nullptr : loaders_.back().get();
  callbacks.readyToLoad = [ready = std::move(callbacks.readyToLoad), earlier] {
    if (ready) ready();
    if (earlier) earlier->EndTransition();
  };
  isEnding_ = false;
  Start(*loaders_.emplace_back(std::move(loader)), std::move(callbacks));
}

void ViewManager::StartMenuLoader(LoaderCallbacks callbacks) {
  // A loader that is present and not ending is started again with the new callbacks, whatever its
  // type; a running MenuTransition then answers at once.
  if (loaders_.empty() || isEnding_) {
    loaders_.push_back(std::make_unique<ViewLoader>(*viewport_.GetDepthAnchor("ViewAnchor"), resources_,
                                                    config_.Config().edition, texts_.CurrentLanguageCode()));
    isEnding_ = false;
  }
  Start(*loaders_.back(), std::move(callbacks));
}

void ViewManager::Start(ITransition& loader, LoaderCallbacks callbacks) {
  // Finds the loader by its address, which stays the same when the vector moves its pointers. The
  // loader is off the list before the caller's completion runs, so that one can start another.
  callbacks.completion = [this, &loader, completion = std::move(callbacks.completion)] {
    const auto own = std::ranges::find(loaders_, &loader, &std::unique_ptr<ITransition>::get);
    // Completion is called from within the loader, and EmptyTransition even stores this lambda, so
    // destroying the loader here would pull both away in mid-call.
    runner_.Loop().FreeLater(std::move(*own));  // it is still running
    loaders_.erase(own);
    if (completion) completion();
  };
  loader.StartTransition(std::move(callbacks));
}

void ViewManager::EndLoader() {
  // The exchange makes a second call do nothing until a new loader resets the flag. With no loader
  // the flag stays as it was.
  if (loaders_.empty() || std::exchange(isEnding_, true)) return;
  loaders_.back()->EndTransition();
}

std::vector<std::string> ViewManager::GetTransitionActiveBundleDependencies() const {
  return loaders_.empty() ? std::vector<std::string>() : loaders_.back()->GetActiveBundleDependencies();
}

void ViewManager::SetScreenSleepMode(bool cannotSleep) { device_.KeepAwake(cannotSleep); }

}  // namespace velkor::ui
