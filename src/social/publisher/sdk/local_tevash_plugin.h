#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/publisher/sdk/tevash_plugin.h"

#include <map>
#include <string>
#include <string_view>

namespace velkor::social {

/// The publisher's plug-in on desktops. The local game server simulates its services.
class LocalTevashPlugin final : public ITevashPlugin {
 public:
  INJECT(LocalTevashPlugin(const TevashPlusSettings& settings, network::NetworkManager& network, ConfigManager& config,
                           const config::Localizer& texts, Device& device, EventManager& events,
                           Lazy<player::BalancesApiController> balances, CoroutineRunner& runner));

  void Initialize(TVPlugController& bridge) override { bridge_ = &bridge; }
  Json Call(std::string_view method, const Json& arguments) override;

 private:
  Task<> CoLogin(std::string key);
  Task<> CoRequest(std::string key, network::Request request);
  /// Whoever asks for the same again after a lost reply gets that reply. When the page has been closed, the balances
  /// show what was done, and the next order is another one.
  Task<> CoOrder(std::string key, network::Request request);
  Task<> CoSucceed(std::string key, std::string event);
  void Answer(const std::string& key, const std::string& event, Json result);

  const TevashPlusSettings& settings_;
  network::NetworkManager& network_;
  ConfigManager& config_;
  const config::Localizer& texts_;
  Device& device_;
  Lazy<player::BalancesApiController> balances_;
  TVPlugController* bridge_ = nullptr;
  std::string accessToken_;
  std::map<std::string, std::string> unanswered_;  // the request ids of orders, by what was ordered
  int ordersInFlight_ = 0;
  bool isPageOpen_ = false;
  Subscription pageClose_;
  TaskScope tasks_;
};

}  // namespace velkor::social
