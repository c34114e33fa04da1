#include "server/awards.h"
#include "server/world.h"

namespace velkor::server {
namespace {

constexpr std::string_view kReason = "Unknown";
constexpr int kHighestLevel = 10'000;

void SetBalance(Player& player, Currency currency, const Decimal& amount) {
  player.Add(currency, amount - player.Balance(currency), kReason);
}

/// The player completes the level before it, so that the reply announces the level-up.
void GoToLevel(World& world, Player& player, int level) {
  if (level < 1 || level > kHighestLevel) throw Refusal(400, "There is no such level.");
  world.accounts.Find(player.Id())->level = std::max(level - 1, 1);
  SetBalance(player, Currency::LevelIndexPoint, 0);
  if (level > 1) SetBalance(player, Currency::LevelIndexPoint, world.levels.At(level - 1).points);
}

/// The record with the times in it that lie ahead moved by `delta`.
Json MoveTimesAhead(const Json& record, DateTime now, TimeSpan delta) {
  Json moved = record;
  if (record.IsText()) {
    if (const auto time = DateTime::Parse(record.AsText()); time > now) moved = (*time + delta).ToIso();
  } else if (record.IsObject()) {
    for (const auto& [key, value] : record.Members()) moved.Set(key, MoveTimesAhead(value, now, delta));
  } else if (record.IsArray()) {
    moved = Json::Array();
    for (const Json& item : record.Items()) moved.Append(MoveTimesAhead(item, now, delta));
  }
  return moved;
}

/// The counter of a slot machine, in the player's saved game. A machine has at most one.
class SlotCounter {
 public:
  SlotCounter(const World& world, Call& call)
      : player_(*call.player),
        key_("SlotMachines/" + call.arguments[0]),
        rules_(world.ReadRules("Slots/" + call.arguments[0])["Mechanisms"]["Counter"]) {}

  void Change(std::string_view id, const Json& change) {
    if (!rules_ || rules_["Id"].AsText() != id) throw Refusal(404, fmt::format("This game has no counter {}.", id));
    const Decimal wanted = change["Delta"] ? change["Delta"].AsDecimal() + Value() : change["Value"].AsDecimal();
    const Decimal value = std::clamp(wanted.Ceiling(), Decimal(), rules_["Goal"].AsDecimal());
    Json saved = player_.Load<Json>(key_), machine = saved["Machine"], counter = machine["Counter"];
    player_.Store(key_, saved.Set("Machine", machine.Set("Counter", counter.Set("Value", value))));
  }

  Json Reply() const {
    Json states = Json::Object();
    if (rules_) states.Set(rules_["Id"].AsText(), Value());
    return Json::Object({{"VelkorCounterStates", states}});
  }

 private:
  int Value() const { return player_.Load<Json>(key_)["Machine"]["Counter"]["Value"].AsInt(0); }

  Player& player_;
  const std::string key_;
  const Json rules_;
};

}  // namespace

/// What the cheat panel changes. The cheats of games, draws and consumables are in their own areas.
void AddCheats(Routes& routes, World& world) {
  routes.On("PUT balances", [&world](Call& call) {
    for (Currency currency : EnumValues<Currency>()) {
      if (call.body[EnumName(currency)].AsDecimal().Sign() < 0) throw Refusal(400, "A balance can't be negative.");
    }
    // Level points last: a level-up adds to the others.
    for (Currency currency : EnumValues<Currency>()) {
      if (currency != Currency::LevelIndexPoint)
        SetBalance(*call.player, currency, call.body[EnumName(currency)].AsDecimal());
    }
    const Decimal mostPoints = world.levels.At(call.player->Level()).points * 100;
    SetBalance(*call.player, Currency::LevelIndexPoint, std::min(call.body["LevelIndexPoint"].AsDecimal(), mostPoints));
    return call.player->Common();
  });
  routes.On("POST balances/CheatToLevel", [&world](Call& call) {
    GoToLevel(world, *call.player, call.body["Level"].AsInt());
    return call.player->Common();
  });
  // One spin short of the loyalty meter's award.
  routes.On("POST balances/CheatToLPMinusOne", [&world](Call& call) {
    const Json rules = world.ReadRules("LoyaltyMeter");
    const int spins = rules["SpinsPerCoin"].AsInt(0) * rules["CoinsPerBar"].AsInt(0);
    call.player->Store("LoyaltyMeter", Json::Object({{"Spins", std::max(spins - 1, 0)}}));
    return call.player->Common();
  });
  routes.On("POST hourlybonus/cheatforcehourlybonusready", [&world](Call& call) {
    const std::string now = world.clock.UtcNow().ToIso();
    call.player->Store("HourlyBonus", Json::Object({{"Next", now}}));
    return Json::Object({{"nextHourlyBonusAt", now}});
  });
  routes.On("POST cheat/timeDelta", [&world](Call& call) {
    const std::optional<TimeSpan> delta = ParseTimeSpan(call.body["TimeDeltaCheat"].AsText());
    if (!delta) throw Refusal(400, "TimeDeltaCheat is no time span.");
    world.clock.shift += *delta;
    const DateTime now = world.clock.UtcNow();
    // Or the player would wait for whatever comes again until the clock is back where it was.
    if (*delta < TimeSpan(0)) {
      for (auto& [area, record] : world.accounts.Find(call.player->Id())->areas)
        record = MoveTimesAhead(record, now, *delta);
      call.player->Store("PunchCards", Json::Object());  // it counts days
    }
    return Json(now.ToIso());
  });
  routes.On("GET Velkor/*/counter/cheat/state", [&world](Call& call) { return SlotCounter(world, call).Reply(); });
  routes.On("POST Velkor/*/counter/*/cheat", [&world](Call& call) {
    SlotCounter counter(world, call);
    counter.Change(call.arguments[1], call.body);
    return counter.Reply();
  });
  routes.On("POST collections/*/cheat", [](Call& call) {
    GrantAward(*call.player, {{"Collectible", call.arguments[0]}}, kReason);
    return DescribeCollections(*call.player);
  });
}

}  // namespace velkor::server
