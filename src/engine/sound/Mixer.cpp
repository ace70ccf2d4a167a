/*
 * Mixes voices into 16-bit stereo. The public calls only change the state of voices, under one
 * mutex; mix() moves the voices forward in play(), frame by frame, and then removes those that are
 * over. New voices go to the end of the list and removal keeps the order, so the list is sorted by
 * age.
 */
#include "engine/sound/Mixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace qel::sound {

namespace {

std::size_t framesIn(float seconds) { return static_cast<std::size_t>(std::max(0.0f, seconds) * kRate); }
// The change of gain per frame: a fade over 2 seconds takes 2 * kRate steps. Without a duration it
// is 1, the whole way in one frame.
float stepFor(float seconds) { return seconds > 0 ? 1 / (seconds * kRate) : 1; }

}  // namespace

const Mixer::Voice* Mixer::find(int voice) const {
  const auto found = std::ranges::find_if(_voices, [voice](const Voice& v) { return v.id == voice; });
  return found == _voices.end() ? nullptr : &*found;
}

int Mixer::start(const Start& start) {
  const std::lock_guard lock(_mutex);
  // A frame past the end wraps around: 250 in a sound of 100 frames starts at 50. An empty sound
  // would make this a division by zero.
  const std::size_t frame = start.sound->frames() == 0 ? 0 : start.frame % start.sound->frames();
  _voices.push_back(
      {++_lastId, start, frame, framesIn(start.delay), start.fadeIn > 0 ? 0.0f : 1.0f, 1, stepFor(start.fadeIn)});
  return _lastId;
}

void Mixer::stop(int voice, float seconds) {
  const std::lock_guard lock(_mutex);
  Voice* found = find(voice);
  if (!found) return;
  found->stopping = true;
  found->goal = 0;
  found->step = stepFor(seconds);
  // A voice that waits can't be heard yet, and mix() skips a paused one, so its fade would never
  // finish. Both go at once.
  if (found->wait > 0 || found->paused) found->over = true;
}

void Mixer::revive(int voice, float seconds) {
  const std::lock_guard lock(_mutex);
  if (Voice* found = find(voice)) {
    // Works only until mix() has removed the voice. The gain goes on from its present value, so
    // there is no jump in volume.
    found->stopping = found->paused = found->over = false;
    found->goal = 1;
    found->step = stepFor(seconds);
  }
}

void Mixer::pause(int voice, bool paused) {
  const std::lock_guard lock(_mutex);
  if (Voice* found = find(voice)) found->paused = paused;
}

void Mixer::setLoop(int voice, bool loops) {
  const std::lock_guard lock(_mutex);
  if (Voice* found = find(voice)) found->start.loops = loops;
}

void Mixer::setVolume(Group group, float volume) {
  const std::lock_guard lock(_mutex);
  _volumes[group] = std::clamp(volume, 0.0f, 1.0f);
}

void Mixer::setSilent(bool silent) {
  const std::lock_guard lock(_mutex);
  _silent = silent;
}

bool Mixer::playing(int voice) const {
  const std::lock_guard lock(_mutex);
  const Voice* found = find(voice);
  return found && !found->stopping && !found->paused;
}

std::size_t Mixer::position(int voice) const {
  const std::lock_guard lock(_mutex);
  const Voice* found = find(voice);
  return found ? found->at : 0;
}

int Mixer::count(Group group) const {
  const std::lock_guard lock(_mutex);
  // Voices that fade out don't count, so a caller that stops the oldest until there is room comes
  // to an end.
  return static_cast<int>(
      std::ranges::count_if(_voices, [group](const Voice& v) { return v.start.group == group && !v.stopping; }));
}

int Mixer::oldest(Group group) const {
  const std::lock_guard lock(_mutex);
  const auto found =
      std::ranges::find_if(_voices, [group](const Voice& v) { return v.start.group == group && !v.stopping; });
  return found == _voices.end() ? 0 : found->id;
}

std::vector<int> Mixer::takeEnded() {
  const std::lock_guard lock(_mutex);
  return std::exchange(_ended, {});
}

// Runs under the lock that mix() holds.
void Mixer::play(Voice& voice, std::size_t frames) {
  const Sound& sound = *voice.start.sound;
  const std::size_t length = sound.frames();
  const float volume = _volumes[voice.start.group];
  // The silence may end inside this block: with a wait of 100 and 1024 frames, the sound begins at
  // frame 100.
  const std::size_t waits = std::min(voice.wait, frames);
  voice.wait -= waits;
  for (std::size_t i = waits; i < frames; ++i) {
    if (voice.at >= length) {
      if (!voice.start.loops || length == 0) {
        voice.over = true;
        // Only an end that nobody asked for is reported, not that of a stopped voice.
        if (!voice.stopping) _ended.push_back(voice.id);
        return;
      }
      voice.at = 0;
    }
    if (voice.gain != voice.goal) {
      // The limits keep the gain from overshooting, so it meets the goal exactly and the
      // comparison above ends the fade.
      voice.gain = voice.gain < voice.goal ? std::min(voice.goal, voice.gain + voice.step)
                                           : std::max(voice.goal, voice.gain - voice.step);
    }
    if (voice.stopping && voice.gain <= 0) {
      voice.over = true;
      return;
    }
    const float gain = voice.gain * volume;
    const std::int16_t* sample = &sound.samples[voice.at * static_cast<std::size_t>(sound.channels)];
    _sum[2 * i] += gain * static_cast<float>(sample[0]);
    // With one channel this is sample[0] again, so mono sounds go to both sides.
    _sum[2 * i + 1] += gain * static_cast<float>(sample[sound.channels - 1]);
    ++voice.at;
  }
}

void Mixer::mix(std::int16_t* stereo, std::size_t frames) {
  const std::lock_guard lock(_mutex);
  // While silent, voices stand still: they neither advance nor end.
  if (_silent || _voices.empty()) return;
  // Sums in floats and limits once at the end, so 30000 + 20000 - 25000 gives 25000, though the
  // sum between doesn't fit 16 bits.
  _sum.assign(2 * frames, 0);
  for (Voice& voice : _voices) {
    if (!voice.paused && !voice.over) play(voice, frames);
  }
  std::erase_if(_voices, [](const Voice& voice) { return voice.over; });
  for (std::size_t i = 0; i < 2 * frames; ++i) {
    stereo[i] = static_cast<std::int16_t>(std::clamp(static_cast<float>(stereo[i]) + _sum[i], -32767.0f, 32767.0f));
  }
}

}  // namespace qel::sound
