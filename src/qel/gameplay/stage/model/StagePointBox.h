#pragma once

#include <memory>
#include <optional>
#include <string>

#include "common/Value.h"
#include "qel/gameplay/stage/model/StageTypes.h"

namespace qel {

class BaseStagePoint;

/// Something beside a point of the campaign: a box to open, a question, a skeleton. Its state is worked out anew each
/// time, from the server's last data and from whether the point is passed.
class StagePointBox {
 public:
  StagePointBox(const Value& config, const BaseStagePoint& owner) : _config(config), _owner(owner) {}
  virtual ~StagePointBox() = default;

  const Value& getConfig() const { return _config; }
  /// A StageElementType.
  std::string getBoxType() const { return _config["type"].text(); }
  const BaseStagePoint& getOwner() const { return _owner; }

  /// Updates the box with the server's data; missing fields stay as they are.
  virtual void sync(const Value& data);
  /// Empty for a kind of box that has no state here.
  virtual std::optional<StageBoxState> getBoxState() const;
  /// The id of a Reward row, or "".
  virtual std::string getReward() const { return _config["reward"].text(); }
  /// What opening the box now would give, and the box's data afterwards.
  struct Opening {
    // The id of a Reward row, or ""
    std::string reward;
    Value data;
  };
  /// What opening the box at this time would give; empty while the box can't be opened.
  virtual std::optional<Opening> open(std::int64_t serverSeconds) const;
  virtual bool hasRedPoint() const { return getBoxState() == StageBoxState::kCanReceive; }

 protected:
  /// The state of a box that opens when its point is passed: kCannotReceive before that, then kCanReceive, or
  /// kHasReceived if the box was `taken`.
  StageBoxState oncePassed(bool taken) const;

  const Value& _config;
  const BaseStagePoint& _owner;
  StageBoxState _boxState = StageBoxState::kCannotReceive;
};

using NormalPointBox = StagePointBox;
using SkelBox = StagePointBox;

/// A box that can be opened several times. After the first opening it looks as if it were taken.
class HopPointBox : public StagePointBox {
 public:
  using StagePointBox::StagePointBox;
  void sync(const Value& data) override;
  std::optional<StageBoxState> getBoxState() const override { return oncePassed(_times > 0); }
  /// kCanReceive as long as the box can be opened once more.
  StageBoxState getRealBoxState() const { return oncePassed(_config["times"].integer() <= _times); }
  std::optional<Opening> open(std::int64_t serverSeconds) const override;

 private:
  std::int64_t _times = 0;
};

/// A box that can be opened many times, some without end. Only the openings that its row names give a reward.
class TimesPointBox : public StagePointBox {
 public:
  using StagePointBox::StagePointBox;
  void sync(const Value& data) override;
  std::optional<StageBoxState> getBoxState() const override;
  std::string getReward() const override { return _config["content"].at(0)["reward"].text(); }
  std::optional<Opening> open(std::int64_t serverSeconds) const override;
  bool hasRedPoint() const override;

 private:
  std::int64_t _times = 0;
};

/// A box that can be opened as soon as its point is open, even before the point is won.
class TrapPointBox : public StagePointBox {
 public:
  using StagePointBox::StagePointBox;
  void sync(const Value& data) override;
  std::optional<StageBoxState> getBoxState() const override;
  std::optional<Opening> open(std::int64_t serverSeconds) const override;
  bool hasRedPoint() const override;
  /// Whether the box was opened before its point was won.
  bool getHasObtainEarly() const { return _hasObtainEarly; }

 private:
  bool _hasObtainEarly = false;
  // When the box was opened, in server seconds; not above 0 while it wasn't.
  double _obtainTime = -1;
};

/// A question beside a point. The answer gives no reward.
class QuestionPointBox : public StagePointBox {
 public:
  using StagePointBox::StagePointBox;
  void sync(const Value&) override {}
  std::optional<StageBoxState> getBoxState() const override { return oncePassed(false); }
  std::string getReward() const override { return {}; }
  bool hasRedPoint() const override { return false; }
};

/// A box that wanders from point to point. The server says where it is.
class RunPointBox : public StagePointBox {
 public:
  using StagePointBox::StagePointBox;
  void sync(const Value& data) override;
  std::optional<StageBoxState> getBoxState() const override { return std::nullopt; }
  std::string getReward() const override { return {}; }
  bool hasRedPoint() const override { return false; }
  /// Whether the box stands at this point now.
  bool getInPoint() const { return _inPoint; }
  StageBoxState getInitialStatus() const { return _initialStatus; }
  const std::string& getInitialPoint() const { return _initialPoint; }

 private:
  bool _inPoint = true;
  StageBoxState _initialStatus = StageBoxState::kCannotReceive;
  std::string _initialPoint;
};

/// Makes the box for the `Element` of a point's row; null for an unknown type.
std::unique_ptr<StagePointBox> createPointBox(const Value& element, const BaseStagePoint& owner);

}  // namespace qel
