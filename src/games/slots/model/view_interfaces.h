#pragma once

#include "engine/math.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

#include <string>

/// What the model needs from the views built on top of it.
namespace velkor::slots {

/// The symbols on the screen.
class ISlotSymbolLookup {
 public:
  virtual ~ISlotSymbolLookup() = default;

  /// The view path of the object that a cell shows.
  virtual std::string GetActiveSymbolFullName(SymbolCoordinate cell) const = 0;
  /// Where that cell rests within its reel.
  virtual Vector3 GetLocalVisibleSymbolPosition(SymbolCoordinate cell) const = 0;
  /// Shows this playfield at once.
  virtual void SetReels(const SlotsPlayfield& playfield) = 0;
};

/// The sticky symbols that lie over cells. The default bodies are a slot without any.
class IStickySubSymbolsModel {
 public:
  virtual ~IStickySubSymbolsModel() = default;

  virtual bool HasStickySubSymbol(SymbolCoordinate /*cell*/) const { return false; }
  virtual bool HasUpdatedStickySubSymbol(SymbolCoordinate /*cell*/) const { return false; }
  virtual bool HasExistingStickySubSymbol(SymbolCoordinate /*cell*/) const { return false; }
};

}  // namespace velkor::slots
