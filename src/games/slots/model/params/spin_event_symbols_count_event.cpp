/*
 * Adds up the symbol counts of the latest spin's overlay events for the event types that a
 * condition lists, and hands the total as decimal text to the checker, which decides. Nothing is
 * cached, so each call reads the spin afresh.
 */
#include "games/slots/model/params/spin_event_symbols_count_event.h"

#include "base/exceptions.h"
#include "games/slots/model/latest_slots_spin.h"
#include "sequencer/params/requirement.h"

#include <fmt/core.h>

namespace velkor::slots {

int SpinEventSymbolsCountEvent::GetFeatureSymbolCount(games::SpinEventType type) const {
  int count = 0;
  for (const games::SymbolOverlaySpinEventData* event : latestSpin_.Events().GetAllSymbolOverlay()) {
    if (event->eventType == type) count += event->OrigEventsCount();
  }
  return count;
}

bool SpinEventSymbolsCountEvent::Passes(const sequencer::Requirement& requirement,
                                        const sequencer::RequirementPassChecker& checker) const {
  if (requirement.args.empty()) throw ConfigException("Args missing for SpinEventSymbolsCountEvent!");
  int sum = 0;
  // A type listed twice is added twice. Types with 3 and 2 symbols give "5".
  for (const std::string& name : requirement.args) {
    const auto type = ParseEnum<games::SpinEventType>(name, LetterCase::Ignored);
    if (!type) throw ConfigException(fmt::format("'{}' is not a type of spin event.", name));
    sum += GetFeatureSymbolCount(*type);
  }
  return checker.Passes(requirement, std::to_string(sum));
}

}  // namespace velkor::slots
