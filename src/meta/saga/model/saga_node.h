#pragma once

#include "meta/forward.h"

#include <compare>
#include <cstdint>
#include <string>

namespace velkor::meta {

/// A location on the saga map. `<=>` serves containers; the order along the map is `SagaMap::CompareNodeLocation`.
struct SagaNode {
  bool IsValid() const { return !zoneId.empty() && !nodeId.empty(); }
  std::string ToString() const;
  auto operator<=>(const SagaNode&) const = default;

  std::string zoneId, nodeId;
};
void Describe(Fields& f, SagaNode& n);

/// A node at one of its difficulties.
struct SagaChallenge {
  SagaNode location;
  std::string difficultyId;
};

enum class SagaNodeType : uint8_t { Main, Branch };

}  // namespace velkor::meta
