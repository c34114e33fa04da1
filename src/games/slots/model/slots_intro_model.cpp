/*
 * Decides whether the intro is shown, from the games entered in this session and a mark in the
 * player's preferences, and keeps the answer for later calls.
 */
#include "games/slots/model/slots_intro_model.h"

#include "framework/prefs/player_prefs.h"
#include "games/core/server_game_id.h"
#include "ui/client_config_loader.h"

namespace velkor::slots {

bool SlotsIntroModel::ShouldShowIntro() {
  if (shouldShowIntro_) return *shouldShowIntro_;
  const std::string gameId = gameId_.Get(), key = "EnteredSlotGame" + gameId;
  const bool isFirstInSession = session_.gameIds.insert(gameId).second;
  const bool isFirstEver = prefs_.GetInt(key) == 0;
  // Both records are made whatever the option says, so a later change of it still finds this
  // visit.
  prefs_.SetInt(key, 1);
  if (isFirstEver) prefs_.DelaySave();

  const std::string& option = configs_.ClientMetaConfig().slotGameIntroOption;
  // Any text other than the three named here leaves the intro on.
  shouldShowIntro_ = option != "AlwaysOff";
  if (option == "OncePerSession") shouldShowIntro_ = isFirstInSession;
  if (option == "OncePerInstall") shouldShowIntro_ = isFirstEver;
  return *shouldShowIntro_;
}

}  // namespace velkor::slots
