#pragma once

#include "base/async/task.h"
#include "engine/scene/ref.h"
#include "engine/templates/templates.h"
#include "onboarding/forward.h"
#include "onboarding/tutorial/tutorial_config.h"

#include <string_view>
#include <vector>

namespace velkor::onboarding {

/// A shroud step with its target and its templates. A template that failed to load is null, and is left out.
struct ShroudData {
  TutorialEventMappingConfig step;
  Ref<GameObject> target;
  Shared<Template> effectPrefab = {}, dialogPrefab = {};
  std::vector<Shared<Template>> maskPrefabs = {};  // one for each of the step's mask targets
};

/// The scene objects of one shroud: the dark overlay around the target, the effect, the callout and the mask targets.
/// They take no touches. Destroying it destroys those that still exist.
class Shroud {
 public:
  /// The target must have a parent. The overlay starts transparent.
  Shroud(const Template& prefab, const ShroudData& data);

  /// Every frame. What is anchored to the screen stays there, although the target moves when the screen is turned.
  void Update(bool isVisible) const;

  /// In real time.
  Task<> CoFade(float alpha, double seconds);
  /// Plays the callout's animator state "Close", if it has one.
  Task<> CoCloseCallout();

 private:
  void BuildOverlay(const Template& prefab, const TutorialEventMappingConfig& step, GameObject& target);
  void BuildAnchors(GameObject& parent);
  GameObject& AddToScreen(const Template& prefab, std::string_view anchor, Vector3 offset);
  GameObject& AddToTarget(const Template& prefab, GameObject& target, Vector3 position);
  GameObject& Own(GameObject& object);

  Ref<SpriteRenderer> circle_;
  Ref<ui::CameraNinePointAnchor> anchors_;
  Ref<GameObject> callout_;
  std::vector<Ref<GameObject>> objects_;
  Subscriptions ownedObjects_;
};

}  // namespace velkor::onboarding
