#pragma once

#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/requests/social_request_controller.h"

#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace velkor::social {

/// What the providers with app requests share: the cache, its refresh while the player is signed in, and invitations.
class AppRequestController : public ISocialRequestController {
 public:
  using Dependencies = Uses<ConfigManager, EventManager, ui::ILegacyDialogFactory, InboxMetaModel, network::ISignInFlow,
                            config::Localizer>;

  std::vector<AppRequestItem> GetCachedAppRequests() const final { return cache_; }
  void Refresh() final;
  TaskHandle OpenInviteDialog(bool isUnasked) final;
  Task<bool> CoDeleteAppRequest(std::string id) final;
  void DeleteAllAppRequest() final;

 protected:
  using Items = std::optional<std::vector<AppRequestItem>>;  // none when they can't be loaded

  AppRequestController(Dependencies services, CoroutineRunner& runner, Logger& log);
  virtual Task<Items> CoFetch() = 0;
  virtual Task<bool> CoDelete(std::string id) = 0;
  /// Without waiting for the outcome.
  void Delete(std::string id) { tasks_.Start(CoDeleteAndLog(std::move(id))); }

  Dependencies services_;
  CoroutineRunner& runner_;
  Logger& log_;

 private:
  Task<> CoUpdateMessageCache();
  Task<> CoInvite();
  Task<> CoDeleteAndLog(std::string id);
  void Store(std::vector<AppRequestItem> items);

  std::vector<AppRequestItem> cache_;
  std::set<std::string> deleted_;  // since the last fetch began
  TaskHandle refreshing_, inviting_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::social
