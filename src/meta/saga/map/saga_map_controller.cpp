/*
 * Builds the scrolling map as a column of zone pages, places it on a chosen node, and then keeps
 * it fitted to the screen. CoOpenSagaMap does the work in order: frame, pages, total height, first
 * position, start of the pages, wait. Positions are passed around as depths, which are unscaled
 * distances down from the map's top; CentreOn alone turns them into a scroll position and records
 * the screen it used. CoFollowScreen then runs once a frame, refits the map when that screen
 * changes and reports the zone nearest the middle.
 */
#include "meta/saga/map/saga_map_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/exceptions.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/animation/tween.h"
#include "engine/draw/drawing.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/templates/templates.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "framework/source.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "meta/saga/map/saga_map_page_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

namespace velkor::meta {
namespace {

constexpr float kDesignWidth = 1920;
/// The map opens with its target that far below the middle, so that the next stop isn't under the meters.
constexpr float kRoomAbove = 110;
constexpr double kFirstVisitSeconds = 2;  // from the journey's start to the target

// A screen 960 wide gives 0.5, so a zone 1000 high takes up 500 on it.
float GetScaleRatio(const Screen& screen) { return screen.Size().x / kDesignWidth; }

template <class T>
T& RequireDeep(const GameObject& frame, std::string_view name) {
  const GameObject* object = frame.FindDeep(name);
  if (!object) throw ConfigException(fmt::format("The saga map's frame has no '{}'.", name));
  return object->Require<T>();
}

}  // namespace

Task<> SagaMapController::CoOpenSagaMap(Ref<GameObject> root) {
  const SagaMapClientConfig& map = journey_.Map().Config();
  const auto frame = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(map.mapPrefab);
  // The root is tested after the load because its object can be destroyed while the coroutine
  // waits.
  if (!frame || !root) throw ConfigException("The saga map's frame can't be loaded.");
  BuildFrame(*frame, *root);
  services_.Get<SagaLeaderboards>().Refresh();

  // The last zone comes first and lands on top. With heights of 1000 and then 2000 in the config,
  // the second zone is centred at -1000 and the first at -2500, and the content is 3000 high.
  for (const SagaMapZoneConfig& zone : std::views::reverse(map.zones)) {
    auto& page =
        SagaMapPageController::Create(services_, content_->Object(), zone, SagaMapPageContextPosition::SagaMap);
    page.onNodeClicked = [this](const SagaNode& location) { OnNodeClicked(location); };
    page.Object().SetLocalPosition({0, -contentHeight_ - zone.zoneHeight / 2, 0});
    contentHeight_ += zone.zoneHeight;
    pages_.emplace_back(page);
    co_await NextFrame();
  }
  content_->SetSize({content_->Size().x, contentHeight_});
  // GetDepthOf needs the finished pages and the full contentHeight_, so no target can be worked
  // out before the loop above has ended.
  const float target = GetDepthOf(ChooseTarget()) - kRoomAbove;
  const float start = IsFirstVisit() ? GetDepthOf(journey_.Map().GetFirstNode()) - kRoomAbove : target;
  CentreOn(start);
  // The map rests at the journey's start until a sub view reports that it is open, so the move
  // isn't spent behind the transition.
  if (start != target) {
    subscriptions_ += services_.Get<EventManager>().subViewOpenedSignal.AddOnce(
        [this, start, target](ui::ISubViewController&) { moving_ = tasks_.Start(CoMove(start, target)); });
  }
  // Pages judge by their position whether to build, so they start only after CentreOn; earlier
  // they would build elements for zones that are about to be far away.
  for (const auto& page : pages_) page->StartWorking();
  co_await CoWaitForPages();
  tasks_.Start(CoFollowScreen());

  analytics::AWSBIEventDetails details;
  details.lobbyName = analytics::AWSBIEventDetails::kLobbySaga;
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::LobbyViewed, details);
  services_.Get<SagaBILogger>().LogSagaLoadingEnd();
}

/// So that the map doesn't appear without its land.
Task<> SagaMapController::CoWaitForPages() {
  constexpr double kLongestWait = 3;  // the first visit may have to download it
  const FrameClock& clock = scene_.Clock();
  const double deadline = clock.RealTime() + kLongestWait;
  // Running out of time isn't a failure: the map then opens with pages still loading. Pages out of
  // range count as ready, so only those near the opening position are waited for.
  co_await Until([&] {
    return clock.RealTime() >= deadline ||
           std::ranges::all_of(pages_, [](const auto& page) { return !page || page->IsReady(); });
  });
}

void SagaMapController::BuildFrame(const GameObject& original, GameObject& root) {
  GameObject& frame = scene_.Instantiate(original, &root);
  frame.SetName("SagaMapFrame");
  frame.SetLocalPosition({});
  scrollView_ = RequireDeep<ScrollRectangle>(frame, "ScrollView");
  content_ = RequireDeep<AnchoredRectangle>(frame, "Content");
  subscriptions_ += scrollView_->DragBegan().AddListener([this](const Pointer&) {
    // A drag ends the first visit's move, which would otherwise keep setting the position against
    // the player's finger.
    moving_.Stop();
    // Nobody's profile card is the one to show, so all of them close.
    services_.Get<EventManager>().sagaProfileShowedSignal.Dispatch("");
  });
}

// Asking also records the visit, so a second call returns false; call it once for each opening.
bool SagaMapController::IsFirstVisit() {
  auto& prefs = services_.Get<PlayerPrefs>();
  if (prefs.GetInt(PlayerPrefsKey::firstTimeInSagaMap) != 0) return false;
  prefs.SetInt(PlayerPrefsKey::firstTimeInSagaMap, 1);
  return true;
}

// The node named by the opening action wins if the map has it; otherwise the journey's own target
// is used.
SagaNode SagaMapController::ChooseTarget() const {
  const Json named = services_.Get<ISource<sequencer::EventAction>>().Get().Param(EnumName(SagaParamKeys::TargetNode));
  const SagaNode location{std::string(named["ZoneId"].AsText("")), std::string(named["NodeId"].AsText(""))};
  return journey_.Map().HasNode(location) ? location : journey_.TargetLocation();
}

// Heights grow upward and depths downward, hence the minus signs: a page centred at -2500 with a
// node offset of 200 gives 2300. The node's page must already be in pages_.
float SagaMapController::GetDepthOf(const SagaNode& location) const {
  if (!journey_.Map().HasNode(location)) return contentHeight_;
  const auto page = std::ranges::find(pages_, location.zoneId, [](const auto& page) { return page->Zone().zoneId; });
  return -(*page)->Object().LocalPosition().y - journey_.Map().GetNodeTransform(location).offset.y;
}

// On a screen of 960 by 600 with 3000 of content, the scale is 0.5 and the furthest scroll 1500 -
// 600 = 900. Depth 2300 gives 1150 - 300 = 850; depth 2600 would give 1000 and is held at 900, so
// nothing below the map shows.
void SagaMapController::CentreOn(float depth) {
  screen_ = scene_.System<Drawing>().GetScreen();
  const Vector2 visible = screen_.Size();
  const float ratio = GetScaleRatio(screen_);
  scrollView_->Object().Require<AnchoredRectangle>().SetSize(visible);
  content_->Object().SetLocalScale({ratio, ratio, 1});
  // Content shorter than the screen would make this negative, and std::clamp needs an upper bound
  // that isn't below the lower one.
  const float furthest = std::max(ratio * contentHeight_ - visible.y, 0.0f);
  content_->SetAnchoredPosition(
      {content_->AnchoredPosition().x, std::clamp(ratio * depth - visible.y / 2, 0.0f, furthest)});
}

Task<> SagaMapController::CoMove(float from, float to) {
  co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();  // such as what explains the map
  co_await Tween(content_->Object(), kFirstVisitSeconds, Ease::SineInOut).Value(from, to, [this](float depth) {
    CentreOn(depth);
  });
}

// Goes by the distance of a page's centre from the screen's middle, not by the area it covers: of
// centres at 900 and -400 the second wins. On a tie the upper page stays.
std::string_view SagaMapController::GetMostVisibleZoneId() const {
  std::string_view best;
  float nearest = std::numeric_limits<float>::infinity();
  for (size_t i = 1; i + 1 < pages_.size(); ++i) {
    const float distance = std::abs(pages_[i]->Object().Position().y);
    if (distance >= nearest) continue;
    nearest = distance;
    best = pages_[i]->Zone().zoneId;
  }
  return best;
}

Task<> SagaMapController::CoFollowScreen() {
  for (; content_; co_await NextFrame()) {
    // This reverses CentreOn with the old screen to find the depth in the middle: (850 + 300) /
    // 0.5 = 2300. It has to be worked out before CentreOn replaces screen_.
    if (scene_.System<Drawing>().GetScreen() != screen_) {
      CentreOn((content_->AnchoredPosition().y + screen_.Size().y / 2) / GetScaleRatio(screen_));
    }
    if (!isFollowingZones_) continue;
    // Listeners hear of changes only, and the first zone found counts as one because
    // visibleZoneId_ starts empty.
    if (const std::string_view zoneId = GetMostVisibleZoneId(); zoneId != visibleZoneId_) {
      visibleZoneId_ = zoneId;
      focusZoneChanged_.Dispatch(visibleZoneId_);
    }
  }
}

void SagaMapController::OnNodeClicked(const SagaNode& location) {
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<SagaEventActionFactory>().GetSagaChallengeDialogEventAction(location, EnumName(SagaBiEnum::node)));
}

}  // namespace velkor::meta
