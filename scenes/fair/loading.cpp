#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairLoading(Stage& stage) {
  stage.Add("Screens/Loading");
  co_await NextFrame();
}

}  // namespace velkor::scenes
