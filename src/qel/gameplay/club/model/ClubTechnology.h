#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

struct ClubInfo;
class ConfigReader;
class World;

/// How far a point has grown: all that a club keeps of it.
struct ClubTechProgress {
  int level = 1;
  // Within the level
  std::int64_t exp = 0;
  FIELDS(level, exp)
};

/// One way in which members give to a point: a row of "ClubDonation".
struct ClubDonation {
  std::string id;
  // So many members have to be there.
  int memberLimit = 1;
  std::string boardIcon, reward, type;
  std::int64_t clubExp = 0, demand = 0;
  // Ribbons for one
  std::int64_t currencyNum = 0;
  ClubDonation() = default;
  ClubDonation(ConfigReader& config, std::string_view donation);
};

/// Something of the club that grows with its members' gifts: chairs, helpers, a deeper hat.
class ClubTechPoint {
 public:
  ClubTechPoint(World& world, std::string pointId, ClubTechProgress progress = {});
  void synchronize(const Value& data);

  const std::string& getId() const { return _id; }
  /// The club's level that opens it, once its branch is open.
  int getUnlockLevel() const { return _config["Unlock"]["ClubLevel"].asInt(1); }
  const ClubTechProgress& getProgress() const { return _progress; }
  int getLevel() const { return _progress.level; }
  int getMaxLevel() const;
  bool isTop() const { return getLevel() >= getMaxLevel(); }
  std::int64_t getExp() const { return _progress.exp; }
  /// For the next level; at the top that of the last one.
  std::int64_t getUpgradeExp() const { return getUpgradeExp(getLevel()); }
  /// How many of `left` gifts it still needs to reach the top.
  int getGiftsNeeded(const ClubDonation& way, int left) const;
  /// What so many gifts add to it: nothing goes beyond the top.
  std::int64_t getExpOf(const ClubDonation& way, int times) const;
  /// Of the way to the next level.
  float getPercent() const;
  std::string getIcon() const;
  std::string getName() const;
  /// What it does at a level, in words.
  std::string getDesc(int level) const;
  std::vector<ClubDonation> getDonationList() const;
  /// Of the smallest gift.
  std::int64_t getCoinExp() const;
  /// A named effect at a level; 0 for one that the point lacks. "limit.IR_Gold" leads into a map of effects.
  double getTechPointParameter(std::string_view name, int level) const;
  double getTechPointParameter(std::string_view name) const { return getTechPointParameter(name, getLevel()); }

  /// How many levels it rises by. At the top nothing more goes in.
  int addExp(std::int64_t exp);

 private:
  std::int64_t getUpgradeExp(int level) const;
  std::int64_t getExpToTop() const;
  const Value& donationIds() const;
  World& _world;
  std::string _id;
  RowOf<"ClubTechnologyPoint"> _config;
  ClubTechProgress _progress;
};

/// A branch of points, which opens with the club's level.
class ClubTechnology {
 public:
  ClubTechnology(World& world, std::string id, ClubInfo* owner);
  /// {points: {point: {level, exp}}}
  void synchronize(const Value& data);
  /// Some points change what the club's info tells.
  void updateClubNum();

  const std::string& getId() const { return _id; }
  std::string getName() const;
  std::string getSystemDesc() const;
  std::string getMainTechIcon() const { return _config["MainTechIcon"].text(); }
  std::string getNameIcon() const { return _config["NameIcon"].text(); }
  const Value& getUnlockCondition() const { return _config["Unlock"]; }
  int getUnlockLevel() const { return getUnlockCondition()["ClubLevel"].asInt(1); }
  /// From which a point of it takes gifts.
  int getUnlockLevel(const ClubTechPoint& point) const { return std::max(getUnlockLevel(), point.getUnlockLevel()); }
  int getOrder() const { return _config["Order"].asInt(); }
  const std::vector<std::unique_ptr<ClubTechPoint>>& getTechPoints() const { return _techPoints; }
  /// Null for a point of another branch.
  ClubTechPoint* getPointById(std::string_view id) const;

 private:
  World& _world;
  std::string _id;
  RowOf<"ClubTechnology"> _config;
  ClubInfo* _owner;
  std::vector<std::unique_ptr<ClubTechPoint>> _techPoints;
};

/// All branches of a club, in their order.
class ClubTechnologyList {
 public:
  /// The info learns of what the points change; null when nobody has to.
  explicit ClubTechnologyList(World& world, ClubInfo* owner = nullptr);
  /// {branch: {points}}; what is left out begins anew.
  void synchronize(const Value& data);
  /// The same of all points, to be kept or sent.
  Value progress() const;
  void cleanUp();

  const std::vector<std::unique_ptr<ClubTechnology>>& getList() const { return _list; }
  ClubTechnology* getTechById(std::string_view id) const;
  /// Of any branch; null for an unknown one.
  ClubTechPoint* getPointById(std::string_view id) const;
  ClubTechnology* getTechOfPoint(std::string_view pointId) const;
  /// The one that grows with the fewest gifts, the Clubhouse left out; null when all that are open stand at the top.
  ClubTechPoint* getCheapestPoint() const;
  /// A named effect of all points together.
  double getSum(std::string_view parameter) const;
  /// The level of the Clubhouse is the club's.
  int getClubLevel() const;
  int getMemberLimit() const;
  int getEliteLimit() const;
  /// So much exp goes into the hat each day.
  std::int64_t getDailyExpLimit() const;

 private:
  World& _world;
  ClubInfo* _owner;
  std::vector<std::unique_ptr<ClubTechnology>> _list;
};

/// The point whose level is the club's.
inline constexpr std::string_view kClubhousePoint = "Club_Contribute_1";

}  // namespace qel
