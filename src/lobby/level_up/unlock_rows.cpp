/*
 * Finds the unlock rows of a dialog by path, fills them and lets them grow into view. A game's row
 * holds a card, which is either a ready lobby card that gets initialised or an empty host in which
 * a list element is built. The slow steps are coroutines, so they check again after waiting
 * whether their objects still exist.
 */
#include "lobby/level_up/unlock_rows.h"

#include "config/configs_map.h"
#include "engine/animation/tween.h"
#include "games/core/i_bet_model.h"
#include "lobby/cards/list_view_element.h"
#include "lobby/menu_cards/game_card_button.h"
#include "lobby/menu_cards/progress_card.h"
#include "ui/elements/element_config.h"
#include "ui/navigation/open_screen.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

namespace {

constexpr double kGameCardScaleSeconds = 1.5, kJourneyScaleSeconds = 0.5;
constexpr int kDialogOrder = 50;

void Grow(GameObject& row, double seconds, Ease ease) {
  // The scale is zeroed before the row becomes active, so it never appears at full size first. It
  // ends at 0.75 of that size.
  row.SetLocalScale({0, 0, 1});
  row.SetActive(true);
  Tween(row, seconds, ease).ScaleTo({0.75f, 0.75f, 1}).Unscaled().Start();
}

// The name is taken by value because the coroutine outlives the caller's string across its waits.
Task<> CoShowElementCard(Uses<config::ConfigsMap, sequencer::GameManifestModel> services, Ref<GameObject> host,
                         std::string gameName, bool isPlayable) {
  using config::ConfigKeys;
  auto& configs = services.Get<config::ConfigsMap>();
  ListItemData cell{.game = services.Get<sequencer::GameManifestModel>().GetFromGameName(gameName)};
  cell.element.config = co_await configs.GetYendraConfig<ui::ElementConfig>(ConfigKeys::LevelUpGameElement);
  cell.element.model = co_await configs.GetYendraConfig<ui::ElementModelConfig>(ConfigKeys::LevelUpGameModel);
  cell.element.action.actionId = configs.GetConfigIdByKey("LevelUpCard");
  cell.element.action.modelId = configs.GetConfigIdByKey("LevelUpCardModel");
  // The host may have been destroyed during the two loads, and a name that the manifest doesn't
  // know has no card.
  if (!host || !cell.game) co_return;

  const Ref<ListViewElement> card = host->GetOrAddComponent<ListViewElement>();
  // The element works on a list, so it gets one with a single item and the index 0.
  card->Setup(0, std::make_shared<std::vector<ListItemData>>(1, cell));
  // A destroyed card ends the wait too; otherwise it would never finish.
  co_await Until([&card] { return !card || card->IsBuilt(); });
  if (!card) co_return;
  card->SetCardEnabled(isPlayable);
  card->SetAutoGoAfterDownload(isPlayable);
  host->SetLayerRecursively(RenderLayer::TopUI);
  SetSortingLayer(*host, SortingLayer::Dialog);
  co_await card->Intro();
  if (!host) co_return;
  // Applied again because objects added during the intro would lack the layer, and now with the
  // dialog's order.
  host->SetLayerRecursively(RenderLayer::TopUI);
  SetSortingLayer(*host, SortingLayer::Dialog, kDialogOrder);
}

}  // namespace

// A null body or a missing area leaves rows_ empty, and Find then returns null for every path.
UnlockRows::UnlockRows(Dependencies services, const GameObject* body)
    : services_(services), rows_(body ? body->Find("InnerContentArea/ChangeableAward") : nullptr) {}

void UnlockRows::HideAll() const {
  if (!rows_) return;
  for (GameObject* row : rows_->Children()) row->SetActive(false);
}

bool UnlockRows::DisplayFeatureUnlock(std::string_view feature, Ease ease) const {
  // "Saga" looks for "JourneyUnlockAward"; other names are used as they are, so "Gacha" looks for
  // "GachaUnlockAward".
  GameObject* row = Find(fmt::format("{}UnlockAward", feature == "Saga" ? "Journey" : feature));
  if (row) Grow(*row, kJourneyScaleSeconds, ease);
  return row != nullptr;
}

void UnlockRows::DisplayLineBetUnlock(Decimal lineBet) const {
  ui::SetLabelKey(Find("LineBetUnlockAward/BetBox/BetAmount/Text"), "SLOT/AMOUNT", {lineBet});
  const auto* bets = ui::FindInScreen<games::IBetModel>(services_.Get<ui::IMainController>());
  // A line bet of 2 on a machine that costs 50 lines gives 100. With no bet model in the screen
  // the total is 0 and its label is hidden.
  const Decimal total = bets ? lineBet * bets->CostToPlay() : Decimal();  // depends on the machine
  ui::SetLabelKey(Find("LineBetUnlockAward/TotalBet"), "DIALOG/LEVEL_UP_TOTAL_BET", {total});
  ui::ShowPart(Find("LineBetUnlockAward/TotalBet"), total > 0);
  ui::ShowPart(Find("LineBetUnlockAward"), true);
}

// Static, with the rows passed by value, because callers may start it from a local UnlockRows that
// is gone before the first wait ends.
Task<> UnlockRows::CoDisplayGameUnlock(UnlockRows rows, std::string gameName, bool isPlayable, Ease ease) {
  const Ref<GameObject> row = rows.Find("GameUnlockAward"), card = rows.Find("GameUnlockAward/GameCard");
  // The card lies below the row, so finding it proves that the row exists too.
  if (!card) co_return;
  Grow(*row, kGameCardScaleSeconds, ease);
  auto* view = card->GetComponent<ILobbyCardView>();
  if (!view) co_return co_await CoShowElementCard(rows.services_, card, std::move(gameName), isPlayable);

  SetSortingLayer(*card, SortingLayer::Dialog, kDialogOrder);
  if (!co_await CoInitGameCard(rows.services_, card, std::move(gameName))) co_return;
  if (isPlayable) co_return LaunchGameOnPress(*card);
  view->DownloadIfRequired();
  // The preview must not react to presses, since its game isn't unlocked yet.
  if (auto* button = card->GetComponent<ui::BaseButton>()) button->SetAcceptingInput(false);
}

}  // namespace velkor::lobby
