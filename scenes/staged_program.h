#pragma once

#include "base/async/workers.h"
#include "base/time/device_clock.h"
#include "framework/context.h"
#include "scenes/stage.h"
#include "server/game_server.h"
#include "startup/program.h"
#include "tests/support/direct_transport.h"
#include "tests/support/temporary_folder.h"

namespace velkor::scenes {

/// The whole client on a stage, with a local server and a fresh profile. It starts at once.
class StagedProgram {
 public:
  explicit StagedProgram(Stage& stage);

  template <class T>
  T& Get() {
    return program_.Root().Get<T>();
  }
  /// Until the first screen has played its opening animation.
  Task<> CoArriveHome();

 private:
  const DeviceClock clock_;
  server::GameServer server_{{.seed = 1}, clock_};
  DirectTransport transport_;
  Workers workers_{0};
  TemporaryFolder profile_;
  startup::Program program_;
};

}  // namespace velkor::scenes
