#include "base/async/event_controller.h"

#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

struct EventControllerTest : testing::Test {
  ~EventControllerTest() override { EventController::RemoveAllEvents(); }
  std::vector<std::string> heard;
};

TEST_F(EventControllerTest, TheNewestHearsFirstWithWhatFitsItsTypes) {
  const int first = EventController::OnEvent<int>("Spin", [this](int bet) { heard.push_back(fmt::format("{}", bet)); });
  const int second = EventController::OnEvent<std::string, int>("Spin", [this](const std::string& game, int bet) {
    heard.push_back(game + fmt::format("{}", bet));
    return heard.size() > 1;
  });
  EXPECT_THAT(EventController::GetRegisteredIDs("Spin"), ElementsAre(first, second));
  EventController::TriggerEvent("Spin", "reels", 5);
  EventController::TriggerEvent("Spin", 7);
  EventController::TriggerEvent("Spin");
  EXPECT_THAT(heard, ElementsAre("reels5", "0", "7", "0"));
}

TEST_F(EventControllerTest, CallbacksMayChangeTheRegistry) {
  EventController::OnEvent("Close", [this] { heard.push_back("old"); });
  EventController::OnEvent("Close", [this] {
    EventController::RemoveEvent("Close");
    EventController::OnEvent("Close", [this] { heard.push_back("new"); });
  });
  EventController::OnEvent("Other", [this] { heard.push_back("other"); });
  EventController::TriggerEvent("Close");
  EXPECT_THAT(heard, ElementsAre());
  EventController::TriggerEvent("Close");
  EventController::TriggerEvent("Other");
  EXPECT_THAT(heard, ElementsAre("new", "other"));

  LogCapture log;
  EventController::RemoveAllEvents();
  EventController::TriggerEvent("Close");
  EXPECT_THAT(log.Take(),
              ElementsAre(testing::Field(
                  &LogCapture::Line::text,
                  testing::HasSubstr("Can't execute event with name: Close as it's not currently registered."))));
}

}  // namespace
}  // namespace velkor
