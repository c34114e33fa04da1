/*
 * Provides what the slider cards share: the locked look, the switch between front and back, adding
 * sprites, and the flip. The lock state is kept in a field, so a sprite added after SetLocked gets
 * the same tint. New objects take their layer and draw order from the placeholder below "Top".
 */
#include "lobby/menu_cards/menu_card.h"

#include "engine/animation/tween.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

namespace {

constexpr Color kColorLocked{0.6f, 0.6f, 0.6f, 1};
constexpr float kSlowestAnimatedTimeScale = 0.25f;

}  // namespace

void Describe(Fields& f, MenuCardData& data) {
  f("ForegroundTexture", data.foreground.texture)("ForegroundPosition", data.foreground.position);
  f("ForegroundScale", data.foreground.scale)("BackgroundTexture", data.background.texture);
  f("BackgroundPosition", data.background.position)("BackgroundScale", data.background.scale);
}

// Adding to the orders keeps the renderers' sequence among themselves: 0 and 2 raised by 5 become
// 5 and 7. A second call raises them again.
void SetSortingLayer(const GameObject& object, SortingLayer layer, int addedOrder) {
  for (Renderer* renderer : object.GetComponentsInChildren<Renderer>(true)) {
    renderer->SetSortingLayer(layer);
    renderer->SetSortingOrder(renderer->SortingOrder() + addedOrder);
  }
}

void MenuCardV2::SetLocked(bool isLocked) {
  isLocked_ = isLocked;
  ui::ShowPart(Part("Locks"), isLocked);
  for (const char* path : {"Top/Foreground", "Top/Background", "Top/Overlay", "Top/Logo", "Bottom", "Reflection"}) {
    auto* sprite = ui::FindComponent<SpriteRenderer>(Object(), path);
    if (sprite) sprite->SetColor(isLocked ? kColorLocked : Color());
  }
}

void MenuCardV2::ShowBackface(bool isShown) {
  GameObject* backface = Part("Backface");
  if (!backface || backface->IsActive() == isShown) return;
  for (const Ref<GameObject>& part : std::exchange(hiddenFront_, {})) ui::ShowPart(part, true);
  if (isShown) {
    // Remembers only the children active now, so parts hidden for another reason, such as "Locks"
    // on an unlocked card, stay hidden when the front returns. The backface is still inactive here
    // and so isn't in the list.
    std::ranges::copy_if(Object().Children(), std::back_inserter(hiddenFront_), &GameObject::IsActive);
    for (const Ref<GameObject>& part : hiddenFront_) ui::ShowPart(part, false);
  }
  backface->SetActive(isShown);
}

SpriteRenderer* MenuCardV2::AddSprite(const std::string& name, const MenuCardData::Layer& layer, int order) {
  GameObject* top = Part("Top");
  if (!top || !layer.texture) return nullptr;
  if (GameObject* earlier = top->Find(name)) earlier->Destroy();
  GameObject& object = GetScene().Create(name, top);
  object.SetLocalPosition(layer.position);
  object.SetLocalScale(layer.scale);
  auto& sprite = object.AddComponent<SpriteRenderer>();
  sprite.SetSprite(layer.texture);
  sprite.SetColor(isLocked_ ? kColorLocked : Color());
  // Comes after the sprite is added, because Adopt sorts only the renderers it finds.
  Adopt(object, *top, order);
  return &sprite;
}

void MenuCardV2::Adopt(GameObject& object, GameObject& parent, int order) const {
  object.SetParent(&parent, false);
  object.SetLayerRecursively(parent.Layer());
  const auto* placeholder = ui::FindComponent<Renderer>(Object(), "Top/DefaultSprite");
  // With the placeholder at order 10 and `order` 1, a renderer at 0 ends up at 11. Without a
  // placeholder the sorting stays as it was.
  if (placeholder) SetSortingLayer(object, placeholder->GetSortingLayer(), placeholder->SortingOrder() + order);
}

/// It turns rather than scales, because the slider and the button own the card's scale.
Task<> MenuCardV2::CoFlip(std::function<void()> swap, float halfDuration) {
  if (GetScene().Clock().TimeScale() < kSlowestAnimatedTimeScale) co_return swap();
  // At 89 degrees only about 2 percent of the width is left to see, which hides the swap.
  co_await Tween(Object(), halfDuration, Ease::SineIn).RotateTo({0, 89, 0});
  swap();
  co_await Tween(Object(), halfDuration, Ease::SineInOut).RotateTo({});
}

}  // namespace velkor::lobby
