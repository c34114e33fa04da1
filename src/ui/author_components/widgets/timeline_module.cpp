/*
 * Links sequence actions to a snapping list and to timelines. One part pages the list, by action
 * or by button, and raises an event whenever the selected page changes. The other is a component
 * that turns the list's scroll position into a time and applies it to its timeline in every
 * update. The paging actions work on the list that StartTimelineLogic remembered, so that action
 * has to run before them.
 */
#include "ui/author_components/widgets/timeline_module.h"

#include "base/text/text.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {

namespace {

using sequencer::InvalidMethodParamsException;
using sequencer::TargetGameObject;
using sequencer::TargetsParams;

// Turns a missing component into a parameter error that names the target, so that actions needn't
// check for null.
template <class T>
T& Require(const TargetGameObject& target) {
  if (T* component = target.Get().GetComponent<T>()) return *component;
  throw InvalidMethodParamsException(fmt::format("'{}' has no {}.", target.Path(), TypeName<T>()));
}

// The index arrives as text and is parsed when the action runs.
struct ChangePageParams {
  std::string index;
  bool flag = false;  // jumps instead of gliding
};
void Describe(Fields& f, ChangePageParams& p) { f("Index", p.index)("Flag", p.flag); }

struct DirectorSetTimeParams : TargetsParams {
  float interval = 0;  // in seconds
};
void Describe(Fields& f, DirectorSetTimeParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Interval", p.interval);
}

// Holds the list being paged and the listeners on it and its buttons, shared by the four paging
// actions.
class TimelineElementDecorator {
 public:
  INJECT(TimelineElementDecorator(Lazy<sequencer::ICommonEventParamsFactory> params,
                                  Lazy<sequencer::IEventExecutor> events))
      : params_(params), events_(events) {}

  /// The targets are the controller and, optionally, the buttons for the previous and the next page.
  void StartTimelineLogic(const TargetsParams& p) {
    if (p.targets.empty()) throw InvalidMethodParamsException("StartTimelineLogic needs a target.");
    list_ = Require<TimelineController>(p.targets[0]).List();
    // Running the action again replaces the old listeners; otherwise one press would scroll twice
    // and one change would raise two events.
    listeners_.Clear();
    listeners_ += List().OnSelectedIndexChanged().AddListener([this](int index) { RaiseIndexChanged(index); });
    if (p.targets.size() > 1) ScrollOnPress(p.targets[1], -1);
    if (p.targets.size() > 2) ScrollOnPress(p.targets[2], 1);
  }
  void ScrollToPrevious() { ScrollBy(-1); }
  void ScrollToNext() { ScrollBy(1); }
  void ScrollToIndex(const ChangePageParams& p) {
    // Surrounding blanks are accepted, so " 3 " gives 3, while text that isn't an integer throws.
    const std::optional<int> index = ParseInteger<int>(Trim(p.index));
    if (!index) throw InvalidMethodParamsException(fmt::format("Index is not an integer: '{}'", p.index));
    p.flag ? List().SnapToItem(*index) : List().LerpToItem(*index);
  }

 private:
  ScrollViewSnapVertical& List() const {
    if (!list_) throw InvalidMethodParamsException("There is no list to page: run StartTimelineLogic first.");
    return *list_;
  }
  void ScrollOnPress(const TargetGameObject& button, int pages) {
    listeners_ += Require<BaseButton>(button).ButtonPressedEvent().AddListener([this, pages] { ScrollBy(pages); });
  }
  void ScrollBy(int pages) {
    const int index = List().SelectedIndex() + pages;
    // Steps beyond either end are ignored: with five items, the next page after index 4 would be
    // 5, and the list stays where it is.
    if (index >= 0 && index < std::ssize(List().Items())) List().LerpToItem(index);
  }
  void RaiseIndexChanged(int index) {
    const auto params = params_->CreateEventParams();
    params->index = index;
    events_->DoEvent("OnSnapIndexChanged", params);
  }

  Lazy<sequencer::ICommonEventParamsFactory> params_;
  Lazy<sequencer::IEventExecutor> events_;
  Ref<ScrollViewSnapVertical> list_;
  Subscriptions listeners_;
};

// Makes an action out of a Timeline method. Targets are handled in order, so those before one
// without a timeline have already been changed when it throws.
auto ForEachTimeline(void (Timeline::*operation)()) {
  return [operation](const TargetsParams& p) {
    for (const TargetGameObject& target : p.targets) (Require<Timeline>(target).*operation)();
  };
}

void DirectorSetTime(const DirectorSetTimeParams& p) {
  for (const TargetGameObject& target : p.targets) {
    auto& timeline = Require<Timeline>(target);
    timeline.SetTime(p.interval);
    timeline.Evaluate();
  }
}

}  // namespace

const GameObject* TimelineController::FirstItem() const {
  return list_ && !list_->Items().empty() ? list_->Items().front().Get() : nullptr;
}

// Measures the content's height and the first item's resting place once. If a part is absent the
// height stays 0, and GetCurrentTime then answers 0.
void TimelineController::OnFirstFrame() {
  if (!FirstItem() || !list_->ScrollRect() || !list_->ScrollRect()->Content()) return;
  height_ = list_->ScrollRect()->Content()->Size().y;
  offset_ = FirstItem()->LocalPosition().y;
}

double TimelineController::GetCurrentTime() const {
  if (!director_ || !FirstItem() || height_ <= 0) return 0;
  // With a duration of 10, a height of 1000 and an offset of 0, an item at 250 gives 10 * (1 -
  // 0.25) = 7.5. At the offset itself the result is the full duration, and 1000 above it is 0.
  return director_->Duration() * (1 - (FirstItem()->Position().y - offset_) / height_);
}

void TimelineController::OnUpdate() {
  if (!director_) return;
  // The scroll position sets the time anew in every update, so a time set by an action on the same
  // timeline doesn't last.
  director_->SetTime(GetCurrentTime());
  director_->Evaluate();
}

void Describe(Fields& f, TimelineController& controller) {
  f("Director", controller.director_)("ScrollViewSnap", controller.list_);
}

void TimelineBindingModule::OnBind() { Bind<TimelineElementDecorator>().ToSelf(); }

void TimelineBindingModule::OnPostBind() {
  using Decorator = TimelineElementDecorator;
  auto& actions = GetInstance<sequencer::EventSequencerActionMap>();
  // The same decorator goes into all four paging actions, which is how the later ones find the
  // list stored by the first.
  auto& decorator = GetInstance<Decorator>();
  actions.AddInstant("StartTimelineLogic", decorator, &Decorator::StartTimelineLogic);
  actions.AddInstant("PrevPage", decorator, &Decorator::ScrollToPrevious);
  actions.AddInstant("NextPage", decorator, &Decorator::ScrollToNext);
  actions.AddInstant("ChangePage", decorator, &Decorator::ScrollToIndex);
  actions.AddInstant("DirectorPlay", ForEachTimeline(&Timeline::Play));
  actions.AddInstant("DirectorStop", ForEachTimeline(&Timeline::Stop));
  actions.AddInstant("DirectorPause", ForEachTimeline(&Timeline::Pause));
  actions.AddInstant("DirectorResume", ForEachTimeline(&Timeline::Resume));
  actions.AddInstant("DirectorSetTime", &DirectorSetTime);
}

}  // namespace velkor::ui
