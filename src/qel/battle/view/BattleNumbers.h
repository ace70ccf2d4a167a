#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Node.h"

namespace qel {

class Label;

/// Harm or health as a player reads it, taken down to a whole number. What no record could truly hold reads 0.
std::string pointsText(double amount);
/// What is announced stands for so long, however fast the fight goes, unless a shout or an entrance takes its place.
float secondsToRead(std::string_view announced);

/// Numbers and words that jump up over a fighter and go. Each looks for a place of its own, so that none covers
/// another one.
class BattleNumbers : public Node {
 public:
  // Above the near row; what stands higher lies behind the teams' bars.
  static constexpr float kCeiling = 378;

  BattleNumbers();

  /// `weight` from 0 to 1 makes it larger; `side` is where it goes. Hits that rain on one fighter are gathered in
  /// one number, which grows.
  void showHurt(const std::string& fighter, Vec2 at, double amount, float weight, float side);
  /// A critical hit. A heavy one bursts: a paper star with the number and the word.
  void showCritical(Vec2 at, double amount, float weight, float side, std::string_view word);
  void showHealing(Vec2 at, double amount);
  /// "Blocked", "+2", the name of a state.
  void showWord(Vec2 at, std::string_view word, Color color, float size = 18);
  /// What a fighter shouts. Several may at once: whoever shouts later is read later, and stands for longer.
  void showCry(Vec2 at, std::string words, float size) { _cries.push_back({at, std::move(words), size}); }
  void endCries();

  /// What lies between two corners of the screen.
  Rect areaBetween(Vec2 foot, Vec2 top) const;
  /// Something else stands there in this frame; what comes now goes round it.
  void keepOff(const Rect& area);
  /// Somebody speaks there: shouts, and numbers that still grow, make room.
  void giveWay(const Rect& area);

  void update(float seconds) override;

 private:
  struct Taken {
    Rect area;
    // Seconds
    float left;
    // That stands there: a star or a word.
    Node* node = nullptr;
    // Where it was to stand.
    Vec2 wanted = {};
    std::string word = {};
    bool isCry = false;
  };
  struct Cry {
    Vec2 at;
    std::string words;
    float size;
  };
  void place(const Cry& cry);
  /// The next of its kind takes the place of what still stands near `wanted`.
  void replace(Vec2 wanted, float distance, std::string_view word);
  /// For so many seconds.
  Taken& putWord(Vec2 at, std::string_view word, Color color, float size, float reading);
  /// Keeps the free place nearest to the one that is wanted, for so many seconds.
  Taken& takeRoom(Vec2 at, Size size, float seconds);

  /// A number that still takes in what follows.
  struct Sum {
    std::string fighter;
    Label* label;
    double amount;
    // Seconds
    float weight, open;
  };

  std::vector<Taken> _taken;
  // Some shout as they come: their words look for room when it is known where everybody is going to stand.
  std::vector<Cry> _cries;
  std::vector<Sum> _sums;
};

}  // namespace qel
