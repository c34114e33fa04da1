/*
 * Feeds small JSON configurations to the slot config and the models built on it, and checks what
 * is derived, defaulted, reported or rejected. Configure replaces the fixture's shared config, and
 * a model made from that config earlier follows the replacement. Errors take three routes:
 * Validate throws for a slot that can't be played, FindMistakes lists entries that the slot can do
 * without, and RecordCheck collects unknown keys while the JSON is read.
 */
#include "base/reflect/record_check.h"
#include "games/slots/model/config/reels_model.h"
#include "games/slots/model/config/symbol_order.h"
#include "games/slots/model/playfield/cached_paylines_model.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

using testing::ElementsAre;

using SlotConfigTest = SlotRulesTest;

TEST_F(SlotConfigTest, RequiredBundlesLeaveOutExpressionsAndAssetsThatLoadLater) {
  Configure({3}, R"(
      "Symbols": [{"Key": "A", "Value": {"Prefab": {"Bundle": "symbols", "Asset": "A"}}},
                  {"Key": "B", "Value": {"Prefab": {"Bundle": "@Bundle", "Asset": "B"}}}],
      "Payline": {"Material": {"Bundle": "lines"}, "HighlightBox": {"Prefab": {"Bundle": "box"}},
                  "HighlightBoxEffects": [{"Key": "Glow", "Value": {"Prefab": {"Bundle": "glow"}}}]},
      "Win": {"HighlightBoxEffects": {"Glow": {"Prefab": {"Bundle": "later"}}}},
      "Popsicle": {"Prefab": {"Bundle": "later"}, "PlusButtonSound": {"Bundle": "sounds"}})");
  // The names come back sorted. "@Bundle" is an expression rather than a name and is left out, as
  // are the effects of Win and the prefab of Popsicle, whereas the sound in the same Popsicle
  // section is required.
  EXPECT_THAT(config.Get().GetRequiredBundles(), ElementsAre("box", "glow", "lines", "sounds", "symbols"));

  for (const char* incomplete : {R"("FreeSpinAccumulator": {})", R"("Payline": {})", R"("Paytable": {})"}) {
    Configure({3},
              fmt::format(R"("Symbols": [{{"Key": "A", "Value": {{"Prefab": {{"Bundle": "b"}}}}}}], {})", incomplete));
    // Each of these sections is accepted while empty until its bundles are asked for; then the
    // missing part throws, even though the symbol's own bundle is complete.
    EXPECT_THROW(config.Get().GetRequiredBundles(), ConfigException) << incomplete;
  }
}

TEST_F(SlotConfigTest, KeysWithoutAnEffectPassTheContentCheck) {
  // Has to exist before Configure, since it gathers mistakes while the configuration is being
  // read.
  RecordCheck check;
  Configure({3}, R"(
      "Popsicle": {"IdleMessageKeyArgs": [{"Key": "IDLE", "Args": ["1"]}], "SpinMessageKey": "SPIN", "SpinMesage": ""},
      "Payline": {"CycleMaskTime": 100, "MaskOffset": {"x": 1}, "DefaultStyleId": "Thin"},
      "Paytable": {"JackpotCard": {"Entries": [["a"]]}, "PaylineCard": {"PaylineDisplay": {"Rows": 2}}})");
  // Only the misspelt key is reported, with its full path. The other keys are known to the records
  // even where they change nothing.
  EXPECT_THAT(check.mistakes, ElementsAre(testing::Field(&RecordCheck::Mistake::path, "Popsicle.SpinMesage")));
}

TEST_F(SlotConfigTest, ASlotWithoutUsableReelsIsRejected) {
  // 1e40 is too large for a float and becomes infinite. The 31 appears as 31000 in the message
  // because times are converted to thousandths before their range is checked.
  const std::pair<const char*, const char*> kCases[] = {
      {R"("Reels": [{"Rows": 0}])", "A reel has 0 Rows"},
      {R"("Reels": [{"Rows": 3, "AccelerationTime": 1e40}])", "a time or distance of inf"},
      {R"("Reels": [{"Rows": 3, "ReelStop": {"SettleTime": 31}}])", "a time or distance of 31000"},
  };
  for (const auto& [members, message] : kCases) {
    EXPECT_THAT([&] { MakeConfig({3}, members).Validate(); }, FailsWith(message));
  }
}

TEST_F(SlotConfigTest, AWrongEntryIsNamedButTheSlotPlaysWithoutIt) {
  // Gives the combined symbol a valid id, so that the only thing wrong in such a case is its list
  // of parts.
  const auto combined = [](const char* parts) {
    return fmt::format(R"("CombinedSymbols": [{{"CombinedSymbolId": "Big", "CombinableSymbols": [{}]}}])", parts);
  };
  // MainIndex counts from 0, so a tall symbol with one part has no part 1. In the last case A and
  // B both lack a Position and both count as [0,0], which makes them duplicates.
  const std::pair<std::string, const char*> kCases[] = {
      {R"("TallSymbols": [{"Id": "T", "Symbols": ["A"], "MainIndex": 1}])", "has no part 1"},
      {R"("TallSymbols": [{"Id": "T", "Symbols": ["X"]}, {"Id": "U", "Symbols": ["X"]}])", "part of two tall symbols"},
      {R"("SymbolInteractions": [{"DestinationKey": "A"}])", "SymbolInteractions[0]: Cannot load"},
      {R"("CombinedSymbols": [{}])", "CombinedSymbolId cannot be null."},
      {R"("CombinedSymbols": [{"CombinableSymbols": [{"Symbol": "A"}]}])", "CombinedSymbolId cannot be null."},
      {combined(""), "cannot be null or empty."},
      {combined("{}"), "Symbol cannot be null"},
      {combined(R"({"Symbol": "A", "Position": [1, 0]})"), "at least one item with Position [0,0]."},
      {combined(R"({"Symbol": "A"}, {"Symbol": "B"})"), "must not have duplicates."},
  };
  for (const auto& [members, message] : kCases) {
    Configure({3}, members);
    EXPECT_NO_THROW(config.Get().Validate()) << message;
    // One configuration may yield several mistakes, so their texts are joined and the expected one
    // may be anywhere among them.
    std::string mistakes;
    for (const JsonError& mistake : config.Get().FindMistakes()) mistakes += mistake.what() + std::string("\n");
    EXPECT_THAT(mistakes, testing::HasSubstr(message));
  }
}

TEST_F(SlotConfigTest, TheFullFormOfPaylinesWinsAndOnlyPaylineGamesHaveAny) {
  // Made before any of the configurations below and never renewed: its cached lines have to follow
  // both a new config and a changed rule.
  const CachedPaylinesModel paylines(config, rule);
  Configure({3}, R"("Payline": {"Lines": [[1, 1, 1], [0, 0, 0]]})");
  // Ids count from 1 while indexes count from 0, so the line at index 1 has the id "2".
  EXPECT_EQ(paylines.GetCachedPaylines().at(1).id, "2");
  EXPECT_THAT(paylines.GetCachedPaylines().at(1).lineConfig.pos, ElementsAre(0, 0, 0));

  Configure({3}, R"("Payline": {"Lines": [[1], [0]], "LineConfigs": [{"Pos": [2]}]})");
  // LineConfigs replaces Lines as a whole instead of being added to it: one line is left, at row
  // 2.
  EXPECT_EQ(paylines.GetCachedPaylines().size(), 1u);
  EXPECT_THAT(*config.Get().payline->FindLine(0), ElementsAre(2));
  rule = WinRule::Ways;
  EXPECT_TRUE(paylines.GetCachedPaylines().empty());
}

TEST_F(SlotConfigTest, ASymbolsOwnLayersReplaceAllOfTheSections) {
  Configure({3},
            R"("Payline": {}, "Win": {"SortingLayerBG": "Back", "SymbolLayers": {"W": {"SortingLayerWinFG": "Top"}}})");
  // A Payline section sets the symbols' sorting layers by default and a Win section doesn't, but
  // an entry for a single symbol under Win does.
  EXPECT_TRUE(config.Get().payline->GetLayers("A").setSymbolSortingLayers);
  const WinConfig& win = *config.Get().win;
  EXPECT_FALSE(win.GetLayers("A").setSymbolSortingLayers);
  EXPECT_EQ(win.GetLayers("A").sortingLayerBG, "Back");
  EXPECT_TRUE(win.GetLayers("W").setSymbolSortingLayers);
  // The entry for W is not merged with its section, so "Back" doesn't carry over to it.
  EXPECT_EQ(win.GetLayers("W").sortingLayerBG, "");
}

TEST_F(SlotConfigTest, AReelsPaddingsIncludeTheCommonOne) {
  Configure({}, R"("Reels": [{"Rows": 3, "SymbolPadding": 2, "SymbolPrePadding": 1}])");
  const ReelsModel reels(config);
  // The common padding of 2 is added to each side: 2 + 1 before the symbols and 2 + 0 after them.
  EXPECT_EQ(reels.GetReel(0).symbolPrePadding, 3);
  EXPECT_EQ(reels.GetReel(0).symbolPostPadding, 2);
  EXPECT_THAT([&] { reels.GetReel(1); }, FailsWith("No reel config found for reel index '1'."));
}

TEST_F(SlotConfigTest, CellsThatAnEventDoesNotListComeLastInTheirOwnOrder) {
  Configure({3}, R"("OrderedSymbols": {"Glow": [[1, 0], [0, 0]]})");
  const Cells cells{{2, 2}, {0, 0}, {2, 1}, {1, 0}};
  // The listed cells come first in the order of the list, not of the input. The unlisted {2, 2}
  // and {2, 1} follow as they were given, without being sorted.
  EXPECT_EQ(GetOrderedSymbols(config.Get(), "Glow", cells), (Cells{{1, 0}, {0, 0}, {2, 2}, {2, 1}}));
  EXPECT_EQ(GetOrderedSymbols(config.Get(), "Other", cells), cells);
}

}  // namespace
}  // namespace velkor::slots::test
