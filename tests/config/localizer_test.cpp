/*
 * Tests the localizer through direct requests and through objects whose Text component it keeps up
 * to date. The fixture holds built-in texts, to which tests add German ones before switching the
 * language. Objects are created with services that refer to the same localizer. The log is
 * captured because missing keys and wrong modifiers are reported there, not thrown.
 */
#include "base/log/log_capture.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "tests/support/given_texts.h"
#include "tests/support/test_services.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {
namespace {

struct LocalizerTest : testing::Test {
  std::vector<std::string> Log() {
    std::vector<std::string> texts;
    for (const LogCapture::Line& line : log.Take()) texts.push_back(line.text);
    return texts;
  }

  LogCapture log;
  GivenTexts texts{{"META/LEVEL", "Level {0}"},
                   {"META/COINS", "coins"},
                   {"META/WON", "You won {0:L} {1}"},
                   {"META/GIFT", "a gift for {0}"}};
  Localizer& localizer = texts.localizer;
  FrameLoop frames;
  Scene scene{frames};
  TestServices services{localizer};
};

TEST_F(LocalizerTest, SomethingReadableAppearsAndOneLineInTheLog) {
  // The empty German text counts as missing, so META/LEVEL comes from the built-in texts.
  texts.Add("de", {{"META/COINS", "Münzen"}, {"META/LEVEL", ""}});
  localizer.SetCurrentLanguageCode("de");
  // The second round asks for the same things again, so messages logged anew would raise the count
  // of lines below.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(localizer.GetTranslation("META/WON", {12345, "META/COINS"}), "You won 12.345 Münzen");
    EXPECT_EQ(localizer.GetTranslation("META/LEVEL", {3}), "Level 3");
    EXPECT_EQ(localizer.GetTranslation("META/NONE", {3}), "NO KEY FOUND: META/NONE");
    // Without arguments the item stays in the text as written.
    EXPECT_EQ(localizer.GetTranslation("META/GIFT"), "a gift for {0}");
  }
  EXPECT_FALSE(localizer.HasTranslation("META/NEITHER"));
  const std::vector<std::string> lines = Log();
  EXPECT_THAT(lines, testing::Contains("No key for : META/NONE"));
  EXPECT_EQ(lines.size(), 5U) << testing::PrintToString(lines);
}

TEST_F(LocalizerTest, ObjectsFollowTheLanguage) {
  texts.Add("de", {{"META/WON", "{0:L} {1} gewonnen"}, {"META/COINS", "münzen"}});
  GameObject& object = scene.Create("Win", nullptr, &services);
  const Text& text = object.AddComponent<Text>();
  localizer.SetLocalizeComponentAndKey(object, "META/WON", {12345, "META/COINS"});
  // An argument given to an object is shown as it is, even if it is a key, unlike one given to
  // GetTranslation.
  EXPECT_EQ(text.GetText(), "You won 12,345 META/COINS");
  // The change of language alone rewrites the text, with the German order of words and grouping of
  // digits.
  localizer.SetCurrentLanguageCode("de");
  EXPECT_EQ(text.GetText(), "12.345 META/COINS gewonnen");

  localizer.SetLocalizeComponentAndKey(object, "META/COINS");
  localizer.SetLocalizeComponentValue(object, "+5 ", "!", "ToUpper");
  EXPECT_EQ(text.GetText(), "+5 MÜNZEN!");
  // An unknown modifier is reported and the earlier ToUpper stays in force, but the empty prefix
  // and suffix do replace the old ones.
  localizer.SetLocalizeComponentValue(object, "", "", "toupper");
  EXPECT_EQ(text.GetText(), "MÜNZEN");
  EXPECT_THAT(Log(), testing::Contains(testing::StartsWith("Invalid localize modifier toupper")));
  // A key without a translation is shown itself, and the modifier outlives the change of key:
  // "Fox" becomes "FOX".
  localizer.SetLocalizeComponentAndKey(object, "Fox");
  EXPECT_EQ(text.GetText(), "FOX");
}

TEST_F(LocalizerTest, AShownTextMayQuoteOthers) {
  texts.Add("de", {{"META/COINS", "Münzen"}, {"META/WON", "{0} {[META/COINS]}"}, {"META/GIFT", "ein {[META/GIFT]}"}});
  localizer.SetCurrentLanguageCode("de");
  GameObject& object = scene.Create("Win", nullptr, &services);
  const Text& text = object.AddComponent<Text>();
  localizer.SetLocalizeComponentAndKey(object, "META/WON", {5});
  EXPECT_EQ(text.GetText(), "5 Münzen");
  // The text quotes itself. Quotes are filled in once and the result isn't searched again, which
  // keeps this from going on forever.
  localizer.SetLocalizeComponentAndKey(object, "META/GIFT");
  EXPECT_EQ(text.GetText(), "ein ein {[META/GIFT]}");
}

}  // namespace
}  // namespace velkor::config
