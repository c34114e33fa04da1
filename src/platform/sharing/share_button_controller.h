#pragma once

#include "engine/scene/component.h"
#include "platform/forward.h"

namespace velkor::platform {

/// A screen's share button, which is its child "Share". It is visible as its template says until a setter is called.
class ShareButtonController final : public Component {
 public:
  void Inject(sequencer::IActionRouter& router, ui::SoundManager& sounds);
  void OnFirstFrame() override;

  bool AllowShowFromConfig() const { return allowShowFromConfig_; }
  void SetAllowShowFromConfig(bool isAllowed);
  /// False while the quest widget takes its place.
  void SetAllowShowFromQuestWidget(bool isAllowed);

 private:
  void UpdateVisibility() const;

  sequencer::IActionRouter* router_ = nullptr;
  ui::SoundManager* sounds_ = nullptr;
  bool allowShowFromConfig_ = false, allowShowFromQuestWidget_ = true;
};

}  // namespace velkor::platform
