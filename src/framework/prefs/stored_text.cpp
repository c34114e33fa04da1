#include "framework/prefs/stored_text.h"

#include "base/files.h"

namespace velkor {

std::optional<std::string> TextFile::Read() { return ReadFile(file_); }

void TextFile::Write(std::string_view text) { WriteFile(file_, text); }

void TextFile::SetAside() { std::filesystem::rename(file_, file_.string() + ".damaged"); }

}  // namespace velkor
