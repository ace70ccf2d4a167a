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
  // 0 takes what suits the desktop.
  int width = 0, height = 0;
  // Covered on the left and right, in design pixels.
  float inset = 0;
  bool showRate = false;
  // Short ways for makers, in the client and in its own server.
  bool debug = false;
  // The address of another server; empty plays on this machine alone.
  std::string server;
  // For saved games and settings; empty takes the user's own.
  std::string folder;
  // What we ship; empty finds it by itself.
  std::string data;
  // Written at the end.
  std::string picture;
  // 0 plays until the window is closed.
  int frames = 0;
  std::optional<std::uint64_t> seed;
  // A file of steps to play.
  std::string tour;
  std::optional<std::uint64_t> monkey;
  // Of the monkey
  int taps = 1000;
  // Where a tour's pictures go.
  std::string out = "out";

  /// Throws with a message for the user.
  static Options read(const std::vector<std::string>& line);
  static std::string usage();
};

}  // namespace qel
