/*
 * Recognizes tall symbols, each configured as a list of part names from top to bottom, in strips
 * that may cut them off. `Find` picks the config by name, and `GetIndexInTallSymbol` works out
 * which part a strip position holds. Listing, completing and replacing tall symbols all build on
 * that index. A strip that fits two parts equally well throws, so no part is chosen arbitrarily.
 */
#include "games/slots/model/playfield/tall_symbols_model.h"

#include "base/containers/collections.h"
#include "games/slots/model/config/basic_slots_config.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::slots {
namespace {

constexpr const char* kFiller = "Minor1";

/// How many parts lie within the strip when the first lies at `start`; 0 when one of them differs from the strip.
int CountMatchingParts(const std::vector<std::string>& parts, TallSymbolsModel::Strip strip, int start) {
  int count = 0;
  // A negative `start` means that the first parts are cut off above the strip; they are skipped,
  // not counted.
  for (int part = std::max(0, -start); part < std::ssize(parts) && start + part < std::ssize(strip); ++part, ++count) {
    if (strip[start + part] != parts[part]) return 0;
  }
  return count;
}

}  // namespace

bool TallSymbolsModel::HasTallSymbolsConfig() const { return !config_.Get().tallSymbols.empty(); }

const TallSymbolConfig* TallSymbolsModel::Find(std::string_view symbolId) const {
  for (const TallSymbolConfig& tall : config_.Get().tallSymbols) {
    // An entry whose main index lies outside its parts is ignored; of the others, the first that
    // holds the name wins.
    const bool hasMainPart = tall.mainIndex >= 0 && tall.mainIndex < std::ssize(tall.symbols);
    if (hasMainPart && Contains(tall.symbols, symbolId)) return &tall;
  }
  return nullptr;
}

const TallSymbolConfig& TallSymbolsModel::GetTallSymbolConfig(std::string_view symbolId) const {
  if (const TallSymbolConfig* tall = Find(symbolId)) return *tall;
  throw std::invalid_argument(fmt::format("'{}' is not a part of a tall symbol.", symbolId));
}

int TallSymbolsModel::GetIndexInTallSymbol(const TallSymbolConfig& tallSymbol, Strip strip, int stripIndex) {
  if (stripIndex < 0 || stripIndex >= std::ssize(strip)) {
    throw std::invalid_argument(fmt::format("The strip has no index {}.", stripIndex));
  }
  const std::vector<std::string>& parts = tallSymbol.symbols;
  const std::string& symbol = strip[stripIndex];
  if (std::ranges::count(parts, symbol) == 1) return static_cast<int>(std::ranges::find(parts, symbol) - parts.begin());

  int best = 0, bestCount = 0;
  bool isTied = false;
  // Tries the symbol as each part and keeps the longest match. For parts A, A, B and the strip A,
  // B at index 0, part 0 fails on the second symbol and part 1 matches two, so the index is 1.
  for (int part = 0; part < std::ssize(parts); ++part) {
    const int count = CountMatchingParts(parts, strip, stripIndex - part);
    if (count < bestCount) continue;
    isTied = count == bestCount;
    best = part;
    bestCount = count;
  }
  // Checked before the tie, because parts without a match also set `isTied`.
  if (bestCount == 0) {
    throw std::runtime_error(
        fmt::format("Could not find a valid index for tallsymbol {} at strip index {} with symbol {}", tallSymbol.id,
                    stripIndex, symbol));
  }
  if (isTied) {
    throw std::runtime_error(
        fmt::format("Found two indexes with same match lengths {} at strip index {} with symbol {}", tallSymbol.id,
                    stripIndex, symbol));
  }
  return best;
}

std::vector<TallSymbolInstance> TallSymbolsModel::GetTallSymbols(Strip strip) const {
  std::vector<TallSymbolInstance> instances;
  for (int i = 0; i < std::ssize(strip); ++i) {
    const TallSymbolConfig* tall = Find(strip[i]);
    if (!tall) continue;
    const int top = i - GetIndexInTallSymbol(*tall, strip, i);
    instances.push_back({tall, top + tall->mainIndex});
    // Goes on below the last part. A strip that starts with the second of 3 parts has a `top` of
    // -1, and the loop continues at 2.
    i = top + static_cast<int>(tall->symbols.size()) - 1;
  }
  return instances;
}

FilledOutSymbols TallSymbolsModel::FillOutTallSymbols(std::vector<std::string> strip) const {
  if (strip.empty()) return {};
  std::span<const std::string> above, below;
  if (const TallSymbolConfig* tall = Find(strip.front())) {
    // Both spans point into the config, so they survive the insertions; both indices are found
    // before these shift the strip.
    above = std::span(tall->symbols).first(GetIndexInTallSymbol(*tall, strip, 0));
  }
  if (const TallSymbolConfig* tall = Find(strip.back())) {
    below =
        std::span(tall->symbols).subspan(GetIndexInTallSymbol(*tall, strip, static_cast<int>(strip.size()) - 1) + 1);
  }
  strip.insert(strip.begin(), above.begin(), above.end());
  strip.insert(strip.end(), below.begin(), below.end());
  return {std::move(strip), static_cast<int>(above.size()), static_cast<int>(below.size())};
}

FilledOutSymbols TallSymbolsModel::FillOutNonTallSymbols(FilledOutSymbols filled, int maxTop, int maxBottom) {
  for (; filled.topOffset < maxTop; ++filled.topOffset) filled.symbols.emplace(filled.symbols.begin(), kFiller);
  for (; filled.bottomOffset < maxBottom; ++filled.bottomOffset) filled.symbols.emplace_back(kFiller);
  return filled;
}

int TallSymbolsModel::AdvanceIndexUntilNoTallSymbols(Strip strip, int startingIndex, int symbolsCount) const {
  const int size = static_cast<int>(strip.size());
  // The second modulo brings negative indices into range: -1 of 10 becomes 9.
  const auto wrap = [size](int index) { return (index % size + size) % size; };
  for (int shift = 0; shift < size; ++shift) {
    int free = 0;
    while (free < symbolsCount && !IsInTallSymbol(strip[wrap(startingIndex + shift + free)])) ++free;
    // Only a shifted result is wrapped; an unshifted start comes back as given, as it does when no
    // free run exists.
    if (free >= symbolsCount) return shift == 0 ? startingIndex : wrap(startingIndex + shift);
  }
  return startingIndex;
}

std::vector<std::string> TallSymbolsModel::GetPartialSymbolReplacements(Strip shownSymbols) const {
  const TallSymbolConfig* tall = shownSymbols.empty() ? nullptr : Find(shownSymbols.front());
  if (!tall) return {};
  const size_t part = GetIndexInTallSymbol(*tall, shownSymbols, 0);
  if (part == 0) return {};
  std::vector<std::string> replacements = tall->partialTallSymbolReplacements;
  // Never longer than the parts left below the cut or the symbols shown: a list of 3 with 2 parts
  // left is cut to 2.
  replacements.resize(std::min({replacements.size(), tall->symbols.size() - part, shownSymbols.size()}));
  return replacements;
}

}  // namespace velkor::slots
