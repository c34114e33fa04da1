#pragma once

#include "framework/source.h"
#include "lobby/lobby_hooks.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/elements/element.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace velkor::lobby {

using Game = sequencer::GameManifestModel::Game;
using Collection = std::shared_ptr<const LobbyCollection>;

/// In a card's context: its game.
using GameDataSource = IndexedSource<Game>;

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

/// In a card's context: the collections of all cells, and this card's among them.
class CollectionSource {
 public:
  void Set(ListItems cells, int index) {
    cells_ = std::move(cells);
    index_ = index;
  }
  /// Throws before `Set`.
  const Collection& GetCurrent() const {
    return cells_ ? cells_->at(index_).collection : throw std::logic_error("This card has no collection.");
  }
  std::vector<Collection> GetAll() const { return Collect(*cells_, &ListItemData::collection); }

 private:
  ListItems cells_;
  int index_ = 0;
};

}  // namespace velkor::lobby
