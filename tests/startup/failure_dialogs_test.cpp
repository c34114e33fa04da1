/*
 * Checks that failures which come together are told in one dialog and lead to one restart. The
 * tests dispatch failures through the EventManager to the real FailureDialogs, whose dialogs land
 * in the list of Notices, and Press() answers the oldest of them. Restarts are only counted, so
 * one context can go through several failures in a row.
 */
#include "startup/failure_dialogs.h"

#include "engine/audio/audio.h"
#include "platform/persistent_player_prefs_manager.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "ui/dialogs/dialog.h"
#include "ui/sound/sound_manager.h"

namespace velkor::startup {
namespace {

using testing::ElementsAre;

// Only the first overload keeps its dialog. One that is shown in any of the other ways is dropped
// and does not appear in Press().
struct Notices final : ui::ILegacyDialogFactory {
  void ShowDialog(ui::DialogPriority, const ui::GenericDialog& dialog) override { open.push_back(dialog); }
  void ShowCustomGenericDialog(ui::DialogPriority, std::string, const ui::GenericDialog&) override {}
  void ShowDialog(ui::DialogPriority, const Template&, std::string, std::function<void(ui::Dialog&)>) override {}
  void ShowDialog(ui::DialogPriority, const Template&, std::string, const ui::GenericDialog&) override {}
  TaskHandle ShowDialogInAssetBundle(ui::DialogPriority, std::string, std::string, std::function<void(ui::Dialog&)>,
                                     std::function<void()>) override {
    return {};
  }

  /// The titles of all that are there, the first of which is pressed.
  std::vector<std::string> Press() {
    std::vector<std::string> titles;
    for (const ui::GenericDialog& dialog : open) titles.push_back(dialog.title);
    // The dialog leaves the list before its button is pressed, because the callback may show
    // another one and so change the list. With nothing open, at(0) throws and the test fails.
    const ui::GenericDialog first = std::move(open.at(0));
    open.erase(open.begin());
    ui::Dialog dialog;
    first.okPressed(dialog);
    return titles;
  }

  std::vector<ui::GenericDialog> open;
};

struct FailureDialogsTest : network::NetworkTest {
  FailureDialogsTest() {
    // Virtual calls in a base class's constructor don't reach AddModules() below, so a context
    // made there would lack these modules. It is dropped and built anew.
    context.reset();
    StartContext();
    // Resolved for its effect alone: the object must exist before the first failure is dispatched.
    Get<FailureDialogs>();
    listening += Events().restartAppWithStartup.AddListener([this] {
      ++restarts;
      return TaskHandle();
    });
  }
  ~FailureDialogsTest() override { Quit(); }

  void AddModules(Context& context) override {
    program.AddTo(context);
    context.AddModule<TestModule>([this](TestModule& module) {
      module.Bind<Audio>().To(audio);
      module.Bind<ui::ILegacyDialogFactory>().To(static_cast<ui::ILegacyDialogFactory&>(notices));
      module.Bind<ui::SoundManager>().ToSelf();
      module.Bind<platform::PersistentPlayerPrefsManager>().ToSelf();
      module.Bind<FailureDialogs>().ToSelf();
    });
  }

  config::ConfigProgram program;
  Audio audio{frames};
  Notices notices;
  int restarts = 0;
  EventManager& Events() { return Get<EventManager>(); }
};

Task<> CoWaitFor(Answer<>& answer) { co_await answer; }

TEST_F(FailureDialogsTest, CallsThatFailTogetherEndPlayOnce) {
  Events().accountResetSignal.Dispatch();
  Events().accountResetSignal.Dispatch();
  Events().fatalFailureSignal.Dispatch();
  // This failure gets no dialog of its own, yet the task that tells of it must end within a frame,
  // or its caller would wait on.
  const TaskHandle telling = Events().multipleDeviceActivitySignal.Dispatch();
  frames.Run(0.1);
  EXPECT_FALSE(telling.IsRunning());
  Answer<> retry;
  // A network error during a shown failure opens nothing either: Press() finds a single title.
  // Whoever waits for the retry must still be released once that dialog is answered.
  Get<FailureDialogs>().ShowNetworkErrorDialog(retry.Giver());
  const TaskHandle waiting = context->Runner().Start(CoWaitFor(retry));
  EXPECT_THAT(notices.Press(), ElementsAre("DIALOG/ACCOUNT_RESET_TITLE"));
  EXPECT_EQ(restarts, 1);
  frames.Run(0.1);
  EXPECT_FALSE(waiting.IsRunning());

  // After the restart the next failure is told again, so the silence lasts for one failure only.
  Events().fatalFailureSignal.Dispatch();
  EXPECT_THAT(notices.Press(), ElementsAre("DIALOG/CONNECTION_ERROR_TITLE"));
  EXPECT_EQ(restarts, 2);
}

TEST_F(FailureDialogsTest, AnOldVersionStaysAtTheUpgrade) {
  Events().upgradeRequiredSignal.Dispatch();
  // The second round works only if the first press brought the dialog back, as Press() would
  // otherwise find an empty list.
  for (int i = 0; i < 2; ++i) EXPECT_THAT(notices.Press(), ElementsAre("DIALOG/NEW_VERSION_TITLE"));
  EXPECT_EQ(restarts, 0);
}

}  // namespace
}  // namespace velkor::startup
