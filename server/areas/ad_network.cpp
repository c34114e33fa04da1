#include "base/containers/collections.h"
#include "network/transport/random_id.h"
#include "server/publisher_rules.h"
#include "server/world.h"

namespace velkor::server {
namespace {

constexpr std::string_view kVideos = "AdVideos", kTakenOffers = "TakenAdOffers";

/// What an account remembers of its videos.
struct Videos {
  std::string id = {};  // of the one to watch next
  std::optional<DateTime> started = {};
  std::string day = {};  // of the last reward, in the player's calendar,
  int rewards = 0;       // and how many that day has had
};
void Describe(Fields& f, Videos& v) { f("Id", v.id)("Started", v.started)("Day", v.day)("Rewards", v.rewards); }

/// The player's videos, if the call names the one to watch next.
Videos RequireVideo(const Player& player, std::string_view id) {
  auto videos = player.Load<Videos>(kVideos);
  return !id.empty() && videos.id == id ? videos : throw Refusal(409, "That isn't the next video.");
}

}  // namespace

/// The regional edition's ad network. It pays for each video that was played for its whole length, up to a daily limit,
/// and once for each offer, straight to the account.
void AddAdNetwork(Routes& routes, World& world) {
  const auto playerOf = [&world](const Call& call) {
    Account* account = world.accounts.Find(call.body["UserId"].AsText());
    return account ? Player(world, *account) : throw Refusal(404, "There is no such user.");
  };
  routes.OnOpen("POST ad-network/videos", [&world, playerOf](Call& call) {
    const auto& rules = world.Rules<PublisherRules>("Publisher");
    Player player = playerOf(call);
    auto videos = player.Load<Videos>(kVideos);
    if (videos.day == std::to_string(player.Today()) && videos.rewards >= rules.videosPerDay)
      throw Refusal(404, "There are no more videos today.");
    videos.id = network::MakeRandomId();
    videos.started.reset();
    player.Store(kVideos, videos);
    return Json::Object({{"VideoId", videos.id}, {"Seconds", rules.videoSeconds}});
  });
  routes.OnOpen("POST ad-network/videos/*", [&world, playerOf](Call& call) {
    Player player = playerOf(call);
    Videos videos = RequireVideo(player, call.arguments[0]);
    videos.started = world.clock.UtcNow();
    player.Store(kVideos, videos);
    return Json::Object();
  });
  routes.OnOpen("POST ad-network/rewards", [&world, playerOf](Call& call) {
    const auto& rules = world.Rules<PublisherRules>("Publisher");
    Player player = playerOf(call);
    const Videos videos = RequireVideo(player, call.body["VideoId"].AsText());
    if (!videos.started || world.clock.UtcNow() - *videos.started < std::chrono::seconds(rules.videoSeconds))
      throw Refusal(409, "That video hasn't been played to its end.");
    const Decimal amount = rules.betsForVideo * player.UsualBet();
    const std::string today = std::to_string(player.Today());
    player.Store(kVideos, Videos{.day = today, .rewards = videos.day == today ? videos.rewards + 1 : 1});
    player.Add(Currency::Credits, amount, "VideoBonus");
    return Json::Object({{"Amount", amount}});
  });

  routes.OnOpen("POST ad-network/offers", [&world, playerOf](Call& call) {
    const Player player = playerOf(call);
    const auto taken = player.Load<std::vector<std::string>>(kTakenOffers);
    Json open = Json::Object();
    for (const auto& [id, bets] : world.Rules<PublisherRules>("Publisher").betsForOffers) {
      if (!Contains(taken, id)) open.Set(id, bets * player.UsualBet());
    }
    return Json::Object({{"Offers", open}});
  });
  routes.OnOpen("POST ad-network/offers/*", [&world, playerOf](Call& call) {
    Player player = playerOf(call);
    const Decimal* bets = world.Rules<PublisherRules>("Publisher").betsForOffers.Find(call.arguments[0]);
    auto taken = player.Load<std::vector<std::string>>(kTakenOffers);
    if (!bets || Contains(taken, call.arguments[0])) throw Refusal(409, "That offer isn't open.");
    taken.push_back(call.arguments[0]);
    player.Store(kTakenOffers, taken);
    const Decimal amount = *bets * player.UsualBet();
    player.Add(Currency::Credits, amount, "VideoBonus");
    return Json::Object({{"Amount", amount}});
  });
}

}  // namespace velkor::server
