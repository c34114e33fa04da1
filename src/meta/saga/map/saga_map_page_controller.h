#pragma once

#include "base/reflect/enum_names.h"
#include "engine/scene/component.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_map_meta_model.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace velkor::meta {

/// Where a page is shown. Its events carry the name as "Type".
enum class SagaMapPageContextPosition : uint8_t { SagaMap, ElementStatic, ElementAnimation };
ENUM_NAMES(SagaMapPageContextPosition, SagaMap, ElementStatic, ElementAnimation)

/// The page of one zone, centred on its object. It builds the element of the zone's page document: in a mini map at
/// once, on the map screen only while it is near the screen.
class SagaMapPageController final : public Component {
 public:
  using Dependencies = Uses<ui::ElementFactory, SagaMap>;

  /// A child of `parent`, named after the zone. Its element closes with `owner`.
  static SagaMapPageController& Create(Dependencies owner, GameObject& parent, const SagaMapZoneConfig& zone,
                                       SagaMapPageContextPosition position);

  const SagaMapZoneConfig& Zone() const { return *zone_; }
  SagaMapPageContextPosition CurrentContextPosition() const { return position_; }
  /// A page of the map screen does nothing before this.
  void StartWorking() { isWorking_ = true; }

  /// Whether its element has set up the nodes, or never will.
  bool InitComplete() const { return isBuilt_ && !isSettingUp_; }
  /// Whether it shows all that can be seen of it now.
  bool IsReady() const { return InitComplete() || !IsInRange(); }
  void SetSettingUp(bool isSettingUp) { isSettingUp_ = isSettingUp; }

  void OnUpdate() override;

  std::function<void(const SagaNode& location)> onNodeClicked;  // only on the map screen
  /// The start and the end of an animated mini map, as they were before the challenge.
  std::optional<SagaMapNodeClientState> nodeStateA, nodeStateB;

 private:
  bool IsInRange() const;
  void CreateContext();
  void DestroyContext();

  Dependencies owner_;
  const SagaMapZoneConfig* zone_ = nullptr;
  SagaMapPageContextPosition position_{};
  Ref<ui::Element> element_;
  bool isWorking_ = false;
  bool hasContext_ = false;  // also when its build has failed, which isn't tried again while the page is in range
  bool isBuilt_ = false, isSettingUp_ = false;
  Subscription built_;
};

}  // namespace velkor::meta
