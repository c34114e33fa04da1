#pragma once

#include "config/config_loader.h"

#include <exception>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace velkor::config {

/// A document in memory. Its text is parsed once, and read once into each kind of record that somebody asks for.
class ConfigDocument {
 public:
  explicit ConfigDocument(std::filesystem::path file) : file_(std::move(file)) {}
  /// The text, and what it says.
  ConfigDocument(std::string text, Json tree) : text_(std::move(text)), tree_(std::move(tree)) {}

  /// Reads and parses the file, on any thread. Whoever comes second waits for the first.
  void Prepare();
  /// Throws what is wrong with the document.
  std::shared_ptr<const void> Read(const ConfigType& type);

  const std::string& Text() const { return text_; }
  bool IsFromFile() const { return !file_.empty(); }
  /// Whether anybody has it.
  bool IsInUse() const { return !records_.empty(); }

 private:
  Json Parse() const;

  std::filesystem::path file_;
  std::once_flag prepared_;
  std::string text_;
  Json tree_;  // until the first record has been read
  std::exception_ptr error_;
  std::vector<std::pair<TypeKey, std::shared_ptr<const void>>> records_;
};

}  // namespace velkor::config
