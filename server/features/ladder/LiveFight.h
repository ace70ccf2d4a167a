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

/// A live fight as the server runs it, without any connection: taps go in, frames come out, and it waits for nobody.
///
/// A tap names the frame in which it shall count: the one on the player's screen plus the lead. Both sides have the
/// same lead, which follows from the slower connection, so neither has an advantage. When a player is silent, the
/// computer plays after some seconds, and after half a minute the fight is lost.
class LiveFight {
 public:
  struct Rules {
    // Limits of the lead, in frames.
    int leadFrom = 4, leadTo = 12;
    // Frames without a sign of life until the computer plays for the player.
    int framesUntilAuto = 3 * rules::kFramesPerSecond;
    // Frames without a sign of life until the player has lost the fight.
    int framesUntilLost = 30 * rules::kFramesPerSecond;
    // Both fight with teams of their own: they may call heroes, and switch Auto on.
    bool ownTeams = false;
  };
  /// Each side of `setup` has an AISetup that is switched off. By this the computer plays for a player who is silent,
  /// and always for `neighbours`.
  LiveFight(BattleSetup setup, BattleSeeds seeds, const std::vector<std::string>& neighbours, Rules rules);

  /// Runs one frame of 1/30 s.
  void step();
  bool isOver() const { return _battle.result().has_value(); }
  const BattleSimulator& battle() const { return _battle; }

  /// A player's input, which shall count in frame `at`. Whatever players may not do is ignored.
  void tap(std::string_view rid, int at, int id, BattleInput input);
  /// A sign of life, with the frame and the check of the battle on the player's screen. False if that battle differs.
  bool noteSignOfLife(std::string_view rid, int frame, double check);
  /// Switches Auto off, because the player's screen is built anew and shows it like that.
  void switchAutoOff(std::string_view rid);
  /// Ends the fight, which this player has lost. `how` is "surrender" or "disconnect".
  void leave(std::string_view rid, const char* how);

  /// What has happened since the last call.
  LiveFrames news();
  /// What has happened since a frame, for a player who has missed it.
  LiveFrames since(int frame) const;
  int lead() const { return _lead; }

 private:
  struct Side {
    std::string rid;
    bool person = true;
    // The player has switched Auto on.
    bool isAutoOn = false;
    // Frame of the last sign of life.
    int lastHeard = 0;
    // The frame in which the computer begins a combo; -1 for none. Like a player it needs a moment first.
    int comboAt = -1;
    // How many taps the player has made in this second.
    int taps = 0;
    // By how many frames the player's screen was behind the server at his last taps and signs of life.
    std::deque<int> delays;
    std::unique_ptr<AutoStrategy> strategy;
  };
  struct Tap {
    int at, id;
    int side;
    BattleInput input;
  };
  Side* find(std::string_view rid);
  void noteDelay(Side& side, int delay);
  bool isAway(const Side& side) const {
    return side.person && _battle.frame() - side.lastHeard > _rules.framesUntilAuto;
  }
  void playTaps();
  void playStrategy(Side& side);
  void updateLead();
  LiveFrames frames(int from, std::size_t input) const;

  BattleSimulator _battle;
  const Rules _rules;
  // For the moments that the computer waits. The battle has a random generator of its own.
  Random _random;
  std::array<Side, 2> _sides;
  std::vector<Tap> _taps;
  std::vector<LiveFrames::Refusal> _refusals;
  // The checksum of the battle after each frame.
  std::vector<double> _checks;
  int _lead;
  // The frame and the number of inputs up to which news() has told everything.
  int _toldFrame = 0;
  std::size_t _toldInputs = 0;
};

}  // namespace qel
