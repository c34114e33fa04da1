#pragma once

#include <string>

namespace velkor::network {

/// The language that the game starts in, and the region if one is known.
class IStartupLocale {
 public:
  struct Locale {
    std::string languageCode, regionCode;
    bool operator==(const Locale&) const = default;
  };
  virtual ~IStartupLocale() = default;
  virtual Locale GetStartupLocale() const = 0;
};

}  // namespace velkor::network
