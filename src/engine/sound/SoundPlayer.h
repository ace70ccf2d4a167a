#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/Mixer.h"

namespace qel {

/// Plays music and effects by cue name. A cue is a file of data/asset/sound, or else computed by Synth.h, which has a
/// sound for every name. Without a sound device everything runs as if there were one.
class SoundPlayer {
 public:
  enum class Kind { Music = 1, Effect = 2 };
  enum class Device { Speakers, None };

  explicit SoundPlayer(Device device = Device::Speakers);
  ~SoundPlayer();
  SoundPlayer(const SoundPlayer&) = delete;
  SoundPlayer& operator=(const SoundPlayer&) = delete;

  /// Returns the playback's id. `ended` runs when the sound has come to its end by itself, never from within this call.
  ///
  /// One music plays at a time: the old one fades out, then the new one fades in. A tune that still sounds goes on,
  /// also under another cue; one that was left a moment ago goes on at the bar where it stopped.
  int start(Kind kind, std::string_view cue, bool loop = false, std::function<void()> ended = {});
  void stop(int playback);
  void pause(int playback, bool paused);
  /// A playback that no longer loops plays to its end.
  void setLoop(int playback, bool loop);
  bool playing(int playback) const;
  void setVolume(Kind kind, float volume);
  /// Silences everything while the program lies in the background.
  void setSilent(bool silent) { _mixer.setSilent(silent); }

  /// Renders all effects of a level ahead: "touch", "paper", "note", "reward", "hit", "big", "voice", "type".
  void prepareEffects(std::string_view level);
  void prepareMusic(std::string_view cue);

  /// Called once a frame. Starts the sounds that have been rendered meanwhile, and calls back for those that have
  /// ended.
  void step(float seconds);

  /// Makes the samples that the device plays. Tests read them here.
  sound::Mixer& mixer() { return _mixer; }

 private:
  struct Playback {
    Kind kind;
    // The key of the sound, such as "tap/0" or "tune:home"
    std::string sound;
    bool loop;
    std::function<void()> ended;
    // The voice in the mixer; 0 until the sound is rendered, -1 for a playback without one
    int voice = 0;
    bool paused = false;
    // When start() was called.
    double asked = 0;
  };
  struct SoundCache;
  std::string keyOf(std::string_view cue, Kind kind);
  std::shared_ptr<const sound::Sound> findOrRender(const std::string& key);
  void beginPlayback(Playback& playback);
  /// Notes where a tune is stopped, so that it can go on there.
  void rememberTune(const Playback& playback);
  /// Frees the samples of all tunes but the last kTunesKept.
  void forgetOldTunes();

  sound::Mixer _mixer;
  std::shared_ptr<SoundCache> _cache;
  bool _hasDevice = false;
  double _time = 0;
  // Without a device: the part of a sample that has passed since the last mix
  float _unmixed = 0;
  int _lastId = 0;
  // The playback of the present music; 0 for none
  int _music = 0;
  std::map<int, Playback> _playbacks;
  // The number of the variant that each recipe plays next, see takesOf()
  std::map<std::string, int, std::less<>> _takes;
  // When each recipe was played last
  std::map<std::string, double, std::less<>> _lastPlayed;
  struct StoppedTune {
    std::string tune;
    std::size_t frame;
    double time;
    // The voice of the tune, which may still fade out
    int voice;
  };
  // The tunes that were stopped last, the latest at the end. They may go on where they were.
  std::vector<StoppedTune> _stoppedTunes;
};

}  // namespace qel
