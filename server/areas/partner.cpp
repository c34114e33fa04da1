/*
 * Plays the part of the publishing partner's service. Connecting yields a core user id and a
 * session key made from it; the routes for people and messages turn the key from the Bearer header
 * back into that user. Promotions are read from the rules, translated and handed out in turn. Push
 * messages queue up in memory through a control route until a client fetches them.
 */
#include "base/reflect/enum_names.h"
#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/app_requests.h"
#include "server/players/log_in.h"
#include "server/players/people.h"
#include "server/translations.h"
#include "server/world.h"

#include <memory>

namespace velkor::server {
namespace {

constexpr uint32_t kPlacementBackToMainMenu = 3295175559;

Json Connected(int64_t coreUserId) {
  return Json::Object(
      {{"Result", "Success"}, {"CoreUserId", coreUserId}, {"SessionKey", TokenOf(std::to_string(coreUserId))}});
}

// Tries three ways in order: a guest account for other networks, then the person of an earlier
// session key, then the outcome set in `world.nextSignIn`. That outcome is only read here, so it
// also holds for later calls until it is changed elsewhere.
Json Connect(const World& world, const Json& request) {
  if (request["Network"] != Json("Facebook"))
    return Connected(1'000'000 + int64_t{Fnv1a(request["InstallId"].AsText())});
  if (const Person* known = FindPerson(UserOfToken(request["SessionKey"].AsText(""))))
    return Connected(known->coreUserId);
  const Json& next = world.nextSignIn;
  // AsksToBe holds the person's name if IsAsked is set, and an empty `Json` otherwise.
  if (const Person* person = FindPerson(next["User"].AsText("")))
    return Connected(person->coreUserId).Set("AsksToBe", next["IsAsked"].AsBool(false) ? Json(person->Name()) : Json());
  // Reached when no known person is set. IsCancelled wins over Result.
  return Json::Object({{"Result", next["IsCancelled"].AsBool(false) ? "UserCancelled"
                                                                    : next["Result"].AsText("AuthenticationFailed")}});
}

std::string UserOf(const Call& call) {
  const std::string_view user = UserOfToken(AuthorizationOf(call.request.headers, "Bearer"));
  // Refuses with 401, so the routes that call this need no check of their own.
  return user.empty() ? throw Refusal(401, "This needs a session key.") : std::string(user);
}

Json RecordOf(World& world, const Person& person, std::string_view askingUser) {
  const Person* asking = FindPerson(askingUser);
  // A guest who asks isn't among the known people and so has no friends here. Nobody is their own
  // friend either.
  return Json::Object({{"CoreUserId", person.coreUserId},
                       {"DisplayName", person.Name()},
                       {"FirstName", person.firstName},
                       {"LastName", person.lastName},
                       {"AvatarUrl", PortraitUrl(world, person)},
                       {"IsFriend", asking && asking != &person && Plays(world, person, askingUser)}});
}

void AddPeople(Routes& routes, World& world) {
  routes.OnOpen("POST partner/connect", [&world](Call& call) { return Connect(world, call.body); });
  routes.OnOpen("POST partner/users", [&world](Call& call) {
    Json users = Json::Array();
    for (const Json& id : call.body["Ids"].Items()) {
      if (const Person* person = FindPerson(id.AsText())) {
        users.Append(RecordOf(world, *person, UserOf(call)));
      } else if (id.AsText() == UserOf(call)) {
        // The asking user may be a guest without a record, who then gets a short one. Other
        // unknown ids are left out of the reply.
        users.Append(Json::Object({{"CoreUserId", id}, {"DisplayName", "Guest"}}));
      }
    }
    return Json::Object({{"Users", users}});
  });
  routes.OnOpen("POST partner/friends", [&world](Call& call) {
    Json users = Json::Array();
    for (const Person& person : People()) {
      // There is no list of friends: everybody's record is built and its IsFriend decides.
      if (const Json record = RecordOf(world, person, UserOf(call)); record["IsFriend"].AsBool()) users.Append(record);
    }
    return Json::Object({{"Users", users}});
  });
}

void AddMessages(Routes& routes, World& world) {
  routes.OnOpen("POST partner/messages", [&world](Call& call) {
    Json messages = Json::Array();
    for (const AppRequest& request : AppRequests(world, UserOf(call)).List()) {
      messages.Append(Json::Object({{"Id", request.id},
                                    {"From", RecordOf(world, *FindPerson(std::to_string(request.from)), UserOf(call))},
                                    {"Type", request.type},
                                    {"Data", request.data}}));
    }
    return Json::Object({{"Messages", messages}});
  });
  routes.OnOpen("POST partner/messages/invitable",
                [&world](Call& call) { return AppRequests(world, UserOf(call)).DescribeInvitable(); });
  routes.OnOpen("POST partner/messages/delete", [&world](Call& call) {
    return Json::Object({{"IsDeleted", AppRequests(world, UserOf(call)).Delete(call.body["Id"].AsInt())}});
  });
  routes.OnOpen("POST partner/messages/send", [&world](Call& call) {
    // Data may be left out and is then empty.
    const std::string type(call.body["Type"].AsText()), data(call.body["Data"].AsText(""));
    return Json::Object({{"To", AppRequests(world, UserOf(call)).Send(call.body["To"], type, data)}});
  });
}

enum class PromotionView : int32_t { Simple, Multilink5 };
ENUM_NAMES(PromotionView, Simple, Multilink5)

/// An entry of rules/PartnerPromotions.json. Links and resources are routes of this server.
struct Promotion {
  PromotionView viewType = PromotionView::Simple;
  std::string link;
  OrderedMap<std::string, std::string> resources;
  // The outer key names the text, the inner one its language. `Publish` puts a single string in
  // place of the inner map.
  OrderedMap<std::string, OrderedMap<std::string, std::string>> texts;  // by language
  std::vector<Promotion> subMessages;
};
void Describe(Fields& f, Promotion& p) {
  f("ViewType", p.viewType)("Link", p.link)("Resources", p.resources)("Texts", p.texts)("SubMessages", p.subMessages);
}

/// With its texts in one language, and whole addresses.
Json Publish(const World& world, Json message, std::string_view language) {
  Json texts = Json::Object(), resources = Json::Object(), parts = Json::Array();
  for (const auto& [key, text] : message["Texts"].Members()) texts.Set(key, Translate(text, language));
  for (const auto& [key, path] : message["Resources"].Members())
    resources.Set(key, fmt::format("{}{}", world.url, path.AsText()));
  for (const Json& part : message["SubMessages"].Items()) parts.Append(Publish(world, part, language));
  // A message without a link stays without one. For French, pages/help ends as
  // pages/help?language=fr, and the pages route reads that language.
  if (message["Link"])
    message.Set("Link", fmt::format("{}{}?language={}", world.url, message["Link"].AsText(), language));
  return message.Set("Texts", texts).Set("Resources", resources).Set("SubMessages", parts);
}

}  // namespace

/// The publishing partner: accounts, friends and their messages, cross promotion, tracking and push messages.
void AddPartner(Routes& routes, World& world) {
  world.rulesTypes.Add<std::vector<Promotion>>("PartnerPromotions");
  AddPeople(routes, world);
  AddMessages(routes, world);

  // The counter lives in shared memory, so it lasts from one call to the next and is common to all
  // clients. With three promotions the order is 0, 1, 2, 0.
  routes.OnOpen("POST partner/service/query", [&world, turn = std::make_shared<size_t>()](Call& call) {
    const Json promotions = world.ReadRules("PartnerPromotions");
    // Leaves before the counter moves, so other placements don't use up a turn. It also keeps the
    // remainder below from dividing by 0.
    if (call.body["Placement"].AsLong() != kPlacementBackToMainMenu || promotions.Size() == 0) return Json::Object();
    return Json::Object(
        {{"Message", Publish(world, promotions[(*turn)++ % promotions.Size()], call.body["Language"].AsText("en"))}});
  });
  // Tracking data is accepted and dropped.
  routes.OnOpen("POST partner/track", [](Call&) { return Json::Object(); });

  // Shared by the two routes below: one appends, the other takes the whole list and leaves an
  // empty one. A push therefore reaches just the first client that asks.
  const auto pushes = std::make_shared<Json>(Json::Array());
  routes.OnOpen("POST control/partner/push",
                [pushes](Call& call) { return pushes->Append(call.body), Json::Object(); });
  routes.OnOpen("POST partner/pushes",
                [pushes](Call&) { return Json::Object({{"Pushes", std::exchange(*pushes, Json::Array())}}); });
}

}  // namespace velkor::server
