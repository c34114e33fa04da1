#include "server/documents.h"

#include "base/files.h"
#include "tests/support/temporary_folder.h"

namespace velkor::server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

struct DocumentPartsTest : testing::Test {
  void Write(const std::string& path, std::string_view text) {
    std::filesystem::create_directories((folder.Path() / path).parent_path());
    WriteFile(folder.Path() / path, text);
  }

  TemporaryFolder folder;
};

TEST_F(DocumentPartsTest, LaterPartsOverrideByKeyAndById) {
  Write("parts/Base.json", R"({"Lines": [[0], [1]], "Button": {"Idle": 1, "Name": "Spin"},
                               "Views": [{"Id": "a", "X": 1, "Y": 1}, {"Id": "b"}]})");
  Write("parts/Big/Look.json", R"({"Include": ["Base"], "Views": [{"Id": "a", "X": 2}, {"Id": "c"}]})");
  Write("documents/Game.json", R"({"Include": ["Big/Look"], "Lines": [[2]], "Button": {"Idle": 2}})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  EXPECT_EQ(documents.byId.Size(), 1u);
  EXPECT_EQ(documents.byId.At("Game").json, Json::Parse(R"({"Lines": [[2]], "Button": {"Idle": 2, "Name": "Spin"},
                                           "Views": [{"Id": "a", "X": 2, "Y": 1}, {"Id": "b"}, {"Id": "c"}]})"));
}

TEST_F(DocumentPartsTest, ReplacedEntriesOfAListAreNoted) {
  Write("parts/Reels.json",
        R"({"SymbolGroupBindings": [{"Group": "Scatter"}], "Rules": [{"ReelIndex": 2}, {"ReelIndex": 3}],
                                "Offset": [1, 2], "Buttons": [{"Actions": []}]})");
  Write("parts/Meter.json",
        R"({"SymbolGroupBindings": [{"Group": "Moth"}], "Rules": [{"ReelIndex": 3}], "Offset": [2]})");
  Write("documents/Game.json", R"({"Include": ["Reels", "Meter"], "Buttons": []})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  EXPECT_EQ(documents.byId.At("Game").json["SymbolGroupBindings"].Size(), 2u);
  ASSERT_EQ(documents.lostEntries.size(), 1u);
  EXPECT_EQ(documents.lostEntries[0].file.filename(), "Meter.json");
  EXPECT_EQ(documents.lostEntries[0].message, R"(Rules: it replaces an earlier part's entry {"ReelIndex":2})");
}

TEST_F(DocumentPartsTest, AnEditionChangesTheMergedDocument) {
  Write("documents/a/Menu.social.regional.json",
        R"({"Presets": [{"PresetId": "Home", "To": "Slider"}], "Preload": ["Slider"], "Pages": 1})");
  Write("documents/b/Menu.json",
        R"({"Presets": [{"PresetId": "Home", "To": "Grid"}], "Preload": ["Hud"], "Pages": 2})");

  EXPECT_EQ(
      ContentDocuments::Read(folder.Path(), "regional").byId.At("Menu").json,
      Json::Parse(R"({"Presets": [{"PresetId": "Home", "To": "Slider"}], "Preload": ["Hud", "Slider"], "Pages": 1})"));
  EXPECT_EQ(ContentDocuments::Read(folder.Path(), "partner").byId.At("Menu").json["Pages"], Json(2));

  Write("documents/Intro.lua", "x = 1");
  Write("documents/Intro.social.lua", "x = 2");
  for (const auto& [edition, script] : {std::pair("partner", "x = 1"), {"social", "x = 2"}})
    EXPECT_EQ(Json::Parse(ContentDocuments::Read(folder.Path(), edition).byId.At("Intro").json.AsText())["Lua"],
              Json(script));
}

TEST_F(DocumentPartsTest, ErrorsNameThePartThatHasThem) {
  Write("parts/Loop.json", R"({"Include": ["Loop"]})");
  Write("parts/Half.json", R"({"Include": ["Absent"]})");
  Write("parts/List.json", "[]");
  Write("documents/A.json", R"({"Include": ["Half"]})");
  Write("documents/B.json", R"({"Include": ["Loop"]})");
  Write("documents/C.json", R"({"Include": ["List"]})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  std::vector<std::pair<std::string, std::string>> errors;
  for (const auto& [file, message] : documents.errors) errors.emplace_back(file.stem(), message);
  EXPECT_THAT(errors, ElementsAre(Pair("Half", HasSubstr("parts/Absent.json")), Pair("Loop", HasSubstr("each other")),
                                  Pair("List", HasSubstr("expected an object"))));
}

}  // namespace
}  // namespace velkor::server
