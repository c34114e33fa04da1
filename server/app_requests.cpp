/*
 * Keeps a user's requests in a mailbox stored with the game account; each change loads it, edits
 * it and stores it again as a whole. Listing also adds the friends' gifts, at most once until the
 * player's next midnight. Sending writes straight into the recipients' mailboxes, or, with no
 * recipients named, notes in the sender's account who was invited. A user without an account gets
 * an empty list and can delete nothing.
 */
#include "server/app_requests.h"

#include "base/time/device_clock.h"
#include "server/gift_rules.h"
#include "server/players/people.h"
#include "server/world.h"

namespace velkor::server {

static void Describe(Fields& f, AppRequest& r) { f("Id", r.id)("From", r.from)("Type", r.type)("Data", r.data); }

namespace {

constexpr std::string_view kArea = "AppRequests";

struct Mailbox {
  // Only ever rises, so the id of a deleted request isn't given out again in this mailbox.
  uint32_t lastId = 0;
  // The default value means that the gifts were never collected. Send leaves it alone, so a
  // request that comes in earlier doesn't use up the first sign-in.
  DateTime nextGifts;
  std::vector<AppRequest> requests;
};
void Describe(Fields& f, Mailbox& m) { f("LastId", m.lastId)("NextGifts", m.nextGifts)("Requests", m.requests); }

constexpr std::string_view kInvitations = "Invitations";
using Invitations = OrderedMap<std::string, DateTime>;  // by person, from when on they can get the next

/// Simulated friends always have a gift. The others' gifts arrive as they are sent, but for those sent before the
/// recipient's first sign-in.
bool HasGiftFor(World& world, const Friend& sender, std::string_view user, bool isFirstSignIn) {
  if (!sender.account) return true;
  const auto sent = Player(world, *sender.account).Load<SentGifts>(kSentGifts);
  // False from the second collection on, so a real account's earlier gift is added here once at
  // most.
  return isFirstSignIn && sent.Contains(std::to_string(FindPerson(user)->coreUserId));
}

}  // namespace

std::optional<Player> AppRequests::FindPlayer() const {
  Account* account = world_.accounts.FindSocialUser(user_);
  return account ? std::optional<Player>(std::in_place, world_, *account) : std::nullopt;
}

std::vector<AppRequest> AppRequests::List() {
  std::optional<Player> player = FindPlayer();
  if (!player) return {};
  auto mailbox = player->Load<Mailbox>(kArea);
  // Returns without collecting, so a gift that was deleted today isn't made again before midnight.
  if (mailbox.nextGifts > world_.clock.UtcNow()) return mailbox.requests;

  const auto& rules = world_.Rules<GiftRules>("Gifts");
  // Has to be read before the next line overwrites the time it compares.
  const bool isFirstSignIn = mailbox.nextGifts == DateTime();
  mailbox.nextGifts = player->NextMidnight();
  for (const Friend& sender : FriendsOf(world_, *player)) {
    // Looks at the sender alone, not at the type: a friend with any request still in the mailbox
    // adds no gift.
    const bool hasGift = std::ranges::count(mailbox.requests, sender.person->coreUserId, &AppRequest::from) > 0;
    if (hasGift || !HasGiftFor(world_, sender, user_, isFirstSignIn)) continue;
    // The raised number makes the session unique: with a lastId of 4, the person "ann" gives
    // "ann/5", and the request gets the id 5 too.
    const std::string session = fmt::format("{}/{}", sender.person->id, ++mailbox.lastId);  // as Base64 can have
    mailbox.requests.push_back({mailbox.lastId, sender.person->coreUserId, rules.giftId, session});
    AddWaitingGift(*player, session);
  }
  player->Store(kArea, mailbox);
  return mailbox.requests;
}

bool AppRequests::Delete(uint32_t id) {
  std::optional<Player> player = FindPlayer();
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
  if (to.Size() == 0) {
    std::optional<Player> player = FindPlayer();
    auto invitations = player ? player->Load<Invitations>(kInvitations) : Invitations();
    for (const Person* person : Invitable()) {
      recipients.Append(std::to_string(person->coreUserId));
      // Invitable leaves the person out until this time. Without an account nothing is noted, and
      // the same people can be invited again at once.
      if (player) invitations[person->id] = player->NextMidnight();
    }
    if (player) player->Store(kInvitations, invitations);
    return recipients;
  }
  // Going through the people instead of `to` drops unknown and repeated ids: [7, 7, 99], where
  // only 7 is known, gives one request and the reply ["7"].
  for (const Person& person : People()) {
    const auto isPerson = [&person](const Json& id) { return id.AsLong(0) == person.coreUserId; };
    if (std::ranges::none_of(to.Items(), isPerson)) continue;
    // Comes before the search for an account, so people without one are in the reply as well,
    // though no request is stored for them.
    recipients.Append(std::to_string(person.coreUserId));
    Account* account = AccountOf(world_, person, user_);
    if (!account) continue;
    Player player(world_, *account);
    auto mailbox = player.Load<Mailbox>(kArea);
    mailbox.requests.push_back({++mailbox.lastId, sender->coreUserId, type, data});
    player.Store(kArea, mailbox);
  }
  return recipients;
}

Json AppRequests::DescribeInvitable() const {
  Json names = Json::Array();
  for (const Person* person : Invitable()) names.Append(person->Name());
  return Json::Object({{"Names", names}});
}

std::vector<const Person*> AppRequests::Invitable() const {
  const std::optional<Player> player = FindPlayer();
  const auto invitations = player ? player->Load<Invitations>(kInvitations) : Invitations();
  std::vector<const Person*> people;
  for (const Person& person : People()) {
    const DateTime* next = invitations.Find(person.id);
    // Past entries stay in the map and no longer count; the next invitation overwrites them.
    const bool isInvited = next && *next > world_.clock.UtcNow();
    if (!isInvited && !Plays(world_, person, user_)) people.push_back(&person);
  }
  return people;
}

}  // namespace velkor::server
