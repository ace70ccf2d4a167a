/*
 * Draws the steps of a lesson as a strip of notes at the top of the layer, and pulsing frames
 * around the nodes to touch next. Control enters through refresh(), which rebuilds the strip when
 * the lesson's version differs, updates the time bars and then moves the frames. Statuses are
 * drawn only while building, so a changed status shows only with a new version. The strip and
 * _times belong together: _times holds one entry per step, in step order, pointing to bars inside
 * the strip.
 */
#include "qel/battle/view/BattleTrainingLayer.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/GlowLight.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

constexpr Size kNote{76, 60};
constexpr float kHeight = 80, kTop = 8;
// Pixels from the strip's left edge to the middle of the first note, and from note to note.
constexpr float kFirstNote = 114, kStep = 90;

const char* headOf(LessonModel::Status status) {
  switch (status) {
    case LessonModel::Status::Expected:
      return "noteOn";
    case LessonModel::Status::Done:
      return "noteDone";
    case LessonModel::Status::Missed:
      return "noteMissed";
    default:
      return "noteFar";
  }
}

// Stands in for a portrait when an exercise has no icon; a type not named here gets "heroes".
const char* pictureOf(const std::string& type) {
  return type == "SwitchTarget" ? "hitOne" : type == "BreakCombo" ? "rage" : type == "HeroCard" ? "summon" : "heroes";
}

/// A frame of light around what to touch.
class CueSign : public Node {
 public:
  CueSign() { needUpdates(true); }
  // The phase wraps at a full turn, so it stays small however long the sign lives. At 5 radians a
  // second, one pulse takes about 1.26 seconds.
  void update(float seconds) override { _time = std::fmod(_time + seconds * 5, 6.2831853f); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    // Runs from 0 to 2, so the frame swells outwards by up to 2 pixels a side and never shrinks
    // into its target.
    const float grow = 1 + std::sin(_time);
    const Rect frame{-grow, -grow, size().width + 2 * grow, size().height + 2 * grow};
    PaperBrush brush(renderer, world, look);
    brush.line(frame, 14, 7, Color::hex(0x2A1040));
    brush.line(frame, 14, 4, Color::hex(0xFFC24A));
  }

 private:
  float _time = 0;
};

}  // namespace

void BattleTrainingLayer::refresh(const LessonModel& lesson, const BattleModel& battle, std::string_view player,
                                  const std::vector<Node*>& reminders) {
  // Has to come before the loop, which uses an index of _times for the steps too.
  if (lesson.version() != _version) build(lesson);
  for (std::size_t i = 0; i < _times.size(); ++i)
    if (_times[i] && lesson.steps()[i].status == LessonModel::Status::Expected)
      _times[i]->setPercent(static_cast<float>(100 * lesson.steps()[i].timeLeft(battle.time)));
  const std::vector<Node*> targets = expected(lesson, battle, player);
  // Reminders get frames only while no expected step has a node to point at.
  pointAt(targets.empty() ? reminders : targets);
}

/// Draws the exercises as notes of music under one beam, because they belong together.
void BattleTrainingLayer::build(const LessonModel& lesson) {
  // Stored before the early return below, so that an empty lesson is not built again at every
  // refresh.
  _version = lesson.version();
  if (_strip) _strip->remove();
  _strip = nullptr;
  _times.clear();
  // Also keeps size() - 1 below from wrapping around at zero.
  if (lesson.steps().empty()) return;

  const auto last = static_cast<float>(lesson.steps().size() - 1);
  Panel& strip = make<Panel>("night flat");
  _strip = &strip;
  // Three steps without text give 114 + 180 + 50 = 344 pixels; a text makes it 564.
  const Size size{kFirstNote + kStep * last + (lesson.text().empty() ? 50.0f : 270.0f), kHeight};
  strip.setSize(size).setPosition(this->size().width / 2, this->size().height - kTop - kHeight / 2);
  const auto cut = [&](const char* name, Size area, Vec2 at) {
    strip.make<Cutout>(name).setSize(area).setPosition(at);
  };
  cut("stave", {size.width - 16, 50}, {size.width / 2, kHeight - 45});
  for (float i = 0; i <= last; ++i) cut("noteStem", {4, 44}, {kFirstNote + kStep * i + 34, 57});
  // Reaches from the outer edge of the first stem to that of the last: for three notes it is 184
  // wide around x = 238, so 146 to 330. A single note has no beam.
  if (last > 0) cut("noteBeam", {kStep * last + 4, 12}, {kFirstNote + kStep * last / 2 + 34, 76});
  strip.add(makePortrait("H007", 56)).setPosition(40, 38);
  for (std::size_t i = 0; i < lesson.steps().size(); ++i)
    addNote(strip, lesson.steps()[i]).setPosition(kFirstNote + kStep * static_cast<float>(i), 38);
  if (lesson.text().empty()) return;
  Label& label = strip.make<Label>(_context.text(lesson.text()), Skin::text("heading 22"));
  label.setWrapWidth(212);
  label.setAlign(Align::Center);
  label.setPosition(kFirstNote + kStep * last + 152, 38);
}

// Adds one note to the strip and exactly one entry to _times, null if the note has no bar. It must
// therefore run once per step, in order; the caller sets the position.
Node& BattleTrainingLayer::addNote(Node& strip, const LessonModel::Step& step) {
  using Status = LessonModel::Status;
  constexpr Vec2 kMiddle{kNote.width / 2, kNote.height / 2};
  Node& note = strip.make<Node>();
  note.setSize(kNote);
  const record::Exercise& exercise = step.exercise;
  if (step.status == Status::Expected) note.make<GlowLight>().setSize({150, 120}).setPosition(kMiddle);
  note.make<Cutout>(headOf(step.status)).setSize(kNote).setPosition(kMiddle);
  Node& meant = exercise.icon.empty() ? note.make<Sprite>(Pictures::icon(pictureOf(exercise.type), 40))
                                      : note.add(makePortrait(exercise.icon, 44));
  meant.setPosition(kMiddle);
  // Costs are counted in thousandths: 3000 is shown as 3.
  if (exercise.cost > 0) {
    Panel& tag = note.make<Panel>("tag");
    tag.setSize({24, 24}).setPosition(8, 16);
    tag.make<Label>(numberText(exercise.cost / 1000), Skin::text("number small")).setPosition(12, 12);
  }
  if (exercise.type == "UniqueSkill") note.make<Sprite>(Pictures::icon("star", 24)).setPosition(64, 50);

  const bool done = step.status == Status::Done, isOver = done || step.status == Status::Missed;
  Bar* time = nullptr;
  // A step still to come shows a full bar, because refresh() moves only those of expected steps.
  if (exercise.timeout > 0 && !isOver) {
    time = &note.make<Bar>();
    time->setSize({70, 9}).setPosition(kMiddle.x, -3);
    time->setPercent(100);
  }
  _times.push_back(time);
  if (!isOver) return note;
  meant.setOpacity(90);
  Node& mark = note.make<Sprite>(Skin::sign(done ? "tick" : "close", 40, Color::hex(0xFFF8EE)));
  mark.setPosition(kMiddle).setScale(0.3f);
  mark.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  // A missed note drops off its stem.
  if (!done) note.run(moveBy(0.3f, {0, -7}).eased(Ease::outBounce));
  return note;
}

// Finds the nodes for all expected steps. A step whose cue names no fighter, or whose node isn't
// found, is left out.
std::vector<Node*> BattleTrainingLayer::expected(const LessonModel& lesson, const BattleModel& battle,
                                                 std::string_view player) const {
  std::vector<Node*> targets;
  for (const LessonModel::Step& step : lesson.steps()) {
    if (step.status != LessonModel::Status::Expected) continue;
    const LessonCue cue = cueFor(step.exercise, battle, player);
    Node* target = cue.fighter.empty() ? nullptr : _context.find(cue);
    // Two steps may lead to the same node, which then gets one frame.
    if (target && std::ranges::find(targets, target) == targets.end()) targets.push_back(target);
  }
  return targets;
}

// Signs are kept for reuse: their number grows to the most targets ever needed, and the surplus is
// hidden.
void BattleTrainingLayer::pointAt(const std::vector<Node*>& targets) {
  while (_signs.size() < targets.size()) _signs.push_back(&make<CueSign>());
  for (std::size_t i = 0; i < _signs.size(); ++i) {
    _signs[i]->setVisible(i < targets.size());
    if (i >= targets.size()) continue;
    Rect area = targets[i]->worldBounds();
    // A figure has no width, so its frame is fixed: from the feet, below which texts may stand, up to the health bar.
    // The frame of a card has more room at the top, where the cost sticks out.
    const float price = area.height > area.width ? 11 : 0;
    area = area.width <= 0 ? Rect{area.x - 57, area.y, 114, 155}
                           : Rect{area.x - 5, area.y - 5, area.width + 10, area.height + 10 + price};
    _signs[i]->setSize({area.width, area.height}).setPosition(fromWorld(area.center()));
  }
}

}  // namespace qel
