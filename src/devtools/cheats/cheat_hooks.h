#pragma once

#include "base/async/task_loop.h"
#include "network/models/award_info.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>

namespace velkor::devtools {

// What the cheats need of other features.

struct SagaCheatLocation {
  std::string zoneId, nodeId;
  bool operator==(const SagaCheatLocation&) const = default;
};

/// A node's progress for the mini map's animation: -1 is locked, 0 unlocked, and n the difficulty "d<n>".
struct SagaNodeChange {
  SagaCheatLocation location;
  int oldDifficulty = 0, newDifficulty = 0;
};

// STUB: the saga map is missing; the default bodies do nothing.
class ISagaCheats {
 public:
  virtual ~ISagaCheats() = default;
  virtual void SetCheatUnlockedNode(SagaCheatLocation /*node*/) {}
  /// Completes a node on the server, or without a node id the whole zone, and then reads all zones again.
  virtual TaskHandle CompleteDifficulty(SagaCheatLocation /*location*/, std::string /*difficultyId*/) { return {}; }
  virtual void CheatChallenge() {}

  virtual std::optional<SagaCheatLocation> GetNextLocation(const SagaCheatLocation& /*node*/) const { return {}; }
  /// What the mini map shows when it next opens.
  virtual void SetAnimationDebug(const SagaNodeChange& /*a*/, const SagaNodeChange& /*b*/) {}
  virtual void ShowZoneUnlockDialog(const std::string& /*zoneId*/) {}
  virtual void ShowZoneCompleteDialog(const std::string& /*zoneId*/) {}
  /// Presented after the next completed challenge.
  virtual void SetZoneCompleteAward(network::AwardInfo /*award*/) {}
};

}  // namespace velkor::devtools
