// Mask halls.
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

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
  // Tasks of the halls come with activities of their own; none is running.
  for (const int opcode : {kGetHeritageTask, kGetHeritageMaxTask})
    server.handle(opcode, [](Request) -> Answer { return Value::map({{"tasks", Value::list()}}); });
}

}  // namespace qel::develop
