/*
 * Implements a container of services with a life in phases: New, Binding, Open, Closing, Closed.
 * `Start` collects the modules' bindings into the table and then runs their later hooks. `Find`
 * looks a key up here and then in the parents, and `Resolve` makes the object on first request.
 * `Close` ends the children first, then tells listeners and modules. The services themselves are
 * freed later through `Freeing`, in reverse order of creation.
 */
#include "framework/context.h"

#include "base/log/log.h"
#include "base/reflect/binding_recorder.h"
#include "framework/context_binding_module.h"

#include <cxxabi.h>

#include <typeinfo>
#include <unordered_set>

namespace velkor {

using detail::Binding;

namespace {

struct HashOfKey {
  size_t operator()(const BindingKey& key) const {
    size_t hash = std::hash<const void*>()(key.type);
    // An unnamed key hashes by its type alone. Otherwise text and number both count, so names that
    // differ only in number usually land apart.
    if (!key.name.IsEmpty()) hash ^= std::hash<std::string_view>()(key.name.text) * 31 + size_t(key.name.number);
    return hash;
  }
};

/// Asks for what a class may look up later.
struct Check {
  void (*ask)(Services& services);
  TypeKey asker;
  bool operator==(const Check&) const = default;
};

struct HashOfCheck {
  size_t operator()(const Check& check) const {
    return std::hash<const void*>()(check.asker) * 31 + std::hash<void (*)(Services&)>()(check.ask);
  }
};

// Names a module in error messages. Null stands for objects that were added to the context
// directly.
std::string NameOf(const ContextBindingModule* module) {
  if (!module) return "the context's owner";
  int status = 0;
  // The demangler allocates with `malloc`, hence `std::free`. It returns null on failure, and then
  // the raw type name has to do.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(*module).name(), nullptr, nullptr, &status), &std::free);
  return name ? name.get() : typeid(*module).name();
}

}  // namespace

/// A key's binding, and where in it the object is as that type sees it.
struct Context::Place {
  Binding* binding;
  // An index into the binding's `object` array. Key number i uses slot i + 1, so the first key
  // reads slot 1.
  size_t view;
};

struct Context::Table {
  std::unordered_map<BindingKey, Place, HashOfKey> places;
  // Owns replaced and unbound bindings, too. Held by pointer, so a `Place` stays valid when the
  // vector grows.
  std::vector<std::unique_ptr<Binding>> bindings;
  std::vector<Binding*> made;  // in order of creation
  std::vector<Check> checks;
  std::unordered_set<Check, HashOfCheck> knownChecks;
};

/// Lives from the context's end to the end of the frame.
struct Context::Freeing {
  Shared<Context> context;
  ~Freeing() { context->FreeServices(); }
};

void Context::Closer::operator()(Context* context) const {
  context->Close();
  // Empties the member before the reference is released, as that release may destroy the context.
  std::exchange(context->self_, {});
}

Context::Pointer Context::Create(TaskLoop& loop) { return Pointer(new Context(loop, nullptr)); }

Context::Pointer Context::Create(Context& parent) {
  // `Close` goes through the children only once, so a child added during or after that would be
  // left open.
  if (parent.phase_ >= Phase::Closing) throw std::logic_error("Cannot create a child of a closed Context");
  return Pointer(new Context(parent.runner_.Loop(), &parent));
}

Context::Context(TaskLoop& loop, Context* parent)
    : self_(this),
      parent_(parent),
      runner_(loop, [this](const std::exception_ptr& error) { OnTaskError(error); }),
      table_(std::make_unique<Table>()) {
  if (parent) {
    // A plain pointer is enough: the child holds its parent through `parent_` and takes itself off
    // this list in `FreeServices`.
    parent->children_.push_back(this);
  } else {
    // Only the first context binds the loop. Its descendants find it through their parents.
    AddCrossContextValue(loop);
  }
  AddValueBinding(*this);
  AddValueBinding(runner_);
  // Among the first objects on the `made` list, so it is freed after the services made later.
  AddValueBinding(std::make_unique<ContextDestroyedSignal>());
}

// Does nothing more if `Freeing` has already run, since the lists are empty by then.
Context::~Context() { FreeServices(); }

void Context::AddModule(std::unique_ptr<ContextBindingModule> module) {
  if (phase_ != Phase::New) throw std::logic_error("Cannot add module after starting Context");
  module->context_ = this;
  modules_.push_back(std::move(module));
}

void Context::Start() {
  if (phase_ != Phase::New) throw std::logic_error("Cannot start context twice");
  phase_ = Phase::Binding;
  const Shared<Context> keep(this);  // a hook may close it
  for (auto& module : modules_) {
    // Counted before the hook runs, so that a module whose `OnBind` closes the context or throws
    // still gets its `OnRemove` on closing.
    ++boundModules_;
    module->OnBind();
    if (phase_ != Phase::Binding) return;
    // Taken in before the next module's `OnBind`, so that a later module can replace or remove
    // these bindings.
    AddBindings(*module);
  }
  phase_ = Phase::Open;
  const auto runAll = [this](void (ContextBindingModule::*hook)()) {
    for (size_t i = 0; i < modules_.size() && phase_ == Phase::Open; ++i) {
      ContextBindingModule& module = *modules_[i];
      (module.*hook)();
      // Nothing collects bindings after the first step, so one declared in a later hook would be
      // lost silently. It is reported as an error instead.
      if (module.bindings_.empty()) continue;
      throw BindingException(fmt::format("{} is bound by {} after its OnBind",
                                         BindingKey{module.bindings_[0]->keys[0], {}}.ToText(), NameOf(&module)));
    }
  };
  runAll(&ContextBindingModule::OnPostBind);
  if (phase_ == Phase::Open) Get<IContextPostBinder>().PostBindings();
  runAll(&ContextBindingModule::OnInit);
  runAll(&ContextBindingModule::OnLaunch);
}

void Context::Close() {
  if (phase_ >= Phase::Closing) return;
  phase_ = Phase::Closing;
  const Shared<Context> keep(this);  // its owner may release it meanwhile
  // Youngest child first, while this context's services can still be had.
  for (size_t i = children_.size(); i-- > 0;) children_[i]->Close();
  // Listeners and `OnRemove` hooks run in the Closing phase, in which services can still be found
  // and even made.
  Get<ContextDestroyedSignal>().Dispatch();
  for (size_t i = 0; i < boundModules_; ++i) {
    // One module's failure is logged and doesn't keep the others from their `OnRemove`.
    try {
      modules_[i]->OnRemove();
    } catch (...) {
      Logger::Get("DEFAULT").Error("{} failed while its context closed: {}", NameOf(modules_[i].get()),
                                   MessageOf(std::current_exception()));
    }
  }
  phase_ = Phase::Closed;
  runner_.Close();
  // Code that is still running may hold references to services, so they live on until the loop
  // frees this object, which also keeps the context alive.
  runner_.Loop().FreeLater(std::make_unique<Freeing>(keep));
}

void Context::FreeServices() {
  while (!children_.empty()) children_.back()->FreeServices();
  // Each binding leaves the list before it is freed, so it can't be freed twice if its destructor
  // leads back here.
  while (!table_->made.empty()) {
    Binding* last = table_->made.back();
    table_->made.pop_back();
    last->Free();
  }
  // Also what ends the parent's loop over its children above.
  if (parent_) std::erase(parent_->children_, this);
}

void Context::OnTaskError(const std::exception_ptr& error) {
  try {
    if (auto* handler = TryGet<IExceptionHandler>()) return handler->Handle(error);
  } catch (...) {
    const std::exception_ptr failure = std::current_exception();
    // A handler may throw the error it was given to pass it on. Then only the line below logs it;
    // a different error is logged as well.
    if (failure != error) Logger::Get("DEFAULT").Error("The exception handler failed: {}", MessageOf(failure));
  }
  Logger::Get("DEFAULT").Error("A task failed: {}", MessageOf(error));
}

// A null `manage` means that the object belongs to someone else.
void Context::AddObject(TypeKey type, void* object, detail::ManageObject manage, bool crossContext) {
  auto binding = std::make_unique<Binding>();
  binding->keys[0] = type;
  binding->object = {object, object};
  binding->SetObject(manage);
  binding->crossContext = crossContext;
  Add(std::move(binding));
}

void Context::AddBindings(ContextBindingModule& module) {
  // Leaves the module's list empty, which `Start` relies on to notice late bindings.
  for (auto& binding : std::exchange(module.bindings_, {})) {
    if (binding->removes) {
      table_->places.erase({binding->keys[0], binding->name});
      continue;
    }
    if (auto* recorder = BindingRecorder::Current()) {
      std::vector<BindingKey> keys;
      for (size_t i = 0; i < binding->keys.size() && binding->keys[i]; ++i) {
        keys.push_back({binding->keys[i], binding->name});
      }
      recorder->AddBinding(*this, std::move(keys), !binding->perContext);
    }
    Add(std::move(binding));
  }
}

// Enters a binding under each of its keys. Without `replaces`, a key that is already taken is an
// error; with it, the new binding takes over, or is simply added if there was none.
void Context::Add(std::unique_ptr<Binding> added) {
  Binding& binding = *table_->bindings.emplace_back(std::move(added));
  // Done before the keys are entered, so that an object whose key turns out to be taken is still
  // freed with the context.
  if (binding.state == Binding::State::Made) table_->made.push_back(&binding);
  for (size_t i = 0; i < binding.keys.size() && binding.keys[i]; ++i) {
    const BindingKey key{binding.keys[i], binding.name};
    const Place place{&binding, i + 1};
    const auto [present, isNew] = table_->places.try_emplace(key, place);
    if (isNew) continue;
    if (!binding.replaces) {
      throw BindingException(fmt::format("{} is bound by {} and again by {}; to replace it, use Rebind", key.ToText(),
                                         NameOf(present->second.binding->module), NameOf(binding.module)));
    }
    present->second = place;
  }
}

void* Context::Find(const BindingKey& key) {
  for (Context* context = this; context; context = context->parent_.Get()) {
    const auto found = context->table_->places.find(key);
    if (found == context->table_->places.end()) continue;
    const Binding& binding = *found->second.binding;
    // A parent's private binding doesn't end the search: a grandparent may still have a
    // cross-context one.
    if (context != this && !binding.crossContext) continue;
    // Until all modules have bound, a later one may replace this binding, so only existing objects
    // are given out.
    if (binding.state != Binding::State::Made && context->phase_ < Phase::Open) continue;
    // A closed context makes nothing more, but a button that has closed its dialog goes on to its next action.
    const bool isMadeHere = context != this && binding.perContext && binding.type && phase_ != Phase::Closed;
    if (!isMadeHere) return context->Resolve(found->second);
    // A per-context service of a parent is copied as a binding, not as an object. The first
    // request in a child makes the child's own, and later requests find it in the child's table at
    // once.
    return phase_ < Phase::Open ? nullptr : Resolve(CopyForThis(key, binding));
  }
  return nullptr;
}

// Serves types that no module has bound. The new object belongs to this context and is found by
// the next request.
void* Context::FindOrMake(TypeKey type, detail::ManageObject manage) {
  if (void* object = Find({type, {}})) return object;
  std::array<void*, 2> object{};
  manage(this, object.data());
  AddObject(type, object[1], manage);
  return object[1];
}

// Completes the sentence of an error message, so each answer begins in mid-sentence.
std::string Context::WhyMissing(const BindingKey&) {
  if (phase_ == Phase::Closed) return "but its context is closed";
  if (phase_ < Phase::Open) return "which can't be had before all modules have bound";
  return "which no module of its context or the parents binds";
}

void* Context::Resolve(const Place& place) {
  Binding& binding = *place.binding;
  // Catches circles: if A needs B and B needs A, the second request for A finds it in this state.
  if (binding.state == Binding::State::Making) {
    throw BindingException(fmt::format("{}{}, which is being made. Let one of them take a Lazy",
                                       detail::Asking::Chain(), binding.type->name));
  }
  if (binding.state == Binding::State::Unmade) {
    if (phase_ == Phase::Closed) return nullptr;
    binding.state = Binding::State::Making;
    try {
      detail::Asking asking(binding.type);
      binding.manage(this, binding.object.data());
    } catch (...) {
      // A later request may try again instead of being taken for a circle.
      binding.state = Binding::State::Unmade;
      throw;
    }
    binding.state = Binding::State::Made;
    // Added only after `manage` returns, so whatever it asked for comes earlier in the list. If A
    // takes B, the order is B, A, and A is freed first.
    table_->made.push_back(&binding);
  }
  return binding.object[place.view];
}

/// From now on this context has its own.
const Context::Place& Context::CopyForThis(const BindingKey& key, const Binding& binding) {
  Binding& copy = *table_->bindings.emplace_back(std::make_unique<Binding>());
  copy.keys = binding.keys;
  copy.name = binding.name;
  copy.type = binding.type;
  copy.manage = binding.manage;
  copy.module = binding.module;
  // Grandchildren can find this copy in turn, and then make their own from it.
  copy.crossContext = copy.perContext = true;
  for (size_t i = 0; i < copy.keys.size() && copy.keys[i]; ++i) {
    // Leaves alone any key that this context has bound for itself.
    table_->places.try_emplace({copy.keys[i], copy.name}, Place{&copy, i + 1});
  }
  // Elements of an `unordered_map` stay put when it grows, so `Resolve` can use this reference
  // while making the service adds others.
  return table_->places.at(key);
}

void Context::AddCheck(void (*ask)(Services&)) {
  const Check check{ask, detail::Asking::Now()};
  // The same question from the same asker is kept once, however often the asker is made.
  if (table_->knownChecks.insert(check).second) table_->checks.push_back(check);
}

std::vector<std::string> Context::CheckBindings() {
  std::vector<std::string> faults;
  const auto attempt = [&faults](const auto& action) {
    try {
      action();
    } catch (const std::exception& error) {
      faults.emplace_back(error.what());
    }
  };
  // By index: making services may add bindings and checks.
  for (size_t i = 0; i < table_->bindings.size(); ++i) {
    Binding& binding = *table_->bindings[i];
    const auto place = table_->places.find({binding.keys[0], binding.name});
    // A binding that lost its first key to another, or had it removed, is not made.
    const bool isReplaced = place == table_->places.end() || place->second.binding != &binding;
    if (!isReplaced) attempt([&] { Resolve(place->second); });
  }
  for (size_t i = 0; i < table_->checks.size(); ++i) {
    // Copied, because the question may add checks and move the vector's elements.
    const Check check = table_->checks[i];
    attempt([&] {
      // Restores the original asker, so that a failure is put down to the class that will need the
      // service.
      detail::Asking asking(check.asker);
      check.ask(*this);
    });
  }
  for (size_t i = 0; i < children_.size(); ++i) {
    if (children_[i]->phase_ == Phase::Open)
      std::ranges::move(children_[i]->CheckBindings(), std::back_inserter(faults));
  }
  return faults;
}

}  // namespace velkor
