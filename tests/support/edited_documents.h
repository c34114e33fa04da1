#pragma once

#include "config/documents/yendra_config_loader.h"
#include "server/documents.h"
#include "tests/support/simulated_program.h"
#include "tests/support/test_context.h"

#include <cstddef>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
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

  /// Replaces a text wherever it occurs in the document, which is written without spaces.
  void EditText(const std::string& id, std::string_view before, std::string_view after) {
    std::string text = server::ContentDocuments::Read("content").byId.At(id).json.ToText();
    if (text.find(before) == std::string::npos) throw std::invalid_argument(id + " lacks " + std::string(before));
    for (size_t at = 0; (at = text.find(before, at)) != std::string::npos; at += after.size())
      text.replace(at, before.size(), after);
    edited[id] = Json::Parse(text);
  }

  /// A drawer of its own in the upper left corner of that game, as another author may have one.
  void AddDrawer(const std::string& game) {
    Json document = server::ContentDocuments::Read("content").byId.At(game).json;
    Json elements = document["Elements"], views = document["Views"];
    elements.Append(
        Json::Parse(R"({"Id": "Drawer", "ConfigId": "SampleElementDrawer", "BindingModules": ["widgetexpander"]})"));
    views.Append(Json::Parse(R"({"GameObjectName": "Drawer", "InstantiatableId": "Drawer", "Anchor": "UpperLeft",
      "Offset": {"x": 260, "y": -200, "z": -200}})"));
    edited[game] = document.Set("Elements", elements).Set("Views", views);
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
