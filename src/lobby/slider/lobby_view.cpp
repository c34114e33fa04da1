/*
 * Fills the card slider with one menu's cards and handles what a tap on them starts.
 * SetupCardConfig makes one slider entry for each element of lobbyCards_, in the same order, so a
 * card's data index is also its index in that vector; loading, paging and taps rely on this. A tap
 * that starts a game sets launchCard_, which then decides how the view closes: with the flip and a
 * music fade, or as the base class does it. GameManager's previousGameId carries the tapped card
 * over to the next lobby, which opens on its page.
 */
#include "lobby/slider/lobby_view.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "config/configs_map.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/game_manager.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/lobby_prompts.h"
#include "lobby/menu_cards/progress_card.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/sound/sound_manager.h"

#include <algorithm>
#include <cctype>

namespace velkor::lobby {

using analytics::AWSBIEventDetails;
using sequencer::EventAction;

namespace {

constexpr float kLaunchCardTransitionInterval = 0.75f;
constexpr double kMusicFadeSeconds = 2;
constexpr double kMostSecondsPerCard = 2;  // a slow download holds up the other cards no longer

bool IsHidden(const LobbyCard& card) { return card.availability == CardAvailability::HIDDEN; }

}  // namespace

void LobbyView::LoadYendraConfig(std::string menu, std::vector<LobbyCard> cards,
                                 std::optional<config::AssetData> music) {
  currentMenu_ = std::move(menu);
  lobbyCards_ = std::move(cards);
  // Hidden cards go before any entry is made from the list, so they take up no place on a page and
  // no data index.
  std::erase_if(lobbyCards_, IsHidden);
  music_ = std::move(music);
  isFirstView_ = services_.Get<sequencer::TessivarViewStateModel>().IsFirstView();
}

std::string LobbyView::GetDisplayName() const {
  std::string key = "META/HOME_CARD_" + currentMenu_;
  // "Home" gives META/HOME_CARD_HOME. The parameter is an unsigned char because std::toupper is
  // undefined for negative values other than EOF.
  std::ranges::transform(key, key.begin(), [](unsigned char c) { return std::toupper(c); });
  return key;
}

bool LobbyView::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const {
  if (type == ui::MainViewHudItemType::BACKBUTTON) return currentMenu_ != kHome;
  return CardSliderView::IsMainViewHudItemVisible(type);
}

Task<CardSliderView::CardConfigs> LobbyView::SetupCardConfig() {
  // The loading task reads lobbyCards_ by index, so it has to end before the list is replaced
  // below.
  loading_.Stop();
  // The flag is cleared before the load suspends. A change that is signalled during the load sets
  // it again and isn't lost.
  if (std::exchange(isConfigStale_, false)) {
    const LobbyCatalogue catalogue = co_await LobbyCatalogue::CoLoad(services_);
    // If the catalogue has no config, the old cards stay.
    if (catalogue.config) {
      lobbyCards_ = catalogue.GetLobbyCardsForLobbyId(currentMenu_);
      std::erase_if(lobbyCards_, IsHidden);
    }
  }
  // Pages count from 1, so 0 sets this entry apart from those that OnSliderPage logs.
  LogLobbyView(0);
  CardConfigs configs;
  configs.defaults.bundleName = LobbyBundle(services_.Get<ConfigManager>().Config());
  configs.defaults.buttonCallback = [this](GameObject& card, int dataIndex) { OnCardPressed(card, dataIndex); };
  for (const LobbyCard& card : lobbyCards_) {
    // A card without a prefab still gets an entry, with an empty asset. Skipping it would shift
    // the data indices of the cards after it.
    const config::AssetData prefab = card.prefab.value_or(config::AssetData());
    configs.entries.push_back({.bundleName = prefab.bundle, .assetPath = prefab.asset, .buttonTag = card.id});
  }
  co_return configs;
}

void LobbyView::DecorateCard(GameObject& card, const CardConfig& config) {
  // The tag has to hold exactly a std::string, as SetupCardConfig stores it; std::any_cast throws
  // for another type.
  card.SetName(std::any_cast<std::string>(config.buttonTag));
}

void LobbyView::LoadCards() {
  // The exchange uses up the id, so only the first load after a game jumps to its card. The
  // slide-in is skipped even when this menu doesn't have the card.
  if (const auto previous = std::exchange(services_.Get<GameManager>().previousGameId, std::nullopt)) {
    SkipNextSlideIn();
    if (FindCard(*previous)) GoToPageWithCardId(*previous, false);
  }
  loading_ = StartViewTask(CoSequentialLoadCards());
}

/// A games menu has many cards to download. It waits for its entry, and loads the current page and the two after it
/// first, one card at a time.
Task<> LobbyView::CoSequentialLoadCards() {
  const bool isHome = currentMenu_ == kHome;
  // Collected up front, since the loop below suspends between cards. A Ref can become null in the
  // meantime, so each is tested again before use.
  std::vector<std::pair<int, Ref<ILobbyCardView>>> cards;
  for (const Card& card : Cards()) cards.emplace_back(card.dataIndex, card.object->GetComponent<ILobbyCardView>());
  if (!isHome) {
    co_await Until([this] { return HaveCardsSlidIn(); });
    // False sorts before true. From page 2, pages 2 to 4 are 0 to 2 ahead and come first; page 1
    // (-1) and page 5 (3) come after them. Within both groups the data index decides. The order is
    // fixed here and doesn't follow later paging.
    std::ranges::sort(cards, {}, [this](const auto& card) {
      const int pagesAhead = Strip().PageOf(card.first) - GetPageNumber();
      return std::pair(pagesAhead < 0 || pagesAhead > 2, card.first);
    });
  }
  const FrameClock& clock = GetScene().Clock();
  for (const auto& [index, view] : cards) {
    if (!view) continue;
    view->Init(lobbyCards_[index]);
    // Spreads the set-up of the cards over several frames, at most one card in each.
    co_await NextFrame();
    const double limit = clock.UnscaledTime() + kMostSecondsPerCard;
    // The wait ends when the card is prepared, is gone, or has used up its time. Home doesn't wait
    // and goes on with the next card.
    if (!isHome) co_await Until([&] { return !view || view->IsPrepared() || clock.UnscaledTime() >= limit; });
  }
}

const LobbyCard* LobbyView::FindCard(std::string_view id) const {
  // A matching id anywhere in the list wins over a game name, even over that of an earlier card.
  const LobbyCard* card = FindBy(lobbyCards_, id, &LobbyCard::id);
  return card ? card : FindBy(lobbyCards_, id, &LobbyCard::gameName);
}

void LobbyView::GoToPageWithCardId(std::string_view id, bool shouldTween) {
  const LobbyCard* card = FindCard(id);
  if (!card) return QvLog::LogWarning("Could not find card id {} in this lobby.  Ignoring.", id);
  DeactivateCards();
  // FindCard returns a pointer into lobbyCards_, so its distance from the start is the data index.
  GoToPageOf(static_cast<int>(card - lobbyCards_.data()), shouldTween);
}

void LobbyView::OnSliderPage(int pageDelta, bool shouldTween) {
  // The base class turns the page first, so that the number logged below is that of the new page.
  CardSliderView::OnSliderPage(pageDelta, shouldTween);
  if (pageDelta != 0) LogLobbyView(GetPageNumber());
}

void LobbyView::LogLobbyView(int page) const {
  AWSBIEventDetails details;
  // Every menu other than Home is logged as the games lobby.
  details.lobbyName = currentMenu_ == kHome ? AWSBIEventDetails::kLobbyHome : AWSBIEventDetails::kLobbyGames;
  details.lobbyCardPageNumber = page;
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::LobbyViewed, details);
}

void LobbyView::RefreshGameCards() {
  for (const Card& card : Cards()) {
    if (auto* view = card.object->GetComponent<ILobbyCardView>()) view->Refresh();
  }
}

void LobbyView::OnViewWillAppear() {
  const Dependencies services = services_;
  if (music_) services.Get<ui::SoundManager>().QueueMusic(*music_);
  // Runs until OnViewWillDisappear clears whileShown_. The listener sets the stale flag before
  // Reload, because SetupCardConfig loads the catalogue again only when it finds that flag set.
  whileShown_ += services.Get<config::ConfigsMap>().ConfigsAndConfigKeysUnloadedSignal().AddListener(
      [this](const std::vector<std::string>&, const std::vector<config::ConfigKey>& keys) {
        if (std::ranges::find(keys, config::ConfigKeys::LobbyCards) == keys.end()) return;
        isConfigStale_ = true;
        Reload();
      });
  whileShown_ += services.Get<EventManager>().unlockedGameSignal.AddListener([this] { RefreshGameCards(); });
  services.Get<jackpots::ProgressivesMetaModel>().ProgressiveDisplayUpdate();
  if (!IsGamesMenu()) return;
  auto& hud = services.Get<ui::IMainView>();
  // The callback holds its own copy of the services instead of `this`, so it doesn't depend on the
  // view's lifetime.
  hud.SetBackButtonOverride(
      [services] { services.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Home); });
  // Lets OnViewWillDisappear cancel only an override that this view has set.
  hasBackButtonOverride_ = true;
}

void LobbyView::OnLobbyDisplayed() { prompts_ = StartViewTask(CoOnLobbyDisplayed()); }

Task<> LobbyView::CoOnLobbyDisplayed() {
  // The steps run strictly in turn: the prompts end before the strip moves to the redirected card,
  // and punch cards are offered last. OnViewWillDisappear stops the sequence wherever it is.
  co_await CoShowSliderLobbyPrompts(services_, currentMenu_ == kHome, IsGamesMenu(), isFirstView_);
  if (!cardIdRedirection_.empty()) GoToPageWithCardId(cardIdRedirection_, true);
  co_await CoOfferNewPunchCards(services_);
}

void LobbyView::OnCardPressed(GameObject& card, int dataIndex) {
  const LobbyCard& config = lobbyCards_[dataIndex];
  if (!config.action) return;
  auto* view = card.GetComponent<ILobbyCardView>();
  // A tap on a card that can't be launched yet asks for its download instead of starting the
  // action.
  if (view && !view->IsLaunchable()) return view->DownloadIfRequired();

  const Dependencies services = services_;
  EventAction action = services.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*config.action);
  if (action.system == sequencer::EventActionSystem::Game) {
    // Only games mark a launch card. previousGameId is set already at the tap, for LoadCards to
    // find after the game; CoStartAction takes it back if the lobby stays open.
    launchCard_ = card;
    auto& games = services.Get<GameManager>();
    games.gameId = games.previousGameId = config.id;
  }
  AWSBIEventDetails details;
  details.progressiveGameId =
      services.Get<jackpots::ProgressivesMetaModel>().GetProgressiveIdForVelkorGame(config.gameName);
  details.lobbyCardPageNumber = GetPageNumber();
  // Counts from 1 within a page: index 7 with 3 columns gives 7 % 3 + 1 = 2.
  details.lobbyCardPosition = dataIndex % Strip().columnsPerPage + 1;
  details.eventTriggeringAgent = "card";
  action.triggeringContext = std::make_shared<analytics::EventActionContext>(std::move(details));
  if (const EventAction* current = services.Get<ui::IMainController>().GetCurrentAction()) {
    action = action.WithOrigin(*current);
  }
  if (config.tapSound) services.Get<ui::SoundManager>().PlaySoundEffect(*config.tapSound);
  StartViewTask(CoStartAction(std::move(action)));
}

/// An action that opens only a dialog, or is refused, leaves the lobby usable.
Task<> LobbyView::CoStartAction(EventAction action) {
  // The cards stay inactive until the action is over, and are activated again only if the view
  // isn't closing.
  DeactivateCards();
  TaskHandle started;
  try {
    started = services_.Get<sequencer::IActionRouter>().StartAction(action);
  } catch (const std::exception& error) {
    // After the log, `started` is still an empty handle, so a refused action goes through the same
    // clean-up as one that only opened a dialog.
    QvLog::LogError("The card's action {} failed: {}", action.GetLoggingName(), error.what());
  }
  co_await started;
  // A closing view must keep launchCard_ for its closing animation and previousGameId for the next
  // lobby, so the reset below is skipped.
  if (IsClosing()) co_return;
  // The lobby is still open, so no game took over. Without this reset a later, ordinary close
  // would flip the card and fade the music.
  if (std::exchange(launchCard_, nullptr)) services_.Get<GameManager>().previousGameId.reset();
  ActivateCards();
}

void LobbyView::OnViewWillDisappear() {
  whileShown_.Clear();
  prompts_.Stop();
  loading_.Stop();
  if (hasBackButtonOverride_) services_.Get<ui::IMainView>().CancelBackButtonOverride();
  if (launchCard_) services_.Get<ui::SoundManager>().FadeMusic(0, kMusicFadeSeconds);
  CardSliderView::OnViewWillDisappear();
}

TaskHandle LobbyView::PlayClosingAnimation() {
  if (!launchCard_) return CardSliderView::PlayClosingAnimation();
  // The flip is started but not returned, so closing doesn't wait for it.
  FlipLaunchCard();
  return {};
}

/// It turns once and grows towards the player while the loading screen comes.
void LobbyView::FlipLaunchCard() {
  GameObject& card = *launchCard_;
  card.SetLayerRecursively(RenderLayer::Effects);
  SetSortingLayer(card, SortingLayer::Default);
  const Vector3 position = card.Position();
  // Cards left of the centre turn the other way from those on the right.
  const float turn = position.x < 0 ? -360 : 360;
  Tween(card, Tuned(kLaunchCardTransitionInterval), Ease::SineIn)
      .MoveTo({0, position.y, position.z}, Space::World)
      .ScaleTo({2.5f, 2.5f, card.LocalScale().z})
      .Value(0.f, turn,
             [&card](float angle) {
               card.SetLocalRotation({0, angle, 0});
               auto* faces = card.GetComponent<ProgressCard>();
               // The back shows while the card faces away: at 120 degrees it is visible, at 300
               // the front is again. The absolute value covers the negative turn.
               if (faces) faces->ShowBackface(std::abs(angle) > 90 && std::abs(angle) < 270);
             })
      .Start();
}

}  // namespace velkor::lobby
