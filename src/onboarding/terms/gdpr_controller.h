#pragma once

#include "base/reflect/inject.h"
#include "onboarding/terms/i_gdpr_controller.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::analytics {
struct BIEvent;
}
namespace velkor::sequencer {
class EventAction;
enum class EventActionPreset : int32_t;
}  // namespace velkor::sequencer

namespace velkor::onboarding {

/// Shows the terms dialog when the version in the document "GdprVersion" hasn't been accepted: by the account of a
/// player who is signed in, by anybody on this device for a guest. The player accepts with the button whose action
/// closes the dialog; after any other end the next start asks again.
class GdprController final : public IGdprController {
 public:
  INJECT(GdprController(Services& services)) : services_(services) {}

  Task<> CoVerifyLatestTermsAccepted() override;
  /// Throws unless a check is running.
  const std::string& GetTermsOfServiceVersion() const;
  /// For the dialog's links.
  void OpenPage(sequencer::EventActionPreset page) const;

 private:
  std::string GetAcceptedVersion() const;
  /// Whether the player has accepted.
  Task<bool> CoShowBlocker(sequencer::EventAction action);
  /// Waits a few seconds at most; the event stays queued.
  Task<> CoLogAcknowledged(const analytics::BIEvent& event);

  Services& services_;
  std::optional<std::string> termsOfServiceVersion_;
};

}  // namespace velkor::onboarding
