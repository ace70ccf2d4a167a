#pragma once

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A few eggs to crack each day, of which the first ones are free. "ActivityConfig" has the number of "free" eggs and
/// of eggs that "pay" (cost diamonds), their "cost", and the "reward" of an egg. "times" lists by how much a reward may
/// be multiplied, with weights. The server keeps how many "free" and "pay" eggs are left today.
class GoldEggActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"GOLD_EGG"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("free")) _freeLeft = data["free"].asInt();
    if (data.contains("pay")) _payLeft = data["pay"].asInt();
  }
  bool hasRewardToGet() const override { return _freeLeft > 0; }

  int getFreeLeft() const { return _freeLeft; }
  int getPayLeft() const { return _payLeft; }
  int getAll() const { return number("free") + number("pay"); }
  int getOpened() const { return getAll() - _freeLeft - _payLeft; }
  /// Diamonds for the next egg.
  int getCost() const { return _freeLeft > 0 ? 0 : number("cost"); }
  std::string getReward() const { return getActivityConfig()["reward"].text(); }

  struct Chance {
    // The factor for the reward.
    int times = 1;
    // The probability of that factor, from 0 to 1.
    double chance = 0;
  };
  std::vector<Chance> getChances() const {
    std::vector<Chance> all;
    double sum = 0;
    for (const Value& entry : getActivityConfig()["times"].items()) sum += entry["weight"].number();
    for (const Value& entry : getActivityConfig()["times"].items())
      all.push_back({entry["num"].asInt(), entry["weight"].number() / sum});
    return all;
  }

 private:
  int number(const char* setting) const { return getActivityConfig()[setting].asInt(); }
  int _freeLeft = 0, _payLeft = 0;
};

}  // namespace qel
