#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/sound/SoundPlayer.h"
#include "qel/base/Actor.h"

namespace qel {

using AudioType = SoundPlayer::Kind;

/// Plays every sound by its id, such as "Se_Click_Common_1"; the table "Sound" may name another cue for it. One music
/// plays at a time; asking for the same one again leaves it alone. The player's switches silence music and effects.
class Audio : public Actor {
 public:
  explicit Audio(Client& client);
  ~Audio() override;

  /// Returns the playback id. It is -1 when nothing begins: for an empty id, a kind of sound that is switched off,
  /// music that plays already, and in a game without sound.
  int play(std::string_view soundId, std::function<void()> ended = {}) {
    return play(soundId, Value(), std::move(ended));
  }
  /// `param` fills the placeholders in the sound's column "Param". With "loop" the sound is repeated.
  int play(std::string_view soundId, const Value& param, std::function<void()> ended = {});
  int playLoop(std::string_view soundId) { return play(soundId, Value::map({{"loop", true}})); }
  void playMusic(std::string_view soundId) { playLoop(soundId); }
  void stop(int playback);
  void pause(int playback);
  void resume(int playback);
  bool isPlaying(int playback) const;
  void setLoop(int playback, bool loop);
  /// `value` goes from 0 to 1. Without a type it holds for music and effects.
  void setVolume(float value);
  void setVolume(float value, AudioType type);
  void pauseAll(std::optional<AudioType> type = {}) { setPaused(type, true); }
  void resumeAll(std::optional<AudioType> type = {}) { setPaused(type, false); }
  void stopAll(AudioType type);
  void stopAll();

  bool isOff(AudioType type) const { return type == AudioType::Music ? _musicOff : _effectOff; }
  /// Saved for the next start of the game. When music is switched on, the music of the current screen starts.
  void setOff(AudioType type, bool off);
  const std::string& currentMusic() const { return _music; }

 private:
  void setPaused(std::optional<AudioType> type, bool paused);

  // Null when the game runs without sound.
  SoundPlayer* _player;
  bool _musicOff;
  bool _effectOff;
  // The cue of the music that plays.
  std::string _music;
  // The music that would play if music were switched on.
  std::string _wantedMusic;
  int _musicPlayback = -1;
  std::map<int, AudioType> _playbacks;
};

}  // namespace qel
