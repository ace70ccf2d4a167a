#include "engine/sound/Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <map>
#include <numbers>
#include <optional>

#include "engine/art/Art.h"

namespace qel::sound {

namespace {

constexpr float kFloatRate = kRate;
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
// Samples after which values that move, such as a pitch, are calculated anew
constexpr std::size_t kBlock = 64;
// The loudest sample of a sound, as a share of what the device can play
constexpr float kPeak = 0.6f;

using Samples = std::vector<float>;

const Value& effects() { return art::data("sounds"); }
const Value& music() { return art::data("music"); }

float field(const Value& from, std::string_view key, float fallback) {
  return static_cast<float>(from[key].number(fallback));
}
std::size_t samplesIn(float milliseconds) {
  return static_cast<std::size_t>(std::max(0.0f, milliseconds) * kFloatRate / 1000);
}
/// What is left of a sound after so many seconds, when it takes `fall` seconds to die away.
float fallTo(float seconds, float fall) { return std::pow(1000.0f, -seconds / fall); }

/// Random numbers that are the same on every device.
class Chance {
 public:
  explicit Chance(std::string_view seed) {
    for (const char c : seed) _state = (_state ^ static_cast<unsigned char>(c)) * 16777619u;
    if (_state == 0) _state = 1;
  }
  /// From -1 to 1.
  float signedShare() {
    _state ^= _state << 13;
    _state ^= _state >> 17;
    _state ^= _state << 5;
    return static_cast<float>(static_cast<std::int32_t>(_state)) / 2147483648.0f;
  }
  /// From 0 to 1.
  float share() { return (signedShare() + 1) / 2; }

 private:
  std::uint32_t _state = 2166136261u;
};

/// "Bb4" or "440"; A4 is 440 Hz.
float pitchOf(std::string_view text) {
  if (text.empty()) return 440;
  if (text[0] < 'A' || text[0] > 'G') return std::strtof(std::string(text).c_str(), nullptr);
  // Semitones from C up to A, B, C, D, E, F and G
  constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};
  int step = kSteps[text[0] - 'A'];
  text.remove_prefix(1);
  for (; !text.empty() && (text[0] == 'b' || text[0] == '#'); text.remove_prefix(1)) step += text[0] == '#' ? 1 : -1;
  const int octave = std::atoi(std::string(text).c_str());
  return 440 * std::exp2(static_cast<float>(step - 9 + 12 * (octave - 4)) / 12);
}

std::vector<std::string_view> words(std::string_view text) {
  std::vector<std::string_view> found;
  while (true) {
    const std::size_t from = text.find_first_not_of(" |");
    if (from == text.npos) return found;
    const std::size_t to = std::min(text.find_first_of(" |", from), text.size());
    found.push_back(text.substr(from, to - from));
    text.remove_prefix(to);
  }
}

// --- tones

/// How the pitch of a tone changes while it sounds.
struct Bend {
  // The pitch slides by `semitones` within `glide` seconds.
  float semitones = 0, glide = 0.1f;
  // The pitch also swings by `wobble` semitones, `rate` times a second.
  float wobble = 0, rate = 0;
  bool none() const { return semitones == 0 && wobble == 0; }
  float at(float seconds) const {
    const float way = semitones * std::min(1.0f, seconds / std::max(glide, 1e-3f));
    return std::exp2((way + wobble * std::sin(kTurn * rate * seconds)) / 12);
  }
};

/// Adds a sine that fades, eight samples at a time: each lane holds a complex number whose imaginary part is its
/// sample, and one multiplication moves all of them eight samples on.
void addPartial(float* out, std::size_t count, float hz, float amplitude, float fall, const Bend& bend) {
  constexpr int kLanes = 8;
  const float perSample = fall > 0 ? fallTo(1 / kFloatRate, fall) : 1;
  float phase = 0;
  alignas(32) float re[kLanes], im[kLanes];
  // The lanes are calculated anew now and then even without a bend, because rounding errors add up.
  const std::size_t renewed = bend.none() ? 8192 : kBlock;
  for (std::size_t start = 0; start < count; start += renewed) {
    const float seconds = static_cast<float>(start) / kFloatRate;
    const float turn = kTurn * hz * (bend.none() ? 1 : bend.at(seconds)) / kFloatRate;
    const float level = amplitude * (fall > 0 ? fallTo(seconds, fall) : 1);
    float gain = level;
    for (int k = 0; k < kLanes; ++k, gain *= perSample) {
      re[k] = gain * std::cos(phase + turn * static_cast<float>(k));
      im[k] = gain * std::sin(phase + turn * static_cast<float>(k));
    }
    const float eight = std::pow(perSample, 8.0f);
    const float mr = eight * std::cos(8 * turn), mi = eight * std::sin(8 * turn);
    const std::size_t end = std::min(start + renewed, count);
    std::size_t i = start;
    for (; i + kLanes <= end; i += kLanes) {
      for (int k = 0; k < kLanes; ++k) out[i + static_cast<std::size_t>(k)] += im[k];
      for (int k = 0; k < kLanes; ++k) {
        const float r = re[k] * mr - im[k] * mi;
        im[k] = re[k] * mi + im[k] * mr;
        re[k] = r;
      }
    }
    for (int k = 0; i < end; ++i, ++k) out[i] += im[k];
    phase = std::fmod(phase + turn * static_cast<float>(end - start), kTurn);
  }
}

/// `length` in seconds; 0 lets it ring out.
Samples tone(const Value& kind, float hz, float length, float gain, const Bend& bend) {
  const float key = field(kind, "key", 0);
  const float attack = field(kind, "attack", 1) / 1000, release = field(kind, "release", 0) / 1000;
  float longest = 0;
  bool held = false;
  for (const Value& partial : kind["partials"].items()) {
    const float fall = art::number(partial, 2) * std::pow(440 / hz, key);
    longest = std::max(longest, fall);
    held = held || fall == 0;
  }
  if (length <= 0) length = held ? 0.5f : longest;
  if (!held) length = std::min(length, longest);

  Samples samples(samplesIn((length + release) * 1000) + 1);
  for (const Value& partial : kind["partials"].items()) {
    const float f = art::number(partial, 0) * hz;
    const float fall = art::number(partial, 2) * std::pow(440 / hz, key);
    if (f > 9000) continue;
    const std::size_t audible = fall > 0 ? std::min(samples.size(), samplesIn(1500 * fall)) : samples.size();
    addPartial(samples.data(), audible, f, art::number(partial, 1), fall, bend);
  }
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const float s = static_cast<float>(i) / kFloatRate;
    const float in = attack > 0 ? std::min(1.0f, s / attack) : 1;
    const float out = s < length ? 1 : release > 0 ? std::max(0.0f, 1 - (s - length) / release) : 0;
    samples[i] *= gain * in * out;
  }
  return samples;
}

// --- noise

/// Noise around a pitch, or below it, that moves from `f` to `to` Hz. The filter is computed anew after each kBlock.
Samples noise(const Value& layer, float f, float to, float gain, Chance& chance) {
  const bool band = layer["noise"].view() == "b";
  const float attack = field(layer, "attack", 1) / 1000, fall = std::max(field(layer, "fall", 50), 1.0f) / 1000;
  const float k = 1 / std::max(field(layer, "q", 1), 0.1f);
  Samples samples(samplesIn((attack + fall) * 1000));
  const float loud = gain * 110 / std::sqrt(f);
  float w = 0, s1 = 0, s2 = 0, g = 0, a = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const float s = static_cast<float>(i) / kFloatRate;
    if (i % kBlock == 0) {
      const float cutoff = f * std::pow(to / f, static_cast<float>(i) / static_cast<float>(samples.size()));
      g = std::tan(std::numbers::pi_v<float> * std::clamp(cutoff, 20.0f, 15000.0f) / kFloatRate);
      a = 1 / (1 + g * (g + k));
    }
    w += 0.45f * (chance.signedShare() - w);
    const float v = w - s2;
    const float b = a * (s1 + g * v);
    const float l = s2 + g * b;
    s1 = 2 * b - s1;
    s2 = 2 * l - s2;
    const float envelope = s < attack ? s / attack : fallTo(s - attack, fall) - 0.001f;
    samples[i] = (band ? k * b : l) * envelope * loud;
  }
  return samples;
}

// --- room and loudness

/// The echo of a room: four delays that feed each other.
class Room {
 public:
  struct Stereo {
    float left, right;
  };
  /// Plays the next sample into the room. Returns the echo that can be heard with it.
  Stereo addEcho(float x) {
    std::array<float, 4> y;
    for (std::size_t i = 0; i < 4; ++i) y[i] = _damped[i] += 0.45f * (_delays[i][_at[i]] - _damped[i]);
    const float a = y[0] + y[1], b = y[0] - y[1], c = y[2] + y[3], d = y[2] - y[3];
    const std::array<float, 4> written = {x + 0.32f * (a + c), x + 0.32f * (b + d), -x + 0.32f * (a - c),
                                          -x + 0.32f * (b - d)};
    for (std::size_t i = 0; i < 4; ++i) {
      // Keeps numbers from becoming so small that arithmetic is slow.
      _delays[i][_at[i]] = written[i] + 1e-20f;
      if (++_at[i] == _delays[i].size()) _at[i] = 0;
    }
    return {y[0] + y[2], y[1] + y[3]};
  }
  /// Fills the room with the echo of a loop's end, which plays just before its beginning.
  void warmUp(const Samples& loop) {
    for (std::size_t i = loop.size() - std::min<std::size_t>(loop.size(), kRate); i < loop.size(); ++i)
      addEcho(loop[i]);
  }

 private:
  std::array<Samples, 4> _delays = {Samples(887), Samples(1153), Samples(1499), Samples(1931)};
  // The place in each delay at which the next sample is read and written
  std::array<std::size_t, 4> _at{};
  // What last came out of each delay, with its high tones damped
  std::array<float, 4> _damped{};
};

/// How loud samples sound: all when `whole`, else the loudest tenth of a second. Bass counts less, as for the ear.
float loudness(const Samples& samples, bool whole) {
  const std::size_t window = whole ? samples.size() : std::min<std::size_t>(samples.size(), kRate / 10);
  if (window == 0) return 0;
  Samples squares(samples.size());
  float p = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    p += 0.035f * (samples[i] - p);
    squares[i] = (samples[i] - p) * (samples[i] - p);
  }
  double sum = 0, most = 0;
  for (std::size_t i = 0; i < squares.size(); ++i) {
    sum += squares[i];
    if (i >= window) sum -= squares[i - window];
    if (i + 1 >= window) most = std::max(most, sum);
  }
  return static_cast<float>(std::sqrt(most / static_cast<double>(window)));
}

/// The factor that brings samples to a loudness, but never above kPeak.
float scaleTo(float decibels, float loud, float peak) {
  if (loud <= 0 || peak <= 0) return 0;
  return std::min(std::pow(10.0f, decibels / 20) / loud, kPeak / peak);
}

float peakOf(const Samples& samples) {
  float peak = 0;
  for (const float sample : samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

void fadeEnd(Samples& samples, float milliseconds) {
  const std::size_t length = std::min(samples.size(), samplesIn(milliseconds));
  for (std::size_t i = 0; i < length; ++i)
    samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(length);
}

/// Adds a note to `into`, from the sample `at` on. In a loop, what passes the end is added at the beginning.
void addNote(Samples& into, const Samples& note, std::size_t at, float gain, bool loops) {
  if (into.empty()) return;
  for (std::size_t done = 0; done < note.size();) {
    if (at >= into.size()) {
      if (!loops) return;
      at %= into.size();
    }
    const std::size_t count = std::min(note.size() - done, into.size() - at);
    for (std::size_t i = 0; i < count; ++i) into[at + i] += gain * note[done + i];
    done += count;
    at += count;
  }
}

std::int16_t toSample(float value) {
  return static_cast<std::int16_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767));
}

// --- effects

void playLayer(const Value& layer, float tuning, Samples& into, bool loops, Chance& chance) {
  const std::string row = layer["f"].text();
  const Value& kind = effects()["tones"][layer["tone"].view()];
  const float every = field(layer, "every", 0), over = field(layer, "over", 0), spread = field(layer, "spread", 0);
  float at = field(layer, "at", 0);
  for (int n = 0; n < std::max(1, static_cast<int>(field(layer, "n", 1))); ++n) {
    for (const std::string_view written : words(row)) {
      float when = at, gain = field(layer, "gain", 1), shift = 0;
      at += every;
      if (over > 0) {
        when += chance.share() * over;
        gain *= 0.4f + 0.6f * chance.share();
      }
      if (spread > 0) shift = chance.signedShare() * spread;
      const float f = pitchOf(written);
      const float to = layer.has("to") ? pitchOf(layer["to"].text()) : f;
      const float tuned = f * tuning * std::exp2(shift / 12);
      if (layer.has("noise")) {
        addNote(into, noise(layer, tuned, tuned * to / f, gain, chance), samplesIn(when), 1, loops);
        continue;
      }
      const Bend bend{12 * std::log2(to / f), field(layer, "glide", 100) / 1000, field(layer, "wobble", 0),
                      field(layer, "rate", 0)};
      addNote(into, tone(kind, tuned, field(layer, "len", 0) / 1000, gain, bend), samplesIn(when), 1, loops);
    }
  }
}

Samples effect(std::string_view name, int take) {
  constexpr float kTuning[] = {1, 1.03f, 0.97f, 1.06f};
  const Value& recipe = effects()["recipes"][name];
  const bool loops = recipe.has("loop");
  Chance chance(std::string(name) + std::to_string(take));
  Samples samples(samplesIn(std::clamp(field(recipe, loops ? "loop" : "length", 500), 20.0f, 20000.0f)));
  for (const Value& layer : recipe["layers"].items()) playLayer(layer, kTuning[take & 3], samples, loops, chance);

  Room room;
  if (loops) room.warmUp(samples);
  const float share = field(recipe, "room", 0);
  if (share > 0) {
    for (float& sample : samples) {
      const Room::Stereo echo = room.addEcho(sample);
      sample += share * (echo.left + echo.right);
    }
  }
  if (!loops) fadeEnd(samples, 50);
  const float level = field(effects()["levels"], recipe["level"].view(), -28);
  const float scale = scaleTo(level, loudness(samples, loops), peakOf(samples));
  for (float& sample : samples) sample *= scale;
  return samples;
}

// --- tunes

/// The samples of a tune, and what of them has an echo.
struct TuneMix {
  Samples left, right, room;
};

/// Adds one part of a voice to the mix, and returns the length of the part. That length and `start`, where the part
/// begins, are in units, of which the tune's "beat" tells how many make a beat. With a null `mix` the length is only
/// counted. `effectCache` keeps the effects that the tune uses as drums.
float playPart(const Value& tune, const Value& voice, std::string_view notes, float start, TuneMix* mix, Chance& chance,
               std::map<std::string, Samples, std::less<>>& effectCache) {
  const float beat = field(tune, "beat", 2), bar = field(tune, "bar", 8);
  const float unit = 60 / field(tune, "bpm", 100) / beat;
  const bool loops = !tune.has("once");
  const float pan = field(voice, "pan", 0), loud = field(voice, "gain", 1);
  const float left = loud * std::sqrt(0.5f - pan / 2), right = loud * std::sqrt(0.5f + pan / 2),
              far = loud * field(voice, "room", 0);
  float at = 0, length = 1;
  for (std::string_view note : words(notes)) {
    if (const std::size_t slash = note.find('/'); slash != note.npos) {
      length = std::strtof(std::string(note.substr(slash + 1)).c_str(), nullptr);
      note = note.substr(0, slash);
    }
    const float inBar = std::fmod(at, bar);
    const float accent = inBar == 0 ? 1 : std::fmod(inBar, beat) == 0 ? 0.88f : 0.76f;
    float later = 0;
    while (mix && !note.empty() && note != "-") {
      const std::size_t plus = std::min(note.find('+'), note.size());
      const std::string_view one = note.substr(0, plus);
      note.remove_prefix(std::min(plus + 1, note.size()));
      const float gain = accent * (1 + 0.06f * chance.signedShare());
      const float when = (start + at) * unit + (4 * chance.share() + later) / 1000;
      later += 12;
      Samples sound;
      if (one[0] >= 'a' && one[0] <= 'z') {
        auto known = effectCache.find(one);
        if (known == effectCache.end()) known = effectCache.emplace(one, effect(one, 0)).first;
        sound = known->second;
      } else {
        sound = tone(effects()["tones"][voice["tone"].view()], pitchOf(one),
                     length * unit * field(voice, "hold", 0.95f), 1, {});
      }
      const std::size_t from = samplesIn(when * 1000);
      addNote(mix->left, sound, from, gain * left, loops);
      addNote(mix->right, sound, from, gain * right, loops);
      addNote(mix->room, sound, from, gain * far, loops);
    }
    at += length;
  }
  return at;
}

std::string lower(std::string_view text) {
  std::string low(text);
  for (char& c : low) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
  return low;
}

/// The recipe or tune that the data names for exactly this id, or whose name the id is; nothing when there is none.
std::optional<std::string> lookUp(const Value& book, std::string_view list, const std::string& id,
                                  std::string_view prefix) {
  for (const auto& [known, name] : book["ids"].members()) {
    if (lower(known) == id) return name.text();
  }
  const std::string plain = id.starts_with(prefix) ? id.substr(prefix.size()) : id;
  if (book[list].contains(plain)) return plain;
  return std::nullopt;
}

/// The recipe or tune for the first word of the data that the id contains; the last row when it contains none.
std::string byWords(const Value& book, const std::string& id) {
  const Value& rows = book["words"];
  for (const Value& row : rows.items()) {
    for (const std::string_view word : words(row.at(0).view())) {
      if (id.find(word) != id.npos) return row.at(1).text();
    }
  }
  return rows.at(rows.size() - (rows.empty() ? 0 : 1)).at(1).text();
}

}  // namespace

Cue cueOf(std::string_view written) {
  const std::string id = lower(art::stem(written));
  if (const auto recipe = lookUp(effects(), "recipes", id, "se_")) return {false, *recipe};
  if (const auto tune = lookUp(music(), "tunes", id, "mus_")) return {true, *tune};
  const bool tune = id.find("mus") != id.npos;
  return {tune, byWords(tune ? music() : effects(), id)};
}

int takesOf(std::string_view recipe) { return std::clamp(effects()["recipes"][recipe]["takes"].asInt(1), 1, 4); }

bool isFanfare(std::string_view tune) { return music()["tunes"][tune].has("once"); }

std::vector<std::string> recipesOf(std::string_view level) {
  std::vector<std::string> names;
  for (const auto& [name, recipe] : effects()["recipes"].members()) {
    if (recipe["level"].view() == level) names.emplace_back(name);
  }
  return names;
}

Sound renderEffect(std::string_view recipe, int take) {
  Sound sound;
  sound.loops = effects()["recipes"][recipe].has("loop");
  const Samples samples = effect(recipe, take);
  sound.samples.reserve(samples.size());
  for (const float sample : samples) sound.samples.push_back(toSample(sample));
  return sound;
}

Sound renderTune(std::string_view name) {
  const Value& tune = music()["tunes"][name];
  const float unit = 60 / field(tune, "bpm", 100) / field(tune, "beat", 2);
  const bool loops = !tune.has("once");
  Chance chance(name);
  std::map<std::string, Samples, std::less<>> effectCache;

  const std::string form = tune["form"].text();
  std::vector<float> starts;
  float units = 0;
  for (const std::string_view part : words(form)) {
    starts.push_back(units);
    float longest = 0;
    for (const Value& voice : tune["voices"].items())
      longest = std::max(longest, playPart(tune, voice, voice[part].view(), 0, nullptr, chance, effectCache));
    units += longest;
  }

  TuneMix mix;
  const std::size_t frames = samplesIn((units * unit + field(tune, "tail", 0)) * 1000);
  mix.left.resize(frames);
  mix.right.resize(frames);
  mix.room.resize(frames);
  for (const Value& voice : tune["voices"].items()) {
    std::size_t part = 0;
    for (const std::string_view letter : words(form))
      playPart(tune, voice, voice[letter].view(), starts[part++], &mix, chance, effectCache);
  }

  Room room;
  if (loops) room.warmUp(mix.room);
  for (std::size_t i = 0; i < frames; ++i) {
    const Room::Stereo echo = room.addEcho(mix.room[i]);
    mix.left[i] += echo.left;
    mix.right[i] += echo.right;
    mix.room[i] = (mix.left[i] + mix.right[i]) / 2;
  }
  if (!loops) {
    fadeEnd(mix.left, 250);
    fadeEnd(mix.right, 250);
  }
  const float scale =
      scaleTo(field(tune, "level", -30), loudness(mix.room, loops), std::max(peakOf(mix.left), peakOf(mix.right)));

  Sound sound;
  sound.channels = 2;
  sound.loops = loops;
  sound.bar = samplesIn(field(tune, "bar", 8) * unit * 1000);
  sound.samples.resize(2 * frames);
  for (std::size_t i = 0; i < frames; ++i) {
    sound.samples[2 * i] = toSample(mix.left[i] * scale);
    sound.samples[2 * i + 1] = toSample(mix.right[i] * scale);
  }
  return sound;
}

}  // namespace qel::sound
