#pragma once

#include "framework/context_binding_module.h"

namespace velkor::meta {

/// Puts the player's friends on a page of the map screen, once its nodes are there: "OnZoneLeaderboardItem" is raised
/// for each, with their node as "Target" and the number of friends before them at that node as "Index". It does nothing
/// in other elements.
class ZoneLeaderboardBindingModule final : public ContextBindingModule {
  void OnBind() override {}
  void OnLaunch() override;
};

}  // namespace velkor::meta
