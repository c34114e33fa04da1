#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"
#include "meta/saga/model/saga_state.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The player's progress on the saga map, as the server's replies have reported it.
class SagaMetaModel {
 public:
  INJECT(SagaMetaModel(const SagaMap& map, EventManager& events));

  // Those of the start node until a reply says otherwise. The node's is empty when the zone is finished.
  const std::string& CurrentZoneId() const { return Current().zoneId; }
  const std::string& CurrentNodeId() const { return Current().nodeId; }
  std::optional<SagaNode> CurrentLocation() const;
  /// Never moves backwards.
  const std::optional<SagaNode>& FurthestFinishedLocation() const { return progress_.furthestFinished; }

  // The challenges completed at the difficulties "d1", "d2" and "d3".
  int BronzeCount() const { return CountOf("d1"); }
  int SilverCount() const { return CountOf("d2"); }
  int GoldCount() const { return CountOf("d3"); }

  // Empty ones where the server has reported none.
  SagaZoneState GetZoneState(std::string_view zoneId) const;
  SagaZoneNodeState GetZoneNodeState(std::string_view nodeId) const;
  bool IsZoneComplete(std::string_view zoneId) const;
  /// By the latest state of its zone, in ascending order.
  std::vector<std::string> GetNodeCompletedDifficultyIds(const SagaNode& location) const;
  /// Empty for a difficulty that isn't completed.
  std::string GetNodeStarRatting(std::string_view nodeId, std::string_view difficultyId) const;

  void SetSagaState(const SagaState& state);
  void SetOtherZonesState(const std::vector<SagaZoneState>& zones);

 private:
  struct Progress {
    std::optional<SagaNode> current, furthestFinished;
    OrderedMap<std::string, int> counts;
    OrderedMap<std::string, SagaZoneState> zones;
    OrderedMap<std::string, SagaZoneNodeState> completedNodes;  // of all zones
  };

  const SagaNode& Current() const;
  int CountOf(std::string_view difficultyId) const;
  void AddZone(const SagaZoneState& zone);
  void UpdateFurthestFinished(const SagaNode& finished);

  const SagaMap& map_;
  Progress progress_;
  Subscription reset_;
};

}  // namespace velkor::meta
