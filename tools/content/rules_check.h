#pragma once

#include "devtools/content_check/mistakes.h"
#include "server/documents.h"

#include <vector>

/// Whether documents tell players what the server's rules do: levels, prices and challenges.
std::vector<velkor::devtools::ContentMistake> CheckDocumentsAgainstRules(
    const velkor::devtools::Content& content,
    const std::vector<velkor::server::ContentDocuments::FromRules>& fromRules);
