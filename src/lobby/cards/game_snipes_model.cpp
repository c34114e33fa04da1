/*
 * Finds the snipes of a game in a loaded config and turns them into external elements for the
 * game's card. The config has two lists, and a lookup goes from the game's name to snipe ids in
 * the first and from each id to its definition in the second. Until a load has succeeded, lookups
 * log an error and find nothing.
 */
#include "lobby/cards/game_snipes_model.h"

#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "config/configs_map.h"
#include "engine/templates/fields.h"
#include "sequencer/init_data.h"

namespace velkor::lobby {

void Describe(Fields& f, SnipeConfig& c) {
  f("Id", c.id)("ConfigId", c.configId)("Offset", c.offset)("Rotation", c.rotation)("Scale", c.scale)("Parent",
                                                                                                      c.parent);
}

// The "banner" tag is the one that `GameSnipesConfig` puts on its list of snipes, where these ids
// are defined.
void Describe(Fields& f, SnipeMappingConfig& c) {
  f("GameName", c.gameName, Names<"game">)("SnipeIds", c.snipeIds, Names<"banner">);
}

void Describe(Fields& f, GameSnipesConfig& c) {
  f("SnipeMappings", c.snipeMappings)("Snipes", c.snipes, Defines<"banner">);
}

GameSnipesModel::GameSnipesModel(config::ConfigsMap& configs, Named<Logger, "LUNET"> log)
    : configs_(configs), log_(log) {}

Task<> GameSnipesModel::CoLoad() {
  // Without a result `config_` stays as it was, which is null before the first successful load.
  if (auto config = co_await configs_.GetYendraConfig<GameSnipesConfig>(config::ConfigKeys::GameSnipes))
    config_ = config;
}

std::vector<SnipeConfig> GameSnipesModel::GetSnipes(std::string_view gameName) const {
  if (!config_) {
    log_.Error("Cannot get snipe before GameSnipes config has loaded. Returning no snipes.");
    return {};
  }
  // The first mapping for a name counts. A game without one is a normal case and isn't logged.
  const auto mapping = std::ranges::find(config_->snipeMappings, gameName, &SnipeMappingConfig::gameName);
  if (mapping == config_->snipeMappings.end()) return {};
  std::vector<SnipeConfig> snipes;
  // The order of the ids is kept: for a, x, b with x undefined, the result is a, b.
  for (const std::string& id : mapping->snipeIds) {
    const auto snipe = std::ranges::find(config_->snipes, id, &SnipeConfig::id);
    if (snipe == config_->snipes.end()) {
      log_.Error("Could not find snipe with id '{}'.", id);
    } else {
      snipes.push_back(*snipe);
    }
  }
  return snipes;
}

// A game without snipes gets data without externals from here, not null.
std::shared_ptr<const sequencer::InitData> GameSnipesModel::CreateInitData(std::string_view gameName) const {
  auto data = std::make_shared<sequencer::InitData>();
  for (const SnipeConfig& snipe : GetSnipes(gameName)) {
    sequencer::ViewConfig& view =
        data->externals.emplace_back(sequencer::ExternalElement::Create(snipe.configId, snipe.id)).view;
    view.parent = snipe.parent;
    view.offset = snipe.offset;
    view.rotation = snipe.rotation;
    view.scale = snipe.scale;
  }
  return data;
}

}  // namespace velkor::lobby
