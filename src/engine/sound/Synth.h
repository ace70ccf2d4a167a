#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Computes effects and tunes from data/art/sounds and data/art/music, so the game needs no sound files.
/// data/art/README.md tells how both are written. Everything here may run in the worker.
namespace qel::sound {

/// Samples a second.
inline constexpr int kRate = 44100;

/// A finished effect or tune, in samples of 16 bit.
struct Sound {
  int channels = 1;
  std::vector<std::int16_t> samples;
  bool loops = false;
  /// Frames from one bar to the next. Music that was left may go on at the beginning of a bar.
  std::size_t bar = 0;
  std::size_t frames() const { return samples.size() / static_cast<std::size_t>(channels); }
};

/// What an id of the game sounds like: the name of a recipe or of a tune. Every id has one.
struct Cue {
  bool music = false;
  std::string name;
  bool operator==(const Cue&) const = default;
};
Cue cueOf(std::string_view id);

/// How many variants a recipe has, to be played in turn.
int takesOf(std::string_view recipe);
/// True for a tune that plays once and ends.
bool isFanfare(std::string_view tune);
/// The recipes of a level of loudness ("touch", "hit"), to be rendered ahead.
std::vector<std::string> recipesOf(std::string_view level);

Sound renderEffect(std::string_view recipe, int take = 0);
Sound renderTune(std::string_view tune);

}  // namespace qel::sound
