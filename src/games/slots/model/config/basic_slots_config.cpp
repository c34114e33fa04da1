/*
 * Checks a slot's document and answers lookups in it. `Validate` and `GetRequiredBundles` throw at
 * the first thing they find missing or out of range, while `FindMistakes` runs both, catches what
 * they throw and adds further checks, so that one pass reports many mistakes. The helpers divide
 * the same way: those built on `Check` throw, and the `AddMistakes` functions append to a list.
 * The lookups don't throw for an unknown name, but return an empty value or `INT_MAX`.
 */
#include "games/slots/model/config/basic_slots_config.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "base/text/nearest_name.h"

#include <fmt/core.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <initializer_list>

namespace velkor::slots {
namespace {

// Limits the rows of a reel and also each of its three paddings.
constexpr int kMostRows = 100;
/// Milliseconds or units of distance. With much more, a spin would never end.
constexpr float kLongestMotion = 30'000;

// The arguments are evaluated even when the condition holds, so they must be valid to compute in
// either case.
template <class... Args>
void Check(bool holds, fmt::format_string<Args...> message, Args&&... args) {
  if (!holds) throw ConfigException(fmt::format(message, std::forward<Args>(args)...));
}

void ValidateMotion(std::initializer_list<float> timesAndDistances) {
  for (const float value : timesAndDistances) {
    // The absolute value bounds negative numbers too: -40000 is refused, as is NaN, for which the
    // comparison is false.
    Check(std::abs(value) <= kLongestMotion, "The reels have a time or distance of {}; expected {} at most.", value,
          kLongestMotion);
  }
}

// Writes into the caller's set through a reference, so it must not outlive that set. `Add` takes
// an asset that may be absent, while `Require` throws without one.
class BundleSet {
 public:
  explicit BundleSet(std::set<std::string>& bundles) : bundles_(bundles) {}

  void Add(const std::optional<config::AssetData>& asset) { games::AddRequiredBundle(bundles_, asset); }
  void Require(const std::optional<config::AssetData>& asset, std::string_view owner) {
    // An asset that is present but equal to a default one counts as missing.
    Check(asset && *asset != config::AssetData(), "{} lacks a required prefab.", owner);
    Add(asset);
  }

 private:
  std::set<std::string>& bundles_;
};

void ValidateTallSymbols(const std::vector<TallSymbolConfig>& tallSymbols) {
  // The views point at strings in the config, which outlives this call.
  std::set<std::string_view> ids, parts;
  for (const TallSymbolConfig& tall : tallSymbols) {
    Check(ids.insert(tall.id).second, "Two tall symbols have the id '{}'.", tall.id);
    // An empty list of symbols fails here for any index, so a tall symbol needs at least one part.
    Check(tall.mainIndex >= 0 && tall.mainIndex < std::ssize(tall.symbols), "Tall symbol '{}' has no part {}.", tall.id,
          tall.mainIndex);
    for (const std::string& part : tall.symbols) {
      Check(!parts.contains(part), "'{}' is a part of two tall symbols.", part);
    }
    // The parts are added after the loop over them, so a symbol may repeat a part of its own.
    // Parts A, A pass; A, B followed by another symbol's B, C fail at B.
    parts.insert(tall.symbols.begin(), tall.symbols.end());
  }
}

void ValidateCombinedSymbol(const CombinedSymbolConfig& combined) {
  Check(!combined.combinedSymbolId.empty(), "CombinedSymbol's CombinedSymbolId cannot be null.");
  Check(!combined.combinableSymbols.empty(), "CombinedSymbol's CombinableSymbols cannot be null or empty.");
  std::set<SymbolCoordinate> positions;
  for (const CombinableSymbolConfig& part : combined.combinableSymbols) {
    Check(!part.symbol.empty(), "CombinableSymbolConfig's Symbol cannot be null");
    positions.insert(part.position);
  }
  // The other positions are offsets from this part, and `FitsReels` relies on it when it tries
  // visible cells as the origin.
  Check(positions.contains({0, 0}),
        "CombinedSymbols's CombinableSymbol must have at least one item with Position [0,0].");
  // The set drops repeated positions: [0,0], [0,1] and [0,1] leave 2 of 3, so the sizes differ.
  Check(positions.size() == combined.combinableSymbols.size(),
        "CombinedSymbol's CombinableSymbol Positions must not have duplicates.");
}

bool HasVisibleCell(const BasicSlotsConfig& config, SymbolCoordinate cell) {
  // The reel index must be tested before the rows, because it is used to index `reels`. Padding
  // rows aren't visible cells.
  return cell.reelIndex >= 0 && cell.reelIndex < std::ssize(config.reels) && cell.symbolIndex >= 0 &&
         cell.symbolIndex < config.reels[cell.reelIndex].rows;
}

/// Whether there is a place on the reels for all its parts.
bool FitsReels(const BasicSlotsConfig& config, const CombinedSymbolConfig& combined) {
  // Tries each visible cell as the origin and shifts the parts by it. Parts at [0,0] and [1,0] fit
  // on two reels of 3 rows at the first try, but on a single reel no origin works.
  for (int reel = 0; reel < std::ssize(config.reels); ++reel) {
    for (int row = 0; row < config.reels[reel].rows; ++row) {
      const auto isVisible = [&](const CombinableSymbolConfig& part) {
        return HasVisibleCell(config, part.position + SymbolVector{reel, row});
      };
      if (std::ranges::all_of(combined.combinableSymbols, isVisible)) return true;
    }
  }
  return false;
}

/// Cells and reels that nobody sees.
void AddMistakesOfPlaces(const BasicSlotsConfig& config, std::vector<JsonError>& mistakes) {
  constexpr float kScreenWidth = 1920, kScreenHeight = 1080;
  for (size_t i = 0; i < config.reels.size(); ++i) {
    const ReelConfig& reel = config.reels[i];
    // The position of the last visible row: from y 300 with an offset of -150 and 5 rows it is 300
    // - 600 = -300.
    const Vector3 last = reel.zeroPosition + reel.symbolOffset * static_cast<float>(reel.rows - 1);
    const auto isOutside = [](Vector3 p) {
      // Positions are measured from the middle of the screen, so x may reach 960 and y 540 in
      // either direction.
      return std::abs(p.x) > kScreenWidth / 2 || std::abs(p.y) > kScreenHeight / 2;
    };
    const std::string key = fmt::format("Reels[{}].ZeroPosition", i);
    if (isOutside(reel.zeroPosition) || isOutside(last)) mistakes.emplace_back("the reel leaves the screen", key);
    // Comparing with earlier reels alone reports each pair once, at the later reel.
    for (size_t other = 0; other < i; ++other) {
      if (config.reels[other].zeroPosition == reel.zeroPosition)
        mistakes.emplace_back(fmt::format("the reel covers reel {}", other), key);
    }
    // Rows are numbered from the first visible one, so those before it are negative. With 3 rows,
    // a padding of 1 and a pre-padding of 1, `first` is -2 and `end` is 4, which allows -2 to 3.
    const int first = -reel.symbolPadding - reel.symbolPrePadding;
    const int end = reel.rows + reel.symbolPadding + reel.symbolPostPadding;
    for (const auto& [event, rows] : reel.orderedSymbols) {
      for (const int row : rows) {
        if (row < first || row >= end)
          mistakes.emplace_back(fmt::format("there is no row {}: the reel has {} to {}", row, first, end - 1),
                                fmt::format("Reels[{}].OrderedSymbols.{}", i, event));
      }
    }
  }
  for (const CombinedSymbolConfig& combined : config.combinedSymbols) {
    if (!FitsReels(config, combined))
      mistakes.emplace_back("its parts never fit on the reels",
                            fmt::format("CombinedSymbols[{}]", combined.combinedSymbolId));
  }
  for (const auto& [event, cells] : config.orderedSymbols) {
    for (const SymbolCoordinate cell : cells) {
      // Here a cell must be visible, whereas the reel's own ordered rows above may lie in its
      // padding.
      if (!HasVisibleCell(config, cell))
        mistakes.emplace_back(fmt::format("[{}, {}] isn't a cell of the reels", cell.reelIndex, cell.symbolIndex),
                              "OrderedSymbols." + event);
    }
  }
}

/// Numbers of symbols that never come.
void AddMistakesOfCounts(const BasicSlotsConfig& config, std::vector<JsonError>& mistakes) {
  // Stands in for a missing section so that the loop has no rules to visit. As both branches are
  // const objects that outlive the loop, the rules are read in place.
  static const AnticipationConfig kNone;
  for (const AnticipationConfig::RuleConfig& rule : (config.anticipation ? *config.anticipation : kNone).rules) {
    const auto isBefore = [&](int reel) { return reel < rule.reelIndex; };
    // Without listed reels, those left of the rule's reel count; otherwise the listed ones among
    // them.
    const auto reelsBefore = rule.reels.empty() ? rule.reelIndex : std::ranges::count_if(rule.reels, isBefore);
    // An empty list of rows counts as one symbol per reel. For reel 3 with reels 0, 2 and 4
    // listed, two come before it: the most is 2 without rows and 4 with two rows.
    const auto most = reelsBefore * std::max<ptrdiff_t>(1, std::ssize(rule.rows));
    for (const int count : rule.symbolCounts) {
      if (count > most)
        mistakes.emplace_back(fmt::format("the reels before reel {} never show {}", rule.reelIndex, count),
                              "Anticipation.Rules.SymbolCounts");
    }
  }
  for (const FillPaylineCelebrationInfo& celebration : config.fillPaylineCelebration) {
    for (const int count : celebration.counts) {
      // A line takes one symbol per reel, so on 5 reels a count of 6 is reported.
      if (count > std::ssize(config.reels))
        mistakes.emplace_back(fmt::format("no line has {} symbols", count),
                              fmt::format("FillPaylineCelebration[{}].Counts", celebration.id));
    }
  }
}

}  // namespace

std::set<std::string> BasicSlotsConfig::GetRequiredBundles() const {
  std::set<std::string> all = GameConfig::GetRequiredBundles();
  // Adds to the base class's bundles in `all`, which is returned at the end.
  BundleSet bundles(all);
  Check(!slotsSymbols.IsEmpty(), "The slot has no Symbols.");
  for (const auto& [id, symbol] : slotsSymbols) {
    // Without a "Value" it has no art of its own, like the lower half of a tall symbol.
    if (WriteWithoutDefaults(symbol).Size() > 0) bundles.Require(symbol.prefab, fmt::format("Symbol '{}'", id));
  }
  // The section is optional, but once it exists each of these six prefabs is required.
  if (const auto& meter = freeSpinAccumulator) {
    for (const auto* prefab : {&meter->dooberPrefab, &meter->burstPrefab, &meter->iconEmptyPrefab,
                               &meter->iconFilledPrefab, &meter->meterEffectPrefab, &meter->roundelPrefab}) {
      bundles.Require(*prefab, "FreeSpinAccumulator");
    }
  }
  if (payline) {
    // Must come before the two are dereferenced below.
    Check(payline->highlightBox && payline->highlightBoxEffects, "Payline needs HighlightBox and HighlightBoxEffects.");
    // The material and the sounds of the popsicle may be absent, so they are added without the
    // check for prefabs.
    bundles.Add(payline->material);
    bundles.Require(payline->highlightBox->prefab, "Payline's HighlightBox");
    for (const auto& [id, effect] : *payline->highlightBoxEffects) {
      bundles.Require(effect.prefab, fmt::format("Highlight box effect '{}'", id));
    }
  }
  if (paytable) {
    bundles.Require(paytable->prefab, "Paytable");
    if (paytable->paylineCard) bundles.Require(paytable->paylineCard->prefab, "PaylineCard");
  }
  if (popsicle) {
    for (const auto* sound : {&popsicle->autoSpinButtonSound, &popsicle->lockedButtonSound, &popsicle->maxButtonSound,
                              &popsicle->minusButtonSound, &popsicle->plusButtonSound}) {
      bundles.Add(*sound);
    }
  }
  return all;
}

const std::string& BasicSlotsConfig::DefaultInitSettingId() const {
  if (!init) throw ConfigException("The slot has no Init.");
  return init->defaultInitSettingId;
}

const SymbolConfig& BasicSlotsConfig::GetSymbolConfig(std::string_view symbolName) const {
  // Static, because the method returns a reference that must stay valid after the call.
  static const SymbolConfig kNone;
  if (const SymbolConfig* symbol = slotsSymbols.Find(symbolName)) return *symbol;
  QvLog::LogError("Missing symbol for '{}' in config.", symbolName);
  return kNone;
}

void BasicSlotsConfig::Validate() const {
  Check(!reels.empty(), "The slot has no Reels.");
  for (const ReelConfig& reel : reels) {
    Check(reel.rows > 0 && reel.rows <= kMostRows, "A reel has {} Rows; expected 1 to {}.", reel.rows, kMostRows);
    for (const int padding : {reel.symbolPadding, reel.symbolPrePadding, reel.symbolPostPadding}) {
      Check(padding >= 0 && padding <= kMostRows, "A reel has a padding of {}; expected 0 to {}.", padding, kMostRows);
    }
    ValidateMotion({reel.spinStartDelay, reel.spinStopDelay, reel.slamStopDelay, reel.backSpinTime,
                    reel.backSpinDistance, reel.accelerationTime, reel.introDropInDelay, reel.introDropInTime,
                    reel.outroRiseOutDelay, reel.outroRiseOutTime});
    // These two times are in seconds, so they are scaled to milliseconds for the shared limit: 0.5
    // counts as 500, and anything over 30 is refused.
    if (const auto& stop = reel.reelStop)
      ValidateMotion({stop->minimumOverSpin, stop->bounceBack, stop->bounceBackTime * 1000, stop->settleTime * 1000});
  }
  ValidateMotion({minimumSpinTime});
}

std::vector<JsonError> BasicSlotsConfig::FindMistakes() const {
  std::vector<JsonError> mistakes;
  // Turns a `ConfigException` into an entry and lets other exceptions through. Since a check stops
  // at its first throw, it adds one mistake at most per call.
  const auto addThrown = [&](const auto& check) {
    try {
      check();
    } catch (const ConfigException& error) {
      mistakes.emplace_back(error.what());
    }
  };
  addThrown([this] { Validate(); });
  addThrown([this] { GetRequiredBundles(); });
  addThrown([this] { ValidateTallSymbols(tallSymbols); });
  // Each combined symbol gets its own call, so one bad entry doesn't hide the next. The tall
  // symbols are checked together because their ids and parts are compared with each other.
  for (const CombinedSymbolConfig& combined : combinedSymbols) addThrown([&] { ValidateCombinedSymbol(combined); });
  for (size_t i = 0; i < symbolInteractions.size(); ++i) {
    if (symbolInteractions[i].originKey.empty())
      mistakes.emplace_back("Cannot load a Symbol Overlay Event Interaction with null OriginKey.",
                            fmt::format("SymbolInteractions[{}]", i));
  }

  for (const auto& [id, strip] : reelStrips) {
    if (strip.symbols.empty()) mistakes.emplace_back("the strip is empty", fmt::format("ReelStrips[{}].Symbols", id));
  }
  // Both run even when `Validate` has thrown above, so they can't assume that there are reels or
  // that the row counts are in range.
  AddMistakesOfPlaces(*this, mistakes);
  AddMistakesOfCounts(*this, mistakes);
  return mistakes;
}

int BasicSlotsConfig::MaxRows() const {
  // Stays 0 when there are no reels.
  int rows = 0;
  for (const ReelConfig& reel : reels) rows = std::max(rows, reel.rows);
  return rows;
}

const std::vector<std::string>& BasicSlotsConfig::GetSymbolsForGroup(std::string_view group) const {
  static const std::vector<std::string> kNone;
  // If a group is bound twice, the first binding wins.
  const auto binding = std::ranges::find(symbolGroupBindings, group, &SymbolGroupBindingConfig::group);
  return binding == symbolGroupBindings.end() ? kNone : binding->symbols;
}

int BasicSlotsConfig::GetOrderedSymbolIndex(std::string_view eventName, SymbolCoordinate cell) const {
  const std::vector<SymbolCoordinate>* order = orderedSymbols.Find(eventName);
  if (!order) return INT_MAX;
  const auto place = std::ranges::find(*order, cell);
  // If the event lists [2,0] and then [0,0], these give 0 and 1, and [1,0] gives `INT_MAX`. In an
  // ascending sort the unlisted cells therefore come last.
  return place == order->end() ? INT_MAX : static_cast<int>(place - order->begin());
}

}  // namespace velkor::slots
