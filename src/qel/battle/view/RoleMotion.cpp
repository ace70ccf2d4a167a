#include "qel/battle/view/RoleMotion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Action.h"

namespace qel {

namespace {

// The deepest nesting of animations, because records come from outside, too.
constexpr int kDeepest = 8;

double plan(const record::Animation& animation, double at, int depth,
            const std::function<double(const std::string&)>& length, std::vector<PerformStep>& steps) {
  at += animation.delay;
  double end = at;
  if (depth > kDeepest) return end;
  // An animation that starts in its middle has begun before. What is left of it is the way to the next target, so the
  // fighter runs.
  const std::string name = animation.strt > 0 ? "run" : animation.name;
  if (!name.empty() || animation.move) {
    steps.push_back({at, name, animation.loop != 0, animation.move});
    end = at + (animation.dur > 0 ? animation.dur : animation.move ? animation.move->dur : length(name));
  }
  for (const record::Animation& next : animation.seq) end = plan(next, end, depth + 1, length, steps);
  double together = end;
  for (const record::Animation& other : animation.par)
    together = std::max(together, plan(other, at, depth + 1, length, steps));
  return together;
}

}  // namespace

Performance planPerformance(const record::Animation& animation,
                            const std::function<double(const std::string& name)>& length) {
  Performance performance;
  performance.duration = plan(animation, 0, 0, length, performance.steps);
  std::ranges::stable_sort(performance.steps, [](const PerformStep& a, const PerformStep& b) { return a.at < b.at; });
  return performance;
}

void RoleMotion::go(Vec2 to, double duration, float height) {
  _from = place();
  _to = to;
  _duration = std::max(1.0, duration);
  _elapsed = 0;
  _height = height;
}

Vec2 RoleMotion::place() const { return _from + (_to - _from) * Ease::inOutQuad(share()); }

float RoleMotion::height() const { return _height * std::sin(share() * std::numbers::pi_v<float>); }

}  // namespace qel
