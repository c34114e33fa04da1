#pragma once

#include "framework/source.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/elements/element.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace velkor::lobby {

using Game = sequencer::GameManifestModel::Game;

/// In a card's context: its game.
using GameDataSource = IndexedSource<Game>;

/// One cell of a list of cards. Without an element document it is blank.
struct ListItemData {
  Game game = {};
  std::string collection = {};  // its id; may be empty
  ui::ElementBindingInfo element = {};
};
using ListItems = std::shared_ptr<const std::vector<ListItemData>>;

/// Of the cells that have a collection, in their order.
inline std::vector<std::string> GetCollectionIds(const std::vector<ListItemData>& cells) {
  std::vector<std::string> ids;
  for (const ListItemData& cell : cells) {
    if (!cell.collection.empty()) ids.push_back(cell.collection);
  }
  return ids;
}

/// In a card's context: the ids of all cells' collections, and of this card's among them.
class CollectionSource {
 public:
  void Set(ListItems cells, int index) {
    cells_ = std::move(cells);
    index_ = index;
  }
  /// Throws before `Set`.
  const std::string& GetCurrent() const {
    return cells_ ? cells_->at(index_).collection : throw std::logic_error("This card has no collection.");
  }
  std::vector<std::string> GetAll() const { return GetCollectionIds(*cells_); }

 private:
  ListItems cells_;
  int index_ = 0;
};

}  // namespace velkor::lobby
