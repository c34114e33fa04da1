/*
 * Checks that a zip archive is read correctly, from a file or from memory, and that damage or
 * absurd sizes end in an exception, not in wrong text. A small archive embedded as Base64 serves
 * as the good case and, cut short or with a byte changed, as the bad ones.
 */
#include "config/assets/zip_archive.h"

#include "base/files.h"
#include "base/text/base64.h"
#include "tests/support/make_zip.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor::config {

/// Made by Python: "Rules/Fox.txt" is packed, "Owl.txt" is stored.
constexpr std::string_view kArchive =
    "UEsDBBQAAAAIAAAAIQB3EgnKHAAAAKQBAAANAAAAUnVsZXMvRm94LnR4dHPLr0gtVkjOz01VSCxRyMtMzyjRU3AbFRxMggBQSwMEFAAAAAAAAAAh"
    "AD3O92oKAAAACgAAAAcAAABPd2wudHh0T3dscywgdG9vLlBLAQIUAxQAAAAIAAAAIQB3EgnKHAAAAKQBAAANAAAAAAAAAAAAAACAAQAAAABSdWxl"
    "cy9Gb3gudHh0UEsBAhQDFAAAAAAAAAAhAD3O92oKAAAACgAAAAcAAAAAAAAAAAAAAIABRwAAAE93bC50eHRQSwUGAAAAAAIAAgBwAAAAdgAAAAAA";

/// What can be read of it, "broken" where that throws.
std::string ReadAll(std::string content) {
  try {
    ZipArchive archive(std::move(content));
    // A name that isn't found adds nothing, so the result may be the text of just one file, or
    // empty.
    return archive.Read("Rules/Fox.txt").value_or("") + archive.Read("Owl.txt").value_or("");
  } catch (const std::runtime_error&) {
    return "broken";
  }
}

TEST(ZipArchiveTest, GivesItsFiles) {
  const TemporaryFolder folder;
  WriteFile(folder / "Bundle.zip", DecodeBase64(kArchive));
  ZipArchive bundle(folder / "Bundle.zip");
  EXPECT_EQ(bundle.Read("Owl.txt"), "Owls, too.");
  EXPECT_EQ(bundle.Read("rules/fox.TXT")->substr(0, 21), "Foxes come at night. ");
  EXPECT_EQ(bundle.Read("Rules/Fox.txt")->size(), 420);
  // A file is found by its whole path, ignoring case; its bare name gives nothing and does not
  // throw.
  EXPECT_EQ(bundle.Read("Fox.txt"), std::nullopt);
  EXPECT_THROW(ZipArchive(folder / "Missing.zip"), std::runtime_error);
}

TEST(ZipArchiveTest, RefusesAHugeFileBeforeAllocatingIt) {
  std::string archive = MakeZip({{"Bomb", std::string(2 << 20, 'x')}});
  // The last such signature starts the file's entry in the central directory, behind the data.
  // Byte 27 of the entry is the highest of its unpacked size, so 2 MB, 0x00200000, becomes
  // 0x70200000.
  const size_t entry = archive.rfind("PK\1\2");
  archive[entry + 10] = 8;     // deflated
  archive[entry + 27] = 0x70;  // to nearly 2 GB
  EXPECT_THAT([&] { ZipArchive(archive).Read("Bomb"); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("too large")));
}

TEST(ZipArchiveTest, NoticesDamage) {
  const std::string archive = DecodeBase64(kArchive), whole = ReadAll(archive);
  for (size_t i = 0; i < archive.size(); i += 5) {
    EXPECT_EQ(ReadAll(archive.substr(0, i)), "broken") << i;
    std::string damaged = archive;
    // Flipping all eight bits makes sure that the byte changes.
    damaged[i] = static_cast<char>(damaged[i] ^ 0xFF);
    const std::string read = ReadAll(damaged);
    // Some bytes mean nothing here, and a damaged name is one that isn't found.
    EXPECT_TRUE(read == "broken" || whole.find(read) != whole.npos) << i << ": " << read;
  }
}

}  // namespace velkor::config
