#include "server/saga/saga_rules.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"

namespace velkor::server {

void Describe(Fields& f, SagaRules::Challenge& c) {
  Describe(f, c.goals);
  f("Bets", c.bets)("Gems", c.gems);
}

void Describe(Fields& f, SagaRules::Node& n) {
  f("Id", n.id)("Parent", n.parent)("Challenges", n.challenges)("Boosters", n.boosters);
}

void Describe(Fields& f, SagaRules::Zone& z) { f("Id", z.id)("Nodes", z.nodes)("Award", z.award); }

void Describe(Fields& f, SagaRules::Rival& r) {
  f("CompletedNodes", r.completedNodes)("Silver", r.silver)("Gold", r.gold)("Score", r.score);
}

void Describe(Fields& f, SagaRules& r) {
  f("Zones", r.zones)("Rivals", r.rivals);
  f("SpeedBonus", r.speedBonus)("BetBonus", r.betBonus)("ReplayShare", r.replayShare);
}

const SagaRules::Node* SagaRules::Zone::FindNode(std::string_view nodeId) const {
  return FindBy(nodes, nodeId, &Node::id);
}

const SagaRules::Zone* SagaRules::FindZone(std::string_view zoneId) const { return FindBy(zones, zoneId, &Zone::id); }

}  // namespace velkor::server
