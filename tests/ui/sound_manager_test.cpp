/*
 * Moves a SoundManager through simulated time and checks when sounds start, end and give way to
 * each other. The fixture wires the manager to a frame loop, audio, preferences and a fake bundle
 * loader. A test marks names as slow or missing in that loader, asks for sounds, lets time pass
 * with RunFor, and then looks at task handles, the music source or the log. The expected moments
 * follow from the length of the clips plus delays and fades.
 */
#include "ui/sound/sound_manager.h"

#include "base/log/log_capture.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/audio/audio.h"
#include "engine/scene/frame_loop.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/make_wav.h"

#include <gmock/gmock.h>

#include <set>

namespace velkor::ui {
namespace {

using testing::HasSubstr;

/// Has any sound but the missing ones; each lasts two seconds.
class Bundles final : public config::IAssetBundleLoader {
 public:
  // Names as the sounds are asked for, such as audio/Bell. A slow one goes on loading until a test
  // takes it out of the set; a missing one loads to nothing.
  std::set<std::string> slow, missing;
  // Counts loads as they begin, even those that hang or fail, so an unchanged count means that a
  // sound needed no load.
  int loads = 0;

  // The other answers say that bundles are valid, cached and loaded, so CoGetAsset alone decides
  // how a load goes.
  Task<bool> CoDownloadBundles(std::vector<std::string>, config::BundleOptions) override { co_return true; }
  bool DownloadBundlesIfRequired(const std::vector<std::string>&, const config::BundleOptions&) override {
    return false;
  }
  void CancelBundleDownloads() override {}
  bool IsBundleValid(const std::string&) override { return true; }
  bool IsBundleCached(const std::string&) override { return true; }
  bool AreBundlesDownloading(const std::vector<std::string>&) override { return false; }
  bool AreBundlesLoaded(const std::vector<std::string>&) override { return true; }
  void UnloadUnusedBundles(const std::vector<std::string>&, bool) override {}
  void UnloadAllBundles() override {}
  ReadOnlySignal<std::string>& BundleCachedSignal() override { return cached_; }
  ReadOnlySignal<std::string, std::string, std::string, bool>& AssetBundleErrorSignal() override { return error_; }

 private:
  Task<Shared<RefCounted>> CoGetAsset(TypeKey, config::AssetData sound, config::AssetOptions) override {
    ++loads;
    // The lambda may refer to sound, since a coroutine keeps its by-value parameters in its frame
    // while it is suspended.
    co_await Until([this, &sound] { return !slow.contains(sound.asset); });
    if (missing.contains(sound.asset)) co_return {};
    co_return Shared(new AudioClip(std::string(SoundName(sound).text), MakeWav(2)));
  }
  Signal<std::string> cached_;
  Signal<std::string, std::string, std::string, bool> error_;
};

struct SoundManagerTest : testing::Test {
  // Clips are named without their folder, so audio/Lobby reads as Lobby here; silence gives an
  // empty text.
  std::string Music() const {
    const AudioSource& music = sounds.Music();
    return music.IsPlaying() ? music.Clip()->Name() : "";
  }
  std::string LastLine() {
    std::vector<LogCapture::Line> lines = log.Take();
    return lines.empty() ? "" : lines.back().text;
  }

  LogCapture log;
  FrameLoop frames;
  // An exception that escapes a coroutine fails the test instead of getting lost.
  CoroutineRunner runner{frames.Tasks(), [](const std::exception_ptr&) { ADD_FAILURE(); }};
  Audio audio{frames};
  Bundles bundles;
  PlayerPrefs prefs{frames.Tasks()};
  // Comes last because it is built from the members above, and is therefore destroyed before them.
  SoundManager sounds{runner, audio, bundles, prefs, Logger::Get("SOUND")};
};

// The effect starts after 1 s and lasts 2 s, so its handle still runs at 2.5 s and has ended at
// 3.5 s. A missing sound, or one asked for while sound is off, gives a handle that has ended
// already, so a caller who waits for it doesn't hang.
TEST_F(SoundManagerTest, WhoeverWaitsForAnEffectGoesOnWhenItIsOverOrWontBeHeard) {
  const TaskHandle heard = sounds.PlaySoundEffect({"main", SoundList::SFX_back_button}, {.delay = 1});
  frames.RunFor(2.5);
  EXPECT_TRUE(heard.IsRunning());
  frames.RunFor(1);
  EXPECT_FALSE(heard.IsRunning());

  bundles.missing = {"audio/None"};
  EXPECT_FALSE(sounds.PlaySoundEffect({"main", "audio/None"}).IsRunning());
  EXPECT_EQ(LastLine(), "Unable to load missing sfx: bundle[main] name[audio/None]");

  sounds.ToggleSound();
  EXPECT_FALSE(sounds.PlaySoundEffect({"main", "audio/Bell"}).IsRunning());
}

TEST_F(SoundManagerTest, PausedEffectsAreNotFinished) {
  const TaskHandle bell = sounds.PlaySoundEffect({"main", "audio/Bell"});
  sounds.PauseAllSoundEffects();
  // Longer than the clip, so only the pause can keep the handle running. The bell was paused at
  // its very start and needs its full 2 s after the resume.
  frames.RunFor(5);
  EXPECT_TRUE(bell.IsRunning());
  sounds.ResumeAllSoundEffects();
  frames.RunFor(2.1);
  EXPECT_FALSE(bell.IsRunning());

  const TaskHandle late = sounds.PlaySoundEffect({"main", "audio/Bell"});
  sounds.PauseAllSoundEffects();
  sounds.ToggleSound();
  sounds.ResumeAllSoundEffects();
  EXPECT_FALSE(late.IsRunning()) << "the player doesn't want to hear it any more, and somebody may wait";
}

// The name stays in slow to the end, so the stop has to reach an effect that has no clip yet.
TEST_F(SoundManagerTest, AnEffectThatIsStoppedWhileItLoadsIsNeverHeard) {
  bundles.slow = {"audio/Bell"};
  const TaskHandle bell = sounds.PlaySoundEffect({"main", "audio/Bell"});
  sounds.StopSoundEffect("audio/Bell");
  EXPECT_EQ(bell.Outcome(), TaskOutcome::Stopped);
}

// With replace off the second request gives way and the first loop goes on; by default the new
// loop ends the old one.
TEST_F(SoundManagerTest, ALoopIsNeverDoubled) {
  const TaskHandle first = sounds.PlaySoundEffect({"main", "audio/Count"}, {.loop = true});
  EXPECT_FALSE(sounds.PlaySoundEffect({"main", "audio/Count"}, {.loop = true, .replace = false}).IsRunning());
  EXPECT_TRUE(first.IsRunning());
  const TaskHandle second = sounds.PlaySoundEffect({"main", "audio/Count"}, {.loop = true});
  EXPECT_FALSE(first.IsRunning());
  // Five lengths of the clip, so what still plays must be looping.
  frames.RunFor(10);
  EXPECT_TRUE(sounds.IsLoopingSoundEffectAlreadyPlaying("Count"));
  sounds.StopLoopingSoundEffect("Count");
  EXPECT_FALSE(second.IsRunning());
}

TEST_F(SoundManagerTest, OnlySoManyOfOneEffectPlayTogether) {
  bundles.slow = {"audio/Coin"};  // those that still load count, too
  const SoundOptions two{.maxPlayingInstances = 2};
  for (bool isHeard : {true, true, false}) {
    EXPECT_EQ(sounds.PlaySoundEffect({"main", "audio/Coin"}, two).IsRunning(), isHeard);
    // Time has to pass between the requests, as equal ones made at the same moment would share one
    // handle and not count separately.
    frames.RunFor(0.1);
  }
  EXPECT_TRUE(sounds.PlaySoundEffect({"main", "audio/Bell"}, two).IsRunning());
}

// A request shares the handle of an earlier one only if sound, options and moment agree: another
// delay, another name or 0.05 s in between gives a new effect.
TEST_F(SoundManagerTest, WhatIsAskedForTwiceAtOnceIsHeardOnce) {
  const TaskHandle coin = sounds.PlaySoundEffect({"main", "audio/Coin"});
  EXPECT_EQ(sounds.PlaySoundEffect({"main", "audio/Coin"}), coin);
  EXPECT_NE(sounds.PlaySoundEffect({"main", "audio/Coin"}, {.delay = 0.1}), coin);
  EXPECT_NE(sounds.PlaySoundEffect({"main", "audio/Bell"}), coin);
  frames.RunFor(0.05);
  EXPECT_NE(sounds.PlaySoundEffect({"main", "audio/Coin"}), coin);
}

TEST_F(SoundManagerTest, TheCacheForgetsTheOldestSoundsButNotLockedOnes) {
  // Asks for the sound and sees whether that caused a load. A miss therefore puts the sound into
  // the cache, so the order of the questions matters.
  auto isCached = [this](int number) {
    const int before = bundles.loads;
    sounds.CacheSoundEffect({"main", fmt::format("audio/{}", number)});
    return bundles.loads == before;
  };
  for (int i = 0; i < 31; ++i) isCached(i);
  sounds.CacheSoundEffect({"main", "audio/0"}, true);
  EXPECT_TRUE(isCached(1));
  // Number 1 was still held after 31 sounds, but this 32nd one makes the cache drop a batch of old
  // ones: 11 is gone while 12 stays. Number 0, the first to be loaded, stays because it was
  // locked.
  sounds.CacheSoundEffect({"main", "audio/31"});
  EXPECT_TRUE(isCached(0));
  EXPECT_TRUE(isCached(12));
  EXPECT_FALSE(isCached(11));
}

TEST_F(SoundManagerTest, ATrackThatLoadsLateDoesntReplaceANewerOne) {
  bundles.slow = {"audio/Lobby"};
  sounds.SwitchMusic({"main", "audio/Lobby"});
  sounds.SwitchMusic({"main", "audio/Slot"});
  EXPECT_EQ(Music(), "Slot");
  // Lets the pending load finish; the frames after it give the waiting coroutine its chance to
  // start the outdated track.
  bundles.slow.clear();
  frames.RunFor(0.1);
  EXPECT_EQ(Music(), "Slot");

  bundles.slow = {"audio/Lobby"};
  sounds.SwitchMusic({"main", "audio/Lobby"});
  sounds.StopMusic();
  bundles.slow.clear();
  frames.RunFor(0.1);
  EXPECT_EQ(Music(), "");
}

// A failed load mustn't leave the track marked as the present one, or the second request would be
// taken for a repetition and ignored.
TEST_F(SoundManagerTest, AMissingTrackCanBeAskedForAgain) {
  bundles.missing = {"audio/Lobby"};
  sounds.SwitchMusic({"main", "audio/Lobby"});
  EXPECT_EQ(LastLine(), "Unable to load missing music: bundle[main] name[audio/Lobby]");
  bundles.missing.clear();
  sounds.SwitchMusic({"main", "audio/Lobby"});
  EXPECT_EQ(Music(), "Lobby");
}

// Lobby starts at 0 s and loops every 2 s. Slot is queued at 3.5 s, so it has to wait for the end
// of the second round at 4 s: Lobby still plays at 3.9 s, Slot at 4.1 s.
TEST_F(SoundManagerTest, AQueuedTrackBeginsWhenThePresentOneEnds) {
  sounds.SwitchMusic({"main", "audio/Lobby"});
  frames.RunFor(0.5);
  sounds.QueueMusic({"main", "audio/Lobby"});
  frames.RunFor(3);
  EXPECT_EQ(Music(), "Lobby") << "the present track loops on";
  sounds.QueueMusic({"main", "audio/Slot"});
  frames.RunFor(0.4);
  EXPECT_EQ(Music(), "Lobby");
  frames.RunFor(0.2);
  EXPECT_EQ(Music(), "Slot");

  sounds.SwitchMusic({"main", "audio/Slot"}, {.loop = false});
  sounds.QueueMusic({"main", "audio/Slot"});
  frames.RunFor(5);
  EXPECT_EQ(Music(), "Slot") << "once to its end, then looping";
}

TEST_F(SoundManagerTest, AQueuedTrackKnowsOfFades) {
  sounds.SwitchMusic({"main", "audio/Lobby"});
  frames.RunFor(0.5);
  sounds.FadeMusic(0, 0.1);
  frames.RunFor(0.2);
  // Lobby would last until 2 s, but at 0.7 s it has faded out, so Slot starts early and at full
  // volume.
  sounds.QueueMusic({"main", "audio/Slot"});
  frames.RunFor(0.2);
  EXPECT_EQ(Music(), "Slot") << "a silent track isn't waited for";
  EXPECT_EQ(sounds.Music().Volume(), 1);

  sounds.QueueMusic({"main", "audio/Lobby"});
  // A fade that is asked for after the queueing holds for the queued track as well, so Lobby
  // starts silent.
  sounds.FadeMusic(0, 0.1);
  frames.RunFor(3);
  EXPECT_EQ(Music(), "Lobby");
  EXPECT_EQ(sounds.Music().Volume(), 0);
}

// The duration is that of a fade over the whole range. From 1 to 0.5 is half of it and takes 1 s
// of the 2 s, which gives 0.75 after 0.5 s.
TEST_F(SoundManagerTest, MusicFadesByTheVolumeItHasToGo) {
  sounds.SwitchMusic({"main", "audio/Lobby"});
  sounds.FadeMusic(0.5, 2);
  frames.RunFor(0.5);
  EXPECT_NEAR(sounds.Music().Volume(), 0.75, 0.02);
  frames.RunFor(0.6);
  EXPECT_EQ(sounds.Music().Volume(), 0.5);

  sounds.FadeMusic(0, 2);
  frames.RunFor(0.5);
  sounds.SwitchMusic({"main", "audio/Lobby"});  // still the same, and on its way to silence
  frames.RunFor(1);
  EXPECT_EQ(sounds.Music().Volume(), 1);

  sounds.FadeMusic(0, 0);
  sounds.ToggleMusic();
  sounds.SwitchMusic({"main", "audio/Lobby"});
  frames.RunFor(1);
  sounds.ToggleMusic();
  EXPECT_EQ(sounds.Music().Volume(), 1) << "who turns music on wants to hear it";

  sounds.FadeMusic(0.3, 0);
  sounds.ToggleMusic();
  sounds.FadeMusic(1, 2);
  // No frame has run since the fade began, so it is the fade's goal that counts here and not how
  // far it got.
  sounds.ToggleMusic();
  EXPECT_EQ(sounds.Music().Volume(), 1) << "a fade counts even while nobody hears it";
}

// Turning sound off ends loops but lets a single effect ring out. The second manager shares only
// the preferences' state, so it must have read both settings from there. A track chosen while
// music is off is remembered and starts when music is turned on.
TEST_F(SoundManagerTest, ThePlayersSettingsLast) {
  sounds.SwitchMusic({"main", "audio/Lobby"});
  const TaskHandle loop = sounds.PlaySoundEffect({"main", "audio/Count"}, {.loop = true});
  const TaskHandle bell = sounds.PlaySoundEffect({"main", "audio/Bell"});
  sounds.ToggleMusic();
  EXPECT_EQ(LastLine(), "SoundManger music toggle: False");
  sounds.ToggleSound();
  EXPECT_EQ(Music(), "");
  EXPECT_FALSE(loop.IsRunning());
  EXPECT_TRUE(bell.IsRunning());

  const SoundManager later(runner, audio, bundles, prefs, Logger::Get("SOUND"));
  EXPECT_FALSE(later.IsMusicEnabled());
  EXPECT_FALSE(later.IsSoundEnabled());

  sounds.SwitchMusic({"main", "audio/Slot"});
  EXPECT_EQ(Music(), "");
  sounds.ToggleMusic();
  EXPECT_EQ(Music(), "Slot");
}

TEST_F(SoundManagerTest, LoopsGoOnWhereTheyFellSilent) {
  constexpr double kFade = 0.4;
  sounds.SwitchMusic({"main", "audio/Lobby"});
  frames.RunFor(0.5);
  sounds.SwitchMusic({"main", "audio/Slot"});
  frames.RunFor(0.3);
  sounds.SwitchMusic({"main", "audio/Lobby"});
  // Lobby played for 0.5 s before the switch, and the whole fade of 0.4 s counts as played
  // although only 0.3 s have passed: it goes on at 0.9 s.
  EXPECT_NEAR(sounds.Music().Position(), 0.5 + kFade, 0.03);
  sounds.StopMusic();
  sounds.SwitchMusic({"main", "audio/Slot"}, {.loop = false});
  EXPECT_EQ(sounds.Music().Position(), 0) << "once means all of it";

  // Each spin adds 0.2 s of play and 0.4 s of fade, so the loop stands at 1.2 s, still within the
  // clip's 2 s.
  for (int spin = 0; spin < 2; ++spin) {
    sounds.PlaySoundEffect({"main", "audio/Reels"}, {.loop = true});
    frames.RunFor(0.2);
    sounds.StopSoundEffect("Reels");
  }
  sounds.SwitchMusic({"main", "audio/Reels"});  // the only sound whose position can be asked for
  EXPECT_NEAR(sounds.Music().Position(), 2 * (0.2 + kFade), 0.05);
}

}  // namespace
}  // namespace velkor::ui
