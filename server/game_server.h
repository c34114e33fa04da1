#pragma once

#include "base/log/log.h"
#include "server/http.h"
#include "server/world.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>

namespace velkor::server {

/// The asset bundles that the build has packed.
std::filesystem::path PackedBundles();

/// The game server that the client plays against when no other is configured. It speaks as the real one does.
///
/// A test owns one beside the client and gives it requests through a `DirectTransport`; `port` 0 then finds a free
/// port.
class GameServer {
 public:
  struct Options {
    uint16_t port = 0;
    std::filesystem::path data = {};  // where accounts are kept; nowhere when empty
    std::filesystem::path content = "content";
    std::filesystem::path bundles = {};  // `PackedBundles` if empty
    std::optional<uint32_t> seed = {};   // the same seed draws the same games
    bool printsEvents = false;           // the client's analytics, as they arrive
    bool hasCheats = true;               // see `Routes::RemoveCheats`
  };

  GameServer(const Options& options, const DeviceClock& clock);

  /// The address to configure as the client's endpoint.
  const std::string& Url() const { return world_.url; }
  /// Answers until SIGINT or SIGTERM.
  void Run() { listener_.Run(); }
  /// What it answers to a request, for callers without a connection.
  HttpReply Answer(const HttpRequest& request);
  void Misbehave(Misbehaviour misbehaviour) { world_.misbehaviours.Add(std::move(misbehaviour)); }
  void Behave() { world_.misbehaviours.Clear(); }

  World& GetWorld() { return world_; }
  const Routes& GetRoutes() const { return routes_; }

 private:
  HttpReply Handle(const HttpRequest& request);
  std::pair<Answers*, std::string> FindAnswers(const Call& call);
  HttpReply HandleOnce(const Routes::Match& match, const HttpRequest& request);

  Logger& log_ = Logger::Get("SERVER");
  World world_;
  Routes routes_;
  HttpListener listener_;
  TimeSpan nextLook_{0};
};

}  // namespace velkor::server
