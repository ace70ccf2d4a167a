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

/// The level and exp of a technology point, as a club stores them.
struct ClubTechProgress {
  int level = 1;
  // Exp since the point has reached its level.
  std::int64_t exp = 0;
  FIELDS(level, exp)
};

/// One way to donate to a technology point, with its price and what it brings: a row of "ClubDonation".
struct ClubDonation {
  std::string id;
  // How many members a club needs for this donation.
  int memberLimit = 1;
  std::string boardIcon, reward, type;
  // Exp that the technology point gets, and the price in the currency `type`.
  std::int64_t clubExp = 0, demand = 0;
  // Club currency that the player gets for one donation.
  std::int64_t currencyNum = 0;
  ClubDonation() = default;
  ClubDonation(ConfigReader& config, std::string_view donation);
};

/// A technology point: something of the club that grows with its members' donations, for example how many members it
/// can have.
class ClubTechPoint {
 public:
  ClubTechPoint(World& world, std::string pointId, ClubTechProgress progress = {});
  void synchronize(const Value& data);

  const std::string& getId() const { return _id; }
  /// The club level from which the point takes donations, once its branch is unlocked.
  int getUnlockLevel() const { return _config["Unlock"]["ClubLevel"].asInt(1); }
  const ClubTechProgress& getProgress() const { return _progress; }
  int getLevel() const { return _progress.level; }
  int getMaxLevel() const;
  bool isTop() const { return getLevel() >= getMaxLevel(); }
  std::int64_t getExp() const { return _progress.exp; }
  /// Exp that the point needs from its level to the next one. At the top level, what the last step needed.
  std::int64_t getUpgradeExp() const { return getUpgradeExp(getLevel()); }
  /// How many donations the point still needs to reach its top level, but at most `left`.
  int getDonationsNeeded(const ClubDonation& way, int left) const;
  /// Exp that so many donations add to the point. At its top level it takes none.
  std::int64_t getExpOf(const ClubDonation& way, int times) const;
  /// Progress to the next level, from 0 to 100.
  float getPercent() const;
  std::string getIcon() const;
  std::string getName() const;
  /// The text that tells the point's effect at a level.
  std::string getDesc(int level) const;
  std::vector<ClubDonation> getDonationList() const;
  /// Exp of the cheapest donation.
  std::int64_t getCoinExp() const;
  /// The value of an effect at a level; 0 for an effect that the point doesn't have. `name` is a key of "Parameter", or
  /// a path such as "limit.IR_Gold".
  double getTechPointParameter(std::string_view name, int level) const;
  double getTechPointParameter(std::string_view name) const { return getTechPointParameter(name, getLevel()); }

  /// Adds exp, and returns by how many levels the point rises. At its top level it takes no exp.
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

/// A branch of technology points, which is unlocked by the club's level.
class ClubTechnology {
 public:
  ClubTechnology(World& world, std::string id, ClubInfo* owner);
  /// Takes {points: {point: {level, exp}}}.
  void synchronize(const Value& data);
  /// Updates how many elite members the club can have, if a point of this branch raises that.
  void updateClubNum();

  const std::string& getId() const { return _id; }
  std::string getName() const;
  std::string getSystemDesc() const;
  std::string getMainTechIcon() const { return _config["MainTechIcon"].text(); }
  std::string getNameIcon() const { return _config["NameIcon"].text(); }
  const Value& getUnlockCondition() const { return _config["Unlock"]; }
  int getUnlockLevel() const { return getUnlockCondition()["ClubLevel"].asInt(1); }
  /// The club level from which a point of this branch takes donations.
  int getUnlockLevel(const ClubTechPoint& point) const { return std::max(getUnlockLevel(), point.getUnlockLevel()); }
  int getOrder() const { return _config["Order"].asInt(); }
  const std::vector<std::unique_ptr<ClubTechPoint>>& getTechPoints() const { return _techPoints; }
  /// The point with this id; null when it belongs to another branch.
  ClubTechPoint* getPointById(std::string_view id) const;

 private:
  World& _world;
  std::string _id;
  RowOf<"ClubTechnology"> _config;
  ClubInfo* _owner;
  std::vector<std::unique_ptr<ClubTechPoint>> _techPoints;
};

/// All branches of a club's technology, in the order in which they are shown.
class ClubTechnologyList {
 public:
  /// `owner` is the club's info, in which the elite limit is updated; null for none.
  explicit ClubTechnologyList(World& world, ClubInfo* owner = nullptr);
  /// Takes {branch: {points: {point: {level, exp}}}}. Points that are left out go back to level 1.
  void synchronize(const Value& data);
  /// The level and exp of all points, in the form that synchronize takes.
  Value progress() const;
  void cleanUp();

  const std::vector<std::unique_ptr<ClubTechnology>>& getList() const { return _list; }
  ClubTechnology* getTechById(std::string_view id) const;
  /// Finds a point in any branch; null for an unknown id.
  ClubTechPoint* getPointById(std::string_view id) const;
  ClubTechnology* getTechOfPoint(std::string_view pointId) const;
  /// The unlocked point that needs the fewest donations for its next level, except the clubhouse; null when all are at
  /// their top level.
  ClubTechPoint* getCheapestPoint() const;
  /// The sum of an effect over all points, at their present levels.
  double getSum(std::string_view parameter) const;
  /// The club's level, which is that of kClubhousePoint.
  int getClubLevel() const;
  int getMemberLimit() const;
  int getEliteLimit() const;
  /// Exp that donations can bring in a day.
  std::int64_t getDailyExpLimit() const;

 private:
  World& _world;
  ClubInfo* _owner;
  std::vector<std::unique_ptr<ClubTechnology>> _list;
};

/// The technology point "Clubhouse", whose level is the club's.
inline constexpr std::string_view kClubhousePoint = "Club_Contribute_1";

}  // namespace qel
