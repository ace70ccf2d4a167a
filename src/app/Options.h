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
  int width = 1136, height = 640;
  float inset = 0;  // covered on the left and right, in design pixels
  bool showRate = false;
  bool debug = false;  // short ways for makers, in the client and in its own server
  std::string scene = "launchScene";
  std::string server;   // the address of another server; empty plays on this machine alone
  std::string folder;   // for saved games and settings; empty takes the user's own
  std::string picture;  // written at the end
  int frames = 0;       // 0 plays until the window is closed
  std::optional<std::uint64_t> seed;
  std::string tour;  // a file of steps to play
  std::optional<std::uint64_t> monkey;
  int taps = 1000;          // of the monkey
  std::string out = "out";  // where a tour's pictures go

  /// Throws with a message for the user.
  static Options read(const std::vector<std::string>& arguments);
  static std::string usage();
};

}  // namespace qel
