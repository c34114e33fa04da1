/*
 * Takes a card from the download of its own art to that of its game, and shows each state in its
 * labels, icon, progress bar and button. Refresh works out the state anew unless a download is
 * being watched: CheckCardReady sees to the card's bundles and art, then ConfigureAvailability
 * looks at availability, lock and game bundles. The two monitor tasks show progress, await the
 * result and lead back to Refresh or to the failed state.
 */
#include "lobby/menu_cards/progress_card.h"

#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "player/content_unlock_cheat.h"
#include "player/unlockables_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/progress_bar_controller.h"
#include "ui/widgets/swappable_game_object.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

using config::AssetBundleLoadPriority;
using config::IAssetBundleLoader;
using enum ProgressCard::Status;

namespace {

constexpr double kBundleLoadTime = 30;  // seconds for the card's own art

void ShowKey(GameObject* label, std::string_view key) {
  ui::ShowPart(label, !key.empty());
  if (!key.empty()) ui::SetLabelKey(label, key);
}

Task<> CoDownloadInto(IAssetBundleLoader& loader, std::vector<std::string> bundles, config::BundleOptions options,
                      bool& isSuccess) {
  isSuccess = co_await loader.CoDownloadBundles(std::move(bundles), std::move(options));
}

}  // namespace

void ProgressCard::OnCreated() {
  MenuCardV2::OnCreated();
  Keep(services_.Get<player::ContentUnlockCheat>().Changed().AddListener([this] { Refresh(); }));
  // Init may have run already, and its state must not be overwritten.
  if (!isInitialized_) Configure(INITIALIZED, {});
}

/// Its tasks end while it is inactive.
void ProgressCard::OnEnabled() { Refresh(); }

void ProgressCard::Init(const LobbyCard& lobbyCard) {
  // Tasks of the earlier entry must end first, or they would set the art flags and status of the
  // new one. A download still being watched would also make the Refresh below do nothing.
  StopTasks();
  config_ = lobbyCard;
  isInitialized_ = true;
  isPrepared_ = hasArt_ = downloadWhenCardReady_ = false;
  Refresh();
}

bool ProgressCard::IsClickable() const {
  return status_ == CARD_DOWNLOAD_REQUIRED || status_ == GAME_DOWNLOAD_REQUIRED || status_ == READY;
}

bool ProgressCard::IsLaunchable() {
  // The status may be out of date, for instance when the game's bundles have been cached since it
  // was set.
  Refresh();
  return status_ == READY;
}

void ProgressCard::Refresh() {
  // An inactive card is skipped because its tasks would end; OnEnabled catches up later.
  if (isInitialized_ && !downloading_.IsRunning() && Object().IsActiveInHierarchy()) ConfigureAvailability();
}

void ProgressCard::DownloadIfRequired() {
  Refresh();
  // A tap while the card's own art is loading is remembered, and CoMonitorCardDownload acts on it
  // once the art is there. In any other status an earlier wish is dropped.
  downloadWhenCardReady_ = status_ == CARD_DOWNLOADING;
  if (status_ == GAME_DOWNLOAD_REQUIRED) downloading_ = StartTask(CoMonitorDownloads());
}

void ProgressCard::ConfigureAvailability() {
  // On false a download or a failure determines the look, and the code below must not overwrite
  // it.
  if (!CheckCardReady()) return;
  if (config_.availability == CardAvailability::NEW) ui::ShowPart(Part("Top/Plague"), true);
  if (config_.availability == CardAvailability::COMING_SOON) return Configure(COMING_SOON, {});
  if (CheckIsLocked()) {
    const int level = services_.Get<player::UnlockablesManager>().GetUnlockLevelForGameOrMetaFeature(config_.gameName);
    ui::SetLabelText(Part("Bottom/SnipeIcon/VipPlaque/Level"),
                     services_.Get<config::Localizer>().GetFormattedNumber(level));
    return Configure(LOCKED, {"META/GAMES_CARD_GAME", "META/GAMES_CARD_LOCKED", "Locked"});
  }
  auto& loader = services_.Get<IAssetBundleLoader>();
  // With no bundles to download, all_of is true and the card is READY at once.
  if (std::ranges::all_of(GetDownloadBundles(), [&](const std::string& id) { return loader.IsBundleCached(id); })) {
    Configure(READY, {"META/GAMES_CARD_GAME", "META/GAMES_CARD_READY", "Play", "META/GAMES_CARD_PLAY"});
  } else {
    Configure(GAME_DOWNLOAD_REQUIRED,
              {"META/GAMES_CARD_GAME_AVA", "META/GAMES_CARD_DL_NOW", "Load", "META/GAMES_CARD_LOAD"});
  }
}

bool ProgressCard::CheckCardReady() {
  // Art that is still being built counts as ready, so the game's state can show meanwhile and a
  // further Refresh doesn't start a second build. After a failed build both are false, and the
  // build is tried again.
  if (hasArt_ || preparing_.IsRunning()) return true;
  auto& loader = services_.Get<IAssetBundleLoader>();
  const std::vector<std::string> bundles = GetCardBundles();
  const config::BundleOptions options{.priority = AssetBundleLoadPriority::GameCardDownload, .bypassLoadQueue = true};
  if (loader.DownloadBundlesIfRequired(bundles, options)) {
    downloading_ = StartTask(CoMonitorCardDownload());
    return false;
  }
  // Nothing had to be downloaded, yet the bundles aren't loaded: this counts as a failure.
  if (!loader.AreBundlesLoaded(bundles)) {
    ConfigureDownloadFailed();
    return false;
  }
  preparing_ = StartTask(CoPrepare());
  return true;
}

Task<> ProgressCard::CoPrepare() {
  hasArt_ = co_await CoBuildArt();
  // Set even when the art failed, so that nobody waits for this card forever.
  isPrepared_ = true;
}

Task<> ProgressCard::CoMonitorCardDownload() {
  Configure(CARD_DOWNLOADING, {.icon = "Load", .text = "META/GAMES_CARD_LOAD"});
  const bool isSuccess = co_await CoDownload(GetCardBundles(), true);
  // This task is itself the one being watched. Unless the handle is cleared first, Refresh would
  // take the download as still running and return.
  downloading_ = {};
  if (!isSuccess) co_return ConfigureDownloadFailed();
  std::exchange(downloadWhenCardReady_, false) ? DownloadIfRequired() : Refresh();
}

Task<> ProgressCard::CoMonitorDownloads() {
  Configure(GAME_DOWNLOADING, {.icon = "Disabled", .text = "META/GAMES_CARD_PLAY"});
  const bool isSuccess = co_await CoDownload(GetDownloadBundles(), false);
  downloading_ = {};
  isSuccess ? Refresh() : ConfigureDownloadFailed();
}

Task<bool> ProgressCard::CoDownload(std::vector<std::string> bundles, bool isCardArt) {
  // The download goes on when the card is destroyed.
  const auto onProgress = [card = Ref(*this)](int percent) {
    if (card) card->ConfigureProgressMeter(percent);
  };
  const config::BundleOptions options{
      .priority = isCardArt ? AssetBundleLoadPriority::GameCardDownload : AssetBundleLoadPriority::GameDownload,
      .loadAfterDownload = isCardArt,
      .bypassLoadQueue = true,
      .onProgress = onProgress};
  // Declared before the scope, so it outlives it: the task started below writes its result here by
  // reference.
  bool isSuccess = false;
  TaskScope scope(services_.Get<CoroutineRunner>());
  const TaskHandle download =
      scope.Start(CoDownloadInto(services_.Get<IAssetBundleLoader>(), std::move(bundles), options, isSuccess));
  const FrameClock& clock = GetScene().Clock();
  const double limit = clock.UnscaledTime() + kBundleLoadTime;
  // Even an immediate result waits a frame, so the caller has stored the task in `downloading_`
  // before the monitor clears it.
  co_await NextFrame();
  // Only card art has a time limit: started at second 100, it gives up at 130 and reports failure.
  // A game may take as long as it needs.
  co_await Until([&] { return !download.IsRunning() || (isCardArt && clock.UnscaledTime() >= limit); });
  co_return isSuccess;
}

/// A tap tries again.
void ProgressCard::ConfigureDownloadFailed() {
  isPrepared_ = true;
  downloadWhenCardReady_ = false;
  // Also used when the game's download failed. The tap then goes through Refresh, which finds the
  // art built and the game missing, so DownloadIfRequired starts the game's download in the same
  // tap.
  Configure(CARD_DOWNLOAD_REQUIRED,
            {"META/GAMES_CARD_LOAD_FAILED", "META/GAMES_CARD_TRY_AGAIN", "Failed", "META/GAMES_CARD_LOAD"});
}

// Each call sets the whole look: an empty field of the snipe hides its part, so nothing of the
// previous state remains.
void ProgressCard::Configure(Status status, const Snipe& snipe) {
  status_ = status;
  SetLocked(status == LOCKED);
  ShowKey(Part("Bottom/Header"), snipe.header);
  ShowKey(Part("Bottom/Status"), snipe.status);
  ShowKey(Part("Bottom/SnipeIcon/Text"), snipe.text);
  ui::ShowPart(Part("Bottom/SnipeIcon/VipPlaque"), status == LOCKED);
  ui::ShowPart(Part("Bottom/SnipeIcon/Static"), !snipe.icon.empty());
  ui::ShowPart(Part("Bottom/SnipeIcon/Dynamic"), !snipe.icon.empty());
  auto* icons = ui::FindComponent<ui::SwappableGameObject>(Object(), "Bottom/SnipeIcon/Dynamic");
  if (icons && !snipe.icon.empty()) icons->SwapTo(std::string(snipe.icon));

  const bool isDownloading = status == CARD_DOWNLOADING || status == GAME_DOWNLOADING;
  ui::ShowPart(Part("Bottom/ProgressPanel"), isDownloading);
  if (isDownloading) {
    ShowKey(Part("Bottom/ProgressPanel/StatusText"), "META/GAMES_CARD_DOWNLOADING");
    ConfigureProgressMeter(0);
  }
  // IsClickable reads `status_`, which therefore has to be set by now. HomeCardV2 overrides it and
  // so keeps its button enabled in every state.
  if (auto* button = GetComponent<ui::BaseButton>()) button->SetButtonEnabled(IsClickable());
}

void ProgressCard::ConfigureProgressMeter(int percent) {
  ui::SetLabelText(Part("Bottom/ProgressPanel/ProgressText"), fmt::format("{}%", percent));
  auto* bar = ui::FindComponent<ui::ProgressBarController>(Object(), "Bottom/ProgressPanel/ProgressBar");
  // The cast comes before the division: 45 gives 0.45, where whole numbers would give 0.
  if (bar) bar->SetProgressMeter(static_cast<float>(percent) / 100);
}

}  // namespace velkor::lobby
