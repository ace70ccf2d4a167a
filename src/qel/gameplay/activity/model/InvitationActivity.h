/*
 * Tells which gifts a player can take from two sets, the friends he has met and the gifts he has
 * taken. Updates from the server only add to these sets, and syncDeleteData removes from them. The
 * state of a gift isn't stored: getGifts works it out anew at each call, and hasRewardToGet
 * searches that list.
 */
#pragma once

#include <set>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Rewards for duels with a number of different friends, won or lost: "ActivityConfig.gifts" lists {friends, reward}.
/// The server keeps "friends" {role id: 1} and "taken" {number of the gift, from 1: 1}.
class InvitationActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"INVITE"};
  struct Gift {
    int index = 0, friends = 0;
    std::string reward;
    ActivityTaskStatus status = ActivityTaskStatus::kUnfinish;
  };
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    for (const auto& [friendId, met] : data["friends"].members()) _friends.emplace(friendId);
    for (const auto& [index, taken] : data["taken"].members())
      if (taken.integer() == 1) _takenGifts.insert(Value(index).asInt());
  }
  void syncDeleteData(const Value& deleted) override {
    BaseActivity::syncDeleteData(deleted);
    for (const auto& [friendId, mark] : deleted["friends"].members()) _friends.erase(std::string(friendId));
    for (const auto& [index, mark] : deleted["taken"].members()) _takenGifts.erase(Value(index).asInt());
  }
  bool hasRewardToGet() const override {
    for (const Gift& gift : getGifts())
      if (gift.status == ActivityTaskStatus::kFinishNotGet) return true;
    return false;
  }

  int getFriends() const { return static_cast<int>(_friends.size()); }
  std::vector<Gift> getGifts() const {
    std::vector<Gift> gifts;
    for (const Value& row : getActivityConfig()["gifts"].items()) {
      // The number is the gift's place in the settings, from 1, so a changed order there would
      // move the taken marks to other gifts.
      Gift gift{static_cast<int>(gifts.size()) + 1, row["friends"].asInt(), row["reward"].text()};
      // Taken goes first, or a taken gift would look open again. With 3 friends, gift 1 taken and
      // goals of 1, 3 and 5: kGet, kFinishNotGet, kUnfinish.
      if (_takenGifts.contains(gift.index))
        gift.status = ActivityTaskStatus::kGet;
      else if (getFriends() >= gift.friends)
        gift.status = ActivityTaskStatus::kFinishNotGet;
      gifts.push_back(gift);
    }
    return gifts;
  }

 private:
  std::set<std::string> _friends;
  std::set<int> _takenGifts;
};

}  // namespace qel
