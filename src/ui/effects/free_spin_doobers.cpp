/*
 * Sends a token from each visible symbol to the accumulator. The controller loads both templates
 * first, then creates the tokens and leaves them to their own scripts, so its task doesn't wait
 * for the flights.
 */
#include "ui/effects/free_spin_doobers.h"

#include "base/async/task_loop.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/animation/tween.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor::ui {

namespace {
constexpr double kRestSeconds = 1.1, kFlightSeconds = 0.2;
constexpr Vector3 kInFront{0, 0, -20}, kStartOffset{-60, 0, 0}, kStartShift{120, 0, 0};
}  // namespace

void Describe(Fields& f, DooberFlyScript& doober) { f("SpriteObj", doober.spriteObj_); }

void DooberFlyScript::InitParams(Vector3 start, Vector3 destination, Vector3 offset, Shared<Template> burst) {
  // The two constants add up: an offset of -60 and a shift of 120 put a token with x = 100 at 160.
  Object().SetPosition(start + offset + kStartShift);
  StartTask(CoMoveToPosition(destination, std::move(burst)));
}

Task<> DooberFlyScript::CoMoveToPosition(Vector3 destination, Shared<Template> burst) {
  // Keeps the token's own depth, so that it stays in front while it flies.
  const Vector3 end{destination.x, destination.y, Object().Position().z};
  if (spriteObj_) spriteObj_->SetActive(true);
  co_await Tween(Object(), kFlightSeconds, Ease::Linear).Delay(kRestSeconds).MoveTo(end, Space::World);
  // The burst gets no parent, because it has to outlive the token destroyed next.
  if (burst) GetScene().Instantiate(*burst, nullptr, Object().GetServices()).SetPosition(end);
  Object().Destroy();
}

Task<> FreeSpinDooberController::CoCreateFreeSpinDooberEffect(Ref<GameObject> accumulator,
                                                              std::vector<Ref<GameObject>> symbols, Vector3 offset,
                                                              AccumulatorConfig config) {
  const Shared<Template> doober = co_await bundles_.GetAssetFromBundle<Template>(config.dooberPrefab);
  const Shared<Template> burst = co_await bundles_.GetAssetFromBundle<Template>(config.burstPrefab);
  // The accumulator may have been destroyed during the loads.
  if (!accumulator || !doober || !burst) co_return;

  for (const Ref<GameObject>& symbol : symbols) {
    if (!symbol || !symbol->IsActiveInHierarchy()) continue;
    GameObject& token = symbol->GetScene().Instantiate(*doober, symbol.Get());
    token.SetLocalPosition(offset + kInFront);
    if (auto* flight = token.GetComponent<DooberFlyScript>()) {
      // The destination is read once, so a token doesn't follow an accumulator that moves later.
      flight->InitParams(token.Position(), accumulator->Position(), kStartOffset, burst);
    } else {
      // Without the script nothing would ever remove the token.
      token.Destroy();
    }
  }
}

}  // namespace velkor::ui
