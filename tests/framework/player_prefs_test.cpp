/*
 * Checks PlayerPrefs both in memory and on top of two files, one for ordinary entries and one for
 * credentials. Each call of Store() opens the same two files afresh, so a second PlayerPrefs shows
 * what really reached the disk. Time passes through the test's own clock, which lets delayed saves
 * be followed without waiting.
 */
#include "framework/prefs/player_prefs.h"

#include "base/files.h"
#include "framework/prefs/stored_list.h"
#include "framework/prefs/stored_text.h"
#include "tests/support/memory_in_use.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

namespace fs = std::filesystem;

struct PlayerPrefsTest : testing::Test {
  TemporaryFolder folder;
  fs::path plain = folder / "Preferences.json", secret = folder / "Credentials.json";
  FrameClock clock;
  TaskLoop loop{clock};

  std::unique_ptr<PreferenceStore> Store() {
    return std::make_unique<PreferenceStore>(std::make_unique<TextFile>(plain), std::make_unique<TextFile>(secret));
  }
  // Goes in frames of 0.1 seconds, so Pass(4.8) runs the loop 48 times.
  void Pass(double seconds) {
    for (int frame = 0; frame < seconds * 10; ++frame) {
      clock.Advance(0.1);
      loop.Run();
    }
  }
};

TEST_F(PlayerPrefsTest, AnEntryHasOneTypeAndOneName) {
  PlayerPrefs prefs(loop);
  EXPECT_EQ(prefs.GetString(PlayerPrefsKey::InstallDate), "");
  EXPECT_EQ(prefs.GetInt(PlayerPrefsKey::age_gate_passed, -1), -1);
  prefs.SetInt(PlayerPrefsKey::SessionCount, 3);
  EXPECT_EQ(prefs.GetInt("SessionCount"), 3);
  EXPECT_EQ(prefs.GetString("SessionCount", "none"), "none");
  prefs.SetString("SessionCount", "");
  EXPECT_TRUE(prefs.HasKey(PlayerPrefsKey::SessionCount));
  // The empty text has replaced the number 3: the entry exists, but it is no number any more, so
  // the default counts.
  EXPECT_EQ(prefs.GetInt("SessionCount", 7), 7);
  prefs.DeleteKey("SessionCount");
  EXPECT_FALSE(prefs.HasKey("SessionCount"));
}

TEST_F(PlayerPrefsTest, OnlyTheExactTextIsTrue) {
  PlayerPrefs prefs(loop);
  std::string key = GetDialogEverOpenedKey("Gift");
  EXPECT_FALSE(prefs.GetBool(key));
  prefs.SetBool(key, true);
  EXPECT_TRUE(prefs.GetBool("GiftEverOpened"));
  // Neither the text "true" nor the number 1 is what SetBool stores, so both read as false.
  prefs.SetString(key, "true");
  EXPECT_FALSE(prefs.GetBool(key));
  prefs.SetInt(key, 1);
  EXPECT_FALSE(prefs.GetBool(key));
}

TEST_F(PlayerPrefsTest, EverythingSavedIsThereAgainAndSecretsLieApart) {
  {
    PlayerPrefs prefs(loop, Store());
    prefs.SetString(PlayerPrefsKey::user_qvaid, "4711");
    prefs.SetString(PlayerPrefsKey::user_password, "open sesame");
    // Contains "sesame" like the password, so the single search of the plain file below covers
    // both secrets.
    prefs.SetString(PlayerPrefsKey::PendingPurchases, "[\"sesame oil\"]");
    prefs.SetInt("least", INT32_MIN);
    // The length is given because the text has a zero byte in the middle. The last two bytes are
    // not valid UTF-8, so the test asks just for the entry's presence.
    prefs.SetString("odd", std::string("\"\n\0\xff\xc3", 5));
    prefs.Save();
    // Set after the save, so it must be gone in the next PlayerPrefs: destroying one does not save
    // it.
    prefs.SetInt("unsaved", 1);
  }
  EXPECT_EQ(ReadFile(plain)->find("sesame"), std::string::npos);
  PlayerPrefs prefs(loop, Store());
  EXPECT_EQ(prefs.GetString("user_qvaid"), "4711");
  EXPECT_EQ(prefs.GetString("user_password"), "open sesame");
  EXPECT_EQ(prefs.GetInt("least"), INT32_MIN);
  EXPECT_TRUE(prefs.HasKey("odd"));
  EXPECT_FALSE(prefs.HasKey("unsaved"));

  prefs.DeleteAll();
  prefs.SaveAndWait();
  EXPECT_EQ(ReadFile(secret), "{}");
}

/// An earlier version kept receipts in the other file, and the program may end between the writes of the two.
TEST_F(PlayerPrefsTest, AnEntryThatHasMovedToTheCredentialsIsTheirs) {
  WriteFile(plain, R"({"PendingPurchases": "[]"})");
  WriteFile(secret, R"({"PendingPurchases": "[1]"})");
  EXPECT_EQ(PlayerPrefs(loop, Store()).GetString(PlayerPrefsKey::PendingPurchases), "[1]");
}

TEST_F(PlayerPrefsTest, ADamagedFileIsSetAsideAndTheOtherCounts) {
  WriteFile(secret, R"({"user_qvaid": "4711"})");
  for (std::string damaged : {"{\"SessionCount\": 4", "", "[1]", "{\"SessionCount\": [4]}", "\0\0\0\0"}) {
    WriteFile(plain, damaged);
    PlayerPrefs prefs(loop, Store());
    EXPECT_FALSE(prefs.HasKey("SessionCount")) << damaged;
    EXPECT_EQ(prefs.GetString("user_qvaid"), "4711");
    // The damaged content is kept unchanged under another name, while the entries of the
    // credentials file load as usual.
    EXPECT_EQ(ReadFile(plain.string() + ".damaged"), damaged);
    // Otherwise the next round could find this round's copy.
    fs::remove(plain.string() + ".damaged");
  }
}

TEST_F(PlayerPrefsTest, EntriesOfAListThatCannotBeReadStayBehindNewOnes) {
  const struct {
    // In the first case 1 and 3 can be read and are replaced by 4, while {"Id":2} cannot and moves
    // behind it. A text that is no list at all is kept whole, as one text element.
    std::string stored;
    std::vector<int> list;
    std::string afterwards;
  } cases[] = {{R"([1,{"Id":2},3])", {1, 3}, R"([4,{"Id":2}])"},
               {R"({"Ids":[1]})", {}, R"([4,"{\"Ids\":[1]}"])"},
               {"[1,2", {}, R"([4,"[1,2"])"}};
  PlayerPrefs prefs(loop);
  for (const auto& [stored, list, afterwards] : cases) {
    prefs.SetString("List", stored);
    EXPECT_EQ(ReadStoredList<int>(prefs, "List"), list) << stored;
    // The second time must change nothing: what was kept is neither doubled nor wrapped again.
    for (int time = 0; time < 2; ++time) StoreList(prefs, "List", std::vector{4});
    EXPECT_EQ(prefs.GetString("List"), afterwards);
  }
}

TEST_F(PlayerPrefsTest, AProgramThatCannotSaveGoesOn) {
  // Makes a folder with something in it where the file should go, so the save cannot succeed.
  fs::create_directories(plain / "in the way");
  PlayerPrefs prefs(loop, Store());
  prefs.SetInt("SessionCount", 1);
  prefs.SaveAndWait();
  EXPECT_EQ(prefs.GetInt("SessionCount"), 1);
}

TEST_F(PlayerPrefsTest, DelayedSavesBecomeOneTenSecondsAfterTheFirst) {
  std::unique_ptr<PreferenceStore> store = Store();
  // Stays valid after the move because prefs then owns the store.
  PreferenceStore& saving = *store;
  PlayerPrefs prefs(loop, std::move(store));
  const auto savedCoins = [&] {
    // Lets any write under way finish first, then reads the files through a PlayerPrefs of its
    // own.
    saving.WaitUntilSaved();
    return PlayerPrefs(loop, Store()).GetInt("coins");
  };
  prefs.SetInt("coins", 1);
  prefs.DelaySave();
  Pass(5);
  prefs.SetInt("coins", 2);
  prefs.DelaySave();
  Pass(4.8);
  // 9.8 seconds after the first DelaySave(). The second call, at 5 seconds, must not start the
  // wait again: the save comes by 10.2 seconds and carries the newer value 2.
  EXPECT_EQ(savedCoins(), 0);
  Pass(0.4);
  EXPECT_EQ(savedCoins(), 2);
  prefs.SetInt("coins", 3);
  Pass(20);
  // Setting a value does not plan a save, so 3 stays in memory until DelaySave() is called.
  EXPECT_EQ(savedCoins(), 2);
  prefs.DelaySave();
  Pass(10.1);
  EXPECT_EQ(savedCoins(), 3);
}

TEST_F(PlayerPrefsTest, ASaveKeepsNoCopyInMemory) {
  const auto store = Store();
  const Preferences preferences{{"Large", std::string(10'000, 'x')}};
  const size_t before = MemoryInUse();
  for (int i = 0; i < 200; ++i) store->Save(preferences);
  // Waits so that saves still under way do not count as memory kept.
  ASSERT_TRUE(store->WaitUntilSaved());
  // Keeping each of the 200 texts of 10,000 characters would take 2,000,000 bytes, ten times the
  // limit.
  EXPECT_LT(MemoryInUse(), before + 200'000);
}

}  // namespace
}  // namespace velkor
