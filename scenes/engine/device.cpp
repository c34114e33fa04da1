/*
 * Shows what the device says of itself, then switches its connection and its pause by hand and
 * tries to open two addresses. A subclass takes the place of the browser, so the scene sees
 * exactly what would have been opened and no page appears.
 */
#include "engine/device/device.h"

#include "base/log/log_capture.h"
#include "scenes/stage.h"

#include <filesystem>

namespace velkor::scenes {
namespace {

/// Only remembers which page it would have opened.
class QuietDevice final : public Device {
 public:
  using Device::Device;
  std::string opened;

 private:
  bool OpenInBrowser(const std::string& address) override {
    opened = address;
    return true;
  }
};

}  // namespace

Task<> CoEngineDevice(Stage& stage) {
  // A temporary folder keeps the player's profile out of this.
  QuietDevice device(stage.Frames(), std::filesystem::temp_directory_path());
  const DeviceInfo& info = device.Info();
  stage.AddText(fmt::format("{}\n{}\n{}\n{} processors, {} MB", EnumName(info.platform), info.model,
                            info.operatingSystem, info.processorCount, info.memoryMegabytes),
                {0, 200}, 40);
  EXPECT_GT(info.memoryMegabytes, 0);

  Text& state = stage.AddText("", {0, -150}, 40);
  co_await stage.Step("It loses its connection");
  device.SetOnline(false);
  state.SetText(device.IsOnline() ? "online" : "offline");
  EXPECT_FALSE(device.IsOnline());

  co_await stage.Step("The player leaves and comes back");
  std::string events;
  Subscriptions subscriptions;
  subscriptions += device.Paused().AddListener([&events] { events += "paused, "; });
  subscriptions += device.Resumed().AddListener([&events] { events += "resumed"; });
  // No frame passes before the check, so both listeners have to be called within these two calls.
  device.SetPaused(true);
  device.SetPaused(false);
  state.SetText(events);
  EXPECT_EQ(events, "paused, resumed");

  co_await stage.Step("Only pages of the web are opened");
  {
    LogCapture log;
    EXPECT_FALSE(device.OpenAddress("file:///etc/passwd"));
    // The refusal has to be logged, and only once.
    EXPECT_EQ(log.Take().size(), 1u);
  }
  // The refused address didn't get as far as the override.
  EXPECT_EQ(device.opened, "");
  EXPECT_TRUE(device.OpenAddress("https://example.com/help"));
  state.SetText(device.opened);
  co_await NextFrame();
}

}  // namespace velkor::scenes
