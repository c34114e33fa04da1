/*
 * Compares the picture of each symbol with the distance between neighbouring places on the reels.
 * The visible sprites of its template are gathered into one box, and what is too small, too large
 * or too far from the origin is reported. Symbols without a picture are collected on the way and
 * reported at the end.
 */
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/templates.h"
#include "tools/content/checked_slot.h"

using namespace velkor;

namespace {

void IncludeSprites(const GameObject& object, Bounds& drawn) {
  const auto* sprite = object.GetComponent<SpriteRenderer>();
  if (sprite && sprite->GetColor().a > 0) drawn.Include(sprite->WorldBounds());
  for (const GameObject* child : object.Children()) {
    // An inactive child is skipped with everything below it.
    if (child->IsActive()) IncludeSprites(*child, drawn);
  }
}

/// Something that isn't a sprite, such as a text.
bool HasOtherPicture(const GameObject& root) {
  const auto renderers = root.GetComponentsInChildren<Renderer>();
  return std::ranges::any_of(renderers,
                             [](const Renderer* renderer) { return !dynamic_cast<const SpriteRenderer*>(renderer); });
}

}  // namespace

void CheckSymbolPictures(const CheckedSlot& slot, const slots::BasicSlotsConfig& config) {
  constexpr float kLargest = 1.5f, kSmallest = 0.4f;
  if (config.reels.size() < 2) return;
  const Vector2 cell{std::abs(config.reels[1].zeroPosition.x - config.reels[0].zeroPosition.x),
                     std::abs(config.reels[0].symbolOffset.y)};
  if (cell.x == 0 || cell.y == 0) return;  // their own mistake
  std::vector<std::string> empty;
  for (const auto& [id, symbol] : config.slotsSymbols) {
    const auto original =
        symbol.prefab ? slot.content.resources.Load<Template>(symbol.prefab->asset) : Shared<Template>();
    if (!original) continue;
    Bounds drawn;
    IncludeSprites(original->Root(), drawn);
    if (drawn == Bounds()) {
      if (!HasOtherPicture(original->Root())) empty.push_back(id);
      continue;
    }
    const float width = drawn.Size().x / cell.x, height = drawn.Size().y / cell.y;
    // Twice the distance from the origin to the farthest edge, so that a picture off its centre
    // counts as larger: in a place 100 wide, one from -20 to 90 has a width of 1.1 but a reach of
    // 1.8, which is too much.
    const float reach =
        2 * std::max({drawn.high.x / cell.x, -drawn.low.x / cell.x, drawn.high.y / cell.y, -drawn.low.y / cell.y});
    // One long side is enough: 0.2 × 0.5 isn't too small.
    if (std::max(width, height) >= kSmallest && reach <= kLargest) continue;
    slot.AddInDocument(
        fmt::format("Symbols[{}]", id),
        fmt::format(
            "\"{}\" doesn't fit its place of {} × {} on the reels: it is drawn {:.0f} × {:.0f} around {:.0f}, {:.0f}",
            symbol.prefab->asset, cell.x, cell.y, drawn.Size().x, drawn.Size().y, drawn.Center().x, drawn.Center().y));
  }
  // If no symbol at all has a picture, nothing is said about any of them.
  const bool areDrawingsBuilt = empty.size() < config.slotsSymbols.Size();
  for (const std::string& id : areDrawingsBuilt ? empty : std::vector<std::string>()) {
    slot.AddInDocument(fmt::format("Symbols[{}]", id),
                       fmt::format("\"{}\" shows no picture", config.slotsSymbols.At(id).prefab->asset));
  }
}
