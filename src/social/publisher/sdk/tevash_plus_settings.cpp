/*
 * Reads the publisher's settings from a JSON asset and answers questions about them: whether the
 * needed ids are filled in, which server to call, what properties to hand to the plug-in, and
 * whether an address is one of the publisher's pages. The Describe overloads tie JSON names to
 * fields, and the constructor reads through them, nested parts included.
 */
#include "social/publisher/sdk/tevash_plus_settings.h"

#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "base/text/letter_case.h"
#include "engine/resources.h"

namespace velkor::social {

static void Describe(Fields& f, TevashPlusSettings::TevashPlus& t) {
  f("appId", t.appId)("appKey", t.appKey)("appSecret", t.appSecret);
}
static void Describe(Fields& f, TevashPlusSettings::Provider& p) {
  f("support", p.support)("clientId", p.clientId)("appId", p.appId)("appName", p.appName);
  f("appSecret", p.appSecret)("appKey", p.appKey);
}
// A new setting needs its name here, or the constructor won't read it.
static void Describe(Fields& f, TevashPlusSettings& s) {
  f("tevashPlus", s.tevashPlus)("google", s.google)("facebook", s.facebook)("naver", s.naver)("kakao", s.kakao);
  f("targetServer", s.targetServer)("logLevel", s.logLevel)("baseUrls", s.baseUrls)("pageHosts", s.pageHosts);
}

TevashPlusSettings::TevashPlusSettings(Resources& resources) {
  // Without the asset the fields keep their defaults. Malformed JSON throws out of the
  // constructor.
  if (const auto text = resources.Load<TextAsset>("TevashPlusSettings")) ReadInto(Json::Parse(text->text), *this);
}

bool TevashPlusSettings::IsValid() const {
  // A provider's fields count only while its support is on. With Naver on and just its app name
  // empty, the sixth entry alone is true, counting from zero.
  const std::pair<bool, std::string_view> gaps[] = {{tevashPlus.appId < 1, "TevashPlus App ID"},
                                                    {tevashPlus.appKey.empty(), "TevashPlus App Key"},
                                                    {tevashPlus.appSecret.empty(), "TevashPlus App Secret"},
                                                    {google.support && google.clientId.empty(), "Google Client ID"},
                                                    {facebook.support && facebook.appId.empty(), "Facebook App ID"},
                                                    {naver.support && naver.appId.empty(), "Naver App ID"},
                                                    {naver.support && naver.appName.empty(), "Naver App Name"},
                                                    {naver.support && naver.appSecret.empty(), "Naver App Secret"},
                                                    {kakao.support && kakao.appKey.empty(), "Kakao App Key"}};
  for (const auto& [isMissing, what] : gaps) {
    // Only the first gap in table order is logged. The comma runs the logging and then makes false
    // the result.
    if (isMissing) return QvLog::LogError("You didn't specify a {}.", what), false;
  }
  return true;
}

std::string TevashPlusSettings::GetBaseUrl() const {
  // A negative value would turn into a huge index here, so the one comparison below catches both
  // ends and gives an empty address.
  const auto index = static_cast<size_t>(targetServer);
  return index < baseUrls.size() ? baseUrls[index] : "";
}

std::string TevashPlusSettings::BuildProperties() const {
  return Json::Object({{"app_id", tevashPlus.appId},
                       {"app_key", tevashPlus.appKey},
                       {"app_secret", tevashPlus.appSecret},
                       {"target_server", static_cast<int>(targetServer)},
                       {"log_level", static_cast<int>(logLevel)},
                       {"external_platform_code", 0},
                       {"android_target_market", 0},
                       {"android_screen_orientation", 0},
                       {"android_csboard_orientation", 0}})
      .ToText();
}

bool TevashPlusSettings::IsPublisherPage(std::string_view url) const {
  constexpr std::string_view kScheme = "https://";
  // An address shorter than the scheme can't equal it and returns here, which remove_prefix relies
  // on: it must not remove more than there is.
  if (!EqualIgnoringCase(url.substr(0, kScheme.size()), kScheme)) return false;
  url.remove_prefix(kScheme.size());
  // With a user name or a port in it, this equals no host.
  const std::string_view authority = url.substr(0, url.find_first_of("/?#"));
  // The whole host has to match, apart from letter case. A subdomain of a listed host is refused
  // unless it has an entry of its own, and an empty list refuses everything.
  return std::ranges::any_of(pageHosts,
                             [authority](const std::string& host) { return EqualIgnoringCase(host, authority); });
}

}  // namespace velkor::social
