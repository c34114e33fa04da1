#pragma once

#include "lobby/base_lobby_config.h"
#include "lobby/forward.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/lobby_prompts.h"
#include "lobby/slider/card_slider_view.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::lobby {

/// The card-slider lobby: one menu of the document "LobbyCards" as a row of paged cards. `LegacyLobbySystem` opens it.
class LobbyView final
    : public With<CardSliderView, ConfigManager, config::ConfigsMap, EventManager, GameManager,
                  sequencer::IActionRouter, analytics::IEventTracker, ui::IMainController, ui::IMainView,
                  LobbyCatalogueServices, LobbyPromptsServices, sequencer::PresetEventActionLoader,
                  jackpots::ProgressivesMetaModel, ui::SoundManager, sequencer::TessivarViewStateModel> {
 public:
  static constexpr std::string_view kHome = "Home", kGames = "Games";

  /// Before the view is prepared.
  void LoadYendraConfig(std::string menu, std::vector<LobbyCard> cards, std::optional<config::AssetData> music);
  /// The card to page to once the lobby is displayed.
  void SetCardRedirection(std::string cardId) { cardIdRedirection_ = std::move(cardId); }
  const std::string& CurrentMenu() const { return currentMenu_; }
  /// By the card's id, or else by its game's name.
  void GoToPageWithCardId(std::string_view id, bool shouldTween);
  void RefreshGameCards();

  std::string GetDisplayName() const override;
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  void OnViewWillAppear() override;
  void OnViewWillDisappear() override;
  TaskHandle PlayClosingAnimation() override;

 private:
  Task<CardConfigs> SetupCardConfig() override;
  bool CheckIfCanEnableRecycling() const override { return false; }
  void DecorateCard(GameObject& card, const CardConfig& config) override;
  void LoadCards() override;
  void OnLobbyDisplayed() override;
  void OnSliderPage(int pageDelta, bool shouldTween) override;

  /// By its own id, or that of its game. Null when another menu has it.
  const LobbyCard* FindCard(std::string_view id) const;
  Task<> CoSequentialLoadCards();
  Task<> CoOnLobbyDisplayed();
  void OnCardPressed(GameObject& card, int dataIndex);
  Task<> CoStartAction(sequencer::EventAction action);
  void FlipLaunchCard();
  void LogLobbyView(int page) const;
  bool IsGamesMenu() const { return currentMenu_.find(kGames) != std::string::npos; }

  std::string currentMenu_, cardIdRedirection_;
  std::vector<LobbyCard> lobbyCards_;  // without the hidden ones
  std::optional<config::AssetData> music_;
  Ref<GameObject> launchCard_;  // whose tap started a game
  bool isFirstView_ = false, isConfigStale_ = false, hasBackButtonOverride_ = false;
  TaskHandle loading_, prompts_;
  Subscriptions whileShown_;
};

}  // namespace velkor::lobby
