/*
 * Creates and removes the element that draws one zone. On the map screen OnUpdate compares the
 * page's place with the screen each frame, building the element as it comes near and destroying it
 * once it is far away; elsewhere the element is built once and kept. The flags hasContext_,
 * isBuilt_ and isSettingUp_ carry the state between those steps.
 */
#include "meta/saga/map/saga_map_page_controller.h"

#include "base/log/log.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "meta/saga/friends/player_saga_profile_controller.h"
#include "meta/saga/map/element_saga_map_page_decorator.h"
#include "meta/saga/map/zone_leaderboard_binding_module.h"
#include "meta/saga/model/saga_map.h"
#include "ui/elements/element.h"
#include "ui/elements/initialized_signal.h"

#include <cmath>

namespace velkor::meta {
namespace {

/// How far beyond the screen's upper and lower edge a page keeps its element.
constexpr float kExtendEdgeHeight = 1000;

}  // namespace

SagaMapPageController& SagaMapPageController::Create(Dependencies owner, GameObject& parent,
                                                     const SagaMapZoneConfig& zone,
                                                     SagaMapPageContextPosition position) {
  auto& page = parent.GetScene().Create(zone.zoneId, &parent).AddComponent<SagaMapPageController>();
  page.owner_ = owner;
  // Only the address is kept, so the zone's config must outlive the page.
  page.zone_ = &zone;
  page.position_ = position;
  page.isWorking_ = position != SagaMapPageContextPosition::SagaMap;
  return page;
}

void SagaMapPageController::OnUpdate() {
  if (!isWorking_) return;
  if (position_ != SagaMapPageContextPosition::SagaMap || IsInRange()) {
    if (!hasContext_) CreateContext();
  } else if (InitComplete()) {
    DestroyContext();
  }
}

bool SagaMapPageController::IsInRange() const {
  const float screenHeight = GetScene().System<Drawing>().GetScreen().Size().y;
  const float centre = Object().Position().y;
  const float top = Object().ToWorld().Point({0, zone_->zoneHeight / 2, 0}).y;
  // The top edge is taken through the world transform, so the half height is scaled. A zone 2000
  // high at scale 0.5 has 500; on a screen 600 high its centre may be 300 + 1000 + 500 = 1800 from
  // the middle.
  return std::abs(centre) - (top - centre) <= screenHeight / 2 + kExtendEdgeHeight;
}

void SagaMapPageController::CreateContext() {
  hasContext_ = true;
  const auto page = owner_.Get<SagaMap>().FindPage(zone_->zoneId);
  if (!page || !page->element) {
    Logger::Get("SAGA").Error("The zone '{}' has no page document; its page stays empty.", zone_->zoneId);
    // Counting the empty page as built keeps it from holding up the map's opening.
    isBuilt_ = true;
    return;
  }
  ui::ElementBindingInfo info{.config = page->element, .priority = config::AssetBundleLoadPriority::RootElement};
  info.action.actionId = zone_->zoneElementId;
  element_ = owner_.Get<ui::ElementFactory>().Create(std::move(info), "Context", &Object());
  element_->GetContext().AddModule<ZoneLeaderboardBindingModule>();
  element_->GetContext().AddModule<PlayerSagaProfileBindingModule>();
  element_->GetContext().AddModule<SagaMapPageBindingModule>(*this);
  // Listening starts before the element does, so the result can't be missed. After a failure
  // nothing would end the setting up, so the flag is cleared here.
  built_ = element_->Initialized().AddListener([this](bool isSuccess) {
    isBuilt_ = true;
    if (!isSuccess) isSettingUp_ = false;
  });
  element_->Start();
}

void SagaMapPageController::DestroyContext() {
  // The subscription ends first, so that a late signal can't mark the next element as built.
  built_.End();
  if (element_) element_->Object().Destroy();
  hasContext_ = isBuilt_ = false;
}

}  // namespace velkor::meta
