/*
 * Holds the state behind the views: the loaders, the background and whether the lobby has been
 * reached. Callers start a loader and later end it; it stays in loaders_ until its own completion
 * removes it. The main controller and main view come as Lazy handles, which the methods use and
 * the constructor merely stores.
 */
#pragma once

#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"
#include "ui/navigation/i_view_manager.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace velkor::ui {

// Incomplete here, so the destructor is defined in the .cpp, where unique_ptr can delete it.
class ITransition;

class ViewManager final : public IViewManager {
 public:
  using Dependencies = Uses<ConfiguredContexts, CoroutineRunner, ViewportManager>;

  INJECT(ViewManager(CoroutineRunner& runner, Dependencies services, Scene& scene, Resources& resources,
                     ConfigManager& config, config::Localizer& texts, Device& device, ViewportManager& viewport,
                     Lazy<IMainController> main, Lazy<IMainView> mainView, Named<Logger, "VIEW"> log));
  ~ViewManager() override;

  void LoadFirstView() override;
  GameObject* SubviewObject() const override;
  void CreateBackground() override;
  void DestroyBackground() override;

  void StartSystemLoader(const sequencer::TransitionData& transition, LoaderCallbacks callbacks) override;
  void ShowStartingLoader() override;
  void EndLoader() override;
  std::vector<std::string> GetTransitionActiveBundleDependencies() const override;

  void SetScreenSleepMode(bool cannotSleep) override;
  bool ArrivedAtLobbyOnce() const override { return hasArrivedAtLobby_; }
  void SetArrivedAtLobbyOnce(bool hasArrived) override { hasArrivedAtLobby_ = hasArrived; }

 private:
  void Replace(std::unique_ptr<ITransition> loader, LoaderCallbacks callbacks);
  void StartMenuLoader(LoaderCallbacks callbacks);
  void Start(ITransition& loader, LoaderCallbacks callbacks);

  CoroutineRunner& runner_;
  // Handed on to each ConfiguredTransition.
  Dependencies services_;
  Scene& scene_;
  Resources& resources_;
  ConfigManager& config_;
  config::Localizer& texts_;
  Device& device_;
  ViewportManager& viewport_;
  Lazy<IMainController> main_;
  Lazy<IMainView> mainView_;
  Logger& log_;
  Ref<GameObject> background_;
  // Held by pointer, so that a loader's address, by which its completion finds it, survives growth
  // of the vector.
  std::vector<std::unique_ptr<ITransition>>
      loaders_;            // the present one last, before it those that are on their way out
  bool isEnding_ = false;  // the present one
  // Stored and returned for callers; nothing in this class acts on it.
  bool hasArrivedAtLobby_ = false;
};

}  // namespace velkor::ui
