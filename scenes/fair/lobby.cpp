#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairLobby(Stage& stage) {
  stage.Add("Screens/Lobby");
  co_await NextFrame();
}

}  // namespace velkor::scenes
