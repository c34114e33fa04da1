/*
 * Checks that content means the same whether a field is left out or written with its default.
 * NotingLoader stands in front of the real loader and notes the record types as which each
 * document is read while several slots are opened and left. Check then runs the content check over
 * all documents, either as they are or completed through those types, and both runs must report
 * the same mistakes.
 */
#include "base/containers/collections.h"
#include "config/documents/yendra_config_loader.h"
#include "devtools/content_check/content_check.h"
#include "devtools/content_check/name_check.h"
#include "server/documents.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_context.h"

namespace velkor::devtools {
namespace {

/// Notes the records that the client reads from each document.
struct NotingLoader final : config::IYendraConfigLoader {
  explicit NotingLoader(SimulatedProgram& program) : program(program) {}

  Task<std::shared_ptr<const void>> CoGetConfig(std::string id, const config::ConfigType& type) override {
    // A document may be read as several types, so each is kept once under its id.
    AddDistinct(types[id], &type);
    co_return co_await Original().CoGetConfig(id, type);
  }
  TaskHandle BatchLoadConfigs(std::vector<std::string> ids) override { return Original().BatchLoadConfigs(ids); }
  ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() override { return unloaded; }
  // Looked up at each call, because the fixture builds this loader before a program is running.
  config::IYendraConfigLoader& Original() { return program.Get<config::YendraConfigLoader>(); }

  SimulatedProgram& program;
  std::map<std::string, std::vector<const config::ConfigType*>> types;
  Signal<std::vector<std::string>> unloaded;
};

/// The document with all that it leaves out.
Json Complete(const Json& document, const Json& record) {
  // Lists are matched entry by entry only when equally long; otherwise the document's own list
  // stays.
  if (document.IsArray() && record.IsArray() && document.Size() == record.Size()) {
    Json complete = Json::Array();
    for (size_t i = 0; i < document.Size(); ++i) complete.Append(Complete(document[i], record[i]));
    return complete;
  }
  if (!document.IsObject() || !record.IsObject()) return document;
  Json complete = document;
  // Values of the document win and missing keys come from the record: {"a": {"x": 1}} with {"a":
  // {"x": 1, "y": 0}, "b": 2} becomes {"a": {"x": 1, "y": 0}, "b": 2}.
  for (const auto& [key, value] : record.Members())
    complete.Set(key, document[key].IsMissing() ? value : Complete(document[key], value));
  return complete;
}

struct WrittenDefaultsTest : SlotTest {
  WrittenDefaultsTest() {
    bind = [this](TestModule& module) {
      // The real loader is bound under its own class, so that Original finds it and not the noting
      // loader that now answers for the interface.
      module.Bind<config::YendraConfigLoader>().ToSelf();
      module.Rebind<config::IYendraConfigLoader>().To(loader).CrossContext();
    };
  }
  // The loader is a member of this class and would be gone before the base fixture's destructor
  // runs, so the program that uses it has to stop here.
  ~WrittenDefaultsTest() override { StopProgram(); }

  std::vector<std::string> Check(bool isComplete) {
    Content content{{}, "content", engine->resources};
    for (const auto& [id, document] : server::ContentDocuments::Read("content").byId) {
      const bool isScript = document.json.IsText();
      Json json = isScript ? Json::Parse(document.json.AsText()) : document.json;
      for (const config::ConfigType* type : loader.types[id]) {
        // Scripts are JSON held as text; they are parsed for the check but not completed.
        if (!isComplete || isScript) break;
        FieldContext context;
        const std::shared_ptr<void> record = type->make();
        type->form->Read(context, json, record.get());
        // The completed document is what the next type reads, so the defaults of all its types add
        // up.
        json = Complete(json, type->form->Write(context, record.get()));
      }
      content.documents[id] = {json, {{id, json}}};
    }
    NameCheck names;
    std::vector<std::string> lines;
    for (const ContentMistake& mistake : CheckContent(content, engine->features, names))
      lines.push_back(mistake.ToText());
    return lines;
  }

  NotingLoader loader{*this};
};

TEST_F(WrittenDefaultsTest, MeanTheSameAsTheirAbsence) {
  for (const char* slot : {"LanternMoor", "OwlHours", "ToadstoolTumble", "MoonWheel", "Belfry"}) {
    game = slot;
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(LeaveSlot());
  }
  // Has to precede Check, whose lookup adds an empty entry for each document that was not read.
  EXPECT_GT(loader.types.size(), 50);
  EXPECT_EQ(Check(true), Check(false));
}

}  // namespace
}  // namespace velkor::devtools
