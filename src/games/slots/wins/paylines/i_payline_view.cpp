/*
 * Shows and hides a payline's object and loads the label of its win as a child of that object. A
 * new label and a hidden line both go through `ClearWinAmount` first, so an older label is removed
 * before anything else happens.
 */
#include "games/slots/wins/paylines/i_payline_view.h"

#include "engine/animation/tween.h"
#include "engine/templates/templates.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

constexpr double kAmountGrowSeconds = 0.1;

IPaylineView::IPaylineView(CoroutineRunner& runner, WinViews& views, GameObject& object, std::string id)
    : views_(views), id_(std::move(id)), object_(object), amountTask_(runner) {}

void IPaylineView::Show(Vector3 localPosition) {
  if (!object_) return;
  object_->SetActive(true);
  object_->SetLocalPosition(localPosition);
}

void IPaylineView::HideInstant() {
  ClearWinAmount();
  if (object_) object_->SetActive(false);
}

TaskHandle IPaylineView::ShowWinAmount(const WinningAmountTextInfo& textInfo, const Decimal& winnings,
                                       Vector3 lastSymbolPosition) {
  ClearWinAmount();
  return amountTask_.Start(CoShowWinAmount(textInfo, winnings, lastSymbolPosition));
}

Task<> IPaylineView::CoShowWinAmount(WinningAmountTextInfo textInfo, Decimal winnings, Vector3 position) {
  const Shared<Template> prefab = co_await views_.CoLoad<Template>(textInfo.prefab);
  // The slot's views may go while the template loads, so the object is tested after the wait.
  if (!prefab || !object_) co_return;
  amount_ = WinViews::CreateChild(*prefab, *object_, position);
  views_.SetAmount(*amount_, winnings);
  amount_->SetLocalScale({0, 0, 0});
  co_await Tween(*amount_, kAmountGrowSeconds).ScaleTo(1);
}

void IPaylineView::ClearWinAmount() {
  // A coroutine still waiting for its template would otherwise create a label after this clearing.
  amountTask_.StopAll();
  if (amount_) amount_->Destroy();
}

}  // namespace velkor::slots
