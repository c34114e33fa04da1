/*
 * Turns a file or a text into JSON and keeps a finished record for each type asked for.
 */
#include "config/documents/config_document.h"

#include "base/files.h"

namespace velkor::config {

Json ConfigDocument::Parse() const {
  return file_.extension() == ".lua" ? Json::Object({{"Lua", text_}}) : Json::Parse(text_);
}

void ConfigDocument::Prepare() {
  if (!IsFromFile()) return;
  std::call_once(prepared_, [this] {
    try {
      text_ = ReadFile(file_).value_or("");
      tree_ = Parse();
    } catch (...) {
      // An exception that left `call_once` would let the next caller run it again; stored, it
      // reaches whoever calls `Read`.
      error_ = std::current_exception();
    }
  });
}

std::shared_ptr<const void> ConfigDocument::Read(const ConfigType& type) {
  for (const auto& [key, record] : records_) {
    if (key == type.key) return record;
  }
  Prepare();
  if (error_) std::rethrow_exception(error_);
  // The tree serves one reading; a second type, or another try, parses the text again.
  Json tree = std::exchange(tree_, {});
  if (!tree) tree = Parse();
  // Documents with scripts come as a text that holds their JSON.
  if (tree.IsText()) tree = Json::Parse(tree.AsText());
  if (!tree) throw JsonError("expected a document, found null");
  return records_.emplace_back(type.key, ReadConfig(tree, type)).second;
}

}  // namespace velkor::config
