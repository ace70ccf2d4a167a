#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Node.h"

namespace qel {

class Label;

/// The text for damage or health, rounded down. Amounts that are too large for any real battle read 0.
std::string pointsText(double amount);
/// Real seconds for which an announcement is shown, whatever the battle's speed.
float secondsToRead(std::string_view announced);

/// Numbers and words that jump up over a fighter and go. Each looks for a place of its own, so that none covers
/// another one.
class BattleNumbers : public Node {
 public:
  // The highest point for numbers and words, in pixels above the near row of cells. Above it hang the teams' bars.
  static constexpr float kCeiling = 378;

  BattleNumbers();

  /// `weight` from 0 to 1 makes the number larger; `side` is where it vanishes to, 1 for right and -1 for left. Quick
  /// hits on one fighter are added up in one number.
  void showHurt(const std::string& fighter, Vec2 at, double amount, float weight, float side);
  /// Shows a critical hit, a heavy one as a star with the number and the word.
  void showCritical(Vec2 at, double amount, float weight, float side, std::string_view word);
  void showHealing(Vec2 at, double amount);
  /// Shows a word such as "Blocked", or the name of a buff.
  void showWord(Vec2 at, std::string_view word, Color color, float size = 18);
  /// Shows what a fighter shouts. Of several shouts at once the later ones stay longer, because they are read later.
  void showShout(Vec2 at, std::string words, float size) { _shouts.push_back({at, std::move(words), size}); }
  void endShouts();

  /// The area between two points of the screen, in this node's coordinates.
  Rect areaBetween(Vec2 foot, Vec2 top) const;
  /// Something else covers this area in the current frame: new numbers and words keep off it.
  void keepOff(const Rect& area);
  /// Like keepOff(), but growing numbers and words that are there already move away, too.
  void giveWay(const Rect& area);

  void update(float seconds) override;

 private:
  /// An area that new numbers and words keep off.
  struct Taken {
    Rect area;
    // Seconds until the area is free again.
    float left;
    // The star or word that stands in the area; null for anything else.
    Node* node = nullptr;
    // Where the node would stand if there were room.
    Vec2 wanted = {};
    std::string word = {};
    bool isShout = false;
  };
  struct Shout {
    Vec2 at;
    std::string words;
    float size;
  };
  void place(const Shout& shout);
  /// Removes a critical hit's star, or the same word, that still stands near `wanted`: a new one takes its place.
  void replace(Vec2 wanted, float distance, std::string_view word);
  /// Shows a word for `reading` seconds.
  Taken& putWord(Vec2 at, std::string_view word, Color color, float size, float reading);
  /// Reserves the free area nearest to `at` for so many seconds.
  Taken& takeRoom(Vec2 at, Size size, float seconds);

  /// A number to which the next hits on the same fighter are added.
  struct Sum {
    std::string fighter;
    Label* label;
    double amount;
    // `weight` as in showHurt(), and the seconds in which further hits are still added.
    float weight, open;
  };

  std::vector<Taken> _taken;
  // Shouts of this frame. They find their places in update(), when it is known where all fighters are going to stand.
  std::vector<Shout> _shouts;
  std::vector<Sum> _sums;
};

}  // namespace qel
