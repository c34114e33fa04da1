/*
 * Plays the slot machines: a request loads the player's saved state into the machine of that game,
 * and one that plays also pays and saves. The machine is shared by all players, so a change that
 * isn't saved is lost to the next call. A spin can lead to tumbles or a bonus game, and until
 * those are done a new spin only tells the client to reload. Outcomes can be forced by a cheat, by
 * a queue for the game or by a new player's first spins.
 */
#include "server/inventory.h"
#include "server/loyalty_meter.h"
#include "server/quests/quest_engine.h"
#include "server/slots/forced_outcome.h"
#include "server/slots/jackpot_payments.h"
#include "server/slots/mechanism.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/slot_machine.h"
#include "server/slots/slot_replies.h"
#include "server/world.h"

#include <deque>
#include <map>

namespace velkor::server {

namespace {

enum ResultCode { kSuccess = 1, kReloadState = 2 };

constexpr std::string_view kReason = "SlotsGamePlay";
constexpr std::chrono::seconds kSlowReplyDelay(4);

/// One machine for each game, which serves all players. It is made anew when the game's rules have changed.
class SlotMachines {
 public:
  explicit SlotMachines(World& world) : world_(world) {}

  /// As the last call has left it: load the player's state.
  SlotMachine& Find(const std::string& gameId) {
    const std::string name = "Slots/" + gameId;
    // Read on each call and compared below, which is how changed rules take effect. An unknown
    // game is refused before known_ gets an entry for it.
    const Json json = world_.ReadRules(name);
    if (!json) throw Refusal(404, fmt::format("There is no slot machine {}.", gameId));
    std::optional<Known>& known = known_[gameId];
    if (!known || known->json != json) known.emplace(json, world_.Rules<SlotRules>(name), world_.random);
    return known->machine;
  }

 private:
  struct Known {
    // The machine is built from the member, as the parameter has been moved from by then. Members
    // are made in the order of their declaration, so the rules have to stay before the machine.
    Known(Json json, SlotRules rules, Random& random)
        : json(std::move(json)), rules(std::move(rules)), machine(this->rules, random) {}

    const Json json;
    const SlotRules rules;
    SlotMachine machine;
  };
  World& world_;
  std::map<std::string, std::optional<Known>> known_;
};

ForcedOutcome RequireOutcome(const World& world, const SlotRules& rules, const std::string& name) {
  if (auto outcome = FindOutcome(rules, world.Rules<ForcedOutcomes>("SlotOutcomes"), name)) return *std::move(outcome);
  throw Refusal(400, fmt::format("There is no outcome called \"{}\".", name));
}

/// A full counter plays on strips of its own, which rule out most outcomes.
ForcedOutcome WithEmptyCounter(ForcedOutcome outcome) {
  if (!outcome.states.Find("Counter")) outcome.states["Counter"] = Json::Object();
  return outcome;
}

/// One request to a player's machine.
class SlotCall {
 public:
  SlotCall(World& world, SlotMachines& machines, Call& call)
      : world_(world),
        call_(call),
        player_(*call.player),
        key_("SlotMachines/" + call.arguments[0]),
        machine_(machines.Find(call.arguments[0])) {
    // The shared machine may still hold another player's state, so this comes before anything
    // reads from it.
    const Json saved = player_.Load<Json>(key_);
    machine_.Load(saved["Machine"]);
    boostedInBatch_ = saved["BoostedInBatch"].AsDecimal(0);
  }

  Json State() { return Complete(StateReply(machine_), kSuccess); }

  /// `cheat` names a forced outcome, or is empty.
  Json Spin(const std::string& cheat) {
    const Decimal betMultiplier = ReadBetMultiplier();
    const ForcedOutcome outcome = cheat.empty() ? ForcedOutcome() : RequireOutcome(world_, rules_, cheat);
    // A forced Reload answers like a client that is out of step, without playing. Otherwise a
    // round that still tumbles or an open bonus game has to be ended first.
    if (outcome.fault == ReplyFault::Reload || machine_.LastRound().tumblesAgain || OpenBonus())
      return Complete({}, kReloadState);

    if (cheat.empty()) {
      if (!SpinForNewPlayer(betMultiplier)) SpinForPlayer(machine_, world_.random, betMultiplier);
    } else if (!SpinForced(machine_, world_.random, betMultiplier, outcome) &&
               !SpinForced(machine_, world_.random, betMultiplier, WithEmptyCounter(outcome))) {
      throw Refusal(400, fmt::format("This machine can't give the outcome \"{}\".", cheat));
    }
    // Only the round tells whether it was free, so the bet is taken after the spin. A multiplier
    // of 2 at a cost of 50 spends 100.
    if (const Round& round = machine_.LastRound(); !round.isFree) {
      const Decimal bet = round.betMultiplier * rules_.costToPlay;
      player_.Spend(Currency::Credits, bet, kReason);  // nothing is saved yet if this refuses
      player_.AddExperienceForBet(bet, kReason);
      paidBet_ = bet;
      jackpots_.AddPaidSpin();
      FillLoyaltyMeter(world_, player_);
    }
    // No bonus game was open before the spin, so this one is new. Its jackpots have to be priced
    // before PayAndSave stores it.
    if (OpenBonus()) ForceBonus(outcome.bonus);
    return WithFault(PayAndSave(), outcome.fault);
  }

  Json Tumble() {
    if (!machine_.LastRound().tumblesAgain) return Complete({}, kReloadState);
    const bool wasOpen = OpenBonus();
    machine_.Tumble();
    if (BonusGame* game = OpenBonus(); game && !wasOpen) PriceJackpots(*game, world_.jackpots, player_.Id());
    return PayAndSave();
  }

  Json BonusState() { return Complete(DescribeBonus(RequireBonus()), kSuccess); }

  Json AdvanceBonus() {
    BonusGame& game = RequireBonus();
    // Without a choice the client is closing the game, which has to be finished.
    if (!call_.body["ChoiceId"]) {
      if (!game.IsFinished()) throw Refusal(409, "The bonus game isn't finished.");
      // Close still needs the game. The reset destroys it, and the reference can't be used after
      // that.
      jackpots_.Close(game);
      machine_.Find<BonusGames>()->open.reset();
      return Save(Json::Object());
    }
    // The counter has moved on while the player was waiting.
    PriceJackpots(game, world_.jackpots, player_.Id());
    // Taken before the advance, so that PayBonus credits only what this advance adds.
    const BonusGame::Totals before = game.Won();
    const Json& stageState = call_.body["StageState"];
    if (!stageState || !game.Advance(call_.body["ChoiceId"].AsInt(), Read<std::vector<int>>(stageState))) {
      throw Refusal(409, "This isn't the next advance of the bonus game.");
    }
    PayBonus(game, before);
    return Save(Json::Object({{"BonusGame", DescribeBonus(game)}}));
  }

 private:
  /// False when this isn't one of a new player's first spins, for which the rules have outcomes.
  bool SpinForNewPlayer(const Decimal& betMultiplier) {
    constexpr std::string_view kArea = "FirstSpins";
    // The key has no game in it, so the count runs on from one machine to another: after two such
    // spins elsewhere, the next is firstSpins[2] of this game.
    const auto played = player_.Load<size_t>(kArea);
    // A paid spin gives experience, so after it the count is what marks the player as new. One who
    // has experience but no count gets none of these spins.
    const bool isNew = played > 0 || player_.Balance(Currency::Experience) == 0;
    if (!isNew || played >= rules_.firstSpins.size()) return false;
    // Counted even if the machine can't give the outcome, in which case Spin plays an ordinary
    // round instead.
    player_.Store(kArea, played + 1);
    return SpinForced(machine_, world_.random, betMultiplier,
                      RequireOutcome(world_, rules_, rules_.firstSpins[played]));
  }

  // Null when the machine has no bonus games or none is open.
  BonusGame* OpenBonus() const {
    auto* games = machine_.Find<BonusGames>();
    return games && games->open ? &*games->open : nullptr;
  }

  BonusGame& RequireBonus() const {
    if (BonusGame* game = OpenBonus()) return *game;
    throw Refusal(409, "There is no bonus game to play.");
  }

  Json DescribeBonus(const BonusGame& game) const {
    const auto tier = std::ranges::find(rules_.betMultipliers, game.betMultiplier) - rules_.betMultipliers.begin();
    return game.ToReply().Set("BettingTierIndex", static_cast<int>(tier));
  }

  void ForceBonus(const ForcedBonus& forced) {
    if (!forced.prizes.empty()) machine_.Find<BonusGames>()->Force(forced.prizes, world_.random);
    BonusGame& game = RequireBonus();
    PriceJackpots(game, world_.jackpots, player_.Id());
    for (int played = 0; played < forced.played && !game.IsFinished(); ++played) game.AdvanceByItself();
    PayBonus(game, {});
  }

  /// Credits what the game has won since `before`.
  void PayBonus(const BonusGame& game, const BonusGame::Totals& before) {
    const BonusGame::Totals now = game.Won();
    // Only chips are multiplied by the bet. Going from 10 to 25 chips and from 0 to 100 jackpot
    // chips at a multiplier of 2 credits (15 + 100) * 2 = 230.
    const Pay chips = now.chips - before.chips + now.jackpotChips - before.jackpotChips;
    player_.Add(Currency::Credits, game.betMultiplier * chips, kReason);
    player_.Add(Currency::Premium, now.premium - before.premium, kReason);
    player_.Add(Currency::Loyalty, now.loyalty - before.loyalty, kReason);
  }

  /// The body holds [total bet, cost to play, multiplier].
  Decimal ReadBetMultiplier() const {
    const Json& bet = call_.body["CLP"];
    const Decimal multiplier = bet[2].AsDecimal();
    // At a cost of 50 and with 2 among the multipliers, [100, 50, 2] passes and [90, 50, 2] is
    // refused.
    if (std::ranges::find(rules_.betMultipliers, multiplier) == rules_.betMultipliers.end() ||
        bet[1].AsDecimal() != rules_.costToPlay || bet[0].AsDecimal() != multiplier * rules_.costToPlay)
      throw Refusal(400, fmt::format("{} is no bet of this machine.", bet.ToText()));
    return multiplier;
  }

  Json Complete(Json reply, ResultCode code) {
    // The boosters' share is kept apart from the machine's own amounts and added to the reply
    // alone: 500 won in the batch and 50 from boosters show as 550.
    if (const Json states = reply["FreeSpinStates"]; states && boostedInBatch_ > 0) {
      Json batch = states[0];
      for (const char* key : {"AmountWonInBatchSoFar", "AmountWonInBatchSoFarWithSubGames"})
        batch.Set(key, batch[key].AsDecimal() + boostedInBatch_);
      reply.Set("FreeSpinStates", Json::Array({batch}));
    }
    jackpots_.Report(reply);
    reply.Set("QuestsV2", QuestsBlock(player_));
    return reply.Set("ResultCode", static_cast<int>(code)).Set("Common", player_.Common());
  }

  Json PayAndSave() {
    const Round& round = machine_.LastRound();
    player_.Add(Currency::Credits, round.betMultiplier * round.TotalPay(), kReason);
    // Taken after the ordinary pay, so that the difference below is what BoostSpin adds. Two free
    // rounds boosted by 20 and 30 bring the sum to 50, and the next paid one sets it to 0.
    const Decimal before = player_.Balance(Currency::Credits);
    BoostSpin(player_, paidBet_, round.betMultiplier * round.TotalPay());
    boostedInBatch_ = round.isFree ? boostedInBatch_ + player_.Balance(Currency::Credits) - before : 0;
    Json reply = RoundReply(machine_);
    jackpots_.SettleRound(reply);
    ScoreQuests(world_, player_, call_.arguments[0], machine_, paidBet_, reply);
    return Save(std::move(reply));
  }

  Json Save(Json reply) {
    // Has to come after the changes to the machine, as the next call starts from what is stored
    // here.
    player_.Store(key_, Json::Object({{"Machine", machine_.Save()}, {"BoostedInBatch", boostedInBatch_}}));
    return Complete(std::move(reply), kSuccess);
  }

  // Applied after PayAndSave, so a fault touches only the reply and the spin still counts. Reload
  // is dealt with in Spin, before anything is played.
  Json WithFault(Json reply, ReplyFault fault) {
    switch (fault) {
      case ReplyFault::Slow:
        call_.reply.delay = kSlowReplyDelay;
        return reply;
      case ReplyFault::BrokenJson:
        call_.reply.body = reply.ToText();
        Spoil(call_.reply, {.trouble = Trouble::BrokenJson});
        return {};
      case ReplyFault::MalformedEvents:
        return reply.Set("ReelSpinEvents", Json::Parse(R"([{"Type": "NoSuchEvent"},
            {"Type": "TransformSymbol", "Value": [{"Pos": [99, -7], "Orig": 1000}]}])"));
      default:
        return reply;
    }
  }

  World& world_;
  Call& call_;
  Player& player_;
  const std::string key_;
  SlotMachine& machine_;
  // This and jackpots_ are made from machine_, so they have to be declared after it.
  const SlotRules& rules_ = machine_.Rules();
  JackpotPayments jackpots_{world_, player_, machine_};
  Decimal paidBet_;         // in this call
  Decimal boostedInBatch_;  // what boosters have added to the free spins so far
};

}  // namespace

void AddSlots(Routes& routes, World& world) {
  world.rulesTypes.Add<SlotRules>("Slots/*", "slot machine");
  world.rulesTypes.Add<ForcedOutcomes>("SlotOutcomes");
  for (const std::string_view measure : kMeasures) world.rulesTypes.Define("measure", std::string(measure));
  for (const auto event : EnumValues<CounterEvent>())
    world.rulesTypes.Define("counter event", std::string(EnumName(event)));
  for (const auto key : EnumValues<CellKey>()) world.rulesTypes.Define("interaction key", std::string(EnumName(key)));
  const auto machines = std::make_shared<SlotMachines>(world);
  // By game id: the outcomes of the next ordinary spins, whoever plays them.
  const auto queued = std::make_shared<std::map<std::string, std::deque<std::string>>>();

  routes.On("GET Velkor/*/state", [&world, machines](Call& call) { return SlotCall(world, *machines, call).State(); });
  routes.On("POST Velkor/*/spin", [&world, machines, queued](Call& call) {
    SlotCall slot(world, *machines, call);
    std::string cheat;
    // The name is used up even if Spin then refuses the bet.
    if (std::deque<std::string>& names = (*queued)[call.arguments[0]]; !names.empty()) {
      cheat = std::move(names.front());
      names.pop_front();
    }
    return slot.Spin(cheat);
  });
  routes.On("POST Velkor/*/cheat", [&world, machines](Call& call) {
    // With neither field the cheat is empty and this is an ordinary spin, which leaves the queue
    // alone.
    return SlotCall(world, *machines, call)
        .Spin(std::string(call.body[call.body["CHEAT"] ? "CHEAT" : "JACKPOT_CHEAT"].AsText("")));
  });
  routes.On("POST Velkor/*/tumble",
            [&world, machines](Call& call) { return SlotCall(world, *machines, call).Tumble(); });
  routes.On("GET Velkor/*/bonus/BonusGame/state",
            [&world, machines](Call& call) { return SlotCall(world, *machines, call).BonusState(); });
  routes.On("POST Velkor/*/bonus/BonusGame",
            [&world, machines](Call& call) { return SlotCall(world, *machines, call).AdvanceBonus(); });

  routes.OnOpen("POST control/slots/*", [&world, machines, queued](Call& call) {
    const SlotRules& rules = machines->Find(call.arguments[0]).Rules();
    const auto names = Read<std::vector<std::string>>(call.body["Outcomes"]);
    // Every name is checked before the queue is replaced, so one unknown name leaves it as it was.
    // An empty list clears it.
    for (const std::string& name : names) RequireOutcome(world, rules, name);
    (*queued)[call.arguments[0]].assign(names.begin(), names.end());
    return Json::Object();
  });
}

}  // namespace velkor::server
