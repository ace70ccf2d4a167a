/*
 * Runs the play on a clock: each tick ages the things on the field, drops those whose time is up,
 * and throws the next one when `_wait` has run out. Things come from the current group, and after
 * its last one `nextGroup` picks another by the time elapsed. Taps remove things and change charm,
 * time and footlights. `_loveLeft` above 0 is the one sign of full love, which both taps and
 * throws consult.
 */
#include "qel/gameplay/minigame/model/proposal/ProposalGame.h"

#include <algorithm>
#include <cmath>

#include "common/OneOf.h"
#include "config/ConfigReader.h"

namespace qel {
namespace {

// Pixels that a thing may lie beside the middle of its cell.
constexpr int kShift = 30;

/// Whether catching the thing costs points, as only cabbages do.
bool isBad(const Value& bubble) { return bubble["charm"].number() < 0; }

}  // namespace

ProposalGame::ProposalGame(ConfigReader& config, int seed)
    : _config(config), _play(config.constant("MiniPropose_Play")), _random(seed), _timeLeft(_play["time"].number()) {
  nextGroup();
}

int ProposalGame::footlights() const { return _play["row"].asInt(); }
// Rounded up, so 0.2 seconds still show as 1, and 0 appears only when the time is up.
int ProposalGame::getTimeLeft() const { return static_cast<int>(std::ceil(std::max(_timeLeft, 0.0))); }
int ProposalGame::getFullLoveTimeLeft() const { return static_cast<int>(std::ceil(std::max(_loveLeft, 0.0))); }

Value ProposalGame::report() const {
  Value bubbles = Value::list();
  for (const std::string& id : _clicked) bubbles.push(id);
  return Value::map({{"bubbles", bubbles}, {"charm", _charm}});
}

void ProposalGame::tick() {
  _elapsed += kTick;
  _timeLeft -= kTick;
  // The footlights stay lit during full love and go out together when it ends. A new row then
  // starts from 0.
  if (_loveLeft > 0 && (_loveLeft -= kTick) <= 0) _litFootlights = 0;
  for (Bubble& bubble : _bubbles) bubble.age += kTick;
  std::erase_if(_bubbles, [](const Bubble& bubble) { return bubble.age >= bubble.stay; });
  if (_timeLeft <= 0) {
    _bubbles.clear();
    return end();
  }
  _wait -= kTick;
  if (_wait <= 0) throwNext();
}

void ProposalGame::throwNext() {
  std::vector<int> free;
  for (int place = 0; place < kColumns * kRows; ++place)
    if (std::ranges::none_of(_bubbles, [&](const Bubble& bubble) { return bubble.place == place; }))
      free.push_back(place);
  // With a full field `_wait` stays at or below 0, so the throw is tried again on the next tick
  // and the thing isn't skipped.
  if (free.empty()) return;
  Bubble bubble{.number = ++_thrown, .id = currentId(_group->getEnemyIdByIndex(_next))};
  bubble.place = oneOf(_random, free);
  bubble.shiftX = _random.random(-kShift, kShift);
  bubble.shiftY = _random.random(-kShift, kShift);
  bubble.stay = _play["bubbles"][bubble.id]["stay"].number();
  _bubbles.push_back(std::move(bubble));
  _wait = _group->getNextGroupSleepTime();
  if (++_next <= _group->getEnemyCount()) return;
  // The pause between groups comes on top of the usual wait. It has to be read before `nextGroup`
  // replaces the group.
  _wait += _group->getCurGroupSleepTime();
  nextGroup();
}

void ProposalGame::nextGroup() {
  std::string id;
  // The last entry that has begun wins, so "waves" must be sorted by "at". With entries at 0, 20
  // and 40, the second one counts after 25 seconds.
  for (const Value& wave : _play["waves"].items())
    if (wave["at"].number() <= _elapsed) id = wave["id"].text();
  _group.emplace(_config, _random, id);
  _group->firstCreateEnemy();
  // The first call may only have drawn a group. The second one shuffles it.
  _group->firstCreateEnemy();
  _next = 1;
}

std::optional<ProposalGame::Catch> ProposalGame::tap(int number) {
  const auto found = std::ranges::find_if(_bubbles, [&](const Bubble& b) { return b.number == number; });
  if (isOver() || found == _bubbles.end()) return {};
  const Value& kind = _play["bubbles"][found->id];
  // Everything needed from the thing is copied before it is erased. Full love doubles the charm
  // but not the time.
  Catch caught{.id = found->id, .charm = kind["charm"].asInt() * (isFullLove() ? 2 : 1), .time = kind["time"].asInt()};
  _bubbles.erase(found);
  _clicked.push_back(caught.id);
  _charm = std::max(0, _charm + caught.charm);
  _timeLeft += caught.time;
  // Catches during full love neither light nor put out footlights, so it can't be prolonged from
  // within.
  if (isFullLove()) return caught;
  if (isBad(kind)) _litFootlights = 0;
  if (caught.charm > 0 && ++_litFootlights == footlights()) startFullLove();
  return caught;
}

void ProposalGame::startFullLove() {
  // Must be set first, because `currentId` changes cabbages only while `_loveLeft` is above 0.
  // Those changed here remain daisies after full love.
  _loveLeft = _play["love"].number();
  for (Bubble& bubble : _bubbles) bubble.id = currentId(bubble.id);
}

std::string ProposalGame::currentId(const std::string& id) const {
  return isFullLove() && isBad(_play["bubbles"][id]) ? "Daisy" : id;
}

int ProposalGame::mostCharm(ConfigReader& config, const Value& bubbles) {
  const Value& kinds = config.constant("MiniPropose_Play")["bubbles"];
  int charm = 0;
  // Cabbages count as 0, not less, since one caught at charm 0 costs nothing. Charms of 5, -10 and
  // 3 give 16.
  for (const Value& id : bubbles.items()) charm += std::max(0, kinds[id.text()]["charm"].asInt());
  return 2 * charm;
}

}  // namespace qel
