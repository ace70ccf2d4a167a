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
  /// The functions that must be unlocked.
  const Value& getUnlock() const { return _config["Unlock"]; }
  std::string getListType() const { return _config["ListType"].text(); }
  // At present, no row has these two columns.
  int getStar() const { return _config.record()["Star"].asInt(); }
  int getPriority() const { return _config.record()["Priority"].asInt(); }
  std::string getIcon() const { return _config["Icon"].text(); }
  std::string getActivityType() const { return _config["ActivityType"].text(); }
  /// What the progress measures, such as "HeroLevel"; "" for nothing.
  std::string getEstimate() const { return _config["Estimate"].text(); }
  std::string getLink() const { return _config["Link"].text(); }
  bool getFreeDiamond() const { return _config["FreeDiamond"].integer() == 1; }
  /// The entry's place in its group, from 1.
  int getOrder() const { return _order; }

  /// Whether the progress is shown.
  bool isEstimated() const { return getListType() == "REC_STRONGER" && !getEstimate().empty(); }
  /// The progress in percent, rounded up.
  int getEstPercent() const;
  /// Whether the player is further than usual and would gain nothing now, so that there is nothing to do.
  bool isAhead() const { return isEstimated() && getEstPercent() > 100 && gain < 1; }

  // How far the player is, as a share of what is usual at his level.
  double estProgress = 0;
  // Power that the team gains if the player buys all that he can pay for.
  double gain = 0;
  // The hero who would gain most.
  std::string heroId;
  // What unlocks the entry, in words; "" when it is open.
  std::string closed;
  // Parameters for the link.
  Value gotoParam = Value::map();

 private:
  World* _world;
  RowOf<"BeStrongerList"> _config;
  int _order;
};

}  // namespace qel
