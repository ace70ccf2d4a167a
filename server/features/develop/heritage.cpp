// Mask halls.
#include "config/ConfigReader.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "server/core/Mail.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

const std::string kTasks = kDevelop + "heritageTasks.";  // {row of "Activity": server ms until when its letter waits}

void handleHall(Server& server, int opcode, std::function<Answer(Request, HeritageHallModel&)> handler) {
  server.handle(opcode, [handler = std::move(handler)](Request request) {
    HeritageHallModel* hall =
        request.player.world().get<HeritageHallList>().getHallById(request.params["hallId"].text());
    return hall ? handler(request, *hall) : Answer::refuse(kBadRequest);
  });
}

std::string hallPath(const HeritageHallModel& hall, std::string_view field) {
  return kDevelop + "inheritanceMuseumData." + hall.getId() + "." + std::string(field);
}

/// Goals of the halls are rows of "Activity" with a hall and what its masks have to be worth. Reaching one pays by
/// letter, which waits for a week.
void payTasks(PlayerData& player) {
  constexpr std::int64_t kWeek = 7 * 86'400'000;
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

Answer tasks(Request request) {
  PlayerData& player = request.player;
  payTasks(player);
  ConfigReader& config = player.world().config();
  Value tasks = Value::list();
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const Value& goal = config.row<ActivityRow>(id).timeFactor;
    const HeritageHallModel* hall = player.world().get<HeritageHallList>().getHallById(goal["inheritPoint"].view());
    if (!hall) continue;
    const std::int64_t end = player.at(kTasks + id).integer();
    const bool waits = end > player.world().serverMillis();
    tasks.push(Value::map({{"activityId", id},
                           {"status", end == 0 ? 0
                                      : waits  ? 1
                                               : 2},
                           {"progress", hall->getTotalValue()},
                           {"endTime", end},
                           {"unlocked", hall->getStatus() == HeritageHallState::kUnLock}}));
  }
  return Value::map({{"tasks", tasks}});
}

Answer openHall(Request request, HeritageHallModel& hall) {
  if (hall.getStatus() == HeritageHallState::kUnLock) return Answer::refuse(kAlreadyDone);
  if (hall.getStatus() == HeritageHallState::kLock) return Answer::refuse(kLocked);
  request.player.set(hallPath(hall, "status"), static_cast<int>(HeritageHallState::kUnLock));
  return {};
}

/// {hallId, slotId, heritageId}: hangs a mask up; a new one is paid for first.
Answer hang(Request request, HeritageHallModel& hall) {
  const HeritageSlotModel* slot = hall.getSlotById(request.params["slotId"].text());
  const std::string id = request.params["heritageId"].text();
  const HeritageHero* mask = slot ? slot->getHeroById(id) : nullptr;
  if (!mask) return Answer::refuse(kBadRequest);
  if (hall.getStatus() != HeritageHallState::kUnLock || mask->getStatus() == HeritageHeroState::kLock)
    return Answer::refuse(kLocked);
  if (slot->getCurHeroId() == id) return Answer::refuse(kAlreadyDone);
  const std::string slotId = slot->getId();
  if (mask->getStatus() == HeritageHeroState::kCanActive) {
    if (const int code = spend(request.player, mask->getPrice())) return Answer::refuse(code);
    request.player.set(hallPath(hall, "heroes." + id + ".status"), static_cast<int>(HeritageHeroState::kActive));
  }
  request.player.set(hallPath(hall, "slots." + slotId + ".heroId"), id);
  payTasks(request.player);
  return {};
}

/// The dance of a hall: unlocked and raised by the worth of its masks.
Answer raiseSkill(Request request, HeritageHallModel& hall) {
  const HeritageHallSkill& skill = hall.getSkill();
  if (skill.getLevel() >= skill.getMaxLevel()) return Answer::refuse(kLevelLimit);
  if (hall.getStatus() != HeritageHallState::kUnLock || hall.getTotalValue() < skill.getNeedValue())
    return Answer::refuse(kConditionMissing);
  if (const int code = spend(request.player, skill.getCost())) return Answer::refuse(code);
  request.player.set(hallPath(hall, "skill.level"), skill.getLevel() + 1);
  return {};
}

}  // namespace

void heritage(Server& server) {
  handleHall(server, kUnLockHeritage, openHall);
  for (const int opcode : {kUnLockHeritageHero, kChangeHeritageHero}) handleHall(server, opcode, hang);
  for (const int opcode : {kUnLockHeritageSkill, kUpHeritageSkill}) handleHall(server, opcode, raiseSkill);
  for (const int opcode : {kGetHeritageTask, kGetHeritageMaxTask}) server.handle(opcode, tasks);
}

}  // namespace qel::develop
