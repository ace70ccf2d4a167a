/*
 * Works out where an obstacle stands and which boxes Tandru can touch, with speeds and sizes from
 * its table row. The constructor reads that row once; from then on `tick` sets the place and the
 * clock, and the swing, the flame and both boxes are derived from these when asked for.
 */
#include "qel/gameplay/minigame/model/circus/FireRingBigEnemy.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "config/ConfigReader.h"
#include "qel/gameplay/minigame/model/circus/Animaltrainer.h"

namespace qel {
namespace {

// Pixels that a hoop swings to each side.
constexpr double kSwing = 49;
// A rolling brazier stops when Tandru is this near, in pixels. Otherwise no jump would clear it.
constexpr double kRollsUntil = 400;

// A type that is not named here counts as a plain ring.
FireRingBigEnemy::Kind kindOf(std::string_view type) {
  using enum FireRingBigEnemy::Kind;
  if (type == "SmallFireRing") return kSmallRing;
  if (type == "SwingFireRing") return kSwingRing;
  if (type == "Brazier") return kBrazier;
  return type == "Arrow" ? kArrow : kRing;
}

}  // namespace

FireRingBigEnemy::FireRingBigEnemy(ConfigReader& config, std::string_view elementId, int number, double meetingX)
    : kind(kindOf(config.requireRow<"FireRingElement">(elementId)["Type"].view())),
      number(number),
      meetingX(meetingX),
      point(config.row<"FireRingElement">(elementId)["StateEffect"]["point"].asInt()),
      _effect(config.row<"FireRingElement">(elementId)["StateEffect"]),
      _x(meetingX) {}

void FireRingBigEnemy::tick(double seconds, double roleX, double roleSpeed) {
  _seconds += seconds;
  const double ahead = meetingX - roleX;
  const double itsShare = _effect["speed"].number() / roleSpeed;
  // Worked out afresh from Tandru's place, so no rounding adds up. At speed 100 against his 200,
  // with 600 pixels to go, a hoop is 300 pixels beyond `meetingX`, but a brazier (600 - 400) / 2 =
  // 100.
  _x = meetingX + itsShare * (kind == Kind::kBrazier ? std::max(0.0, ahead - kRollsUntil) : ahead);
}

double FireRingBigEnemy::swing() const {
  if (kind != Kind::kSwingRing) return 0;
  // Half a wave lasts `spintime`, so there and back takes twice as long.
  return kSwing * std::sin(std::numbers::pi * _seconds / _effect["spintime"].number());
}

bool FireRingBigEnemy::isBurst() const {
  const double change = _effect["changetime"].number() / 1000;
  // With a `changetime` of 1500 the flame is low for 1.5 s, then high for 1.5 s. With 0 it stays
  // low, and nothing is divided by zero.
  return change > 0 && static_cast<int>(_seconds / change) % 2 == 1;
}

GameBox FireRingBigEnemy::boundBox() const {
  const Value& range = (isBurst() ? _effect["rangeburst"] : _effect["range"]);
  const double width = range.at(0).number(), height = range.at(1).number();
  double bottom = Animaltrainer::kGround;
  if (isRing()) bottom = range.at(2).number();
  if (kind == Kind::kArrow) bottom = _effect["high"].number();
  return {_x + swing() - width / 2, bottom, width, height};
}

GameBox FireRingBigEnemy::leapBox() const {
  const bool small = kind == Kind::kSmallRing;
  return {_x + swing() - 10, small ? 341 : _effect["high"].number() - 176, 20, small ? 110.0 : 160.0};
}

}  // namespace qel
