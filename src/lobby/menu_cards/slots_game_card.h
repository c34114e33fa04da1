#pragma once

#include "engine/templates/templates.h"
#include "lobby/forward.h"
#include "lobby/menu_cards/progress_card.h"

#include <string>
#include <vector>

namespace velkor::lobby {

/// The template "slotsgamecarddata" below a game card's path.
struct SlotsGameCardData final : MenuCardData {
  struct Extra {
    Shared<Template> prefab;
    Vector3 position, offset, scale{1, 1, 1};
  };
  Layer logo;
  std::vector<Extra> extras;
};
void Describe(Fields& f, SlotsGameCardData& data);

/// The card of a game: locked below the game's level, and with the widgets of its jackpots and of a quest.
class SlotsGameCard final
    : public With<ProgressCard, player::ContentUnlockCheat, sequencer::GameManifestModel, config::IAssetBundleLoader,
                  jackpots::ProgressivesMetaModel, meta::QuestMetaModel, player::UnlockablesManager> {
 private:
  friend void Describe(Fields& f, SlotsGameCard& card);
  std::vector<std::string> GetDownloadBundles() const override;
  bool CheckIsLocked() const override;
  Task<bool> CoBuildArt() override;
  void ShowArt(const SlotsGameCardData& data);
  Task<> CoAddWidgets();

  float showEffectDuration_ = 0.125f;
  bool playAnimation_ = true;
};

}  // namespace velkor::lobby
