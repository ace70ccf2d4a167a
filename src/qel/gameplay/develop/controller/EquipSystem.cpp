/*
 * Answers whether a hero's equipment deserves a red point and sends the requests that improve it.
 * The checks look up the hero and the piece, ask SystemKeeper whether the feature is unlocked, and
 * let EquipGrowth judge the step against the bag. The requests share two helpers: one for plain
 * requests, and one that lets a single growth step run at a time. Both announce success with an
 * event naming the hero and the piece.
 */
#include "qel/gameplay/develop/EquipSystem.h"

#include <algorithm>

#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

using namespace protocol::develop;

// Null stands for an unknown hero as well as for a piece the hero does not have, so callers need
// only one check.
HeroEquip* EquipSystem::getEquipByPos(std::string_view heroId, int position) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero ? hero->getEquipByPos(position) : nullptr;
}

HeroEquip* EquipSystem::getEquipById(std::string_view heroId, std::string_view equipId) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero ? hero->getEquipById(equipId) : nullptr;
}

// One affordable step, level or quality, is enough. A missing piece or a locked Hero_Equip gives
// false before any growth is worked out.
bool EquipSystem::hasLevelUpTip(std::string_view heroId, std::string_view equipId) const {
  const HeroEquip* equip = getEquipById(heroId, equipId);
  if (!equip || !SystemKeeper(world()).isUnlock("Hero_Equip")) return false;
  const EquipGrowth growth(world());
  const Bag& bag = world().get<Bag>();
  return growth.levelStep(*equip).possible(bag) || growth.qualityStep(*equip).possible(bag);
}

// Depends on the Hero_Relation unlock, not on Hero_Equip, so evolving can raise a point while
// levelling is still locked.
bool EquipSystem::hasSingleEquipRedPointByEvolve(std::string_view heroId, std::string_view equipId) const {
  const HeroEquip* equip = getEquipById(heroId, equipId);
  return equip && SystemKeeper(world()).isUnlock("Hero_Relation") &&
         EquipGrowth(world()).evolveStep(*equip).possible(world().get<Bag>());
}

// Joins two reasons with separate unlocks: an evolve step that can be paid under Hero_Relation, or
// a star recommended under Hero_Equip.
bool EquipSystem::hasSingleEquipRedPointByHeroId(std::string_view heroId, std::string_view equipId) const {
  const HeroEquip* equip = getEquipById(heroId, equipId);
  return hasSingleEquipRedPointByEvolve(heroId, equipId) ||
         (equip && SystemKeeper(world()).isUnlock("Hero_Equip") && EquipGrowth(world()).recommendsStar(*equip));
}

// Stops at the first piece with any reason for a point; an unknown hero or one without equipment
// gives false.
bool EquipSystem::hasRedPoint(std::string_view heroId) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero && std::ranges::any_of(hero->getEquips(), [&](const auto& equip) {
           return hasLevelUpTip(heroId, equip->getId()) || hasSingleEquipRedPointByHeroId(heroId, equip->getId());
         });
}

// The type_identity_t keeps piece out of template deduction, so Params follows from ask alone and
// callers can pass a braced list. On the answer the event goes out first and done runs after it.
template <class Params>
void EquipSystem::request(const Ask<Params>& ask, const std::type_identity_t<Params>& piece,
                          const Event<EquipChanged>& event, std::function<void()> done) {
  const EquipChanged change{piece.heroId, piece.equipId};
  get<DevelopService>().ask(ask, piece, bind([=, this, done = std::move(done)](const Nothing&) {
                              dispatch(event, change);
                              if (done) done();
                            }));
}

// Used for steps that a player may tap quickly in a row. Both callbacks must clear _stepping, or
// one failed request would block every later step.
void EquipSystem::requestStep(const Ask<OnePiece>& ask, const OnePiece& piece, const Event<EquipChanged>& event) {
  // Tests and sets the flag in one go. The flag is shared by level, quality and star steps of all
  // pieces, so a star request made while a level request is waiting is dropped without an event.
  if (std::exchange(_stepping, true)) return;
  get<DevelopService>().ask(ask, piece, bind([=, this](const Nothing&) {
                              // Cleared before the event, so that a listener can start the next
                              // step from its handler.
                              _stepping = false;
                              dispatch(event, {piece.heroId, piece.equipId});
                            }),
                            bind([this] { _stepping = false; }), Service::Waiting::Late);
}

void EquipSystem::requestUpEquipLevel(const std::string& heroId, const std::string& equipId) {
  requestStep(kUpEquipLevel, {heroId, equipId}, EVT_EQUIP_UPLEVEL_SUCC);
}
void EquipSystem::requestOnceUpEquipLevel(const std::string& heroId, const std::string& equipId,
                                          const std::string& first) {
  // An empty equipId is sent as an absent one, while the event below still carries the empty
  // string; listeners must be ready for it.
  const auto piece = equipId.empty() ? std::nullopt : std::optional(equipId);
  get<DevelopService>().ask(kOnceUpEquipLevel, {heroId, piece, first}, bind([=, this](const Nothing&) {
                              dispatch(EVT_EQUIP_UPLEVEL_SUCC, {heroId, equipId});
                            }));
}
void EquipSystem::requestUpEquipQuality(const std::string& heroId, const std::string& equipId, bool withDiamonds) {
  requestStep(withDiamonds ? kUpEquipQualityByDiamond : kUpEquipQuality, {heroId, equipId}, EVT_EQUIP_UPQUALITY_SUCC);
}
void EquipSystem::requestUpEquipStar(const std::string& heroId, const std::string& equipId) {
  requestStep(kUpEquipStar, {heroId, equipId}, EVT_EQUIP_UPSTAR_SUCC);
}
void EquipSystem::requestFadteEquipStar(const std::string& heroId, const std::string& equipId) {
  // Runs through done, so listeners hear of the evolved piece before they hear of the hero's
  // relation.
  request(kAwakenEquip, {heroId, equipId}, EVT_EQUIP_UPEVOLVE_SUCC,
          [=, this] { dispatch(EVT_HERORELATION_LEVELUP_SUCC, {heroId}); });
}

// Refining, raising its limit, saving either result and clearing the limit all end in the same
// event, so a listener cannot tell from it which of them happened.
void EquipSystem::requestEquipRefine(const std::string& heroId, const std::string& equipId, bool special,
                                     const std::vector<std::string>& lockedSlots) {
  request(kEquipRefine, {heroId, equipId, special, lockedSlots}, EVT_EQUIP_REFINE_SUCC);
}
void EquipSystem::requestEquipRefineSave(const std::string& heroId, const std::string& equipId) {
  request(kEquipRefineSave, {heroId, equipId}, EVT_EQUIP_REFINE_SUCC);
}
void EquipSystem::requestEquipRefineUpLimit(const std::string& heroId, const std::string& equipId,
                                            std::function<void()> done) {
  request(kEquipRefineUpLimit, {heroId, equipId}, EVT_EQUIP_REFINE_SUCC, std::move(done));
}
void EquipSystem::requestEquipRefineUpLimitSave(const std::string& heroId, const std::string& equipId) {
  request(kEquipRefineUpLimitSave, {heroId, equipId}, EVT_EQUIP_REFINE_SUCC);
}
void EquipSystem::requestClearEquipRefineLimit(const std::string& heroId, const std::string& equipId) {
  request(kClearEquipRefineLimit, {heroId, equipId}, EVT_EQUIP_REFINE_SUCC);
}

}  // namespace qel
