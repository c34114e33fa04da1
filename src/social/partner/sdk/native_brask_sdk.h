/*
 * Implements the BraskSdk interface on top of C functions that are found by name, through one
 * lookup that the constructor takes and the object keeps. The methods cover the app's lifecycle,
 * then network, accounts, messages, service messages, push, store and tracking. A request hands
 * back only a number, so its outcome has to be collected later: Update runs, PollEvent delivers
 * the events, and the getters then read the data that an event announced. Init belongs before the
 * requests, and Term comes last, after OnAppTerminate.
 */
#pragma once

#include "social/partner/sdk/brask_sdk.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::social {

/// The publishing partner's own library, through its C functions. A function that the installed version lacks throws
/// `NotSupportedException` when it is called.
class NativeBraskSdk final : public BraskSdk {
 public:
  /// Looks up a function by its name; null when there is none.
  using FindFunction = std::function<void*(const char* name)>;
  // Taking the lookup rather than a library lets something other than TryLoad supply the
  // functions, such as a table of fakes in a test. The lookup and whatever it captures must stay
  // usable for as long as this object, which keeps it in find_.
  explicit NativeBraskSdk(FindFunction find) : find_(std::move(find)) {}
  /// Null where "libbrask-sdk.so" isn't installed.
  static std::unique_ptr<BraskSdk> TryLoad();

  void SetLogLevel(brask::LogLevel level) override;
  brask::Result Init(const std::vector<brask::InitParameter>& parameters) override;
  void OnAppStart() override;
  void OnAppPause() override;
  void OnAppResume() override;
  void OnAppTerminate() override;
  void Term() override;
  void Update() override;
  // Empty once no event is left, so callers loop until then after an Update: with two events
  // waiting, the third call ends the loop.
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
  // Being optional, the result has to be checked before use, even for the id that
  // AccountGetCurrent has just returned.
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
  // The optional keeps a key without a text apart from one whose text is empty, which the plain
  // string of MessagesGetMessageData can't do. A string_view needn't end in a null character, so
  // the key must be copied before a C function can read it as a string.
  std::optional<std::string> ServiceGetMessageText(uint32_t messageId, std::string_view key) const override;
  std::optional<brask::ServiceResource> ServiceGetMessageResource(uint32_t messageId,
                                                                  std::string_view key) const override;
  void ServiceMessageDisplayed(uint32_t messageId, bool isIconTouch, bool success) override;
  void ServiceExecuteMessageAction(uint32_t messageId, std::string_view actionKey) override;

  bool NotificationsIsPushSupported() const override;
  bool NotificationsIsPushEnabled() const override;
  void NotificationsEnableForPush() override;

  int32_t StoreRequestProductData() override;
  std::string StoreGetProductData() const override;
  void StorePurchase(uint32_t productId, const std::string& userData) override;
  std::string StoreGetPurchasedProductData(uint32_t productId) const override;
  void StoreCommitPurchase(const std::string& transactionId) override;

  void TrackingTrackEvent(const std::string& json) override;
  std::string TrackingGetInstallId() const override;
  int64_t TrackingGetCoreUserId() const override;

 private:
  // The return type can't be deduced, so callers name it unless it is void; the argument types
  // follow from the values passed. A void* carries no signature, so the compiler can't compare
  // these types with the function's own: an int passed for an int64_t parameter still compiles,
  // and needs a cast at the call.
  template <class Returned = void, class... Arguments>
  Returned Call(const char* function, Arguments... arguments) const;

  FindFunction find_;
};

}  // namespace velkor::social
