/*
 * Watches the loading screen through whole program starts, frame by frame, by looking up the
 * object "MenuTransition" in the scene; once it can't be found, the screen is gone. These tests
 * set the animation tuning factor to 1, since the fixture's own default is 0, and do so before
 * StartProgram(), which reads it. The last test needs no program and checks only the choice of
 * logo.
 */
#include "engine/text/text.h"
#include "framework/editions.h"
#include "network/session_controller.h"
#include "sequencer/routing/event_action.h"
#include "tests/support/program_fixture.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/transitions/loading_bar.h"
#include "ui/transitions/view_loader.h"

namespace velkor::startup {
namespace {

TEST_F(ProgramTest, AStartThatNeedsNoTimeShowsNoLoadingScreen) {
  configure = [](AppConfig& config) { config.masterAnimationTuningFactor = 1; };
  frameTime = std::chrono::milliseconds(5);  // each reply takes a frame
  StartProgram();
  const auto isShown = [this] {
    const GameObject* loader = engine->scene.FindDeep("MenuTransition");
    // The object may exist without being seen: a scale of zero counts as hidden.
    return loader && loader->LocalScale() != Vector3();
  };
  while (!IsHome()) {
    ASSERT_FALSE(isShown());
    RunFrame();
    // A limit in scene time, so that a start which never gets home fails instead of looping
    // forever.
    ASSERT_LT(engine->scene.Clock().RealTime(), 2);
  }
}

TEST_F(ProgramTest, TheLoadingScreenShowsTheWayHomeAndNeverGoesBack) {
  configure = [](AppConfig& config) { config.masterAnimationTuningFactor = 1; };
  // Holds back the start-up reply, so that this start takes long enough to need the screen.
  server.Misbehave({.path = "initial", .trouble = server::Trouble::Delay, .seconds = 2});
  StartProgram();
  std::vector<std::string> texts;
  std::string info;
  float shown = 0;
  double time = 0;
  // The loop ends when the object is gone. If it were missing from the beginning, the body would
  // never run and the checks after the loop would fail on a width and a time of 0.
  while (GameObject* loader = engine->scene.FindDeep("MenuTransition")) {
    const float width = loader->FindDeep("Fill")->GetComponent<SpriteRenderer>()->Size().x;
    EXPECT_GE(width, shown);
    shown = width;
    const std::string& text = loader->FindDeep("Loading")->Find("Text")->GetComponent<Text>()->GetText();
    // Only changes are noted, so a text that stays for many frames counts once.
    if (texts.empty() || texts.back() != text) texts.push_back(text);
    info = loader->FindDeep("Info")->GetComponent<Text>()->GetText();
    RunFrame();
    ASSERT_LT(time += 0.05, 20);
  }
  // The width comes from the last frame in which the screen still existed.
  EXPECT_EQ(shown, 740) << "the bar is full before it goes";
  EXPECT_GE(time, 3) << "it comes and goes in its own time";
  EXPECT_GE(texts.size(), 3U);
  EXPECT_EQ(texts.back(), "Opening the gate");
  EXPECT_THAT(info,
              testing::EndsWith(" Support code " + Get<network::SessionController>().Session().accountSupportCode));
}

TEST_F(ProgramTest, ALoadingScreenThatIsLeavingDoesNotServeTheNextChange) {
  configure = [](AppConfig& config) { config.masterAnimationTuningFactor = 1; };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  auto& views = Get<ui::IViewManager>();
  std::vector<std::string> heard;
  // The text is captured by value because the callback runs long after this call has returned.
  const auto note = [&heard](std::string what) { return [&heard, what] { heard.push_back(what); }; };
  const sequencer::TransitionData menu{.type = sequencer::TransitionType::Menu};
  views.StartSystemLoader(menu, {.readyToLoad = {}, .waitingForLoad = {}, .completion = note("first is gone")});
  RunFrame();
  // Ends the first screen after a single frame and asks for the second at once, while the first is
  // still on its way out.
  views.EndLoader();
  views.StartSystemLoader(
      menu, {.readyToLoad = note("second covers"), .waitingForLoad = {}, .completion = note("second is gone")});
  for (int frame = 0; frame < 100; ++frame) RunFrame();
  // The second screen covers before the first is gone, so they are two separate ones. Its own
  // completion is missing here because EndLoader() has been called only for the first.
  EXPECT_THAT(heard, testing::ElementsAre("second covers", "first is gone")) << "the second stays until it is ended";
  views.EndLoader();
  for (int frame = 0; frame < 100; ++frame) RunFrame();
  EXPECT_EQ(heard.back(), "second is gone");
  EXPECT_FALSE(engine->scene.FindDeep("MenuTransition"));
}

TEST(ViewLoaderTest, EachEditionAndLanguageHasItsLogo) {
  const TraitsByEdition editions = ReadEditions("content");
  // The tag is matched without regard to case or region, so "zh-hans-CN" gets the zh-Hans logo,
  // and a language without a logo of its own, such as "de", gets the English one.
  EXPECT_THAT(ui::MenuLogoFor(editions.at("social"), "zh-Hant"), testing::EndsWith("MenuLogo_zh-Hant"));
  EXPECT_THAT(ui::MenuLogoFor(editions.at("social"), "zh-hans-CN"), testing::EndsWith("MenuLogo_zh-Hans"));
  EXPECT_THAT(ui::MenuLogoFor(editions.at("social"), "de"), testing::EndsWith("MenuLogo_en"));
  EXPECT_THAT(ui::MenuLogoFor(editions.at("regional"), "en"), testing::EndsWith("MenuLogoKO"));
  EXPECT_EQ(ui::MenuLogoFor(editions.at("partner"), "en"), "") << "the loading screen has one";
}

}  // namespace
}  // namespace velkor::startup
