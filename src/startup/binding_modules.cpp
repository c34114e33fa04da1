#include "startup/binding_modules.h"

namespace velkor::startup {

std::unique_ptr<NamedTable<ContextBindingModule>> ListBindingModules() {
  auto modules = std::make_unique<NamedTable<ContextBindingModule>>();
  // Each feature adds its rows here: AddSlotsModules(*modules);
  return modules;
}

}  // namespace velkor::startup
