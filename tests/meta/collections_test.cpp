/*
 * Checks how collection books are paged through and how the state of a collection takes in
 * updates. The model is fed directly, and the book opens through the action router.
 */
#include "meta/collections/collection_data_model.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/hud_fixture.h"

namespace velkor::meta {
namespace {

using CollectionBookTest = HudTest;

TEST_F(CollectionBookTest, TheArrowsPageThroughTheBooksOfTheList) {
  dismissesMessages = false;
  auto& collections = Get<CollectionDataModel>();
  collections.SetUpdatedCollectionState({"Moor", 0, {}, 500'000});
  // Opens at index 0 of two books, so there is a next one and no previous one. After one page it
  // is the other way round.
  Get<sequencer::IActionRouter>().StartAction(
      collections.GetScrollableCollectionBookDialogAction(0, {"Moor", "Wares"}));
  RunFor(1.5);
  EXPECT_TRUE(FindActive("Body/Next"));
  EXPECT_FALSE(FindActive("Body/Previous"));
  EXPECT_THAT(TextOf("Body/Prompt"), testing::HasSubstr("500,000 chips"));
  const std::string first = TextOf("Body/Story");

  ASSERT_TRUE(Tap("Body/Next"));
  RunFor(1.5);
  EXPECT_NE(TextOf("Body/Story"), first);
  EXPECT_FALSE(FindActive("Body/Next"));
  ASSERT_TRUE(Tap("Body/Previous"));
  RunFor(1.5);
  EXPECT_EQ(TextOf("Body/Story"), first);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(CollectionBookTest, AnAwardThatArrivesLateTakesNothingAway) {
  auto& collections = Get<CollectionDataModel>();
  collections.SetUpdatedCollectionState({"Moor", 0, {{"Fox"}, {"Bell"}}});
  // With an equal second value the collectibles are merged, so Fox and Bell stay 2. The higher
  // value 1 replaces them, here with none.
  collections.SetUpdatedCollectionState({"Moor", 0, {{"Bell"}}});
  EXPECT_EQ(collections.GetCollectionState("Moor").collectibles.size(), 2);
  collections.SetUpdatedCollectionState({"Moor", 1, {}});
  EXPECT_EQ(collections.GetCollectionState("Moor").collectibles.size(), 0);
}

}  // namespace
}  // namespace velkor::meta
