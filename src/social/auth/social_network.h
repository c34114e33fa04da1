#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// What the game uses of the social network's own library. Each callback is called once, at once or in a later frame.
class ISocialNetwork {
 public:
  struct AccessToken {
    std::string text, userId;
  };
  struct LoginResult {
    bool isCancelled = false;  // by the player
    std::string error = {};
    std::string text = {};  // as the network gave it
  };
  struct GraphReply {
    std::string error = {};  // why none came
    std::string text = {};
  };
  struct AppRequestDialog {
    std::string message, title, data;
    std::vector<std::string> to, filters;  // without recipients the player chooses among those whom the filters leave
  };

  virtual ~ISocialNetwork() = default;
  /// Afterwards there is a token if a login from an earlier run still holds.
  virtual void Initialize(std::function<void()> done) = 0;
  virtual bool IsInitialized() const = 0;
  /// Counts a start of the game.
  virtual void ActivateApp() = 0;
  // Where the network's library has analytics.
  virtual void LogAppEvent(std::string_view /*eventName*/, const Json& /*parameters*/) {}
  virtual void LogPurchase(float /*amount*/, std::string_view /*currency*/, const Json& /*parameters*/) {}
  virtual void LogIn(std::vector<std::string> permissions, std::function<void(LoginResult)> done) = 0;
  virtual void LogOut() = 0;
  virtual const std::optional<AccessToken>& CurrentAccessToken() const = 0;
  /// Asks for what the network knows: "/me?fields=id,name".
  virtual void Get(std::string path, std::function<void(GraphReply)> done) = 0;
  virtual void Delete(std::string path, std::function<void(GraphReply)> done) = 0;
  /// The reply has "request" and "to", or "cancelled", or "error".
  virtual void AppRequest(AppRequestDialog request, std::function<void(GraphReply)> done) = 0;
};

struct SocialNetworkSettings {
  INJECT(SocialNetworkSettings(Resources& resources));
  std::string url;  // may be relative to the game server's; without a "/" at its end
};

/// For computers: speaks with the network itself, which asks nobody who they are. The game server plays such a network.
class WebSocialNetwork final : public ISocialNetwork {
 public:
  using Dependencies = Uses<ui::IAlertManager, ui::ILegacyDialogFactory, network::NetworkManager, Resources>;

  INJECT(WebSocialNetwork(const SocialNetworkSettings& settings, Device& device, Dependencies services,
                          CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  void Initialize(std::function<void()> done) override;
  bool IsInitialized() const override { return isInitialized_; }
  void ActivateApp() override {}
  void LogIn(std::vector<std::string> permissions, std::function<void(LoginResult)> done) override;
  void LogOut() override { Keep({}); }
  const std::optional<AccessToken>& CurrentAccessToken() const override { return token_; }
  void Get(std::string path, std::function<void(GraphReply)> done) override;
  void Delete(std::string path, std::function<void(GraphReply)> done) override;
  void AppRequest(AppRequestDialog request, std::function<void(GraphReply)> done) override;
  void LogAppEvent(std::string_view eventName, const Json& parameters) override;
  void LogPurchase(float amount, std::string_view currency, const Json& parameters) override;

 private:
  Task<> CoLogIn(std::vector<std::string> permissions, std::function<void(LoginResult)> done);
  Task<> CoSend(network::Request request, std::function<void(const network::HttpReply&)> done);
  void Ask(network::Request request, std::function<void(GraphReply)> done);
  Task<> CoAppRequest(AppRequestDialog request, std::function<void(GraphReply)> done);
  void Keep(std::optional<AccessToken> token);

  const SocialNetworkSettings& settings_;
  Dependencies services_;
  Logger& log_;
  const std::filesystem::path file_;  // where the token lies between two runs
  std::optional<AccessToken> token_;
  bool isInitialized_ = false;
  TaskScope tasks_;
};

}  // namespace velkor::social
