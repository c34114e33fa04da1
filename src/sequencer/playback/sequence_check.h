#pragma once

#include "base/json/json.h"
#include "sequencer/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// "LobbyCard", "Open", "a", "MethodParams.Duration: expected a number, found text \"long\"".
struct SequenceMistake {
  std::string document, sequence, item, message;  // the message begins with the key
  std::string ToText() const;
};

/// Everything that is wrong with a document's "EventSequences": ids that lead nowhere, unknown actions, keys and values
/// of events, values of the wrong type. The current `RecordCheck` gets the names in them.
std::vector<SequenceMistake> CheckSequences(std::string_view document, const Json& sequences,
                                            const EventSequencerActionMap& actions, const ViewLookup& views);

/// What the values of this parameter name, such as "symbol"; empty for others.
std::string_view KindOfEventParam(std::string_view param);

}  // namespace velkor::sequencer
