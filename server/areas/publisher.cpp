/*
 * Lets people sign in as the publisher's members and serves them pages and a way to turn gems into
 * chips. The login makes a token for the member's id; the page and exchange routes then find the
 * account through FindMember and the request's headers. The pages and Exchange work from the same
 * betsForGems and the same usual bet, so the amounts that a page tells are those that an exchange
 * pays while the bet stays the same. Pages throw a Refusal on failure, whereas the login and the
 * API answer with a code in the body.
 */
#include "base/reflect/field_rules.h"
#include "base/text/format.h"
#include "server/players/log_in.h"
#include "server/players/people.h"
#include "server/publisher_rules.h"
#include "server/world.h"

namespace velkor::server {
namespace {

// Added to coreUserId at login: person 7 becomes member 1007, and the token is made for 1007.
constexpr int64_t kMemberIdOffset = 1000;  // members have accounts of their own

Json Success(Json value) { return Json::Object({{"response_code", 0}, {"value", std::move(value)}}); }
Json Failure(int code, std::string_view message) {
  return Json::Object({{"response_code", code}, {"result_msg", message}});
}

/// With the chips that its page tells. A text with braces of its own stays as it is.
std::string FillMessage(const std::string& message, FormatArguments chips) {
  try {
    return Format(message, chips);
  } catch (const FormatError&) {
    return message;
  }
}

/// Turns gems ("game_money") into chips, at the rates that rules/Publisher.json offers.
Json Exchange(World& world, const Call& call) {
  Account* account = FindMember(world.accounts, call.request.headers);
  if (!account) return Failure(300, "API_ERR_AUTH_ACCESS_TOKEN");
  // The amount has to be a key of the table as text, so a sum that the rules don't offer is turned
  // away before a balance is looked at.
  const Decimal* bets = world.Rules<PublisherRules>("Publisher").betsForGems.Find(call.body["game_money"].AsText(""));
  if (!bets || call.body["type"] != Json("1")) return Failure(300, "API_ERR_REQ_WRONG");
  Player player(world, *account);
  const Decimal gems = call.body["game_money"].AsDecimal();
  if (player.Balance(Currency::Premium) < gems) return Failure(300, "API_ERR_REQ_CASH_SHORTAGE");
  player.Spend(Currency::Premium, gems, "Exchange");
  // An entry of 20 bets at a usual bet of 500 gives 10000 chips.
  const Decimal credits = *bets * player.UsualBet();
  player.Add(Currency::Credits, credits, "Exchange");
  const Json exchange = Json::Object({{"chip", credits}, {"game_money", gems}});
  return Success(Json::Object({{"result_msg", "API_OK"}, {"body", Json::Object({{"exchange", exchange}})}}));
}

}  // namespace

static void Describe(Fields& f, PublisherRules::Page::Button& b) {
  f("Label", b.label, Names<"text">)("Message", b.message);
}

void Describe(Fields& f, PublisherRules::Page& p) {
  f("Title", p.title, Names<"text">)("Text", p.text, Names<"text">)("Buttons", p.buttons)("Results", p.results);
}

void Describe(Fields& f, PublisherRules& r) {
  f("VideoSeconds", r.videoSeconds, Positive)("VideosPerDay", r.videosPerDay, NotNegative);
  f("BetsForVideo", r.betsForVideo, Positive)("BetsForOffers", r.betsForOffers, Positive & Names<"page">);
  f("BetsForGems", r.betsForGems, Positive)("Pages", r.pages);
}

/// The regional publisher: its members, its pages and their API.
void AddPublisher(Routes& routes, World& world) {
  world.rulesTypes.Add<PublisherRules>("Publisher");
  routes.OnOpen("POST publisher/login", [&world](Call&) {
    const Person* person = FindPerson(world.nextSignIn["User"].AsText(""));
    // Without a person for the next sign-in the login fails, with 500 if it was set to be
    // cancelled and with 300 otherwise.
    if (!person)
      return world.nextSignIn["IsCancelled"].AsBool(false) ? Failure(500, "USER_CANCEL") : Failure(300, "LOGIC_FAIL");
    const int64_t id = person->coreUserId + kMemberIdOffset;
    const Json member = Json::Object({{"member_id", id},
                                      {"nickname", person->Name()},
                                      {"email", fmt::format("{}@example.com", person->id)},
                                      {"profile_img_url", PortraitUrl(world, *person)}});
    return Success(Json::Object({{"access_token", TokenOf(std::to_string(id))}, {"member", member}}));
  });

  routes.OnOpen("GET publisher/pages/*", [&world](Call& call) {
    const auto& rules = world.Rules<PublisherRules>("Publisher");
    const PublisherRules::Page* page = rules.pages.Find(call.arguments[0]);
    if (!page) throw Refusal(404, "There is no such page.");
    Account* account = FindMember(world.accounts, call.request.headers);
    if (!account) throw Refusal(401, "The pages are for members.");
    Json amounts = Json::Array();
    std::vector<FormatArgument> chips;
    // The order of betsForGems decides which amount a placeholder gets and where it stands in
    // "Amounts". A new entry in the middle moves those after it.
    for (const auto& [gems, bets] : rules.betsForGems) {
      chips.emplace_back(bets * Player(world, *account).UsualBet());
      amounts.Append(std::get<Decimal>(chips.back()));
    }
    // A copy, because the rules are shared. Filled in there, one member's chips would show up on
    // the next member's page.
    PublisherRules::Page shown = *page;
    for (PublisherRules::Page::Button& button : shown.buttons) button.message = FillMessage(button.message, chips);
    return Write(shown).Set("Amounts", amounts);
  });

  // The wildcard's text is compared with its leading slash. Other paths get a failure in the body,
  // not a 404.
  routes.OnOpen("POST publisher/api/*", [&world](Call& call) {
    return call.arguments[0] == "/kvt/exchange/2" ? Exchange(world, call) : Failure(300, "API_ERR_REQ_PATH");
  });
}

}  // namespace velkor::server
