#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace qel {

/// What the command line asks for.
struct Options {
  bool help = false;
  bool offscreen = false;
  bool fullscreen = false;
  // Size of the window; 0 takes what suits the desktop.
  int width = 0, height = 0;
  // Design pixels that are kept free on the left and right, as for a phone's camera.
  float inset = 0;
  bool showRate = false;
  // Shortcuts for developers, in the client and in its own server.
  bool debug = false;
  // The address of another server; empty plays on this machine alone.
  std::string server;
  // The folder for saved games and settings; empty takes the usual one of the user.
  std::string folder;
  // The folder of the game's own files; empty finds it by itself.
  std::string data;
  // The file into which the last frame is written; empty for none.
  std::string picture;
  // The program ends after so many frames; 0 plays until the window is closed.
  int frames = 0;
  // The seed of the general random generator.
  std::optional<std::uint64_t> seed;
  // A file of steps to play.
  std::string tour;
  // The seed of a monkey, which taps at random.
  std::optional<std::uint64_t> monkey;
  // How often the monkey taps.
  int taps = 1000;
  // Where a tour's pictures go.
  std::string out = "out";

  /// Throws with a message for the user.
  static Options read(const std::vector<std::string>& line);
  static std::string usage();
};

}  // namespace qel
