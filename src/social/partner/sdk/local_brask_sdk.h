/*
 * Declares the simulated partner SDK, whose answers come from a game server on the same machine. A
 * request such as `StoreRequestProductData` returns an id at once, while a coroutine started in
 * `tasks_` calls the server, stores the reply in a member and queues an event with that id in
 * `events_`. The getters then read the stored state without waiting. So the game has to see the
 * event first and ask for the data afterwards.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/partner/sdk/brask_sdk.h"

#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace velkor::social {

/// The partner's library on desktops. The local game server simulates its services.
class LocalBraskSdk final : public BraskSdk {
 public:
  using Dependencies = Uses<ui::IAlertManager, ui::ILegacyDialogFactory, config::Localizer, Resources>;

  INJECT(LocalBraskSdk(network::NetworkManager& network, Device& device, Dependencies services,
                       CoroutineRunner& runner));

  void SetLogLevel(brask::LogLevel) override {}
  brask::Result Init(const std::vector<brask::InitParameter>& parameters) override;
  void OnAppStart() override {}
  void OnAppPause() override {}
  void OnAppResume() override;
  void OnAppTerminate() override {}
  void Term() override;
  // Empty, so no progress here depends on how often the game calls it: the work is done by the
  // coroutines in `tasks_`.
  void Update() override {}
  std::optional<BraskSdkEvent> PollEvent() override;

  int32_t NetworkConnect(brask::Network network) override;
  void NetworkSetAutoConnectRetries(bool isEnabled) override;
  int32_t NetworkLogout() override;

  int32_t AccountRequestCurrent() override;
  int32_t AccountRequestAppFriends() override;
  int32_t AccountRequestUsers(const std::vector<int64_t>& coreUserIds) override;
  uint32_t AccountGetCount(brask::AccountFlag mask) const override;
  int32_t AccountGetIdByIndex(uint32_t index, brask::AccountFlag mask) const override;
  int32_t AccountGetCurrent() const override;
  std::optional<brask::AccountData> AccountGetData(int32_t accountId) const override;
  std::optional<brask::AccountData> AccountGetDataByCoreUserId(int64_t coreUserId) const override;
  std::string AccountGetAvatarUrl(int32_t accountId) const override;
  bool FacebookHasPermission(brask::FacebookPermission permission) const override;
  int32_t FacebookExtendPermissions(const std::vector<brask::FacebookPermission>& permissions) override;

  int32_t MessagesRequestMessages() override;
  uint32_t MessagesGetMessageCount(brask::MessagesType type) const override;
  std::optional<brask::MessagesIncoming> MessagesGetMessageByIndex(uint32_t index,
                                                                   brask::MessagesType type) const override;
  int32_t MessagesGetMessageSender(uint32_t messageId) const override;
  std::string MessagesGetMessageType(uint32_t messageId) const override;
  std::string MessagesGetMessageData(uint32_t messageId) const override;
  brask::Result MessagesDeleteMessage(uint32_t messageId) override;
  bool MessagesCanSendMessageTo(int32_t accountId) const override;
  int32_t MessagesSendMessage(const brask::MessagesOutgoing& message, const std::vector<int32_t>& recipients) override;

  bool ServiceProcessQuery(uint32_t context, uint32_t placement) override;
  std::optional<brask::ServiceMessage> ServiceGetMessage(uint32_t messageId) const override;
  uint32_t ServiceGetSubMessageCount(uint32_t messageId) const override;
  uint32_t ServiceGetSubMessageByIndex(uint32_t messageId, uint32_t index) const override;
  std::optional<std::string> ServiceGetMessageText(uint32_t messageId, std::string_view key) const override;
  std::optional<brask::ServiceResource> ServiceGetMessageResource(uint32_t messageId,
                                                                  std::string_view key) const override;
  void ServiceMessageDisplayed(uint32_t messageId, bool isIconTouch, bool success) override;
  void ServiceExecuteMessageAction(uint32_t messageId, std::string_view actionKey) override;

  bool NotificationsIsPushSupported() const override;
  bool NotificationsIsPushEnabled() const override;
  void NotificationsEnableForPush() override;

  // The returned id comes back in the `StoreRequestProducts` event, whether the load succeeds or
  // fails. It also sets off the check for open transactions.
  int32_t StoreRequestProductData() override;
  std::string StoreGetProductData() const override;
  // Gives no request id: the purchase events are matched by product id and user data instead.
  void StorePurchase(uint32_t productId, const std::string& userData) override;
  std::string StoreGetPurchasedProductData(uint32_t productId) const override;
  void StoreCommitPurchase(const std::string& transactionId) override;

  void TrackingTrackEvent(const std::string& json) override;
  std::string TrackingGetInstallId() const override;
  int64_t TrackingGetCoreUserId() const override;

 private:
  // The avatar's URL is held beside the data, as the interface hands it out by a call of its own.
  struct Account {
    brask::AccountData data;
    std::string avatarUrl;
  };

  // Takes its arguments by value, like the other coroutines here: a reference could dangle once
  // the coroutine is suspended and its caller has returned. A reply that tests as false is treated
  // as a failed call, as in `CoLoadProducts`.
  Task<Json> CoCall(std::string path, Json body = Json::Object());
  /// Missing when the user has logged out meanwhile.
  Task<Json> CoCallForUser(std::string path, Json body);
  Task<> CoPost(std::string path, Json body);
  Task<> CoConnect(int32_t requestId, brask::Network network);
  // The event type, path and body are parameters, so one coroutine can serve several kinds of
  // account request.
  Task<> CoLoadAccounts(int32_t requestId, brask::EventType completed, std::string path, Json body);
  Task<> CoLoadMessages(int32_t requestId);
  Task<> CoSendMessage(int32_t requestId, Json message);
  Task<> CoQuery(uint32_t placement);
  Task<bool> CoDownloadResources(Json message);
  Task<> CoLoadProducts(int32_t requestId);
  Task<> CoPurchase(uint32_t productId, std::string userData);
  Task<> CoWatchTransactions();
  Task<> CoOpenAddress(std::string address);
  Task<> CoFetchPushes();

  /// Returns its id.
  int32_t AddAccount(const Json& person);
  uint32_t AddServiceMessage(Json message);
  Json FindMessage(uint32_t messageId) const;
  Json FindServiceMessage(uint32_t messageId) const;
  std::filesystem::path FileOf(std::string_view url) const;
  void ReportTransaction(const Json& transaction);
  void KeepLogin(std::string sessionKey);
  void Complete(brask::EventType type, int32_t requestId, bool isSuccess);

  // Held by reference and not owned, so both must outlive this object.
  network::NetworkManager& network_;
  Device& device_;
  Dependencies services_;
  std::string url_;  // empty until `Init`, and after `Term`
  // The store methods append at the back, which keeps the events in the order in which they
  // happened.
  std::deque<BraskSdkEvent> events_;
  // `StoreRequestProductData` increments it before use, so ids start at 1.
  int32_t lastRequestId_ = 0;
  int logouts_ = 0;

  brask::Network connectedNetwork_ = brask::Network::Unknown;
  int64_t coreUserId_ = 0;
  std::string sessionKey_;
  std::string keptLogin_;  // the session key of the social network's user, from one run to the next
  bool retriesConnect_ = false, isPushEnabled_ = false;
  std::vector<Account> accounts_;                    // by id, from 1
  std::unordered_map<int64_t, int32_t> accountIds_;  // by core user id
  std::vector<Json> messages_;                       // from friends
  std::set<uint32_t> deletedMessages_;
  std::vector<Json> serviceMessages_;  // by id
  // The catalogue reply as JSON text. It is empty until a load succeeds, and a later failure
  // leaves it as it was.
  std::string products_;
  // Keyed by transaction id. `ReportTransaction` enters none without an id, as there would be
  // nothing to find it by.
  std::map<std::string, brask::StoreStatus> transactions_;  // as last reported
  // `watching_` belongs to `CoWatchTransactions`. The handle is kept besides `tasks_` so that this
  // one coroutine can be stopped, or asked whether it still runs.
  TaskHandle connecting_, watching_;
  // Keep this last: members are destroyed in reverse order, so the scope goes before the members
  // above, which its coroutines use through `this`.
  TaskScope tasks_;
};

}  // namespace velkor::social
