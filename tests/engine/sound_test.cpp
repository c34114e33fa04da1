// What sources play and how long, with and without an audio device.

#include "base/async/workers.h"
#include "base/files.h"
#include "base/log/log_capture.h"
#include "engine/audio/audio.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/content.h"
#include "engine/resources.h"
#include "engine/scene/frame_loop.h"
#include "tests/support/happens_soon.h"
#include "tests/support/make_wav.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

#include <cstring>
#include <map>

namespace velkor {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::Pair;

// No device is opened here, so the frame loop's time alone moves the sounds on, and the tests can
// tell to the second where each one is. The source needs the audio and the audio needs the loop,
// hence the order of the members.
class SoundTest : public testing::Test {
 protected:
  static Shared<AudioClip> MakeClip(double seconds) { return Shared(new AudioClip("Bell", MakeWav(seconds))); }

  FrameLoop frames_;
  Audio audio_{frames_};
  AudioSource source_{audio_};
};

TEST_F(SoundTest, SilentSoundsLastAsLongAsTheyWouldBeHeard) {
  source_.SetClip(MakeClip(2));
  source_.Play();
  frames_.Clock().SetTimeScale(0);  // sounds don't care
  frames_.Run(1.5);
  EXPECT_TRUE(source_.IsPlaying());
  EXPECT_DOUBLE_EQ(source_.Position(), 1.5);
  frames_.Run(0.5);
  // 1.5 + 0.5 reaches the length of 2 exactly, which already counts as the end. The position goes
  // back to the beginning with it.
  EXPECT_EQ(source_.GetState(), AudioSource::State::Stopped);
  EXPECT_EQ(source_.Position(), 0);
}

TEST_F(SoundTest, PausedIsNotFinished) {
  source_.SetClip(MakeClip(2));
  source_.Play();
  frames_.Run(1);
  source_.Pause();
  frames_.Run(5);
  EXPECT_EQ(source_.GetState(), AudioSource::State::Paused);
  // Play depends on the state: a paused source continues, while a playing one starts over.
  source_.Play();  // goes on
  EXPECT_DOUBLE_EQ(source_.Position(), 1);
  source_.Play();  // begins again
  EXPECT_EQ(source_.Position(), 0);
  source_.SetPosition(1.9);
  frames_.Run(0.2);
  EXPECT_FALSE(source_.IsPlaying());
}

TEST_F(SoundTest, ALoopEndsWithThePassInWhichItIsTurnedOff) {
  source_.SetClip(MakeClip(2));
  source_.SetLooping(true);
  source_.Play();
  frames_.Run(5);
  // Two whole passes of 2 seconds fit into the 5, which leaves 1.
  EXPECT_DOUBLE_EQ(source_.Position(), 1);
  source_.SetPosition(2.5);
  // A position beyond the end is wrapped into the clip: 2.5 - 2 = 0.5.
  EXPECT_DOUBLE_EQ(source_.Position(), 0.5);
  frames_.Run(0.5);
  // Turned off at 1 second into the pass, so 0.9 more still play and the last 0.1 ends it.
  source_.SetLooping(false);
  frames_.Run(0.9);
  EXPECT_TRUE(source_.IsPlaying());
  frames_.Run(0.1);
  EXPECT_FALSE(source_.IsPlaying());
}

TEST_F(SoundTest, EverythingHaltsTogether) {
  source_.SetClip(MakeClip(2));
  source_.Play();
  frames_.Run(0.5);
  audio_.SetPaused(true);
  frames_.Run(5);
  // Pausing the whole audio leaves the state of each source alone. Only the time stands still, so
  // the 5 seconds do not count.
  EXPECT_TRUE(source_.IsPlaying());
  audio_.SetPaused(false);
  frames_.Run(0.5);
  EXPECT_DOUBLE_EQ(source_.Position(), 1);
}

TEST_F(SoundTest, OtherClipsPlayOnceBesideTheOwnOne) {
  source_.SetClip(MakeClip(1));
  source_.Play();
  source_.PlayOnce(MakeClip(2));
  frames_.Run(1);
  // The source counts as playing while any of its sounds does, but its position is that of its own
  // clip, which has ended after 1 second.
  EXPECT_TRUE(source_.IsPlaying());
  EXPECT_EQ(source_.Position(), 0);
  frames_.Run(1);
  EXPECT_FALSE(source_.IsPlaying());
}

TEST_F(SoundTest, ReadsLengthsFromTheHeadsOfFiles) {
  EXPECT_DOUBLE_EQ(AudioClip("", MakeWav(0.25)).Length(), 0.25);
  // The length is given because the text holds zero bytes, at the first of which the string would
  // otherwise end.
  std::string ogg("OggS\0\2\0\0\0\0\0\0\0\0.............\x1E\x01vorbis\0\0\0\0\2\x44\xAC\0\0", 44);
  ogg += std::string("OggS\0\4\x88\x58\1\0\0\0\0\0", 14);  // 88200 steps of 44100 a second
  EXPECT_DOUBLE_EQ(AudioClip("", ogg).Length(), 2);
  const std::string wav = MakeWav(1);
  // Heads cut off at different places must be refused, not read past their end.
  for (const std::string& file : {std::string(), std::string("ID3"), wav.substr(0, 5), wav.substr(0, 20),
                                  wav.substr(0, 40), std::string("OggS"), ogg.substr(0, 40)}) {
    EXPECT_THROW(AudioClip("", file), SoundError) << file.size();
  }
}

/// Of a second.
std::shared_ptr<detail::Voice> AddVoice(detail::Mixer& mixer, int16_t left, int16_t right, float volume = 1,
                                        std::string series = "Landed") {
  // A steady level on each side for one second, marked as decoded, so that the mixer can be
  // checked by plain arithmetic.
  auto voice = std::make_shared<detail::Voice>();
  voice->sound = std::make_shared<detail::Sound>();
  voice->sound->series = std::move(series);
  for (int i = 0; i < detail::kSoundRate; ++i) voice->sound->samples.insert(voice->sound->samples.end(), {left, right});
  voice->sound->isDecoded = true;
  voice->volume = volume;
  mixer.Add(voice);
  return voice;
}

TEST(Mixer, AddsUpVoicesAndChangesVolumesSmoothly) {
  detail::Mixer mixer;
  auto first = AddVoice(mixer, 20000, 1000), second = AddVoice(mixer, 30000, -4000, 0.5f);
  // Voices of one series that begin together are softened; starting this one further on keeps that
  // out of the sums.
  first->position = 10000;  // it began earlier
  std::vector<int16_t> heard(8);
  mixer.Mix(heard);
  // Left is 20000 + 30000 * 0.5 = 35000, more than 16 bits hold, and is bent down to fit. Right is
  // 1000 - 2000 = -1000 and stays exact.
  EXPECT_THAT(heard, ElementsAre(28878, -1000, 28878, -1000, 28878, -1000, 28878, -1000));  // 35000 is too loud

  second->isStopping = true;
  heard.resize(1000);
  mixer.Mix(heard);
  // Compares neighbours on the right side, so a fade that jumped would be noticed as it would be
  // heard: as a click.
  for (size_t i = 3; i < heard.size(); i += 2) EXPECT_LT(std::abs(heard[i] - heard[i - 2]), 20);
  EXPECT_EQ(heard.back(), 1000);
  EXPECT_TRUE(second->isOver);
  // Positions count steps of both sides together: 8 and 1000 samples are 4 + 500 steps.
  EXPECT_EQ(first->position, 10504);

  first->isStopping = true;
  first->volumeStep = 0.01f;  // a longer fade
  heard.resize(100);
  mixer.Mix(heard);
  // 50 steps of 0.01 take away half of the volume.
  EXPECT_NEAR(heard.back(), 500, 20);
  // Filled with something other than zero, to show that the mixer writes silence and does not
  // merely leave the samples alone.
  heard.assign(2000, 7);
  mixer.Mix(heard);
  EXPECT_TRUE(first->isOver);
  EXPECT_EQ(heard.back(), 0);
}

TEST(Mixer, KeepsSoundsOfASeriesThatBeginTogetherAsLoudAsTheLoudest) {
  detail::Mixer mixer;
  std::vector<int16_t> heard(8);
  AddVoice(mixer, 3000, 0);
  AddVoice(mixer, 0, 3000);
  mixer.Mix(heard);
  // Each of the two is played at 1 / sqrt(2) of its level: 3000 * 0.707 = 2121.
  EXPECT_NEAR(heard[0], 2121, 1) << "half of its energy";
  EXPECT_EQ(heard[1], heard[0]);

  // A twentieth of a second later a new voice still counts as beginning together with the others.
  heard.resize(2 * detail::kSoundRate / 20);
  mixer.Mix(heard);
  AddVoice(mixer, 0, 30000, 0.5f);
  mixer.Mix(heard);
  EXPECT_NEAR(heard[0], 2121, 5) << "nothing changes suddenly";
  // This fits shares that go with the square of the level and whose squares add up to 1. 3000
  // against 15000 gives 0.2 * 0.2 = 0.04, which makes 120 of the softer voice and 14976 of the
  // louder.
  EXPECT_NEAR(heard.back(), 14976 + 120, 5) << "what matters more is hardly softer";

  heard.resize(2 * detail::kSoundRate / 4);
  mixer.Mix(heard);
  const int before = heard[heard.size() - 2];
  AddVoice(mixer, -1000, 0);
  mixer.Mix(heard);
  // After another quarter of a second the series counts as begun, and the new voice is added in
  // full.
  EXPECT_NEAR(heard[0], before - 1000, 1) << "later ones are heard as they are";
}

TEST(Mixer, LetsASymbolBeHeardOverTheReelsThatStopWithIt) {
  detail::Mixer mixer;
  std::vector<int16_t> heard(8);
  for (int reel = 0; reel < 5; ++reel) AddVoice(mixer, 3000, 0);
  AddVoice(mixer, 0, 1000, 1, "Wild");
  mixer.Mix(heard);
  // Only voices of the same series share their loudness. The five on the left do not take anything
  // from this one on the right.
  EXPECT_EQ(heard[1], 1000);
}

TEST(Mixer, LetsVersionsTakeTurns) {
  const auto sound = std::make_shared<detail::Sound>();
  sound->versions = 3;
  // The versions lie one after the other, 8 samples or 4 steps each, and the length is that of one
  // version.
  for (int16_t version : {100, 200, 300}) sound->samples.insert(sound->samples.end(), 8, version);
  sound->isDecoded = true;
  EXPECT_EQ(sound->Length(), 4);
  std::map<int, int> heard;
  for (int i = 0, last = 0; i < 30; ++i) {
    const auto voice = std::make_shared<detail::Voice>();
    voice->sound = sound;
    voice->version = sound->PickVersion();
    detail::Mixer mixer;
    mixer.Add(voice);
    std::vector<int16_t> samples(10);
    mixer.Mix(samples);
    // The same version never comes twice running. The 0 before the first round differs from all of
    // them.
    EXPECT_NE(samples[0], std::exchange(last, samples[0]));
    EXPECT_EQ(samples[7], samples[0]);
    // The voice ends with its own version and does not run on into the next one.
    EXPECT_EQ(samples[8], 0);
    ++heard[samples[0]];
  }
  EXPECT_THAT(heard, ElementsAre(Pair(100, 10), Pair(200, 10), Pair(300, 10)));
}

TEST(Mixer, StreamsMusicAndLoopsItExactly) {
  Resources resources;
  AddContent(resources);
  const auto music = std::make_shared<detail::Sound>();
  music->file = resources.Read("Audio/SFX_QTRN_load_music", {".ogg"}).value();
  music->seconds = 1;
  music->isStreamed = true;
  const auto voice = std::make_shared<detail::Voice>();
  voice->sound = music;
  voice->isLooping = true;
  detail::Mixer mixer;
  mixer.Add(voice);

  std::vector<int16_t> first(2 * detail::kSoundRate), second(first.size());
  mixer.Mix(first);
  // The second pass is asked for in small pieces and must still equal the first sample for sample,
  // so neither the loop nor the size of the requests may shift the music.
  for (size_t at = 0; at < second.size(); at += 1000) mixer.Mix(std::span(second).subspan(at, 1000));
  EXPECT_GT(std::ranges::max(first), 1000);
  EXPECT_TRUE(first == second);
  // Streamed music is never kept decoded as a whole.
  EXPECT_THAT(music->samples, testing::IsEmpty());

  music->file = "OggS, but damaged";
  // Lets go of the open stream, so that the damaged file is opened anew. It has to give silence,
  // not an exception in the mixer.
  voice->stream.reset();
  mixer.Mix(first);
  EXPECT_EQ(std::ranges::max(first), 0);
}

TEST(AudioClip, KnowsHowManyVersionsItsFileHas) {
  Resources resources;
  AddContent(resources);
  const AudioClip win("", resources.Read("audio/SlotWinSmall", {".ogg"}).value());
  // The length is that of a single version, not of the whole file.
  EXPECT_GT(win.Length(), 0.65);
  EXPECT_LT(win.Length(), 3);  // all six last much longer
}

TEST(VorbisStream, PlaysOneChannelOnBothSides) {
  Resources resources;
  AddContent(resources);
  const std::string music = resources.Read("audio/PedlarsCartMusic", {".ogg"}).value();
  detail::VorbisStream stream(music);
  ASSERT_EQ(stream.Channels(), 1);
  const std::span<const int16_t> heard = stream.Read(0, detail::kSoundRate);
  EXPECT_GT(std::ranges::max(heard), 1000);
  // The samples alternate between left and right, so each pair must hold the same value twice.
  for (size_t i = 0; i < heard.size(); i += 2) ASSERT_EQ(heard[i], heard[i + 1]);
}

/// Writes the checksum of the Ogg page that begins there.
void SealPage(std::string& file, size_t page) {
  // Plain char may be signed, and a length above 127 would then come out negative.
  const auto byteAt = [&file](size_t at) { return static_cast<uint8_t>(file[at]); };
  // The head of a page has 27 bytes, the last of which counts the segments. A table with their
  // lengths follows, and the page ends after the sum of these.
  size_t end = page + 27 + byteAt(page + 26);
  for (size_t segment = page + 27, segments = end; segment < segments; ++segment) end += byteAt(segment);
  // The checksum is taken over the page with its own field set to zero.
  file.replace(page + 22, 4, 4, '\0');
  uint32_t sum = 0;
  for (size_t at = page; at < end; ++at) {
    // Ogg's CRC goes from the highest bit down, starts at zero and is not inverted at the end.
    sum ^= uint32_t{byteAt(at)} << 24;
    for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04C11DB7 : 0);
  }
  std::memcpy(&file[page + 22], &sum, sizeof sum);
}

TEST(VorbisStream, FallsSilentWhereItsSetupIsWrong) {
  Resources resources;
  AddContent(resources);
  std::string music = resources.Read("audio/BelfryFreeSpinsMusic", {".ogg"}).value();
  const size_t setup = music.find("\x05vorbis");
  music[setup + 16] = '\0';  // the decoder divides by it when it is asked again after its first error
  // Without a matching checksum the decoder would drop the page and never see the changed setup.
  // The search goes backwards to the page in which the setup begins.
  SealPage(music, music.rfind("OggS", setup));
  detail::VorbisStream stream(music);
  ASSERT_TRUE(stream.IsValid());
  // Goes on asking long after the first error, since the mixer would do the same, and expects
  // silence each time.
  for (size_t at = 0; at < 2 * detail::kSoundRate; at += 512) EXPECT_EQ(std::ranges::max(stream.Read(at, 512)), 0);
  EXPECT_FALSE(stream.IsValid());
}

TEST(AudioDevice, PlaysWhatResourcesLoad) {
  // Has to be set before the device is opened, which is when SDL chooses its driver.
  setenv("SDL_AUDIODRIVER", "dummy", 1);  // SDL's driver for machines without sound
  TemporaryFolder folder;
  WriteFile(folder / "Bell.wav", MakeWav(0.03, 1000));
  // Changes the format in the head but not the length, so the clip still loads and fails only when
  // it is to be decoded.
  WriteFile(folder / "Broken.wav", MakeWav(0.03).replace(20, 2, "\x77\x77"));
  LogCapture log;
  // Comes before the audio, so that the workers are still there when the audio is destroyed.
  Workers workers(2);
  FrameLoop frames;
  Audio audio(frames);
  audio.OpenDevice(workers);
  Resources resources;
  resources.AddFolder(folder.Path());
  AddSoundResources(resources, audio);
  for (const char* name : {"Bell", "Broken"}) {
    AudioSource source(audio);
    source.SetClip(resources.Load<AudioClip>(name));
    ASSERT_TRUE(source.Clip());
    EXPECT_EQ(source.Clip()->Name(), name);
    source.Play();
    // The device plays in its own time, not in that of the frame loop, so the test has to wait. A
    // sound that cannot be decoded must end as well.
    EXPECT_TRUE(HappensSoon([&] { return !source.IsPlaying(); }));
  }
  // The broken file is reported once; the good one leaves nothing in the log.
  EXPECT_EQ(log.Take().size(), 1);
}

}  // namespace
}  // namespace velkor
