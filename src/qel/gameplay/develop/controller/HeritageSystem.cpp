#include "qel/gameplay/develop/controller/HeritageSystem.h"

#include <algorithm>

#include "qel/gameplay/develop/service/DevelopService.h"

namespace qel {

using namespace protocol::develop;

std::vector<std::vector<std::string>> HeritageSystem::getPageList() const {
  std::vector<std::vector<std::string>> pages;
  for (const auto& hall : getHeritageHallListOj().getHalls()) {
    const auto page = static_cast<std::size_t>(hall->getConfig()["Page"].integer(1));
    if (pages.size() < page) pages.resize(page);
    pages[page - 1].push_back(hall->getId());
  }
  return pages;
}

bool HeritageSystem::hasRedPointBySlot(std::string_view hallId, std::string_view slotId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(slotId) : nullptr;
  if (!slot || hall->getStatus() != HeritageHallState::kUnLock || !slot->getCurHeroId().empty()) return false;
  return std::any_of(slot->getHeroes().begin(), slot->getHeroes().end(), [&](const auto& mask) {
    return mask->getStatus() == HeritageHeroState::kActive ||
           (mask->getStatus() == HeritageHeroState::kCanActive && world().get<Bag>().covers(mask->getPrice()));
  });
}

bool HeritageSystem::hasActiveSkillRedPoint(std::string_view hallId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  return hall && hall->getSkill().getStatus() == HeritageSkillState::kCanUnLock &&
         world().get<Bag>().covers(hall->getSkill().getCost());
}

bool HeritageSystem::hasHallRedPoint(std::string_view hallId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  if (!hall) return false;
  const auto& slots = hall->getSlotList();
  return hall->getStatus() == HeritageHallState::kCanUnLock || hasActiveSkillRedPoint(hallId) ||
         std::any_of(slots.begin(), slots.end(),
                     [&](const auto& slot) { return hasRedPointBySlot(hallId, slot->getId()); });
}

void HeritageSystem::request(Opcode opcode, Value params, std::function<void()> done) {
  get<DevelopService>().request(opcode, std::move(params), bind([done = std::move(done)](const Value&) {
                                  if (done) done();
                                }));
}

void HeritageSystem::requestUnLockHeritage(const std::string& hallId, std::function<void()> done) {
  request(kUnLockHeritage, Value::map({{"hallId", hallId}}), [this, done = std::move(done)] {
    if (done) done();
    dispatch(EVT_HERITAGENEWOPEN_SUCC);
  });
}

void HeritageSystem::requestChangeHeritageHero(const std::string& hallId, const std::string& slotId,
                                               const std::string& heritageId) {
  const HeritageHallModel* hall = getHallById(hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(slotId) : nullptr;
  const bool first = slot && slot->getCurHeroId().empty();
  request(kChangeHeritageHero, Value::map({{"hallId", hallId}, {"slotId", slotId}, {"heritageId", heritageId}}),
          [=, this] {
            dispatch(first ? EVT_HERITAGEUNLOCKSLOT_SUCC : EVT_HERITAGECHANGESLOT_SUCC, {hallId, slotId});
          });
}

void HeritageSystem::requestUpHeritageSkill(const std::string& hallId) {
  const HeritageHallModel* hall = getHallById(hallId);
  const bool first = hall && hall->getSkill().getLevel() == 0;
  request(kUpHeritageSkill, Value::map({{"hallId", hallId}}), [=, this] {
    dispatch(first ? EVT_HERITAGEUNLOCKSKILL_SUCC : EVT_HERITAGEUPSKILL_SUCC, {hallId, ""});
  });
}

}  // namespace qel
