/*
 * Turns a sound id into a cue and starts it on the player, while keeping track of what runs.
 * play() enters each started playback in _playbacks, and stop() or the end callback takes it out
 * again. Music has extra state: _music and _musicPlayback tell what plays now, _wantedMusic what
 * to start when music is switched on.
 */
#include "qel/utils/Audio.h"

#include "config/ConfigReader.h"
#include "config/TextTemplate.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

constexpr const char* kMusicOffKey = "setting_music";
constexpr const char* kEffectOffKey = "setting_effect";

}  // namespace

Audio::Audio(Client& client)
    : Actor(client),
      _player(client.sound()),
      _musicOff(client.storage().boolean(kMusicOffKey)),
      _effectOff(client.storage().boolean(kEffectOffKey)) {}

Audio::~Audio() { stopAll(); }

int Audio::play(std::string_view soundId, const Value& param, std::function<void()> ended) {
  if (soundId.empty()) return -1;
  // A sound without a row of its own is its own cue: the synthesiser finds a fitting one for every name.
  const auto sound = world().config().row<"Sound">(soundId);
  std::string cue = sound.has("CueName") ? sound["CueName"].text() : std::string(soundId);
  // Filled parameters become part of the cue, so the same music with other values counts as
  // different music.
  if (param.isMap() && !sound["Param"].view().empty())
    cue += "&" + TextTemplate(sound["Param"].text()).stringify(param);
  const bool named = soundId.starts_with("Mus_") || soundId.starts_with("mus_");
  const AudioType type = static_cast<AudioType>(sound["Type"].integer(named ? 1 : 2));
  const bool music = type == AudioType::Music;
  // Music without a loop, such as a fanfare, ends soon. It is not started again later.
  if (music && param.has("loop")) _wantedMusic = soundId;
  // _wantedMusic is set by now, so looped music asked for while music is off can still start
  // later.
  if (isOff(type) || (music && cue == _music)) return -1;
  if (music && _musicPlayback >= 0) stop(_musicPlayback);
  if (!_player) {
    if (music) _music = cue;
    return -1;
  }

  // The callback is made before start() returns the id, so it reads the id through this shared
  // int, which is filled in afterwards.
  const auto own = std::make_shared<int>(-1);
  const auto done = bind([this, own, ended = std::move(ended)] {
    // The end of an older playback must not wipe the state of music that has begun since.
    if (*own == _musicPlayback) _music.clear(), _musicPlayback = -1;
    _playbacks.erase(*own);
    if (ended) ended();
  });
  const int playback = _player->start(type, cue, param.has("loop"), done);
  if (playback < 0) return -1;
  *own = playback;
  _playbacks[playback] = type;
  if (music) {
    _music = cue;
    _musicPlayback = playback;
  }
  return playback;
}

void Audio::stop(int playback) {
  if (playback < 0) return;
  if (playback == _musicPlayback) _music.clear(), _musicPlayback = -1;
  _playbacks.erase(playback);
  if (_player) _player->stop(playback);
}

void Audio::pause(int playback) {
  if (_player && playback >= 0) _player->pause(playback, true);
}

void Audio::resume(int playback) {
  if (_player && playback >= 0) _player->pause(playback, false);
}

bool Audio::isPlaying(int playback) const { return _player && playback >= 0 && _player->playing(playback); }

void Audio::setLoop(int playback, bool loop) {
  if (_player && playback >= 0) _player->setLoop(playback, loop);
}

void Audio::setVolume(float value) {
  setVolume(value, AudioType::Music);
  setVolume(value, AudioType::Effect);
}

void Audio::setVolume(float value, AudioType type) {
  if (_player) _player->setVolume(type, value);
}

void Audio::setPaused(std::optional<AudioType> type, bool paused) {
  // Entries get into _playbacks only after the player has started something, so without a player
  // the loop is empty and needs no null check.
  for (const auto& [playback, kind] : _playbacks)
    if (!type || kind == *type) _player->pause(playback, paused);
}

void Audio::stopAll(AudioType type) {
  // stop() erases from _playbacks, so the loop runs over a copy.
  const auto playbacks = _playbacks;
  for (const auto& [playback, kind] : playbacks)
    if (kind == type) stop(playback);
  // Without a player _music has no playback, so stop() can't have cleared it.
  if (type == AudioType::Music) _music.clear();
}

void Audio::stopAll() {
  stopAll(AudioType::Music);
  stopAll(AudioType::Effect);
}

void Audio::setOff(AudioType type, bool off) {
  const bool music = type == AudioType::Music;
  (music ? _musicOff : _effectOff) = off;
  client().storage().set(music ? kMusicOffKey : kEffectOffKey, off);
  if (off) {
    stopAll(type);
  } else if (music && !_wantedMusic.empty()) {
    // _musicOff must be false by now, or play() would return early. A copy is passed because
    // play() assigns to _wantedMusic.
    playMusic(std::string(_wantedMusic));
  }
}

}  // namespace qel
