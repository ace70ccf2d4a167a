#include "qel/battle/view/BattleTrainingLayer.h"

#include <algorithm>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

constexpr Size kTile{72, 80};
constexpr float kPlus = 32;

const char* pictureOf(const std::string& type) {
  return type == "SwitchTarget" ? "hitOne" : type == "BreakCombo" ? "rage" : type == "HeroCard" ? "summon" : "heroes";
}

}  // namespace

void BattleTrainingLayer::refresh(const LessonModel& lesson, const BattleModel& battle, std::string_view player) {
  if (lesson.version() != _version) build(lesson);
  for (std::size_t i = 0; i < _times.size(); ++i)
    if (_times[i] && lesson.steps()[i].status == LessonModel::Status::Expected)
      _times[i]->setPercent(static_cast<float>(100 * lesson.steps()[i].left(battle.time)));
  point(lesson, battle, player);
}

void BattleTrainingLayer::build(const LessonModel& lesson) {
  _version = lesson.version();
  if (_strip) _strip->remove();
  _strip = nullptr;
  _times.clear();
  if (lesson.steps().empty()) return;

  Panel& strip = make<Panel>("night");
  _strip = &strip;
  float x = 18;
  for (const LessonModel::Step& step : lesson.steps()) {
    if (x > 18) {
      strip.make<Sprite>(Skin::sign("plus", 22, Color::hex(0xFFDD8C))).setPosition(x + kPlus / 2, kTile.height / 2 + 8);
      x += kPlus;
    }
    addTile(strip, step).setPosition(x, 8);
    x += kTile.width;
  }
  if (!lesson.text().empty()) {
    Label& label = strip.make<Label>(_eyes.text(lesson.text()), Skin::text("heading 22"));
    label.setWrapWidth(300);
    label.setAnchor({0, 0.5f}).setPosition(x + 20, kTile.height / 2 + 8);
    x += 20 + label.size().width;
  }
  strip.setSize({x + 18, kTile.height + 16});
  strip.setPosition(size().width / 2, size().height - 118);
}

Node& BattleTrainingLayer::addTile(Node& strip, const LessonModel::Step& step) {
  Node& tile = strip.make<Node>();
  tile.setSize(kTile).setAnchor({0, 0});
  const record::Exercise& exercise = step.exercise;
  if (exercise.icon.empty()) {
    tile.make<Sprite>(Pictures::icon(pictureOf(exercise.type), 48)).setPosition(kTile.width / 2, 44);
  } else {
    tile.add(makePortrait(exercise.icon, 52)).setPosition(kTile.width / 2, 40);
  }
  if (exercise.cost > 0)
    tile.make<Label>(numberText(exercise.cost / 1000), Skin::text("number 22 gold outlined")).setPosition(12, 66);
  if (exercise.type == "UniqueSkill") tile.make<Sprite>(Pictures::icon("star", 26)).setPosition(60, 66);

  Bar* time = nullptr;
  if (exercise.timeout > 0) {
    time = &tile.make<Bar>();
    time->setSize({60, 9}).setPosition(kTile.width / 2, 5);
    time->setPercent(100);
  }
  _times.push_back(time);
  const bool done = step.status == LessonModel::Status::Done;
  if (done || step.status == LessonModel::Status::Missed) {
    Node& mark = tile.make<Sprite>(Skin::sign(done ? "tick" : "close", 40, Color::hex(done ? 0x8DE59A : 0xFF9A7E)));
    mark.setPosition(kTile.width / 2, 44).setScale(0.3f);
    mark.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  }
  return tile;
}

void BattleTrainingLayer::point(const LessonModel& lesson, const BattleModel& battle, std::string_view player) {
  Node* target = nullptr;
  for (const LessonModel::Step& step : lesson.steps()) {
    if (step.status != LessonModel::Status::Expected) continue;
    const Cue cue = cueFor(step.exercise, battle, player);
    if (!cue.fighter.empty()) target = _eyes.find(cue);
    if (target) break;
  }
  if (!target) {
    if (_sign) _sign->setVisible(false);
    return;
  }
  if (!_sign) {
    _sign = &make<Node>();
    Node& arrow = _sign->make<Sprite>(Skin::sign("arrow", 44, Color::hex(0xFFC24A)));
    arrow.setRotation(90);
    arrow.run(
        repeatForever(sequence({moveBy(0.4f, {0, 12}).eased(Ease::sine), moveBy(0.4f, {0, -12}).eased(Ease::sine)})));
  }
  const Rect area = target->worldBounds();
  _sign->setVisible(true);
  _sign->setPosition(fromWorld({area.center().x, area.top() + 24}));
}

}  // namespace qel
