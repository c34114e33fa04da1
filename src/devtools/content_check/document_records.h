#pragma once

#include "base/reflect/record_check.h"
#include "devtools/content_check/content_index.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace velkor::devtools {

class NameCheck;

/// Reads each document as the records that features give it.
class DocumentRecords {
 public:
  using NamesByScript = std::map<std::string, std::vector<RecordCheck::Name>>;

  DocumentRecords(const ContentIndex& index, NameCheck& names) : index_(index), names_(names) {}

  /// A document names another one, which is read as the rule says.
  void AddReference(const std::string& path, const std::string& id, const config::DocumentTypes::Rule& rule,
                    const DocumentReport& report);
  /// In the sequences of a document.
  void AddNames(const std::string& id, std::vector<RecordCheck::Name> names);
  /// Once all references are known. `ofScripts` is what the document's scripts name.
  void Check(const std::string& id, const NamesByScript& ofScripts, const DocumentReport& report);

 private:
  using Reader = config::DocumentTypes::Reader;

  void CheckAs(Reader read, const std::string& id, const NamesByScript& ofScripts, const DocumentReport& report);
  void AddScriptNames(const std::string& script, std::vector<RecordCheck::Name> names,
                      const std::vector<RecordCheck::Name>& ofDocument);

  const ContentIndex& index_;
  NameCheck& names_;
  OrderedMap<std::string, std::set<Reader>> readers_;
  OrderedMap<std::string, std::vector<RecordCheck::Name>> sequenceNames_;
};

}  // namespace velkor::devtools
