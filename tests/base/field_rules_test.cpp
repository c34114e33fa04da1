/*
 * Checks the rules that Describe functions attach to members, and the paths under which broken
 * rules are reported. Read isn't handed the RecordCheck: it reports to the one that exists while
 * it runs, so the check has to be created first. AcceptedDefaults works the same way and loosens
 * the rules during its lifetime. Mistakes are collected, not thrown, so one record can report
 * several.
 */
#include "base/reflect/field_rules.h"

#include "base/reflect/accepted_defaults.h"
#include "base/reflect/member_forms.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::tests {

struct Prize {
  std::string id, name;
  int points = 0;
};
void Describe(Fields& f, Prize& p) { f("Id", p.id)("Name", p.name)("Points", p.points); }

struct MainPrize {
  int chips = 0;
};
void Describe(Fields& f, MainPrize& p) { f.Required("Chips", p.chips); }

struct Game {
  float chance = 0, delay = 0;
  int rounds = 0, minLevel = 0, maxLevel = 0;
  std::optional<int> price;
  std::vector<int> bets, reels;
  std::vector<std::string> names, strip;
  std::vector<Prize> prizes, others;
  OrderedMap<std::string, std::vector<int>> pays;
  OrderedMap<std::string, Prize> symbols;
  std::string scatter;
  std::optional<MainPrize> mainPrize;
};
void Describe(Fields& f, Game& g) {
  // WinChance and StartDelay are given no rule here, yet the tests expect limits for them: at most
  // 1 for the chance and at least 0 for the delay.
  f("WinChance", g.chance)("StartDelay", g.delay)("Price", g.price, Positive);
  f("Rounds", g.rounds, Positive)("MinLevel", g.minLevel)("MaxLevel", g.maxLevel, Names<"level">);
  // Rules joined with & must all hold: [10, 50, 25] fails by its order, [5] by its size.
  f("Bets", g.bets, Rising & AtLeast<10>)("Reels", g.reels, Distinct & Within<0, 4>);
  f("Names", g.names, Distinct)("Strip", g.strip, Names<"symbol">);
  // Points may stay equal from one prize to the next, but not fall. Others define their names
  // through the member Name instead of the Id.
  f("Prizes", g.prizes, NeverFallingBy<"Points">)("Others", g.others, Defines<"prize", "Name">);
  // NeverFalling looks at each list of the map by itself: Owl may start with 3 although Fox ended
  // with 5.
  f("Pays", g.pays, NeverFalling)("Symbols", g.symbols, AsIdArray & Defines<"symbol">);
  f("Scatter", g.scatter, Names<"symbol">)("MainPrize", g.mainPrize);
}

std::vector<std::string> MistakesIn(std::string_view json) {
  RecordCheck check;
  // The game itself is dropped; only what the check has noted counts.
  Read<Game>(Json::Parse(json));
  std::vector<std::string> lines;
  for (const RecordCheck::Mistake& mistake : check.mistakes) lines.push_back(mistake.path + ": " + mistake.message);
  return lines;
}

TEST(FieldRulesTest, EachRuleNamesThePlaceThatBreaksIt) {
  // Each record breaks exactly one rule, as ElementsAre would fail on a second mistake.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"WinChance": 1.5})", "WinChance: 1.5 must be at most 1"},
      {R"({"StartDelay": -2})", "StartDelay: -2 must be at least 0"},
      {R"({"Price": 0})", "Price: 0 must be above 0"},
      {R"({"Bets": [10, 50, 25]})", "Bets[2]: 25 must be above 50, the value before it"},
      {R"({"Bets": [5]})", "Bets[0]: 5 must be at least 10"},
      {R"({"Reels": [1, 1]})", "Reels[1]: 1 is there twice"},
      {R"({"Names": ["a", "b", "a"]})", "Names[2]: \"a\" is there twice"},
      {R"({"Prizes": [{"Id": "a"}, {"Id": "a", "Points": 1}]})", "Prizes[1]: \"a\" is there twice"},
      {R"({"Prizes": [{"Id": "a", "Points": 2}, {"Id": "b", "Points": 1}]})",
       "Prizes[1].Points: 1 must be at least 2, the value before it"},
      {R"({"Others": [{"Id": "a", "Name": "x"}, {"Id": "b", "Name": "x"}]})",
       "Others[1]: there is more than one prize \"x\""},
      {R"({"Pays": {"Fox": [0, 5, 5], "Owl": [3, 2]}})", "Pays.Owl[1]: 2 must be at least 3, the value before it"},
      {R"({"MainPrize": {}})", "MainPrize.Chips: is missing, but required"},
  };
  for (const auto& [json, mistake] : cases) EXPECT_THAT(MistakesIn(json), testing::ElementsAre(mistake)) << json;
  // What just passes: limits are inclusive, null skips Positive, a strip may repeat its symbols,
  // and prizes without an Id don't count as duplicates.
  EXPECT_THAT(MistakesIn(R"({"WinChance": 1, "StartDelay": 0, "Price": null, "Bets": [10, 20], "Strip": ["a", "a"],
                             "Prizes": [{"Points": 1}, {"Points": 1}]})"),
              testing::IsEmpty());
}

TEST(FieldRulesTest, ADefaultMayBeWrittenOut) {
  const AcceptedDefaults defaults;
  // Rounds of 0 aren't positive, but 0 is the member's default and so accepted here, as are the
  // two empty Ids.
  EXPECT_THAT(MistakesIn(R"({"Rounds": 0, "MinLevel": 5, "MaxLevel": 0, "Others": [{"Id": ""}, {"Id": ""}]})"),
              testing::IsEmpty());
  // -1 is neither positive nor the default. "Chip" isn't "Chips", so the required member is still
  // missing.
  EXPECT_THAT(MistakesIn(R"({"Rounds": -1, "MinLevel": 5, "MaxLevel": 4, "MainPrize": {"Chip": 0}})"),
              testing::SizeIs(4));
  RecordCheck check;
  Read<Game>(Json::Parse(R"({"MaxLevel": 0})"));
  EXPECT_THAT(check.names, testing::IsEmpty()) << "it names no level";
}

TEST(FieldRulesTest, NamesAreCollectedWithTheirPlaces) {
  RecordCheck check;
  // The empty Scatter names nothing and leaves no entry.
  const auto game = Read<Game>(Json::Parse(R"({"Symbols": [{"Id": "Fox"}], "Strip": ["Owl"], "Scatter": ""})"));
  EXPECT_EQ(game.symbols.Size(), 1);
  std::vector<std::string> found;
  for (const RecordCheck::Name& name : check.names)
    found.push_back(
        fmt::format("{} {} {}", name.path, name.role == RecordCheck::Name::Use ? "uses" : "defines", name.text));
  // The order is that of Describe, where Strip comes before Symbols, not that of the JSON text.
  EXPECT_THAT(found, testing::ElementsAre("Strip[0] uses Owl", "Symbols[0] defines Fox"));
}

}  // namespace velkor::tests
