/*
 * Shows what a level unlocks in two dialogs: the level-up dialog asks for the current level, the
 * education dialog for the next one. Both hide all rows first and then show at most one unlock,
 * tried in the order feature, game, line bet. UnlockablesManager says what belongs to a level, and
 * UnlockRows finds and animates the row for it.
 */
#include "lobby/level_up/slots_level_up_dialogs.h"

#include "base/containers/collections.h"
#include "engine/templates/fields.h"
#include "framework/app_config.h"
#include "games/slots/model/automatic_plays_model.h"
#include "lobby/level_up/unlock_rows.h"
#include "lobby/menu_cards/i_lobby_card_view.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "social/auth/social_analytics_tracker.h"
#include "ui/navigation/open_screen.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

using player::UnlockablesManager;

namespace {

constexpr double kAutoDismissSeconds = 7;

/// The first game that the level unlocks, if it unlocks one.
std::optional<std::string> GetUnlockingGame(const UnlockablesManager& unlockables, int level) {
  // The manager answers with one name for either kind, so a name equal to the level's feature is
  // not a game. When the level unlocks neither, two empty values compare equal and the result is
  // empty as well.
  std::optional<std::string> first = unlockables.GetUnlockingGameOrMetaFeature(level);
  return first == unlockables.GetUnlockingMetaFeature(level) ? std::nullopt : first;
}

/// The saga and the capsule draw come before a game of the same level, other features after it.
bool DisplayFeatureUnlock(const UnlockRows& rows, const UnlockablesManager& unlockables, int level, Ease ease) {
  const std::vector<std::string> features = unlockables.GetUnlockingMetaFeatures(level);
  const auto display = [&](const std::string& feature) {
    // A feature whose row is missing from the template counts as not displayed, so the search goes
    // on to the next one.
    return Contains(features, feature) && rows.DisplayFeatureUnlock(feature, ease);
  };
  // Evaluation stops at the first row displayed. For a level with both a game and
  // "BoostInventory", the first two calls fail, the game blocks the general search, and the caller
  // goes on to show the game.
  return display("Saga") || display("Gacha") ||
         (!GetUnlockingGame(unlockables, level) && std::ranges::any_of(features, display));
}

}  // namespace

void SlotsLevelUpDialog::OnFirstFrame() {
  LevelUpDialog::OnFirstFrame();
  UnlockRows(services_, BodyObject()).HideAll();
  if (PlaysAutomatically()) StartTask(CoDismissDialog());
}

bool SlotsLevelUpDialog::PlaysAutomatically() const {
  // Without such a model in the open screen the answer is false, and the dialog waits for the
  // player.
  const auto* mode = ui::FindInScreen<slots::AutomaticPlaysModel>(services_.Get<ui::IMainController>());
  return mode && mode->PlaysAutomatically();
}

Task<> SlotsLevelUpDialog::CoDismissDialog() {
  co_await Seconds(kAutoDismissSeconds);
  // Checked only after the wait. A level that unlocks just a line bet, or nothing, still closes.
  if (!services_.Get<UnlockablesManager>().GetUnlockingGameOrMetaFeature(CurrentLevel())) OnOk();
}

void SlotsLevelUpDialog::DisplayUnlockedItem() {
  LevelUpDialog::DisplayUnlockedItem();
  const auto& unlockables = services_.Get<UnlockablesManager>();
  const UnlockRows rows(services_, BodyObject());
  if (DisplayFeatureUnlock(rows, unlockables, CurrentLevel(), Ease::ElasticOut)) return;
  std::optional<std::string> game = GetUnlockingGame(unlockables, CurrentLevel());
  const std::optional<std::string> feature = unlockables.GetUnlockingMetaFeature(CurrentLevel());
  // A feature that is a game, such as the dice game, has a card too.
  if (!game && feature && services_.Get<sequencer::GameManifestModel>().GetFromGameName(*feature)) game = feature;
  if (game) {
    StartTask(UnlockRows::CoDisplayGameUnlock(rows, *game, true, Ease::BackOut));
    services_.Get<social::SocialAnalyticsTracker>().LogAppEvent("e_ul Game Unlock",
                                                                Json::Object({{"GameName", *game}}));
  } else if (const Decimal lineBet = unlockables.GetUnlockingBetLine(CurrentLevel()); lineBet != -1) {
    rows.DisplayLineBetUnlock(lineBet);
  }
}

void SlotsLevelUpDialog::PlayLevelUpSound() {
  Sounds().PlaySoundEffect({Config().bundleRootPath + "/common", ui::SoundList::CMN_SFX_Level_up}, {.volume = 0.5f});
}

void SlotsLevelUpDialog::RefreshGameCard() {
  if (auto* card = Object().GetComponentInChildren<ILobbyCardView>()) card->Refresh();
}

// Binds two names to private methods, hence the friend declaration in the class.
void Describe(Fields& f, SlotsLevelUpDialog& dialog) {
  Describe(f, static_cast<ui::Dialog&>(dialog));
  f.Message("PlayLevelUpSound", &SlotsLevelUpDialog::PlayLevelUpSound);
  f.Message("RefreshGameCard", &SlotsLevelUpDialog::RefreshGameCard);
}

void SlotsLevelUpEducationDialog::OnFirstFrame() {
  LevelUpEducationDialog::OnFirstFrame();
  StartTask(CoProcessDisplayUnlockedItem());
}

Task<> SlotsLevelUpEducationDialog::CoProcessDisplayUnlockedItem() {
  const UnlockRows rows(services_, BodyObject());
  rows.HideAll();
  ShowCornerBadge(false);
  // -1 means that the next level isn't known yet. Until it is, the rows stay hidden and the centre
  // icon is shown.
  co_await Until([this] { return NextLevel() != -1; });

  const auto& unlockables = services_.Get<UnlockablesManager>();
  if (DisplayFeatureUnlock(rows, unlockables, NextLevel(), Ease::BackOut)) co_return ShowCornerBadge(true);
  if (const auto game = GetUnlockingGame(unlockables, NextLevel())) {
    ShowCornerBadge(true);
    // False makes the card a preview that downloads the game but can't open it.
    co_await UnlockRows::CoDisplayGameUnlock(rows, *game, false, Ease::ElasticOut);
  } else if (const Decimal lineBet = unlockables.GetUnlockingBetLine(NextLevel()); lineBet != -1) {
    ShowCornerBadge(true);
    rows.DisplayLineBetUnlock(lineBet);
  }
}

// Exactly one icon is on: the corner one beside an unlock row, the centre one when there is no
// row.
void SlotsLevelUpEducationDialog::ShowCornerBadge(bool isShown) const {
  ui::ShowPart(FindBodyPart("CornerVIPIcon"), isShown);
  ui::ShowPart(FindBodyPart("CenterVIPIcon"), !isShown);
}

}  // namespace velkor::lobby
