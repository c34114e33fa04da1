// Scenes must not pass when something is wrong.

#include "scenes/headless.h"

#include "base/async/workers.h"
#include "base/log/log.h"
#include "scenes/scene_list.h"
#include "scenes/stage.h"

#include <gtest/gtest-spi.h>

namespace velkor::scenes {
namespace {

Task<> CoFail(Stage& stage) {
  co_await stage.Step("It fails");
  throw std::runtime_error("The string has torn.");
}
Task<> CoLogError(Stage&) {
  Logger::Get("ENGINE").Error("A lantern is missing.");
  co_return;
}
Task<> CoWaitForever(Stage& stage) {
  co_await stage.Step("It waits for nobody");
  // The condition never holds, so the scene can only end from outside.
  co_await Until([] { return false; });
}

class PlayWithoutWindowTest : public testing::Test {
 protected:
  // Zero workers and an empty last argument keep the run to the scene alone.
  void Play(Task<> (*scene)(Stage&)) { PlayWithoutWindow({"test", scene}, workers_, {}); }
  Workers workers_{0};
};

TEST_F(PlayWithoutWindowTest, TellsWhatIsWrong) {
  // The macro passes only when exactly one non-fatal failure is raised and contains the text. An
  // exception, a logged error and an endless wait must each be reported, the last by the name of
  // its step.
  EXPECT_NONFATAL_FAILURE(Play(&CoFail), "The string has torn.");
  EXPECT_NONFATAL_FAILURE(Play(&CoLogError), "A lantern is missing.");
  EXPECT_NONFATAL_FAILURE(Play(&CoWaitForever), "It waits for nobody");
}

}  // namespace
}  // namespace velkor::scenes
