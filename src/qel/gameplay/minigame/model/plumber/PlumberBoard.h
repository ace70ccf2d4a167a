#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Random.h"
#include "common/Value.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"

namespace qel {

class ConfigReader;

/// The rules of Pipes: the player lays one pipe after another on any free square of a board. Water runs from a tap
/// through the pipes by itself, and each pipe that it reaches scores.
///
/// Squares count from 1, from the lower left corner. A pipe's code consists of the letters of its two openings: "lu"
/// for left and up. The cross "fd" takes water twice, straight on each time. Its code then says how water has run:
/// "fd1" sideways, "fd2" upright, "fd3" both.
class PlumberBoard : public MiniGamePlay {
 public:
  static constexpr int kColumns = 12, kRows = 8;
  // Seconds that the water takes for a square.
  static constexpr double kFlow = 0.15;

  struct Square {
    int column = 0, row = 0;
    bool operator==(const Square&) const = default;
  };
  struct Pipe {
    std::string code;
    // A golden pipe, which scores five times as much.
    bool perfect = false;
  };
  /// What lies on a square.
  struct Content : Pipe {
    // The water comes from here.
    bool tap = false;
    // Water has reached this pipe.
    bool wet = false;
    bool isEmpty() const { return code.empty() && !tap; }
    bool isCross() const { return code.starts_with("fd"); }
  };
  /// Water has come to a square.
  struct Event {
    Square square;
    int score = 0;
  };

  PlumberBoard(ConfigReader& config, std::string_view pointId, int seed);

  const Pipe& nextPipe() const { return _next; }
  /// The number of `nextPipe` in this play, from 1.
  int pipeNumber() const { return _pipeNumber; }
  /// Lays the next pipe; false where none can be laid.
  bool layPipe(Square square);
  /// Takes up the spanner, which removes pipes, or puts it away. False when all its uses are spent.
  bool toggleSpanner();
  bool holdsSpanner() const { return _holdsSpanner; }
  /// How many pipes the spanner can still remove.
  int getResetTimes() const { return _resetTimes; }
  /// Removes a pipe with the spanner, and the water runs anew from the tap. On a free square this only puts the spanner
  /// away. True when a pipe was removed.
  bool removePipe(Square square);

  int getScore() const override { return _score; }
  Value report() const override { return Value::map({{"score", _score}}); }

  const Content& at(Square square) const { return _board[index(square)]; }
  static bool isInside(Square square);
  /// The last square that the water has reached, and the direction in which it would run on: 'u', 'd', 'l' or 'r'.
  Square head() const { return _head; }
  char headDirection() const { return _headDirection; }
  char tapDirection() const { return _tapDirection; }
  /// The water runs. Otherwise it is stuck until another pipe is laid.
  bool isCalculating() const { return _calculating; }
  /// Whole seconds left, never below 0.
  int getTimeLeft() const;
  /// Stops the clock or lets it go on. The water always runs on.
  void pauseTimer(bool paused) { _timerPaused = paused; }
  /// Nothing more can be done: there is no free square, or the water is stuck and the spanner is used up.
  bool isStuck() const;
  /// Ends the play as soon as the water has run as far as it can. No more pipes can be laid.
  void finish() { _finishing = true; }
  std::vector<Event> takeEvents() { return std::exchange(_events, {}); }

 private:
  static std::size_t index(Square square) {
    return static_cast<std::size_t>((square.row - 1) * kColumns + square.column - 1);
  }
  void tick() override;
  void setupWaterTap(const Value& init);
  void updatePreviewPipe();
  /// Lets the water run on to the next square; false when it can't.
  bool calculateNext();
  /// Lets water flow through a pipe. Returns the pipe's new code, and the direction in which the water leaves it;
  /// nothing when the water can't enter.
  std::optional<std::pair<std::string, char>> flowThrough(const std::string& code, char direction) const;

  Random _random;
  const Value _point;
  std::array<Content, kColumns * kRows> _board;
  std::vector<Event> _events;
  // Pipes taken so far from the list in the table. When that is used up, random ones follow.
  std::size_t _scripted = 0;
  Pipe _next;
  Square _head, _tap;
  char _headDirection = 'u', _tapDirection = 'u';
  int _score = 0, _resetTimes = 0, _pipeNumber = 0;
  bool _holdsSpanner = false, _calculating = false, _finishing = false, _timerPaused = false;
  // Seconds until the water runs on to the next square, and until the play ends.
  double _flow = 0, _timeLeft = 0;
};

}  // namespace qel
