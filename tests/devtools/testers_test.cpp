#include "base/files.h"
#include "devtools/testers/ombr_tester.h"
#include "devtools/testers/zinth_tester.h"
#include "server/documents.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using testing::IsEmpty;

struct TestersTest : SlotTest {
  TestersTest() {
    dismissesMessages = false;
    interceptor = [this](const server::HttpRequest& request) {
      paths.push_back(request.path);
      return server.Answer(request);
    };
  }

  std::vector<std::string> paths;
  std::optional<ZinthTester> gameTester;
  std::optional<OmbrTester> dialogTester;
};

TEST_F(TestersTest, TheGameTesterOpensOneGameAndTheBackButtonReloadsIt) {
  start = [this](startup::Program& started) { gameTester.emplace(started, "LanternMoor"); };
  StartProgram();
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(ArriveHome());
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  for (int round = 0; round < 2; ++round) {
    paths.clear();
    ASSERT_TRUE(Tap("BackButton"));
    RunFor(8);
    EXPECT_THAT(paths, testing::Contains("Velkor/LanternMoor/state"));
    EXPECT_TRUE(IsIn(slots::SpinState::WaitingForInput));
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TestersTest, TheDialogTesterNeedsNoServerAndReadsTheFileAgainAfterEachClose) {
  const TemporaryFolder documents;
  server::ContentDocuments::Read("content").Export(documents.Path());
  configure = [&](AppConfig& config) { OmbrTester::Configure(config, documents.Path()); };
  start = [this](startup::Program& started) { dialogTester.emplace(started, "TestDialog"); };
  StartProgram();
  ASSERT_TRUE(RunUntil([this] { return FindActive("TestDialog/Ok"); }, 5));

  WriteFile(documents / "TestDialog.json", R"({"Element": {
      "Decorations": [{"Id": "Frame", "Prefab": {"Bundle": "main", "Asset": "Dialogs/Tour"}}],
      "Views": [{"GameObjectName": "Edited", "InstantiatableId": "Frame"}]}})");
  RunFor(1);
  ASSERT_TRUE(Tap("TestDialog/Ok"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("TestDialog/Edited"); }, 5));
  EXPECT_THAT(paths, IsEmpty());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
}  // namespace velkor::devtools
