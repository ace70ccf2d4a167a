#pragma once

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// What the clubs have caught in a Moth Week.
class MythClubRankActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MythRankClubRankReward", "KingRankClubRankReward"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.has("clubs")) _clubs = data["clubs"];
    if (data.has("own")) _own = data["own"];
  }

  /// {rank, name, score} of the first ones.
  const Value& getClubs() const { return _clubs; }
  /// The same of the player's own club; empty while it has caught nothing.
  const Value& getOwn() const { return _own; }

 private:
  Value _clubs = Value::list(), _own = Value::map();
};

}  // namespace qel
