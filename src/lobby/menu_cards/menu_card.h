#pragma once

#include "base/color.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

/// The art of a card. It is the root component of a template in the card's bundle.
struct MenuCardData : Component {
  struct Layer {
    Shared<Sprite> texture;
    Vector3 position, scale{1, 1, 1};
  };
  Layer foreground, background;
};
void Describe(Fields& f, MenuCardData& data);

/// Moves every renderer at and below the object to that layer, and raises its order.
void SetSortingLayer(const GameObject& object, SortingLayer layer, int addedOrder = 0);

/// Base of the cards of card sliders. All children are optional: "Top" with "Foreground", "Background", "Overlay" and
/// the placeholder "DefaultSprite"; "Bottom", "Reflection", "Locks" and "Backface".
class MenuCardV2 : public Component {
 public:
  using Dependencies = Uses<>;

  void Inject(Dependencies services) { services_ = services; }

  /// Greys the art and shows "Locks".
  void SetLocked(bool isLocked);
  bool IsLocked() const { return isLocked_; }
  /// Hides everything but "Backface", while the card is seen from behind.
  void ShowBackface(bool isShown);

  void OnCreated() override { SetLocked(false); }

 protected:
  GameObject* Part(std::string_view path) const { return Object().Find(path); }
  /// A sprite below "Top", so many places in front of the placeholder. It replaces a child of that name. Null without a
  /// texture.
  SpriteRenderer* AddSprite(const std::string& name, const MenuCardData::Layer& layer, int order);
  /// Moves an object into the card, so many places in front of the placeholder.
  void Adopt(GameObject& object, GameObject& parent, int order) const;
  /// Turns the card edge-on, calls `swap`, and turns it back. While game time is slow, it only calls `swap`.
  Task<> CoFlip(std::function<void()> swap, float halfDuration = 0.125f);

 private:
  Dependencies services_;
  bool isLocked_ = false;
  std::vector<Ref<GameObject>> hiddenFront_;
};

}  // namespace velkor::lobby
