/*
 * Takes a player through the saga: decides which challenges are open, starts them, scores and pays
 * them when they end, and describes the progress for replies. A `Journey` loads the progress when
 * it is constructed and works on that copy, so a method that changes it has to call `Store`. `End`
 * pays through `Complete` and leaves the outcome in the player's changes for the saga, where
 * `AddResult` finds it later in the same call. A node counts as completed once it has a record, at
 * whatever difficulty, so checks for a first time must run before the record is made.
 */
#include "server/saga/journey.h"

#include "base/containers/collections.h"
#include "server/world.h"

namespace velkor::server {

void Describe(Fields& f, SagaProgress::Result& r) { f("TotalAward", r.totalAward)("Stars", r.stars); }
void Describe(Fields& f, SagaProgress::Node& n) { f("HighScore", n.highScore)("Results", n.results); }
void Describe(Fields& f, SagaProgress& p) { f("CompletedNodes", p.completedNodes)("Attempts", p.attempts); }

namespace {

constexpr std::string_view kArea = "Saga";
constexpr int kMostBetsWonInSpin = 20;  // that score, on average
// Indexed by `Result::stars`, which runs from 0 to 3, so order and length must match it.
constexpr std::string_view kStarRatings[] = {"None", "OneStar", "TwoStars", "ThreeStars"};

Decimal AverageBet(const EndedChallenge& challenge) {
  return challenge.spinsPlayed > 0 ? (challenge.totalBet / challenge.spinsPlayed).Floor() : Decimal();
}

/// 1 for "d1".
int DifficultyMultiplier(const SagaRules::Node& node, std::string_view difficultyId) {
  // The position in the rules is the multiplier, so reordering difficulties changes scores. An id
  // that isn't there would give one more than the number of difficulties.
  const auto found = std::ranges::find(node.challenges, difficultyId, [](const auto& entry) { return entry.first; });
  return static_cast<int>(found - node.challenges.begin()) + 1;
}

// Tests against an upper bound: all spins are left over and the winnings reach the cap. For 10
// spins and multiplier 1 that is 200 * 20 + 1000 + 50 * 10 = 5500, so 5500 passes and 6000
// doesn't. Without a spin limit there is no bound.
bool CanScore(const ChallengeRules& rules, const Decimal& score, int multiplier) {
  if (!rules.spins) return true;
  EndedChallenge best;
  best.spinsRemaining = rules.spins;
  best.betsWon = score;  // more than that many points
  return score <= ScoreOf(best, multiplier);
}

}  // namespace

// Spins left over raise the cap as well, so finishing early doesn't lower it. With 50 bets won, 8
// spins played, 2 left and multiplier 2, the cap is 200 and the score (1000 + 1000 + 100) * 2 =
// 4200.
Decimal ScoreOf(const EndedChallenge& challenge, int multiplier) {
  const int spinsRemaining = challenge.spinsRemaining.value_or(0);
  const Decimal most = kMostBetsWonInSpin * (challenge.spinsPlayed + spinsRemaining);
  return ((std::min(challenge.betsWon, most) * 20).Floor() + 1000 + 50 * spinsRemaining) * multiplier;
}

Journey::Journey(Player& player)
    : player_(player), rules_(player.GetWorld().Rules<SagaRules>("Saga")), progress_(player.Load<SagaProgress>(kArea)) {
  // `CurrentZone` falls back to the last zone and so needs at least one.
  if (rules_.zones.empty()) throw Refusal(404, "There is no saga.");
  DropImpossibleScores();
}

// A high score stays if any of the node's completed difficulties could have given it. Otherwise it
// becomes that of an empty challenge at the hardest completed one, since later rounds of the loop
// overwrite `lowest`. Nothing is stored here; the correction is repeated on each load until some
// other change stores it.
void Journey::DropImpossibleScores() {
  for (const SagaRules::Zone& zone : rules_.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      SagaProgress::Node* record = progress_.completedNodes.Find(node.id);
      if (!record) continue;
      bool isPossible = false;
      Decimal lowest = record->highScore;  // stays where the rules no longer have what was completed
      for (int multiplier = 1; const auto& [difficultyId, challenge] : node.challenges) {
        if (record->results.Contains(difficultyId)) {
          isPossible |= CanScore(challenge.goals, record->highScore, multiplier);
          lowest = ScoreOf({}, multiplier);
        }
        // Counts difficulties that aren't completed too, to agree with `DifficultyMultiplier`.
        ++multiplier;
      }
      if (!isPossible) record->highScore = lowest;
    }
  }
}

void Journey::Store() { player_.Store(kArea, progress_); }

bool Journey::IsCompleted(std::string_view nodeId, std::string_view difficultyId) const {
  const SagaProgress::Node* node = progress_.completedNodes.Find(nodeId);
  return node && node->results.Contains(difficultyId);
}

// Passes over branch nodes, which have a parent. Completion at any difficulty is enough here,
// unlike in `IsZoneCompleted`.
const SagaRules::Node* Journey::NextNode(const SagaRules::Zone& zone) const {
  return FindIf(zone.nodes, [this](const SagaRules::Node& node) {
    return node.parent.empty() && !progress_.completedNodes.Contains(node.id);
  });
}

// A zone without main nodes counts as completed.
bool Journey::IsZoneCompleted(const SagaRules::Zone& zone, std::string_view difficultyId) const {
  return std::ranges::all_of(zone.nodes, [&](const SagaRules::Node& node) {
    return !node.parent.empty() || IsCompleted(node.id, difficultyId);
  });
}

const SagaRules::Zone& Journey::CurrentZone() const {
  const auto* open = FindIf(rules_.zones, [this](const SagaRules::Zone& zone) { return NextNode(zone) != nullptr; });
  return open ? *open : rules_.zones.back();
}

// The zone and node must exist, as the lookups are dereferenced unchecked; `Start` makes sure of
// that with `FindChallenge`.
bool Journey::IsOpen(const ChallengeId& id) const {
  const SagaRules::Node& wanted = *rules_.FindZone(id.zoneId)->FindNode(id.nodeId);
  // Every easier difficulty of the node has to be completed first; the third needs the first two.
  for (const auto& [difficultyId, challenge] : wanted.challenges) {
    if (difficultyId == id.difficultyId) break;
    if (!IsCompleted(wanted.id, difficultyId)) return false;
  }
  if (!wanted.parent.empty()) return progress_.completedNodes.Contains(wanted.parent);
  // Open up to the main node after the furthest completed one, even where a cheat has left gaps.
  bool isOpen = true, hasPassed = false;
  // Up to the wanted node, `isOpen` tells whether the main node just before was completed; from
  // there on, any completed node opens it. With a, b, c, d in order and just a completed, b is
  // open and c is not. With just c completed, a, b, c and d are all open.
  for (const SagaRules::Zone& zone : rules_.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      if (!node.parent.empty()) continue;
      // Compares addresses, so `wanted` must refer into `rules_`; a copy would never match.
      hasPassed |= &node == &wanted;
      const bool isCompleted = progress_.completedNodes.Contains(node.id);
      isOpen = hasPassed ? isOpen || isCompleted : isCompleted;
    }
  }
  return isOpen;
}

void Journey::Start(ChallengeId id, bool ignoresLocks) {
  const SagaRules::Challenge* challenge = rules_.FindChallenge(id);
  if (!challenge) throw Refusal(400, "There is no such challenge.");
  if (!ignoresLocks && !IsOpen(id)) throw Refusal(400, "That challenge is locked.");
  // Counted and stored before the challenge starts, so each attempt gets a round number of its
  // own, beginning with 1.
  id.round = ++progress_.attempts;
  Store();
  StartChallenge(player_, id, challenge->goals);
}

void Journey::End(const EndedChallenge& challenge) {
  const SagaRules::Challenge* rules = rules_.FindChallenge(challenge.id);
  // A challenge that the rules don't have ends without pay or result. Past this line its zone and
  // node are known to exist.
  if (!rules) return;
  const SagaRules::Zone& zone = *rules_.FindZone(challenge.id.zoneId);
  Json result = Json::Object();
  if (challenge.isCompleted) {
    const std::string& difficultyId = challenge.id.difficultyId;
    // Must be read before `Complete`, which records the challenge and thereby changes both
    // answers.
    const bool wasComplete = IsZoneCompleted(zone, difficultyId), wasOpen = NextNode(zone) != nullptr;
    result.Set("CompletedSagaQuest", Json::Object({{"Award", Complete(challenge, *rules)}}));
    if (!wasComplete && IsZoneCompleted(zone, difficultyId)) {
      // True just when this challenge completed the zone's last open main node. Finishing the same
      // zone later at a harder difficulty grants its award again but opens nothing, as `wasOpen`
      // is false by then.
      const bool opensNext = wasOpen && !NextNode(zone) && &zone != &rules_.zones.back();
      result.Set("SagaZoneComplete", true).Set("UnlockedSagaZone", opensNext);
      result.Set("ZoneAward", GrantAward(player_, zone.award, "Quest", "Saga"));
    }
  } else {
    const int multiplier = DifficultyMultiplier(*zone.FindNode(challenge.id.nodeId), challenge.id.difficultyId);
    result.Set("FailedSagaQuest", Json::Object({{"TotalSpinsUsed", challenge.spinsPlayed},
                                                {"TotalCoinsIn", challenge.totalBet},
                                                {"DifficultyMultiplier", multiplier},
                                                {"AverageBet", AverageBet(challenge)}}));
  }
  player_.Changes(kArea) = result;
}

Json Journey::Complete(const EndedChallenge& challenge, const SagaRules::Challenge& rules) {
  const ChallengeId& id = challenge.id;
  const SagaRules::Node& node = *rules_.FindZone(id.zoneId)->FindNode(id.nodeId);
  // Has to be known before the result is recorded below, or every completion would look like a
  // replay.
  const bool isReplay = IsCompleted(id.nodeId, id.difficultyId);
  const Decimal share = isReplay ? rules_.replayShare : 1;
  // Without a spin limit this divides by 1, and no spins are left, so there is no speed bonus.
  const int spins = std::max(rules.goals.spins.value_or(1), 1), spinsLeft = challenge.spinsRemaining.value_or(0);
  const Decimal completion = (rules.bets * player_.UsualBet() * share).Floor();
  // `completion` already includes the replay share, so it isn't applied again. If completion is
  // 1000, the speed bonus 0.5 and 5 of 20 spins are left, this adds 125. Each part is rounded down
  // by itself, so the three in the reply add up exactly to the chips paid.
  const Decimal speed = (completion * rules_.speedBonus * spinsLeft / spins).Floor();
  const Decimal betUp = (AverageBet(challenge) * rules_.betBonus * share).Floor();
  const Decimal chips = completion + speed + betUp;
  const int gems = isReplay ? 0 : rules.gems;

  std::vector<AwardItem> items{{"Currency", "Chips", chips}};
  if (gems > 0) items.push_back({"Currency", "Premium", gems});
  const Json event = GrantAward(player_, items, "Quest", "SagaChallenge");
  // Clients learn of the boosters from the reply's consumables.
  if (!progress_.completedNodes.Contains(id.nodeId)) GrantAward(player_, node.boosters, "Quest");

  const Decimal score = ScoreOf(challenge, DifficultyMultiplier(node, id.difficultyId));
  SagaProgress::Node& record = progress_.completedNodes[id.nodeId];
  record.highScore = std::max(record.highScore, score);
  SagaProgress::Result& result = record.results[id.difficultyId];
  // Adds up over replays, in chips alone, while score and stars keep their best.
  result.totalAward += chips;
  // One star for completing, another with a fifth of the spins left, a third with two fifths. Of
  // 20 spins, 3 left give one star, 4 give two and 8 give three.
  result.stars = std::max(result.stars, 1 + (spinsLeft * 5 >= spins) + (spinsLeft * 5 >= spins * 2));
  Store();
  return Json::Object({{"Score", score},
                       {"AwardEvent", event},
                       {"TotalSpinsUsed", challenge.spinsPlayed},
                       {"SpinsLeft", spinsLeft},
                       {"AverageBetActual", AverageBet(challenge)},
                       {"CompletionAward", completion},
                       {"SpeedBonusCoinAward", speed},
                       {"BetUpBonusCoinAward", betUp},
                       {"BetUpBonusGemAward", Json::Object({{"Premium", gems}})}});
}

void Journey::MarkCompleted(const ChallengeId& id) {
  bool isKnown = false;
  if (const SagaRules::Zone* zone = rules_.FindZone(id.zoneId)) {
    for (const SagaRules::Node& node : zone->nodes) {
      // Without a node id this takes in branch nodes too, and passes over nodes that lack the
      // difficulty.
      if ((!id.nodeId.empty() && node.id != id.nodeId) || !node.challenges.Contains(id.difficultyId)) continue;
      isKnown = true;
      SagaProgress::Node& record = progress_.completedNodes[node.id];
      record.highScore = std::max(record.highScore, ScoreOf({}, DifficultyMultiplier(node, id.difficultyId)));
      for (const auto& [difficultyId, challenge] : node.challenges) {
        // Fills in the easier difficulties as well, which `IsOpen` asks for. Results that exist
        // keep their stars and award.
        if (!record.results.Contains(difficultyId)) record.results[difficultyId].stars = 1;
        if (difficultyId == id.difficultyId) break;
      }
    }
  }
  // Reached without any change to the progress, so a refusal leaves nothing behind.
  if (!isKnown) throw Refusal(400, "There is no such challenge.");
  Store();
}

void Journey::AddResult(Player& player, Json& common) {
  const Json result = player.Changes(kArea);
  for (const char* key : {"CompletedSagaQuest", "FailedSagaQuest", "SagaZoneComplete", "UnlockedSagaZone"}) {
    if (!result[key].IsMissing()) common.Set(key, result[key]);
  }
  if (result["ZoneAward"].IsMissing()) return;
  // Extends the events already in the block, so awards from elsewhere in the call are kept.
  Json awards = common["AwardEvents"].IsArray() ? common["AwardEvents"] : Json::Array();
  common.Set("AwardEvents", awards.Append(result["ZoneAward"]));
}

Json Journey::State() const {
  return Json::Object({{"CurrentZone", ZoneState(CurrentZone().id)},
                       {"Stats", Json::Object({{"NumCompletedDifficulties", NumCompletedDifficulties()}})}});
}

Json Journey::ZoneState(std::string_view zoneId) const {
  const SagaRules::Zone* zone = rules_.FindZone(zoneId);
  // An id that the rules don't have gives an empty value instead of a refusal.
  if (!zone) return {};
  Json nodes = Json::Object();
  for (const SagaRules::Node& node : zone->nodes) {
    const SagaProgress::Node* record = progress_.completedNodes.Find(node.id);
    if (!record) continue;
    Json results = Json::Object();
    for (const auto& [difficultyId, result] : record->results) {
      results.Set(difficultyId,
                  Json::Object({{"TotalAward", result.totalAward}, {"StarRating", kStarRatings[result.stars]}}));
    }
    nodes.Set(node.id, Json::Object({{"HighScore", record->highScore}, {"CompletedDifficulties", results}}));
  }
  Json state = Json::Object({{"SagaZoneId", zone->id}, {"CompletedNodes", nodes}});
  // Left out once the zone's main nodes are all completed.
  if (const SagaRules::Node* next = NextNode(*zone)) state.Set("CurrentSagaZoneNodeId", next->id);
  return state;
}

// Goes by the records, not the rules, and includes branch nodes. With a completed at d1 and d2,
// and b at d1, it gives d1: 2 and d2: 1.
Json Journey::NumCompletedDifficulties() const {
  OrderedMap<std::string, int> counts;
  for (const auto& [nodeId, node] : progress_.completedNodes) {
    for (const auto& [difficultyId, result] : node.results) ++counts[difficultyId];
  }
  return Write(counts);
}

}  // namespace velkor::server
