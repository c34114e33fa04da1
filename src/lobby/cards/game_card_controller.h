#pragma once

#include "lobby/cards/card_actions.h"
#include "lobby/cards/list_item_data.h"
#include "lobby/forward.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::lobby {

class IGameDownloadBundles;

/// Decides whether a card's game is locked, needs a download, is downloading or is ready, and tells the card's
/// sequences with the events "GameLocked", "GameDownloadRequired", "GameDownloadStarted", "GameDownloadProgress",
/// "GameDownloadSuccess", "GameDownloadFail", "GameReady", "GameLockPressed" and "GameReadyPressed".
class ElementGameCardController {
 public:
  using Dependencies =
      Uses<IGameDownloadBundles, ui::ISlotsTutorialManager, social::ISocialAuthFlowController,
           ISource<sequencer::EventAction>, sequencer::PresetEventActionLoader, jackpots::ProgressivesMetaModel>;

  INJECT(ElementGameCardController(Dependencies services, CardActions& card, const GameDataSource& games,
                                   config::IAssetBundleLoader& bundles, CoroutineRunner& runner))
      : services_(services), card_(card), games_(games), bundles_(bundles), tasks_(runner) {}

  /// Does nothing until the card has been told its game, and neither does `CoInitProgressives`. With a text for the
  /// percentage, "GameDownloadProgress" isn't raised.
  void InitGameCard(ui::BaseButton& button, GameObject* percentText);
  /// Puts the game's jackpot widgets below that object.
  Task<> CoInitProgressives(Ref<GameObject> parent);
  void SetEnabled(bool isEnabled);
  /// Whether the game is launched as soon as its download has succeeded.
  void SetAutoGoAfterDownload(bool autoGo) { autoGoAfterDownload_ = autoGo; }

 private:
  const sequencer::GameManifestItem& GetGame() const;
  std::vector<std::string> GetRequiredBundles();
  void SetState();
  void OnPress();
  void Launch();
  Task<> CoDownload();
  void OnProgress(int percent);

  Dependencies services_;
  CardActions& card_;
  const GameDataSource& games_;
  config::IAssetBundleLoader& bundles_;
  Ref<ui::BaseButton> button_;
  Ref<GameObject> percentText_;
  std::vector<std::string> missingBundles_;
  bool isEnabled_ = true, isDownloading_ = false, autoGoAfterDownload_ = false;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::lobby
