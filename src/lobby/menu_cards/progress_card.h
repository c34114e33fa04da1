#pragma once

#include "lobby/base_lobby_config.h"
#include "lobby/forward.h"
#include "lobby/menu_cards/i_lobby_card_view.h"
#include "lobby/menu_cards/menu_card.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::lobby {

/// A card that knows how far its content is from being playable. It downloads its art by itself, and its game when it
/// is asked to. "Bottom" tells the state with its children "Header", "Status", "SnipeIcon" and "ProgressPanel".
class ProgressCard : public With<MenuCardV2, player::ContentUnlockCheat, CoroutineRunner, config::IAssetBundleLoader,
                                 config::Localizer, player::UnlockablesManager>,
                     public ILobbyCardView {
 public:
  enum class Status : uint8_t {
    INITIALIZED,
    CARD_DOWNLOAD_REQUIRED,
    CARD_DOWNLOADING,
    COMING_SOON,
    LOCKED,
    GAME_DOWNLOAD_REQUIRED,
    GAME_DOWNLOADING,
    READY
  };

  Status GetStatus() const { return status_; }
  const LobbyCard& Config() const { return config_; }

  void Init(const LobbyCard& lobbyCard) override;
  bool IsPrepared() const override { return isPrepared_; }
  bool IsClickable() const override;
  bool IsLaunchable() override;
  void DownloadIfRequired() override;
  void Refresh() override;

  void OnCreated() override;
  void OnEnabled() override;

 protected:
  /// Of its own art.
  virtual std::vector<std::string> GetCardBundles() const { return {config_.cardBundle}; }
  /// Of what a tap opens.
  virtual std::vector<std::string> GetDownloadBundles() const { return {}; }
  virtual bool CheckIsLocked() const { return false; }
  /// Once its bundles are loaded. False when the art is missing.
  virtual Task<bool> CoBuildArt() = 0;

 private:
  /// Text keys, and the child of "SnipeIcon/Dynamic". What is empty is hidden.
  struct Snipe {
    std::string_view header = {}, status = {}, icon = {}, text = {};
  };

  void ConfigureAvailability();
  /// Starts the download of the art when it is missing.
  bool CheckCardReady();
  void Configure(Status status, const Snipe& snipe);
  void ConfigureDownloadFailed();
  void ConfigureProgressMeter(int percent);
  Task<bool> CoDownload(std::vector<std::string> bundles, bool isCardArt);
  Task<> CoMonitorCardDownload();
  Task<> CoMonitorDownloads();
  Task<> CoPrepare();

  LobbyCard config_;
  Status status_ = Status::INITIALIZED;
  bool isInitialized_ = false, isPrepared_ = false, hasArt_ = false, downloadWhenCardReady_ = false;
  TaskHandle downloading_, preparing_;
};

}  // namespace velkor::lobby
