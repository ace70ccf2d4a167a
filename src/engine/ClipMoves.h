#pragma once

#include <string_view>
#include <vector>

#include "common/Value.h"
#include "engine/Geometry.h"

namespace qel {

/// What a movement does to a paper at one moment, on top of where its layout has put it.
struct PaperShift {
  Vec2 offset;
  Vec2 scale{1, 1};
  // Degrees, clockwise
  float turn = 0;
  float opacity = 1;
  // How full a bar is, 0 to 100. Below 0 the clip leaves the bar alone.
  float percent = -1;
  bool operator==(const PaperShift&) const = default;
};

/// How one paper of a clip moves over its frames: ready-made movements by name ("drop 1-8; swing"), or values written
/// frame by frame. data/asset/clips/README.md lists them.
class ClipMoves {
 public:
  /// `error` tells what could not be understood.
  static ClipMoves read(const Value& written, float frames, std::string& error);

  /// The shift at a frame. `rate` is the clip's frames a second. `time`, in seconds, drives movements that never end,
  /// such as swinging; it does not start again with the frames.
  PaperShift at(float frame, float rate, float time) const;
  bool endless() const;

 private:
  // A ready-made movement of kReadyMovements, from one frame to another.
  struct Move {
    PaperShift (*shiftAt)(float share, float seconds, float amount);
    float from = 1, to = 1, amount = 0;
    // Whether the movement always runs, or what happens to the paper before, after or outside its frames.
    enum class Outside : std::uint8_t { Always, HiddenBefore, HiddenAfter, OnlyWithin } outside = Outside::Always;
  };
  // Values written frame by frame for one member of PaperShift: `value`, or `axis` of `pair`.
  struct Track {
    float PaperShift::*value = nullptr;
    Vec2 PaperShift::*pair = nullptr;
    float Vec2::*axis = nullptr;
    // Frames and the values there.
    std::vector<std::pair<float, float>> keys;
  };
  void readMoves(std::string_view text, float frames, std::string& error);
  void readTracks(const Value& tracks, std::string& error);

  std::vector<Move> _moves;
  std::vector<Track> _tracks;
};

}  // namespace qel
