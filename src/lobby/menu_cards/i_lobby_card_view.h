#pragma once

namespace velkor::lobby {

struct LobbyCard;

/// A card that shows an entry of the document "LobbyCards". It is a component of the card's object.
class ILobbyCardView {
 public:
  virtual ~ILobbyCardView() = default;

  virtual void Init(const LobbyCard& lobbyCard) = 0;
  /// Whether its art has been built, or has failed.
  virtual bool IsPrepared() const = 0;
  virtual bool IsClickable() const = 0;
  /// Brings the card up to date, and tells whether a tap starts its action.
  virtual bool IsLaunchable() = 0;
  /// Downloads what keeps it from being launchable.
  virtual void DownloadIfRequired() = 0;
  virtual void Refresh() = 0;
};

}  // namespace velkor::lobby
