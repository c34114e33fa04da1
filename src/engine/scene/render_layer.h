/*
 * Numbers the layers and packs sets of them into 32 bits, one bit for each number, so that a
 * membership test is a single mask.
 */
#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>
#include <initializer_list>

namespace velkor {

/// What cameras and touches filter by. Configuration and code know some layers by number and some by name.
enum class RenderLayer : uint8_t {
  Default = 0,
  Transparent = 1,
  UI = 5,
  Main = 8,
  Subview = 9,
  Menu = 10,
  MenuTables = 11,
  Slider = 12,
  Dialog = 13,
  DialogMask = 14,
  Effects = 15,
  TopUI = 16,
  ReelsBackground = 17,
  Payline = 19,
  View = 20,
  Background = 21,
  Transition = 22,
  Alert = 23,
  DialogEffects = 24,
};
// Repeats every enumerator above, so the two lists have to change together.
ENUM_NAMES(RenderLayer, Default, Transparent, UI, Main, Subview, Menu, MenuTables, Slider, Dialog, DialogMask, Effects,
           TopUI, ReelsBackground, Payline, View, Background, Transition, Alert, DialogEffects)

/// A set of layers.
class RenderLayers {
 public:
  constexpr RenderLayers() = default;
  constexpr RenderLayers(std::initializer_list<RenderLayer> layers) {
    for (RenderLayer layer : layers) bits_ |= Bit(layer);
  }
  // Sets all 32 bits, also those of numbers without a name such as 18, so it is not equal to a set
  // that lists every named layer.
  static constexpr RenderLayers All() { return RenderLayers(~0u); }
  static constexpr RenderLayers FromBits(uint32_t bits) { return RenderLayers(bits); }
  constexpr uint32_t Bits() const { return bits_; }
  constexpr bool Contains(RenderLayer layer) const { return bits_ & Bit(layer); }
  constexpr bool operator==(const RenderLayers&) const = default;

 private:
  constexpr explicit RenderLayers(uint32_t bits) : bits_(bits) {}
  // UI, number 5, becomes 1 << 5 = 32. The mask keeps the shift below the width of the type; a
  // number of 32 or more would share a bit with a lower one.
  static constexpr uint32_t Bit(RenderLayer layer) { return 1u << (static_cast<uint32_t>(layer) & 31); }
  uint32_t bits_ = 0;
};

}  // namespace velkor
