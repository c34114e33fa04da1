/*
 * Puts plain functions in the place of the partner's native library and checks how the SDK wrapper
 * passes arguments to them and reads what they return. FakeLibrary hands out these functions by
 * name, and Pack builds the memory blocks that they return. The lists of calls and events are
 * static, because functions without captures have no other way to reach them. A test adds the
 * functions first and then calls the wrapper.
 */
#include "social/partner/sdk/native_brask_sdk.h"

#include "base/not_supported_exception.h"

#include <gmock/gmock.h>

#include <cstdint>
#include <cstring>
#include <deque>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

namespace velkor::social {
namespace {

using namespace brask;
using testing::ElementsAre;

/// The fields without padding, as the library lays them out.
template <class... Fields>
std::string Pack(Fields... fields) {
  // Pack(int32_t(5), int64_t(1)) takes 12 bytes, where a struct would usually take 16. Pointers go
  // in as addresses, so the texts behind them must live as long as the block is read.
  std::string packed;
  (packed.append(reinterpret_cast<const char*>(&fields), sizeof fields), ...);
  return packed;
}

/// Stands for the library: functions by their names, and what these were given.
struct FakeLibrary {
  // The lists outlive each test, so every new library starts by emptying them.
  FakeLibrary() { calls.clear(), events.clear(); }
  template <class Function>
  void Add(const char* name, Function function) {
    // The plus turns a lambda into a plain function pointer. This works only without captures.
    functions[name] = reinterpret_cast<void*>(+function);
  }
  // Looks names up in a map that is declared after it and so is built later; the wrapper may not
  // ask for a name during its own construction. A name that wasn't added gives null.
  NativeBraskSdk sdk{[this](const char* name) { return functions[name]; }};
  std::map<std::string, void*> functions;

  static inline std::vector<std::string> calls;
  static inline std::deque<std::string> events;
};

TEST(NativePartnerLibraryTest, ArgumentsArePackedAndTextsEndWithZero) {
  FakeLibrary library;
  library.Add("qsdk_init", [](const void* parameters, uint32_t count) -> int32_t {
    const auto* place = static_cast<const char*>(parameters);
    for (uint32_t i = 0; i < count; ++i) {
      int32_t key = 0;
      const char* value = nullptr;
      // A key of 4 bytes is followed directly by a pointer, which may therefore lie at an odd
      // address for its type. Copying the bytes avoids reading it in place.
      std::memcpy(&key, place, sizeof key);
      std::memcpy(&value, place + sizeof key, sizeof value);
      FakeLibrary::calls.push_back(std::to_string(key) + "=" + value);
      place += sizeof key + sizeof value;
    }
    // The wrapper has to turn this number into Result::Error.
    return 2;
  });
  EXPECT_EQ(library.sdk.Init({{ConfigKey::BraskAppId, "130"}, {ConfigKey::ClientVersion, "é"}}), Result::Error);

  library.Add("qsdk_messages_send_message", [](const void* message, const void* recipients, uint32_t count) -> int32_t {
    const auto* texts = static_cast<const char* const*>(message);
    // The library expects six texts where the caller below gives five. The third is null, while
    // the empty second one arrives as an empty text.
    for (int i = 0; i < 6; ++i) FakeLibrary::calls.emplace_back(texts[i] ? texts[i] : "none");
    // Returns the last recipient, so the 8 shows that the ids, their count and the result all come
    // through.
    return static_cast<const int32_t*>(recipients)[count - 1];
  });
  EXPECT_EQ(library.sdk.MessagesSendMessage({"title", "", "gift", "gift", "session"}, {7, 8}), 8);
  EXPECT_THAT(library.calls, ElementsAre("102=130", "103=é", "title", "", "none", "gift", "gift", "session"));
}

TEST(NativePartnerLibraryTest, EventsAreCopiedBeforeTheyAreFreed) {
  FakeLibrary library;
  // Polling leaves the event at the front; only freeing it makes way for the next. If the wrapper
  // forgot to free one, it would get the same event again.
  library.Add("qsdk_poll_event", []() -> const void* {
    return FakeLibrary::events.empty() ? nullptr : FakeLibrary::events.front().data();
  });
  library.Add("qsdk_free_event", [](const void* event) -> const void* {
    EXPECT_EQ(event, FakeLibrary::events.front().data());
    FakeLibrary::events.pop_front();
    return nullptr;
  });
  // Lies in memory of its own, so that it can be destroyed before the event is read.
  auto sessionKey = std::make_unique<std::string>("secret");
  // The user id of 2 to the power of 40 doesn't fit into 32 bits, so a field that is read too
  // short or at a wrong place shows up.
  std::string connected = Pack(int32_t(5), int32_t(3), int32_t(1), int64_t(1) << 40, sessionKey->c_str());
  std::string status = Pack(int32_t(6), int32_t(2), int32_t(5), int32_t(3));
  for (const auto& [type, payload] : std::vector<std::pair<int32_t, const char*>>{
           {5301, connected.data()}, {5304, status.data()}, {5001, nullptr}, {2006, connected.data()}}) {
    // Adding at the end of a deque doesn't move its elements, so the address handed out for the
    // front one stays valid.
    library.events.push_back(Pack(type, payload));
  }

  const auto connectEvent = library.sdk.PollEvent();
  // From here on the key exists only in the event's own copy.
  sessionKey.reset();
  const auto* connect = connectEvent->As<EventNetworkConnectCompleted>();
  ASSERT_TRUE(connect);
  EXPECT_EQ(connect->networkId, Network::Facebook);
  EXPECT_EQ(connect->coreUserId, int64_t(1) << 40);
  EXPECT_EQ(connect->sessionKey, "secret");
  EXPECT_EQ(library.sdk.PollEvent()->As<EventNetworkConnectionStatusUpdated>()->requestedNetwork, Network::Facebook);
  // Without a payload the event keeps its type, but there is nothing to convert it to.
  const auto withoutPayload = library.sdk.PollEvent();
  EXPECT_EQ(withoutPayload->type, EventType::AccountRequestCurrentCompleted);
  EXPECT_FALSE(withoutPayload->As<EventRequestCompleted>());
  EXPECT_TRUE(library.sdk.PollEvent()) << "an event that the game doesn't handle";
  EXPECT_FALSE(library.sdk.PollEvent());
}

TEST(NativePartnerLibraryTest, WhatTheLibraryDoesNotKnowIsAbsent) {
  FakeLibrary library;
  library.Add("qsdk_account_get_data", [](int32_t accountId) -> const void* {
    // Static, because the caller gets a pointer into this block after the function has returned.
    // The null stands for a first name that the library doesn't know, and it becomes an empty
    // text.
    static const std::string account =
        Pack(int32_t(7), int64_t(42), uint32_t(1), "Ada L", static_cast<const char*>(nullptr), "L");
    return accountId == 7 ? account.data() : nullptr;
  });
  // An empty text and a missing one have to stay apart: the first gives "", the second nullopt.
  library.Add("qsdk_service_get_message_text",
              [](uint32_t, const char* key) -> const char* { return std::string(key) == "TITLE" ? "" : nullptr; });
  // Answers 2 rather than 1, so the wrapper must take more than just 1 as a yes.
  library.Add("qsdk_facebook_has_permission", [](int32_t permission) -> int32_t { return permission == 100 ? 2 : 0; });
  const std::optional<AccountData> account = library.sdk.AccountGetData(7);
  ASSERT_TRUE(account);
  EXPECT_EQ(account->coreUserId, 42);
  EXPECT_EQ(account->displayName + "," + account->firstName + "," + account->lastName, "Ada L,,L");
  EXPECT_FALSE(library.sdk.AccountGetData(8));
  EXPECT_EQ(library.sdk.ServiceGetMessageText(1, "TITLE"), "");
  EXPECT_EQ(library.sdk.ServiceGetMessageText(1, "MESSAGE"), std::nullopt);
  EXPECT_TRUE(library.sdk.FacebookHasPermission(FacebookPermission::ReadFriends));
  // No function was added for this call, so the lookup gives null and the wrapper throws instead
  // of calling it.
  EXPECT_THROW(library.sdk.Update(), NotSupportedException);
}

}  // namespace
}  // namespace velkor::social
