#include "server/documents.h"

#include "base/files.h"

namespace velkor::server {
namespace {

namespace fs = std::filesystem;

Json Merge(Json first, const Json& second, std::string_view key = {}) {
  if (first.IsMissing()) return second;
  if (first.IsArray() && second.IsArray()) {
    for (const Json& item : second.Items()) first.Append(item);
  } else if (first.IsObject() && second.IsObject()) {
    for (const auto& [name, value] : second.Members()) first.Set(name, Merge(first[name], value, name));
  } else if (first != second) {
    throw std::runtime_error(fmt::format("another file of this name has another value for \"{}\"", key));
  }
  return first;
}

void Add(ContentDocuments& documents, const std::string& id, const Json& part, const fs::path& file) {
  const auto* known = documents.byId.Find(id);
  Json merged = known ? Merge(known->json, part) : part;
  ContentDocuments::Document& document = documents.byId[id];
  document.json = std::move(merged);
  document.files.push_back(file);
}

void AddTexts(ContentDocuments& documents, const Json& texts, const fs::path& file) {
  OrderedMap<std::string, Json> termsByLanguage;
  for (const auto& [key, translations] : texts.Members()) {
    for (const auto& [language, text] : translations.Members()) {
      if (language == "Desc") continue;
      Json& terms = termsByLanguage[std::string(language)];
      if (!terms.IsArray()) terms = Json::Array();
      terms.Append(Json::Object({{"Key", key}, {"Value", text}}));
    }
  }
  for (const auto& [language, terms] : termsByLanguage) {
    Add(documents, fmt::format("Localization_{}_default", language),
        Json::Object({{"Language", language}, {"LanguageSource", Json::Object({{"Data", terms}})}}), file);
  }
}

}  // namespace

std::vector<fs::path> ContentDocuments::Files(const fs::path& content) {
  std::vector<fs::path> files;
  for (const char* folder : {"documents", "texts"}) {
    if (!fs::is_directory(content / folder)) continue;
    for (const auto& entry : fs::recursive_directory_iterator(content / folder)) {
      const fs::path extension = entry.path().extension();
      if (extension == ".json" || extension == ".lua") files.push_back(entry.path());
    }
  }
  std::ranges::sort(files);
  return files;
}

ContentDocuments ContentDocuments::Read(const fs::path& content) {
  ContentDocuments documents;
  for (const fs::path& file : Files(content)) {
    try {
      const std::string text = ReadFile(file).value_or("");
      if (*file.lexically_relative(content).begin() == "texts") {
        AddTexts(documents, Json::Parse(text), file);
      } else if (file.extension() == ".lua") {
        Add(documents, file.stem().string(), Json::Object({{"Lua", text}}).ToText(), file);
      } else {
        Add(documents, file.stem().string(), Json::Parse(text), file);
      }
    } catch (const std::exception& error) {
      documents.errors.push_back({file, error.what()});
    }
  }
  return documents;
}

}  // namespace velkor::server
