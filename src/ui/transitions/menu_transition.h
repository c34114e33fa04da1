#pragma once

#include "engine/scene/component.h"
#include "engine/text/text.h"
#include "ui/forward.h"
#include "ui/transitions/i_transition.h"

#include <functional>
#include <string>

namespace velkor::ui {

class LoadingBar;

/// The loading screen: what is being done, how far it has come, and which version of the game this is.
class MenuTransition final : public Component, public ITransition {
 public:
  void Inject(ConfigManager& config, config::Localizer& texts, LoadingProgressModel& progress, EventManager& events,
              const config::AssetManifestModel& content, const network::DeviceProfile& device,
              const network::SessionController& session);
  /// Shows this one, an object of the scene, in place of the screen's own.
  void SetLogo(GameObject& logo);

  /// On a screen that is up already, it only answers.
  void StartTransition(Callbacks callbacks) override;
  void EndTransition() override;

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, MenuTransition& transition);

  Task<> CoPlay();
  Task<> CoAnimate(bool isComing);
  Task<> CoMoveEllipsis();
  void ShowStatus(const std::string& textKey);
  void ShowInfo();

  ConfigManager* config_ = nullptr;
  config::Localizer* texts_ = nullptr;
  LoadingProgressModel* progress_ = nullptr;
  EventManager* events_ = nullptr;
  const config::AssetManifestModel* content_ = nullptr;
  const network::DeviceProfile* device_ = nullptr;
  const network::SessionController* session_ = nullptr;

  Ref<Text> status_, ellipsis_, info_;
  Ref<LoadingBar> bar_;
  Ref<GameObject> logo_;
  Callbacks callbacks_;
  bool isPlaying_ = false, isEnding_ = false;
};

}  // namespace velkor::ui
