#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"
#include "social/auth/social_user.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::social {

enum class AppRequestType { Invite };
ENUM_NAMES(AppRequestType, Invite)

/// A message from a friend. For a gift, `type` is the gift's id and `data` the sender's game session.
struct AppRequestItem {
  std::string id, fromId, fromName, toId = {}, toName = {}, message = {}, data, type;
};

struct OutgoingAppRequest {
  std::string message, data, type, title = {};
  std::vector<std::string> filters = {};
  std::vector<std::string> toIds = {};  // without any, the player chooses in the provider's dialog
};

/// Invitations and gifts between friends, through the edition's sign-in provider. Every call is answered. The default
/// bodies serve the regional edition, which has none.
class ISocialRequestController {
 public:
  virtual ~ISocialRequestController() = default;

  /// What waits for the player, as of the last refresh. Invitations are never among them.
  virtual std::vector<AppRequestItem> GetCachedAppRequests() const { return {}; }
  bool HasAppRequests() const { return !GetCachedAppRequests().empty(); }
  ReadOnlySignal<>& ChangedSignal() { return changed_; }
  /// At once, rather than when its turn comes.
  virtual void Refresh() {}

  /// Asks a player who isn't signed in to do so.
  virtual TaskHandle OpenInviteDialog(bool /*isUnasked*/ = false) { return {}; }
  /// Whether the player has sent it, or rather not. Empty after a failure, which may pass.
  virtual Task<std::optional<bool>> CoSendAppRequest(OutgoingAppRequest /*request*/) { co_return false; }
  virtual Task<bool> CoDeleteAppRequest(std::string /*id*/) { co_return false; }
  virtual void DeleteAllAppRequest() {}
  virtual std::vector<SocialUser> FilterFriendsAvailableForSending(std::vector<SocialUser> /*friends*/) const {
    return {};
  }

 protected:
  Signal<> changed_;
};

}  // namespace velkor::social
