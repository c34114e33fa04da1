#pragma once

#include "engine/scene/component.h"

#include <vector>

namespace velkor::ui {

/// Base of controllers that spawn effect objects and remove them all at once.
class EffectsControllerBase {
 public:
  virtual ~EffectsControllerBase() = default;
  /// Null is ignored.
  void AddObjToClearList(GameObject* object);
  virtual void ClearEffects();

 private:
  std::vector<Ref<GameObject>> objectClearList_;
};

/// Makes the particle system on its object ignore the time scale.
class UnpausableEffect final : public Component {
 public:
  static void MakeUnpausable(GameObject& object) { object.GetOrAddComponent<UnpausableEffect>(); }
  void OnCreated() override;
};

/// Destroys its object after a life time: in real time if it has an `UnpausableEffect`, otherwise in game time.
class EffectsControllerScriptBase : public Component {
 public:
  void OnFirstFrame() override { startTime_ = Now(); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, EffectsControllerScriptBase& script);
  double Now() const;

  float lifeTime_ = 15;  // 0 or less: forever
  double startTime_ = 0;
};

/// Destroys its object after a life time in game time, which goes on in real time while the game is paused.
class AutoDestroyedUnpauseableEffect final : public Component {
 public:
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, AutoDestroyedUnpauseableEffect& effect);
  float lifetime_ = 15, elapsed_ = 0;
};

}  // namespace velkor::ui
