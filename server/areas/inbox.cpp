/*
 * Shows players the letters of the rules that their level has reached, and pays the prize of each
 * one once. The letters themselves are never saved for a player, just the ids of those read and
 * collected. All three routes start from `WaitingLetters`, so they agree on which letters exist
 * and what they are worth.
 */
#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "server/prizes.h"
#include "server/world.h"

namespace velkor::server {

namespace {

/// An entry of rules/Letters.json. It arrives when the player reaches its level.
struct Letter {
  std::string id, type;
  int level = 1;
  Prize prize;
};
void Describe(Fields& f, Letter& l) {
  f("Id", l.id)("Type", l.type, Names<"letter type">)("Level", l.level, Positive)("Prize", l.prize, Filled);
}

struct Inbox {
  // Ids of letters. Being read changes what the list shows; being collected removes the letter
  // from it.
  std::vector<std::string> read, collected;
};
void Describe(Fields& f, Inbox& i) { f("Read", i.read)("Collected", i.collected); }

// Works on a copy of the rules, as it changes the prizes. Bets become chips at the bet of the
// letter's level, not the player's: 20 bets in a letter of level 5, where the bet is 100, stay
// 2000 chips at level 30. Setting `bets` to 0 keeps them from being counted a second time.
std::vector<Letter> WaitingLetters(const World& world, const Call& call) {
  const Player& player = *call.player;
  auto letters = world.Rules<std::vector<Letter>>("Letters");
  const auto inbox = player.Load<Inbox>("Inbox");
  std::erase_if(letters, [&](const Letter& letter) {
    return letter.level > player.Level() || Contains(inbox.collected, letter.id);
  });
  // Each stays worth what it was when it arrived.
  for (Letter& letter : letters)
    letter.prize.chips = std::exchange(letter.prize.bets, 0) * world.levels.At(letter.level).bet;
  // Done here so that the list and the payout both leave out the collectibles.
  if (!world.EditionOf(call).second.hasCollections) {
    for (Letter& letter : letters) letter.prize.collectibles = 0;
  }
  return letters;
}

}  // namespace

void AddInbox(Routes& routes, World& world) {
  world.rulesTypes.Add<std::vector<Letter>>("Letters");
  routes.On("GET inbox", [&world](Call& call) {
    const auto inbox = call.player->Load<Inbox>("Inbox");
    Json items = Json::Array();
    for (const Letter& letter : WaitingLetters(world, call)) {
      // With collectibles, a letter of type Bonus gets the subtype BonusCurios.
      items.Append(Json::Object({{"Id", letter.id},
                                 {"Type", letter.type},
                                 {"SubtypeId", letter.prize.collectibles > 0 ? letter.type + "Curios" : ""},
                                 {"IsRead", Contains(inbox.read, letter.id)},
                                 {"AwardInfo", DescribePrize(*call.player, letter.prize, "Inbox")}}));
    }
    return Json::Object({{"InboxItems", std::move(items)}});
  });

  routes.On("POST inbox/read", [&world](Call& call) {
    auto inbox = call.player->Load<Inbox>("Inbox");
    const std::vector<Letter> letters = WaitingLetters(world, call);
    Json items = Json::Array();
    for (const std::string& id : Read<std::vector<std::string>>(call.body["InboxItems"])) {
      const bool exists = FindBy(letters, id, &Letter::id);
      // Ids that aren't waiting are answered with NotFound and not saved.
      if (exists) AddDistinct(inbox.read, id);
      items.Append(Json::Object({{"Id", id}, {"Code", exists ? "Read" : "NotFound"}}));
    }
    call.player->Store("Inbox", inbox);
    return Json::Object({{"InboxItems", std::move(items)}});
  });

  routes.On("POST inbox/trigger/*", [&world](Call& call) {
    Player& player = *call.player;
    const std::vector<Letter> letters = WaitingLetters(world, call);
    // Points into `letters`, which has to live until the prize is given.
    const Letter* letter = FindBy(letters, call.arguments[0], &Letter::id);
    if (!letter) return Json::Object({{"Code", "NotFound"}});
    auto inbox = player.Load<Inbox>("Inbox");
    inbox.collected.push_back(letter->id);
    // Stored before the prize is given. From then on the letter no longer waits, so a repeated
    // request ends at NotFound above.
    player.Store("Inbox", inbox);
    Json reply = Json::Object({{"Code", "Triggered"}, {"AwardInfo", GivePrize(world, player, letter->prize, "Inbox")}});
    // Added last, so that Common is taken after the prize.
    return reply.Set("Common", player.Common());
  });
}

}  // namespace velkor::server
