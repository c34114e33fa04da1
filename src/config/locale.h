#pragma once

#include "network/i_startup_locale.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::config {

/// A language such as "de" or "zh-Hant", and a region such as "us", "tw" or "default", or none.
using Locale = network::IStartupLocale::Locale;

inline constexpr std::string_view kDefaultLanguage = "en", kDefaultRegion = "default";

/// The nearest one for which there is something: the language without its region comes before English.
std::optional<Locale> GetLocaleWithFallback(const Locale& wanted, const std::function<bool(const Locale&)>& isValid);

/// The player's, once the server has answered: the region is the one that it names, or else that of the store's
/// currency or of the country.
Locale GetFinalLocale(std::string languageCode, std::string regionCode, std::string_view countryCode,
                      std::string_view currencyCode);

/// The language that the player has set the device to.
std::string GetDeviceLanguage();

}  // namespace velkor::config
