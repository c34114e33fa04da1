#include "server/app_requests.h"

#include "base/time/device_clock.h"
#include "server/areas.h"
#include "server/gift_rules.h"
#include "server/players/people.h"

namespace velkor::server {

static void Describe(Fields& f, AppRequest& r) { f("Id", r.id)("From", r.from)("Type", r.type)("Data", r.data); }

namespace {

constexpr std::string_view kArea = "AppRequests";

struct Mailbox {
  uint32_t lastId = 0;
  DateTime nextGifts;
  std::vector<AppRequest> requests;
};
void Describe(Fields& f, Mailbox& m) { f("LastId", m.lastId)("NextGifts", m.nextGifts)("Requests", m.requests); }

}  // namespace

std::optional<Player> AppRequests::FindPlayer(const std::string& user) const {
  Account* account = world_.accounts.FindSocialUser(user);
  return account ? std::optional<Player>(std::in_place, world_, *account) : std::nullopt;
}

std::vector<AppRequest> AppRequests::List() {
  std::optional<Player> player = FindPlayer(user_);
  if (!player) return {};
  auto mailbox = player->Load<Mailbox>(kArea);
  if (world_.clock.UtcNow() < mailbox.nextGifts) return mailbox.requests;

  const auto rules = world_.Rules<GiftRules>("Gifts");
  mailbox.nextGifts = world_.clock.UtcNow() + rules.Interval();
  for (const Friend& sender : FriendsOf(world_, *player)) {
    if (std::ranges::count(mailbox.requests, sender.person->coreUserId, &AppRequest::from) > 0) continue;
    const std::string session = fmt::format("{}-{}", sender.person->id, ++mailbox.lastId);
    mailbox.requests.push_back({mailbox.lastId, sender.person->coreUserId, rules.giftId, session});
    AddWaitingGift(*player, session);
  }
  player->Store(kArea, mailbox);
  return mailbox.requests;
}

bool AppRequests::Delete(uint32_t id) {
  std::optional<Player> player = FindPlayer(user_);
  if (!player) return false;
  auto mailbox = player->Load<Mailbox>(kArea);
  const bool isFound =
      std::erase_if(mailbox.requests, [id](const AppRequest& request) { return request.id == id; }) > 0;
  player->Store(kArea, mailbox);
  return isFound;
}

Json AppRequests::Send(const Json& to, const std::string& type, const std::string& data) {
  const Person* sender = FindPerson(user_);
  if (!sender) throw Refusal(403, "Guests have no friends.");
  Json recipients = Json::Array();
  for (const Person& person : People()) {
    const auto isPerson = [&person](const Json& id) { return id.AsLong(0) == person.coreUserId; };
    if (to.Size() == 0 ? person.Plays() : std::ranges::none_of(to.Items(), isPerson)) continue;
    recipients.Append(std::to_string(person.coreUserId));
    std::optional<Player> player = FindPlayer(UserAtSameProvider(person, user_));
    if (!player) continue;
    auto mailbox = player->Load<Mailbox>(kArea);
    mailbox.requests.push_back({++mailbox.lastId, sender->coreUserId, type, data});
    player->Store(kArea, mailbox);
  }
  return recipients;
}

}  // namespace velkor::server
