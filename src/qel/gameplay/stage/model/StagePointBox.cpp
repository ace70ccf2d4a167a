/*
 * Works out the state of the boxes beside a point and what opening one would yield. `sync` stores
 * the server's data, and the state is derived from it and from the point's progress. `open`
 * changes nothing in the box: it returns the reward and the data that would follow, so a counter
 * or time moves on only when `sync` receives it.
 */
#include "qel/gameplay/stage/model/StagePointBox.h"

#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

void StagePointBox::sync(const Value& data) {
  if (data.has("status")) _boxState = static_cast<StageBoxState>(data["status"].integer());
}

std::optional<StageBoxState> StagePointBox::getBoxState() const {
  // Only a stored kCanReceive is checked against the point. If the point isn't passed it reads as
  // kCannotReceive, while other stored states are returned as they are.
  return _boxState == StageBoxState::kCanReceive ? oncePassed(false) : _boxState;
}

StageBoxState StagePointBox::oncePassed(bool taken) const {
  if (!_owner.isPass()) return StageBoxState::kCannotReceive;
  return taken ? StageBoxState::kHasReceived : StageBoxState::kCanReceive;
}

std::optional<StagePointBox::Opening> StagePointBox::open(std::int64_t) const {
  if (getBoxState() != StageBoxState::kCanReceive || getReward().empty()) return {};
  return Opening{getReward(), Value::map({{"status", static_cast<int>(StageBoxState::kHasReceived)}})};
}

std::optional<StagePointBox::Opening> HopPointBox::open(std::int64_t) const {
  // `getBoxState` won't do here, as it says kHasReceived after the first opening. With `times` 3
  // and one opening done, the real state is still kCanReceive.
  if (getRealBoxState() != StageBoxState::kCanReceive) return {};
  return Opening{getReward(), Value::map({{"times", _times + 1}})};
}

/// Only the openings that the box's row names give a reward.
std::optional<StagePointBox::Opening> TimesPointBox::open(std::int64_t) const {
  if (getBoxState() != StageBoxState::kCanReceive) return {};
  Opening opening{"", Value::map({{"times", _times + 1}})};
  // Openings count from 1. With `_times` 1 and entries for 1 and 3, this second opening gives ""
  // but still raises the count to 2, so that the next one reaches entry 3.
  for (const Value& entry : _config["content"].items())
    if (entry["times"].integer() == _times + 1) opening.reward = entry["reward"].text();
  return opening;
}

std::optional<StagePointBox::Opening> TrapPointBox::open(std::int64_t serverSeconds) const {
  if (getBoxState() != StageBoxState::kCanReceive) return {};
  Opening opening{getReward(), Value::map({{"obtainTime", serverSeconds}})};
  // Notes that the box was opened before its fight was won.
  if (!_owner.isPass()) opening.data.set("hasObtainEarly", true);
  return opening;
}

void HopPointBox::sync(const Value& data) { _times = data["times"].integer(_times); }

void TimesPointBox::sync(const Value& data) { _times = data["times"].integer(_times); }

std::optional<StageBoxState> TimesPointBox::getBoxState() const {
  const Value& content = _config["content"];
  const bool endless = _config["continue"].integer() == 1;
  // The last entry sets the limit, so entries must be in rising order: if it says 5, the box is
  // taken once `_times` is 5.
  return oncePassed(!endless && content.size() > 0 && content.at(content.size() - 1)["times"].integer() <= _times);
}

bool TimesPointBox::hasRedPoint() const {
  // Goes out at the first rewarded opening, though more may follow.
  return StagePointBox::hasRedPoint() && _times < _config["content"].at(0)["times"].integer();
}

void TrapPointBox::sync(const Value& data) {
  // A box that was once opened early stays so.
  if (data.has("hasObtainEarly")) _hasObtainEarly = true;
  _obtainTime = data["obtainTime"].number(_obtainTime);
}

std::optional<StageBoxState> TrapPointBox::getBoxState() const {
  if (!_owner.isUnlock()) return StageBoxState::kCannotReceive;
  return _obtainTime > 0 ? StageBoxState::kHasReceived : StageBoxState::kCanReceive;
}

// The box can be opened before the win, but the red point waits for it.
bool TrapPointBox::hasRedPoint() const { return StagePointBox::hasRedPoint() && _owner.isPass(); }

void RunPointBox::sync(const Value& data) {
  // A key that is there without a usable value clears the flag; a missing key leaves it alone.
  if (data.contains("inPoint")) _inPoint = data.has("inPoint");
  if (data.has("initialStatus")) _initialStatus = static_cast<StageBoxState>(data["initialStatus"].integer());
  if (data.has("initialPoint")) _initialPoint = data["initialPoint"].text();
}

namespace {
template <class Box>
std::unique_ptr<StagePointBox> make(const Value& element, const BaseStagePoint& owner) {
  return std::make_unique<Box>(element, owner);
}
}  // namespace

// The box keeps references to both arguments, so they must outlive it.
std::unique_ptr<StagePointBox> createPointBox(const Value& element, const BaseStagePoint& owner) {
  static const std::map<std::string_view, std::unique_ptr<StagePointBox> (*)(const Value&, const BaseStagePoint&)>
      kinds = {
          {StageElementType::kBox, make<NormalPointBox>},   {StageElementType::kSkel, make<SkelBox>},
          {StageElementType::kBoxHop, make<HopPointBox>},   {StageElementType::kBoxTimes, make<TimesPointBox>},
          {StageElementType::kBoxTrap, make<TrapPointBox>}, {StageElementType::kQuestion, make<QuestionPointBox>},
          {StageElementType::kBoxRun, make<RunPointBox>},
      };
  const auto found = kinds.find(element["type"].view());
  return found == kinds.end() ? nullptr : found->second(element, owner);
}

}  // namespace qel
