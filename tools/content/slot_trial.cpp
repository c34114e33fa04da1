/*
 * Plays slot machines with the server's own code to find mistakes that only show in play. TrySlots
 * builds a SlotTrial for a BasicSlots game, which reads its rules, then looks at the first screen,
 * the cheats, spins by chance and finally the forced outcomes. The order matters: different reels
 * end the trial, and a failure by chance skips the outcomes. Mistakes of all games go into one
 * list, and an exception ends only the trial of its own game.
 */
#include "tools/content/slot_trial.h"

#include "base/exceptions.h"
#include "base/files.h"
#include "base/reflect/record_check.h"
#include "base/text/nearest_name.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/config/reels_model.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/reels/strips/reel_view_symbol_model.h"
#include "server/jackpot_pools.h"
#include "server/slots/balance.h"
#include "server/slots/mechanisms/bonus_games.h"

using namespace velkor;

namespace {

// More spins would find rarer failures, but lengthen the trial of each machine.
constexpr int kSpins = 1000;

class SlotTrial {
 public:
  // Throws when the rules can't be parsed, so a SlotTrial that exists has rules to play. The
  // content, game and list are kept by reference and must outlive it.
  SlotTrial(const devtools::Content& content, const Json& game, devtools::MistakeList& mistakes)
      : content_(content),
        game_(game),
        file_(fmt::format("rules/Slots/{}.json", game["Id"].AsText(""))),
        rules_(server::SlotRules::Parse(ReadRules(file_))),
        sharedOutcomes_(Read<server::ForcedOutcomes>(ReadRules("rules/SlotOutcomes.json"))),
        mistakes_(mistakes) {}

  // The shared outcomes aren't walked here; they come in only when a name is looked up. The key
  // passed along is the path in the rules file under which a mistake is reported.
  void PlayOutcomes() {
    for (const auto& [name, outcome] : rules_.outcomes) Play("Outcomes." + name, outcome);
    if (const Json* games = rules_.mechanisms.Find("BonusGames")) {
      for (const auto& [id, game] : games->Members())
        Play(fmt::format("Mechanisms.BonusGames.{}", id),
             *server::FindOutcome(rules_, sharedOutcomes_, std::string(id)));
    }
    for (const std::string& name : rules_.firstSpins) {
      const std::string key = fmt::format("FirstSpins[{}]", name);
      const auto outcome = server::FindOutcome(rules_, sharedOutcomes_, name);
      outcome ? Play(key, *outcome) : AddInRules(key, "there is no such outcome" + SuggestOutcome(name));
    }
  }

  void CheckCheats() {
    for (const Json& cheat : Document().json["Cheats"].Items()) {
      const std::string call(cheat["CheatCall"].AsText(""));
      // A call such as "Stops 1 2 3" gives stops directly, so it isn't looked up as a name.
      if (call.starts_with("Stops ") || server::FindOutcome(rules_, sharedOutcomes_, call)) continue;
      AddInDocument(fmt::format("Cheats[{}]", cheat["MenuText"].AsText("")),
                    fmt::format("there is no outcome \"{}\"{}", call, SuggestOutcome(call)));
    }
  }

  /// False when a spin never ends.
  bool PlayByChance() {
    // Read outside the try block, so a JsonError here leaves the trial and isn't taken for a
    // failing spin.
    const auto jackpots = Read<OrderedMap<std::string, server::JackpotRules>>(ReadRules("rules/Jackpots.json"));
    try {
      server::BalanceMeter meter(rules_, jackpots, 1);
      while (meter.Measured().Spins() < kSpins) meter.PlaySpin();
      return true;
    } catch (const ConfigException& error) {
      // The result keeps TrySlots from playing the outcomes, which would run the same mechanisms.
      AddInRules("Mechanisms", error.what());
      return false;
    }
  }

  /// False when the machine's document has other reels, which is reported elsewhere.
  bool LookAtFirstScreen() {
    // Lays the symbols that the client shows at first on a grid of the server and lets the
    // server's functions look for wins. A win is reported, yet the result stays true, since the
    // machine can still be played.
    const auto config = std::make_shared<slots::BasicSlotsConfig>(Read<slots::BasicSlotsConfig>(Document().json));
    const auto hasOtherRows = [this](const slots::ReelConfig& reel) { return reel.rows != rules_.rows; };
    if (std::ssize(config->reels) != rules_.ReelCount() || std::ranges::any_of(config->reels, hasOtherRows))
      return false;
    const auto isEmpty = [](const auto& strip) { return strip.second.symbols.empty(); };
    // FindFirstSymbols takes a remainder by the strip's size, which must not be 0.
    if (std::ranges::any_of(config->reelStrips, isEmpty)) return true;  // reported elsewhere, too
    server::Strips columns;
    try {
      for (const slots::ReelConfig& reel : config->reels) columns.push_back(FindFirstSymbols(config, reel));
    } catch (const JsonError&) {
      return true;  // one that the server never draws wins nothing
    }
    // The columns hold just the visible symbols, so a stop of 0 on each of them puts them on the
    // grid as the player sees them.
    const server::Grid grid(rules_, columns, std::vector<int>(columns.size()));
    std::vector<server::Win> wins = FindWins(rules_, grid);
    // Added last, so the message shows the scatters only when there is no other win.
    if (const auto scatters = FindScatterWin(rules_, grid)) wins.push_back(*scatters);
    if (wins.empty()) return true;
    std::vector<std::string> symbols;
    for (const server::Cell cell : wins[0].cells) symbols.push_back(rules_.symbols[grid[cell]]);
    AddInDocument("ReelStrips",
                  fmt::format("a new player sees a win before the first spin: {}", fmt::join(symbols, ", ")));
    return true;
  }

 private:
  /// The machine's.
  const devtools::Content::Document& Document() const {
    return content_.documents.At(game_["EventAction"]["ActionId"].AsText(""));
  }
  std::string SuggestOutcome(const std::string& name) const {
    std::vector<std::string_view> names;
    for (const auto* outcomes : {&rules_.outcomes, &sharedOutcomes_})
      for (const auto& [known, outcome] : *outcomes) names.push_back(known);
    return SuggestName(name, names);
  }
  // A missing file reads as an empty object. The constructor calls this while members are still
  // being set, so it may use nothing but content_.
  Json ReadRules(const std::string& file) const { return Json::Parse(ReadFile(content_.folder / file).value_or("{}")); }
  void AddInRules(std::string path, std::string message) { mistakes_.Add(file_, std::move(path), std::move(message)); }
  void AddInDocument(std::string path, std::string message) {
    devtools::DocumentReport(Document(), mistakes_).Add(std::move(path), std::move(message));
  }

  /// False when a mechanism can't use what the outcome tells it to remember.
  bool CheckStates(const std::string& key, const server::ForcedOutcome& outcome) {
    bool isUsable = true;
    // Reporting through this is what makes the result false. The loop goes on afterwards, so the
    // mistakes of all states are found in one run.
    const auto report = [&](std::string path, std::string message) {
      AddInRules(std::move(path), std::move(message));
      isUsable = false;
    };
    for (const auto& [name, state] : outcome.states) {
      const std::string place = fmt::format("{}.State.{}", key, name);
      const Json* settings = rules_.mechanisms.Find(name);
      if (!settings) {
        report(place, "the machine has no such mechanism" + SuggestKey(name, rules_.mechanisms));
        continue;
      }
      const auto mechanism = server::MakeMechanism(name, rules_, *settings);
      // Stands before Load and is read after it even if Load throws, so one state can give both
      // kinds of mistake. A new one for each state keeps their paths apart.
      RecordCheck check;
      try {
        mechanism->Load(state);
      } catch (const JsonError& error) {
        report(place, error.what());
      }
      for (const RecordCheck::Mistake& mistake : check.mistakes)
        report(JoinJsonPath(place, mistake.path), mistake.message);
    }
    return isUsable;
  }

  // Checks stops and remembered states before spinning, so that a mistake is reported where it was
  // made and not as an outcome that never comes.
  void Play(const std::string& key, const server::ForcedOutcome& outcome) {
    for (size_t reel = 0; reel < std::min(outcome.stops.size(), rules_.strips.size()); ++reel) {
      // The cast turns a negative stop into a huge number, so one comparison covers both ends: a
      // strip of 30 symbols accepts 0 to 29.
      if (const size_t size = rules_.strips[reel].size(); static_cast<size_t>(outcome.stops[reel]) >= size)
        return AddInRules(key, fmt::format("reel {} stops at 0 to {}, not at {}", reel, size - 1, outcome.stops[reel]));
    }
    if (!CheckStates(key, outcome)) return;
    // A new machine for each outcome, so nothing that an earlier one left behind can help or
    // hinder this one. Only the random numbers run on.
    server::SlotMachine machine(rules_, random_);
    try {
      if (!SpinForced(machine, random_, rules_.betMultipliers[0], outcome))
        return AddInRules(key, "the rules don't give this outcome in 50,000 spins");
      auto* games = machine.Find<server::BonusGames>();
      // Prizes can only be forced in games that the spin has opened. This stays within the try
      // block because forcing them can fail like the spin.
      if (games && games->open) games->Force(outcome.bonus.prizes, random_);
    } catch (const ConfigException& error) {
      AddInRules(key, error.what());
    }
  }

  /// The visible ones of a reel that has never spun.
  std::vector<int> FindFirstSymbols(const std::shared_ptr<const slots::BasicSlotsConfig>& config,
                                    const slots::ReelConfig& reel) const {
    const auto& strips = reel.defaultRandomReelStrips;
    const std::vector<std::string>& strip =
        config->reelStrips.At(strips.empty() ? reel.defaultReelStrip : strips[0]).symbols;
    const slots::ReelModel model(reel);
    // With 1 hidden symbol above 3 rows this is 4; the last loop then skips the first and takes
    // places 1 to 3.
    const int count = model.symbolPrePadding + model.rows;
    std::vector<std::string> shown;
    if (HasReelsInPlace()) {
      // The remainder repeats a strip shorter than the count: 3 symbols fill 4 places as 0, 1, 2,
      // 0.
      for (int i = 0; i < count; ++i) shown.push_back(strip[i % strip.size()]);
    } else {
      // Other reels get their symbols from the client's own model, which knows the tall symbols,
      // so the strip can't simply be read from its top.
      Source<slots::BasicSlotsConfig> source;
      source.Set(config);
      const slots::TallSymbolsModel tallSymbols(source);
      const slots::PreTransformSymbolModel preTransforms;
      slots::ReelViewSymbolModel symbols(tallSymbols, preTransforms);
      symbols.SetLoopingSymbols(strip);
      shown = symbols.GetImmediateResults(count + model.symbolPostPadding, model.symbolPrePadding);
    }
    std::vector<int> ids;
    for (int row = 0; row < model.rows; ++row)
      ids.push_back(rules_.SymbolId(shown[model.symbolPrePadding + row], "Symbols"));
    return ids;
  }

  // Decides how FindFirstSymbols reads the strip. The names are compared exactly, so the manifest
  // must write them in lower case as here.
  bool HasReelsInPlace() const {
    return std::ranges::any_of(game_["EventAction"]["BindingModules"].Items(), [](const Json& module) {
      return module.AsText() == "fallingreels" || module.AsText() == "configurableanimationreels";
    });
  }

  const devtools::Content& content_;
  const Json& game_;  // its entry in the manifest
  // Members are set in the order of their declaration: reading rules_ needs content_ and file_, so
  // both must stay above it.
  const std::string file_;
  const server::SlotRules rules_;
  const server::ForcedOutcomes sharedOutcomes_;
  devtools::MistakeList& mistakes_;
  // The fixed start makes a trial repeatable. All outcomes draw from it in turn, so adding one
  // changes the numbers that later ones get.
  Random random_{1};
};

}  // namespace

// Offline slots are left out, since they play from prepared replies and have no rules to try.
std::vector<devtools::ContentMistake> TrySlots(const devtools::Content& content) {
  devtools::MistakeList mistakes;
  const auto* manifest = content.documents.Find("GameManifest");
  for (const Json& game : (manifest ? manifest->json["GameConfigs"] : Json()).Items()) {
    if (game["EventAction"]["SystemType"].AsText("") != "BasicSlots") continue;
    try {
      SlotTrial trial(content, game, mistakes);
      if (!trial.LookAtFirstScreen()) continue;
      trial.CheckCheats();
      if (trial.PlayByChance()) trial.PlayOutcomes();
    } catch (const std::exception&) {
      // What can't be read is reported elsewhere.
    }
  }
  return mistakes.Take();
}
