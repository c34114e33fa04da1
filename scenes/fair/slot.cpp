#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairSlot(Stage& stage) {
  stage.Add("Screens/Slot");
  co_await NextFrame();
}

}  // namespace velkor::scenes
