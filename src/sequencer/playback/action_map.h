#pragma once

#include "base/async/task_loop.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "sequencer/params/action_params.h"
#include "sequencer/playback/sequence_action.h"

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor::sequencer {

namespace detail {

/// Where one parameter of an action's function or constructor comes from: records from the item's "MethodParams",
/// references to anything else from the context.
template <class Parameter, class Plain = std::remove_cvref_t<Parameter>>
constexpr bool kIsRecord = Described<Plain> && !std::is_same_v<Parameter, Plain&>;

template <class Parameter>
decltype(auto) ActionArgument(Uses<> services, const ActionParams& params) {
  using Plain = std::remove_cvref_t<Parameter>;
  if constexpr (std::is_same_v<Plain, ActionParams>) {
    return params;
  } else if constexpr (kIsRecord<Parameter>) {
    return params.Read<Plain>();
  } else {
    return velkor::detail::Argument<Parameter>::From(services.Container());
  }
}

/// A record that an action reads from its parameters.
struct ParamsRecord {
  std::vector<std::string_view> keys;
  void (*read)(const ActionParams& params);  // throws for wrong values
};
using RecordList = std::vector<ParamsRecord>;

template <class Parameter>
void AddRecord(RecordList& records) {
  using Plain = std::remove_cvref_t<Parameter>;
  if constexpr (kIsRecord<Parameter>) {
    records.push_back({KeysOf(Plain()), [](const ActionParams& params) { params.Read<Plain>(); }});
  }
}

using MakeAction = std::function<std::unique_ptr<SequenceAction>(Uses<> services, const ActionParams& params)>;
struct ActionRow {
  MakeAction make;
  void (*addRecords)(RecordList& records) = nullptr;
};

Task<> CoWaitFor(TaskHandle task);

template <class Function>
struct SignatureOf : SignatureOf<decltype(&Function::operator())> {};
template <class R, class... Parameters>
struct SignatureOf<R (*)(Parameters...)> {
  using Type = R(Parameters...);
};
template <class R, class C, class... Parameters>
struct SignatureOf<R (C::*)(Parameters...)> : SignatureOf<R (*)(Parameters...)> {};
template <class R, class C, class... Parameters>
struct SignatureOf<R (C::*)(Parameters...) const> : SignatureOf<R (*)(Parameters...)> {};

/// `std::bind_front` can't pass on tasks.
template <class Target, class Method, class Signature = typename SignatureOf<Method>::Type>
struct BoundMethod;
template <class Target, class Method, class R, class... Parameters>
struct BoundMethod<Target, Method, R(Parameters...)> {
  Target* target;
  Method method;
  [[clang::coro_wrapper]] R operator()(Parameters... parameters) const {
    return (target->*method)(std::forward<Parameters>(parameters)...);
  }
};

template <class Signature>
struct ActionCall;
template <class R, class... Parameters>
struct ActionCall<R(Parameters...)> {
  static void AddRecords([[maybe_unused]] RecordList& records) { (AddRecord<Parameters>(records), ...); }
  template <class Function>
  static auto Instant(Function function) {
    return [function = std::move(function)]([[maybe_unused]] Uses<> services, const ActionParams& params) {
      function(ActionArgument<Parameters>(services, params)...);
    };
  }
  template <class Function>
  class TaskAction final : public SequenceAction {
    static_assert((!(kIsRecord<Parameters> && std::is_reference_v<Parameters>) && ...),
                  "a task outlives its caller: take records by value");

   public:
    TaskAction(std::shared_ptr<const Function> function, Uses<> services, const ActionParams& params)
        : function_(std::move(function)), services_(services), params_(params) {}
    bool BlocksFastForward() const override { return false; }
    [[clang::coro_wrapper]] Task<> CoExecute() override {
      if constexpr (std::is_same_v<R, TaskHandle>) {
        return CoWaitFor((*function_)(ActionArgument<Parameters>(services_, params_)...));
      } else {
        return (*function_)(ActionArgument<Parameters>(services_, params_)...);
      }
    }

   private:
    std::shared_ptr<const Function> function_;
    Uses<> services_;
    ActionParams params_;
  };
  template <class Function>
  static MakeAction Coroutine(Function function) {
    return [function = std::make_shared<const Function>(std::move(function))](Uses<> services,
                                                                              const ActionParams& params) {
      return std::make_unique<TaskAction<Function>>(function, services, params);
    };
  }
  template <class Class>
  static std::unique_ptr<SequenceAction> New([[maybe_unused]] Uses<> services, const ActionParams& params) {
    return std::unique_ptr<SequenceAction>(new Class(ActionArgument<Parameters>(services, params)...));
  }
};

}  // namespace detail

struct SharedActions;

/// The actions that items of sequences can name in this context: the shared ones and its own. A feature adds its own in
/// a function that its binding module calls after binding:
///
///   void AddAwardActions(EventSequencerActionMap& actions, CardBuilder& builder) {
///     actions.AddInstant("SetActive", [](const SetActiveParams& p) { … });
///     actions.AddInstant("ClaimCurrency", [](Wallet& wallet, const ClaimParams& p) { wallet.Claim(p.amount); });
///     actions.AddCoroutine("BuildCards", builder, &CardBuilder::CoBuild);
///     actions.Add<AlphaToAction>("AlphaTo");
///   }
///
/// Parameters that are records come from the item's "MethodParams", `const ActionParams&` is all of them, and
/// references are services of the context. Constructors declare theirs with `INJECT`. A name given twice is an error.
class EventSequencerActionMap {
 public:
  EventSequencerActionMap() = default;
  INJECT(EventSequencerActionMap(const SharedActions& shared));

  /// A function that does all at once.
  template <class Function>
  void AddInstant(std::string_view name, Function function) {
    using Call = detail::ActionCall<typename detail::SignatureOf<Function>::Type>;
    AddInstantRow(name, Call::Instant(std::move(function)), &Call::AddRecords);
  }
  template <class Target, class Method>
  void AddInstant(std::string_view name, Target& target, Method method) {
    using Call = detail::ActionCall<typename detail::SignatureOf<Method>::Type>;
    AddInstantRow(name, Call::Instant(detail::BoundMethod<Target, Method>{&target, method}), &Call::AddRecords);
  }

  /// A function that answers a `Task<>`, or a `TaskHandle` of a task that a service has started. Fast-forward lets it
  /// run to its end, but goes on with the following items at once.
  template <class Function>
  void AddCoroutine(std::string_view name, Function function) {
    using Call = detail::ActionCall<typename detail::SignatureOf<Function>::Type>;
    AddRow(name, {Call::Coroutine(std::move(function)), &Call::AddRecords});
  }
  template <class Target, class Method>
  void AddCoroutine(std::string_view name, Target& target, Method method) {
    using Call = detail::ActionCall<typename detail::SignatureOf<Method>::Type>;
    AddRow(name, {Call::Coroutine(detail::BoundMethod<Target, Method>{&target, method}), &Call::AddRecords});
  }

  /// A class, for actions that have more to say about their time or about fast-forward.
  template <std::derived_from<SequenceAction> T>
  void Add(std::string_view name) {
    if constexpr (requires { typename T::Injected; }) {
      AddClass<T>(name, static_cast<typename T::Injected*>(nullptr));
    } else {
      AddRow(name, {[](Uses<>, const ActionParams&) { return std::make_unique<T>(); }});
    }
  }

  /// The actions of `other` whose names are free here.
  void AddMissing(const EventSequencerActionMap& other);

  /// A new action; throws a `ConfigException` for a name that nobody added.
  std::unique_ptr<SequenceAction> Get(std::string_view name, const ActionParams& params, Uses<> services) const;
  bool Contains(std::string_view name) const { return Find(name) != nullptr; }
  /// What the action reads from its parameters; empty when it takes them as they are.
  detail::RecordList RecordsOf(std::string_view name) const;
  std::vector<std::string> Names() const;

 private:
  using AddRecords = void (*)(detail::RecordList& records);

  template <class T, class... Parameters>
  void AddClass(std::string_view name, T (*)(Parameters...)) {
    using Call = detail::ActionCall<void(Parameters...)>;
    AddRow(name, {&Call::template New<T>, &Call::AddRecords});
  }
  void AddInstantRow(std::string_view name, std::function<void(Uses<>, const ActionParams&)> function,
                     AddRecords addRecords);
  void AddRow(std::string_view name, detail::ActionRow row);
  const detail::ActionRow* Find(std::string_view name) const;

  const EventSequencerActionMap* shared_ = nullptr;
  OrderedMap<std::string, detail::ActionRow> rows_;
};

/// The actions that all contexts have.
struct SharedActions {
  EventSequencerActionMap map;
};

}  // namespace velkor::sequencer
