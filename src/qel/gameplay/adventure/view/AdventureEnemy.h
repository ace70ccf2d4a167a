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

/// The figure of the enemy who blocks the road: it walks in, takes hits, and falls. Its point 0, 0 is the ground
/// between its feet. What a hit costs, and when hits are reported to the server, is left to the owner.
class AdventureEnemy : public Node {
 public:
  AdventureEnemy(std::string_view model, int hp, int maxHp);

  /// The enemy comes from the right; until it has arrived, nobody can hurt it.
  void walkIn(float distance, std::function<void()> arrived);
  bool isCanHurt() const { return _state == State::Idle; }
  bool isLive() const { return _hp > 0; }
  int hp() const { return _hp; }
  void updateHp(int hp);

  /// Shows a hit. The hit that takes the last health makes the enemy fall; `gone` is then called as by `fall`.
  void hurt(const AdventureHit& hit, const std::function<void()>& gone);
  /// The enemy falls and fades. Then `gone` is called, which has to remove the enemy.
  void fall(const std::function<void()>& gone);
  /// Shows what an event of a hero's animation does to the enemy. Events are "hit", "freeze", "shake", "targetMove" and
  /// "animForTrgt"; others are ignored.
  void handle(const AnimationEvent& event);
  /// Shows a line in a speech bubble, unless there is one already.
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
  // Holds the figure. Hits push this node, and the enemy itself stays in its place.
  Node* _body;
  // Paper scraps that fly off at a hit.
  PaperScraps* _scraps;
  Figure* _figure;
  Bar* _bar;
};

}  // namespace qel
