#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Node.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"

namespace qel {

class Bar;
class Figure;
class PaperScraps;
struct AnimationEvent;

/// Whoever blocks the road: walks in, takes blows, folds and makes room. Its point 0, 0 is the ground between its feet.
/// What a blow costs, and when the server hears of it, is its owner's to say.
class AdventureEnemy : public Node {
 public:
  AdventureEnemy(std::string_view model, int hp, int maxHp);

  /// Comes from the right; until it has arrived nobody can hurt it.
  void walkIn(float distance, std::function<void()> arrived);
  bool isCanHurt() const { return _state == State::Idle; }
  bool isLive() const { return _hp > 0; }
  int hp() const { return _hp; }
  void updateHp(int hp);

  /// The one that brings it down makes it fall.
  void hurt(const AdventureHit& hit, const std::function<void()>& gone);
  /// Folds and fades; `gone` runs when its place is free.
  void fall(const std::function<void()>& gone);
  /// What a blow's movement does to it at its moments: "hit", "freeze", "shake", "targetMove" and "animForTrgt".
  void handle(const AnimationEvent& event);
  /// One line at a time.
  void showBubble(std::string_view text);

 private:
  enum class State { Move, Idle, Die };
  std::string_view turnFor(std::string_view act);
  void flyLabel(const AdventureHit& hit);
  void shiftPosition(Vec2 speed, Vec2 acceleration, float seconds);
  void shake(float seconds);
  void addSolidEffect(const Value& params);

  State _state = State::Move;
  int _hp, _maxHp;
  // What a blow shakes.
  Node* _body;
  // What flies off at a blow.
  PaperScraps* _scraps;
  Figure* _figure;
  Bar* _bar;
};

}  // namespace qel
