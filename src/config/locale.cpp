/*
 * Settles which language and region the player gets, from the server's answer, the store's
 * currency, the country and the device's own setting. GetLocaleWithFallback then looks for the
 * nearest pair that the caller's test accepts.
 */
#include "config/locale.h"

#include "base/text/text.h"
#include "engine/device/device_info.h"

namespace velkor::config {
namespace {

std::string_view RegionOfCurrency(std::string_view currencyCode) {
  // The names under which regions publish, some of which are those of languages.
  constexpr std::pair<std::string_view, std::string_view> kRegions[] = {
      {"TWD", "tw"}, {"HKD", "hk"}, {"SGD", "sg"}, {"MYR", "my"}, {"RMB", "cn"}, {"CNY", "cn"},
      {"VND", "vi"}, {"THB", "th"}, {"PHP", "ph"}, {"KRW", "ko"}, {"JPY", "ja"}, {"AUD", "au"}};
  const auto* region = std::ranges::find(kRegions, currencyCode, [](auto& row) { return row.first; });
  // Empty for a currency outside the table, which sends GetFinalLocale on to the country.
  return region == std::end(kRegions) ? std::string_view() : region->second;
}

}  // namespace

std::optional<Locale> GetLocaleWithFallback(const Locale& wanted, const std::function<bool(const Locale&)>& isValid) {
  const std::string language(kDefaultLanguage), region(kDefaultRegion);
  // For "de" and "tw" the order is de/tw, de/default, en/tw, en/default. The language is given up
  // only after the region.
  for (const Locale& locale :
       {wanted, {wanted.languageCode, region}, {language, wanted.regionCode}, {language, region}})
    if (isValid(locale)) return locale;
  return std::nullopt;
}

Locale GetFinalLocale(std::string languageCode, std::string regionCode, std::string_view countryCode,
                      std::string_view currencyCode) {
  // Without a region, "TWD" gives "tw". "EUR" isn't in the table, so there the country "DE" gives
  // "de". If all three are empty, the region stays empty.
  if (regionCode.empty()) regionCode = RegionOfCurrency(currencyCode);
  if (regionCode.empty()) regionCode = InLowerCase(std::string(countryCode));
  return {std::move(languageCode), std::move(regionCode)};
}

std::string GetDeviceLanguage() {
  const DeviceLanguage device = DeviceLanguage::Read();
  if (device.language.empty()) return std::string(kDefaultLanguage);
  if (device.language != "zh") return device.language;
  // "zh" alone doesn't tell the script, so the country decides. Any other country, or none, gives
  // the simplified one.
  const bool isTraditional = device.country == "TW" || device.country == "HK" || device.country == "MO";
  return isTraditional ? "zh-Hant" : "zh-Hans";
}

}  // namespace velkor::config
