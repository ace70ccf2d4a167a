/*
 * Runs a whole client with neither a sound device nor a server and checks what its audio does when
 * loops are paused, resumed and stopped, and when scenes or views change. ClientWithSound joins
 * the parts into one running client, and the tests reach its Audio through audio(). The curtain
 * test steps that client by hand and counts sounds from playback numbers.
 */
#include "qel/utils/Audio.h"

#include <gtest/gtest.h>

#include "common/Clock.h"
#include "engine/net/Network.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "support/Tables.h"

namespace qel {
namespace {

struct NoNetwork : Network {
  std::unique_ptr<Channel> connect(std::string_view, int) override { return nullptr; }
  Connection request(HttpRequest, Answered) override { return {}; }
  void poll() override {}
};

struct Room : QelAreaViewMediator {
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData() {}
};
constexpr View<> kRoom{"room"};

struct ClientWithSound {
  ClientWithSound() { client.start(); }
  ManualClock clock;
  NoNetwork network;
  SoundPlayer player{SoundPlayer::Device::None};
  // The client is built from references to the clock, network and player, so it is declared after
  // them. It is also destroyed before them.
  Client client{{.clock = clock,
                 .network = network,
                 .sound = &player,
                 .config = &testConfig(),
                 .strings = &testStrings(),
                 .features = [](Client& client) { client.views().add<Room>(kRoom, ""); },
                 .startScene = "mainScene"}};
  Audio& audio() { return client.get<Audio>(); }
};

TEST(Audio, ResumesAPausedSoundAfterOthersHavePlayed) {
  ClientWithSound game;
  Audio& audio = game.audio();
  const int wind = audio.playLoop("Se_Amb_Field");
  audio.pauseAll();
  // The new sound plays between pausing and resuming, and must neither wake the loop nor take its
  // place.
  audio.play("Se_Click_Common_1");
  EXPECT_FALSE(audio.isPlaying(wind));
  audio.resumeAll();
  EXPECT_TRUE(audio.isPlaying(wind));
  audio.stopAll(AudioType::Effect);
  EXPECT_FALSE(audio.isPlaying(wind));
}

TEST(Audio, CurtainsSoundOnceWhenTheyCloseAndOnceWhenTheyOpen) {
  ClientWithSound game;
  const auto soundsOf = [&](const std::function<void()>& change) {
    // play() returns the number of the playback, so the difference tells how many sounds came between.
    const int before = game.audio().play("Se_Click_Common_1");
    change();
    // Sixty frames of 1/30 second give the change two seconds to finish before the second number
    // is taken.
    for (int frame = 0; frame < 60; ++frame) game.client.step(1 / 30.0f);
    // The closing play() takes a number too. With 10 before and 13 now, 11 and 12 belong to the
    // change: 13 - 10 - 1 = 2.
    return game.audio().play("Se_Click_Common_1") - before - 1;
  };
  const Route room = Route::to(kRoom);
  // The first time also starts the view's music, so it isn't counted.
  soundsOf([&] { game.client.scene().pushView(room); });
  EXPECT_EQ(soundsOf([&] { game.client.scene().pushView(room); }), 2);
  EXPECT_EQ(soundsOf([&] { game.client.switchScene("mainScene", room); }), 2);
  EXPECT_EQ(soundsOf([&] {
              for (int view = 0; view < 3; ++view) game.client.scene().pushView(room);
            }),
            2)
      << "further changes behind closed curtains make no sound";
}

}  // namespace
}  // namespace qel
