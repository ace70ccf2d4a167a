#pragma once

#include <map>
#include <string>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Some kinds of fights bring more rewards: "ActivityConfig" lists these kinds in "system" and their factors in "rate".
class ResourceDoubleActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"RESOURCEDOUBLE"};
  ResourceDoubleActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
    const Value& systems = getActivityConfig()["system"];
    for (std::size_t i = 0; i < systems.size(); ++i)
      _gameEvnEffect[systems.at(i).text()] = getActivityConfig()["rate"].at(i).number(1);
  }
  /// The factor for each kind of fight, a ResourceDoubleActivityEvn.
  const std::map<std::string, double, std::less<>>& getGameEvnEffect() const { return _gameEvnEffect; }
  std::string getSwitch() const override { return "closeResourceDoubleActivity"; }

 private:
  std::map<std::string, double, std::less<>> _gameEvnEffect;
};

/// The factor for the rewards of a kind of fight now; 1 when no activity raises them.
double resourceRate(World& world, std::string_view environment);

}  // namespace qel
