#pragma once

#include "engine/scene/component.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/forward.h"

#include <vector>

namespace velkor::sequencer {

/// Lets actions fade all renderers of its object and its descendants. It starts half transparent unless its alpha was
/// set before. Renderers that are added later aren't faded.
class MaterialExtractModule final : public Component, public IAlphaModifiable {
 public:
  float Alpha() const override { return alpha_; }
  void SetAlpha(float alpha) override;

  void OnFirstFrame() override {
    if (renderers_.empty()) SetAlpha(0.5f);
  }

 private:
  float alpha_ = 0;
  std::vector<Ref<Renderer>> renderers_;
};

}  // namespace velkor::sequencer
