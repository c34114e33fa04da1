/*
 * Brings the whole program to its home screen, then opens and closes three dialogs from an asset
 * bundle by name, and last lets a partner's demo component connect by itself.
 */
#include "scenes/staged_program.h"
#include "social/partner/test_brask_demo.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::scenes {

Task<> CoSocialProviders(Stage& stage) {
  StagedProgram program(stage);
  co_await program.CoArriveHome();
  auto& queue = program.Get<ui::IDialogQueueManager>();
  // Clears what arriving has opened, so that closing the current dialog below concerns the one
  // just shown.
  queue.DismissAllDialogs();

  for (const char* name : {"FacebookLoginDialog", "FacebookBenefitsDialog", "FacebookNewDeviceDialog"}) {
    co_await stage.Step(name);
    co_await program.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::WARNING,
                                                                             "dunmarrow/_dialogs/_main/share", name);
    co_await Seconds(1.5);
    EXPECT_TRUE(stage.GetScene().FindDeep(name));
    co_await queue.CloseCurrentDialog(false);
  }

  co_await stage.Step("The partner's library on its own connects as a guest; see the log");
  GameObject& object = stage.GetScene().Create("Demo", stage.GetScene().FindDeep("RootContext"));
  auto& demo = object.AddComponent<social::TestBraskDemo>();
  // An id other than 0 is the sign of the connection. There is no time limit here.
  co_await Until([&demo] { return demo.CoreUserId() != 0; });
  object.Destroy();
}

}  // namespace velkor::scenes
