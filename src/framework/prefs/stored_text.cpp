/*
 * Stores texts in files and, for some, keeps a second copy under a checksum. A read compares the
 * two copies: a valid backup wins and repairs the main file, and without one the main file renews
 * the backup. A repair that fails is logged, and the caller still gets the text.
 */
#include "framework/prefs/stored_text.h"

#include "base/files.h"
#include "base/log/log.h"
#include "base/text/hash.h"

namespace velkor {
namespace {

std::string WithChecksum(std::string_view text) { return fmt::format("{:08x}\n{}", Fnv1a(text), text); }

std::optional<std::string> ReadIfPossible(StoredText& text) {
  try {
    return text.Read();
  } catch (const std::system_error&) {
    return std::nullopt;
  }
}

}  // namespace

std::optional<std::string> TextFile::Read() { return ReadFile(file_); }

void TextFile::Write(std::string_view text) { WriteFile(file_, text); }

void TextFile::SetAside() {
  if (!std::filesystem::exists(file_)) return;
  std::string aside = file_.string() + ".damaged";
  // For "a.txt" the names tried are "a.txt.damaged", "a.txt.damaged2", "a.txt.damaged3" and so on,
  // until one is free.
  for (int number = 2; std::filesystem::exists(aside); ++number)
    aside = fmt::format("{}.damaged{}", file_.string(), number);
  std::filesystem::rename(file_, aside);
}

std::optional<std::string> BackedUpFile::Read() {
  const std::optional<std::string> backup = ReadBackup();
  // Without a valid backup nothing can stand in for the main file, so an error in reading it
  // reaches the caller instead of passing for a missing text.
  const std::optional<std::string> text = backup ? ReadIfPossible(file_) : file_.Read();
  // Two absent texts are equal as well. Past this line a missing backup therefore means that
  // `text` has a value, which `*text` below relies on.
  if (text == backup) return text;
  try {
    if (backup) {
      Logger::Get("STARTUP").Warn("A missing or damaged file of the profile is restored from its backup.");
      file_.SetAside();
      file_.Write(*backup);
    } else {
      WriteBackup(*text);
    }
  } catch (const std::exception& error) {
    Logger::Get("STARTUP").Error(error, "A file of the profile can't be restored.");
  }
  return backup ? backup : text;
}

void BackedUpFile::Write(std::string_view text) {
  WriteBackup(text);
  file_.Write(text);
}

void BackedUpFile::SetAside() {
  file_.SetAside();
  backup_.SetAside();
}

/// Empty unless its checksum holds.
std::optional<std::string> BackedUpFile::ReadBackup() {
  const std::string content = ReadIfPossible(backup_).value_or("");
  // Without a line break, `npos + 1` wraps to 0 and the whole content becomes the text. Its
  // checksummed form is longer than the content, so the comparison fails, as it does for a missing
  // backup.
  std::string text = content.substr(content.find('\n') + 1);
  return content == WithChecksum(text) ? std::optional(std::move(text)) : std::nullopt;
}

void BackedUpFile::WriteBackup(std::string_view text) { backup_.Write(WithChecksum(text)); }

}  // namespace velkor
