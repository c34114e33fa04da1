/*
 * Plays a clip, pauses it, goes on and waits for its end while a text shows the position in each
 * frame. One source does it all, so the position kept at the pause is where it continues.
 */
#include "engine/audio/audio_source.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineSounds(Stage& stage) {
  const auto clip = stage.GetResources().Load<AudioClip>("audio/WinBig");
  AudioSource source(stage.GetAudio());
  Text& page = stage.AddText("", {0, 0}, 60, "Numbers");
  // Declared after source and clip, which the listener uses by reference, and so destroyed before
  // them.
  const Subscription counting = stage.Frames().At(FrameStep::Update).AddListener([&] {
    page.SetText(fmt::format("{:.1f} of {:.1f}", source.Position(), clip->Length()));
  });
  source.SetClip(clip);

  co_await stage.Step("A sound plays and pauses; paused is not finished");
  source.Play();
  co_await Seconds(0.5);
  source.Pause();
  const double place = source.Position();
  co_await Seconds(0.5);
  EXPECT_TRUE(source.IsPaused());
  // Exactly equal: half a second of pause must not move the position.
  EXPECT_EQ(source.Position(), place);

  co_await stage.Step("It goes on, and others play beside it");
  source.Play();
  source.PlayOnce(stage.GetResources().Load<AudioClip>("audio/SFX_game_card_click"));
  co_await Until([&source] { return !source.IsPlaying(); });
  // Asks for the state as well, since a pause would not be an end.
  EXPECT_EQ(source.GetState(), AudioSource::State::Stopped);
}

}  // namespace velkor::scenes
