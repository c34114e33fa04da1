/*
 * Builds the view and the element of an external child from one id, so that both parts agree on
 * it.
 */
#include "sequencer/init_data.h"

namespace velkor::sequencer {

ExternalElement ExternalElement::Create(std::string configId, std::string id,
                                        std::shared_ptr<const InitData> initData) {
  ExternalElement external;
  // The id is copied here, before the element takes it by move.
  external.view.instantiatableId = external.view.gameObjectName = id;
  external.view.anchor = AnchorLocation::MiddleCenter;
  external.element.id = std::move(id);
  external.element.configId = std::move(configId);
  external.element.initData = std::move(initData);
  return external;
}

}  // namespace velkor::sequencer
