#pragma once

#include "social/partner/sdk/brask_records.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// What the game uses of the publishing partner's library. It never calls back: a request returns an id, and its
/// outcome is an event with that id, which `BraskSdkEventPoller` fetches.
class BraskSdk {
 public:
  virtual ~BraskSdk() = default;

  // Life cycle and events.
  virtual void SetLogLevel(brask::LogLevel level) = 0;
  virtual brask::Result Init(const std::vector<brask::InitParameter>& parameters) = 0;
  virtual void OnAppStart() = 0;
  virtual void OnAppPause() = 0;
  virtual void OnAppResume() = 0;
  virtual void OnAppTerminate() = 0;
  virtual void Term() = 0;
  virtual void Update() = 0;
  virtual std::optional<BraskSdkEvent> PollEvent() = 0;

  // The connection.
  virtual int32_t NetworkConnect(brask::Network network) = 0;
  virtual void NetworkSetAutoConnectRetries(bool isEnabled) = 0;
  virtual int32_t NetworkLogout() = 0;

  // Accounts. The getters know what the requests have loaded.
  virtual int32_t AccountRequestCurrent() = 0;
  virtual int32_t AccountRequestAppFriends() = 0;
  virtual int32_t AccountRequestUsers(const std::vector<int64_t>& coreUserIds) = 0;
  virtual uint32_t AccountGetCount(brask::AccountFlag mask) const = 0;
  virtual int32_t AccountGetIdByIndex(uint32_t index, brask::AccountFlag mask) const = 0;
  virtual int32_t AccountGetCurrent() const = 0;
  virtual std::optional<brask::AccountData> AccountGetData(int32_t accountId) const = 0;
  virtual std::optional<brask::AccountData> AccountGetDataByCoreUserId(int64_t coreUserId) const = 0;
  virtual std::string AccountGetAvatarUrl(int32_t accountId) const = 0;
  virtual bool FacebookHasPermission(brask::FacebookPermission permission) const = 0;
  virtual int32_t FacebookExtendPermissions(const std::vector<brask::FacebookPermission>& permissions) = 0;

  // Messages between friends. One without recipients lets the player choose them; -1 means that it can't be sent.
  virtual int32_t MessagesRequestMessages() = 0;
  virtual uint32_t MessagesGetMessageCount(brask::MessagesType type) const = 0;
  virtual std::optional<brask::MessagesIncoming> MessagesGetMessageByIndex(uint32_t index,
                                                                           brask::MessagesType type) const = 0;
  virtual int32_t MessagesGetMessageSender(uint32_t messageId) const = 0;
  virtual std::string MessagesGetMessageType(uint32_t messageId) const = 0;
  virtual std::string MessagesGetMessageData(uint32_t messageId) const = 0;
  virtual brask::Result MessagesDeleteMessage(uint32_t messageId) = 0;
  virtual bool MessagesCanSendMessageTo(int32_t accountId) const = 0;
  virtual int32_t MessagesSendMessage(const brask::MessagesOutgoing& message,
                                      const std::vector<int32_t>& recipients) = 0;

  // The partner's own messages: cross promotion.
  virtual bool ServiceProcessQuery(uint32_t context, uint32_t placement) = 0;
  virtual std::optional<brask::ServiceMessage> ServiceGetMessage(uint32_t messageId) const = 0;
  virtual uint32_t ServiceGetSubMessageCount(uint32_t messageId) const = 0;
  virtual uint32_t ServiceGetSubMessageByIndex(uint32_t messageId, uint32_t index) const = 0;
  virtual std::optional<std::string> ServiceGetMessageText(uint32_t messageId, std::string_view key) const = 0;
  virtual std::optional<brask::ServiceResource> ServiceGetMessageResource(uint32_t messageId,
                                                                          std::string_view key) const = 0;
  virtual void ServiceMessageDisplayed(uint32_t messageId, bool isIconTouch, bool success) = 0;
  virtual void ServiceExecuteMessageAction(uint32_t messageId, std::string_view actionKey) = 0;

  // Push notifications.
  virtual bool NotificationsIsPushSupported() const = 0;
  virtual bool NotificationsIsPushEnabled() const = 0;
  virtual void NotificationsEnableForPush() = 0;

  // The store. A paid transaction is reported again at every start until it is committed.
  virtual int32_t StoreRequestProductData() = 0;
  virtual std::string StoreGetProductData() const = 0;
  virtual void StorePurchase(uint32_t productId, const std::string& userData) = 0;
  virtual std::string StoreGetPurchasedProductData(uint32_t productId) const = 0;
  virtual void StoreCommitPurchase(const std::string& transactionId) = 0;

  // Tracking.
  virtual void TrackingTrackEvent(const std::string& json) = 0;
  virtual std::string TrackingGetInstallId() const = 0;
  virtual int64_t TrackingGetCoreUserId() const = 0;
};

}  // namespace velkor::social
