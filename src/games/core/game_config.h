#pragma once

#include "sequencer/ombr_config.h"
#include "ui/navigation/transitions.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::games {

/// A button of the cheat panel.
struct CheatConfig {
  std::string menuText;
  std::string cheatApiCall;  // sent with the next request
};
void Describe(Fields& f, CheatConfig& c);

struct TierConfig {
  std::string winCelebrationTier;
  float minMultiplier = 0;  // a win must exceed this multiple of the bet
  int minimumWinCycles = 0;
};
void Describe(Fields& f, TierConfig& c);

struct WinCelebrationTiersConfig {
  int minimumFreeSpinWinCycles = 0;
  std::vector<TierConfig> tiers;  // in any order
};
void Describe(Fields& f, WinCelebrationTiersConfig& c);

/// One of the games that a combined bonus game is made of.
struct PartialBonusGame {
  std::string systemType, configId;
};

/// Base of the document of every kind of game. Its id is the `actionId` of the action that opens the game.
struct GameConfig : sequencer::OmbrantConfig {
  OrderedMap<std::string, sequencer::ScreenConfig> screens;
  std::vector<CheatConfig> cheats;
  WinCelebrationTiersConfig winCelebrationTiers;
  std::vector<ui::TransitionMapConfig> transitions;

  virtual std::vector<PartialBonusGame> GetPartialBonusGames() const { return {}; }
};
void Describe(Fields& f, GameConfig& c);

/// For `GetRequiredBundles`: adds the asset's bundle, if it has one and its name isn't left to an event.
void AddRequiredBundle(std::set<std::string>& bundles, const std::optional<config::AssetData>& asset);

/// A view within a layout that a game places itself, such as one choice of a picker.
struct ChildViewConfig {
  std::string gameObjectName, instantiatableId;
  bool active = true;
  Vector3 offset, rotation, scale{1, 1, 1};
  std::optional<sequencer::SortingLayerInfo> sortingLayer;
  std::optional<Color> color;
};
void Describe(Fields& f, ChildViewConfig& c);

}  // namespace velkor::games
