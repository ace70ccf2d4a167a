#include "engine/sound/SoundPlayer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <mutex>
#include <set>

#include "common/File.h"
#include "common/Log.h"
#include "common/Worker.h"
#include "engine/art/Art.h"

namespace qel {

namespace {

// Seconds in which music fades out and in, as long as the curtains take to close and open
constexpr float kMusicOut = 0.26f, kMusicIn = 0.34f;
// Seconds in which an effect that loops fades in and out
constexpr float kLoopFade = 0.3f;
// Seconds in which other effects fade out when they are stopped. An abrupt end would click.
constexpr float kEffectOut = 0.012f;
// Seconds within which an effect that is asked for twice plays only once
constexpr float kSameEffect = 0.04f;
// Seconds after which an effect that had to be rendered first is left out, because it would be late
constexpr float kTooLate = 0.3f;
// Seconds for which a tune that was left can go on where it stopped
constexpr float kRemembered = 120;
// The most effects that play at a time. For another one the oldest is stopped.
constexpr int kMostEffects = 16;
// How many tunes stay in memory: the one that plays, and the one before. Each takes ten megabytes.
constexpr std::size_t kTunesKept = 2;

/// The keys of sounds: "tap/0" is the first variant of the recipe "tap", "tune:home" a tune, "file:sea.ogg" a file.
constexpr std::string_view kTune = "tune:", kFile = "file:";

std::string fileFor(std::string_view cue) {
  const std::string name(art::stem(cue));
  if (!isSafeFileName(name)) return {};
  static const std::vector<std::string> files = listFolder(dataPath("asset/sound"));
  for (const char* ending : {".ogg", ".wav", ".mp3"}) {
    if (std::ranges::find(files, name + ending) != files.end()) return name + ending;
  }
  return {};
}

sound::Sound readSound(const std::string& file) {
  sound::Sound read;
  read.channels = 2;
  Mix_Chunk* chunk = Mix_LoadWAV(dataPath("asset/sound/" + file).c_str());
  if (!chunk) {
    Log("sound").warn("{}: {}", file, Mix_GetError());
    return read;
  }
  read.samples.resize(chunk->alen / sizeof(std::int16_t) & ~std::size_t{1});
  std::copy_n(reinterpret_cast<const std::int16_t*>(chunk->abuf), read.samples.size(), read.samples.begin());
  Mix_FreeChunk(chunk);
  return read;
}

sound::Sound render(const std::string& key) {
  if (key.starts_with(kTune)) return sound::renderTune(key.substr(kTune.size()));
  if (key.starts_with(kFile)) return readSound(key.substr(kFile.size()));
  const std::size_t slash = key.rfind('/');
  return sound::renderEffect(key.substr(0, slash), std::atoi(key.c_str() + slash + 1));
}

}  // namespace

/// Finished sounds, by their keys. The worker may still add some after the SoundPlayer has gone.
struct SoundPlayer::SoundCache {
  std::mutex mutex;
  std::map<std::string, std::shared_ptr<const sound::Sound>, std::less<>> sounds;
  // The keys of sounds that the worker is to render
  std::set<std::string, std::less<>> rendering;
};

SoundPlayer::SoundPlayer(Device device) : _cache(std::make_shared<SoundCache>()) {
  if (device == Device::None) return;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
      Mix_OpenAudioDevice(sound::kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
    Log("sound").info("No sound device: {}", SDL_GetError());
    return;
  }
  _hasDevice = true;
  Mix_SetPostMix(
      [](void* mixer, Uint8* stream, int bytes) {
        static_cast<sound::Mixer*>(mixer)->mix(reinterpret_cast<std::int16_t*>(stream),
                                               static_cast<std::size_t>(bytes) / 4);
      },
      &_mixer);
}

SoundPlayer::~SoundPlayer() {
  if (!_hasDevice) return;
  Mix_SetPostMix(nullptr, nullptr);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::string SoundPlayer::keyOf(std::string_view cue, Kind kind) {
  if (const std::string file = fileFor(cue); !file.empty()) return std::string(kFile) + file;
  const sound::Cue known = sound::cueOf(cue);
  if (known.music) return std::string(kTune) + known.name;
  if (kind == Kind::Music) return std::string(kTune) + sound::cueOf("mus_" + std::string(cue)).name;
  int& take = _takes[known.name];
  const std::string key = known.name + "/" + std::to_string(take);
  take = (take + 1) % sound::takesOf(known.name);
  return key;
}

/// The sound, or null while the worker still renders it.
std::shared_ptr<const sound::Sound> SoundPlayer::findOrRender(const std::string& key) {
  const std::lock_guard lock(_cache->mutex);
  if (const auto found = _cache->sounds.find(key); found != _cache->sounds.end()) return found->second;
  if (_cache->rendering.insert(key).second) {
    Worker::run([cache = _cache, key] {
      auto made = std::make_shared<const sound::Sound>(render(key));
      const std::lock_guard inner(cache->mutex);
      cache->sounds[key] = std::move(made);
      cache->rendering.erase(key);
    });
  }
  return nullptr;
}

int SoundPlayer::start(Kind kind, std::string_view cue, bool loop, std::function<void()> ended) {
  const std::string key = keyOf(cue, kind);
  if (kind == Kind::Effect) {
    const std::string recipe = key.substr(0, key.rfind('/'));
    const auto last = _lastPlayed.find(recipe);
    const bool same = last != _lastPlayed.end() && _time - last->second < kSameEffect;
    if (same && !loop) {
      // The effect can be heard already, so this playback only has to end.
      const int id = ++_lastId;
      _playbacks[id] = {kind, key, false, std::move(ended), -1, false, _time};
      return id;
    }
    _lastPlayed[recipe] = _time;
    while (_mixer.count(sound::Mixer::Effects) >= kMostEffects) {
      const int oldest = _mixer.oldest(sound::Mixer::Effects);
      const auto gives = std::ranges::find_if(_playbacks, [oldest](const auto& p) { return p.second.voice == oldest; });
      _mixer.stop(oldest, kEffectOut);
      if (gives != _playbacks.end()) gives->second.voice = -1;
    }
  } else if (_music != 0) {
    stop(_music);
  }
  const int id = ++_lastId;
  if (kind == Kind::Music) _music = id;
  Playback& playback = _playbacks[id] = {kind, key, loop, std::move(ended), 0, false, _time};
  beginPlayback(playback);
  return id;
}

/// Starts a playback, or does nothing while its sound is not there yet.
void SoundPlayer::beginPlayback(Playback& playback) {
  const auto sounds = findOrRender(playback.sound);
  if (!sounds) return;
  sound::Mixer::Start start{sound::Mixer::Effects, sounds, playback.loop || sounds->loops};
  if (playback.kind == Kind::Effect) {
    start.fadeIn = start.loops ? kLoopFade : 0;
    playback.voice = _mixer.start(start);
  } else {
    const bool fanfare = playback.sound.starts_with(kTune) && sound::isFanfare(playback.sound.substr(kTune.size()));
    start.group = sound::Mixer::Music;
    start.loops = !fanfare && start.loops;
    const auto left =
        std::ranges::find_if(_stoppedTunes, [&](const StoppedTune& l) { return l.tune == playback.sound; });
    // The tune is still fading out, so it is faded in again. After a slow frame the mixer may be done with it all the
    // same.
    if (left != _stoppedTunes.end() && !fanfare && _time - left->time < kMusicOut) _mixer.revive(left->voice, kMusicIn);
    if (left != _stoppedTunes.end() && _mixer.playing(left->voice)) {
      playback.voice = left->voice;
      _stoppedTunes.erase(left);
    } else {
      if (left != _stoppedTunes.end() && !fanfare && _time - left->time < kRemembered && sounds->bar > 0)
        start.frame = left->frame / sounds->bar * sounds->bar;
      const double since = _stoppedTunes.empty() ? kMusicOut : _time - _stoppedTunes.back().time;
      if (!fanfare) {
        start.delay = static_cast<float>(std::max(0.0, kMusicOut - since));
        start.fadeIn = kMusicIn;
      }
      playback.voice = _mixer.start(start);
    }
    forgetOldTunes();
  }
  if (playback.paused) _mixer.pause(playback.voice, true);
}

void SoundPlayer::rememberTune(const Playback& playback) {
  std::erase_if(_stoppedTunes, [&](const StoppedTune& left) { return left.tune == playback.sound; });
  _stoppedTunes.push_back({playback.sound, _mixer.position(playback.voice), _time, playback.voice});
}

void SoundPlayer::forgetOldTunes() {
  const std::lock_guard lock(_cache->mutex);
  std::vector<std::string> kept;
  if (const auto now = _playbacks.find(_music); now != _playbacks.end()) kept.push_back(now->second.sound);
  for (auto left = _stoppedTunes.rbegin(); left != _stoppedTunes.rend() && kept.size() < kTunesKept; ++left)
    kept.push_back(left->tune);
  std::erase_if(_cache->sounds, [&](const auto& sound) {
    return sound.first.starts_with(kTune) && std::ranges::find(kept, sound.first) == kept.end();
  });
}

void SoundPlayer::stop(int playback) {
  const auto found = _playbacks.find(playback);
  if (found == _playbacks.end()) return;
  const Playback stopped = std::move(found->second);
  _playbacks.erase(found);
  if (playback == _music) _music = 0;
  if (stopped.voice <= 0) return;
  if (stopped.kind == Kind::Music) rememberTune(stopped);
  _mixer.stop(stopped.voice, stopped.kind == Kind::Music ? kMusicOut : stopped.loop ? kLoopFade : kEffectOut);
}

void SoundPlayer::pause(int playback, bool paused) {
  const auto found = _playbacks.find(playback);
  if (found == _playbacks.end()) return;
  found->second.paused = paused;
  if (found->second.voice > 0) _mixer.pause(found->second.voice, paused);
}

void SoundPlayer::setLoop(int playback, bool loop) {
  const auto found = _playbacks.find(playback);
  if (found == _playbacks.end()) return;
  found->second.loop = loop;
  if (found->second.voice > 0) _mixer.setLoop(found->second.voice, loop);
}

bool SoundPlayer::playing(int playback) const {
  const auto found = _playbacks.find(playback);
  return found != _playbacks.end() && !found->second.paused;
}

void SoundPlayer::setVolume(Kind kind, float volume) {
  _mixer.setVolume(kind == Kind::Music ? sound::Mixer::Music : sound::Mixer::Effects, volume);
}

void SoundPlayer::prepareEffects(std::string_view level) {
  for (const std::string& recipe : sound::recipesOf(level))
    for (int take = 0; take < sound::takesOf(recipe); ++take) findOrRender(recipe + "/" + std::to_string(take));
}

void SoundPlayer::prepareMusic(std::string_view cue) { findOrRender(keyOf(cue, Kind::Music)); }

void SoundPlayer::step(float seconds) {
  _time += seconds;
  if (!_stoppedTunes.empty() && _time - _stoppedTunes.front().time > kRemembered) {
    _stoppedTunes.erase(_stoppedTunes.begin());
    forgetOldTunes();
  }
  if (!_hasDevice) {
    _unmixed += std::clamp(seconds, 0.0f, 1.0f) * sound::kRate;
    const auto frames = static_cast<std::size_t>(_unmixed);
    _unmixed -= static_cast<float>(frames);
    std::vector<std::int16_t> unheard(2 * frames);
    _mixer.mix(unheard.data(), frames);
  }

  std::vector<int> over = _mixer.takeEnded();
  std::vector<std::function<void()>> callbacks;
  for (auto it = _playbacks.begin(); it != _playbacks.end();) {
    Playback& playback = it->second;
    bool ends = playback.voice < 0 || std::ranges::find(over, playback.voice) != over.end();
    if (playback.voice == 0) {
      const bool late = playback.kind == Kind::Effect && !playback.loop && _time - playback.asked > kTooLate;
      if (late)
        ends = true;
      else
        beginPlayback(playback);
    }
    if (!ends) {
      ++it;
      continue;
    }
    if (it->first == _music) _music = 0;
    if (playback.ended) callbacks.push_back(std::move(playback.ended));
    it = _playbacks.erase(it);
  }
  for (const auto& callback : callbacks) callback();
}

}  // namespace qel
