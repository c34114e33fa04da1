#pragma once

#include "base/containers/ordered_map.h"

#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace velkor::devtools {

/// A button, with a text field for each parameter.
struct DeveloperCheatItem {
  using Inputs = std::vector<std::string>;

  std::string buttonName;
  std::vector<std::string> parameterNames;
  std::function<void(const Inputs& inputs)> callback;
};

/// Chooses a number from the minimum up to, but not including, the maximum, and wraps around at both ends.
struct DeveloperCheatItemRangeInt {
  std::string buttonName, buttonMinName, buttonMaxName, buttonResetName;
  std::function<void(int)> callback;  // applies the value
  std::function<int()> setMinValue, setMaxValue, callbackResetValue;
  std::function<void(int)> callbackUpdateValue = [](int) {};
  std::function<std::string(int)> setValueLabel = [](int value) { return std::to_string(value); };
  int currentValue = 0;
};

/// Cheats that need no code in the panel, which shows each of these tabs:
///
///   cheats.AddCheatButton("Timers", "Start Timer", {"TimerId"}, [&](const auto& inputs) { Start(inputs[0]); });
///
/// Tabs and cheats keep the order in which they were first added; a cheat replaces the one with the same id.
class DeveloperCheat {
 public:
  using Item = std::variant<DeveloperCheatItem, DeveloperCheatItemRangeInt>;
  using Tab = OrderedMap<std::string, Item>;  // by cheat id

  void Add(const std::string& tab, const std::string& cheatId, Item item) { cheats_[tab][cheatId] = std::move(item); }
  // The id is also the caption.
  void AddCheatButton(const std::string& tab, const std::string& cheatId, std::function<void()> callback) {
    AddCheatButton(tab, cheatId, {},
                   [callback = std::move(callback)](const DeveloperCheatItem::Inputs&) { callback(); });
  }
  void AddCheatButton(const std::string& tab, const std::string& cheatId, std::vector<std::string> parameterNames,
                      std::function<void(const DeveloperCheatItem::Inputs&)> callback) {
    Add(tab, cheatId, DeveloperCheatItem{cheatId, std::move(parameterNames), std::move(callback)});
  }

  /// Add nothing while a panel is open.
  OrderedMap<std::string, Tab>& Cheats() { return cheats_; }

 private:
  OrderedMap<std::string, Tab> cheats_;
};

}  // namespace velkor::devtools
