#include "qel/battle/view/BattleNumbers.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "common/Number.h"
#include "common/Utf8.h"
#include "common/Value.h"
#include "engine/Action.h"
#include "engine/Digits.h"
#include "engine/Stage.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"

namespace qel {

namespace {

// Pixels that a number jumps up.
constexpr float kJump = 36;
// Seconds in which the next hit still joins the number.
constexpr float kGather = 0.3f;
// Seconds in which a number vanishes.
constexpr float kVanishing = 0.4f;
// The size of the smallest damage number's letters.
constexpr float kLeast = 26;
// From this weight on a critical hit is shown as a star.
constexpr float kHeavy = 0.3f;

/// Numbers vanish sideways, because falling ones would cross health bars, faces and balloons.
Action vanish(float aside) {
  return together({moveBy(kVanishing, {aside, 0}).eased(Ease::inQuad), scaleTo(kVanishing, 0.6f).eased(Ease::inQuad),
                   sequence({delay(0.22f), fadeOut(0.18f)})});
}

/// Lets a number jump up, stay for so many seconds and vanish.
Action jumpAndVanish(float aside, float stay) {
  return sequence({moveBy(0.16f, {0, kJump}).eased(Ease::outBack), delay(stay), vanish(aside), removeSelf()});
}

Rect areaOf(const Label& number) {
  const Size size = number.size();
  return {number.position().x - size.width / 2, number.position().y - size.height / 2, size.width, size.height};
}

}  // namespace

std::string pointsText(double amount) { return GameStyle::amountText(Value(floorFixed(amount)).integer()); }

float secondsToRead(std::string_view announced) {
  // Seconds to notice a text, and to read each of its letters.
  constexpr float kLook = 0.6f, kLetter = 0.04f;
  return kLook + kLetter * static_cast<float>(utf8Length(announced));
}

BattleNumbers::BattleNumbers() {
  setTouchable(false);
  needUpdates(true);
}

void BattleNumbers::update(float seconds) {
  for (Sum& sum : _sums) sum.open -= seconds;
  std::erase_if(_sums, [](const Sum& sum) { return sum.open <= 0; });
  for (Taken& taken : _taken) {
    taken.left -= seconds;
    if (taken.left <= 0 && !taken.word.empty()) taken.node->run(sequence({scaleTo(0.14f, {1, 0}), removeSelf()}));
  }
  std::erase_if(_taken, [](const Taken& taken) { return taken.left <= 0; });
  for (const Shout& shout : std::exchange(_shouts, {})) place(shout);
}

void BattleNumbers::endShouts() {
  _shouts.clear();
  for (Taken& taken : _taken)
    if (taken.isShout) taken.left = 0;
}

Rect BattleNumbers::areaBetween(Vec2 foot, Vec2 top) const {
  const Vec2 low = fromWorld(foot), size = fromWorld(top) - low;
  return {low.x, low.y, size.x, size.y};
}

void BattleNumbers::keepOff(const Rect& area) {
  // Seconds, more than any frame lasts.
  constexpr float kFrame = 0.1f;
  // During a pause no time passes here, so the area would never be removed from the list.
  if (visible()) _taken.push_back({area, kFrame});
}

void BattleNumbers::giveWay(const Rect& area) {
  keepOff(area);
  for (const Sum& sum : _sums) {
    const Rect own = areaOf(*sum.label);
    if (!own.meets(area)) continue;
    sum.label->setPosition(takeRoom(own.center(), sum.label->size(), kGather + kVanishing).area.center());
  }
  for (std::size_t i = _taken.size(); i-- > 0;) {
    if (_taken[i].word.empty() || !_taken[i].area.meets(area)) continue;
    Taken word = std::move(_taken[i]);
    _taken.erase(_taken.begin() + static_cast<std::ptrdiff_t>(i));
    Taken& room = takeRoom(word.area.center(), {word.area.width, word.area.height}, word.left);
    word.area = room.area;
    word.node->stopActions();
    word.node->setScale(1).setPosition(word.area.center());
    room = std::move(word);
  }
}

BattleNumbers::Taken& BattleNumbers::takeRoom(Vec2 at, Size size, float seconds) {
  at.y = std::min(at.y, kCeiling - size.height / 2);
  // Between the curtains at both edges of the screen, if there is room.
  constexpr float kCurtain = 46;
  float least = fromWorld({kCurtain, 0}).x + size.width / 2;
  float most = std::max(least, fromWorld({stage()->size().width - kCurtain, 0}).x - size.width / 2);
  at.x = std::clamp(at.x, least, most);
  // Beyond the middle of the stage it would seem to belong to the other team.
  const float border = fromWorld({stage()->size().width / 2, 0}).x;
  if (at.x < border)
    most = border;
  else
    least = border;
  const auto areaAt = [&](Vec2 middle) {
    return Rect{middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
  };
  // Pixels between two numbers side by side, so that 14 and 21 don't read as 1421.
  constexpr float kApart = 14;
  Vec2 found = at;
  // If there is no free area, the one that covers the least is taken.
  float covered = std::numeric_limits<float>::max(), away = covered;
  // Tries areas around the wanted one, in steps of a third of its size. Lower ones count as twice as far, because a
  // lower number seems to belong to another fighter.
  for (int up = -6; up <= 9; ++up) {
    for (int right = -9; right <= 9; ++right) {
      const Vec2 step{static_cast<float>(right) * size.width / 3, static_cast<float>(up) * size.height / 3};
      const Vec2 middle = at + step;
      const Rect area = areaAt(middle);
      if (area.top() > kCeiling || middle.x < least || middle.x > most) continue;
      const Rect apart{area.x - kApart, area.y, area.width + 2 * kApart, area.height};
      const float far = Vec2{step.x, up < 0 ? 2 * step.y : step.y}.length();
      if (covered <= 0 && far >= away) continue;
      float here = 0;
      for (const Taken& taken : _taken) here += taken.area.overlap(apart).squarePixels();
      if (std::pair(here, far) >= std::pair(covered, away)) continue;
      covered = here;
      away = far;
      found = middle;
    }
  }
  return _taken.emplace_back(Taken{areaAt(found), seconds});
}

void BattleNumbers::replace(Vec2 wanted, float distance, std::string_view word) {
  const auto isSame = [&](const Taken& taken) {
    return taken.node && taken.word == word && (taken.wanted - wanted).length() < distance;
  };
  for (const Taken& taken : _taken)
    if (isSame(taken)) taken.node->remove();
  std::erase_if(_taken, isSame);
}

void BattleNumbers::showHurt(const std::string& fighter, Vec2 at, double amount, float weight, float side) {
  const auto known = std::ranges::find_if(_sums, [&](const Sum& sum) { return sum.fighter == fighter; });
  if (known != _sums.end()) {
    known->amount += amount;
    known->weight = std::min(1.0f, known->weight + weight);
    known->open = kGather;
    Label& label = *known->label;
    label.setText(pointsText(known->amount));
    label.setStyle(digitStyle("diaoxue", kLeast + 12 * known->weight));
    label.stopActions();
    label.setScale(1.25f).setOpacity(255);
    label.run(scaleTo(0.14f, 1).eased(Ease::outQuad));
    label.run(sequence({delay(kGather), vanish(side * 22), removeSelf()}));
    _taken.push_back({areaOf(label), kGather + kVanishing});
    return;
  }
  Label& label = make<Label>(pointsText(amount), digitStyle("diaoxue", kLeast + 12 * weight));
  const Size size{label.size().width, label.size().height * 0.8f};
  label.setPosition(takeRoom(at + Vec2{0, kJump}, size, kGather + kVanishing).area.center());
  label.setScale(0.6f);
  label.run(scaleTo(0.16f, 1).eased(Ease::outBack));
  label.run(sequence({delay(kGather), vanish(side * 22), removeSelf()}));
  _sums.push_back({fighter, &label, amount, weight, kGather});
}

void BattleNumbers::showCritical(Vec2 at, double amount, float weight, float side, std::string_view word) {
  Label* number = nullptr;
  const float letters = 24 + 16 * weight;
  if (weight < kHeavy) {
    number = &make<Label>(pointsText(amount), digitStyle("baoji", letters));
    const Size size{number->size().width + 4, number->size().height * 0.8f};
    const Vec2 room = takeRoom(at + Vec2{0, kJump}, size, 0.4f + kVanishing).area.center();
    number->setPosition(room - Vec2{0, kJump}).setScale(1.7f);
    number->run(scaleTo(0.16f, 1).eased(Ease::outQuad));
    number->run(jumpAndVanish(side * 22, 0.24f));
    return;
  }
  const Size size{130 + 70 * weight, 84 + 40 * weight};
  const Vec2 wanted = at + Vec2{0, 16 + size.height / 2};
  // Several critical hits in a row keep one star.
  replace(wanted, size.width * 0.6f, {});
  Node& star = make<Node>();
  Taken& room = takeRoom(wanted, {size.width * 0.92f, size.height * 0.92f}, 0.6f);
  room.node = &star;
  room.wanted = wanted;
  star.setPosition(room.area.center());
  Node& burst = star.make<Burst>();
  burst.setSize(size).setScale(0.3f).setRotation(-12);
  burst.run(together({scaleTo(0.2f, 1).eased(Ease::outBack), rotateTo(0.26f, 0).eased(Ease::outBack)}));
  star.make<Label>(pointsText(amount), digitStyle("baoji", letters)).setPosition(0, 7);
  TextStyle style{.font = Font::Title, .size = 18, .color = Color::hex(0xFFF8EE), .outlineWidth = 3};
  style.outline = Color::hex(0x7A1B35);
  star.make<Label>(word, style).setPosition(0, -letters * 0.62f);
  star.run(sequence({delay(0.62f), scaleTo(0.16f, {1.1f, 0}).eased(Ease::inQuad), removeSelf()}));
}

void BattleNumbers::showHealing(Vec2 at, double amount) {
  Label& label = make<Label>("+" + pointsText(amount), digitStyle("huixue", 24));
  const Size size{label.size().width, label.size().height * 0.8f};
  label.setPosition(takeRoom(at + Vec2{0, kJump}, size, 0.6f).area.center() - Vec2{0, kJump}).setScale(0.5f);
  label.run(scaleTo(0.18f, 1).eased(Ease::outBack));
  label.run(sequence({moveBy(0.7f, {0, kJump}).eased(Ease::outQuad), scaleTo(0.14f, {1, 0}), removeSelf()}));
}

void BattleNumbers::showWord(Vec2 at, std::string_view word, Color color, float size) {
  // A glance is enough for one word.
  constexpr float kGlance = 0.4f, kLetter = 0.05f;
  putWord(at, word, color, size, std::max(kGlance, kLetter * static_cast<float>(utf8Length(word))));
}

void BattleNumbers::place(const Shout& shout) {
  // Seconds to notice a shout, to read each of its letters, and for which it stays at most.
  constexpr float kLook = 2.5f, kLetter = 0.1f, kLongest = 7;
  float others = 0;
  for (const Taken& taken : _taken)
    if (!taken.word.empty()) others = std::max(others, taken.left);
  const float own = kLook + kLetter * static_cast<float>(utf8Length(shout.words));
  putWord(shout.at, shout.words, Color::hex(0xFFDD8C), shout.size, std::min(others + own, kLongest)).isShout = true;
}

BattleNumbers::Taken& BattleNumbers::putWord(Vec2 at, std::string_view word, Color color, float size, float reading) {
  Label& label =
      make<Label>(word, TextStyle{.font = Font::Title, .size = size, .color = color, .outlineWidth = size * 0.16f});
  // As much as fits between two fighters.
  label.setWrapWidth(size * 6.5f);
  label.setAlign(Align::Center);
  // How far a word rises in pixels, and in how many seconds.
  constexpr Vec2 kRise{0, 24};
  constexpr float kRising = 0.3f;
  // The same word in the same place replaces the old one, for example after impatient taps.
  replace(at, 60, word);
  // With some room above and below, so that two shouts don't read as one.
  const Size area{label.size().width + 4, label.size().height + size * 0.4f};
  Taken& room = takeRoom(at + kRise, area, kRising + reading);
  room.node = &label;
  room.wanted = at;
  room.word = word;
  label.setPosition(room.area.center() - kRise).setScale(0.5f);
  label.run(scaleTo(0.16f, 1).eased(Ease::outBack));
  label.run(moveBy(kRising, kRise).eased(Ease::outQuad));
  return room;
}

}  // namespace qel
