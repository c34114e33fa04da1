/*
 * Plays the part of a social network for the client: log-in, profiles, friends, pictures and app
 * requests. One route leaves a choice in world.nextSignIn, the log-in turns it into a token, and
 * ForUser finds the person behind that token for the routes that need one. The app requests are
 * reached through an AppRequests made anew for each call, from the world and the id of the user.
 */
#include "base/files.h"
#include "network/transport/random_id.h"
#include "server/app_requests.h"
#include "server/players/log_in.h"
#include "server/players/people.h"
#include "server/world.h"

namespace velkor::server {

namespace {

// "installed" is worked out for the one who asks, so the same person can have different records.
Json RecordOf(World& world, const Person& person, const Person& asking) {
  return Json::Object({{"id", std::to_string(person.coreUserId)},
                       {"name", person.Name()},
                       {"first_name", person.firstName},
                       {"last_name", person.lastName},
                       {"email", fmt::format("{}@example.com", person.id)},
                       {"installed", Plays(world, person, asking.id)}});
}

/// Answers who asks, or else the network's kind of error.
CallHandler ForUser(std::function<Json(const Person&, Call&)> answer) {
  // An unknown token gives a normal reply with an error object in it, not a Refusal.
  return [answer = std::move(answer)](Call& call) {
    const std::string_view token = AuthorizationOf(call.request.headers, "Bearer");
    if (const Person* person = FindPerson(UserOfToken(token))) return answer(*person, call);
    return Json::Object({{"error", Json::Object({{"message", "There is no such access token."}})}});
  };
}

void AddAppRequests(Routes& routes, World& world) {
  routes.OnOpen("GET social-network/me/apprequests", ForUser([&world](const Person& user, Call&) {
                  Json list = Json::Array();
                  for (const AppRequest& request : AppRequests(world, std::string(user.id)).List()) {
                    list.Append(Json::Object(
                        {{"id", std::to_string(request.id)},
                         {"from", RecordOf(world, *FindPerson(std::to_string(request.from)), user)},
                         {"to", RecordOf(world, user, user)},
                         {"data", Json::Object({{"Data", request.data}, {"Type", request.type}}).ToText()}}));
                  }
                  return Json::Object({{"data", list}});
                }));
  routes.OnOpen(
      "POST social-network/me/apprequests", ForUser([&world](const Person& user, Call& call) {
        // Type and data travel as JSON inside a text, in the same form in which the list above
        // gives them back.
        const Json payload = Json::Parse(call.body["data"].AsText());
        const std::string type(payload["Type"].AsText("")), data(payload["Data"].AsText(""));
        return Json::Object({{"request", network::MakeRandomId()},
                             {"to", AppRequests(world, std::string(user.id)).Send(call.body["to"], type, data)}});
      }));
  routes.OnOpen("GET social-network/me/invitable", ForUser([&world](const Person& user, Call&) {
                  return AppRequests(world, std::string(user.id)).DescribeInvitable();
                }));
  // The last part of the path is read as the number of the request, and "success" is what Delete
  // returns.
  routes.OnOpen("DELETE social-network/*", ForUser([&world](const Person& user, Call& call) {
                  return Json::Object(
                      {{"success", AppRequests(world, std::string(user.id)).Delete(Json(call.arguments[0]).AsInt())}});
                }));
}

}  // namespace

/// A social network in which everybody knows everybody. `POST social-network/next` says who logs in next, here and at
/// the other providers. With "IsAsked" the client first asks the player whether to be "AsksToBe".
void AddSocialNetwork(Routes& routes, World& world) {
  AddAppRequests(routes, world);
  routes.OnOpen("POST social-network/next", [&world](Call& call) {
    // Checked before it is stored, because the log-in dereferences what FindPerson gives for this
    // name. A body without a user is accepted.
    if (const Json& user = call.body["User"]; user && !FindPerson(user.AsText())) {
      throw Refusal(400, "Nobody of that name is here.");
    }
    world.nextSignIn = call.body;
    return Json::Object();
  });
  routes.OnOpen("POST social-network/login", [&world](Call&) {
    const std::string_view user = world.nextSignIn["User"].AsText("");
    // Without a user the stored body is itself the answer, so a test of the client can dictate the
    // reply to a log-in.
    if (user.empty()) return world.nextSignIn;
    const Person& person = *FindPerson(user);
    // The random part makes the token differ at each log-in, while ForUser can still get the user
    // from it. nextSignIn isn't cleared, so later log-ins give the same person until another is
    // chosen.
    return Json::Object({{"AccessToken", fmt::format("{}.{}", TokenOf(user), network::MakeRandomId())},
                         {"UserId", std::to_string(person.coreUserId)},
                         {"AsksToBe", world.nextSignIn["IsAsked"].AsBool(false) ? Json(person.Name()) : Json()}});
  });

  routes.OnOpen("GET social-network/me",
                ForUser([&world](const Person& user, Call&) { return RecordOf(world, user, user); }));
  // Works without a token. The file is named after the person who was found, not after the text in
  // the path.
  routes.OnOpen("GET social-network/*/picture", [&world](Call& call) {
    const Person* person = FindPerson(call.arguments[0]);
    const auto image = person ? ReadFile(world.bundles / "web" / fmt::format("{}.png", person->id)) : std::nullopt;
    if (!image) throw Refusal(404, "There is no such picture.");
    call.reply.headers.Set("Content-Type", "image/png");
    call.reply.body = *image;
    return Json();
  });
  // Events are accepted and dropped.
  routes.OnOpen("POST social-network/events", [](Call&) { return Json::Object(); });
  routes.OnOpen(
      "GET social-network/me/permissions", ForUser([](const Person&, Call&) {
        return Json::Object({{"data", Json::Array({Json::Object({{"permission", "email"}, {"status", "granted"}})})}});
      }));
  routes.OnOpen("GET social-network/me/friends", ForUser([&world](const Person& user, Call&) {
                  Json friends = Json::Array();
                  for (const Person& person : People()) {
                    // Everybody but the user is listed, whether they play or not; "installed"
                    // tells the two apart.
                    if (person.id != user.id) friends.Append(RecordOf(world, person, user));
                  }
                  return Json::Object({{"data", std::move(friends)}});
                }));
}

}  // namespace velkor::server
