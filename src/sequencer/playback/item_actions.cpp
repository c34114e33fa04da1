/*
 * Turns an item of a sequence into an action: test its conditions, evaluate its parameters for the
 * event, then make the action from them. Each step runs inside `Try`, so an exception is logged
 * and replaced by a result that means "nothing to do", and the sequence can go on. The item
 * pointer must not be null for these steps; only the logging copes with null.
 */
#include "sequencer/playback/item_actions.h"

#include "sequencer/params/expressions.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence.h"
#include "sequencer/routing/event_action.h"

namespace velkor::sequencer {

ItemActions::ItemActions(Uses<> services, const EventSequencerActionMap& actions, const ViewLookup& views,
                         const PassthroughParamsReplacer& replacer, const RequirementPassChecker& checker,
                         const ISource<EventAction>* current, Named<Logger, "OMBRANT"> log)
    : services_(services),
      actions_(actions),
      views_(views),
      replacer_(replacer),
      checker_(checker),
      current_(current),
      log_(log) {}

bool ItemActions::Passes(const PlayedItem& item, const EventParams& params) const {
  if (item.item->requiredEventParams.empty()) return true;
  return Try(item, false, [&] { return checker_.Passes(item.item->requiredEventParams, params); });
}

std::optional<ActionParams> ItemActions::Evaluate(const PlayedItem& item, const EventParams& params) const {
  if (item.item->method.empty()) return std::nullopt;
  // A failure gives the same empty result as an item without a method. `Make` then returns null
  // without trying, so one error isn't logged twice.
  return Try(item, std::optional<ActionParams>(), [&] { return ParamsOf(*item.item, params); });
}

std::unique_ptr<SequenceAction> ItemActions::Make(const PlayedItem& item,
                                                  const std::optional<ActionParams>& params) const {
  if (!params) return nullptr;
  return Try(item, std::unique_ptr<SequenceAction>(),
             [&] { return actions_.Get(item.item->method, *params, services_); });
}

// The action's own plan comes first, then its "Duration" evaluated for this event. A missing
// duration counts as 0, and a negative one such as -50 is raised to 0. The catch is separate from
// `Try` because that would log.
double ItemActions::DurationOf(const PlayedItem& item, const SequenceAction& action, const EventParams& params) const {
  try {
    if (action.IsInstant()) return 0;
    const std::optional<double> planned = action.GetPlannedDurationMS();
    return std::max(0.0, planned ? *planned : ParamsOf(*item.item, params).Values()["Duration"].AsDouble(0));
  } catch (const std::exception&) {
    return 0;  // reported when the action runs
  }
}

ActionParams ItemActions::ParamsOf(const EventSequenceItem& item, const EventParams& params) const {
  return {item.methodParams.Evaluate(replacer_, params), views_};
}

void ItemActions::LogException(const PlayedItem& item, const std::exception_ptr& error) const {
  const std::string text = fmt::format(
      "<color='red'><b>SEQUENCE ACTION ERROR!</b></color>\n<b>ConfigId:</b> {}\n<b>Event:</b> '{}'\n<b>Id:</b> '{}'\n"
      "<b>Method:</b> '{}'\n<b>Exception:</b> {}",
      current_ ? current_->Get().actionId : "", item.eventName, item.id, item.item ? item.item->method : "",
      MessageOf(error));
  // Rethrowing is how the type of a stored exception is found. It happens after the text is built,
  // since both branches log the same text.
  try {
    std::rethrow_exception(error);
  } catch (const ViewNotFoundException&) {
    log_.Warn(text);  // a view may have been removed
  } catch (...) {
    log_.Error(text);
  }
}

}  // namespace velkor::sequencer
