#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "protocol/activity.h"
#include "protocol/arena.h"
#include "protocol/collection.h"
#include "protocol/mailbox.h"
#include "protocol/monthsign.h"
#include "protocol/shop.h"
#include "protocol/spstage.h"
#include "protocol/task.h"
#include "qel/battle/extensions/ResourceBattle.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/StageHidePoint.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "support/Newcomer.h"

namespace qel {

/// A player who pays nothing and comes twice a day, at noon and in the evening. He claims all rewards, also those of
/// the Arena, where he never fights. He spends everything, tries the next main and elite points, and plays the daily
/// stages. The rest of the stamina goes into sweeping points that give what the team lacks.
class DailyPlayer : public Newcomer {
 public:
  DailyPlayer(ManualClock& clock, ConfigReader& config, const Strings& strings, int seed,
              std::optional<PlayStyle> style = {})
      : Newcomer(clock, config, strings, seed, Spending::Always, std::move(style)) {
    for (const std::string& id : config.getKeysOfTable("StageMap")) {
      const Value& map = config.getRecordById("StageMap", id);
      const bool isGala = map["Type"].view() == StageType::kElite;
      if (!isGala && map["Type"].view() != StageType::kNormal) continue;
      for (const Value& point : map["SubPoint"].items()) (isGala ? _otherPoints : _mainPoints).push_back(point.text());
      if (!map["StageHidePoint"].view().empty()) _otherPoints.push_back(map["StageHidePoint"].text());
    }
  }

  // The day, the player's level and the team's combat at the victory, and how many tries it took.
  struct Won {
    int day = 0, tries = 0, level = 0;
    double combat = 0;
  };
  /// The points won, by id.
  const std::map<std::string, Won>& won() const { return _won; }
  /// How often each reason ended a visit's progress on the main points: the next one needs a higher level, the team was
  /// too weak, or the stamina was gone.
  struct Obstacles {
    int level = 0, strength = 0, stamina = 0;
  };
  const Obstacles& obstacles() const { return _obstacles; }
  /// Days on which no point was won and none became open.
  int emptyDays() const { return _emptyDays; }

  void day() {
    ++_day;
    const std::size_t won = _won.size();
    const std::string pointId = nextPoint();
    const bool wasOpen = isOpen(pointId);
    visit();
    _clock.advance(7 * 3600);
    visit();
    _emptyDays += !pointId.empty() && _won.size() == won && isOpen(pointId) == wasOpen;
    _clock.advance(17 * 3600);
  }

 private:
  // How often a point is tried in one visit.
  static constexpr int kTries = 3;
  // The share of a point's recommended combat that the team must have for a try.
  static constexpr double kLeastCombatShare = 0.9;

  void visit() {
    _lost.clear();
    ask(kRequestPlayerInfo, Value::map());
    claimRewards();
    spendOnAllHeroes();
    playNextPoints();
    playDailyStages();
    claimArenaRewards();
    sweep(StageType::kElite);
    claimRewards();
    spendOnAllHeroes();
    playNextPoints();
    countObstacle();
    sweep(StageType::kNormal);
    claimRewards();
    spendOnAllHeroes();
    playNextPoints();
    buyGoods();
  }

  /// Counts what has ended this visit's progress on the main points. Called before the rest of the stamina is spent.
  void countObstacle() {
    const std::string pointId = nextPoint();
    if (pointId.empty()) return;
    ++(!isOpen(pointId) ? _obstacles.level : _lost.contains(pointId) ? _obstacles.strength : _obstacles.stamina);
  }

  const BaseStagePoint& point(const std::string& id) { return *world().get<Stages>().getPointById(id); }
  std::string nextPoint() {
    for (const std::string& id : _mainPoints)
      if (!point(id).isPass()) return id;
    return "";
  }
  bool isOpen(const std::string& id) {
    return !id.empty() && point(id).getOwner().getOwner().isUnlock() && point(id).canShow() && point(id).isUnlock();
  }
  bool canPay(const BaseStagePoint& point) {
    return world().get<Bag>().count(CurrencyIdKind::kPower) >= point.getCostEnergy();
  }

  void playNextPoints() {
    while (tryPoint(nextPoint())) continue;
    for (const std::string& id : _otherPoints)
      if (!point(id).isPass()) tryPoint(id);
  }
  bool tryPoint(const std::string& id) {
    for (int tries = 0; tries < kTries && isOpen(id) && canPay(point(id)); ++tries) {
      const double combat = CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain);
      if (combat < kLeastCombatShare * point(id).getRecommendCombat()) {
        _lost.insert(id);
        return false;
      }
      Won& entry = _tried[id];
      ++entry.tries;
      entry.day = _day, entry.level = level(), entry.combat = combat;
      if (fight(id).stars == 0) {
        _lost.insert(id);
        continue;
      }
      _won[id] = entry;
      takeBoxes(id);
      spendOnAllHeroes();
      return true;
    }
    return false;
  }

  void takeBoxes(const std::string& id) {
    using namespace protocol::stage;
    const Value where = Value::map({{"pointId", id}});
    for (const int box : {kObtainBoxReward, kRunBox}) succeeds(box, where);
    for (const std::string& present : world().config().getKeysOfTable("StageHeroPresent"))
      succeeds(kGetHeroPresent, Value::map({{"presentId", present}}));
  }

  /// Claims all rewards that are free.
  void claimRewards() {
    using namespace protocol;
    for (const char* book : {"dailyTaskManager", "growTaskManager", "mainTaskManager"}) {
      // A copy, because claiming changes the list.
      const Value tasks = data().at(task::kTaskCenter + book + ".workingTasks");
      for (const auto& [id, state] : tasks.members())
        if (state["taskStatus"].integer() == static_cast<int>(TaskStatus::kFinishNotGet))
          succeeds(task::kTaskReward, Value::map({{"taskId", id}}));
    }
    for (int points = 20; points <= 120; points += 20) succeeds(task::kBoxReward, Value::map({{"type", points}}));
    for (const int points : {400, 700, 1000}) succeeds(task::kWeekBoxReward, Value::map({{"type", points}}));
    for (const std::string& id : world().config().getKeysOfTable("StageMap"))
      for (const Value& box : world().config().getRecordById("StageMap", id)["StarBox"].items())
        succeeds(stage::kObtainStarReward, Value::map({{"mapId", id}, {"stars", box["stars"]}}));
    for (const std::string& id : world().config().getKeysOfTable("StageBadge"))
      succeeds(stage::kGetBadgeReward, Value::map({{"badgeId", id}}));
    succeeds(monthsign::kGetDailyReward, Value::map());
    for (const char* item : {"IM_BoxNew", "IM_BoxSnippetR", "IM_Power20", "IM_Power60"})
      while (succeeds(develop::kUseItem, Value::map({{"itemId", item}, {"amount", 1}, {"index", 1}}))) continue;
    claimActivityRewards();
    Value letters = Value::list();
    const Value box = ask(mailbox::kAllMails, Value::map());
    for (const Value& letter : box["data"]["mails"].items()) letters.push(letter["id"]);
    succeeds(mailbox::kAllMailRewards, Value::map({{"mailIds", letters}}));
  }

  void claimActivityRewards() {
    std::vector<std::string> running;
    for (const BaseActivity* activity : world().get<ActivityList>().getAll()) running.push_back(activity->getId());
    const auto claim = [this](const std::string& id, const char* what, const Value& which) {
      return succeeds(
          protocol::activity::kDoActivity,
          Value::map({{"activityId", id}, {"param", Value::map({{"doActivityType", 101}, {what, which}})}}));
    };
    for (const std::string& id : running) {
      const Value tasks = data().at(protocol::activity::kActivityMap + id + ".taskList");
      for (const auto& [task, state] : tasks.members())
        if (state["taskStatus"].integer() == 1) claim(id, "taskId", task);
    }
    for (int meal = 1; meal <= 2; ++meal) claim("Act_Meals", "index", meal);
    for (int day = 1; day <= 8; ++day) claim("EightDaysCheckIn", "targetDay", day);
  }

  void playDailyStages() {
    using namespace protocol::spstage;
    for (const std::string& stage : world().get<SpStages>().getStageIds())
      for (int tries = 0; tries < 5; ++tries) {
        const SpStages stages(world());
        if (!stages.isStageOpen(stage) || !stages.hasChallengeTimes(stage)) break;
        const std::string id = stages.getMaxDftStage(stage);
        const Value where = Value::map({{"pointId", id}});
        if ((stages.canSweep(id) && succeeds(kSweepSpStage, where)) || succeeds(kQuickChallenge, where)) continue;
        const Value begun = ask(kEnterSpStage, where)["data"];
        if (begun.isNull()) break;
        double seconds = 0;
        play(kFinishSpStage,
             resourceBattle(world(), stages.getPointConfig(id), begun["playerData"], stages.getStageBuff(stage)), begun,
             seconds);
      }
  }

  void claimArenaRewards() {
    succeeds(protocol::arena::kArenaData, Value::map());
    succeeds(protocol::arena::kGetAllOnekeyStronger, Value::map());
    succeeds(protocol::arena::kGetAllScoreReward, Value::map());
  }

  /// What the team lacks for its next steps: the amount by item id, negative where there is more than enough.
  std::map<std::string, std::int64_t> missingItems() {
    std::map<std::string, std::int64_t> all;
    const auto want = [&](const GrowthStep& step) {
      if (step.refusal == 0)
        for (const Amount& cost : step.costs) all[cost.id] += cost.amount;
    };
    const Team team = TeamRules(world()).strongest(TeamType::kMain);
    for (const std::string& id : world().get<HeroList>().getOwnHeroIds()) {
      if (!team.isInTeam(id)) continue;
      const Hero& hero = *world().get<HeroList>().getHeroById(id);
      want(HeroGrowth(world()).qualityStep(hero));
      for (const auto& piece : hero.getEquips()) want(EquipGrowth(world()).qualityStep(*piece));
    }
    for (auto& [id, amount] : all) amount -= world().get<Bag>().count(id);
    return all;
  }

  /// Sweeps points of this kind until the stamina or the tries are used up.
  void sweep(std::string_view kind) {
    for (;;) {
      const auto lacks = missingItems();
      const BaseStagePoint* best = nullptr;
      std::int64_t most = -1;
      for (const std::string& id : world().config().getKeysOfTable("StagePoint")) {
        const BaseStagePoint* candidate = world().get<Stages>().getPointById(id);
        if (!candidate || candidate->getType() != kind || !candidate->canWipeOnce() || !canPay(*candidate)) continue;
        if (const auto* gala = dynamic_cast<const EliteStagePoint*>(candidate); gala && gala->getChallengeTimes() <= 0)
          continue;
        const auto lack = lacks.find(candidate->getMainItemId());
        const std::int64_t need = lack == lacks.end() ? 0 : lack->second;
        if (need >= most) most = need, best = candidate;  // >= because later points pay better
      }
      const Value where = best ? Value::map({{"pointId", best->getId()}, {"wipeTimes", 1}}) : Value();
      if (!best || !succeeds(protocol::stage::kWipeStage, where)) return;
    }
  }

  /// Raises the team first. Items that it can't use go to the other heroes, because one of them may join the team
  /// later.
  void spendOnAllHeroes() {
    using namespace protocol::develop;
    for (const std::string& hero : world().config().getKeysOfTable("HeroBase"))
      if (world().get<Bag>().count("IM_F" + hero) > 0) succeeds(kComposeHero, Value::map({{"itemId", "IM_F" + hero}}));
    spendOnTeam();
    std::vector<std::string> heroes = world().get<HeroList>().getOwnHeroIds();
    for (const std::string& hero : heroes)
      while (succeeds(kNewHeroStarUp, Value::map({{"heroId", hero}}))) continue;
    raiseHeroes(heroes);
    spendOnTeam();
    for (const std::string& hero : heroes) {
      const Value expItem = Value::list({Value::map({{"itemId", "IM_CocoaSP1"}, {"amount", 1}})});
      while (succeeds(kUseSpExpItems, Value::map({{"heroId", hero}, {"items", expItem}}))) continue;
    }
    giveFavouriteFood();
  }

  /// Gives the heroes their favourite food. Each gift makes a hero a little stronger for good.
  void giveFavouriteFood() {
    using namespace protocol::collection;
    for (const std::string& id : world().config().getKeysOfTable("CollectPhase")) {
      const std::string hero = id.substr(id.find('_') + 1, 4);
      if (!world().get<HeroList>().getHeroById(hero)) continue;
      for (const Value& cost : world().config().getRecordById("CollectPhase", id)["Cost"].items())
        while (world().get<Bag>().count(cost["id"].view()) < cost["amount"].integer() &&
               succeeds(kExchangeFood, Value::map({{"id", cost["id"]}, {"way", 1}, {"amount", 1}})))
          continue;
      succeeds(kUnlockFavor, Value::map({{"heroId", hero}, {"phaseId", id}}));
    }
  }

  /// Buys everything that isn't sold for diamonds or stamina. The diamonds are saved for recruiting.
  void buyGoods() {
    for (const std::string& id : world().config().getKeysOfTable("ShopGoods")) {
      const Value& goods = world().config().getRecordById("ShopGoods", id);
      const std::string_view currency = goods["CostType"].view();
      if (currency == CurrencyIdKind::kDiamond || currency == CurrencyIdKind::kPower) continue;
      const Value wish = Value::map(
          {{"shopId", goods["Shop"]}, {"positionId", goods["Position"]}, {"amount", 1}, {"goodsId", goods["Id"]}});
      while (succeeds(protocol::shop::kShopBuy, wish)) continue;
    }
  }

  // The main points, in order.
  std::vector<std::string> _mainPoints;
  // Elite and hidden points.
  std::vector<std::string> _otherPoints;
  std::map<std::string, Won> _won, _tried;
  // The points that were lost in this visit, or not tried because the team was too weak.
  std::set<std::string> _lost;
  Obstacles _obstacles;
  int _day = 0, _emptyDays = 0;
};

}  // namespace qel
