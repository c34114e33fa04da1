/*
 * Counts a symbol over many spins and plays the spin after a full count on other strips. OnStart
 * picks the count of the round's bet and decides on the strips; OnEnd resets a count that has been
 * used and adds the symbols now in the grid. Both work on `state_`, which Save and Load carry from
 * spin to spin, and Report shows the counts of the machine's bets.
 */
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string id, symbol;
  int goal = 0;
  std::vector<std::string> stripIds, defaultStripIds;  // the client's, by reel
  NamedStrips strips;
};
void Describe(Fields& f, Settings& s) {
  f("Id", s.id, DefinesForAll<"slot counter">)("Symbol", s.symbol)("Goal", s.goal)("StripIds", s.stripIds);
  f("DefaultStripIds", s.defaultStripIds);
  f("Strips", s.strips);
}

struct State {
  int value = 0;
  bool isSwapped = false;                  // the last spin had the counter's strips
  Decimal bet;                             // the multiplier to which the value belongs; 0 for whichever comes next
  OrderedMap<std::string, int> otherBets;  // the values of other multipliers
};
void Describe(Fields& f, State& s) {
  f("Value", s.value)("IsSwapped", s.isSwapped)("Bet", s.bet)("OtherBets", s.otherBets);
}

/// Counts a symbol, separately for each bet. The spin after the count has reached its goal is played on other strips,
/// and starts it anew.
class Counter final : public Mechanism {
 public:
  Counter(const SlotRules& rules, const Json& settings)
      : rules_(rules),
        settings_(Read<Settings>(settings)),
        symbol_(rules.SymbolId(settings_.symbol, "Symbol")),
        strips_(rules.ParseStrips(settings_.strips)) {
    // With a goal of 0, an empty count would already have reached it and each spin would be
    // swapped.
    if (settings_.goal < 1) throw JsonError("must be positive", "Goal");
  }

  void OnStart(Round& round) override {
    // Tumbles keep the strips chosen for their spin, so only the pointer below is set again,
    // without another event.
    if (!round.isTumble) {
      ChooseBet(round.betMultiplier);
      // The exchange stores the new flag and yields the old one, so clients hear of both changes.
      // With a goal of 10 and a value of 10 the spin gets StripIds; the next, with a value of 3,
      // gets DefaultStripIds.
      const bool wasSwapped = std::exchange(state_.isSwapped, state_.value >= settings_.goal);
      if (state_.isSwapped || wasSwapped)
        AddSwap(round, state_.isSwapped ? settings_.stripIds : settings_.defaultStripIds);
    }
    if (state_.isSwapped) round.strips = &strips_;
  }

  void OnEnd(Round& round, Random&) override {
    if (round.tumblesAgain) return;
    Json changes = Json::Array();
    // The reset has to come first, as Change alters the value at once and the room left for new
    // symbols is computed from it: 10 falls to 0, then 3 symbols make it 3.
    if (state_.isSwapped) changes.Append(Change(CounterEvent::Reset, -state_.value));
    std::vector<Cell> cells = round.grid.Find(symbol_);
    // Symbols beyond the goal are dropped, not carried over: with a goal of 10 and a value of 8,
    // three symbols count as 2. The difference is positive here, since a value that had reached
    // the goal made OnStart swap and was reset above.
    cells.resize(std::min<size_t>(cells.size(), settings_.goal - state_.value));
    if (!cells.empty()) {
      changes.Append(Change(CounterEvent::Count, static_cast<int>(cells.size()))
                         .Set("Trigger", Json::Object({{"Positions", ToJson(cells)}})));
      if (state_.value == settings_.goal) changes.Append(Change(CounterEvent::Goal, 0));
    }
    if (changes.Size() > 0) round.AddEvent("VelkorCounter", changes);
  }

  void Report(const Round&, Json& reply) const override {
    Json byBet = Json::Object();
    for (const Decimal& bet : rules_.betMultipliers)
      byBet.Set(bet.ToText(), Json::Object().Set(settings_.id, ValueAt(bet)));
    reply.Set("VelkorCounterStates", Json::Object().Set(settings_.id, state_.value));
    reply.Set("VelkorCounterStatesByBet", byBet);
  }

  Json Save() const override { return Write(state_); }
  void Load(const Json& saved) override { state_ = saved ? Read<State>(saved) : State(); }

 private:
  int ValueAt(const Decimal& bet) const {
    if (state_.bet == bet || state_.bet == 0) return state_.value;
    const int* value = state_.otherBets.Find(bet.ToText());
    return value ? *value : 0;
  }

  // The value is looked up before `bet` changes, because ValueAt compares against the old one.
  // Going from bet 1 with value 4 to a new bet 2 stores 4 and starts at 0; going back finds the 4.
  // The entry of the current bet may be out of date in `otherBets`, but ValueAt doesn't look there
  // for it.
  void ChooseBet(const Decimal& bet) {
    const int value = ValueAt(bet);
    if (state_.bet > 0) state_.otherBets[state_.bet.ToText()] = state_.value;
    state_.bet = bet;
    state_.value = value;
  }

  /// Applies it, and returns its entry in the event.
  Json Change(CounterEvent event, int delta) {
    state_.value += delta;
    return Json::Object({{"EventId", EnumName(event)}, {"Id", settings_.id}, {"CounterDeltaValue", delta}});
  }

  static void AddSwap(Round& round, const std::vector<std::string>& stripIds) {
    Json strips = Json::Array();
    for (int reel = 0; reel < std::ssize(stripIds); ++reel)
      strips.Append(Json::Object({{"ReelId", reel}, {"StripId", stripIds[reel]}}));
    round.AddEvent("ReelStripSwapper", Json::Array({Json::Object({{"Strips", strips}})}));
  }

  const SlotRules& rules_;
  const Settings settings_;
  const int symbol_;
  const Strips strips_;
  State state_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeCounter(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Counter>(rules, settings);
}

}  // namespace velkor::server
