/*
 * Checks, while a slot waits for a spin, that the middle of each cell shows a symbol on the screen
 * which nothing opaque hides. The update asks for a look twice a second until one finds no problem
 * or the motion after a stop should be over, and only then returns what is still wrong. For each
 * look, a Finder sorts the visible renderers of the machine into symbols and possible covers.
 * Leaving the state of rest starts all this again.
 */
#include "tests/soak/checks/reel_check.h"

#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/context_view.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/reels/reels_view.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/interruptions.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/open_screen.h"

#include <ranges>

namespace velkor::soak {
namespace {

constexpr double kSecondsBetweenLooks = 0.5, kLongestMotion = 2;
constexpr float kSmallestSymbol = 0.2f, kMiddle = 0.1f;  // shares of a cell

bool IsSeen(const Renderer& renderer) {
  const auto* sprite = dynamic_cast<const SpriteRenderer*>(&renderer);
  const auto* text = dynamic_cast<const Text*>(&renderer);
  if (sprite && (!sprite->GetSprite() || sprite->GetColor().a < 0.5f)) return false;
  return renderer.IsEnabled() && !(text && text->GetColor().a < 0.5f);
}

/// What it hides of everything behind it, in the world.
Rectangle OpaquePart(const Renderer& renderer) {
  // Only a sprite with a known opaque border and full alpha hides anything. All else, texts
  // included, gives an empty rectangle, as do borders that leave nothing between them.
  const auto* sprite = dynamic_cast<const SpriteRenderer*>(&renderer);
  if (!sprite || !sprite->GetSprite()->opaque || sprite->GetColor().a < 1) return {};
  const Border& edge = *sprite->GetSprite()->opaque;
  const Bounds local = sprite->LocalBounds();
  const Vector3 low = local.low + Vector3(edge.left, edge.bottom), high = local.high - Vector3(edge.right, edge.top);
  if (low.x >= high.x || low.y >= high.y) return {};
  return Transformed({low, high}, sprite->Object().ToWorld()).XY();
}

class Finder {
 public:
  // The reels are taken to share one parent. What lies below it is a symbol, and the rest of the
  // machine may cover one. There must be at least one reel.
  Finder(const slots::ReelsView& reels, GameObject& machine)
      : reels_(reels), root_(*reels.GetReel(0).GetGameObject().Parent()) {
    for (Renderer* renderer : machine.GetComponentsInChildren<Renderer>()) {
      if (!IsSeen(*renderer)) continue;
      if (renderer->Object().IsBelow(root_)) {
        symbols_.push_back(renderer);
      } else if (!renderer->Object().GetComponentInParent<BoxCollider>()) {  // unlike a panel, which a tap opens
        others_.push_back(renderer);
      }
    }
  }

  // Stops at the first cell with a problem. Rows and reels count from 0 in the code and from 1 in
  // the message.
  std::string Find(const std::vector<slots::SymbolCoordinate>& cells) const {
    for (const auto& [reel, row] : cells) {
      const std::string problem = FindProblem(reel, row);
      const std::string& symbol = reels_.GetReel(reel).GetVisibleSymbol(row).CurrentSymbolId();
      if (!problem.empty()) return fmt::format("{} in row {} of reel {} {}", symbol, row + 1, reel + 1, problem);
    }
    return "";
  }

 private:
  std::string FindProblem(int reel, int row) const {
    const Vector3 here = reels_.GetReelStopLocation(reel, row);
    // The distance to the next row serves as the size of a cell. At 200, the middle is a square of
    // 40 around the stop location, so a symbol may be a little off its place.
    const float size = std::abs((reels_.GetReelStopLocation(reel, row + 1) - here).y);
    const Vector3 reach = Vector3(size, size) * kMiddle;
    const Bounds middle = Transformed({here - reach, here + reach}, root_.ToWorld());
    if (!IsOnScreen(middle.Center())) return "is off the screen";
    std::vector<Renderer*> shown;
    for (Renderer* symbol : symbols_) {
      const Vector3 drawn = symbol->WorldBounds().Size();
      // Small pictures, such as a badge on a symbol, don't prove that the symbol itself is there.
      if (std::min(drawn.x, drawn.y) >= size * kSmallestSymbol && IsIn(*symbol, middle)) shown.push_back(symbol);
    }
    if (shown.empty()) return "isn't shown";
    for (Renderer* cover : others_) {
      // A cover has to lie over all that is shown in the cell. If a single picture is above it,
      // the symbol counts as visible.
      const auto isBehind = [cover](Renderer* symbol) { return Drawing::IsOver(*cover, *symbol); };
      if (OpaquePart(*cover).Contains(middle.Center().XY()) && std::ranges::all_of(shown, isBehind))
        return "is behind " + cover->Object().Name();
    }
    return "";
  }

  static bool IsIn(const Renderer& symbol, const Bounds& middle) {
    if (!symbol.WorldBounds().XY().Overlaps(middle.XY())) return false;
    std::vector<ClipRectangle::Edge> edges;
    if (auto* clip = symbol.Object().GetComponentInParent<ClipRectangle>())
      clip->CollectEdges(symbol.GetSortingLayer(), edges);
    // The clip rectangle is tested against the middle of the cell, not the whole symbol, which may
    // be cut at its edges.
    return Test(middle, edges) != Visibility::None;
  }

  bool IsOnScreen(Vector3 point) const {
    auto& drawing = root_.GetScene().System<Drawing>();
    const Screen screen = drawing.GetScreen();
    const Rectangle area =
        Rectangle::FromCorners({}, {static_cast<float>(screen.width), static_cast<float>(screen.height)});
    return std::ranges::any_of(drawing.Cameras(), [&](const Camera* camera) {
      return camera->Layers().Contains(root_.Layer()) && area.Contains(camera->WorldToScreen(point).XY());
    });
  }

  const slots::ReelsView& reels_;
  GameObject& root_;
  std::vector<Renderer*> symbols_, others_;
};

}  // namespace

std::vector<Problem> ReelCheck::Update(const CheckedFrame& frame) {
  if (frame.hasFaults) return {};
  const std::string problem = FindHiddenSymbol(frame.client, frame.now);
  // Only a problem enters the action's id into the set, so each action is named once, with the
  // first problem found there.
  if (problem.empty() || !named_.insert(frame.client.Get<ui::IMainController>().GetCurrentAction()->actionId).second)
    return {};
  return {{fmt::format("At rest, {}.", problem)}};
}

std::string ReelCheck::FindHiddenSymbol(Context& client, double now) {
  const auto& screens = client.Get<ui::IMainController>();
  const auto* slot = screens.IsTransitioning() ? nullptr : ui::FindInScreen<slots::BasicSlotsModel>(screens);
  // A hint may cover the reels, also while a finger that has closed it is still down.
  const bool isHintOpen =
      client.Get<ui::ISlotsTutorialManager>().IsShroudActive() || client.Get<ui::Interruptions>().IsAnythingOpen();
  // Resets the state, so the next rest gets its own looks and its own time for motion.
  if (!slot || slot->CurrentSpinState() != slots::SpinState::WaitingForInput || isHintOpen) {
    restsSince_.reset();
    isDone_ = false;
    return "";
  }
  if (isDone_ || (restsSince_ && now < next_)) return "";
  next_ = now + kSecondsBetweenLooks;
  if (!restsSince_) restsSince_ = now;
  const Finder finder(*ui::FindInScreen<slots::ReelsView>(screens), ui::FindInScreen<ContextView>(screens)->Object());
  std::string problem = finder.Find(slot->GetAllSymbolCoordinates());
  // For a rest that starts at 10.0 s, a problem seen then or at 10.5 s is withheld, since symbols
  // may still move. It is returned by the first look from 12.0 s on; a look without a problem ends
  // the search early.
  isDone_ = problem.empty() || now >= *restsSince_ + kLongestMotion;
  return isDone_ ? problem : "";
}

}  // namespace velkor::soak
