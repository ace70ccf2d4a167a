#include "qel/gameplay/adventure/view/AdventureEnemy.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/battle/view/PaperScraps.h"
#include "qel/gameplay/common/SkillTimeline.h"

namespace qel {

namespace {

constexpr float kFigureScale = 0.93f;
// Design pixels a second, as fast as the scenery passes.
constexpr float kSpeed = 600;
constexpr float kEnemyFrame = 1 / 30.0f;
// Design pixels of a step in "targetMove", for an enemy who looks to the left.
constexpr Vec2 kEnemyStep{-52, 36};
constexpr int kShakeTag = 1, kShiftTag = 2;
enum { kBodyZ, kScrapsZ, kBarZ, kLabelZ, kBubbleZ };

}  // namespace

AdventureEnemy::AdventureEnemy(std::string_view model, int hp, int maxHp)
    : _hp(hp),
      _maxHp(std::max(maxHp, 1)),
      _body(&add(std::make_unique<Node>(), kBodyZ)),
      _scraps(&add(std::make_unique<PaperScraps>(), kScrapsZ)) {
  setAnchor({0, 0}).setSize({0, 0});
  _body->setAnchor({0, 0}).setSize({0, 0});
  _figure = &_body->make<Figure>(model, kFigureScale);
  _figure->setTouchable(false).setScale({-1, 1});
  _figure->play("stand", true);
  _figure->keep(_figure->onEnd([this] { turnFor("stand"); }));
  _bar = &add(std::make_unique<Bar>(Bar::Kind::Foe), kBarZ);
  _bar->setSize({84, 11}).setPosition(0, _figure->height() + 16).setTouchable(false);
  updateHp(hp);
}

void AdventureEnemy::updateHp(int hp) {
  _hp = hp;
  _bar->setPercent(100 * std::max(0.0f, static_cast<float>(_hp)) / static_cast<float>(_maxHp));
  _bar->setVisible(_hp < _maxHp);
}

void AdventureEnemy::walkIn(float distance, std::function<void()> arrived) {
  const Vec2 target = position();
  setPosition(target + Vec2{distance, 0});
  _figure->play("run", true);
  run(sequence({qel::moveTo(distance / kSpeed, target), call([this, arrived = std::move(arrived)] {
                  _state = State::Idle;
                  _figure->play("stand", true);
                  arrived();
                })}));
}

void AdventureEnemy::hurt(const AdventureHit& hit, const std::function<void()>& gone) {
  if (!isCanHurt()) return;
  updateHp(_hp - hit.damage);
  flyLabel(hit);
  const Color paper = Color::hex(hit.critical ? 0xFFC24A : 0xF3E8D0);
  _scraps->burst({0, _figure->height() / 2}, hit.critical ? 18 : 7, paper, 1, hit.critical ? 320.0f : 200.0f);
  if (_hp > 0) {
    _figure->play(turnFor("hurt"));
    // The enemy is pushed a little and comes back to its place.
    return shiftPosition({220, 0}, {-2000, 0}, 0.22f);
  }
  fall(gone);
}

void AdventureEnemy::fall(const std::function<void()>& gone) {
  _hp = 0;
  _state = State::Die;
  _bar->setVisible(false);
  _figure->stopActionsByTag(kShakeTag);
  _figure->setSpeed(1);
  _figure->play(turnFor("down"));
  _body->run(sequence({delay(_figure->duration("down")), fadeOut(0.3f), call(gone)}));
}

/// The enemy looks to the left, and to the right in a movement like "-hurt". Returns the movement's own name.
std::string_view AdventureEnemy::turnFor(std::string_view act) {
  const bool isTurned = act.starts_with('-');
  _figure->setScale({isTurned ? 1.0f : -1.0f, 1});
  return act.substr(isTurned ? 1 : 0);
}

/// Pushes the enemy with a speed that an acceleration changes, in pixels. Each push starts from the enemy's place.
void AdventureEnemy::shiftPosition(Vec2 speed, Vec2 acceleration, float seconds) {
  _body->stopActionsByTag(kShiftTag);
  _body->run(progress(seconds, [=](Node& body, float share) {
               const float time = seconds * share;
               body.setPosition(speed * time + acceleration * (time * time / 2));
             }).tagWith(kShiftTag));
}

void AdventureEnemy::handle(const AnimationEvent& event) {
  if (!isCanHurt()) return;
  const Value& params = event.params;
  const std::string_view act = params["act"].view();
  if (event.name == "hit" && !act.empty()) _figure->play(turnFor(act));
  // The enemy stays in this pose until its next animation, which a "hit" event or the hit itself begins.
  if (event.name == "freeze" && !act.empty())
    _figure->freezeAt(turnFor(act), static_cast<float>(params["frame"].number()) * kEnemyFrame);
  if (event.name == "shake") shake(static_cast<float>(params["dur"].number()) * kEnemyFrame);
  if (event.name == "targetMove") {
    const auto pixels = [](const Value& steps) {
      return Vec2{static_cast<float>(steps.at(0).number()) * kEnemyStep.x,
                  static_cast<float>(steps.at(1).number()) * kEnemyStep.y};
    };
    shiftPosition(pixels(params["v"]), pixels(params["a"]), static_cast<float>(params["t"].number() / 1000));
  }
  if (event.name == "animForTrgt") addSolidEffect(params);
}

/// The enemy trembles where it stands. Meanwhile its animation stands still.
void AdventureEnemy::shake(float seconds) {
  constexpr float kWay = 2;
  _figure->stopActionsByTag(kShakeTag);
  _figure->setSpeed(0);
  _figure->run(progress(seconds, [back = false](Node& figure, float share) mutable {
                 back = !back && share < 1;
                 figure.setPosition(back ? -kWay : 0, 0);
                 if (share >= 1) static_cast<Figure&>(figure).setSpeed(1);
               }).tagWith(kShakeTag));
}

/// Adds a clip at a point in shares of the enemy's size. It goes after "loop" rounds; with 0 it stays.
void AdventureEnemy::addSolidEffect(const Value& params) {
  if (params["anim"].view().empty()) return;
  const float high = _figure->height(), wide = high / 2;
  Clip& clip = _body->make<Clip>(params["anim"].view());
  clip.setTouchable(false).setZ(params["layer"].view() == "back" ? -1 : 1);
  clip.setPosition((static_cast<float>(params["pos"].at(0).number(0.5)) - 0.5f) * wide,
                   static_cast<float>(params["pos"].at(1).number(0.5)) * high);
  clip.removeAfter(params["loop"].asInt(1));
}

void AdventureEnemy::flyLabel(const AdventureHit& hit) {
  Node& label = add(loadLayout("asset/ui/AdventureHit.csb"), kLabelZ);
  label.setTouchable(false);
  label.child<Label>("number").setText("−" + std::to_string(hit.damage));
  label.child("burst").setVisible(hit.critical);
  label.setPosition(-36, _figure->height() * 0.72f).setScale(0.5f);
  label.run(sequence(
      {scaleTo(0.12f, hit.critical ? 1.2f : 0.9f).eased(Ease::outBack), moveBy(0.45f, {-14, 46}), removeSelf()}));
}

void AdventureEnemy::showBubble(std::string_view text) {
  if (find("bubble") || text.empty()) return;
  Node& bubble = add(loadLayout("asset/ui/StageBubble.csb"), kBubbleZ);
  bubble.setName("bubble").setTouchable(false);
  bubble.child<Label>("text").setText(text);
  bubble.setAnchor({0.5f, 0}).setPosition(0, _figure->height() + 30).setOpacity(0);
  bubble.run(sequence({fadeIn(0.2f), delay(2), removeSelf()}));
}

}  // namespace qel
