// Levels, steps, stars, awakening and refining of equipment.
#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

using Handler = std::function<Answer(Request, HeroEquip&)>;

/// {heroId, equipId}; the relations of a hero name their piece.
void handlePiece(Server& server, int opcode, Handler handler) {
  handleHero(server, opcode, [handler = std::move(handler)](Request request, Hero& hero) {
    HeroEquip* equip = hero.getEquipById(request.params["equipId"].text());
    if (const std::string relation = request.params["relationId"].text(); !relation.empty())
      for (const auto& piece : hero.getEquips())
        if (piece->getRelationId() == relation) equip = piece.get();
    return equip ? handler(request, *equip) : Answer::refuse(kBadRequest);
  });
}

std::string piecePath(const HeroEquip& equip, std::string_view field) {
  return heroPath(equip.getOwner().getId(), "equips." + equip.getId() + "." + std::string(field));
}

Answer raiseLevel(Request request, HeroEquip& equip) {
  if (const int code = payToGrow(request.player, equip.getOwner(), HeroRebornType::kEquipQuality,
                                 EquipGrowth(request.player.world()).levelStep(equip)))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "level"), equip.getLevel() + 1);
  request.player.did({DeedKind::kEquipLevel, 1, {equip.getOwner().getId()}});
  return {};
}

Answer raiseAllLevels(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  if (const GrowthStep next = growth.levelStep(equip); next.refusal) return Answer::refuse(next.refusal);
  const EquipGrowth::Levels levels = growth.allLevels(equip);
  if (levels.level == equip.getLevel()) return Answer::refuse(kNotEnough);
  if (const int code = payToGrow(request.player, equip.getOwner(), HeroRebornType::kEquipQuality, {levels.costs}))
    return Answer::refuse(code);
  const double raised = levels.level - equip.getLevel();
  request.player.set(piecePath(equip, "level"), levels.level);
  request.player.did({DeedKind::kEquipLevel, raised, {equip.getOwner().getId()}});
  return {};
}

Answer raiseQuality(Request request, HeroEquip& equip, const GrowthStep& step) {
  PlayerData& player = request.player;
  const std::string next = equip.getNextQualityId();
  // Diamonds stand for missing materials; a fresh sheet gives materials back.
  const Amounts worth = EquipGrowth(player.world()).qualityStep(equip).costs;
  if (const int code = payToGrow(player, equip.getOwner(), HeroRebornType::kEquipQuality, step, worth))
    return Answer::refuse(code);
  player.set(piecePath(equip, "quality"),
             player.world().config().getDataByNameIdAndKey("HeroEquipQuality", next, "Quality"));
  player.set(piecePath(equip, "qualityId"), next);
  holdBackRefined(player, equip);
  return {};
}

Answer raiseStar(Request request, HeroEquip& equip) {
  const GrowthStep step = EquipGrowth(request.player.world()).starStep(equip);
  if (const int code =
          payToGrow(request.player, equip.getOwner(), HeroRebornType::kEquipStar, step, step.costs, equip.getIndex()))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "star"), equip.getStar() + 1);
  holdBackRefined(request.player, equip);
  return {};
}

Answer awaken(Request request, HeroEquip& equip) {
  if (const int code = pay(request.player, EquipGrowth(request.player.world()).evolveStep(equip)))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "evolve"), equip.getEvolve() + 1);
  request.player.did({DeedKind::kRelation, 1, {equip.getOwner().getId()}});
  return {};
}

std::string slotPath(const HeroEquip& equip, std::string_view slot, std::string_view field) {
  return piecePath(equip, "equipRefineInfo." + std::string(slot) + "." + std::string(field));
}

/// Results wait in a place of their own until they are taken; new ones replace all that waited, but for the `kept`
/// slots.
void leaveWaiting(PlayerData& player, const HeroEquip& equip, const std::string& place, const char* field,
                  const EquipGrowth::Refined& results, const std::vector<std::string>& kept = {}) {
  std::vector<std::string> old;
  for (const auto& slot : equip.getRefineSlotList())
    if (const std::string path = slotPath(equip, slot->getSlotId(), place);
        !results.contains(slot->getSlotId()) && !player.at(path).isNull() &&
        std::find(kept.begin(), kept.end(), slot->getSlotId()) == kept.end())
      old.push_back(path);
  for (const auto& [slot, number] : results) player.set(slotPath(equip, slot, place + "." + field), number);
  for (const std::string& path : old) player.remove(path);
}

/// {heroId, equipId, special, locks: [slot]}
Answer refine(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  const bool special = request.params.has("special") && request.params["special"].number(1) != 0;
  const auto locked = readFields<std::vector<std::string>>(request.params["locks"]);
  const auto results = growth.refine(equip, special, locked);
  if (const int code = pay(request.player, growth.refineStep(equip, special, locked))) return Answer::refuse(code);
  leaveWaiting(request.player, equip, "tempAttrRefine", "num", results, locked);
  return {};
}

Answer raiseLimit(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  const auto results = growth.raiseLimits(equip);
  if (const int code = pay(request.player, growth.limitStep(equip))) return Answer::refuse(code);
  leaveWaiting(request.player, equip, "tempUpperLimit", "limit", results);
  return {};
}

/// Takes over what waits in a place, or only throws it away.
Answer settle(Request request, const HeroEquip& equip, const char* place, bool take) {
  PlayerData& player = request.player;
  std::vector<std::string> settled;
  for (const auto& slot : equip.getRefineSlotList()) {
    const std::string path = slotPath(equip, slot->getSlotId(), place);
    const Value waiting = player.at(path);
    if (waiting.isNull()) continue;
    settled.push_back(path);
    if (!take) continue;
    for (const auto& [field, number] : waiting.members())
      player.set(slotPath(equip, slot->getSlotId(), "equipRefineAttr." + std::string(field)), number);
  }
  if (settled.empty()) return Answer::refuse(kAlreadyDone);
  holdBackRefined(player, equip);
  for (const std::string& path : settled) player.remove(path);  // last: a removal makes the pieces anew
  return {};
}

}  // namespace

void holdBackRefined(PlayerData& player, const HeroEquip& equip) {
  for (const auto& slot : equip.getRefineSlotList()) {
    if (!slot->getAttribute().present()) continue;
    const auto lock = slot->isOutOfReach() ? EquipRefineSlotState::kLock : EquipRefineSlotState::kUnLock;
    if (lock != slot->getRebornLock())
      player.set(slotPath(equip, slot->getSlotId(), "rebornLock"), static_cast<int>(lock));
  }
}

void equips(Server& server) {
  handlePiece(server, kUpEquipLevel, raiseLevel);
  handlePiece(server, kOnceUpEquipLevel, raiseAllLevels);
  handlePiece(server, kUpEquipQuality, [](Request request, HeroEquip& equip) {
    return raiseQuality(request, equip, EquipGrowth(request.player.world()).qualityStep(equip));
  });
  handlePiece(server, kUpEquipQualityByDimond, [](Request request, HeroEquip& equip) {
    return raiseQuality(request, equip, EquipGrowth(request.player.world()).qualityStepByDiamond(equip));
  });
  handlePiece(server, kUpEquipStar, raiseStar);
  for (const int opcode : {kFadteEquipStar, kRelationUnlock, kRelationLvlUp}) handlePiece(server, opcode, awaken);
  handlePiece(server, kEquipRefine, refine);
  handlePiece(server, kEquipRefineUpLimit, raiseLimit);
  const auto settled = [](const char* place, bool take) {
    return [=](Request request, HeroEquip& equip) { return settle(request, equip, place, take); };
  };
  handlePiece(server, kEquipRefineSave, settled("tempAttrRefine", true));
  handlePiece(server, kEquipRefineUpLimitSave, settled("tempUpperLimit", true));
  handlePiece(server, kClearEquipRefineLimit, settled("tempUpperLimit", false));
}

}  // namespace qel::develop
