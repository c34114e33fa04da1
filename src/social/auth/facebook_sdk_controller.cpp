/*
 * Turns the callbacks of ISocialNetwork into tasks and keeps the profile that they bring.
 * Initialising, logging in and loading the profile take turns through `isBusy_`, while the
 * requests for friends don't use it. The token stays with the network, so a login only changes
 * what the network reports, and a profile has to be loaded after it. Failures are logged and show
 * in the state afterwards, not in the tasks.
 */
#include "social/auth/facebook_sdk_controller.h"

#include "base/async/answer.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "framework/config_manager.h"
#include "network/transport/request.h"
#include "network/transport/secret_mask.h"
#include "social/auth/social_analytics_tracker.h"

namespace velkor::social {

using GraphReply = ISocialNetwork::GraphReply;

FacebookSdkController::FacebookSdkController(ISocialNetwork& network, const SocialNetworkSettings& settings,
                                             ConfigManager& config, const SocialAnalyticsTracker& analytics,
                                             CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : network_(network), settings_(settings), config_(config), analytics_(analytics), log_(log), tasks_(runner) {}

// Whoever calls this must keep the result in a local: the flag falls when it ends, on each way out
// of the coroutine.
Subscription FacebookSdkController::MarkBusy() {
  isBusy_ = true;
  return Subscription([this] { isBusy_ = false; });
}

Task<> FacebookSdkController::CoInit() {
  co_await Until([this] { return !isBusy_; });
  // Tested after the wait, because the task waited for may have been an initialisation.
  if (network_.IsInitialized()) co_return;
  const Subscription busy = MarkBusy();
  Answer<> done;
  network_.Initialize(done.Giver());
  co_await done;
  network_.ActivateApp();
}

Task<> FacebookSdkController::CoLogin() {
  // The dropped login's task ends like any other, so callers have to ask IsLoggedIntoSdk what came
  // of it.
  if (isBusy_) co_return;
  const Subscription busy = MarkBusy();
  Answer<ISocialNetwork::LoginResult> answer;
  network_.LogIn({"email"}, answer.Giver());
  const std::optional<ISocialNetwork::LoginResult> given = co_await answer;
  // A giver that never answers becomes an ordinary error and takes the same path as one from the
  // network.
  const auto result = given.value_or(ISocialNetwork::LoginResult{.error = "no answer"});
  // Set before the error is looked at, so each answered attempt replaces what the former one left.
  isLoginCancelled_ = result.isCancelled;
  if (!result.error.empty()) {
    log_.Error("Error in SDK auth response: error[{}]", result.error);
    analytics_.LogSdkFailed(result.error);
    co_return;
  }
  // No early return here: the network may still hold an earlier token, and the line below logs
  // what is true now.
  if (result.isCancelled) analytics_.LogSdkFailed("UserCancelled");
  const auto& token = network_.CurrentAccessToken();
  log_.Debug("SDK login response: loggedIn[{}] user[{}] error[none] result[{}]", IsLoggedIntoSdk(),
             token ? token->userId : "none", result.text.empty() ? "none" : network::MaskSecrets(result.text));
}

TaskHandle FacebookSdkController::LogoutSDK() {
  network_.LogOut();
  // The profile has to go with the token, or GetSDKUserId would still name the player who left.
  socialUser_.reset();
  return {};
}

Task<GraphReply> FacebookSdkController::CoGet(std::string path) {
  Answer<GraphReply> answer;
  network_.Get(std::move(path), answer.Giver());
  const std::optional<GraphReply> reply = co_await answer;
  // Callers get a reply in any case, with `error` filled when nobody answered.
  co_return reply.value_or(GraphReply{.error = "no answer"});
}

Task<> FacebookSdkController::CoLoadProfile() {
  // Unlike a login, a request for the profile waits for its turn and isn't dropped.
  co_await Until([this] { return !isBusy_; });
  const Subscription busy = MarkBusy();
  log_.Debug("Asking for the player's profile.");
  co_await NextFrame();
  ReadProfile(co_await CoGet("/me?fields=id,name,email,picture.type(large),installed"));
  const GraphReply permissions = co_await CoGet("/me/permissions");
  if (!permissions.error.empty())
    co_return log_.Error("Error retrieving user permissions: error[{}]", permissions.error);
  // The profile may have failed, or a logout may have cleared it during the request. Permissions
  // that can't be fetched leave the profile in place without new ones.
  if (socialUser_) socialUser_->permissions = PermissionsComponent(permissions.text);
}

// Replaces the profile only when the whole reply is good. Each failure returns earlier and leaves
// the former profile as it was, so a profile that exists needn't belong to the current token.
void FacebookSdkController::ReadProfile(const GraphReply& reply) {
  if (!reply.error.empty()) {
    log_.Error("Error retrieving 'User Info' from Facebook SDK: error[{}]", reply.error);
    return FailProfile("SDK Error");
  }
  // The log gets only the masked text; the parsing below needs the original.
  const std::string masked = network::MaskSecrets(reply.text);
  log_.Debug("Received 'User Info' result from Facebook SDK: response[{}]", masked);
  Json person;
  try {
    person = Json::Parse(reply.text);
  } catch (const JsonError&) {
  }
  // Catches both text that didn't parse, where `person` is still as it was created, and valid JSON
  // of another kind, such as a list.
  if (!person.IsObject()) {
    log_.Error("Error deserializing user info from Facebook SDK: response[{}]", masked);
    return FailProfile("Response deserialization failure");
  }
  // The Graph API can describe an error within the body, apart from one of the transport.
  if (const Json& error = person["error"]; !error.IsMissing()) return FailProfile(error["message"].AsText(""));
  SocialUser user;
  user.FromFacebookDictionary(person);
  // Without an id neither the picture's address nor GetSDKUserId would work, so such a profile
  // isn't stored.
  if (user.userId.empty()) return FailProfile("Parsing Error");
  user.avatarUrl = GetProfileImageUrl(user.userId, 200, 200);
  socialUser_ = std::move(user);
  analytics_.LogProfileSuccess();
}

void FacebookSdkController::FailProfile(std::string_view reason) {
  log_.Error("Error obtaining user info from Facebook SDK: error[{}]", reason);
  analytics_.LogProfileFailed(reason);
}

std::string FacebookSdkController::GetSDKAccessToken() const {
  const auto& token = network_.CurrentAccessToken();
  return token ? token->text : "";
}

std::string FacebookSdkController::GetPlayerProfileImageUrl(int width, int height) const {
  return socialUser_ ? GetProfileImageUrl(socialUser_->userId, width, height) : "";
}

// User 42 at 200 by 200 gives the graph address followed by "/42/picture?width=200&height=200".
// The id is escaped because it becomes part of the path.
std::string FacebookSdkController::GetProfileImageUrl(std::string_view userId, int width, int height) const {
  const std::string graph = network::ResolveUri(config_.Config().networkEndpoint, settings_.url);
  return fmt::format("{}/{}/picture?width={}&height={}", graph, network::EscapeUri(userId), width, height);
}

// Nullopt means that the list couldn't be read, an empty vector that it holds nobody.
Task<ISocialSdkController::Users> FacebookSdkController::CoGetFriends() {
  const GraphReply reply = co_await CoGet("/me/friends?fields=id,name,installed,first_name,last_name");
  try {
    const Json list = Json::Parse(reply.text)["data"];
    // A reply can be valid JSON and still carry no list.
    if (!list.IsArray()) co_return std::nullopt;
    std::vector<SocialUser> friends;
    for (const Json& person : list.Items()) {
      SocialUser user;
      user.FromFacebookDictionary(person);
      // Both names are read here because the query for friends asks for them and the one for the
      // profile doesn't.
      user.firstName = person["first_name"].AsText("");
      user.lastName = person["last_name"].AsText("");
      user.avatarUrl = GetProfileImageUrl(user.userId, 200, 200);
      friends.push_back(std::move(user));
    }
    co_return friends;
  } catch (const std::exception& error) {
    // One unreadable entry that throws gives up the whole list, including the friends read before
    // it.
    log_.Error(error, "The friends can't be read:");
  }
  co_return std::nullopt;
}

Task<ISocialSdkController::Users> FacebookSdkController::CoGetUsers(std::vector<std::string>) {
  // The ids aren't used. The answer is an empty list, which callers can tell from the nullopt of a
  // failed read.
  co_return std::vector<SocialUser>();
}

}  // namespace velkor::social
