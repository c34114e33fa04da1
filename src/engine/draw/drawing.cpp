/*
 * Draws the scene's cameras one after the other into a shared list, which then goes to the
 * graphics. For each view the renderers are sorted from back to front and filtered by layer, and
 * they add their shapes either directly or by way of `pieces_`, where clip rectangles cut them.
 * The array of renderers keeps its order between views, and each renderer knows its index in it,
 * so that it can leave without a search.
 */
#include "engine/draw/drawing.h"

#include "engine/draw/camera.h"
#include "engine/draw/graphics.h"
#include "engine/draw/renderer.h"
#include "engine/scene/scene.h"

namespace velkor {

Drawing::Drawing(Scene& scene) : frames_(scene.Frames().At(FrameStep::Draw).AddListener([this] { Draw(); })) {}

void Drawing::SetGraphics(Graphics* graphics) {
  graphics_ = graphics;
  list_ = DrawList(graphics ? graphics->TexturesPerCall() : DrawList::kMostTextures);
}

Screen Drawing::GetScreen() const { return graphics_ ? graphics_->GetScreen() : Screen(); }

std::vector<Camera*> Drawing::Cameras() {
  std::vector<Camera*> cameras;
  cameras_.ForEach([&cameras](Camera& camera) { cameras.push_back(&camera); });
  std::ranges::sort(cameras, {},
                    [](Camera* camera) { return std::pair(camera->Order(), camera->Object().CreationNumber()); });
  return cameras;
}

void Drawing::Add(Renderer& renderer) {
  renderer.index_ = static_cast<uint32_t>(renderers_.size());
  renderers_.push_back({.renderer = &renderer});
}

// Only empties the entry, since erasing it would shift those behind and make their indices wrong.
// The next `SortFor` closes the gap.
void Drawing::Remove(Renderer& renderer) { renderers_[renderer.index_].renderer = nullptr; }

void Drawing::ChangeClips(int count) {
  clips_ += count;
  ++clipVersion_;
}

void Drawing::Draw() {
  if (!graphics_) return;
  list_.Clear();
  for (Camera* camera : Cameras()) DrawView(*camera);
  graphics_->Draw(list_);
}

inline void Drawing::Entry::Update(Vector3 viewDirection) {
  layer = renderer->Object().Layer();
  const Renderer* whole = renderer->whole_.Get();
  if (!whole) whole = renderer;
  // Flipping the top bit lets signed numbers compare rightly as unsigned ones: -1 becomes
  // 0x7FFFFFFF and 0 becomes 0x80000000.
  const auto order = static_cast<uint32_t>(whole->order_) ^ 0x80000000u;
  const int queue = whole->material_ ? std::clamp(whole->material_->Queue(), 0, 0xFFFFFF) : Material::kDefaultQueue;
  // The layer has the top 8 bits, the order the next 32 and the queue the last 24, which is why
  // the queue is clamped to 0xFFFFFF.
  place.layerOrderQueue = static_cast<uint64_t>(whole->layer_) << 56 | static_cast<uint64_t>(order) << 24 | queue;
  // In steps of 1/64 unit, so that sums of the same places in another order count as the same depth.
  // Unlike `std::clamp`, these also turn what is no number into one.
  const float steps = std::fmin(std::fmax(Dot(whole->Object().Position(), viewDirection) * 64, -2e9f), 2e9f);
  // What is further away gets the smaller number and is drawn first: a depth of 2 is 128 steps and
  // gives 0x80000000 - 128. The limits of 2e9 keep the cast within an `int32_t`.
  const auto nearness = 0x80000000u - static_cast<uint32_t>(static_cast<int32_t>(steps + std::copysign(0.5f, steps)));
  place.depthAndAge = static_cast<uint64_t>(nearness) << 32 | whole->Object().CreationNumber();
  // The parts of one whole share both keys above, so this one orders them among themselves.
  place.part = renderer->place_;
}

bool Drawing::IsOver(Renderer& a, Renderer& b) {
  Entry over{.renderer = &a}, under{.renderer = &b};
  for (Entry* entry : {&over, &under}) entry->Update({0, 0, 1});
  return over.place > under.place;
}

void Drawing::SortFor(Vector3 viewDirection) {
  // Most have kept their order since last time: only those that haven't are sorted.
  strays_.clear();
  size_t kept = 0;
  for (Entry& entry : renderers_) {
    if (!entry.renderer) continue;
    entry.Update(viewDirection);
    // Compared with the last one kept: of the places 1, 5, 3, 6 only 3 becomes a stray.
    if (kept > 0 && entry.place < renderers_[kept - 1].place) {
      strays_.push_back(entry);
    } else {
      entry.renderer->index_ = static_cast<uint32_t>(kept);
      // `kept` never runs ahead of the entry being read, so this overwrites nothing that is still
      // needed.
      if (&renderers_[kept] != &entry) renderers_[kept] = entry;
      ++kept;
    }
  }
  renderers_.resize(kept);
  if (strays_.empty()) return;
  std::ranges::sort(strays_, {}, &Entry::place);
  merged_.resize(kept + strays_.size());
  std::ranges::merge(renderers_, strays_, merged_.begin(), {}, &Entry::place, &Entry::place);
  renderers_.swap(merged_);
  // Merging moves entries, so the indices set above no longer hold; `Remove` relies on them.
  for (size_t i = 0; i < renderers_.size(); ++i) renderers_[i].renderer->index_ = static_cast<uint32_t>(i);
}

void Drawing::DrawView(Camera& camera) {
  SortFor(camera.Object().Turn() * Vector3(0, 0, 1));
  list_.BeginView(camera.WorldToClip(), camera.Background());
  for (const Entry& entry : renderers_) {
    if (!camera.Layers().Contains(entry.layer)) continue;
    Renderer& renderer = *entry.renderer;
    // Without any enabled clip rectangle, this spares every renderer the walk up its parents.
    ClipRectangle* clip = clips_ > 0 ? renderer.clip_.Find(&renderer.Object(), *this) : nullptr;
    if (clip) {
      DrawClipped(renderer, *clip);
    } else {
      renderer.DrawWithMaterial(list_);
    }
  }
  const Screen screen = GetScreen();
  list_.RemoveHidden({static_cast<float>(screen.width), static_cast<float>(screen.height)});
}

void Drawing::DrawClipped(Renderer& renderer, ClipRectangle& clip) {
  const Renderer* whole = renderer.whole_.Get();
  edges_.clear();
  clip.CollectEdges(whole ? whole->layer_ : renderer.layer_, edges_);
  switch (Test(renderer.WorldBounds(), edges_)) {
    case Visibility::None:
      break;
    case Visibility::Whole:
      renderer.DrawWithMaterial(list_);
      break;
    case Visibility::Part:
      pieces_.Clear();
      // `pieces_` takes one texture a call because `Clip` reads only the first of each.
      renderer.DrawWithMaterial(pieces_);
      Clip(pieces_, edges_, list_);
  }
}

}  // namespace velkor
