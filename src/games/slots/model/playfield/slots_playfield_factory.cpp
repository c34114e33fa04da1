/*
 * Turns the symbol indices of a reply into a playfield in two passes. The first names each reel's
 * symbols and completes the tall symbols at its ends, recording the most that any reel gained at
 * the top and at the bottom. The second fills the other reels up to those maxima, so that all of
 * them shift by the same amount. Input that doesn't fit throws before a playfield is built.
 */
#include "games/slots/model/playfield/slots_playfield_factory.h"

#include "base/exceptions.h"
#include "games/slots/model/config/basic_slots_config.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::slots {

const std::string& GetSymbolName(const std::vector<std::string>& symbolsMapping, int index) {
  if (index < 0 || index >= std::ssize(symbolsMapping)) {
    throw std::invalid_argument(fmt::format("Could not find symbol name for index '{}'.", index));
  }
  return symbolsMapping[index];
}

SlotsPlayfield SlotsPlayfieldFactory::GetPlayfield(const ReelsBySymbolIndex& reels,
                                                   const std::vector<std::string>& symbolsMapping,
                                                   const std::vector<int>& symbolsPadding) const {
  const std::vector<ReelConfig>& configs = config_.Get().reels;
  if (reels.size() != symbolsPadding.size()) {
    throw std::invalid_argument("Cannot create SlotsPlayfield if reel length and padding length are different.");
  }
  if (configs.empty()) throw ConfigException("Cannot create SlotsPlayfield if reels config is null.");
  if (reels.size() != configs.size()) {
    throw ConfigException("Cannot create SlotsPlayfield if reel length and reels config length are different.");
  }

  std::vector<FilledOutSymbols> filled;
  filled.reserve(reels.size());
  int maxTop = 0, maxBottom = 0;
  for (size_t i = 0; i < reels.size(); ++i) {
    // Padding and rows must fit in the reel, because `GetVisibleReel` takes its window without a
    // check: 5 symbols with 3 rows allow a padding of at most 2.
    if (symbolsPadding[i] < 0 || symbolsPadding[i] > std::ssize(reels[i]) - configs[i].rows) {
      throw std::invalid_argument(fmt::format("Reel {} has {} symbols, which don't hold a padding of {} and {} rows.",
                                              i, reels[i].size(), symbolsPadding[i], configs[i].rows));
    }
    std::vector<std::string> names;
    names.reserve(reels[i].size());
    for (const int index : reels[i]) names.push_back(GetSymbolName(symbolsMapping, index));
    filled.push_back(tallSymbols_.FillOutTallSymbols(std::move(names)));
    maxTop = std::max(maxTop, filled.back().topOffset);
    maxBottom = std::max(maxBottom, filled.back().bottomOffset);
  }

  std::vector<SlotsPlayfield::Reel> result(reels.size());
  for (size_t i = 0; i < reels.size(); ++i) {
    SlotsPlayfield::Reel& reel = result[i];
    reel.rows = configs[i].rows;
    // Tall parts and fillers together add `maxTop` symbols above each reel: with a padding of 1
    // and a `maxTop` of 2, row 0 is at index 3.
    reel.padding = symbolsPadding[i] + maxTop;
    // Taken before `filled[i]` is moved from and before the fillers raise its offsets, so fillers
    // don't count as inserted.
    reel.insertedOnTop = filled[i].topOffset;
    reel.insertedAtBottom = filled[i].bottomOffset;
    reel.symbols = TallSymbolsModel::FillOutNonTallSymbols(std::move(filled[i]), maxTop, maxBottom).symbols;
  }
  return SlotsPlayfield(std::move(result));
}

}  // namespace velkor::slots
