#pragma once

#include "devtools/content_check/document_records.h"

namespace velkor::devtools {

/// What the event actions of buttons, presets, games and campaigns name.
class EventActionCheck {
 public:
  EventActionCheck(const ContentIndex& index, DocumentRecords& records, NameCheck& names)
      : index_(index), records_(records), names_(names) {}

  /// Anything that isn't an event action has nothing that this looks at.
  void Check(const JsonPlace& at, const DocumentReport& report);

 private:
  void CheckActionId(const JsonPlace& at, const DocumentReport& report);
  void CheckModules(const JsonPlace& at, const DocumentReport& report) const;
  void CheckPartialBonusGame(const JsonPlace& at, const DocumentReport& report);

  const ContentIndex& index_;
  DocumentRecords& records_;
  NameCheck& names_;
};

}  // namespace velkor::devtools
