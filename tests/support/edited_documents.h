#pragma once

#include "config/documents/yendra_config_loader.h"
#include "tests/support/simulated_program.h"
#include "tests/support/test_context.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace velkor {

/// The server's documents, with some of them replaced. A null one can't be loaded.
struct EditedDocuments final : config::IYendraConfigLoader {
  explicit EditedDocuments(SimulatedProgram& program) : program(program) {}
  /// Call it from the program's `bind`.
  void Bind(TestModule& module) {
    module.Bind<config::YendraConfigLoader>().ToSelf();
    module.Rebind<config::IYendraConfigLoader>().To(*this).CrossContext();
  }

  Task<std::shared_ptr<const void>> CoGetConfig(std::string id, const config::ConfigType& type) override {
    if (!edited.contains(id)) co_return co_await Original().CoGetConfig(id, type);
    co_return edited[id] ? config::ReadConfig(edited[id], type) : nullptr;
  }
  TaskHandle BatchLoadConfigs(std::vector<std::string> ids) override { return Original().BatchLoadConfigs(ids); }
  ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() override { return unloaded; }
  config::IYendraConfigLoader& Original() { return program.Get<config::YendraConfigLoader>(); }

  SimulatedProgram& program;
  std::map<std::string, Json> edited;
  Signal<std::vector<std::string>> unloaded;
};

}  // namespace velkor
