#include "lobby/grid/grid_layout.h"

#include "base/log/log_capture.h"
#include "lobby/grid/lobby_list_builder.h"
#include "lobby/grid/new_lobby_config.h"

#include <gmock/gmock.h>

namespace velkor::lobby {

namespace {

TEST(GridLayoutTest, TheVisibleColumnsAreCentredOnTheRoot) {
  const GridLayout layout{.itemSize = {100, 50, 1}, .visibleColumns = 5, .rows = 1, .padding = 1, .cellCount = 12};
  EXPECT_EQ(layout.HighScrollBound(), 200);
  EXPECT_EQ(layout.LowScrollBound(), -500);
  EXPECT_EQ(layout.CellPosition(0, 200), Vector3(-200, 0, 0));
  EXPECT_EQ(layout.CellPosition(11, -500), Vector3(200, 0, 11));
  EXPECT_EQ(layout.GetScrollIndexFromOffset(-500), 7);
  EXPECT_EQ(layout.GetOffsetFromScrollIndex(3), -100);
  EXPECT_EQ(layout.VisibleCells(200, 1), std::pair(0, 6));
  EXPECT_EQ(layout.VisibleCells(-5000, 1), std::pair(12, 12));
}

TEST(GridLayoutTest, APartlyFilledLastColumnCanBeScrolledTo) {
  const GridLayout layout{.itemSize = {100, 50, 0}, .visibleColumns = 3, .rows = 2, .cellCount = 7};
  EXPECT_EQ(layout.CellPosition(6, layout.LowScrollBound()), Vector3(100, 0));
  EXPECT_EQ(layout.CellPosition(5, layout.LowScrollBound()), Vector3(0, -50));
}

TEST(LobbyItemsTest, AnEntryIsShownWhenAllItsConditionsHold) {
  struct : ILobbyConditions {
    bool IsContextValid(const Json& set) override { return set.AsBool(); }
  } conditions;
  const auto config = Read<NewLobbyConfig>(Json::Parse(R"({"TessivarConditions": {"yes": true, "no": false},
      "ListContents": [{"Element": "plain"}, {"Element": "never", "TessivarConditions": []},
        {"Element": "unknown", "TessivarConditions": ["yes", "what"]},
        {"Element": "fails", "TessivarConditions": ["no", "what"]}, {"Element": "holds", "TessivarConditions": ["yes"]}]})"));
  LogCapture log;
  using testing::Field;
  EXPECT_THAT(GetFilteredLobbyItems(config, conditions, Logger::Get("LUNET")),
              testing::ElementsAre(Field(&LobbyItem::element, "plain"), Field(&LobbyItem::element, "holds")));
  EXPECT_THAT(log.Take(), testing::ElementsAre(Field(&LogCapture::Line::text, testing::HasSubstr("key: what"))));
}

}  // namespace

}  // namespace velkor::lobby
