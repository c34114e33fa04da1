#pragma once

#include "ui/forward.h"

#include <functional>
#include <string>
#include <vector>

namespace velkor::ui {

/// The frame around sub views: the HUD, the common background and the loading screens.
class IViewManager {
 public:
  virtual ~IViewManager() = default;
  virtual void LoadFirstView() = 0;
  /// The present sub view's object; null when there is none.
  virtual GameObject* SubviewObject() const = 0;
  virtual void CreateBackground() = 0;
  virtual void DestroyBackground() = 0;

  /// What a loading screen reports.
  struct LoaderCallbacks {
    std::function<void()> readyToLoad;     // it covers the screen
    std::function<void()> waitingForLoad;  // its opening animation is over
    std::function<void()> completion;      // it has gone again
    double minStartDelay = 0;              // seconds before it comes; it never does if it is ended earlier
  };
  virtual void StartSystemLoader(const sequencer::TransitionData& transition, LoaderCallbacks callbacks) = 0;
  virtual void ShowStartingLoader() = 0;
  virtual void EndLoader() = 0;
  /// The bundles that the present loading screen needs.
  virtual std::vector<std::string> GetTransitionActiveBundleDependencies() const = 0;

  virtual void SetScreenSleepMode(bool cannotSleep) = 0;
  virtual bool ArrivedAtLobbyOnce() const = 0;
  virtual void SetArrivedAtLobbyOnce(bool hasArrived) = 0;
};

}  // namespace velkor::ui
