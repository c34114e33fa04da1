/*
 * Checks a registry that calls callbacks by event name. The registry is static and thus shared by
 * all tests, so the fixture empties it at the end of each one. A callback stays registered until
 * its Subscription ends or its event is removed, which is why the tests hold on to the
 * subscriptions; the callbacks write into heard, where the order of calls can be read.
 */
#include "base/async/event_controller.h"

#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

struct EventControllerTest : testing::Test {
  ~EventControllerTest() override { EventController::RemoveAllEvents(); }
  std::vector<std::string> heard;
  Subscriptions listeners;
};

TEST_F(EventControllerTest, TheNewestHearsFirstWithWhatFitsItsTypes) {
  const Subscription first =
      EventController::OnEvent<int>("Spin", [this](int bet) { heard.push_back(fmt::format("{}", bet)); });
  const Subscription second =
      EventController::OnEvent<std::string, int>("Spin", [this](const std::string& game, int bet) {
        heard.push_back(game + fmt::format("{}", bet));
        // False for the very first entry and true from then on, so the answer differs between the
        // triggers below.
        return heard.size() > 1;
      });
  EXPECT_THAT(EventController::GetRegisteredIDs("Spin"), testing::SizeIs(2));
  EventController::TriggerEvent("Spin", "reels", 5);
  EventController::TriggerEvent("Spin", 7);
  EventController::TriggerEvent("Spin");
  // No trigger passes a 0: it is what an int parameter gets when no argument fits it.
  EXPECT_THAT(heard, ElementsAre("reels5", "0", "7", "0"));
}

TEST_F(EventControllerTest, CallbacksMayChangeTheRegistry) {
  listeners += EventController::OnEvent("Close", [this] { heard.push_back("old"); });
  listeners += EventController::OnEvent("Close", [this] {
    // Removes the callback that is just running, which still uses its captured this in the next
    // line. The registry therefore has to keep a callback alive until it returns.
    EventController::RemoveEvent("Close");
    listeners += EventController::OnEvent("Close", [this] { heard.push_back("new"); });
  });
  listeners += EventController::OnEvent("Other", [this] { heard.push_back("other"); });
  EventController::TriggerEvent("Close");
  // The newest callback ran first and removed "old" before its turn. The one added during the
  // trigger has to wait for the next.
  EXPECT_THAT(heard, ElementsAre());
  EventController::TriggerEvent("Close");
  EventController::TriggerEvent("Other");
  EXPECT_THAT(heard, ElementsAre("new", "other"));

  LogCapture log;
  EventController::RemoveAllEvents();
  // An event without callbacks is logged and doesn't throw.
  EventController::TriggerEvent("Close");
  EXPECT_THAT(log.Take(),
              ElementsAre(testing::Field(
                  &LogCapture::Line::text,
                  testing::HasSubstr("Can't execute event with name: Close as it's not currently registered."))));
}

TEST_F(EventControllerTest, ACallbackEndsWithItsSubscription) {
  listeners += EventController::OnEvent("Close", [this] { heard.push_back("kept"); });
  // Ended at once, so only the first callback is left under the same name.
  EventController::OnEvent("Close", [this] { heard.push_back("ended"); }).End();
  EventController::TriggerEvent("Close");
  EXPECT_THAT(heard, ElementsAre("kept"));
}

}  // namespace
}  // namespace velkor
