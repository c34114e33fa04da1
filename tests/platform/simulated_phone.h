/*
 * Provides a phone made of plain data and a fixture that runs the client on it. What the client
 * asks of the phone is added to a list of calls or a map of notifications, and in the other
 * direction a test changes the phone's fields or pushes a message. The fixture owns the phone and
 * the recorded events, while the program only refers to them, which decides the order of shutdown.
 */
#pragma once

#include "engine/device/device.h"
#include "platform/native_bridge.h"
#include "platform/notifications/i_notification_plugin.h"
#include "platform/support/i_support_desk.h"
#include "tests/support/recorded_events.h"
#include "tests/support/slot_fixture.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::platform {

inline DeviceInfo MakeDeviceInfo(Platform platform, std::string model = {}, std::string operatingSystem = {}) {
  DeviceInfo info;
  info.platform = platform;
  info.model = std::move(model);
  info.operatingSystem = std::move(operatingSystem);
  return info;
}

/// A phone's native services, which record what they are asked.
struct SimulatedPhone final : INotificationPlugin, ISupportDesk {
  struct Notification {
    std::string title;
    int64_t delaySeconds;
    // Comparing by value lets a test match the scheduled notifications against a title and a
    // delay.
    bool operator==(const Notification&) const = default;
  };

  int32_t SendNotification(const std::string& title, const std::string&, int64_t delaySeconds) override {
    // The number is raised before use, so the first id is 1. Cancelling does not lower it, so a
    // cancelled id is not given out again.
    scheduled[++lastId] = {title, delaySeconds};
    return lastId;
  }
  void CancelNotification(int32_t id) override { scheduled.erase(id); }
  void CancelAllNotifications() override { scheduled.clear(); }
  void Push(const std::string& payload) { messageEvent_.Dispatch(payload); }

  void Install(HelpshiftCallback&) override { calls.emplace_back("install"); }
  void Login(const std::string&, const std::string& name) override { calls.push_back("login " + name); }
  void Logout() override { calls.emplace_back("logout"); }
  void ShowFAQs(const std::string& language, const Json& config) override {
    calls.push_back("faqs " + language);
    // The configuration is kept apart from the list of calls, so a test can look into its fields.
    // Only the latest one is held.
    faqConfig = config;
  }
  void RequestUnreadMessagesCount() override {}
  void ShowAlertToRateApp(const std::string&) override { calls.emplace_back("rate alert"); }
  void RegisterDeviceToken(const std::string& token) override { calls.push_back("token " + token); }
  void HandlePushNotification(const Json&) override { calls.emplace_back("support push"); }

  DeviceInfo info = MakeDeviceInfo(Platform::Android);
  std::string osVersion = "13";
  std::map<int32_t, Notification> scheduled;
  int32_t lastId = 0;
  std::vector<std::string> calls;
  Json faqConfig;
};

/// The whole client on a `SimulatedPhone`.
struct PhoneTest : SlotTest {
  PhoneTest();
  // The program must stop here: phone and events are destroyed before the destructor of the base
  // class runs, and the program still refers to them until then.
  ~PhoneTest() override { StopProgram(); }

  void Launch();
  /// The details of the analytics events with this group and name, such as "m/ao".
  std::vector<Json> Events(std::string_view name) const;
  /// How many lines logged since the last call contain the text.
  int CountLogged(std::string_view text);

  SimulatedPhone phone;
  analytics::RecordedEvents events;
  // Set this before the program starts, because it is read while the modules are being bound. It
  // may stay empty.
  std::function<void(TestModule&)> bindMore;
};

}  // namespace velkor::platform
