#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

/// The whole content; empty when there is no such file. Throws `std::system_error` when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

/// Replaces the file in one step: after a crash or a power cut it holds the old content or the new, never a part.
/// Makes missing folders. Files and folders made here are for their owner's eyes only. Throws `std::system_error`.
/// Waits for the disk, so large or frequent writes belong on a thread.
void WriteFile(const std::filesystem::path& file, std::string_view content);

/// A name that stays in the folder it is joined to. Ask this of every file name that comes from outside.
bool IsPlainFileName(std::string_view name);
/// The same of a path with "/" between its parts.
bool IsPlainPath(std::string_view path);

/// Where this device keeps the files of one profile; profiles share nothing. The folder may not exist yet.
std::filesystem::path DataFolder(std::string_view profile = "default");

}  // namespace velkor
