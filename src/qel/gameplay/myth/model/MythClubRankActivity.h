#pragma once

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// The ranking of the clubs in a Moth Week, an event on the Moth Map.
class MythClubRankActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MythRankClubRankReward", "KingRankClubRankReward"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.has("clubs")) _clubs = data["clubs"];
    if (data.has("own")) _own = data["own"];
  }

  /// {id, rank, name, score} of the best clubs.
  const Value& getClubs() const { return _clubs; }
  /// The player's own club in the same form; empty while it has no score.
  const Value& getOwn() const { return _own; }

 private:
  Value _clubs = Value::list(), _own = Value::map();
};

}  // namespace qel
