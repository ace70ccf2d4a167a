#include "qel/utils/Audio.h"

#include <gtest/gtest.h>

#include "common/Clock.h"
#include "engine/net/Network.h"
#include "support/Tables.h"

namespace qel {
namespace {

struct NoNetwork : Network {
  std::unique_ptr<Channel> connect(std::string_view, int) override { return nullptr; }
  Connection request(HttpRequest, Answered) override { return {}; }
  void poll() override {}
};

TEST(Audio, ReachesAPausedSoundWhateverPlayedMeanwhile) {
  ManualClock clock;
  NoNetwork network;
  SoundPlayer player(SoundPlayer::Device::None);
  Client client({.clock = clock,
                 .network = network,
                 .sound = &player,
                 .config = &testConfig(),
                 .strings = &testStrings(),
                 .features = [](Client&) {},
                 .startScene = "mainScene"});
  client.start();
  Audio& audio = client.get<Audio>();
  const int wind = audio.playLoop("Se_Amb_Field");
  audio.pauseAll();
  audio.play("Se_Click_Common_1");
  EXPECT_FALSE(audio.isPlaying(wind));
  audio.resumeAll();
  EXPECT_TRUE(audio.isPlaying(wind));
  audio.stopAll(AudioType::Effect);
  EXPECT_FALSE(audio.isPlaying(wind));
}

}  // namespace
}  // namespace qel
