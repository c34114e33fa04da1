/*
 * Checks how views are found by relative path, by name and by registered id.
 */
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

TEST_F(SequencerTest, ARelativePathBeginsWithASlash) {
  GameObject& slice = scene.Create("Slice");
  GameObject& text = scene.Create("Text", &scene.Create("Body", &slice));
  EXPECT_EQ(views.GetGameObjectByRelativeName(slice, "/Body/Text"), &text);
  // A well-formed path that leads nowhere is a quiet null; one without the leading slash is also
  // logged.
  EXPECT_EQ(views.GetGameObjectByRelativeName(slice, "/Text"), nullptr);
  EXPECT_THAT(log.Take(), testing::IsEmpty());
  EXPECT_EQ(views.GetGameObjectByRelativeName(slice, "Body/Text"), nullptr);
  EXPECT_THAT(log.Take(), testing::SizeIs(1));
}

TEST_F(SequencerTest, ATargetPrefersThePathAndAParentTheId) {
  GameObject &named = scene.Create("Card"), &registered = scene.Create("Other");
  views.AddById("Card", registered);
  // "Card" is the name of one object and the id of another, which shows who wins. "Other" is no
  // id, so the lookup falls back to the name.
  EXPECT_EQ(views.GetView("Card"), &named);
  EXPECT_EQ(views.GetByIdOrPath("Card"), &registered);
  EXPECT_EQ(views.GetByIdOrPath("Other"), &registered);
}

}  // namespace
}  // namespace velkor::sequencer
