#pragma once

#include "base/reflect/named_table.h"
#include "engine/scene/components.h"
#include "framework/context_binding_module.h"

#include <map>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace velkor {

class ILoadable;

/// Everything that features add to the program. A feature registers what it has in one function, and
/// `startup/features.cpp` calls it:
///
///   void AddInbox(FeatureRegistry& features) {
///     features.AddRootModule<InboxBindings>();
///     features.AddModule<InboxDialogBindings>("inbox");
///     features.AddLoadable<InboxModel>();
///     features.AddComponent<InboxBadge>("InboxBadge");
///     features.Table<sequencer::CommonActions>().Add(&AddInboxActions);
///   }
///
/// The root context holds the registry as a service for all contexts.
class FeatureRegistry {
 public:
  using MakeModule = std::unique_ptr<ContextBindingModule> (*)();
  using FindLoadable = ILoadable& (*)(Services&);

  /// A binding module of the root context. Modules bind in the order in which they were added.
  template <class Module>
  void AddRootModule() {
    rootModules_.push_back([]() -> std::unique_ptr<ContextBindingModule> { return std::make_unique<Module>(); });
  }
  /// A binding module that documents name for the contexts of games, elements and dialogs.
  template <class Module>
  void AddModule(std::string_view name) {
    modules_.Add<Module>(name);
  }
  /// A service of the root context that loads at every start and restart. `PostLoad` runs in the order of these calls.
  template <class Service>
  void AddLoadable() {
    loadables_.push_back([](Services& services) -> ILoadable& { return services.Get<Service>(); });
  }
  /// A component class under its name in templates.
  template <class T>
  void AddComponent(std::string_view name) {
    components_.Add<T>(name);
  }
  /// A registry that a higher module defines, such as `sequencer::CommonActions`. Created on first use.
  template <class T>
  T& Table() {
    std::shared_ptr<void>& table = tables_[KeyOf<T>()];
    if (!table) table = std::make_shared<T>();
    return *static_cast<T*>(table.get());
  }

  std::span<const MakeModule> RootModules() const { return rootModules_; }
  NamedTable<ContextBindingModule>& Modules() { return modules_; }
  std::span<const FindLoadable> Loadables() const { return loadables_; }
  Components& GetComponents() { return components_; }

 private:
  std::vector<MakeModule> rootModules_;
  NamedTable<ContextBindingModule> modules_;
  std::vector<FindLoadable> loadables_;
  Components components_;
  std::map<TypeKey, std::shared_ptr<void>> tables_;
};

}  // namespace velkor
