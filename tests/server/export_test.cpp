/*
 * Exports each edition into a temporary folder of its own and follows the references from file to
 * file: from the manifest to the documents, from the asset manifests to the hash, and from there
 * to the bundles.
 */
#include "server/export.h"

#include "base/files.h"
#include "base/json/json.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::server {
namespace {

using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

/// Whatever the exported documents and manifests name lies in the folder.
TEST(ExportTest, HasAllThatAServerNeeds) {
  constexpr std::string_view kUrl = "https://game.example/";
  for (const std::string& edition : ListEditions("content")) {
    SCOPED_TRACE(edition);
    const TemporaryFolder folder;
    Export({.edition = edition, .url = std::string(kUrl)}, folder.Path());
    // A missing file reads as "{}", so it fails a check that names it instead of ending the test
    // with an exception.
    const auto read = [&](const std::string& file) { return ReadFile(folder / file).value_or("{}"); };

    const Json manifest = Json::Parse(read("Manifest.json"));
    EXPECT_THAT(manifest["YendraConfigUrl"].AsText(), StartsWith(kUrl));
    const Json& documents = manifest["Manifest"]["ManifestList"];
    // Without a lower bound, an empty list would let the loop below pass unseen.
    EXPECT_GT(documents.Size(), 100u);
    for (const auto& [id, version] : documents.Members()) {
      const std::string document = read(fmt::format("documents/{}.json", id));
      EXPECT_NE(document, "{}") << id;
      EXPECT_THAT(document, Not(HasSubstr("{ServerUrl}"))) << id;
      EXPECT_THAT(document, Not(HasSubstr("{AssetHash}"))) << id;
    }

    const Json assets = Json::Parse(read("documents/AssetManifests.json"));
    const std::string hash(assets["AssetManifests"]["Android"][0]["Hash"].AsText());
    const Json bundles = Json::Parse(read(fmt::format("assets/{}/AssetManifest.json", hash)))["bundles"];
    EXPECT_GT(bundles.Size(), 10u);
    for (const auto& [name, bundle] : bundles.Members()) {
      const std::string file = fmt::format("assets/{}{}", bundle["route"].AsText(), bundle["file"].AsText());
      // A missing bundle counts as the two bytes of "{}" and so differs from any other size listed
      // for it.
      EXPECT_EQ(read(file).size(), static_cast<size_t>(bundle["size"].AsLong())) << file;
    }
  }
}

}  // namespace
}  // namespace velkor::server
