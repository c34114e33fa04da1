/*
 * Reads the settings of the event services from JSON text resources while they are constructed,
 * and tells whether a service has enough of them to be used. A resource that can't be loaded
 * leaves the members empty, and IsValid() is then false.
 */
#include "analytics/backends/settings.h"

#include "base/reflect/fields.h"
#include "engine/resources.h"

namespace velkor::analytics {

namespace {

template <class T>
void Load(Resources& resources, std::string_view name, T& settings) {
  if (const Shared<TextAsset> text = resources.Load<TextAsset>(name)) ReadInto(Json::Parse(text->text), settings);
}

bool IsSet(const std::string& value) { return !value.empty() && value != "0"; }

}  // namespace

static void Describe(Fields& f, AWSSettings& s) { f("Url", s.url)("AppStreamName", s.appStreamName); }

static void Describe(Fields& f, AdjustSettings& s) { f("Url", s.url)("AppToken", s.appToken)("Tokens", s.tokens); }

static void Describe(Fields& f, OtherLevelsSettings& s) { f("Url", s.url)("AppKey", s.appKey); }

AWSSettings::AWSSettings(Resources& resources) { Load(resources, "AWSSettings", *this); }

bool AWSSettings::IsValid() const { return IsSet(url) && IsSet(appStreamName); }

AdjustSettings::AdjustSettings(Resources& resources) { Load(resources, "AdjustSettings", *this); }

// The event tokens play no part here: without them the settings are still valid, and TokenOf()
// answers with an empty text.
bool AdjustSettings::IsValid() const { return IsSet(url) && IsSet(appToken); }

std::string AdjustSettings::TokenOf(AdjustToken event) const {
  // The key is the enumerator's name, so FirstSpin is looked up as "FirstSpin". An absent, empty
  // or "0" token gives an empty text.
  const std::string* token = tokens.Find(EnumName(event));
  return token && IsSet(*token) ? *token : std::string();
}

OtherLevelsSettings::OtherLevelsSettings(Resources& resources) { Load(resources, "OtherLevelsSettings", *this); }

bool OtherLevelsSettings::IsValid() const { return IsSet(url) && IsSet(appKey); }

}  // namespace velkor::analytics
