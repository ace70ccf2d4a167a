/*
 * Shows a hero's portrait as a child node and draws two paper stars that grow when the skill is
 * ready and shrink when it is not. setReady() only changes the flag and asks for updates; update()
 * then moves `_open` and `_turn`, from which draw() works out size and angle. Updates end once the
 * stars have closed.
 */
#include "engine/widgets/UniqueSkillHead.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Skin.h"
#include "engine/widgets/Burst.h"

namespace qel {

namespace {

constexpr float kOpenTime = 0.3f;
// Diameter of the window.
constexpr float kHead = 52;

}  // namespace

UniqueSkillHead::UniqueSkillHead(std::string_view hero) {
  setSize({kHead, kHead});
  if (!hero.empty()) setHero(hero);
}

void UniqueSkillHead::setHero(std::string_view hero) {
  _hero = hero;
  removeChildren();
  add(makePortrait(hero, kHead)).setPosition(kHead / 2, kHead / 2);
}

void UniqueSkillHead::setReady(bool ready) {
  if (ready == _ready) return;
  _ready = ready;
  needUpdates(true);
}

void UniqueSkillHead::update(float seconds) {
  // A change halfway turns the movement round from where it is; 0.1 seconds move it by a third.
  _open = std::clamp(_open + (_ready ? seconds : -seconds) / kOpenTime, 0.0f, 1.0f);
  _turn = std::fmod(_turn + seconds * 0.15f, 1.0f);
  if (!_ready && _open == 0) needUpdates(false);
}

void UniqueSkillHead::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_open <= 0) return;
  const Vec2 middle{size().width / 2, size().height / 2};
  const float grown = (_calm ? 0.8f : 1.0f) * Ease::outBack(_open);
  if (!_calm) PaperBrush(renderer, world, look).glow(middle, 62 * grown, Color::hex(0xFFB55A, 150));
  paintStar(renderer, world, look, middle,
            {14, 39 * grown, 28 * grown, _turn, Color::hex(0xFFA94A), Color::hex(0xF08A2E), Color::hex(0xFFE0A8)});
  // Half a step further than the first star, so its points stand between the other's.
  paintStar(
      renderer, world, look, middle,
      {14, 33 * grown, 26 * grown, _turn + 0.5f, Color::hex(0xFFDD84), Color::hex(0xFFC24A), Color::hex(0xFFF6D6)});
}

std::unique_ptr<Node> UniqueSkillHead::clone() const {
  auto copy = std::make_unique<UniqueSkillHead>(_hero);
  copy->removeChildren();
  copyTo(*copy);
  copy->_ready = _ready;
  copy->_calm = _calm;
  // A copy starts fully open or closed, without the movement.
  copy->_open = _ready ? 1.0f : 0.0f;
  copy->needUpdates(_ready);
  return copy;
}

}  // namespace qel
