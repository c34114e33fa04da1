#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor {

/// A text that outlives the program: a file, or an entry in the device's key store. All of it may fail with an
/// exception.
class StoredText {
 public:
  virtual ~StoredText() = default;
  /// Empty when there is none.
  virtual std::optional<std::string> Read() = 0;
  /// Replaces the whole in one step. Called on threads, once at a time.
  virtual void Write(std::string_view text) = 0;
  /// Moves a damaged or obsolete text out of the way, for whoever wants to rescue it. Earlier ones are kept.
  virtual void SetAside() = 0;
};

/// Only the owner can read it.
class TextFile final : public StoredText {
 public:
  explicit TextFile(std::filesystem::path file) : file_(std::move(file)) {}
  std::optional<std::string> Read() override;
  void Write(std::string_view text) override;
  void SetAside() override;

 private:
  std::filesystem::path file_;
};

/// A file with a second copy that has a checksum, for what must not be lost. The copy is written first, so while its
/// checksum holds it is the truth, and a missing or damaged file is restored from it.
class BackedUpFile final : public StoredText {
 public:
  explicit BackedUpFile(const std::filesystem::path& file) : file_(file), backup_(file.string() + ".backup") {}

  std::optional<std::string> Read() override;
  void Write(std::string_view text) override;
  void SetAside() override;

 private:
  std::optional<std::string> ReadBackup();
  void WriteBackup(std::string_view text);

  TextFile file_, backup_;
};

}  // namespace velkor
