#pragma once

#include "base/reflect/inject.h"
#include "onboarding/forward.h"
#include "onboarding/terms/i_gdpr_controller.h"

#include <optional>
#include <string>

namespace velkor::onboarding {

/// Shows the terms dialog when the version in the document "GdprVersion" hasn't been accepted: by the account of a
/// player who is signed in, by anybody on this device for a guest. Whoever has seen the dialog and closed it has
/// accepted, however it closes. When it can't be shown, or a restart stops the check, the next start asks again.
class GdprController final : public IGdprController {
 public:
  using Dependencies = Uses<ui::ClientConfigLoader, CoroutineRunner, sequencer::IActionRouter, ui::IDialogQueueManager,
                            analytics::IEventTracker, config::IYendraConfigLoader, PlayerPrefs,
                            sequencer::PresetEventActionLoader, network::StoredCredentials>;

  INJECT(GdprController(Dependencies services)) : services_(services) {}

  Task<> CoVerifyLatestTermsAccepted() override;
  /// Throws unless a check is running.
  const std::string& GetTermsOfServiceVersion() const;
  /// For the dialog's links.
  void OpenPage(sequencer::EventActionPreset page) const;

 private:
  std::string GetAcceptedVersion() const;
  /// Ends when no dialog is open any more. False when the player hasn't seen the terms. Throws when there is nothing to
  /// show them with.
  Task<bool> CoShowBlocker(const sequencer::EventActionConfig& config);
  /// Waits a few seconds at most; the event stays queued.
  Task<> CoLogAcknowledged(const analytics::BIEvent& event);

  Dependencies services_;
  std::optional<std::string> termsOfServiceVersion_;
};

}  // namespace velkor::onboarding
