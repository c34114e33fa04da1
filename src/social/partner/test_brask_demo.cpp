/*
 * Runs one BraskSdk from start to end and logs each step. The first frame picks the native library
 * or else the local one, initializes it and asks for a connection; from then on every update
 * drains the event queue into OnEvent. There a completed connection leads to a request for the
 * current account, whose completion stores the core user id. Destruction shuts the library down
 * again.
 */
#include "social/partner/test_brask_demo.h"

#include "base/log/static_logger.h"
#include "engine/device/device.h"
#include "engine/draw/drawing.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "social/partner/sdk/brask_sdk_settings.h"
#include "social/partner/sdk/local_brask_sdk.h"
#include "social/partner/sdk/native_brask_sdk.h"

namespace velkor::social {

using namespace brask;

TestBraskDemo::TestBraskDemo() = default;
TestBraskDemo::~TestBraskDemo() = default;

void TestBraskDemo::OnFirstFrame() {
  auto& device = services_.Get<Device>();
  auto& resources = services_.Get<Resources>();
  sdk_ = NativeBraskSdk::TryLoad();
  // TryLoad gives null where the library isn't installed, and the local implementation then takes
  // its place behind the same interface.
  if (!sdk_) {
    sdk_ = std::make_unique<LocalBraskSdk>(services_.Get<network::NetworkManager>(), device, services_,
                                           services_.Get<CoroutineRunner>());
  }
  Keep(device.Paused().AddListener([this] { sdk_->OnAppPause(); }));
  Keep(device.Resumed().AddListener([this] { sdk_->OnAppResume(); }));
  const std::string certificates = GetSslPemFilePath(resources, device.Folder(), "ca-bundle.crt");
  const BraskSdkSettings settings(resources);
  // A server with SSL but no certificate file would mean connecting without checking its
  // certificate. The || below then skips Init altogether and reports the same failure.
  const bool wouldSkipChecks = settings.brask.serverSupportsSsl && certificates.empty();
  if (wouldSkipChecks || sdk_->Init(settings.GetInitParameters(GetScene().System<Drawing>().GetScreen(),
                                                               certificates)) != Result::Success) {
    return QvLog::LogError("Init failed! Check error logs.");
  }
  QvLog::Log("Init success!");
  sdk_->OnAppStart();
  sdk_->NetworkSetAutoConnectRetries(true);
  sdk_->NetworkConnect(Network::Braskhold);
}

void TestBraskDemo::OnUpdate() {
  // Update goes first, so that the loop below also gets the events that it produces.
  sdk_->Update();
  while (const std::optional<BraskSdkEvent> event = sdk_->PollEvent()) OnEvent(*event);
}

void TestBraskDemo::OnEvent(const BraskSdkEvent& event) {
  QvLog::Log("We got an event: {}", static_cast<uint32_t>(event.type));
  if (event.type == EventType::NetworkConnectCompleted) {
    const auto* connect = event.As<EventNetworkConnectCompleted>();
    // As gives null when the event carries no such data, so the log line tells that case, "False",
    // from a connection that was refused, "True".
    if (!connect || connect->result != NetworkConnectResult::Success) {
      return QvLog::LogError("Connection failed, retry later (has value: {})", connect ? "True" : "False");
    }
    QvLog::Log("Connection succeeded!");
    sdk_->AccountRequestCurrent();
  } else if (event.type == EventType::AccountRequestCurrentCompleted) {
    // The event only says that the request is done; the account is read from the library. Without
    // one, coreUserId_ keeps its former value.
    const std::optional<AccountData> account = sdk_->AccountGetData(sdk_->AccountGetCurrent());
    if (!account) return;
    QvLog::Log("Current user: user id: {} core user id: {}", account->accountId, account->coreUserId);
    coreUserId_ = account->coreUserId;
  }
}

void TestBraskDemo::OnDestroyed() {
  // Null if the component goes before its first frame, as OnFirstFrame creates the library.
  if (!sdk_) return;
  sdk_->OnAppTerminate();
  sdk_->Term();
}

}  // namespace velkor::social
