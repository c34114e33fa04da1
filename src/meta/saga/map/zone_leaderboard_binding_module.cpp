/*
 * Starts a coroutine for a map page that waits for its nodes, fetches the zone's leaderboard and
 * raises one event for each friend it can place. Pages elsewhere and zones without nodes are
 * passed over.
 */
#include "meta/saga/map/zone_leaderboard_binding_module.h"

#include "framework/context.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "meta/saga/map/element_saga_map_page_decorator.h"
#include "meta/saga/map/saga_map_page_controller.h"
#include "sequencer/playback/raise_event.h"

#include <algorithm>

namespace velkor::meta {
namespace {

Task<> CoPlaceFriends(Uses<sequencer::EventServices, ElementSagaMapPageDecorator, SagaLeaderboards> element,
                      const SagaMapPageController& page) {
  // Node paths come from the decorator, which has them only after the page is set up.
  co_await Until([&page] { return page.InitComplete(); });
  const SagaMapZoneConfig& zone = page.Zone();
  const auto rows = co_await element.Get<SagaLeaderboards>().CoGetZoneLeaderboard(zone.zoneId);
  std::vector<int> friendsAt(zone.nodes.size());
  for (const ZoneLeaderboardItem& row : rows) {
    // The number of completed nodes is the index of the node a friend stands at. In a zone of
    // three nodes, 0 gives the first, and 2 or 5 the last.
    const int position = std::clamp(row.numCompletedNodes, 0, static_cast<int>(zone.nodes.size()) - 1);
    const std::string node = element.Get<ElementSagaMapPageDecorator>().GetNodePath(zone.nodes[position].nodeId);
    if (row.isSelf || node.empty()) continue;  // the player's own pin comes with the node
    sequencer::RaiseEvent(element, "OnZoneLeaderboardItem", [&](sequencer::EventParams& params) {
      params.target = node;
      params.index = friendsAt[position]++;
      params.socialUserId = row.user.userId;
      params.name = row.user.name;
    });
  }
}

}  // namespace

void ZoneLeaderboardBindingModule::OnLaunch() {
  auto& element = GetInstance<Context>();
  const auto* page = element.TryGet<SagaMapPageController>();
  if (!page || page->CurrentContextPosition() != SagaMapPageContextPosition::SagaMap) return;
  // Without nodes the upper bound in CoPlaceFriends would be -1 and there would be no node to
  // index.
  if (!page->Zone().nodes.empty()) element.Runner().Start(CoPlaceFriends(element, *page));
}

}  // namespace velkor::meta
