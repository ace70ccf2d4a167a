// Levels, qualities, stars, awakening and refining of equipment.
#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// Requests about relations name the relation instead of the piece. This overload is no template,
// so the compiler prefers it to the one below for OneRelation.
HeroEquip* pieceOf(Hero& hero, const OneRelation& asked) {
  for (const auto& piece : hero.getEquips())
    if (piece->getRelationId() == asked.relationId) return piece.get();
  return nullptr;
}
// For the other requests, which name the piece by its equipId.
template <class Params>
HeroEquip* pieceOf(Hero& hero, const Params& asked) {
  return hero.getEquipById(asked.equipId);
}

/// handleHero() for a request about a piece of a hero's equipment.
template <class Params, class Reply, class Handler>
void handlePiece(Server& server, const Ask<Params, Reply>& ask, Handler handler) {
  // The piece is looked up anew for each request and handed on as a reference. Don't keep it
  // beyond the handler, because changes to the player's data can replace the HeroEquip objects.
  handleHero(server, ask,
             [handler = std::move(handler)](PlayerData& player, Hero& hero, const Params& asked) -> AnswerTo<Reply> {
               HeroEquip* piece = pieceOf(hero, asked);
               if (!piece) return kBadRequest;
               return callHandler(handler, asked, player, *piece);
             });
}

// Where a field of a piece is stored, under its owner's path; "level" of piece "7" ends in
// "equips.7.level".
std::string piecePath(const HeroEquip& equip, std::string_view field) {
  return heroPath(equip.getOwner().getId(), "equips." + equip.getId() + "." + std::string(field));
}

// Keeps the two forms of the quality together, the value from the row and the row's id. The locks
// come last, because they are judged by the piece as it is after the change.
void storeQuality(PlayerData& player, const HeroEquip& equip, const std::string& qualityId) {
  player.set(piecePath(equip, "quality"), player.world().config().row<EquipStepRow>(qualityId).quality);
  player.set(piecePath(equip, "qualityId"), qualityId);
  refreshRebornLocks(player, equip);
}

// Raises the piece by one level. Levels are noted under the same reset type as qualities, so one
// reset gives back the costs of both.
int raiseLevel(PlayerData& player, HeroEquip& equip) {
  if (const int code = payToGrow(player, equip.getOwner(), HeroRebornType::kEquipQuality,
                                 EquipGrowth(player.world()).levelStep(equip)))
    return code;
  player.set(piecePath(equip, "level"), equip.getLevel() + 1);
  player.did({DeedKind::kEquipLevel, 1, {equip.getOwner().getId()}});
  return 0;
}

// Raises one piece as far as allLevels() goes, with one payment and one deed for all levels.
int raiseAllLevels(PlayerData& player, HeroEquip& equip) {
  const EquipGrowth growth(player.world());
  // The next step comes first, so that its own refusal is reported. If the level still doesn't
  // move, the costs are what stands in the way, and the answer is made from those of the next
  // level.
  if (const GrowthStep next = growth.levelStep(equip); next.refusal) return next.refusal;
  const EquipGrowth::Levels levels = growth.allLevels(equip);
  if (levels.level == equip.getLevel()) return refuseUnpaid(player, growth.levelStep(equip).costs);
  // The step is built from costs alone; whether it may be taken was settled above.
  if (const int code = payToGrow(player, equip.getOwner(), HeroRebornType::kEquipQuality, {levels.costs})) return code;
  // This is taken before set(), as getLevel() may follow the stored value. From 12 to 17 the deed
  // counts 5.
  const double raised = levels.level - equip.getLevel();
  player.set(piecePath(equip, "level"), levels.level);
  player.did({DeedKind::kEquipLevel, raised, {equip.getOwner().getId()}});
  return 0;
}

// Raises the levels, and where needed the qualities, of a hero's pieces in one go. EquipGrowth
// plans the whole raise, starting from the `first` that was asked for, and it is paid as a single
// sum: either all of the plan is stored or none of it.
int raiseAllPieces(PlayerData& player, Hero& hero, const std::string& first) {
  const EquipGrowth::RaisedPieces raises = EquipGrowth(player.world()).raisedPieces(hero, first);
  if (raises.pieces.empty()) return kLevelLimit;
  if (const int code = payToGrow(player, hero, HeroRebornType::kEquipQuality, {raises.costs})) return code;
  int raised = 0;
  for (const auto& [id, piece] : raises.pieces) {
    // The piece is looked up by id in each round, so no pointer from before an earlier write is
    // used.
    const HeroEquip& equip = *hero.getEquipById(id);
    // Added up before the level is stored. Pieces going from 10 to 14 and from 9 to 12 make 4 + 3
    // = 7 for the deed.
    raised += piece.level - equip.getLevel();
    player.set(piecePath(equip, "level"), piece.level);
    // Skipped when the quality stays, which also saves a needless refresh of the locks.
    if (piece.qualityId != equip.getQualityId()) storeQuality(player, equip, piece.qualityId);
  }
  // A raise that changed nothing but qualities is no deed of this kind.
  if (raised > 0) player.did({DeedKind::kEquipLevel, static_cast<double>(raised), {hero.getId()}});
  return 0;
}

// Raises the quality by one step. `step` is what the player pays, with materials or partly with
// diamonds; what is noted for the reset is the plain step's costs in both cases.
int raisePiece(PlayerData& player, HeroEquip& equip, const GrowthStep& step) {
  // Diamonds may stand for missing materials. The materials are noted all the same, because a reset gives these back.
  const Amounts worth = EquipGrowth(player.world()).qualityStep(equip).costs;
  if (const int code = payToGrow(player, equip.getOwner(), HeroRebornType::kEquipQuality, step, worth)) return code;
  storeQuality(player, equip, equip.getNextQualityId());
  return 0;
}

int raisePieceStar(PlayerData& player, HeroEquip& equip) {
  const GrowthStep step = EquipGrowth(player.world()).starStep(equip);
  // The costs are passed a second time as the worth just to reach the last parameter, the piece's
  // index. Stars are noted for each piece, unlike levels and qualities.
  if (const int code =
          payToGrow(player, equip.getOwner(), HeroRebornType::kEquipStar, step, step.costs, equip.getIndex()))
    return code;
  player.set(piecePath(equip, "star"), equip.getStar() + 1);
  refreshRebornLocks(player, equip);
  return 0;
}

// Uses pay() and not payToGrow(), so nothing is noted here for a reset to give back.
int awaken(PlayerData& player, HeroEquip& equip) {
  if (const int code = pay(player, EquipGrowth(player.world()).evolveStep(equip))) return code;
  player.set(piecePath(equip, "evolve"), equip.getEvolve() + 1);
  player.did({DeedKind::kRelation, 1, {equip.getOwner().getId()}});
  return 0;
}

// Where a field of one refining slot is stored; `field` may itself have dots, as in
// "tempAttrRefine.num".
std::string slotPath(const HeroEquip& equip, std::string_view slot, std::string_view field) {
  return piecePath(equip, "equipRefineInfo." + std::string(slot) + "." + std::string(field));
}

/// Stores results of refining in `place` of each slot until the player saves them. Earlier results there are removed,
/// except in the `kept` slots.
void storeUnsaved(PlayerData& player, const HeroEquip& equip, const std::string& place, const char* field,
                  const EquipGrowth::Refined& results, const std::vector<std::string>& kept = {}) {
  // The paths are gathered as strings before anything changes, because a removal makes new objects
  // and would pull the slot list from under the loop. Say slots a, b and c have old results, b is
  // kept and only a gets a new one: a is overwritten, b stays, and c is removed.
  std::vector<std::string> old;
  for (const auto& slot : equip.getRefineSlotList())
    if (const std::string path = slotPath(equip, slot->getSlotId(), place);
        !results.contains(slot->getSlotId()) && !player.at(path).isNull() &&
        std::ranges::find(kept, slot->getSlotId()) == kept.end())
      old.push_back(path);
  for (const auto& [slot, number] : results) player.set(slotPath(equip, slot, place + "." + field), number);
  for (const std::string& path : old) player.remove(path);
}

// Refines the slots that aren't locked. The results are worked out before the payment and stored
// after it, so a refused request leaves the earlier ones waiting.
int refine(PlayerData& player, HeroEquip& equip, const RefinedPiece& asked) {
  const EquipGrowth growth(player.world());
  const bool special = asked.special.value_or(false);
  const auto locked = asked.locks.value_or(std::vector<std::string>());
  const auto results = growth.refine(equip, special, locked);
  if (const int code = pay(player, growth.refineStep(equip, special, locked))) return code;
  // The locked slots are passed as kept, so results that wait there from an earlier refining
  // survive this one.
  storeUnsaved(player, equip, "tempAttrRefine", "num", results, locked);
  return 0;
}

// Like refine(), but for the limits and without locks: an old limit in a slot that gets no new one
// is removed.
int raiseLimit(PlayerData& player, HeroEquip& equip) {
  const EquipGrowth growth(player.world());
  const auto results = growth.raiseLimits(equip);
  if (const int code = pay(player, growth.limitStep(equip))) return code;
  storeUnsaved(player, equip, "tempUpperLimit", "limit", results);
  return 0;
}

/// Removes the unsaved results in `place` of each slot. With `save` they become the attributes of the slots first.
int clearUnsaved(PlayerData& player, const HeroEquip& equip, const char* place, bool save) {
  // Collects the paths while the slots are read, and removes at the end.
  std::vector<std::string> cleared;
  for (const auto& slot : equip.getRefineSlotList()) {
    const std::string path = slotPath(equip, slot->getSlotId(), place);
    const Value unsaved = player.at(path);
    if (unsaved.isNull()) continue;
    cleared.push_back(path);
    if (!save) continue;
    // The fields are copied one by one, so those that the result lacks keep their value. Saving a
    // limit of 80 over a num of 50 and a limit of 60 leaves 50 and 80.
    for (const auto& [field, number] : unsaved.members())
      player.set(slotPath(equip, slot->getSlotId(), "equipRefineAttr." + std::string(field)), number);
  }
  // Nothing was waiting, as when the same save is sent twice.
  if (cleared.empty()) return kAlreadyDone;
  // This needs `equip`, so it has to run before the removals below.
  refreshRebornLocks(player, equip);
  // This comes last, because a removal makes the HeroEquip objects anew.
  for (const std::string& path : cleared) player.remove(path);
  return 0;
}

}  // namespace

// Slots without an attribute have nothing to lock and are passed over. The state is written only
// where it differs from the stored one, which makes repeated calls harmless.
void refreshRebornLocks(PlayerData& player, const HeroEquip& equip) {
  for (const auto& slot : equip.getRefineSlotList()) {
    if (!slot->getAttribute().present()) continue;
    const auto lock = slot->isOutOfReach() ? EquipRefineSlotState::kLock : EquipRefineSlotState::kUnLock;
    if (lock != slot->getRebornLock())
      player.set(slotPath(equip, slot->getSlotId(), "rebornLock"), static_cast<int>(lock));
  }
}

void equips(Server& server) {
  handlePiece(server, kUpEquipLevel, raiseLevel);
  // One request, two meanings: with an equipId a single piece is raised, without it the hero's
  // pieces together. `first` matters just in the second case.
  handleHero(server, kOnceUpEquipLevel, [](PlayerData& player, Hero& hero, const ManyEquipLevels& asked) -> int {
    if (!asked.equipId) return raiseAllPieces(player, hero, asked.first.value_or(""));
    HeroEquip* piece = hero.getEquipById(*asked.equipId);
    return piece ? raiseAllLevels(player, *piece) : kBadRequest;
  });
  // This and the next request differ in the step that is paid; raisePiece() does the rest for
  // both.
  handlePiece(server, kUpEquipQuality, [](PlayerData& player, HeroEquip& equip) {
    return raisePiece(player, equip, EquipGrowth(player.world()).qualityStep(equip));
  });
  handlePiece(server, kUpEquipQualityByDiamond, [](PlayerData& player, HeroEquip& equip) {
    return raisePiece(player, equip, EquipGrowth(player.world()).qualityStepByDiamond(equip));
  });
  handlePiece(server, kUpEquipStar, raisePieceStar);
  handlePiece(server, kAwakenEquip, awaken);
  // Unlocking a relation and raising it are the same step on the piece, an increase of `evolve`.
  for (const auto& ask : {kRelationUnlock, kRelationLvlUp}) handlePiece(server, ask, awaken);
  handlePiece(server, kEquipRefine, refine);
  handlePiece(server, kEquipRefineUpLimit, raiseLimit);
  // Makes a handler out of clearUnsaved() for one place. Capturing the bare pointer by value holds
  // because the names are literals.
  const auto clears = [](const char* place, bool save) {
    return [=](PlayerData& player, HeroEquip& equip) { return clearUnsaved(player, equip, place, save); };
  };
  handlePiece(server, kEquipRefineSave, clears("tempAttrRefine", true));
  handlePiece(server, kEquipRefineUpLimitSave, clears("tempUpperLimit", true));
  // Throws the raised limits away; with `save` false the attributes of the slots stay as they are.
  handlePiece(server, kClearEquipRefineLimit, clears("tempUpperLimit", false));
}

}  // namespace qel::develop
