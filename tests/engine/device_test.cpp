// What the device tells, what it is asked to do, and what its system reports.

#include "engine/device/device.h"

#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/time/device_clock.h"
#include "engine/device/window_shape.h"
#include "engine/draw/graphics.h"
#include "engine/input/input.h"
#include "engine/input/system_events.h"
#include "engine/scene/scene.h"
#include "tests/support/temporary_folder.h"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

// Notes the addresses that pass the device's own check instead of starting a browser. Returning
// true makes OpenAddress report success.
class QuietDevice : public Device {
 public:
  using Device::Device;
  std::vector<std::string> opened;

 protected:
  bool OpenInBrowser(const std::string& address) override { return opened.push_back(address), true; }
};

class DeviceTest : public testing::Test {
 protected:
  // The device is given this folder's path, so the folder has to be declared before it and is
  // removed after it.
  TemporaryFolder folder_;
  FrameLoop frames_;
  QuietDevice device_{frames_, folder_.Path()};
};

TEST_F(DeviceTest, TheHiddenWindowForScreenshotsIsNotTurned) {
  const auto window = OpenWindow({.width = 64, .height = 32, .isHidden = true});
  // An upright screen in a window of 64 x 32 would be narrower than 64, so the unchanged width
  // shows that the call had no effect.
  device_.TurnScreen(true, false);
  EXPECT_EQ(window->GetScreen().width, 64);
}

TEST_F(DeviceTest, ALandscapeScreenFitsIntoATallWindow) {
  const auto window = OpenWindow({.width = 32, .height = 64, .isHidden = true});
  EXPECT_EQ(window->GetScreen(), (Screen{32, 64}));
  device_.TurnScreen(false, false);
  // The width of 32 stays and the height shrinks to it, since a landscape screen may not be taller
  // than it is wide.
  EXPECT_EQ(window->GetScreen(), (Screen{32, 32}));
}

TEST_F(DeviceTest, OpensWebAddressesOnly) {
  LogCapture log;
  // Other schemes, an address without a host, something like a command line option, nothing at
  // all, and white space inside an address. Each must be refused with one entry in the log, which
  // the count below relies on.
  const char* kOthers[] = {"file:///etc/passwd", "javascript:alert(1)",   "https://",     "--help", "",
                           "https://a b",        "intent://x#Intent;end", "https://a\n-x"};
  for (const char* address : kOthers) EXPECT_FALSE(device_.OpenAddress(address)) << address;
  EXPECT_EQ(log.Take().size(), std::size(kOthers));
  EXPECT_TRUE(device_.OpenAddress("https://example.com/help?a=1#top"));
  // The scheme is recognised in capitals too, and the address is handed on as it was written.
  EXPECT_TRUE(device_.OpenAddress("HTTP://example.com"));
  EXPECT_THAT(device_.opened, ElementsAre("https://example.com/help?a=1#top", "HTTP://example.com"));
}

TEST_F(DeviceTest, KeepsItsIdentifier) {
  const std::string id = device_.Id();
  EXPECT_EQ(id.size(), 32);
  // A second device on the same folder finds the identifier that the first one stored there, while
  // another folder gets its own.
  EXPECT_EQ(Device(frames_, folder_.Path()).Id(), id);
  EXPECT_NE(Device(frames_, folder_ / "other").Id(), id);
  // An empty file doesn't count as an identifier: the next device makes a new one of full length.
  WriteFile(folder_ / "device-id", "");
  EXPECT_EQ(Device(frames_, folder_.Path()).Id().size(), 32);
}

/// SDL's own events, in a window that nobody sees.
class SystemEventsTest : public DeviceTest {
 protected:
  SystemEventsTest() {
    // SDL reads this variable when its video part starts, so it must be set before that call. The
    // dummy driver needs no display.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, 200, 100, 0);
    frames_.Run(0.01);  // takes what comes with the window
  }
  // Undoes the constructor in reverse, and takes the variable back so that later tests in the same
  // process get their usual driver.
  ~SystemEventsTest() override {
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    unsetenv("SDL_VIDEODRIVER");
  }

  SDL_Event MakeEvent(uint32_t type) const {
    SDL_Event event{};
    event.type = type;
    event.window.windowID = SDL_GetWindowID(window_);  // at the same place in nearly all events
    return event;
  }
  void PushMouse(uint32_t type, int x, int y, uint32_t which = 0) {
    SDL_Event event = MakeEvent(type);
    event.button.which = which;
    // A motion event keeps its button state where a button event keeps its button, so writing this
    // for a motion would change that state.
    if (type != SDL_MOUSEMOTION) event.button.button = SDL_BUTTON_LEFT;
    (type == SDL_MOUSEMOTION ? event.motion.x : event.button.x) = x;
    (type == SDL_MOUSEMOTION ? event.motion.y : event.button.y) = y;
    SDL_PushEvent(&event);
  }
  void PushFinger(uint32_t type, int64_t finger, float x, float y) {
    SDL_Event event = MakeEvent(type);
    event.tfinger.touchId = 7;
    event.tfinger.fingerId = finger;
    event.tfinger.x = x;
    event.tfinger.y = y;
    // A finger event has its window at another place than the rest. What MakeEvent wrote lies
    // under touchId and was overwritten above.
    event.tfinger.windowID = SDL_GetWindowID(window_);
    SDL_PushEvent(&event);
  }
  void PushWindow(uint8_t what) {
    SDL_Event event = MakeEvent(SDL_WINDOWEVENT);
    event.window.event = what;
    SDL_PushEvent(&event);
  }
  void PushKey(uint32_t type, SDL_Keycode key) {
    SDL_Event event = MakeEvent(type);
    event.key.keysym.sym = key;
    SDL_PushEvent(&event);
  }

  // The order matters: the scene needs the frames, the input comes from the scene, and the events
  // refer to the input and to the base class's device.
  Scene scene_{frames_};
  Input& input_ = scene_.System<Input>();
  SystemEvents events_{input_, device_};
  SDL_Window* window_;
};

TEST_F(SystemEventsTest, AnUprightWindowFitsItsScreenAndReturnsToItsOldPlace) {
  const auto describe = [this] {
    int x = 0, y = 0, width = 0, height = 0;
    SDL_GetWindowPosition(window_, &x, &y);
    SDL_GetWindowSize(window_, &width, &height);
    return fmt::format("{} x {} at {}, {}", width, height, x, y);
  };
  SDL_SetWindowSize(window_, 960, 540);  // the dummy screen has 1024 x 768
  SDL_SetWindowPosition(window_, 40, 100);
  // Turning twice must do the same as turning once. Otherwise the second call would remember the
  // upright place as the old one, and the way back would be lost.
  for (int repeat = 0; repeat < 2; ++repeat) TurnWindow(window_, true);
  // The sides swap their ratio and fill the height of 768: 768 * 540 / 960 = 432. The middle stays
  // at x = 40 + 480 = 520, so the left edge is 520 - 216 = 304. Vertically the middle of 370 would
  // put the top at -14, which becomes 0.
  EXPECT_EQ(describe(), "432 x 768 at 304, 0");
  for (int repeat = 0; repeat < 2; ++repeat) TurnWindow(window_, false);
  EXPECT_EQ(describe(), "960 x 540 at 40, 100");

  TurnWindow(window_, true);
  // Once the player has changed the size, turning back keeps that size and the present place
  // instead of restoring 960 x 540 at 40, 100. This holds for a wide window and for a tall one.
  for (const auto& [width, height] : {std::pair(480, 270), std::pair(270, 480)}) {
    SDL_SetWindowSize(window_, width, height);  // by hand
    TurnWindow(window_, false);
    EXPECT_EQ(describe(), fmt::format("{} x {} at 304, 0", width, height));
  }
}

TEST_F(SystemEventsTest, TheMouseIsAFinger) {
  PushMouse(SDL_MOUSEMOTION, 5, 5);
  PushMouse(SDL_MOUSEBUTTONDOWN, 50, 19);
  PushMouse(SDL_MOUSEBUTTONDOWN, 60, 30, SDL_TOUCH_MOUSEID);
  frames_.Run(0.01);
  // Moving without a pressed button makes no touch, and neither does the mouse that SDL imitates
  // from a touch, which would otherwise count the same finger twice.
  ASSERT_EQ(input_.Touches().size(), 1);
  EXPECT_EQ(input_.Touches()[0].finger, 0);
  // The middle of the pixel, with y up: 50 + 0.5 and 100 - 19 - 0.5 in a window 100 high.
  EXPECT_EQ(input_.Touches()[0].position, Vector2(50.5f, 80.5f));
  PushMouse(SDL_MOUSEBUTTONUP, 51, 19);
  frames_.Run(0.01);
  EXPECT_EQ(input_.Touches()[0].phase, TouchPhase::Ended);
  EXPECT_EQ(input_.Touches()[0].position, Vector2(51.5f, 80.5f));
}

TEST_F(SystemEventsTest, TheWheelSwipes) {
  SDL_Event event = MakeEvent(SDL_MOUSEWHEEL);
  event.wheel.preciseY = -1;  // towards the player
  event.wheel.mouseX = event.wheel.mouseY = 50;
  SDL_PushEvent(&event);
  frames_.Run(0.01);
  ASSERT_EQ(input_.Touches().size(), 1);
  const Vector2 start = input_.Touches()[0].position;
  EXPECT_EQ(start, Vector2(50.5f, 49.5f));
  Touch last;
  // Keeps the last state of the touch before it vanishes. The limit of 30 frames ends the test if
  // the swipe never does.
  for (int frame = 0; frame < 30 && !input_.Touches().empty(); ++frame) {
    last = input_.Touches()[0];
    frames_.Run(0.01);
  }
  EXPECT_TRUE(input_.Touches().empty());
  EXPECT_EQ(last.phase, TouchPhase::Ended);
  EXPECT_NEAR(last.position.y - start.y, 20, 0.1f);  // a list moves on, whichever way it runs
  EXPECT_NEAR(last.position.x - start.x, -40, 0.1f);
}

TEST_F(SystemEventsTest, FingersAreNumberedFromZero) {
  PushFinger(SDL_FINGERDOWN, 900, 0.5f, 0.25f);
  PushFinger(SDL_FINGERDOWN, 901, 0, 0);
  // Finger 900 goes down and up before a single frame has run, and 902 follows at once. The first
  // frame must still show the touch, the second its end, and the third may give its number 0 to
  // 902.
  PushFinger(SDL_FINGERUP, 900, 0.5f, 0.25f);
  PushFinger(SDL_FINGERDOWN, 902, 1, 1);
  frames_.Run(0.01);
  ASSERT_EQ(input_.Touches().size(), 2);
  // SDL gives fractions of the window with y down: 0.5 * 200 = 100 and (1 - 0.25) * 100 = 75.
  EXPECT_EQ(input_.Touches()[0].position, Vector2(100, 75));
  frames_.Run(0.01);
  EXPECT_EQ(input_.FindTouch(0)->phase, TouchPhase::Ended);
  frames_.Run(0.01);
  EXPECT_EQ(input_.FindTouch(0)->position, Vector2(200, 0));

  // The lost focus comes before the finger's own release in the same frame, so the touch has to
  // end as canceled and the release must not change that.
  PushWindow(SDL_WINDOWEVENT_FOCUS_LOST);
  PushFinger(SDL_FINGERUP, 901, 0, 0);
  frames_.Run(0.01);
  EXPECT_EQ(input_.FindTouch(1)->phase, TouchPhase::Canceled);
  EXPECT_FALSE(device_.HasFocus());
}

TEST_F(SystemEventsTest, KeysAndTheWishToQuitArrive) {
  PushKey(SDL_KEYDOWN, SDLK_AC_BACK);
  PushKey(SDL_KEYDOWN, SDLK_KP_0);
  PushKey(SDL_KEYDOWN, SDLK_BACKSPACE);
  // A key that is released without having been pressed must leave no trace in the text or
  // elsewhere.
  PushKey(SDL_KEYUP, SDLK_RIGHTBRACKET);
  PushWindow(SDL_WINDOWEVENT_MINIMIZED);
  frames_.Run(0.01);
  EXPECT_TRUE(input_.IsHeld(Key::Escape) && input_.IsHeld(Key::Keypad0));
  EXPECT_EQ(input_.TypedText(), "\b");
  EXPECT_TRUE(device_.IsPaused());
  int quits = 0;
  // The subscription is kept in a variable so that the listener stays connected while the loop
  // below runs.
  Subscription listener = device_.Quitting().AddListener([&quits] { ++quits; });
  // Two requests to quit before the next frame are reported once, and the loop then returns by
  // itself.
  for (int i = 0; i < 2; ++i) {
    SDL_Event event = MakeEvent(SDL_QUIT);
    SDL_PushEvent(&event);
  }
  frames_.RunInRealTime(ManualClock());  // ends
  EXPECT_EQ(quits, 1);
}

}  // namespace
}  // namespace velkor
