#pragma once

#include "base/async/subscription.h"
#include "base/reflect/uses.h"
#include "base/time/device_clock.h"
#include "devtools/forward.h"
#include "engine/scene/frame_loop.h"
#include "network/transport/http_listener.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// Lets tests and people on this machine drive a developer build: docs/automation.md.
class AutomationServer {
 public:
  using Dependencies = Uses<ConfigManager, Device, sequencer::IActionRouter, ICheatManager, config::Localizer,
                            platform::NativeBridge, sequencer::PresetEventActionLoader, config::YendraActiveCache,
                            config::YendraDeviceCache, config::YendraModel>;

  using Request = network::HttpListener::Request;
  using Reply = network::HttpListener::Reply;
  /// Gets what follows the route's own path. What it throws becomes a reply with status 400.
  using Handler = std::function<Reply(const Request& request, std::string_view path)>;

  /// Port 0 takes a free one. `root` has the program's services. Throws when this isn't a developer build, or the
  /// port is taken.
  AutomationServer(startup::Engine& engine, Dependencies root, uint16_t port);

  /// With the token, which this run alone takes.
  std::string Url() const;

  /// Takes the path itself and those that go on with "/" or ".".
  void AddRoute(std::string path, Handler handler);

  /// A reply that leaves after so many frames, when what was asked for has happened.
  static Reply After(int frames, Reply reply);
  static Reply Text(std::string text, int status = 200);
  static Reply Html(std::string page);
  static Reply OfJson(const Json& json);

 private:
  struct Route {
    std::string path;
    Handler handler;
  };
  /// Replies wait for frames, not for seconds.
  struct FrameCount final : DeviceClock {
    explicit FrameCount(const FrameClock& clock) : clock(clock) {}
    TimeSpan Uptime() const override { return TimeSpan(clock.Frame()); }
    const FrameClock& clock;
  };

  Reply Answer(const Request& request) const;
  Reply Find(const Request& request, std::string_view path) const;
  bool IsAllowed(const Request& request) const;
  std::string CookieName() const;

  const std::string token_;
  std::vector<Route> routes_;
  const FrameCount frames_;
  network::HttpListener listener_;
  Subscription polling_;
};

}  // namespace velkor::devtools
