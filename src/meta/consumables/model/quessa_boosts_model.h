#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "network/models/inventory.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// An increase that the server applied to an outcome.
struct Boost : network::BoostModel {
  std::vector<std::string> boostTags, consumableTags;
  uint64_t number = 0;  // later boosts have higher ones
};

/// The boosts that replies have reported and that no sequence has shown yet.
class QuessaBoostsModel {
 public:
  INJECT(QuessaBoostsModel(const QuessaTagger& tagger, QuessaSignals& signals)) : tagger_(tagger), signals_(signals) {}

  /// In the order of their arrival.
  std::vector<Boost> GetBoosts() const { return pending_; }

  void UpdateBoosts(const std::optional<network::BoostModels>& block);
  /// Removes the first with that tag; throws when there is none.
  void ConsumeBoost(std::string_view boostTag);
  void Clear() { pending_.clear(); }

  /// All that have ever been reported, which is also the number of the latest.
  uint64_t CountAll() const { return count_; }
  /// Removes the boosts with a higher number.
  std::vector<Boost> TakeAfter(uint64_t number);
  void Return(const std::vector<Boost>& boosts) { pending_.insert(pending_.end(), boosts.begin(), boosts.end()); }

 private:
  const QuessaTagger& tagger_;
  QuessaSignals& signals_;
  std::vector<Boost> pending_;
  uint64_t count_ = 0;
};

}  // namespace velkor::meta
