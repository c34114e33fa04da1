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
  /// Moves a damaged text out of the way, for whoever wants to rescue it.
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

}  // namespace velkor
