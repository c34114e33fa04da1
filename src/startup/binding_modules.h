#pragma once

#include "base/named_table.h"
#include "framework/context_binding_module.h"

#include <memory>

namespace velkor::startup {

/// The modules that configuration names for the contexts of games, elements and dialogs.
std::unique_ptr<NamedTable<ContextBindingModule>> ListBindingModules();

}  // namespace velkor::startup
