#pragma once

#include "base/device_clock.h"
#include "engine/device/device.h"
#include "engine/device/system_events.h"
#include "framework/config_manager.h"
#include "framework/context.h"
#include "framework/player_prefs.h"
#include "startup/engine.h"

#include <filesystem>
#include <optional>
#include <string>

namespace velkor::startup {

struct ProgramOptions {
  std::filesystem::path profile;     // what it keeps from one start to the next
  std::filesystem::path content;     // the folder of "AppConfig.json" and "resources/"
  std::filesystem::path art, sound;  // what the build has made of the content
  std::string server;                // instead of the configured one
  std::string language;              // as if the player had chosen it
};

/// The whole client. It boots as its frames run.
class Program {
 public:
  Program(const ProgramOptions& options, Workers& workers, Graphics* window, Screen screen = {});
  ~Program();

  Engine& GetEngine() { return engine_; }
  FrameLoop& Frames() { return engine_.frames; }
  Context& Root() { return *root_; }

 private:
  Engine engine_;
  Device device_;
  std::optional<SystemEvents> events_;
  PlayerPrefs prefs_;
  ConfigManager config_;
  Ref<GameObject> rootObject_;
  Context* root_ = nullptr;
};

}  // namespace velkor::startup
