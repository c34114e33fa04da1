/*
 * Keeps one receiver for each doober id and gives sequences the actions and the parameter that use
 * it. An id has to be registered before its position is asked for or a doober is sent, and both of
 * those throw otherwise. Every lookup goes through Find, which hides entries whose objects are
 * gone, so dead receivers need no cleanup of their own.
 */
#include "ui/elements/doober_controller.h"

#include "base/not_supported_exception.h"
#include "engine/templates/fields.h"
#include "framework/context_view.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::ui {
namespace {

struct DooberParams {
  std::string dooberId;
};
void Describe(Fields& f, DooberParams& p) { f("DooberId", p.dooberId); }

struct RegisterAsDooberReceiverParams : sequencer::TargetsParams {
  std::string dooberId, dooberReceivedEventName;
  Vector3 offset;
};
void Describe(Fields& f, RegisterAsDooberReceiverParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("DooberId", p.dooberId)("DooberReceivedEventName", p.dooberReceivedEventName)("Offset", p.offset);
}

void RegisterAsDooberReceiver(const RegisterAsDooberReceiverParams& p, DooberController& doobers,
                              sequencer::IEventExecutor& events, ContextView& context) {
  // The name is copied because the callback outlives the parameters of this action. The executor
  // is held by reference, which is why the context's object is passed as the owner below: once it
  // is destroyed, Find no longer returns the receiver.
  const auto received = [&events, name = p.dooberReceivedEventName] { events.DoEvent(name); };
  for (const sequencer::TargetGameObject& target : p.targets) {
    doobers.RegisterDooberReceiver(p.dooberId, {target.Get(), p.offset, received, context.Object()});
  }
}

}  // namespace

void DooberController::RegisterDooberReceiver(const std::string& id, Receiver receiver) {
  if (Find(id)) {
    throw std::logic_error(fmt::format("Cannot register doober that is already registered with id '{}'.", id));
  }
  // Find also returns null for a dead entry that is still in the map. Assigning replaces such an
  // entry, where a plain insert would keep it.
  receivers_.insert_or_assign(id, std::move(receiver));
}

Vector3 DooberController::GetDooberGlobalReceiverPosition(std::string_view id) const {
  // Read from the target at each call, so a receiver that moves is followed. The offset is added
  // as it is, without the target's rotation or scale.
  if (const Receiver* receiver = Find(id)) return receiver->target->Position() + receiver->offset;
  throw std::logic_error(fmt::format("Cannot get doober target position for unregistered doober with id '{}'.", id));
}

void DooberController::SendDoober(std::string_view id) {
  const Receiver* receiver = Find(id);
  if (!receiver) throw std::logic_error(fmt::format("Cannot send unregistered doober with id '{}'.", id));
  const std::function<void()> received = receiver->onDooberReceived;  // it may unregister itself
  if (received) received();
}

const DooberController::Receiver* DooberController::Find(std::string_view id) const {
  const auto found = receivers_.find(id);
  // The owner is tested with IsGone and not for null, since it stays empty when a receiver names
  // no owner.
  const bool isAlive = found != receivers_.end() && found->second.target && !found->second.owner.IsGone();
  return isAlive ? &found->second : nullptr;
}

bool DooberReceiversParam::Passes(const sequencer::Requirement&, const sequencer::RequirementPassChecker&) const {
  throw NotSupportedException("DooberReceivers cannot be used in a requirement.");
}

std::string DooberReceiversParam::GetValueForIndex(std::string_view index) const {
  const Vector3 position = doobers_.GetDooberGlobalReceiverPosition(index);
  // A receiver at (1, 2.5, 0) gives "(1.000, 2.500, 0.000)".
  return fmt::format("({:.3f}, {:.3f}, {:.3f})", position.x, position.y, position.z);
}

void AddDooberActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("RegisterAsDooberReceiver", &RegisterAsDooberReceiver);
  actions.AddInstant("UnregisterAsDooberReceiver", [](const DooberParams& p, DooberController& doobers) {
    doobers.UnregisterDooberReceiver(p.dooberId);
  });
  actions.AddInstant("SendDoober",
                     [](const DooberParams& p, DooberController& doobers) { doobers.SendDoober(p.dooberId); });
}

}  // namespace velkor::ui
