/*
 * Picks one promoted game each time the dialog opens and switches on its art, which then works as
 * a button. The dialog type selects one of two lists in the config, and a player preference for
 * each type remembers the game shown last, so the choice moves on through the list between
 * openings. When the config, the game or its art isn't found, an error is logged and no art is
 * switched on.
 */
#include "social/publisher/tevash_cross_promo_dialog.h"

#include "base/log/static_logger.h"
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "config/config_loader.h"
#include "engine/templates/fields.h"
#include "framework/prefs/player_prefs.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {

void Describe(Fields& f, TEvashGameCrossPromoConfig& c) { f("GameObjectName", c.gameObjectName)("Action", c.action); }

void Describe(Fields& f, TEvashCrossPromo& c) {
  f("Games", c.games, Defines<"promoted game">)("ExitDialogList", c.exitDialogList, Names<"promoted game">)(
      "IntroDialogList", c.introDialogList, Names<"promoted game">);
}

void Describe(Fields& f, TevashCrossPromoDialog& dialog) {
  Describe(f, static_cast<ui::Dialog&>(dialog));
  f("DialogType", dialog.dialogType_);
}

void TevashCrossPromoDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  StartTask(CoShowGame());
}

Task<> TevashCrossPromoDialog::CoShowGame() {
  const auto config =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<TEvashCrossPromo>("TEvashCrossPromo");
  if (!config) co_return QvLog::LogError("Could not load config TEvashCrossPromo");
  const bool isExit = dialogType_ == "Exit";
  const std::vector<std::string>& turns = isExit ? config->exitDialogList : config->introDialogList;
  if (turns.empty()) co_return;
  const std::string_view lastKey = isExit ? "RecentTEvashExitPromo" : "RecentTEvashIntroPromo";
  auto& prefs = services_.Get<PlayerPrefs>();
  const auto last = std::ranges::find(turns, prefs.GetString(lastKey));
  const int count = static_cast<int>(turns.size());
  // The game after the last one shown, wrapping at the end: with three turns, index 1 leads to 2,
  // and index 2 leads to 3 % 3 = 0. With nothing stored, or a game that has left the list, the
  // start is random. The list can't be empty here, so the modulo is valid.
  const std::string& choice =
      turns[last == turns.end() ? Random().Between(0, count - 1) : (last - turns.begin() + 1) % count];

  const TEvashGameCrossPromoConfig* game = config->games.Find(choice);
  if (!game) co_return QvLog::LogError("Could not find game info{}", choice);
  GameObject* art = Object().FindDeep(game->gameObjectName);
  if (!art) co_return QvLog::LogError("Could not find game art{}", game->gameObjectName);
  // Stored only after both lookups succeed, so the preference names a game whose art was found.
  prefs.SetString(lastKey, choice);
  art->SetActive(true);
  // The action is copied into the listener, since a press can come long after this coroutine and
  // its config are gone.
  Keep(art->GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener([this, action = game->action] {
    services_.Get<sequencer::IActionRouter>().StartAction(
        services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(action));
  }));
}

}  // namespace velkor::social
