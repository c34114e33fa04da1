#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor::sequencer {

/// Who carries out an event action.
enum class EventActionSystem : int32_t {
  None,
  Root,
  Game,
  AdditiveGame,
  Dialog,
  Lobby,
  Rewards,
  Wallet,
  InAppPurchase,
  GameActions,
  Tessivar,
  Lunet,
  UtilActions,
  Coupon,
  Cheat,
  Previous,
  Dravio,
  Social,
  Quest,
  Lobby2,
  Pellaq,
  SagaMap,
  Inbox,
  Advertising,
  TriggeredOffer,
  ExpectedReroute,
  Tutorial
};
ENUM_NAMES(EventActionSystem, None, Root, Game, AdditiveGame, Dialog, Lobby, Rewards, Wallet, InAppPurchase,
           GameActions, Tessivar, Lunet, UtilActions, Coupon, Cheat, Previous, Dravio, Social, Quest, Lobby2, Pellaq,
           SagaMap, Inbox, Advertising, TriggeredOffer, ExpectedReroute, Tutorial)

/// An event action as configuration has it.
struct EventActionConfig {
  std::string preset;  // of which the rest only changes parts
  std::string system, systemType, actionId, actionStateId, modelId;
  std::vector<std::string> bindingModules;
  OrderedMap<std::string, std::string> actionParams;
};
void Describe(Fields& f, EventActionConfig& c);

/// A change of screen, or a command to a feature.
class EventAction {
 public:
  EventAction() = default;
  /// Without its preset. Throws a `ConfigException` for an unknown system.
  explicit EventAction(const EventActionConfig& config);
  /// For logs.
  std::string GetLoggingName() const;
  /// Whether both lead to the same place. What one of them leaves empty fits anything.
  bool Matches(const EventAction& other, bool checkActionId) const;

  EventActionSystem system = EventActionSystem::None;
  std::string systemType, actionId, actionStateId, modelId;
  bool isReroute = false;  // takes the place of the action that is being carried out
  std::vector<std::string> bindingModules;
  OrderedMap<std::string, std::string> actionParams;
};

enum class TransitionType : uint8_t { None, Menu, Configurable };
ENUM_NAMES(TransitionType, None, Menu, Configurable)

/// What covers the change to another screen.
struct TransitionData {
  TransitionType type = TransitionType::None;
  std::string transitionId = {};  // the document of a configured one
};

}  // namespace velkor::sequencer
