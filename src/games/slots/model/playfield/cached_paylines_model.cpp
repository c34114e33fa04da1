/*
 * Pairs each configured payline with its number as text, building the list anew on each call.
 */
#include "games/slots/model/playfield/cached_paylines_model.h"

#include "base/exceptions.h"
#include "games/slots/model/config/basic_slots_config.h"

namespace velkor::slots {

std::vector<CachedPayline> CachedPaylinesModel::GetCachedPaylines() const {
  if (rule_ != WinRule::Paylines) return {};
  const std::optional<PaylinesConfig>& payline = config_.Get().payline;
  if (!payline) throw ConfigException("Cannot get cached paylines if Payline is null.");
  std::optional<std::vector<PaylineConfig>> lines = payline->PaylinesConfigs();
  if (!lines) throw ConfigException("Cannot get cached paylines if LineConfigs is null.");
  std::vector<CachedPayline> cached;
  // The size is read before the entry is added, so the ids start at "1". The lines are moved out
  // of the local list, which leaves the config intact.
  for (PaylineConfig& line : *lines) cached.push_back({std::to_string(cached.size() + 1), std::move(line)});
  return cached;
}

}  // namespace velkor::slots
