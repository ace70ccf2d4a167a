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
    // Seconds of silence before it begins.
    float delay = 0;
    // Where it begins
    std::size_t frame = 0;
  };
  /// Voices are counted from 1.
  int start(const Start& start);
  /// Fades out and is gone.
  void stop(int voice, float seconds);
  /// A voice that fades out comes back.
  void revive(int voice, float seconds);
  void pause(int voice, bool paused);
  void setLoop(int voice, bool loops);
  void setVolume(Group group, float volume);
  void setSilent(bool silent);

  /// Stopping voices count no more.
  bool playing(int voice) const;
  std::size_t position(int voice) const;
  /// How many voices of a group sound, and the one that began first; 0 without any.
  int count(Group group) const;
  int oldest(Group group) const;
  /// Voices that came to their end by themselves since the last call.
  std::vector<int> takeEnded();

  /// Adds its samples, left and right in turn, to what is there.
  void mix(std::int16_t* stereo, std::size_t frames);

 private:
  struct Voice {
    int id;
    Start what;
    std::size_t at;
    std::size_t wait;
    float gain, goal, step;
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
  int _last = 0;
};

}  // namespace qel::sound
