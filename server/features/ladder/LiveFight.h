#pragma once

#include <array>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Random.h"
#include "qel/battle/ai/AutoStrategy.h"
#include "qel/battle/interactor/LiveFeed.h"

namespace qel {

/// A live fight as the server leads it, without any line: taps go in, frames come out, and it waits for nobody.
///
/// A tap names the frame in which it shall count: the one on that player's screen and the lead. Both sides play with
/// the same lead, that of the slower line, so neither sees more than the other. Whoever falls silent has the house's
/// hand on the sticks after a moment, and has lost after half a minute.
class LiveFight {
 public:
  struct Rules {
    // Frames
    int leadFrom = 4, leadTo = 12;
    // Of silence, until the house plays.
    int standIn = 3 * rules::kFramesPerSecond;
    // Until the fight is lost.
    int gone = 30 * rules::kFramesPerSecond;
    // Heroes may be called, and the player may let the house play.
    bool ownTeams = false;
  };
  /// Each side of `setup` has an AISetup that sleeps: its hand. `neighbours` have nobody else to play.
  LiveFight(BattleSetup setup, BattleSeeds seeds, const std::vector<std::string>& neighbours, Rules rules);

  /// One frame of 1/30 s.
  void step();
  bool isOver() const { return _battle.result().has_value(); }
  const BattleSimulator& battle() const { return _battle; }

  /// What a player wants to do. Whatever is not his to do is left out without a word.
  void tap(std::string_view rid, int at, int id, BattleInput input);
  /// A sign of life, with the frame on that screen. False when another battle is fought there.
  bool here(std::string_view rid, int frame, double check);
  /// The player's screen is built anew, and shows Auto off.
  void beginAnew(std::string_view rid);
  void leave(std::string_view rid, const char* how);

  /// What has happened since this was asked last.
  LiveFrames news();
  /// For who has missed something.
  LiveFrames since(int frame) const;
  int lead() const { return _lead; }

 private:
  struct Side {
    std::string rid;
    bool person = true;
    // Wants the house to play.
    bool resting = false;
    // Frame of the last sign of life.
    int heard = 0;
    // The hand needs a moment before it begins something.
    int opensAt = -1;
    // Of this second
    int taps = 0;
    // Frames that the last taps took.
    std::deque<int> needs;
    std::unique_ptr<AutoStrategy> hand;
  };
  struct Tap {
    int at, id;
    int side;
    BattleInput input;
  };
  Side* find(std::string_view rid);
  void heard(Side& side, int need);
  bool isAway(const Side& side) const { return side.person && _battle.frame() - side.heard > _rules.standIn; }
  void playTaps();
  void playHand(Side& side);
  void measure();
  LiveFrames frames(int from, std::size_t input) const;

  BattleSimulator _battle;
  const Rules _rules;
  // Of the hands' pauses: the battle has its own.
  Random _random;
  std::array<Side, 2> _sides;
  std::vector<Tap> _taps;
  std::vector<LiveFrames::Refusal> _refusals;
  // By frame
  std::vector<double> _checks;
  int _lead;
  int _told = 0;
  std::size_t _toldInputs = 0;
};

}  // namespace qel
