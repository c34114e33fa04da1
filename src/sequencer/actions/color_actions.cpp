/*
 * Registers two colour tweens and an instant setter for a sprite's colour. Both tweens derive from
 * ColorAction, which keeps the parameters, passes the duration on to TweenAction and finds the
 * components; the derived classes add one tween per component in AddTweens. ColorTo handles
 * sprites and texts, the other two actions only sprites.
 */
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/tween_action.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

struct ColorTweenProperties {
  // ColorFrom reads only targetValue, as the colour to come from, and ignores startValue.
  std::optional<Color> startValue, targetValue;
  Ease easeType = Ease::Linear;
};
void Describe(Fields& f, ColorTweenProperties& p) {
  f("StartValue", p.startValue)("TargetValue", p.targetValue)("EaseType", p.easeType);
}

struct ColorParams : TargetsParams {
  bool isRecursive = false;
  float duration = 0;  // in milliseconds
  ColorTweenProperties color;
};
void Describe(Fields& f, ColorParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("IsRecursive", p.isRecursive)("Duration", p.duration)("ColorProperty", p.color);
}

class ColorAction : public TweenAction {
 protected:
  // The base is initialized before params_, so the duration is read before the parameters are
  // moved away.
  ColorAction(ColorParams params, CoroutineRunner& runner)
      : TweenAction(runner, params.duration), params_(std::move(params)) {}

  template <class T>
  std::vector<T*> Find(const GameObject& object) const {
    // Returns an empty list when nothing is found, so a tween action passes over such a target
    // without an error.
    if (params_.isRecursive) return object.GetComponentsInChildren<T>();
    T* own = object.GetComponent<T>();
    return own ? std::vector{own} : std::vector<T*>();
  }

  const ColorParams params_;
};

class ColorToAction final : public ColorAction {
 public:
  INJECT(ColorToAction(ColorParams params, CoroutineRunner& runner)) : ColorAction(std::move(params), runner) {}

 private:
  void AddTweens() override {
    for (const TargetGameObject& target : params_.targets) {
      const GameObject& object = target.Get();
      const std::vector<SpriteRenderer*> sprites = Find<SpriteRenderer>(object);
      for (SpriteRenderer* sprite : sprites) Add(*sprite);
      // Without isRecursive, a sprite on the target takes precedence and a text beside it keeps
      // its colour. With isRecursive, both kinds are tweened.
      if (!sprites.empty() && !params_.isRecursive) continue;
      for (Text* text : Find<Text>(object)) Add(*text);
    }
  }
  void Add(auto& renderer) {
    Tween& tween = AddTween(renderer.Object(), TweenedValue::Color, params_.color.easeType);
    // Applied directly, not by the tween. With a start value but no target value, the renderer
    // just takes on the start colour.
    if (params_.color.startValue) renderer.SetColor(*params_.color.startValue);
    if (params_.color.targetValue) tween.ColorTo(renderer, *params_.color.targetValue);
  }
};

/// Tweens sprites from the given colour to their current one.
class ColorFromAction final : public ColorAction {
 public:
  INJECT(ColorFromAction(ColorParams params, CoroutineRunner& runner)) : ColorAction(std::move(params), runner) {}

 private:
  void AddTweens() override {
    if (!params_.color.targetValue) return;
    for (const TargetGameObject& target : params_.targets) {
      for (SpriteRenderer* sprite : Find<SpriteRenderer>(target.Get())) {
        // ColorTo describes the way from the current colour to the given one, and SwapEnds turns
        // it round. For a white sprite and a red targetValue, white to red becomes red to white.
        AddReturningTween(sprite->Object(), TweenedValue::Color, params_.color.easeType)
            .ColorTo(*sprite, *params_.color.targetValue)
            .SwapEnds();
      }
    }
  }
};

struct SetSpriteColorParams : TargetsParams {
  // All zero, alpha included, so an action that names no colour makes the sprite transparent.
  Color color{0, 0, 0, 0};
};
void Describe(Fields& f, SetSpriteColorParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Color", p.color);
}

/// Ignores all targets but the first.
void SetSpriteColor(const SetSpriteColorParams& p) {
  // An empty target list is no error, but a first target without a sprite is.
  if (p.targets.empty()) return;
  auto* sprite = p.targets[0].Get().GetComponent<SpriteRenderer>();
  if (!sprite) {
    throw InvalidMethodParamsException(
        fmt::format("Could not execute SetSpriteColor because '{}' is not a SpriteRenderer.", p.targets[0].Path()));
  }
  sprite->SetColor(p.color);
}

}  // namespace

void AddColorActions(EventSequencerActionMap& actions) {
  actions.Add<ColorToAction>("ColorTo");
  actions.Add<ColorFromAction>("ColorFrom");
  actions.AddInstant("SetSpriteColor", &SetSpriteColor);
}

}  // namespace velkor::sequencer
