#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairDialog(Stage& stage) {
  stage.Add("Screens/Slot");
  stage.Add("Dialogs/Gift");
  co_await NextFrame();
}

}  // namespace velkor::scenes
