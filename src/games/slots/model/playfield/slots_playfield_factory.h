#pragma once

#include "games/slots/model/playfield/slots_playfield.h"
#include "games/slots/model/playfield/tall_symbols_model.h"

#include <string>
#include <vector>

namespace velkor::slots {

/// Each reel's symbols as indices into the reply's symbol mapping, padding included.
using ReelsBySymbolIndex = std::vector<std::vector<int>>;

class SlotsPlayfieldFactory {
 public:
  INJECT(SlotsPlayfieldFactory(const Source<BasicSlotsConfig>& config)) : config_(config), tallSymbols_(config) {}

  /// Names the symbols, completes tall symbols that are cut at a reel's ends, and pads the other reels to match.
  /// Throws when the lists don't fit each other or the configured reels.
  SlotsPlayfield GetPlayfield(const ReelsBySymbolIndex& reels, const std::vector<std::string>& symbolsMapping,
                              const std::vector<int>& symbolsPadding) const;

 private:
  const Source<BasicSlotsConfig>& config_;
  TallSymbolsModel tallSymbols_;
};

/// Throws `std::invalid_argument` for an index outside the mapping.
const std::string& GetSymbolName(const std::vector<std::string>& symbolsMapping, int index);

}  // namespace velkor::slots
