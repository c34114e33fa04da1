#include "network/transport/random_id.h"
#include "server/areas.h"
#include "server/log_in.h"
#include "server/people.h"

#include <memory>

namespace velkor::server {

namespace {

Json RecordOf(const Person& person) {
  return Json::Object({{"id", person.id},
                       {"name", person.Name()},
                       {"first_name", person.firstName},
                       {"last_name", person.lastName},
                       {"email", fmt::format("{}@example.com", person.id)},
                       {"installed", person.Plays()}});
}

/// Answers who asks, or else the network's kind of error.
CallHandler ForUser(std::function<Json(const Person&)> answer) {
  return [answer = std::move(answer)](Call& call) {
    const std::string_view token = AuthorizationOf(call.request.headers, "Bearer");
    if (const Person* person = FindPerson(token.substr(0, token.find('.')))) return answer(*person);
    return Json::Object({{"error", Json::Object({{"message", "There is no such access token."}})}});
  };
}

}  // namespace

/// A social network in which everybody knows everybody. Who logs in next is up to `POST social-network/next`.
void AddSocialNetwork(Routes& routes, World&) {
  const auto next = std::make_shared<Json>(Json::Object({{"User", "anna"}}));
  routes.OnOpen("POST social-network/next", [next](Call& call) {
    if (const Json& user = call.body["User"]; user && !FindPerson(user.AsText())) {
      throw Refusal(400, "Nobody of that name is here.");
    }
    *next = call.body;
    return Json::Object();
  });
  routes.OnOpen("POST social-network/login", [next](Call&) {
    const std::string_view user = (*next)["User"].AsText("");
    if (user.empty()) return *next;
    return Json::Object({{"AccessToken", fmt::format("{}.{}", user, network::MakeRandomId())}, {"UserId", user}});
  });

  routes.OnOpen("GET social-network/me", ForUser(&RecordOf));
  routes.OnOpen(
      "GET social-network/me/permissions", ForUser([](const Person&) {
        return Json::Object({{"data", Json::Array({Json::Object({{"permission", "email"}, {"status", "granted"}})})}});
      }));
  routes.OnOpen("GET social-network/me/friends", ForUser([](const Person& user) {
                  Json friends = Json::Array();
                  for (const Person& person : People()) {
                    if (person.id != user.id) friends.Append(RecordOf(person));
                  }
                  return Json::Object({{"data", std::move(friends)}});
                }));
}

}  // namespace velkor::server
