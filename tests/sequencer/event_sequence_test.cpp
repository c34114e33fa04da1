/*
 * Reads sequences from JSON and checks what can be learned from them without playing them: that
 * they are written back unchanged, which bundles and prefabs they name, and which event parameters
 * they read. The first two tests share one document, so a change to it must suit both.
 */
#include "sequencer/playback/event_sequence.h"

#include "base/reflect/fields.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/cached_prefabs_model.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using config::AssetData;
using testing::ElementsAre;

// Members equal to their defaults do not belong in here: they would be left out in writing, and
// the comparison with this document would fail.
const Json kDocument = Json::Parse(R"({"Root": "a", "DoneFlagList": [["a", "b"]], "Items": [
  {"Id": "a", "RequiredEventParams": [{"Key": "Amount", "ComparisonType": ">", "Value": "@BetCredit"},
                                      {"Args": ["Any"], "Values": ["x", "y"], "Key": "Args"}],
   "DelayMS": 200, "Method": "CreateView", "NextItems": ["b"],
   "MethodParams": {"Parent": "@Target", "Prefab": {"Bundle": "$Theme$", "Asset": "Card"}}},
  {"Id": "b", "Method": "PlaySounds", "RandomNextItems": [[{"ItemId": "a", "Weight": 1.5}]],
   "MethodParams": {"AudioClips": [{"Bundle": "sounds", "Asset": "@Symbol"}], "Prefab": {"Bundle": "@Bundle", "Asset": "x"}}}],
  "GroupType": "Parallel"})");

TEST_F(SequencerTest, SequencesAreWrittenAsTheyWereRead) {
  EXPECT_EQ(WriteWithoutDefaults(Read<EventSequence>(kDocument)), kDocument);
}

TEST_F(SequencerTest, SequencesTellWhatTheyNeed) {
  variables.values = {{"$Theme$", "gold"}};
  const EventSequences sequences{{"Open", Read<EventSequence>(kDocument)}};
  // Bundles are listed as written, with variables and parameters left in place, and in the order
  // of their characters: "$", "@", "s". The prefabs below have their variables filled in, and the
  // one whose bundle is "@Bundle" is left out.
  EXPECT_THAT(sequences.At("Open").GetRequiredBundles(), ElementsAre("$Theme$", "@Bundle", "sounds"));
  EXPECT_THAT(GetReferencedPrefabs(sequences, variables), ElementsAre(AssetData{"gold", "Card"}));

  EventSequenceMetaModel model(Logger::Get("OMBRANT"));
  EXPECT_TRUE(model.GetEventSequenceMeta("Card", "Open").Reads("Level"));  // nobody knows
  model.ParseEventSequences("Card", sequences);
  const EventSequenceMeta& meta = model.GetEventSequenceMeta("Card", "Open");
  // The names come from different places: Amount and Args are keys of requirements, BetCredit is a
  // value to compare with, and the other three stand in method parameters, Symbol inside a nested
  // list.
  for (const char* name : {"Amount", "BetCredit", "Args", "Target", "Symbol", "Bundle"})
    EXPECT_TRUE(meta.Reads(name)) << name;
  EXPECT_FALSE(meta.Reads("Level"));
}

TEST_F(SequencerTest, DocumentsHoldSequencesByName) {
  // Sequences may come as a list whose entries carry an Id or as an object keyed by name. The
  // decoration without a prefab must add no empty bundle name.
  const Json json =
      Json::Object({{"EventSequences", Json::Array({Json::Object({{"Id", "Open"}, {"Root", "a"}})})},
                    {"InitSequences", Json::Object({{"Start", Json::Object({{"Root", "b"}})}})},
                    {"Decorations", Json::Parse(R"([{"Id": "Card", "Prefab": {"Bundle": "cards", "Asset": "King"}},
                                                                  {"Id": "Empty"}])")}});
  const auto config = Read<OmbrantConfig>(json);
  EXPECT_EQ(config.eventSequences.At("Open").rootItem, "a");
  EXPECT_EQ(config.initSequences.At("Start").rootItem, "b");
  EXPECT_THAT(config.GetRequiredBundles(), ElementsAre("cards"));
}

}  // namespace
}  // namespace velkor::sequencer
