#pragma once

#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// One way to grow or to earn: a row of "BeStrongerList", with what StrongSystem found out about it.
class BeStrongItem {
 public:
  BeStrongItem(World& world, const std::string& id, int order);

  std::string getId() const { return _config["Id"].text(); }
  std::string getName() const;
  std::string getDesc() const;
  /// Functions that it needs.
  const Value& getUnlock() const { return _config["Unlock"]; }
  std::string getListType() const { return _config["ListType"].text(); }
  // No row of ours has these two columns.
  int getStar() const { return _config.record()["Star"].asInt(); }
  int getPriority() const { return _config.record()["Priority"].asInt(); }
  std::string getIcon() const { return _config["Icon"].text(); }
  std::string getActivityType() const { return _config["ActivityType"].text(); }
  /// What its progress measures: "HeroLevel"; "" for nothing.
  std::string getEstimate() const { return _config["Estimate"].text(); }
  std::string getLink() const { return _config["Link"].text(); }
  bool getFreeDiamond() const { return _config["FreeDiamond"].integer() == 1; }
  /// Its place in its group, from 1.
  int getOrder() const { return _order; }

  /// Its progress is shown.
  bool isEstimated() const { return getListType() == "REC_STRONGER" && !getEstimate().empty(); }
  /// In whole percent; a started one counts.
  int getEstPercent() const;
  /// The player has more of it than is usual, and it brings nothing now: nothing to do here.
  bool isAhead() const { return isEstimated() && getEstPercent() > 100 && gain < 1; }

  // Of what is usual at the player's level; 1 is all of it.
  double estProgress = 0;
  // Strength, if all were bought that can be paid for.
  double gain = 0;
  // Who would gain most.
  std::string heroId;
  // What opens it, or "".
  std::string closed;
  // Goes with the link.
  Value gotoParam = Value::map();

 private:
  World* _world;
  RowOf<"BeStrongerList"> _config;
  int _order;
};

}  // namespace qel
