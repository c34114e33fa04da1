/*
 * Drives the platform services with a device that is paused, turned and quit by hand, and with
 * frames that pass when a case runs them. Preferences go to two files in a temporary folder, and a
 * second reader over those files shows what has really been written. Several cases pin an order
 * and not just a result: saving before listeners hear of a pause, links after the return, queued
 * work in sequence.
 */
#include "base/async/workers.h"
#include "base/log/log_capture.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/prefs/stored_text.h"
#include "platform/native_bridge.h"
#include "platform/persistent_player_prefs_manager.h"
#include "platform/quality_manager.h"
#include "platform/thread_manager.h"
#include "tests/network/network_fixture.h"
#include "tests/support/temporary_folder.h"
#include "ui/viewport/orientation_controller.h"

#include <thread>

namespace velkor::platform {
namespace {

using Key = PlayerPrefsKey;
using testing::ElementsAre;

struct TurnedDevice final : Device {
  using Device::Device;
  void TurnScreen(bool isPortrait, bool followsHands) override {
    turns.push_back(fmt::format("{}{}", isPortrait ? "up" : "across", followsHands ? " and free" : ""));
  }
  std::vector<std::string> turns;
};

struct PlatformTest : testing::Test {
  // Each call opens the same two files through a new store, so a second reader shares no memory
  // with prefs and finds only what was written.
  std::unique_ptr<PreferenceStore> Store() {
    return std::make_unique<PreferenceStore>(std::make_unique<TextFile>(folder / "plain"),
                                             std::make_unique<TextFile>(folder / "secret"));
  }
  /// What another start would find.
  std::string Saved(Key key) { return PlayerPrefs(frames.Tasks(), Store()).GetString(key); }

  LogCapture log;
  TemporaryFolder folder;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), [](auto&) { ADD_FAILURE() << "a task has failed"; }};
  TurnedDevice device{frames, folder.Path()};
  // Store() uses folder while this member is being initialised, so folder must stay declared above
  // it.
  PlayerPrefs prefs{frames.Tasks(), Store()};
  ConfigManager config{folder.Path(), prefs};
};

TEST_F(PlatformTest, PreferencesAreSafeBeforeAnybodyHearsThatTheProgramIsOutOfSight) {
  NativeBridge bridge(device, prefs, config, Logger::Get("DEFAULT"));
  std::string found;
  // Reading the files inside the listener pins the moment: a save made after the listeners had run
  // would leave the right files in the end but the wrong value here.
  const Subscription paused = device.Paused().AddListener([&] { found = Saved(PlayerPrefsKey::last_slot_game_name); });
  prefs.SetString(Key::last_slot_game_name, "OwlHours");
  device.SetPaused(true);
  EXPECT_EQ(found, "OwlHours");
  prefs.SetString(Key::last_slot_game_name, "Belfry");
  device.Quit();
  EXPECT_EQ(Saved(Key::last_slot_game_name), "Belfry");
}

TEST_F(PlatformTest, AnAddressThatOpenedTheProgramWaitsForWhoeverHandlesIt) {
  NativeBridge bridge(device, prefs, config, Logger::Get("DEFAULT"));
  int looks = 0;
  const Subscription handler = bridge.DeeplinkHandleEvent().AddListener([&looks] { ++looks; });
  bridge.OpenDeeplink("dunmarrow://card/OwlHours");
  EXPECT_EQ(bridge.DeeplinkUrl(), "dunmarrow://card/OwlHours");
  device.SetPaused(true);
  device.SetPaused(false);
  // One look comes from opening the address and one from the return. The address itself stays
  // until it is reset.
  EXPECT_EQ(looks, 2);
  bridge.ResetDeeplinkUrl();
  EXPECT_EQ(bridge.DeeplinkUrl(), "");
}

TEST_F(PlatformTest, DeepLinksAreHandledAfterEverybodyHasHeardOfTheReturn) {
  NativeBridge bridge(device, prefs, config, Logger::Get("DEFAULT"));
  std::string heard;
  const Subscription links = bridge.DeeplinkHandleEvent().AddListener([&] { heard += "link "; });
  const Subscription resumed = device.Resumed().AddListener([&] { heard += "resumed "; });
  device.SetPaused(true);
  device.SetPaused(false);
  EXPECT_EQ(heard, "resumed link ");
}

TEST_F(PlatformTest, AForgottenPlayerLeavesTheDevicesSettings) {
  prefs.SetInt(Key::PlayerPrefs_MusicOn, 0);
  prefs.SetInt(Key::SessionCount, 12);
  prefs.SetString(Key::user_password, "secret");
  prefs.SetString(Key::PendingPurchases, "[1]");
  prefs.SetString(Key::OutgoingGifts, "[2]");
  PersistentPlayerPrefsManager(prefs).ClearNonPersistentPrefs();
  // The fallback of 1 differs from the stored 0, so a value lost in the clearing would show.
  EXPECT_EQ(prefs.GetInt(Key::PlayerPrefs_MusicOn, 1), 0);
  EXPECT_EQ(prefs.GetInt(Key::SessionCount), 12);
  EXPECT_EQ(prefs.GetInt(Key::PlayerPrefs_SoundEffectsOn), 1);
  EXPECT_FALSE(prefs.HasKey(Key::user_password));
  EXPECT_EQ(Saved(Key::user_password), "");
  EXPECT_EQ(Saved(Key::PendingPurchases), "[1]");
  EXPECT_EQ(Saved(Key::OutgoingGifts), "[2]");
}

TEST_F(PlatformTest, TheScreenTurnsAtOnceAndFollowsTheHandsASecondLater) {
  ui::OrientationController orientation(runner, device);
  orientation.ChangeOrientation(ui::GameOrientation::Landscape);
  EXPECT_THAT(device.turns, ElementsAre());
  orientation.ChangeOrientation(ui::GameOrientation::Portrait);
  frames.RunFor(0.5);
  orientation.ChangeOrientation(ui::GameOrientation::Landscape);  // the player has left again
  frames.RunFor(2);
  // Landscape at the start changes nothing, and portrait turns the screen at once. Leaving after
  // half a second drops the pending "up and free", so only the landscape turn is followed by its
  // free variant.
  EXPECT_THAT(device.turns, ElementsAre("up", "across", "across and free"));
}

TEST_F(PlatformTest, WorkForTheMainThreadRunsThereInItsOrder) {
  Workers workers(2);
  ThreadManager threads(frames, workers, Logger::Get("DEFAULT"));
  std::vector<int> ran;
  std::thread other([&] {
    for (int i = 0; i < 5000; ++i) threads.QueueOnMainThread([&ran, i] { ran.push_back(i); });
  });
  // Joining first means that all 5000 numbers are queued before the failing work, and that no
  // other thread touches ran while it is read.
  other.join();
  threads.QueueOnMainThread([] { throw std::runtime_error("broken"); });
  threads.RunAsync([] { throw std::runtime_error("broken"); });
  frames.Run(0.1);
  // The first run stops after 4000 numbers and leaves 1000 for the next one. The exceptions must
  // not keep the rest from running.
  EXPECT_EQ(ran.size(), 4000);
  frames.Run(0.1);
  EXPECT_EQ(ran.size(), 5000);
  EXPECT_TRUE(std::ranges::is_sorted(ran));
}

TEST_F(PlatformTest, WorkOfTheSameNameIsPostponed) {
  Workers workers(1);
  ThreadManager threads(frames, workers, Logger::Get("DEFAULT"));
  std::vector<std::string> ran;
  const auto note = [&ran](std::string what) { return [&ran, what] { ran.push_back(what); }; };
  threads.QueueOnMainThread(note("first"), 2, "save");
  frames.RunFor(1);
  threads.QueueOnMainThread(note("second"), 2, "save");
  frames.RunFor(1.5);
  EXPECT_THAT(ran, ElementsAre());
  frames.RunFor(1);
  // The second call finds "save" still waiting and moves it from 2 s to 1 + 2 = 3 s. Nothing has
  // run at 2.5 s, and by 3.5 s the first function has run, not the second.
  EXPECT_THAT(ran, ElementsAre("first"));
}

}  // namespace
}  // namespace velkor::platform
