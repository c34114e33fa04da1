/*
 * Checks that files are written whole or not at all, are readable by their owner alone, and that
 * names which could lead out of a folder are recognised. Each test that touches the disk works in
 * a TemporaryFolder of its own.
 */
#include "base/files.h"

#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

namespace fs = std::filesystem;

TEST(FilesTest, ContentComesBackWhole) {
  TemporaryFolder folder;
  std::string content(100'000, 'x');
  // A zero byte must not end the content early.
  content[500] = '\0';
  WriteFile(folder / "a" / "b" / "file", content);
  EXPECT_EQ(ReadFile(folder / "a" / "b" / "file"), content);
  EXPECT_EQ(ReadFile(folder / "other"), std::nullopt);
  // A missing file is an ordinary answer, nullopt; a path that can't be read as a file throws.
  EXPECT_THROW(ReadFile(folder / "a"), std::system_error);
}

TEST(FilesTest, AFailedWriteLeavesTheOldFileAndNothingElse) {
  TemporaryFolder folder;
  // A folder with content stands where the file should go, so the write can't succeed.
  fs::create_directory(folder / "taken");
  WriteFile(folder / "taken" / "old", "old");
  EXPECT_THROW(WriteFile(folder / "taken", "new"), std::system_error);
  EXPECT_EQ(ReadFile(folder / "taken" / "old"), "old");
  // Only "taken" is left, so the failed write has removed whatever it had put beside it.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path()), {}), 1);
}

TEST(FilesTest, OnlyTheOwnerCanRead) {
  TemporaryFolder folder;
  WriteFile(folder / "inner" / "file", "secret");
  EXPECT_EQ(fs::status(folder / "inner" / "file").permissions(), fs::perms::owner_read | fs::perms::owner_write);
  EXPECT_EQ(fs::status(folder / "inner").permissions(), fs::perms::owner_all);
}

TEST(FilesTest, PlainNamesStayInTheirFolder) {
  for (const char* name : {"AppConfig.json", "..hidden", "two words"}) EXPECT_TRUE(IsPlainFileName(name)) << name;
  // Both kinds of slash and the colon are refused on every platform. Dots matter only if the name
  // is exactly "." or "..", so "..hidden" passes.
  for (const char* name : {"", ".", "..", "a/b", "../b", "/etc/passwd", "a\\b", "http://host", "C:"}) {
    EXPECT_FALSE(IsPlainFileName(name)) << name;
  }
}

}  // namespace
}  // namespace velkor
