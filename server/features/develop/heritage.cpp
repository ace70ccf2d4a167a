// Heritage halls, which players know as Mask Halls.
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "server/core/Mail.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// The goals that were reached: {row of "Activity": server ms at which the mail with its reward ends}
const std::string kTasks = kDevelop + "heritageTasks.";

/// A request about a hall: its handler gets the hall, or the request is refused.
template <class Params>
void handleHall(Server& server, const Ask<Params>& ask,
                int (*handler)(PlayerData&, HeritageHallModel&, const Params&)) {
  server.handle(ask, [handler](PlayerData& player, const Params& asked) -> int {
    HeritageHallModel* hall = player.world().get<HeritageHallList>().getHallById(asked.hallId);
    return hall ? handler(player, *hall, asked) : kBadRequest;
  });
}

std::string hallPath(const HeritageHallModel& hall, std::string_view field) {
  return kDevelop + "inheritanceMuseumData." + hall.getId() + "." + std::string(field);
}

/// Sends the rewards of newly reached goals by mail, where they wait for a week. A goal is a row of "Activity" with a
/// hall and the value that its masks must reach.
void payTasks(PlayerData& player) {
  constexpr std::int64_t kWeek = 7000LL * TimeUtil::kDaySeconds;
  ConfigReader& config = player.world().config();
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const auto& row = config.row<ActivityRow>(id);
    const HeritageHallModel* hall =
        player.world().get<HeritageHallList>().getHallById(row.timeFactor["inheritPoint"].view());
    if (!hall || !player.at(kTasks + id).isNull() || hall->getTotalValue() < row.timeFactor["value"].number()) continue;
    const Value words = Value::map({{"hall", hall->getHallName()}});
    player.set(kTasks + id, player.world().serverMillis() + kWeek);
    sendMail(player, "Mail_Heritage", words, row.activityConfig["reward"]);
  }
}

HallTasks tasks(PlayerData& player) {
  using Status = HeritageTask::Status;
  payTasks(player);
  ConfigReader& config = player.world().config();
  HallTasks all;
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const auto& row = config.row<ActivityRow>(id);
    const HeritageHallModel* hall =
        player.world().get<HeritageHallList>().getHallById(row.timeFactor["inheritPoint"].view());
    if (!hall) continue;
    const std::int64_t end = player.at(kTasks + id).integer();
    const bool waits = waitsInMail(player, row.activityConfig["reward"].view());
    all.tasks.push_back({.activityId = id,
                         .status = end == 0 ? Status::kProgress
                                   : waits  ? Status::kTimed
                                            : Status::kOver,
                         .progress = static_cast<double>(hall->getTotalValue()),
                         .endTime = end,
                         .unlocked = hall->getStatus() == HeritageHallState::kUnLock});
  }
  return all;
}

int openHall(PlayerData& player, HeritageHallModel& hall, const OneHall&) {
  if (hall.getStatus() == HeritageHallState::kUnLock) return kAlreadyDone;
  if (hall.getStatus() == HeritageHallState::kLock) return kLocked;
  player.set(hallPath(hall, "status"), static_cast<int>(HeritageHallState::kUnLock));
  return 0;
}

/// Puts a mask into a slot of a hall. One that the player hasn't activated yet is paid for first.
int placeMask(PlayerData& player, HeritageHallModel& hall, const PlacedMask& asked) {
  const std::string& id = asked.heritageId;
  const HeritageSlotModel* slot = hall.getSlotById(asked.slotId);
  const HeritageHero* mask = slot ? slot->getHeroById(id) : nullptr;
  if (!mask) return kBadRequest;
  if (hall.getStatus() != HeritageHallState::kUnLock || mask->getStatus() == HeritageHeroState::kLock) return kLocked;
  if (slot->getCurHeroId() == id) return kAlreadyDone;
  if (mask->getStatus() == HeritageHeroState::kCanActive) {
    if (const int code = spend(player, mask->getPrice())) return code;
    player.set(hallPath(hall, "heroes." + id + ".status"), static_cast<int>(HeritageHeroState::kActive));
  }
  player.set(hallPath(hall, "slots." + asked.slotId + ".heroId"), id);
  payTasks(player);
  return 0;
}

/// Unlocks or raises the skill of a hall, if its masks are worth enough.
int raiseSkill(PlayerData& player, HeritageHallModel& hall, const OneHall&) {
  const HeritageHallSkill& skill = hall.getSkill();
  if (skill.getLevel() >= skill.getMaxLevel()) return kLevelLimit;
  if (hall.getStatus() != HeritageHallState::kUnLock || hall.getTotalValue() < skill.getNeedValue())
    return kConditionMissing;
  if (const int code = spend(player, skill.getCost())) return code;
  player.set(hallPath(hall, "skill.level"), skill.getLevel() + 1);
  return 0;
}

}  // namespace

void heritage(Server& server) {
  handleHall(server, kUnLockHeritage, openHall);
  for (const auto& ask : {kUnLockHeritageHero, kChangeHeritageHero}) handleHall(server, ask, placeMask);
  for (const auto& ask : {kUnLockHeritageSkill, kUpHeritageSkill}) handleHall(server, ask, raiseSkill);
  for (const auto& ask : {kGetHeritageTask, kGetHeritageMaxTask}) server.handle(ask, tasks);
}

}  // namespace qel::develop
