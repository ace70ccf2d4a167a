#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "qel/battle/core/skill/SkillRecords.h"

namespace qel {

/// One step of what a figure performs. Times are in milliseconds from the beginning.
struct PerformStep {
  double at = 0;
  std::string animation;
  bool loop = false;
  std::optional<record::Animation::Move> move;
  bool operator==(const PerformStep& o) const { return at == o.at && animation == o.animation && loop == o.loop; }
};

struct Performance {
  // In order of time.
  std::vector<PerformStep> steps;
  double duration = 0;
  // Milliseconds that have gone by, and how many steps have begun.
  double elapsed = 0;
  std::size_t begun = 0;
  // The skill that the performance shows is over.
  bool isSkillOver = false;

  /// The next step whose time has come, once; null when there is none.
  const PerformStep* beginNext() {
    return begun < steps.size() && steps[begun].at <= elapsed ? &steps[begun++] : nullptr;
  }
  bool isOver() const { return elapsed >= duration && isSkillOver; }
};

/// Flattens an animation with all that it plays in a row or at once. `length` tells how long an animation takes by
/// itself.
Performance planPerformance(const record::Animation& animation,
                            const std::function<double(const std::string& name)>& length);

/// A fighter's way over the ground. Times are in milliseconds.
class RoleMotion {
 public:
  void jumpTo(Vec2 place) { _from = _to = place, _duration = 0, _elapsed = 0, _height = 0; }
  /// Goes on from the current place. A hop rises to `height` pixels on its way.
  void go(Vec2 to, double duration, float height = 0);
  void advance(double milliseconds) { _elapsed = std::min(_duration, _elapsed + milliseconds); }

  bool moving() const { return _elapsed < _duration; }
  Vec2 place() const;
  Vec2 destination() const { return _to; }
  float height() const;

 private:
  float share() const { return _duration > 0 ? static_cast<float>(_elapsed / _duration) : 1; }

  Vec2 _from, _to;
  double _duration = 0, _elapsed = 0;
  float _height = 0;
};

}  // namespace qel
