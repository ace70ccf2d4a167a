/*
 * Moves enemies and pick-ups along the street and gives the boxes with which they can be touched.
 * The constructor puts a thing at the height of its half, `move` carries it to the right, and
 * `isGone` tells when it has left the field. A line has no single box, only `pieces`; everything
 * else has only the single one.
 */
#include "qel/gameplay/minigame/model/sarvik/SarvikModelBasic.h"

#include <algorithm>

#include "common/Random.h"

namespace qel {
namespace {

using namespace SarvikConfig;
constexpr double kPieceWidth = 42, kPieceHeight = 45;
// Pixels that each piece of a line hangs farther behind, from the ends of the line to its middle.
constexpr double kPieceTrails = 25;

/// Width and height of things that only stand on the street; x and y are 0.
GameBox standingBox(SarvikModelType type) {
  switch (type) {
    case SarvikModelType::kEnemyEave:
      return {0, 0, 20, 68};
    case SarvikModelType::kOwnerProtectionCover:
      return {0, 0, 40, 84};
    default:
      return {0, 0, 50, 84};
  }
}

}  // namespace

double SarvikModelBasic::wallY(bool isLeft) { return isLeft ? viewHeight / 2 : kFieldHeight - viewHeight / 2; }

SarvikModelBasic::SarvikModelBasic(SarvikModelType type, int number, bool isLeft, Random& random, int sprites)
    : type(type), number(number), isLeft(isLeft), y(wallY(isLeft)), _sprites(sprites) {
  if (type == SarvikModelType::kEnemyEagle) {
    _swoop = random.random(7, 20);
    _swoopFrom = kFieldWidth / 10 + random.random(70, 300);
  }
  if (sprites > 0) y = kFieldHeight / 2;
}

void SarvikModelBasic::move(double frames, double rate, Random& random) {
  const double inwards = isLeft ? 1 : -1;
  // An eagle drifts with the street until it passes its own `_swoopFrom`; the dive then ignores
  // `rate`, so a faster street does not speed it up.
  if (type == SarvikModelType::kEnemyEagle && x > _swoopFrom) {
    x += (15 + _swoop) * speedHorizontal * frames;
    y += 20 * speedHorizontal * inwards * frames;
    return;
  }
  x += (type == SarvikModelType::kEnemyNinja ? ninjaSpeed : bgSpeed) * rate * frames;
  if (type != SarvikModelType::kWolf || state == SarvikModelState::kDie) return;
  // After a turn the wolf may still be outside the field. The wait of 3 frames gives him time to
  // come back in, where otherwise he would turn again at once.
  if (_turned >= 3 && (y < 0 || y > kFieldHeight)) {
    isLeft = !isLeft;
    _turned = 0;
  }
  _turned += frames;
  y += (wolfSpeed + random.random(0, 20)) * speedHorizontal * (isLeft ? 1 : -1) * frames;
}

bool SarvikModelBasic::isGone() const {
  return x >= kFieldWidth + (_sprites > 0 ? kPieceTrails * _sprites / 2 : 0) ||
         (type == SarvikModelType::kEnemyEagle && (y <= 0 || y >= kFieldHeight));
}

GameBox SarvikModelBasic::getBoundingBox() const {
  if (state == SarvikModelState::kDie || _sprites > 0) return {};
  if (type == SarvikModelType::kWolf) return GameBox::around(x - 35, y, 65, 120);
  if (type == SarvikModelType::kEnemyNinja || type == SarvikModelType::kEnemyEagle)
    return GameBox::around(x, y, viewWidth, viewHeight);
  const GameBox box = standingBox(type);
  return {x - box.width / 2, isLeft ? 0 : kFieldHeight - box.height, box.width, box.height};
}

std::vector<GameBox> SarvikModelBasic::pieces() const {
  std::vector<GameBox> boxes;
  if (state == SarvikModelState::kDie) return boxes;
  const double apart = (kFieldHeight - 2 * viewWidth) / std::max(_sprites, 1);
  for (int i = 1; i <= _sprites; ++i) {
    // Six pieces trail by 1, 2, 3, 3, 2, 1 steps, so 25, 50, 75, 75, 50, 25 pixels, and stand
    // evenly spread above and below y.
    const int trails = i <= _sprites / 2 ? i : _sprites - i + 1;
    boxes.push_back(GameBox::around(x - kPieceTrails * trails, y + apart * (i - 1 - (_sprites - 1) / 2.0), kPieceWidth,
                                    kPieceHeight));
  }
  return boxes;
}

}  // namespace qel
