/*
 * Damages a valid reply in one place at a time and plays each result through the converter and the
 * models that read the latest spin. A damaged reply may be rejected by an exception while it is
 * read or converted; once it is accepted, no model may throw on it. The latest spin and the models
 * live through the whole run, so every accepted reply meets the state left by those before it.
 */
#include "base/log/log_capture.h"
#include "games/slots/model/feature_models.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

using Visitor = std::function<void(const Json& changed)>;

/// Visits every copy of the document in which one value, at any depth, has been replaced.
void ReplaceEachValue(const Json& json, const Json& replacement, const Visitor& visit) {
  // The value as a whole is replaced first, then each value inside it. For {"a": [1, 2]} and null
  // the visits are null, {"a": null}, {"a": [null, 2]} and {"a": [1, null]}.
  visit(replacement);
  if (json.IsObject()) {
    for (const auto& [key, value] : json.Members()) {
      // Each level wraps the visitor of the level above, so a change deep inside is put back into
      // a copy of every parent before the outermost visitor sees it. Setting the key on a copy
      // keeps the members being iterated untouched.
      ReplaceEachValue(value, replacement, [&](const Json& changed) { visit(Json(json).Set(key, changed)); });
    }
  }
  for (size_t index = 0; json.IsArray() && index < json.Size(); ++index) {
    ReplaceEachValue(json[index], replacement, [&](const Json& changed) {
      Json array = Json::Array();
      for (size_t i = 0; i < json.Size(); ++i) array.Append(i == index ? changed : json[i]);
      visit(array);
    });
  }
}

using CorruptReplyTest = SlotRulesTest;

// The sanitizers watch this test.
TEST_F(CorruptReplyTest, AReplyIsEitherRejectedOrSafeToPlay) {
  Configure({2, 2}, R"("Payline": {"Lines": [[0, 1]]}, "TallSymbols": [{"Id": "T", "Symbols": ["T1", "T2"]}],
                       "SymbolGroupBindings": [{"Group": "Wild", "Symbols": ["W"]}])");
  const Json reply = MakeReply("T2 A W | A W T1", 1, R"(
      "Paylines": [0], "PaylineMasks": [3], "PaylineWins": [5], "PaylineMultipliers": [2],
      "ScatterPayWins": [{"Chips": 1, "Pos": [[1, 0]]}],
      "FreeSpinStates": [{"NumRemainingFreeSpins": 1, "OriginalTotalFreeSpins": 3, "InitialReels": [[1, 1, 1], [1, 1, 1]]}],
      "StickySymbolState": {"Values": [[{"Pos": [0, 1], "Orig": 1}]]},
      "ReelSpinEvents": [
        {"Type": "TransformSymbol", "Value": [{"Pos": [1, 0], "Orig": 1}]},
        {"Type": "NudgingReel", "Value": [{"Reel": 1, "Steps": 1}, {"Reel": 1, "Steps": 1}]},
        {"Type": "WinLineMultiplier", "Value": [[{"Pos": [1, 0], "SelectedChoiceIndices": [0],
                                                  "Choices": [{"Awards": [{"Type": "Multiplier", "Value": 3}]}]}]]}])");
  // Collects what is logged about skipped parts. Nothing here examines it, since a reply with a
  // skipped event still counts as played.
  const LogCapture log;
  FreeSpinsModel freeSpins(config);
  SymbolGroupCountEvents counts(config, latest);
  int rejected = 0, played = 0;
  const auto play = [&](const Json& changed) {
    try {
      // Reading and converting may both reject the reply. Either throws before Set runs, so the
      // latest spin stays the last accepted one.
      latest.Set(converter.GetLatestSlotsSpin(Read<BasicSlotsSpin>(changed)));
    } catch (const std::exception&) {
      ++rejected;
      return;
    }
    ++played;
    EXPECT_NO_THROW({
      freeSpins.SetNewFreeSpinStates(latest.Get());
      counts.UpdateSymbolCounts();
      NudgingReelsModel(latest).GetAllNudgeStepsOnReel(1);
      WinLineMultiplierModel(latest).GetSymbolMultiplier({1, 0});
      for (const auto* event : latest.Events().GetAllSymbolOverlay()) {
        // The lookup relies on the converter having dropped events whose positions lie outside the
        // reels.
        for (const auto& overlay : event->symbolOverlays) latest.Get().landingPlayfield.GetVisibleSymbol(overlay.pos);
      }
    }) << changed;
  };
  for (const char* value : {"null", "-1", "3", "2147483647", "-2147483648", "9e36", R"("x")", "[]", "{}"}) {
    ReplaceEachValue(reply, Json::Parse(value), play);
  }
  // Both counts matter: if every reply were rejected, the checks on the models would never have
  // run.
  EXPECT_GT(rejected, 0);
  EXPECT_GT(played, 0);
}

}  // namespace
}  // namespace velkor::slots::test
