#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// What the server says of a live fight, 15 times a second: how far it stands, and what took effect on the way.
struct LiveFrames {
  int from = 0, to = 0;
  std::vector<RecordedInput> inputs = {};
  /// Taps that came to nothing, by the numbers that their players gave them.
  struct Refusal {
    std::string rid;
    int id = 0;
    std::string why;
    FIELDS(rid, id, why)
  };
  std::vector<Refusal> refusals = {};
  // Frames from a tap until it counts, the same for both sides.
  int lead = 0;
  // Players whose line is broken.
  std::vector<std::string> disconnected = {};
  bool over = false;
  template <class F>
  void fields(F& f) {
    f("from", from), f("to", to), f("in", inputs), f("no", refusals), f("lead", lead);
    f("loose", disconnected), f("over", over);
  }
};

/// All that a client has heard of a live fight so far. It stands from the first word on, so nothing is lost while the
/// stage is still being built.
class LiveFeed {
 public:
  /// False when something before it is missing: it waits, and somebody has to ask for what lies between.
  bool syncFrameEvent(LiveFrames frames);

  /// The frame up to which the fight may be played.
  int lastKnownFrame() const { return _lastKnownFrame; }
  const std::vector<RecordedInput>& inputs() const { return _inputs; }
  int lead() const { return _lead; }
  bool isOver() const { return _over; }
  bool isDisconnected(std::string_view rid) const;
  /// Each is told once.
  std::vector<LiveFrames::Refusal> takeRefusals() { return std::exchange(_refusals, {}); }

 private:
  void take(const LiveFrames& frames);

  int _lastKnownFrame = 0;
  int _lead = 0;
  bool _over = false;
  std::vector<RecordedInput> _inputs;
  std::vector<LiveFrames::Refusal> _refusals;
  std::vector<std::string> _disconnected;
  // For which something is missing.
  std::vector<LiveFrames> _early;
};

/// Tells two battles apart that should be one: chance and health as they stand.
double checksumOf(const BattleSimulator& battle);

}  // namespace qel
