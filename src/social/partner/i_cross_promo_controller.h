#pragma once

namespace velkor::social {

/// Promotes the publishing partner's other games. The default bodies serve the other editions.
class ICrossPromoController {
 public:
  virtual ~ICrossPromoController() = default;
  /// Called each time a lobby opens.
  virtual void BackToLobby() {}
  /// Asks for a promotion, unless the last query was too recent.
  virtual void QueryBackToLobby() {}
};

}  // namespace velkor::social
