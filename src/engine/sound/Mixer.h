#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/sound/Synth.h"

namespace qel::sound {

/// Adds up everything that sounds now. The device asks for samples from its own thread; all the rest comes from the
/// main one.
class Mixer {
 public:
  enum Group { Music, Effects };

  struct Start {
    Group group = Effects;
    std::shared_ptr<const Sound> sound;
    bool loops = false;
    // Seconds
    float fadeIn = 0;
    // Seconds of silence before the sound begins.
    float delay = 0;
    // The frame of the sound from which it is played
    std::size_t frame = 0;
  };
  /// Starts a voice and returns its number, counted from 1.
  int start(const Start& start);
  /// Fades a voice out and removes it.
  void stop(int voice, float seconds);
  /// Fades a voice in again that is fading out.
  void revive(int voice, float seconds);
  void pause(int voice, bool paused);
  void setLoop(int voice, bool loops);
  void setVolume(Group group, float volume);
  void setSilent(bool silent);

  /// False also for a voice that is fading out.
  bool playing(int voice) const;
  std::size_t position(int voice) const;
  /// How many voices of a group sound, and the one that began first; 0 without any.
  int count(Group group) const;
  int oldest(Group group) const;
  /// Voices that came to their end by themselves since the last call.
  std::vector<int> takeEnded();

  /// Adds the samples of all voices, left and right in turn, to what `stereo` holds.
  void mix(std::int16_t* stereo, std::size_t frames);

 private:
  struct Voice {
    int id;
    Start start;
    // In frames: the place in the sound, and the silence before it begins.
    std::size_t at;
    std::size_t wait;
    // The volume now, the one to which the voice fades, and how much it changes with each frame
    float gain, goal, step;
    // `over` voices are removed after the next mix().
    bool paused = false, stopping = false, over = false;
  };
  const Voice* find(int voice) const;
  Voice* find(int voice) { return const_cast<Voice*>(static_cast<const Mixer*>(this)->find(voice)); }
  void play(Voice& voice, std::size_t frames);

  mutable std::mutex _mutex;
  std::vector<Voice> _voices;
  std::vector<int> _ended;
  std::vector<float> _sum;
  float _volumes[2] = {1, 1};
  bool _silent = false;
  int _lastId = 0;
};

}  // namespace qel::sound
