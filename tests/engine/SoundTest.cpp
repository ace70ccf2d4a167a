/*
 * Checks the sounds from the rendered samples up to the player, without a sound device. The Synth
 * tests look at samples and at the cues that ids lead to, the SoundPlayer tests start sounds
 * through a Listener and let time pass with run(), and the Mixer test reads the mixed output
 * directly. Cues are noted in `ended` when their callback comes, which shows which sounds report
 * their end.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "common/Worker.h"
#include "engine/sound/SoundPlayer.h"

namespace qel {
namespace {

using Kind = SoundPlayer::Kind;

/// A sound player without a device. run() takes the place of the time in which a device would play.
struct Listener {
  SoundPlayer player{SoundPlayer::Device::None};
  std::vector<std::string> ended;
  int start(Kind kind, std::string cue, bool loop = false) {
    return player.start(kind, cue, loop, [this, cue] { ended.push_back(cue); });
  }
  void run(float seconds) {
    // Background work is finished first, so that the outcome doesn't depend on how fast the sounds
    // get ready.
    Worker::finish();
    for (float done = 0; done < seconds; done += 0.02f) player.step(0.02f);
  }
};

TEST(Synth, RendersTheSameSamplesEachTimeAndNeverTooLoud) {
  const sound::Sound tap = sound::renderEffect("tap", 0);
  EXPECT_EQ(tap.samples, sound::renderEffect("tap", 0).samples);
  EXPECT_NE(tap.samples, sound::renderEffect("tap", 1).samples);
  for (const char* tune : {"win", "lose"}) {
    const sound::Sound rendered = sound::renderTune(tune);
    const auto peak = std::ranges::max_element(rendered.samples);
    EXPECT_GT(*peak, 2000) << tune;
    EXPECT_LT(*peak, 32767 * 0.61) << tune;
  }
}

TEST(Synth, EveryIdHasACue) {
  using sound::Cue;
  EXPECT_EQ(sound::cueOf("Se_Click_Common_1"), (Cue{false, "tap"}));
  EXPECT_EQ(sound::cueOf("sound/Se_hit_light.ogg"), (Cue{false, "hit_light"}));
  EXPECT_EQ(sound::cueOf("MUS_HOME"), (Cue{true, "home"}));
  // Music that isn't known falls back to the tune "home". A later test uses this to start the same
  // tune under two ids.
  EXPECT_EQ(sound::cueOf("mus_nobody_knows"), (Cue{true, "home"}));
  EXPECT_FALSE(sound::cueOf("").name.empty());
}

TEST(SoundPlayer, TellsWhenAnEffectHasEnded) {
  Listener listener;
  const int tap = listener.start(Kind::Effect, "Se_Click_Common_1");
  // The second sound is asked for while the first one begins, so the player hears one.
  const int twice = listener.start(Kind::Effect, "Se_Click_Common_1");
  const int stopped = listener.start(Kind::Effect, "Se_Alert_Coin");
  listener.player.stop(stopped);
  EXPECT_TRUE(listener.player.playing(tap));
  EXPECT_NE(tap, twice);
  listener.run(1);
  // Both taps report their end although one is heard. The stopped sound reports nothing.
  EXPECT_EQ(listener.ended.size(), 2u);
  EXPECT_FALSE(listener.player.playing(tap));
}

TEST(SoundPlayer, PlaysTwoQuickTapsSeparatelyEvenAfterTenDays) {
  Listener listener;
  listener.player.prepareEffects("touch");
  listener.run(0.1f);
  // After 864000 seconds, neighbouring float values are 0.0625 apart. A clock kept in a float
  // could no longer tell taps apart that follow after 0.06 seconds.
  listener.player.step(10 * 86400);
  for (int tap = 1; tap <= 2; ++tap) {
    listener.start(Kind::Effect, "Se_Click_Common_1");
    EXPECT_EQ(listener.player.mixer().count(sound::Mixer::Effects), tap);
    listener.run(0.06f);
  }
}

TEST(SoundPlayer, NewMusicReplacesTheOldAndSignalsItsEnd) {
  Listener listener;
  listener.player.prepareMusic("Mus_Battle_Win");
  const int fanfare = listener.start(Kind::Music, "Mus_Battle_Win");
  listener.run(1);
  EXPECT_TRUE(listener.player.playing(fanfare));
  const int lost = listener.start(Kind::Music, "Mus_Battle_Lose");
  EXPECT_FALSE(listener.player.playing(fanfare));
  listener.run(1);
  EXPECT_EQ(listener.player.mixer().count(sound::Mixer::Music), 1);
  listener.run(9);
  EXPECT_FALSE(listener.player.playing(lost));
  // Music that was replaced doesn't report an end; the second tune does, because it played to its
  // last note.
  EXPECT_EQ(listener.ended, std::vector<std::string>{"Mus_Battle_Lose"});
}

TEST(SoundPlayer, PlaysATuneThatIsStartedTwiceBeforeItsFirstNote) {
  Listener listener;
  listener.start(Kind::Music, "Mus_Battle_Win");
  listener.run(0.1f);
  listener.player.prepareMusic("Mus_home");
  listener.run(0.1f);
  // The music waits until the fanfare has faded.
  listener.start(Kind::Music, "Mus_home", true);
  const int again = listener.start(Kind::Music, "mus_nobody_knows", true);
  listener.run(1);
  EXPECT_TRUE(listener.player.playing(again));
  EXPECT_EQ(listener.player.mixer().count(sound::Mixer::Music), 1);
}

TEST(Mixer, FadesLoopsAndNeverOverflows) {
  auto loud = std::make_shared<sound::Sound>();
  loud->samples.assign(1000, 30000);
  sound::Mixer mixer;
  std::vector<std::int16_t> heard(2 * 4410);
  mixer.start({sound::Mixer::Effects, loud, true});
  const int second = mixer.start({sound::Mixer::Effects, loud, true});
  mixer.mix(heard.data(), 4410);
  // Two sounds of 30000 add up to 60000, which is held at the highest 16-bit value instead of
  // wrapping to a negative one.
  EXPECT_EQ(heard.back(), 32767);
  mixer.stop(second, 0.05f);
  // Cleared so that nothing of the first mix can pass for a result of the second.
  heard.assign(heard.size(), 0);
  mixer.mix(heard.data(), 4410);
  EXPECT_EQ(heard.back(), 30000);
  EXPECT_FALSE(mixer.playing(second));
  EXPECT_TRUE(mixer.takeEnded().empty());
}

}  // namespace
}  // namespace qel
