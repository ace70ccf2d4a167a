#include "qel/battle/view/BattleTrainingLayer.h"

#include <algorithm>
#include <cmath>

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

/// A frame of light around what to touch.
class CueSign : public Node {
 public:
  CueSign() { needUpdates(true); }
  void update(float seconds) override { _time = std::fmod(_time + seconds * 5, 6.2831853f); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    const float grow = 3 + 3 * std::sin(_time);
    const Rect frame{-grow, -grow, size().width + 2 * grow, size().height + 2 * grow};
    PaperBrush brush(renderer, world, look);
    brush.line({frame.x - 5, frame.y - 5, frame.width + 10, frame.height + 10}, 18, 6, Color::hex(0xFFB55A, 90));
    brush.line(frame, 14, 8, Color::hex(0x2A1040));
    brush.line(frame, 14, 5, Color::hex(0xFFC24A));
  }

 private:
  float _time = 0;
};

}  // namespace

void BattleTrainingLayer::refresh(const LessonModel& lesson, const BattleModel& battle, std::string_view player,
                                  Node* reminder) {
  if (lesson.version() != _version) build(lesson);
  for (std::size_t i = 0; i < _times.size(); ++i)
    if (_times[i] && lesson.steps()[i].status == LessonModel::Status::Expected)
      _times[i]->setPercent(static_cast<float>(100 * lesson.steps()[i].left(battle.time)));
  const std::vector<Node*> targets = expected(lesson, battle, player);
  if (!targets.empty() || !reminder) return pointAt(targets, {});
  pointAt({reminder}, "Battle_Reminder");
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
  strip.setScale(0.85f);
  strip.setPosition(size().width / 2, size().height - 50);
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

std::vector<Node*> BattleTrainingLayer::expected(const LessonModel& lesson, const BattleModel& battle,
                                                 std::string_view player) const {
  std::vector<Node*> targets;
  for (const LessonModel::Step& step : lesson.steps()) {
    if (step.status != LessonModel::Status::Expected) continue;
    const Cue cue = cueFor(step.exercise, battle, player);
    Node* target = cue.fighter.empty() ? nullptr : _eyes.find(cue);
    if (target && std::find(targets.begin(), targets.end(), target) == targets.end()) targets.push_back(target);
  }
  return targets;
}

void BattleTrainingLayer::pointAt(const std::vector<Node*>& targets, std::string_view words) {
  while (_signs.size() < targets.size()) _signs.push_back(&make<CueSign>());
  for (std::size_t i = 0; i < _signs.size(); ++i) {
    _signs[i]->setVisible(i < targets.size());
    if (i >= targets.size()) continue;
    Rect area = targets[i]->worldBounds();
    if (area.width <= 0) area = {area.x - 50, area.y - 10, 100, 140};  // a puppet counts from its feet
    _signs[i]->setSize({area.width + 14, area.height + 14}).setPosition(fromWorld(area.center()));
  }
  if (targets.empty()) return;
  if (!_words) _words = &_signs.front()->make<Label>("", Skin::text("heading 22 outlined"));
  _words->setText(words.empty() ? "" : _eyes.text(words));
  _words->setPosition(_signs.front()->size().width / 2, _signs.front()->size().height + 34);
}

}  // namespace qel
