#pragma once

#include "base/reflect/inject.h"
#include "engine/math.h"
#include "framework/i_loadable.h"
#include "lobby/forward.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

/// A snipe is a small element on top of a game's card, such as a "New" banner.
struct SnipeConfig {
  std::string id, configId;
  std::string parent;  // a view of the card
  Vector3 offset, rotation, scale{1, 1, 1};
};
void Describe(Fields& f, SnipeConfig& c);

struct SnipeMappingConfig {
  std::string gameName;
  std::vector<std::string> snipeIds;
};
void Describe(Fields& f, SnipeMappingConfig& c);

/// The document "GameSnipes".
struct GameSnipesConfig {
  std::vector<SnipeMappingConfig> snipeMappings;
  std::vector<SnipeConfig> snipes;
};
void Describe(Fields& f, GameSnipesConfig& c);

class GameSnipesModel final : public ILoadable {
 public:
  INJECT(GameSnipesModel(config::ConfigsMap& configs, Named<Logger, "LUNET"> log));
  Task<> CoLoad() override;

  /// An id without a definition is logged and left out.
  std::vector<SnipeConfig> GetSnipes(std::string_view gameName) const;
  /// For the game's card: its snipes as external elements.
  std::shared_ptr<const sequencer::InitData> CreateInitData(std::string_view gameName) const;

 private:
  config::ConfigsMap& configs_;
  Logger& log_;
  std::shared_ptr<const GameSnipesConfig> config_;
};

}  // namespace velkor::lobby
