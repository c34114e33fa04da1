/*
 * Writes a pool's amount into a text on every update while the view is live. Disable freezes it at
 * a given amount or blank; SetPool and Enable refresh it without waiting for the next update.
 */
#include "games/jackpots/pools/progressive_pool_counter_view.h"

#include "config/localizer.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "games/jackpots/pools/progressive_pool.h"

namespace velkor::jackpots {

std::string ProgressivePoolCounterView::TranslateAmount(const config::Localizer& texts, const Decimal& amount) {
  return texts.GetFormattedNumber(amount.Round(0, Rounding::HalfAwayFromZero));
}

void ProgressivePoolCounterView::OnCreated() {
  text_ = Object().GetComponentInChildren<Text>(true);
  OnUpdate();
}

void ProgressivePoolCounterView::OnUpdate() {
  // Without a pool the last text stays.
  if (isLive_ && pool_) Show(pool_->GetCurrentCreditsAmount());
}

void ProgressivePoolCounterView::SetPool(std::shared_ptr<const ProgressivePool> pool) {
  pool_ = std::move(pool);
  OnUpdate();
}

void ProgressivePoolCounterView::Enable() {
  isLive_ = true;
  OnUpdate();
}

void ProgressivePoolCounterView::Disable(const std::optional<Decimal>& overrideAmount) {
  // Otherwise the next update would write the pool's amount over this one.
  isLive_ = false;
  Show(overrideAmount);
}

void ProgressivePoolCounterView::Show(const std::optional<Decimal>& amount) {
  // An amount of 0 is still written; only a missing one empties the text.
  if (text_) text_->SetText(amount ? TranslateAmount(*texts_, *amount) : "");
}

}  // namespace velkor::jackpots
