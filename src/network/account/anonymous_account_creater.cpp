/*
 * Gets the device an account by posting its ids to the server and storing the credentials that
 * come back. CreateAnonymousAccount starts one task, which repeats CoPostDeviceUser with pauses
 * and, once these are used up, shows an error dialog before it begins again. The attempts return
 * no result: the loop looks at StoredCredentials, so storing an account is what ends it.
 */
#include "network/account/anonymous_account_creater.h"

#include "base/log/log.h"
#include "network/account/device_profile.h"
#include "network/account/stored_credentials.h"
#include "network/i_network_error_handler.h"
#include "network/network_events.h"
#include "network/transport/retry_backoff.h"

namespace velkor::network {

namespace {

struct DeviceAccountCredentials {
  std::string password, qvaId;
};
void Describe(Fields& f, DeviceAccountCredentials& c) { f("Password", c.password)("QvaId", c.qvaId); }

}  // namespace

AnonymousAccountCreater::AnonymousAccountCreater(ApiDependencies& api, CoroutineRunner& runner,
                                                 const DeviceProfile& device, StoredCredentials& credentials,
                                                 INetworkErrorHandler& dialogs, NetworkEvents& events,
                                                 Named<Logger, "NETWORK"> log)
    : ApiController(api, api.endPoints.users),
      device_(device),
      credentials_(credentials),
      dialogs_(dialogs),
      events_(events),
      log_(log),
      clock_(runner.Loop().Clock()),
      tasks_(runner) {}

bool AnonymousAccountCreater::HasAnyAccount() const { return credentials_.HasAny(); }

TaskHandle AnonymousAccountCreater::CreateAnonymousAccount() {
  // Callers that come while the task runs share it. A later call starts a new one, which ends at
  // once if an account is stored.
  if (!creating_.IsRunning()) creating_ = tasks_.Start(CoCreateAnonymousAccount());
  return creating_;
}

Task<> AnonymousAccountCreater::CoCreateAnonymousAccount() {
  RetryBackoff backoff(clock_);
  while (!HasAnyAccount()) {
    co_await CoPostDeviceUser();
    // Checked before the backoff, so that a success is followed by neither a pause nor a dialog.
    if (HasAnyAccount()) break;
    if (!backoff.IsOver()) {
      co_await backoff.Pause();
      continue;
    }
    Answer<> dismissed;
    // The task waits here until the dialog gives its answer, so no request is sent while it is
    // open.
    dialogs_.ShowNetworkErrorDialog(dismissed.Giver());
    co_await dismissed;
    // A fresh backoff, because the old one is over and would bring the dialog back after a single
    // failure.
    backoff = RetryBackoff(clock_);
  }
}

Task<> AnonymousAccountCreater::CoPostDeviceUser() {
  const auto makeRequest = [this] {
    HttpHeaders headers{{"X-QVA-ID", "0"}, {"X-Game-ID", "1"}};
    headers.AddMissing(device_.GetHeaders());
    const std::string adId = device_.DeviceAdId();
    // An empty advertising id is sent as null, not as an empty string.
    return Request::Post(
        GetPath("device"),
        Json::Object({{"DeviceAdId", adId.empty() ? Json(nullptr) : Json(adId)}, {"DeviceId", device_.DeviceId()}}),
        std::move(headers));
  };
  // A lost reply is asked for again under the same id, so that the server doesn't make a second account.
  const auto isRefusal = [](const Transaction& failed) { return failed.ErrorCode().has_value(); };
  auto account = co_await Send<DeviceAccountCredentials>(
      Essential, NeverEmpty, makeRequest,
      {.recovery = RecoveryStrategy::NoRecovery, .onFailure = isRefusal, .unauthenticated = HttpHeaders()});
  // A reply that lacks either value is logged, not stored and reported as a failure, so the loop
  // tries again.
  const bool isUsable = account && !account->qvaId.empty() && !account->password.empty();
  if (account && !isUsable) log_.Error("The reply to POST {} has no QvaId or no Password.", GetPath("device"));
  if (isUsable) credentials_.StoreAnonymousCredentials(account->qvaId, account->password);
  events_.reportSignal.Dispatch(
      isUsable ? NetworkEvent::CreateDeviceAccountSuccess : NetworkEvent::CreateDeviceAccountFailure, {});
}

}  // namespace velkor::network
