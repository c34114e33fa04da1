#pragma once

#include "config/forward.h"

#include <set>
#include <string>

namespace velkor::config {

/// Base of documents that describe what lies in asset bundles. Others are plain records.
struct YendraConfig {
  virtual ~YendraConfig() = default;
  /// The bundles without which nothing of it can be shown.
  virtual std::set<std::string> GetRequiredBundles() const { return {}; }
};

/// A document that is a script.
struct YendraLuaConfig {
  std::string lua;
};
void Describe(Fields& f, YendraLuaConfig& c);

}  // namespace velkor::config
