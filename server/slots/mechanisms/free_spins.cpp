/*
 * Awards free spins and plays them. While the batch has spins left, OnStart makes the round free
 * and gives it the batch's bet, win multiplier and strips; OnEnd adds up its pay, uses up the spin
 * and adds new awards. A single Batch holds all of this, so spins won during free spins extend the
 * running batch. A finished batch stays until the next OnStart, so that Report can still show its
 * total.
 */
#include "base/reflect/field_rules.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string id;                   // the client's free-spin mode; empty for the plain one
  std::vector<int> spins;           // awarded for 1, 2, 3… scatters
  std::vector<int> retriggerSpins;  // the same during free spins
  int winMultiplier = 1;
  NamedStrips strips;  // the machine's own, if empty
};
void Describe(Fields& f, Settings& s) {
  f("Id", s.id)("Spins", s.spins, NotNegative & NeverFalling);
  f("RetriggerSpins", s.retriggerSpins, NotNegative & NeverFalling)("WinMultiplier", s.winMultiplier);
  f("Strips", s.strips);
}

struct Batch {
  int total = 0, remaining = 0;
  Decimal betMultiplier;
  Pay won = 0;
};
void Describe(Fields& f, Batch& b) {
  f("Total", b.total)("Remaining", b.remaining)("BetMultiplier", b.betMultiplier)("Won", b.won);
}

/// Scatters award spins that cost nothing and are played at the bet that won them.
class FreeSpins final : public Mechanism {
 public:
  FreeSpins(const SlotRules& rules, const Json& settings) : rules_(rules), settings_(Read<Settings>(settings)) {
    if (settings_.winMultiplier < 1) throw JsonError("must be positive", "WinMultiplier");
    if (!settings_.strips.empty()) strips_ = rules.ParseStrips(settings_.strips);
  }

  void OnStart(Round& round) override {
    // `remaining` falls only after a spin's last tumble, so the tumbles of the last free spin
    // still find it above 0 and stay free.
    if (batch_.remaining == 0) {
      batch_ = {};
      return;
    }
    round.isFree = true;
    round.betMultiplier = batch_.betMultiplier;
    // Multiplies instead of assigning, to keep a factor that the round already has.
    round.winMultiplier *= settings_.winMultiplier;
    if (!strips_.empty()) round.strips = &strips_;
  }

  void OnEnd(Round& round, Random&) override {
    // Every tumble's pay is added, hence before the return below. The sum is without the bet,
    // which Report multiplies in: 30 won at a bet of 2 is shown as 60.
    if (round.isFree) batch_.won += round.TotalPay();
    if (round.tumblesAgain) return;  // a spin is used up, and its scatters count, when its tumbles are over
    // The spin is used up before new ones are added. If the last of 10 wins 5 more, `remaining`
    // goes from 1 to 0 to 5 and `total` to 15, so Report gives round 10 of 15.
    if (round.isFree) --batch_.remaining;

    const int scatters = static_cast<int>(round.grid.Find(rules_.scatter).size());
    const int forScatters = ValueForCount(round.isFree ? settings_.retriggerSpins : settings_.spins, scatters);
    const int awarded = forScatters + round.earnedFreeSpins;
    if (awarded <= 0) return;
    batch_.total += awarded;
    batch_.remaining += awarded;
    // The whole batch has one bet. In a free round OnStart has already set the round's bet to the
    // batch's, so a retrigger by scatters keeps it. Spins earned without scatters bring their own.
    batch_.betMultiplier = forScatters > 0 ? round.betMultiplier : round.earnedFreeSpinsBet;
    if (forScatters > 0) round.events.push_back(Json::Object({{"Type", "FreeSpinBonusInstant"}}));
  }

  // True ahead of the last remaining spin if the batch has won nothing so far.
  bool NeedsWin() const override { return batch_.remaining == 1 && batch_.won == 0; }

  /// The reply to the last free spin still has the batch, for its total.
  void Report(const Round& last, Json& reply) const override {
    if (batch_.remaining == 0 && !last.isFree) return;
    const Decimal won = batch_.betMultiplier * batch_.won;
    reply.Set("FreeSpinStates", Json::Array({Json::Object({{"FreeSpinID", settings_.id},
                                                           {"FreeSpinRound", batch_.total - batch_.remaining},
                                                           {"OriginalTotalFreeSpins", batch_.total},
                                                           {"NumRemainingFreeSpins", batch_.remaining},
                                                           {"AmountWonInBatchSoFar", won},
                                                           {"AmountWonInBatchSoFarWithSubGames", won},
                                                           {"RequiredWagers", batch_.betMultiplier}})}));
  }

  Json Save() const override { return Write(batch_); }
  void Load(const Json& saved) override { batch_ = saved ? Read<Batch>(saved) : Batch(); }

 private:
  const SlotRules& rules_;
  const Settings settings_;
  Strips strips_;
  Batch batch_;
};

}  // namespace

std::unique_ptr<Mechanism> MakeFreeSpins(const SlotRules& rules, const Json& settings) {
  return std::make_unique<FreeSpins>(rules, settings);
}

}  // namespace velkor::server
