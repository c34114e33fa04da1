/*
 * Reads and writes the alpha of the one component that an object shows itself with. Both
 * directions look for a sprite first, then a text, then another component with an opacity, so a
 * fade writes to the same component that it read its start from.
 */
#include "sequencer/actions/opacity.h"

#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"

namespace velkor::sequencer {

namespace {

void SetAlphaOf(auto& renderer, float alpha) {
  Color color = renderer.GetColor();
  color.a = alpha;
  renderer.SetColor(color);
}

}  // namespace

float OpacityOf(const GameObject& object) {
  if (const auto* sprite = object.GetComponent<SpriteRenderer>()) return sprite->GetColor().a;
  if (const auto* text = object.GetComponent<Text>()) return text->GetColor().a;
  const auto* other = object.GetComponent<IAlphaModifiable>();
  return other ? other->Alpha() : 0;
}

void SetOpacity(const GameObject& object, float alpha) {
  if (auto* sprite = object.GetComponent<SpriteRenderer>()) return SetAlphaOf(*sprite, alpha);
  if (auto* text = object.GetComponent<Text>()) return SetAlphaOf(*text, alpha);
  if (auto* other = object.GetComponent<IAlphaModifiable>()) other->SetAlpha(alpha);
}

void AddFade(Tween& tween, const GameObject& object, float alpha) {
  // The start is read once, here. The callback keeps a reference to the object, so the object must
  // live as long as the tween calls it.
  tween.Value(OpacityOf(object), alpha, [&object](float now) { SetOpacity(object, now); });
}

}  // namespace velkor::sequencer
