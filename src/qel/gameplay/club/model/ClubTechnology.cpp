/*
 * Models a club's technology as a tree: the list owns branches, each branch owns its points, and
 * each point holds its level and exp. Structure and numbers come from config; only the progress
 * comes from outside, passed down from the list through the branches to the points. Limits and the
 * club's level are computed from the points' present levels at each call, except eliteLimit, which
 * a branch writes into the owner's ClubInfo when it synchronizes. Rebuilding the list destroys the
 * old tree, so pointers to branches or points must not be kept across cleanUp or synchronize.
 */
#include "qel/gameplay/club/model/ClubTechnology.h"

#include <algorithm>

#include "common/AmountText.h"
#include "common/Fields.h"
#include "common/Number.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/World.h"
#include "qel/gameplay/club/model/ClubInfo.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

ClubDonation::ClubDonation(ConfigReader& config, std::string_view donation) : id(donation) {
  const auto row = config.row<"ClubDonation">(donation);
  memberLimit = row["MemberLimit"].asInt();
  boardIcon = row["BoardIcon"].text();
  reward = row["Reward"].text();
  type = row["Type"].text();
  clubExp = row["ClubExp"].integer();
  demand = row["Demand"].integer();
  // The reward may hold several entries of club currency, so they are added up. Other goods in it
  // are not counted here.
  for (const Reward& entry : config.row<RewardRow>(reward).content.read())
    if (entry.code == CurrencyIdKind::kClub) currencyNum += entry.amount;
}

// --- a point

ClubTechPoint::ClubTechPoint(World& world, std::string pointId, ClubTechProgress progress)
    : _world(world),
      _id(std::move(pointId)),
      _config(world.config().row<"ClubTechnologyPoint">(_id)),
      _progress(progress) {}

// Replaces the progress as a whole; nothing of the old level and exp is kept.
void ClubTechPoint::synchronize(const Value& data) { _progress = readFields<ClubTechProgress>(data); }

int ClubTechPoint::getMaxLevel() const { return _config["MaxLevel"].asInt(1); }

// Entry n of "Exp" leads from level n to n + 1, and the last entry serves all higher levels. With
// [100, 300], level 1 needs 100, and levels 2 and 3 need 300. An empty list or a level below 1
// gives 0.
std::int64_t ClubTechPoint::getUpgradeExp(int level) const {
  const Value& steps = _config["Exp"];
  const int step = std::min(level, static_cast<int>(steps.size()));
  return step > 0 ? steps.at(static_cast<std::size_t>(step) - 1).integer() : 0;
}

// Adds up the steps still ahead, less the exp already gained. With steps [100, 300], a top level
// of 3 and 40 exp at level 1, that is 100 + 300 - 40 = 360. At the top level no step is left, and
// the result is 0.
std::int64_t ClubTechPoint::getExpToTop() const {
  std::int64_t exp = -getExp();
  for (int level = getLevel(); level < getMaxLevel(); ++level) exp += getUpgradeExp(level);
  return std::max<std::int64_t>(exp, 0);
}

int ClubTechPoint::getDonationsNeeded(const ClubDonation& way, int left) const {
  const std::int64_t one = std::max<std::int64_t>(way.clubExp, 1);
  // Rounds up, since a last donation that is only partly needed must still be made: 360 exp at 50
  // each take (360 + 49) / 50 = 8 donations. `one` is at least 1, to avoid a division by zero.
  return static_cast<int>(std::min<std::int64_t>(left, (getExpToTop() + one - 1) / one));
}

std::int64_t ClubTechPoint::getExpOf(const ClubDonation& way, int times) const {
  // Exp beyond the top level is cut off: 8 donations of 50 count as 360, not 400, if only 360 are
  // missing.
  return std::min(way.clubExp * times, getExpToTop());
}

float ClubTechPoint::getPercent() const {
  return isTop() ? 100
                 : 100 * static_cast<float>(getExp()) / static_cast<float>(std::max<std::int64_t>(getUpgradeExp(), 1));
}

std::string ClubTechPoint::getIcon() const { return _config["Icon"].text(); }
std::string ClubTechPoint::getName() const { return _world.strings().get(_config["Name"].view()); }

std::string ClubTechPoint::getDesc(int level) const {
  // The n-th placeholder of the text shows the n-th base value plus the point's effect.
  std::size_t place = 0;
  const Value &bases = _config["DescParameter"], &parameters = _config["Parameter"];
  const auto valueOf = [&](std::string_view name) -> Value {
    // Each call moves on to the next base value, so DescParameter must have the same order as the
    // placeholders in the text.
    const Value& base = bases.at(place++);
    std::string path = base["BaseValue"].text();
    // The path is looked up inside the config row found below, where the prefix has no place.
    if (path.starts_with("Config.")) path.erase(0, 7);
    const Value& row = _world.config().getRecordById(base["ConfigName"].view(), base["ConfigId"].view());
    // Some effects have a value for each kind of goods. The text shows the first one.
    const Value levels = parameters[name].isMap() ? parameters[name].members().first->value : parameters[name];
    const double sum = tree::at(row, path).number() + levels.at(static_cast<std::size_t>(level) - 1).number();
    // Tested before the change to percent, so large sums take the short form and lose their
    // fraction.
    if (sum >= 1000) return amountText(static_cast<std::int64_t>(sum));
    // scoreBuff is a share, shown in percent.
    return numberText(name == "scoreBuff" ? sum * 100 : sum);
  };
  return TextTemplate(_world.strings().find(_config["Desc"].view()).value_or("")).stringify(valueOf);
}

// A point without its own list of donations uses the one under "default".
const Value& ClubTechPoint::donationIds() const {
  const Value& lists = _world.config().constant("Club_DonationList");
  return lists.has(_id) ? lists[_id] : lists["default"];
}

std::vector<ClubDonation> ClubTechPoint::getDonationList() const {
  std::vector<ClubDonation> donations;
  for (const Value& id : donationIds().items()) donations.emplace_back(_world.config(), id.view());
  return donations;
}

// Takes the first donation in the list without comparing prices, so the config must put the
// cheapest one first.
std::int64_t ClubTechPoint::getCoinExp() const {
  return _world.config().row<"ClubDonation">(donationIds().at(0).view())["ClubExp"].integer();
}

double ClubTechPoint::getTechPointParameter(std::string_view name, int level) const {
  // The lists start with the value for level 1. The test also keeps level 0 from turning into a
  // huge unsigned index.
  return level < 1 ? 0 : tree::at(_config["Parameter"], name).at(static_cast<std::size_t>(level) - 1).number();
}

int ClubTechPoint::addExp(std::int64_t exp) {
  const int before = getLevel();
  _progress.exp += exp;
  // One donation can bring several levels. With steps [100, 300], a top level of 3 and 40 exp at
  // level 1, adding 100 leads to level 2 with 40 exp and returns 1; adding 500 instead leads to
  // level 3 and returns 2.
  while (!isTop() && _progress.exp >= getUpgradeExp()) {
    // Must come before the level rises, because getUpgradeExp reads the present level.
    _progress.exp -= getUpgradeExp();
    ++_progress.level;
  }
  // What is left over at the top level is lost, not stored.
  if (isTop()) _progress.exp = 0;
  return getLevel() - before;
}

// --- a branch

ClubTechnology::ClubTechnology(World& world, std::string id, ClubInfo* owner)
    : _world(world), _id(std::move(id)), _config(world.config().row<"ClubTechnology">(_id)), _owner(owner) {
  for (const Value& point : _config["TechPoint"].items())
    _techPoints.push_back(std::make_unique<ClubTechPoint>(world, point.text()));
}

std::string ClubTechnology::getName() const { return _world.strings().get(_config["Name"].view()); }
std::string ClubTechnology::getSystemDesc() const { return _world.strings().get(_config["SystemDesc"].view()); }

ClubTechPoint* ClubTechnology::getPointById(std::string_view id) const {
  const auto found = std::ranges::find_if(_techPoints, [&](const auto& point) { return point->getId() == id; });
  return found == _techPoints.end() ? nullptr : found->get();
}

void ClubTechnology::synchronize(const Value& data) {
  // Ids that config doesn't have in this branch are skipped. Points that `data` lacks keep their
  // progress here; it is the list that resets them.
  for (const auto& [id, point] : data["points"].members())
    if (ClubTechPoint* known = getPointById(id)) known->synchronize(point);
  // Must follow the loop, so that the elite limit is computed from the new levels.
  updateClubNum();
}

void ClubTechnology::updateClubNum() {
  const ClubTechPoint* eliteNumber = getPointById("Club_Contribute_EliteNumber");
  // Only the branch that has this point writes the limit; for the others, or without an owner,
  // nothing happens.
  if (!eliteNumber || !_owner) return;
  _owner->eliteLimit = static_cast<int>(_world.config().constant("Club_ElitNumber").integer() +
                                        static_cast<std::int64_t>(eliteNumber->getTechPointParameter("eliteNumber")));
}

// --- all branches

ClubTechnologyList::ClubTechnologyList(World& world, ClubInfo* owner) : _world(world), _owner(owner) { cleanUp(); }

void ClubTechnologyList::cleanUp() {
  _list.clear();
  for (const std::string& id : _world.config().getKeysOfTable("ClubTechnology"))
    _list.push_back(std::make_unique<ClubTechnology>(_world, id, _owner));
  // Branches with equal Order stay as the config table lists them.
  std::ranges::stable_sort(_list, [](const auto& a, const auto& b) { return a->getOrder() < b->getOrder(); });
}

void ClubTechnologyList::synchronize(const Value& data) {
  // Starts from a fresh tree, so that branches and points missing from `data` don't keep old
  // progress.
  cleanUp();
  for (const auto& [id, branch] : data.members())
    if (ClubTechnology* known = getTechById(id)) known->synchronize(branch);
}

ClubTechnology* ClubTechnologyList::getTechById(std::string_view id) const {
  const auto found = std::ranges::find_if(_list, [&](const auto& tech) { return tech->getId() == id; });
  return found == _list.end() ? nullptr : found->get();
}

ClubTechPoint* ClubTechnologyList::getPointById(std::string_view id) const {
  const ClubTechnology* tech = getTechOfPoint(id);
  return tech ? tech->getPointById(id) : nullptr;
}

ClubTechnology* ClubTechnologyList::getTechOfPoint(std::string_view pointId) const {
  for (const auto& tech : _list)
    if (tech->getPointById(pointId)) return tech.get();
  return nullptr;
}

Value ClubTechnologyList::progress() const {
  Value branches = Value::map();
  for (const auto& tech : _list) {
    Value points = Value::map();
    for (const auto& point : tech->getTechPoints()) points.set(point->getId(), writeFields(point->getProgress()));
    branches.set(tech->getId(), Value::map({{"points", points}}));
  }
  return branches;
}

ClubTechPoint* ClubTechnologyList::getCheapestPoint() const {
  const auto gifts = [](const ClubTechPoint& point) {
    // Rounded down, so this serves to compare points, not to count donations: 60 missing exp at 50
    // each gives 1, though two are needed.
    return (point.getUpgradeExp() - point.getExp()) / std::max<std::int64_t>(point.getCoinExp(), 1);
  };
  ClubTechPoint* cheapest = nullptr;
  for (const auto& tech : _list)
    for (const auto& point : tech->getTechPoints())
      if (getClubLevel() >= tech->getUnlockLevel(*point) && point->getId() != kClubhousePoint && !point->isTop() &&
          (!cheapest || gifts(*point) < gifts(*cheapest)))
        cheapest = point.get();
  return cheapest;
}

// Relies on getTechPointParameter giving 0 for points without this effect, so no point needs to be
// left out.
double ClubTechnologyList::getSum(std::string_view parameter) const {
  double sum = 0;
  for (const auto& tech : _list)
    for (const auto& point : tech->getTechPoints()) sum += point->getTechPointParameter(parameter);
  return sum;
}

int ClubTechnologyList::getClubLevel() const {
  const ClubTechPoint* house = getPointById(kClubhousePoint);
  // Level 1 is the fallback when config has no clubhouse, so that content unlocked at level 1
  // stays open.
  return house ? house->getLevel() : 1;
}
int ClubTechnologyList::getMemberLimit() const {
  // The fraction is dropped only after adding: 20 + 1.5 + 1.5 gives 23.
  return static_cast<int>(_world.config().constant("Club_MemberNumber").number() + getSum("clubNumber"));
}
int ClubTechnologyList::getEliteLimit() const {
  return static_cast<int>(_world.config().constant("Club_ElitNumber").number() + getSum("eliteNumber"));
}
std::int64_t ClubTechnologyList::getDailyExpLimit() const {
  return static_cast<std::int64_t>(_world.config().constant("Club_DailyExpLimit").number() + getSum("dailyDonation"));
}

}  // namespace qel
