/*
 * Handles hero souls: which slots and souls can be used, whether a soul can be made in the temple,
 * and the requests that gain, raise, wear, move or reset souls. The temple check turns each cost
 * into a list of single units, takes away those promised to earlier costs and sees whether enough
 * are left. Most requests run through one helper that calls the caller's callback and then sends
 * an event with the soul id. The class also listens for gained souls to bring back dismissed red
 * points.
 */
#include "qel/gameplay/develop/HeroSoulSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::develop;

HeroSoulSystem::HeroSoulSystem(Client& client) : Actor(client) {
  // A new soul brings back the red points that the player has tapped away.
  mapEvent<SoulGained>(EVT_HERO_SOUL_GAINED, [this](const SoulGained&) {
    LocalStorage& storage = this->client().storage();
    // The second key ends in the client's noteId, so that mark is kept apart for each such id,
    // while the first is one for the whole storage.
    for (const std::string& mark :
         {std::string("HeroSoulBag_NewGet_StarClick"), "StrengthenSoulSlotView_onClickBag" + this->client().noteId()})
      // At the login every soul counts as new, and writing to the storage is slow.
      if (storage.boolean(mark)) storage.set(mark, false);
  });
}

HeroSoulSlot* HeroSoulSystem::getSoulSlotById(std::string_view heroId, std::string_view slotId) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero ? hero->getSoulSlotById(slotId) : nullptr;
}

// The pointers still belong to the hero, so do not keep them beyond its slots. An unknown hero
// gives an empty list.
std::vector<HeroSoulSlot*> HeroSoulSystem::getSoulSlotArray(std::string_view heroId) const {
  std::vector<HeroSoulSlot*> slots;
  if (const Hero* hero = world().get<HeroList>().getHeroById(heroId))
    for (const auto& slot : hero->getSoulSlotArray()) slots.push_back(slot.get());
  return slots;
}

// Returns the ids themselves and not a yes or no; an empty list means that no learnable soul of
// this star is there.
std::vector<std::string> HeroSoulSystem::hasHeroSoulListByStar(int star) const {
  return world().get<HeroSoulBag>().getSoulIds(
      [star](const HeroSoulItem& soul) { return soul.canLearn() && soul.getConfig()["Star"].integer() == star; });
}

// Turns candidates into one entry per usable unit, so that callers can simply count entries. A
// soul gives one entry if it exists and its use count is 0, and other types give none.
std::vector<HeroSoulSystem::TempleUnit> HeroSoulSystem::checkSoulTempleNeedCount(
    const std::vector<TempleUnit>& candidates) const {
  // The most entries for one item: more than any recipe takes, and short enough for a list.
  constexpr std::int64_t kMostUnits = 100;
  std::vector<TempleUnit> units;
  for (const TempleUnit& candidate : candidates) {
    const HeroSoulItem* soul = candidate.type == "soul" ? getSoulById(candidate.id) : nullptr;
    if (soul && soul->getUseCount() == 0) units.push_back(candidate);
    if (candidate.type != "item") continue;
    // Whole units only: 25 held at 10 pieces each give 2 entries, and the remaining 5 are ignored.
    // The piece count must not be zero.
    const std::int64_t held = world().get<Bag>().count(candidate.id) / Item(world(), candidate.id).getPieces();
    units.insert(units.end(), static_cast<std::size_t>(std::min(held, kMostUnits)), candidate);
  }
  return units;
}

// A cost either names its candidates in a list or, as SoulStar, accepts anything of one star. For
// the latter, souls bound to a hero condition are left out, and souls come before items, so they
// are used first.
std::vector<HeroSoulSystem::TempleUnit> HeroSoulSystem::templeCandidates(const Value& costField) const {
  if (costField["type"].view() != "SoulStar") return readFields<std::vector<TempleUnit>>(costField["list"]);
  std::vector<TempleUnit> units;
  const int star = costField["Star"].asInt();
  for (const std::string& id : hasHeroSoulListByStar(star))
    if (getSoulById(id)->getHeroCondition().empty()) units.push_back({id, "soul"});
  for (const std::string& id : get<BagSystem>().getHeroSoulNByStar(star)) units.push_back({id, "item"});
  return units;
}

// Removes one matching unit for each one given, so duplicates count: units A, A, B with one A
// given leave A, B. A given id that is not among these units changes nothing.
std::vector<HeroSoulSystem::TempleUnit> HeroSoulSystem::unitsLeftFor(const Value& costField,
                                                                     const std::vector<TempleUnit>& given) const {
  std::vector<TempleUnit> units = checkSoulTempleNeedCount(templeCandidates(costField));
  for (const TempleUnit& gone : given)
    if (const auto same = std::ranges::find(units, gone.id, &TempleUnit::id); same != units.end()) units.erase(same);
  return units;
}

// Goes from cheap checks to costly ones: a soul already owned, one without a config row or a price
// the bag cannot cover ends it before the recipe is read.
bool HeroSoulSystem::canSoulTempleCompare(std::string_view soulId) const {
  if (getSoulById(soulId)) return false;
  const auto* soul = world().config().find<HeroSoulLibRow>(soulId);
  if (!soul) return false;
  const Bag& bag = world().get<Bag>();
  if (!bag.covers(soul->price())) return false;
  std::vector<TempleUnit> given;
  // Plain items are checked against the bag alone and do not enter given; only the other places
  // compete for the same units.
  for (const auto& [place, field] : soul->recipe()) {
    if (field["type"].view() == "Item") {
      if (bag.count(field["ItemId"].view()) < field["amount"].integer()) return false;
      continue;
    }
    const auto units = unitsLeftFor(field, given);
    const auto needed = static_cast<std::size_t>(field["num"].integer(1));
    if (units.size() < needed) return false;
    // Reserves the first units for this place. If two places each need 2 and share the same 3
    // units, the first takes 2, the second sees 1 and the result is false.
    given.insert(given.end(), units.begin(), units.begin() + static_cast<std::ptrdiff_t>(needed));
  }
  return true;
}

// Filled slots count too; hasRedPoint is the one that asks for an empty slot.
bool HeroSoulSystem::hasOpenSlot(std::string_view heroId) const {
  return std::ranges::any_of(getSoulSlotArray(heroId),
                             [](const HeroSoulSlot* slot) { return slot->getStatus() == HeroSoulSlotStatus::kUnLock; });
}

bool HeroSoulSystem::hasRedPoint(std::string_view heroId) const {
  const auto& souls = world().get<HeroSoulBag>().getSoulList();
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  // A soul this hero already wears is no news, but one worn by another hero can still count if
  // canPut allows it.
  const auto free = [&](const auto& one) {
    const HeroSoulItem& soul = *one.second;
    const auto wearers = soul.getUseHeros();
    return soul.canPut() && hero && soul.mayWear(*hero) && std::ranges::find(wearers, heroId) == wearers.end();
  };
  const auto slots = getSoulSlotArray(heroId);
  // Needs both an empty unlocked slot and a soul to put in it. The slots are tested first, so the
  // bag is not searched when all are filled.
  return std::ranges::any_of(slots,
                             [](const HeroSoulSlot* slot) {
                               return slot->getStatus() == HeroSoulSlotStatus::kUnLock && slot->getSoulId().empty();
                             }) &&
         std::ranges::any_of(souls, free);
}

// The callback runs before the event. Rewards are read only for asks whose reply type is Given;
// this is settled at compile time because other replies need not have a rewards member, and their
// events carry an empty reward.
template <class Params, class Reply>
void HeroSoulSystem::request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                             const std::string& soulId, const Event<SoulChanged>& event, std::function<void()> done) {
  get<DevelopService>().ask(ask, params, bind([=, this, done = std::move(done)](const Reply& reply) {
                              if (done) done();
                              SoulChanged changed{soulId, {}};
                              if constexpr (std::is_same_v<Reply, Given>) changed.reward = reply.rewards.read();
                              dispatch(event, changed);
                            }));
}

// Sends one request for each unlocked slot whose fixed soul the player does not hold yet. No
// callback is passed, so no event is sent from here when the answers come.
void HeroSoulSystem::requestOwnSouls(const std::string& heroId) {
  for (const HeroSoulSlot* slot : getSoulSlotArray(heroId))
    if (slot->getStatus() == HeroSoulSlotStatus::kUnLock && !slot->getFixedSoulId().empty() &&
        !getSoulById(slot->getFixedSoulId()))
      get<DevelopService>().ask(kAwakenHeroSoulSlot, {heroId, slot->getId()});
}
void HeroSoulSystem::requesGetHeroSoul(const std::string& soulId, std::function<void()> done) {
  request(kGetHeroSoul, {soulId}, soulId, EVT_GETHEROSOUL_SUCC, std::move(done));
}
void HeroSoulSystem::requesUpHeroSoul(const std::string& soulId, std::function<void()> done) {
  // Hero and slot go out empty, as the soul is raised by its id alone.
  request(kUpHeroSoul, {.soulId = soulId, .heroId = {}, .slotId = {}}, soulId, EVT_UPHEROSOUL_SUCC, std::move(done));
}
void HeroSoulSystem::requesPutHeroSoul(const std::string& heroId, const std::string& slotId,
                                       const std::string& soulId) {
  // Sends two events for one answer: the put event comes from the callback and so reaches
  // listeners before the link event.
  request(kPutHeroSoul, {heroId, slotId, soulId}, soulId, EVT_LINKHEROSOUL_SUCC, [this, soulId] {
    dispatch(EVT_PUTHEROSOUL_SUCC, {soulId, {}});
  });
}
void HeroSoulSystem::requesDownHeroSoul(const std::string& heroId, const std::string& slotId, const std::string& soulId,
                                        std::function<void()> done) {
  request(kDownHeroSoul, {heroId, slotId, soulId}, soulId, EVT_DOWNHEROSOUL_SUCC, std::move(done));
}
// Moves a soul from one hero's slot to another's in a single request, so callers need not wait for
// a separate take-down to be answered.
void HeroSoulSystem::requesDownAndPutHeroSoul(const std::string& fromHeroId, const std::string& fromSlotId,
                                              const std::string& heroId, const std::string& slotId,
                                              const std::string& soulId, std::function<void()> done) {
  request(kDownAndPutHeroSoul, {fromHeroId, fromSlotId, heroId, slotId, soulId}, soulId, EVT_DOWNPUTHEROSOUL_SUCC,
          std::move(done));
}
// The costs are sent as given, with no call to canSoulTempleCompare, so the caller chooses the
// units and checks them beforehand.
void HeroSoulSystem::requestHeroSoulCompare(const std::string& soulId,
                                            const std::map<std::string, std::vector<std::string>>& costs,
                                            std::function<void()> done) {
  request(kHeroSoulCompare, {soulId, costs}, soulId, EVT_HEROSOULCOMPARE_SUCC, std::move(done));
}
// Free and paid rebirth differ only in the ask that is sent; listeners get the same event for
// both.
void HeroSoulSystem::requestSoulRebirth(const std::string& soulId, bool paid) {
  request(paid ? kSoulCostRebirth : kSoulFreeRebirth, {soulId}, soulId, EVT_SOULREBIRTH_SUCC);
}

}  // namespace qel
