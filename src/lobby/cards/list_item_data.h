#pragma once

#include "framework/source.h"
#include "lobby/lobby_hooks.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/elements/element.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::lobby {

using Game = sequencer::GameManifestModel::Game;
using Collection = std::shared_ptr<const LobbyCollection>;

/// In a card's context: its game.
using GameDataSource = IndexedSource<Game>;
/// The collections of all cells, and this card's index among them.
using CollectionSource = IndexedSource<Collection>;

/// One cell of a list of cards. Without an element document it is blank.
struct ListItemData {
  Game game = {};
  Collection collection = {};
  ui::ElementBindingInfo element = {};
};
using ListItems = std::shared_ptr<const std::vector<ListItemData>>;

/// Of the cells that have a collection, in their order.
inline std::vector<std::string> GetCollectionIds(const std::vector<Collection>& collections) {
  std::vector<std::string> ids;
  for (const Collection& collection : collections) {
    if (collection) ids.push_back(collection->collectionId);
  }
  return ids;
}

/// One member of every cell.
template <class T>
std::vector<T> Collect(const std::vector<ListItemData>& cells, T ListItemData::* member) {
  std::vector<T> values;
  values.reserve(cells.size());
  for (const ListItemData& cell : cells) values.push_back(cell.*member);
  return values;
}

}  // namespace velkor::lobby
