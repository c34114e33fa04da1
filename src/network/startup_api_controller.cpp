/*
 * Fetches the player's state with a single GET and has the processor apply it. `CoStartup`
 * succeeds only when both the request and the processing do, and reports the outcome to the
 * analytics either way. The query is built from the start-up locale and the device's clock, the
 * headers from the device profile.
 */
#include "network/startup_api_controller.h"

#include "base/time/device_clock.h"
#include "network/account/device_profile.h"
#include "network/i_startup_locale.h"
#include "network/i_startup_response_processor.h"
#include "network/network_events.h"

namespace velkor::network {

StartupApiController::StartupApiController(ApiDependencies& api, const DeviceProfile& device,
                                           const IStartupLocale& locale, IStartupResponseProcessor& processor,
                                           const DeviceClock& clock, NetworkEvents& reports)
    : ApiController(api, api.endPoints.initial),
      device_(device),
      locale_(locale),
      processor_(processor),
      clock_(clock),
      reports_(reports) {}

Task<bool> StartupApiController::CoStartup(CallKind kind) {
  // Reports a request that failed. Without a status both texts stay empty, so the body is sent
  // only together with its code.
  const auto onFailure = [this](const Transaction& failed) {
    const std::optional<int> status = failed.ErrorCode();
    reports_.reportSignal.Dispatch(
        NetworkEvent::StartupInfoFailure,
        {.errorString = status ? failed.reply.body : "", .errorCode = status ? std::to_string(*status) : ""});
    return true;
  };
  // Read before the request leaves, so that it stands for the balances from before the call, even
  // if they change while the reply is under way.
  const uint32_t balancesVersion = Api().common.BalancesVersion();
  // The request is made by a function, so locale, clock and headers are read when `Send` asks for
  // it.
  ApiReply<HttpReply> reply = co_await Send<HttpReply>(
      kind, [this] { return MakeRequest(); }, {.recovery = RecoveryStrategy::NoRecovery, .onFailure = onFailure});
  if (!reply) co_return false;
  // Any outcome but `Finished` counts as a failure. `onFailure` covers the request alone, so an
  // unusable reply needs its own report, and the balances version isn't noted for it.
  if (co_await processor_.ProcessStartupInfo(std::move(reply->body), reply.requestTime) != TaskOutcome::Finished) {
    reports_.reportSignal.Dispatch(NetworkEvent::StartupInfoFailure, {.errorString = "The reply can't be used."});
    co_return false;
  }
  Api().common.NoteBalances(balancesVersion);
  reports_.reportSignal.Dispatch(NetworkEvent::StartupInfoSuccess, {});
  co_return true;
}

/// GET initial/?language_code=en&utcoffset=02%3A00%3A00
Request StartupApiController::MakeRequest() const {
  const auto [language, region] = locale_.GetStartupLocale();
  std::string query = "?language_code=" + EscapeUri(language);
  if (!region.empty()) query += "&region_code=" + EscapeUri(region);
  std::string offset = EscapeUri(ToText(clock_.UtcNow().LocalOffset()));
  // `EscapeUri` may leave a minus as it is, since URIs allow it unescaped; here it is escaped by
  // hand. "-05:00:00" becomes "-05%3A00%3A00" and then "%2D05%3A00%3A00".
  if (offset.starts_with('-')) offset.replace(0, 1, "%2D");
  return Request::Get(GetPath("") + query + "&utcoffset=" + offset, device_.GetHeaders());
}

}  // namespace velkor::network
