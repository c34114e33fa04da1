/*
 * Finds a step's event name by role, and turns a missing role into a configuration error that
 * names the feature and the role.
 */
#include "games/slots/features/i_slots_feature.h"

#include "base/exceptions.h"

namespace velkor::slots {

const std::string& FeatureEvents::GetEvent(FeatureEventKey key) const {
  if (const std::string* event = events_.Find(key)) return *event;
  throw ConfigException(fmt::format("'{}' requires event with key '{}'.", EnumName(feature_), EnumName(key)));
}

}  // namespace velkor::slots
