/*
 * Checks how locks from several holders add up to one locked or free screen, and what listeners
 * and the log are told about it. A lock is a Subscription that lasts until it is ended, replaced
 * or destroyed. The fixture notes both plain signals in one text, so the tests can compare their
 * order and number.
 */
#include "ui/view_locker_manager.h"

#include "base/log/log_capture.h"
#include "engine/scene/scene.h"
#include "ui/widgets/gui_widget_manager.h"

#include <gmock/gmock.h>

namespace velkor::ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ViewLockerManagerTest : testing::Test {
  LogCapture log;
  FrameLoop frames;
  Scene scene{frames};
  GuiWidgetManager widgets{scene};
  ViewLockerManager locker{Logger::Get("VIEW"), widgets};
  std::string heard;
  // Declared after heard and locker, so the subscriptions end before what they refer to is gone.
  Subscription onLock = locker.LockViewSignal().AddListener([this] { heard += "locked "; });
  Subscription onUnlock = locker.UnlockViewSignal().AddListener([this] { heard += "free "; });
};

TEST_F(ViewLockerManagerTest, TheScreenIsLockedUntilTheLastLockHasEnded) {
  Subscription purchase = locker.Lock(LockerResponsible::Purchase);
  Subscription closing = locker.Lock(LockerResponsible::Dialog);
  Subscription opening = locker.Lock(LockerResponsible::Dialog);
  EXPECT_EQ(heard, "locked ");
  // Dialog holds two locks but is listed once, and before Purchase although it came later: the
  // list doesn't follow the order of locking.
  EXPECT_THAT(locker.Holders(), ElementsAre(LockerResponsible::Dialog, LockerResponsible::Purchase));

  closing.End();
  purchase.End();
  EXPECT_THAT(locker.Holders(), ElementsAre(LockerResponsible::Dialog));
  EXPECT_EQ(heard, "locked ");
  opening.End();
  EXPECT_FALSE(locker.IsLocked());
  EXPECT_EQ(heard, "locked free ");
}

TEST_F(ViewLockerManagerTest, WhoComesLateLearnsHowTheScreenStands) {
  std::string late;
  // The subscriptions end with the call, so late only receives what a newcomer is told at once.
  // The end of the lock itself goes unheard here.
  auto listen = [&] {
    Subscriptions listeners;
    listeners += locker.LockViewSignal().AddListener([&] { late += "locked "; });
    listeners += locker.UnlockViewSignal().AddListener([&] { late += "free "; });
  };
  listen();
  EXPECT_EQ(late, "") << "nobody has to be told that a new screen is free";
  Subscription lock = locker.Lock(LockerResponsible::Lobby);
  listen();
  lock.End();
  listen();
  EXPECT_EQ(late, "locked free ");
}

TEST_F(ViewLockerManagerTest, TheLogTellsWhoHoldsTheLock) {
  Subscription lobby = locker.Lock(LockerResponsible::Lobby);
  Subscription slot = locker.Lock(LockerResponsible::SlotGame);
  lobby.End();
  std::vector<LogCapture::Line> lines = log.Take();
  // Must stop the test on failure, as the lines below are reached by index.
  ASSERT_EQ(lines.size(), 3);
  EXPECT_EQ(lines[1].text, "locker enableui False responsible SlotGame count 2, total lockers:  SlotGame Lobby");
  EXPECT_EQ(lines[2].text, "locker enableui True responsible Lobby count 1, total lockers:  SlotGame");
}

TEST_F(ViewLockerManagerTest, ALockThatIsReplacedNeverLetsGo) {
  Subscription lock = locker.Lock(LockerResponsible::SlotGame);
  // The new lock is taken before the assignment ends the old one, so the count goes 1, 2, 1 and
  // the screen is not reported free in between.
  lock = locker.Lock(LockerResponsible::DiceGame);
  EXPECT_EQ(heard, "locked ");
  EXPECT_THAT(locker.Holders(), ElementsAre(LockerResponsible::DiceGame));
}

TEST_F(ViewLockerManagerTest, AListenerMayTakeALockAgain) {
  Subscription next;
  // Listens just once; otherwise the end of next would take yet another lock.
  Subscription listener = locker.UnlockViewSignal().AddOnce([&] { next = locker.Lock(LockerResponsible::Dialog); });
  locker.Lock(LockerResponsible::Transition).End();
  EXPECT_TRUE(locker.IsLocked());
  next.End();
  EXPECT_THAT(locker.Holders(), IsEmpty());
}

// The early listener hears 1 at the first lock and nothing at the second, as the screen was locked
// already. The newcomer is told of both holders, hence the 2. The 0 comes when the last lock ends,
// and whoever listens after that is told nothing.
TEST_F(ViewLockerManagerTest, LateListenersOfTheDetailedSignalLearnTheCurrentHolders) {
  std::vector<size_t> counts;
  const auto listen = [&] {
    return locker.DetailedLockViewSignal().AddListener(
        [&](bool, const auto& holders) { counts.push_back(holders.size()); });
  };
  const Subscription early = listen();
  {
    const Subscription first = locker.Lock(LockerResponsible::SlotGame),
                       second = locker.Lock(LockerResponsible::Dialog);
    listen().End();
  }
  listen().End();
  EXPECT_THAT(counts, ElementsAre(1, 2, 0));
}

TEST_F(ViewLockerManagerTest, TheBackButtonWorksWhileTheScreenIsLocked) {
  // A lock alone leaves the answer at false; only switching off the widgets' input turns it to
  // true.
  Subscription lock = locker.Lock(LockerResponsible::Dialog);
  EXPECT_FALSE(locker.OnAndroidBackButtonPressed());
  widgets.EnableInput(false);
  EXPECT_TRUE(locker.OnAndroidBackButtonPressed());
}

}  // namespace
}  // namespace velkor::ui
