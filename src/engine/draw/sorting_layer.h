#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>

namespace velkor {

/// The layers that things are drawn in, from the back to the front.
enum class SortingLayer : uint8_t {
  Background,
  SymbolBG,
  Symbol,
  SubSymbol,
  SymbolFG,
  SymbolBlocker,
  Foreground,
  Paylines,
  SymbolWinBG,
  SymbolEffect,
  SymbolWinFG,
  Bonus,
  Celebration,
  Progressive,
  PromoBanner,
  MainMenu,
  Default,
  HUD,
  TransitionFX,
  GameCard,
  Dialog,
  ToolTip
};
ENUM_NAMES(SortingLayer, Background, SymbolBG, Symbol, SubSymbol, SymbolFG, SymbolBlocker, Foreground, Paylines,
           SymbolWinBG, SymbolEffect, SymbolWinFG, Bonus, Celebration, Progressive, PromoBanner, MainMenu, Default, HUD,
           TransitionFX, GameCard, Dialog, ToolTip)

}  // namespace velkor
