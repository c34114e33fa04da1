#pragma once

#include "devtools/content_check/mistakes.h"
#include "devtools/forward.h"

#include <vector>

namespace velkor::devtools {

class NameCheck;

/// Finds what would fail silently at run time: a document that doesn't read as its record; an unknown key, action,
/// binding module, preset or event parameter; an asset that isn't in its bundle; a view path that no template has; a
/// text that a language lacks. Features describe their documents in `config::DocumentTypes` and their actions in
/// `sequencer::CommonActions` and `sequencer::LocalActions`.
/// `names` gets what the documents name, which other editions and the server's rules may define. A script that can't be
/// read makes the content incomplete.
std::vector<ContentMistake> CheckContent(Content& content, FeatureRegistry& features, NameCheck& names);

}  // namespace velkor::devtools
