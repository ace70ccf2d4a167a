#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// The server's message about a live fight, sent 15 times a second: the inputs that took effect in the frames between
/// `from` and `to`.
struct LiveFrames {
  int from = 0, to = 0;
  std::vector<RecordedInput> inputs = {};
  /// A tap that was refused: `rid` is the player, `id` the number that the player's client gave the tap, `why` the
  /// reason.
  struct Refusal {
    std::string rid;
    int id = 0;
    std::string why;
    FIELDS(rid, id, why)
  };
  std::vector<Refusal> refusals = {};
  // Frames from a tap until it takes effect, the same for both sides.
  int lead = 0;
  // Ids of players whose connection is broken.
  std::vector<std::string> disconnected = {};
  bool over = false;
  template <class F>
  void fields(F& f) {
    f("from", from), f("to", to), f("in", inputs), f("no", refusals), f("lead", lead);
    f("loose", disconnected), f("over", over);
  }
};

/// Everything that a client has received about a live fight so far. It exists before the battle's view does, so that no
/// message is lost while the view is being built.
class LiveFeed {
 public:
  /// Takes in a message. False when an earlier one is missing: then the message is kept, and the caller has to request
  /// the missing frames.
  bool syncFrameEvent(LiveFrames frames);

  /// The frame up to which the fight may be played.
  int lastKnownFrame() const { return _lastKnownFrame; }
  const std::vector<RecordedInput>& inputs() const { return _inputs; }
  int lead() const { return _lead; }
  bool isOver() const { return _over; }
  bool isDisconnected(std::string_view rid) const;
  /// The refused taps that came since the last call.
  std::vector<LiveFrames::Refusal> takeRefusals() { return std::exchange(_refusals, {}); }

 private:
  void take(const LiveFrames& frames);

  int _lastKnownFrame = 0;
  int _lead = 0;
  bool _over = false;
  std::vector<RecordedInput> _inputs;
  std::vector<LiveFrames::Refusal> _refusals;
  std::vector<std::string> _disconnected;
  // Messages that came before an earlier one.
  std::vector<LiveFrames> _early;
};

/// A number that is equal for equal battles: made of the random generator's state and the sum of all health. Client and
/// server compare theirs to find out whether both simulate the same fight.
double checksumOf(const BattleSimulator& battle);

}  // namespace qel
