/*
 * Gives the mask hall screens their pages, texts and red points, and sends the requests that open
 * halls, hang masks and raise hall skills. Red points build up from slot to hall to the whole
 * system, each level asking the one below and stopping at the first hit. They combine the status
 * held in the hall models with what the bag can pay. After an answer, the requests tell the
 * screens through events or a callback.
 */
#include "qel/gameplay/develop/HeritageSystem.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/base/Then.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/HeroSystem.h"

namespace qel {

using namespace protocol::develop;

// Groups the halls in list order, three to a page, and gives each page the id of its first hall.
// Seven halls make pages of 3, 3 and 1; no halls make no page.
std::vector<HeritagePage> HeritageSystem::getPageList() const {
  constexpr std::size_t kHallsOnPage = 3;
  std::vector<HeritagePage> pages;
  for (const auto& hall : getHeritageHallListOj().getHalls()) {
    // The empty test must come first, since back() on an empty vector is undefined.
    if (pages.empty() || pages.back().hallList.size() == kHallsOnPage) pages.push_back({{}, hall->getId()});
    pages.back().hallList.push_back(hall->getId());
  }
  return pages;
}

std::string HeritageSystem::getFlagName(std::string_view heritageFlag) const {
  return text("HeritageFlag_" + std::string(heritageFlag));
}

std::string HeritageSystem::getBonusDesc(const HeritageBonusModel& bonus) const {
  const auto config = bonus.getConfig();
  // Levels start at 1 and list positions at 0, and a bonus not yet gained shows the first step:
  // levels 0 and 1 both read entry 0, level 3 reads entry 2. Condition and Rate must both have an
  // entry for every level.
  const auto step = static_cast<std::size_t>(std::max(1, bonus.getLevel()) - 1);
  const Value& condition = config["Condition"].at(step);
  const std::string quality = get<HeroSystem>().getQualityName(condition["Quality"].asInt());
  // The first of Num, Star and the quality name that the condition offers fills the placeholder.
  // The rate is turned into a percentage, so 0.15 is shown as 15.
  const Value need = condition.has("Num") ? condition["Num"] : condition.has("Star") ? condition["Star"] : quality;
  return text((bonus.getLevel() > 0 ? config["ConditionDesc"] : config["UnlockDesc"]).text(),
              Value::map({{"hero", get<HeroSystem>().getHeroName(condition["Hero"].view()).name},
                          {"need", need},
                          {"rate", numberText(config["Rate"].at(step).number() * 100)}}));
}

// Only an empty slot in an unlocked hall can ask for attention, so a better mask for a filled slot
// raises no point. A mask counts when it is already active, or when it can be activated and the
// bag covers its price.
bool HeritageSystem::hasRedPointBySlot(std::string_view hallId, std::string_view slotId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(slotId) : nullptr;
  if (!slot || hall->getStatus() != HeritageHallState::kUnLock || !slot->getCurHeroId().empty()) return false;
  return std::ranges::any_of(slot->getHeroes(), [&](const auto& mask) {
    return mask->getStatus() == HeritageHeroState::kActive ||
           (mask->getStatus() == HeritageHeroState::kCanActive && world().get<Bag>().covers(mask->getPrice()));
  });
}

// Has the same hall and slot conditions as the red point but ignores the masks, so the tag also
// shows when there is nothing to hang.
bool HeritageSystem::hasNewOpenTagBySlot(std::string_view hallId, std::string_view slotId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(slotId) : nullptr;
  return slot && hall->getStatus() == HeritageHallState::kUnLock && slot->getCurHeroId().empty();
}

bool HeritageSystem::hasActiveSkillRedPoint(std::string_view hallId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  return hall && hall->getSkill().getStatus() == HeritageSkillState::kCanUnLock &&
         world().get<Bag>().covers(hall->getSkill().getCost());
}

// Any one of three reasons is enough: the hall can be unlocked, its skill can be unlocked and paid
// for, or one of its slots has a point.
bool HeritageSystem::hasHallRedPoint(std::string_view hallId) const {
  const HeritageHallModel* hall = getHallById(hallId);
  if (!hall) return false;
  const auto& slots = hall->getSlotList();
  return hall->getStatus() == HeritageHallState::kCanUnLock || hasActiveSkillRedPoint(hallId) ||
         std::ranges::any_of(slots, [&](const auto& slot) { return hasRedPointBySlot(hallId, slot->getId()); });
}

bool HeritageSystem::hasRedPoint() const {
  const auto& halls = getHeritageHallListOj().getHalls();
  return std::ranges::any_of(halls, [this](const auto& hall) { return hasHallRedPoint(hall->getId()); });
}

// Here done runs before the event, so whatever the caller changes in it is in place when listeners
// react.
void HeritageSystem::requestUnLockHeritage(const std::string& hallId, std::function<void()> done) {
  get<DevelopService>().ask(kUnLockHeritage, {hallId}, bind([this, done = std::move(done)](const Nothing&) {
                              if (done) done();
                              dispatch(EVT_HERITAGENEWOPEN_SUCC);
                            }));
}

void HeritageSystem::requestChangeHeritageHero(const std::string& hallId, const std::string& slotId,
                                               const std::string& heritageId) {
  const HeritageHallModel* hall = getHallById(hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(slotId) : nullptr;
  // Read before the request and carried into the callback, so the choice of event rests on the
  // slot as it was at the call and not at the answer. An unknown hall or slot counts as a change,
  // not as a first mask.
  const bool first = slot && slot->getCurHeroId().empty();
  get<DevelopService>().ask(
      kChangeHeritageHero, {hallId, slotId, heritageId}, bind([=, this](const Nothing&) {
        dispatch(first ? EVT_HERITAGEUNLOCKSLOT_SUCC : EVT_HERITAGECHANGESLOT_SUCC, {hallId, slotId});
        if (first) dispatch(EVT_HERITAGENEWOPEN_SUCC);
      }));
}

void HeritageSystem::requestUpHeritageSkill(const std::string& hallId) {
  const HeritageHallModel* hall = getHallById(hallId);
  // Level 0 at the time of the call means that this request unlocks the skill; from level 1 on it
  // is an upgrade.
  const bool first = hall && hall->getSkill().getLevel() == 0;
  get<DevelopService>().ask(kUpHeritageSkill, {hallId}, bind([=, this](const Nothing&) {
                              dispatch(first ? EVT_HERITAGEUNLOCKSKILL_SUCC : EVT_HERITAGEUPSKILL_SUCC, {hallId, ""});
                            }));
}

// One activity row whose timeFactor has inheritPoint is enough; the answer comes from the config
// table without a request.
bool HeritageSystem::isActivityOpen() const {
  ConfigReader& config = world().config();
  const auto& activities = config.getKeysOfTable("Activity");
  return std::ranges::any_of(
      activities, [&](const std::string& id) { return config.row<ActivityRow>(id).timeFactor.has("inheritPoint"); });
}

// The callback must be set: unlike in requestUnLockHeritage, it is called without a test.
void HeritageSystem::requestGetHeritageTask(std::function<void(const std::vector<HeritageTask>&)> done) {
  get<DevelopService>().ask(kGetHeritageTask, {},
                            bind([done = std::move(done)](const HallTasks& all) { done(all.tasks); }));
}

}  // namespace qel
