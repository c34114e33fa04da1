/*
 * Reads the partner settings from a JSON resource and turns them into the pairs of key and text
 * that BraskSdk::Init takes. The Describe functions tie each member to its JSON name, the outer
 * one handing the groups on to the others. The certificate bundle is written to disk separately,
 * and its path is an argument of GetInitParameters, so that has to happen first.
 */
#include "social/partner/sdk/brask_sdk_settings.h"

#include "base/files.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "engine/draw/screen.h"
#include "engine/resources.h"
#include "framework/app_version.h"

namespace velkor::social {

// The quoted names are the keys in the resource; changing one cuts the member off from the
// existing data.
static void Describe(Fields& f, BraskSdkSettings::Brask& b) {
  f("orrimundServerUrl", b.orrimundServerUrl)("serverUrl", b.serverUrl)("braskAppId", b.braskAppId);
  f("serverSupportsSsl", b.serverSupportsSsl);
}
static void Describe(Fields& f, BraskSdkSettings::Store& s) {
  f("useStore", s.useStore)("useTestTransactions", s.useTestTransactions);
}
static void Describe(Fields& f, BraskSdkSettings::Google& g) {
  f("publicKey", g.publicKey)("gcmSenderId", g.gcmSenderId);
}
static void Describe(Fields& f, BraskSdkSettings::Facebook& b) {
  f("support", b.support)("appId", b.appId)("displayName", b.displayName);
  f("developmentAccessToken", b.developmentAccessToken)("useMetagraph", b.useMetagraph);
}
static void Describe(Fields& f, BraskSdkSettings& s) {
  f("brask", s.brask)("store", s.store)("google", s.google)("facebook", s.facebook);
  f("serviceBuildVariation", s.serviceBuildVariation)("logLevel", s.logLevel);
  f("notificationEnabled", s.notificationEnabled)("richPushNotificationEnabled", s.richPushNotificationEnabled);
}

BraskSdkSettings::BraskSdkSettings(Resources& resources) {
  // The members already hold their defaults when this body runs, so a missing resource leaves, for
  // example, useStore true and logLevel at Error.
  if (const auto text = resources.Load<TextAsset>("BraskSDKSettings")) ReadInto(Json::Parse(text->text), *this);
}

// Not every setting becomes a parameter: logLevel and gcmSenderId, for instance, aren't passed on
// here.
std::vector<brask::InitParameter> BraskSdkSettings::GetInitParameters(const Screen& screen,
                                                                      const std::string& sslPemFilePath) const {
  using enum brask::ConfigKey;
  // fmt::to_string writes a bool as "true" or "false", where std::to_string would write "1" or
  // "0".
  std::vector<brask::InitParameter> parameters{{OrrimundServerUrl, brask.orrimundServerUrl},
                                               {ServerUrl, brask.serverUrl},
                                               {ScreenWidth, std::to_string(screen.width)},
                                               {ScreenHeight, std::to_string(screen.height)},
                                               {BraskAppId, brask.braskAppId},
                                               {ClientVersion, kAppVersion},
                                               {SslPemFilePath, sslPemFilePath},
                                               {ServerSupportsSsl, fmt::to_string(brask.serverSupportsSsl)},
                                               {UseStore, fmt::to_string(store.useStore)},
                                               {UseTestTransactions, fmt::to_string(store.useTestTransactions)},
                                               {GooglePlayPublicKey, google.publicKey},
                                               {UseMetagraph, fmt::to_string(facebook.useMetagraph)},
                                               {FacebookAppId, facebook.appId}};
  // Left out altogether when empty, while the other texts are passed even if they are empty.
  if (!facebook.developmentAccessToken.empty()) {
    parameters.push_back({FacebookDevelopmentAccessToken, facebook.developmentAccessToken});
  }
  // Goes out by name, so QA is sent as "QA" and not as 1.
  parameters.push_back({ServiceBuildVariation, std::string(EnumName(serviceBuildVariation))});
  parameters.push_back({NotificationEnabled, fmt::to_string(notificationEnabled)});
  return parameters;
}

std::string GetSslPemFilePath(Resources& resources, const std::filesystem::path& folder, const std::string& certName) {
  const std::optional<std::string> bundle = resources.Read(certName, {""});
  // The comma runs the log call first and then returns the empty path. A missing bundle and an
  // empty one end alike.
  if (!bundle || bundle->empty()) return QvLog::Log("Empty cert"), "";
  const std::filesystem::path file = folder / certName;
  try {
    // Compares before writing, so an unchanged bundle isn't written again. A file that doesn't
    // exist yet differs from the bundle and is created.
    if (ReadFile(file) != bundle) WriteFile(file, *bundle);
  } catch (const std::system_error& error) {
    return QvLog::LogError("The certificate bundle can't be written: {}", error.what()), "";
  }
  return file.string();
}

}  // namespace velkor::social
