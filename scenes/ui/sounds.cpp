/*
 * Plays music and sound effects through the sound manager: a track fades in, the shared effects
 * follow one by one with their names on the stage, and a second track starts once the first has
 * faded out.
 */
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/sound/sound_manager.h"

namespace velkor::scenes {

Task<> CoUiSounds(Stage& stage) {
  auto& sounds = stage.StartRootContext().Get<ui::SoundManager>();
  Text& name = stage.AddText("", {}, 60);

  co_await stage.Step("Music comes up");
  sounds.SwitchMusic({"main", "audio/FairMusic"}, {.fadeInDuration = 1});
  // A little longer than the fade of one second, so the volume is exactly 1 when it is compared.
  co_await Seconds(1.1);
  EXPECT_EQ(sounds.Music().Volume(), 1);

  co_await stage.Step("All sounds that screens share");
  for (ui::SoundList sound : EnumValues<ui::SoundList>()) {
    name.SetText(std::string(EnumName(sound)));
    EXPECT_TRUE(sounds.PlaySoundEffect({"main", sound}).IsRunning());
    co_await Seconds(0.5);
  }

  co_await stage.Step("Another track begins when this one is silent");
  name.SetText("");
  sounds.FadeMusic(0, 1);
  // Waits for the volume itself and not for a fixed time, so the new track cannot cut off the end
  // of the fade.
  co_await Until([&sounds] { return sounds.Music().Volume() == 0; });
  sounds.SwitchMusic({"main", "audio/WinBig"}, {.loop = false});
  co_await Seconds(1);
  EXPECT_TRUE(sounds.Music().IsPlaying());
}

}  // namespace velkor::scenes
