#include "scenes/staged_program.h"

namespace velkor::scenes {

/// The program itself, from its start to the home screen, with a game server beside it.
Task<> CoFairStart(Stage& stage) {
  StagedProgram program(stage);
  co_await Seconds(0.7);
  co_await stage.Step("The game loads");
  co_await program.CoArriveHome();
  co_await Seconds(0.5);
  EXPECT_TRUE(stage.GetScene().FindDeep("LanternMoor"));
}

}  // namespace velkor::scenes
