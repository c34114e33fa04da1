#include "ui/hud/main_view.h"

#include "config/localizer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "network/controllers/common_response_processor.h"
#include "player/player_progress_manager.h"
#include "ui/hud/hud_item.h"
#include "ui/viewport/nine_point_anchor.h"

#include <algorithm>
#include <utility>

namespace velkor::ui {

MainView::MainView(CoroutineRunner& runner, Resources& resources, ConfigManager& config, const config::Localizer& texts,
                   const player::PlayerProgressManager& player, network::CommonResponseProcessor& replies)
    : resources_(resources), config_(config), texts_(texts), player_(player), tasks_(runner) {
  replies_ += replies.At(network::CommonStep::Balances).AddListener([this](auto&, DateTime) { ResetMeters(); });
}

void MainView::Init(GameObject& parent) { anchors_ = parent.AddComponent<CameraNinePointAnchor>(); }

TaskHandle MainView::PrepareView() {
  if (hud_) return {};
  GameObject& parent = anchors_->Object();
  hud_ = parent.GetScene().Instantiate(*resources_.Load<Template>("Parts/Hud"), &parent);
  for (HUDItem* item : hud_->GetComponentsInChildren<HUDItem>())
    item->Object().SetActive(false);  // until they are shown
  ResetMeters();
  return {};
}

TaskHandle MainView::ShowMainViewHudItems() {
  sliding_.Stop();
  return sliding_ = tasks_.Start(CoShow());
}

TaskHandle MainView::HideMainViewHudItems() {
  sliding_.Stop();
  return sliding_ = tasks_.Start(CoHide());
}

Task<> MainView::CoShow() {
  if (!hud_) co_return;
  const AppConfig& config = config_.Config();
  const std::vector<HUDItem*> found = hud_->GetComponentsInChildren<HUDItem>(true);
  const std::vector<Ref<HUDItem>> items(found.begin(), found.end());  // some may go while others come
  for (const Ref<HUDItem>& item : items) {
    if (!item) continue;
    item->Show();
    if (float pause = config.MasterAnimationTuner(config.mainviewHudItemsCascadeInterval); pause > 0) {
      co_await Seconds(pause);
    }
  }
}

Task<> MainView::CoHide() {
  if (!hud_) co_return;
  std::vector<TaskHandle> leaving;
  for (HUDItem* item : hud_->GetComponentsInChildren<HUDItem>(true)) leaving.push_back(item->Hide());
  co_await CoAll(std::move(leaving));
}

GameObject& MainView::AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) {
  return anchors_->AnchorGameObject(object, location, offset);
}

GameObject& MainView::InstantiateAndAnchorPrefab(const Template& prefab, AnchorLocation location, Vector3 offset) {
  return anchors_->AnchorPrefab(prefab, location, offset);
}

void MainView::ResetMeters() {
  if (!hud_) return;
  const network::Balances& balances = player_.GetBalances();
  const auto write = [this](std::string_view path, const Decimal& number) {
    hud_->Find(path)->GetComponent<Text>()->SetText(texts_.GetFormattedNumber(number));
  };
  write("Left/Coins/Amount", balances.credits);
  write("Left/Gems/Amount", balances.premium);
  write("Right/Level/Number", balances.level);
  ShowProgress(balances.levelIndexPoint, player_.GetLevelInfo().levelIndexPointTotal);
}

/// The bar keeps its round ends, so it is as long as it is high at least.
void MainView::ShowProgress(const Decimal& points, const Decimal& levelTotal) {
  const Vector2 groove = hud_->Find("Right/Level/Groove")->GetComponent<SpriteRenderer>()->Size();
  GameObject& fill = *hud_->Find("Right/Level/Fill");
  const float share =
      levelTotal.Sign() > 0 ? std::clamp(static_cast<float>((points / levelTotal).ToDouble()), 0.0f, 1.0f) : 0;
  const float width = groove.y + (groove.x - groove.y) * share;
  const Vector3 place = hud_->Find("Right/Level/Groove")->LocalPosition();
  fill.GetComponent<SpriteRenderer>()->SetSize(Vector2(width, groove.y));
  fill.SetLocalPosition({place.x + (width - groove.x) / 2, place.y, place.z});
}

Vector3 MainView::GetResourceFlyoffTargetPos(ResourceFlyOffType type) const {
  if (!hud_) return {};
  return hud_->Find(type == ResourceFlyOffType::Chip ? "Left/Coins/Coin" : "Left/Gems/Gem")->Position();
}

bool MainView::TryActivateBackButtonOverride() {
  if (!backButton_) return false;
  const auto callback = backButton_;  // which may set another
  callback();
  return true;
}

}  // namespace velkor::ui
