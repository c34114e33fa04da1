/*
 * Puts the simulated phone in place of the native services before the client starts. The
 * constructor only stores the functions that configure and bind; they take effect when the program
 * is started. From then on, calls to the bridge, the notifications and the support desk end up in
 * the phone's records, which the helpers here and the tests read back.
 */
#include "tests/platform/simulated_phone.h"

#include "tests/support/test_context.h"

namespace velkor::platform {
namespace {

class PhoneBridge final : public NativeBridge {
 public:
  INJECT(PhoneBridge(SimulatedPhone& phone, Device& device, PlayerPrefs& prefs, ConfigManager& config))
      : NativeBridge(device, prefs, config, Logger::Get("DEFAULT")), phone_(phone) {}

  // Info is returned by reference and the version is read at each call, so a test can change
  // either while the program runs.
  const DeviceInfo& Info() const override { return phone_.info; }
  std::string OSVersion() const override { return phone_.osVersion; }
  void RequestStoreReview() override { phone_.calls.emplace_back("store review"); }
  void ShowWebView(const std::string& url) override { phone_.calls.push_back("web view " + url); }
  bool ShowShareSheet(const std::string& subject, const std::string& text) override {
    phone_.calls.push_back("share " + subject + ": " + text);
    return true;
  }

 private:
  SimulatedPhone& phone_;
};

}  // namespace

PhoneTest::PhoneTest() {
  dismissesMessages = false;
  configure = [](AppConfig& config) { config.otherlevelsEnabled = config.remoteNotifEnabled = true; };
  bind = [this](TestModule& module) {
    module.Bind<SimulatedPhone>().To(phone);
    module.Rebind<network::INativeBridge>().Bind<NativeBridge>().To<PhoneBridge>().CrossContext();
    module.Rebind<INotificationPlugin>().To(phone).CrossContext();
    module.Rebind<ISupportDesk>().To(phone).CrossContext();
    module.Rebind<analytics::IEventTracker>().To(events).CrossContext();
    // A test's own bindings come last, so they can replace those above.
    if (bindMore) bindMore(module);
  };
}

void PhoneTest::Launch() {
  StartProgram();
  // A fatal assertion needs a function that returns void, so this cannot be done in the
  // constructor.
  ASSERT_TRUE(ArriveHome());
  RunFor(3);
}

std::vector<Json> PhoneTest::Events(std::string_view name) const {
  std::vector<Json> found;
  for (const std::string& line : events.lines) {
    // The added space keeps one name from matching a longer one that begins with it. The rest of
    // the line, from that space on, is parsed as JSON.
    if (line.starts_with(std::string(name) + " ")) found.push_back(Json::Parse(line.substr(name.size())));
  }
  return found;
}

int PhoneTest::CountLogged(std::string_view text) {
  return static_cast<int>(std::ranges::count_if(
      log.Take(), [text](const LogCapture::Line& line) { return line.text.find(text) != std::string::npos; }));
}

}  // namespace velkor::platform
