/*
 * Builds the dice from the document and the server's opening faces, and plays each phase of a roll
 * on them. The controller calls the phases in order: start, hold, stop, reveal and reset. The
 * dice, the document's rollers and the server's faces are matched by index throughout, so the
 * order of creation matters. While the button is held, its auto-fire moves the meter, and the
 * meter's progress goes to the dice or ends the hold.
 */
#include "games/casual/dice/basic_dice_view.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "games/casual/dice/basic_dice_model.h"
#include "games/casual/dice/roller_view.h"
#include "games/core/require_view.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "ui/effects/status_meter.h"
#include "ui/widgets/buttons/price_buttons.h"

#include <numeric>

namespace velkor::casual {

namespace {
constexpr double kRevealDelaySeconds = 1;
}

Task<> BasicDiceView::CoInit() {
  const BasicDiceConfig& config = config_.Get();
  const auto& views = services_.Get<sequencer::ViewLookup>();
  const auto& model = services_.Get<BasicDiceModel>();
  rollButton_ = games::RequireComponent<ui::RollButton>(views, config.rollButton.target);
  rollButton_->SetUniqueText("GAME/LD_ROLL_BUTTON_NORMAL", model.CurrentCost(), BasicDiceModel::kCurrency);
  paytableButton_ = games::RequireComponent<ui::BaseButton>(views, config.paytableButton.gameObjectName);
  InitRollMeter();

  // The model must have loaded its state by now; with no faces, no dice are made.
  const std::vector<std::string>& faces = model.State().faces;
  if (faces.size() != config.rollers.size()) {
    services_.Get<Named<Logger, "OMBRANT">>().Error("The server has {} dice, the document {}.", faces.size(),
                                                    config.rollers.size());
  }
  // Only pairs are built: 5 faces and 6 rollers give 5 dice. Each is awaited before the next, so
  // that the dice stay in the document's order.
  for (size_t i = 0; i < std::min(faces.size(), config.rollers.size()); ++i)
    co_await CoCreateRoller(config.rollers[i], faces[i]);

  auto& locker = services_.Get<ui::ViewLockerManager>();
  const auto enablePaytable = [this](bool isEnabled) {
    if (paytableButton_) paytableButton_->SetButtonEnabled(isEnabled);
  };
  // The local lambda is copied into both listeners, as they outlast this coroutine.
  subscriptions_ += locker.LockViewSignal().AddListener([=] { enablePaytable(false); });
  subscriptions_ += locker.UnlockViewSignal().AddListener([=] { enablePaytable(true); });
}

void BasicDiceView::InitRollMeter() {
  const BasicDiceConfig& config = config_.Get();
  meter_ = games::RequireComponent<ui::StatusMeter>(services_.Get<sequencer::ViewLookup>(), config.rollMeter.target);
  // Milliseconds to seconds: a "StopTime" of 1500 fills the meter in 1.5 seconds.
  meter_->duration = config.rollButton.stopTime / 1000;
  for (const auto& [name, color, min] : config.rollMeter.status) meter_->statusList.push_back({name, color, min});
  subscriptions_ += meter_->ProgressChanged().AddListener([this](int percent) { OnMeterProgress(percent); });
}

Task<> BasicDiceView::CoCreateRoller(BasicDiceConfig::RollerConfig config, std::string face) {
  GameObject& playground = games::RequireView(services_.Get<sequencer::ViewLookup>(), "Playground");
  const Ref<GameObject> body = *co_await CoInstantiate(services_, config.background, playground);
  if (config.selected) co_await CoInstantiate(services_, config.selected, body);
  GameObject& content = *co_await CoInstantiate(services_, config.content, body);
  content.SetActive(true);
  // The name is what the events of this die carry as their target, so sequences can tell the dice
  // apart by it.
  body->SetName(config.name);
  body->SetLocalPosition(config.offset);
  body->SetLocalScale(config.scale);
  auto& roller = body->AddComponent<RollerView>();
  roller.SetContent(content, config.diceDirectionCount);
  roller.SetFace(face);
  // Activated last, once the place, scale and face are set.
  body->SetActive(true);
  rollers_.emplace_back(roller);
}

ReadOnlySignal<>& BasicDiceView::RollButtonDownSignal() { return rollButton_->ButtonDownEvent(); }
ReadOnlySignal<>& BasicDiceView::PaytableButtonDownSignal() { return paytableButton_->ButtonDownEvent(); }
GameObject& BasicDiceView::GetRollButtonGameObject() const { return rollButton_->Object(); }

TaskHandle BasicDiceView::Raise(BasicDiceEvent event, const RollerView& roller) const {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->target = roller.Object().Name();
  return services_.Get<sequencer::IEventExecutor>().DoEvent(event, params);
}

Task<> BasicDiceView::CoRollStart() {
  for (size_t i = 0; i < rollers_.size(); ++i) {
    // Each delay counts from the end of the former die's event, so delays add up: 0, 100 and 100
    // start the dice at 0, 100 and 200 milliseconds when the events take no time.
    co_await Seconds(config_.Get().rollers[i].rollStartDelay / 1000);
    rollers_[i]->RollStart();
    co_await Raise(BasicDiceEvent::RollerStart, *rollers_[i]);
  }
  co_await NextFrame();
}

Task<float> BasicDiceView::CoHoldRollButton() {
  float seconds = 0;
  // The listener writes to a local by reference, and its subscription, declared after that local,
  // ends before it. A press too short for an auto-fire returns 0.
  const Subscription held = rollButton_->ButtonAutoFireEvent().AddListener([&] {
    seconds = rollButton_->PressTimer();
    meter_->UpdateFill();
  });
  // The state leaves Down when the player lets go, or when a full meter changes it in
  // OnMeterProgress.
  co_await Until([this] { return rollButton_->CurrentState() != ui::ButtonStateEnum::Down; });
  // Stays disabled until CoReset, so that no new press comes from it during the roll.
  rollButton_->SetButtonEnabled(false);
  co_return seconds;
}

void BasicDiceView::OnMeterProgress(int percent) {
  const auto& bands = config_.Get().rollMeter.status;
  // With a last band of 100, a progress of 99 goes to the dice and 100 releases the button
  // instead. Without bands the meter never ends the hold.
  if (!bands.empty() && static_cast<float>(percent) >= bands.back().min) {
    return rollButton_->ChangeState(ui::ButtonStateEnum::Up, true, true);
  }
  for (const Ref<RollerView>& roller : rollers_) roller->SetProgress(percent);
}

Task<> BasicDiceView::CoRollStop(std::vector<std::string> faces) {
  const auto& configs = config_.Get().rollers;
  std::vector<size_t> order(rollers_.size());
  std::iota(order.begin(), order.end(), 0);
  // Sorted by the document's order, then by index, so that equal orders stop in a fixed sequence:
  // orders 1, 0 and 1 stop dice 1, 0 and 2.
  std::ranges::sort(order, {}, [&](size_t i) { return std::pair(configs[i].rollStopOrder, i); });
  for (const size_t i : order) {
    // The face is set before the stop, so the die comes to rest on the result.
    if (i < faces.size()) rollers_[i]->SetFace(faces[i]);
    co_await Seconds(configs[i].rollStopDelay / 1000);
    rollers_[i]->RollStop();
    co_await Raise(BasicDiceEvent::RollerStop, *rollers_[i]);
  }
}

Task<> BasicDiceView::CoReveal(std::vector<int> selectedIndices) {
  co_await Seconds(kRevealDelaySeconds);
  // Each die is told its result, so those outside the win learn that too.
  for (int i = 0; i < std::ssize(rollers_); ++i) rollers_[i]->SetResult(Contains(selectedIndices, i));
}

Task<> BasicDiceView::CoReset() {
  co_await Seconds(config_.Get().rollButton.resetTime / 1000);
  for (const Ref<RollerView>& roller : rollers_) roller->Reset();
  // Allows the next press, once the dice have been reset.
  rollButton_->SetButtonEnabled(true);
  meter_->Reset();
}

}  // namespace velkor::casual
