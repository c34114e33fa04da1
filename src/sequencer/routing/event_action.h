#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"
#include "sequencer/forward.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// The system whose responder handles an event action.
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

/// An event action in a document. `PresetEventActionLoader::CreateEventAction` turns it into an `EventAction`.
struct EventActionConfig {
  std::string preset;  // with a preset, only `actionId` and `modelId` override its action
  std::string system, systemType, actionId, actionStateId, modelId;
  std::vector<std::string> bindingModules;
  OrderedMap<std::string, std::string> actionParams;
};
void Describe(Fields& f, EventActionConfig& c);

/// What a completed action reports.
struct EventActionCallbackParams {
  std::string result;
  OrderedMap<std::string, Json> params = {};
};

/// A change of screen, or a command to a feature. A value: copies are independent.
class EventAction {
 public:
  using Callback = std::function<void(const EventActionCallbackParams* params)>;  // null without a result

  EventAction() = default;
  explicit EventAction(EventActionSystem system, std::string systemType = {}, std::string actionId = {});
  /// Ignores the preset. Throws a `ConfigException` for an unknown system.
  explicit EventAction(const EventActionConfig& config);

  /// "Game/BasicSlots/LanternMoor"
  std::string GetLoggingName() const;
  std::string ToString() const;

  /// Whether both lead to the same place. A text that one of them leaves empty matches anything.
  bool Matches(const EventAction& other, bool checkActionId) const;
  /// Also compares the parameters that are numbers, flags or null. Those from documents are texts and don't count.
  bool MatcheWithActionIdAndExtraParams(const EventAction& other) const;
  /// By system, system type and action id.
  bool operator==(const EventAction& other) const;

  /// The action that this one came from; without one, an action with the id "Unknown".
  const EventAction& Origin() const;
  /// Missing when the action has no such parameter: `action.Param("PageId").AsInt(0)`.
  Json Param(std::string_view name) const;

  // Copies with one member changed. Callback parameters belong to one completion and aren't copied.
  EventAction WithIsReroutable(bool value) const;
  EventAction WithCallback(Callback value) const;
  EventAction WithCallbackParams(EventActionCallbackParams value) const;
  EventAction WithTriggeringContext(std::shared_ptr<const analytics::EventActionContext> value) const;
  EventAction WithStringTriggerOrigin(std::string value) const;
  EventAction WithActionId(std::string value) const;
  EventAction WithSystemType(std::string value) const;
  EventAction WithModelId(std::string value) const;
  EventAction WithInitData(std::shared_ptr<const InitData> value) const;
  EventAction WithOrigin(EventAction value) const;

  EventActionSystem system = EventActionSystem::None;
  std::string systemType;     // parsed by the responder: a kind of game, a kind of dialog request
  std::string actionId;       // what to open or do
  std::string actionStateId;  // a state within it
  std::string modelId;        // the model document of the element to open
  bool isReroute = false;     // takes the place of the action in progress
  bool isUnasked = false;     // the game starts it by itself, such as a campaign: its dialogs wait for a pause
  Callback callback;          // called on completion; for a dialog, when it closes
  std::optional<EventActionCallbackParams> callbackParams;
  std::shared_ptr<const analytics::EventActionContext> triggeringContext;
  std::string stringTriggeringContext;
  std::vector<std::string> bindingModules;  // for the context that the action opens
  std::shared_ptr<const InitData> initData;
  OrderedMap<std::string, Json> actionParams;

 private:
  template <class Member, class Value>
  EventAction With(Member EventAction::* member, Value value) const;

  std::shared_ptr<const EventAction> origin_;
};

enum class TransitionType : uint8_t { None, Menu, Configurable };
ENUM_NAMES(TransitionType, None, Menu, Configurable)

/// The loading screen that covers a change of screen.
struct TransitionData {
  TransitionType type = TransitionType::None;
  std::string transitionId = {};  // the document of a configurable one
  std::optional<EventAction> targetAction = {};

  std::string ToString() const;
};

}  // namespace velkor::sequencer
