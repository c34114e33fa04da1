#pragma once

#include "base/exceptions.h"
#include "base/reflect/fields.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/replies/latest_spin_converter.h"
#include "games/slots/model/replies/slots_replies.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <exception>
#include <ostream>
#include <span>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::games {
inline void PrintTo(SymbolCoordinate cell, std::ostream* out) { *out << cell.ToString(); }
}  // namespace velkor::games

namespace velkor::slots::test {

using Cells = std::vector<SymbolCoordinate>;

/// "A B C" as a list.
inline std::vector<std::string> Names(const std::string& text) {
  std::istringstream words(text);
  return {std::istream_iterator<std::string>(words), {}};
}

inline std::string Text(std::span<const std::string> names) { return fmt::format("{}", fmt::join(names, " ")); }

/// The padded reels: "A B C | D E F".
inline std::string Text(const SlotsPlayfield& playfield) {
  std::vector<std::string> reels;
  for (int reel = 0; reel < playfield.ReelCount(); ++reel) reels.push_back(Text(playfield.GetPaddedReel(reel)));
  return fmt::format("{}", fmt::join(reels, " | "));
}

/// A document with reels of so many rows, and more members.
inline BasicSlotsConfig MakeConfig(const std::vector<int>& rows, std::string_view members = "") {
  auto config = Read<BasicSlotsConfig>(Json::Parse(fmt::format("{{{}}}", members)));
  for (const int count : rows) {
    config.reels.emplace_back().rows = count;
    config.reels.back().symbolPadding = 1;
  }
  return config;
}

/// A successful reply with padded reels such as "A B C | D E F", and more members. Symbols are numbered in the order
/// in which they first appear.
inline Json MakeReply(const std::string& reelsText, int padding = 0, std::string_view members = "") {
  std::vector<std::string> mapping;
  std::vector<std::vector<int>> reels(1);
  for (const std::string& name : Names(reelsText)) {
    if (name == "|") {
      reels.emplace_back();
      continue;
    }
    const auto index = std::ranges::find(mapping, name) - mapping.begin();
    if (index == std::ssize(mapping)) mapping.push_back(name);
    reels.back().push_back(static_cast<int>(index));
  }
  Json reply = Json::Object({{"ResultCode", 1},
                             {"Reels", Write(reels)},
                             {"SymbolsMapping", Write(mapping)},
                             {"PaddingLengths", Write(std::vector(reels.size(), padding))}});
  for (const auto& [key, value] : Json::Parse(fmt::format("{{{}}}", members)).Members()) reply.Set(key, value);
  return reply;
}

/// The rules of a slot without a context.
struct SlotRulesTest : testing::Test {
  void Configure(const std::vector<int>& rows, std::string_view members = "") { config.Set(MakeConfig(rows, members)); }
  /// Makes that reply the latest spin.
  const LatestSlotsSpin& Spin(const std::string& reels, int padding = 0, std::string_view members = "") {
    latest.Set(converter.GetLatestSlotsSpin(Read<BasicSlotsSpin>(MakeReply(reels, padding, members))));
    return latest.Get();
  }

  Source<BasicSlotsConfig> config;
  WinRule rule = WinRule::Paylines;
  LatestSpinConverter converter{config, rule};
  LatestSpinSource latest;
};

/// Matches a function that throws an error with this text in its message.
inline auto FailsWith(const std::string& text) {
  return testing::Throws<std::exception>(testing::Property(&std::exception::what, testing::HasSubstr(text)));
}

}  // namespace velkor::slots::test
