#pragma once

#include "engine/device/device.h"
#include "engine/input/system_events.h"
#include "engine/scene/ref.h"
#include "framework/app_config.h"
#include "framework/config_manager.h"
#include "framework/editions.h"
#include "framework/prefs/player_prefs.h"
#include "startup/forward.h"
#include "startup/profile_lock.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace velkor::startup {

struct ProgramOptions {
  std::filesystem::path profile = {};  // what it keeps from one start to the next; made when missing
  std::string edition = std::string(kDefaultEdition);
  std::function<void(AppConfig&)> configure = {};  // changes what the edition is configured for
  /// A platform's or a test's own device, in place of the desktop's.
  std::function<std::unique_ptr<Device>(FrameLoop& frames, const std::filesystem::path& profile)> makeDevice = {};
};

/// The whole client. It boots as the frames of its engine run.
class Program {
 public:
  Program(Engine& engine, Workers& workers, const ProgramOptions& options);
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;
  ~Program();

  Device& GetDevice() { return *device_; }
  /// Its services.
  Context& Root() { return *root_; }
  /// Begins the boot.
  void Start();
  /// Only starts the root context, for tools and tests that need its services and no boot.
  void StartServices();

 private:
  Engine& engine_;
  ProfileLock lock_;
  std::unique_ptr<Device> device_;
  SystemEvents events_;
  PlayerPrefs prefs_;
  ConfigManager config_;
  Ref<GameObject> rootObject_;
  Context* root_;
  Subscriptions visibility_;
};

}  // namespace velkor::startup
