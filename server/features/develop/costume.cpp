// Levels, steps, stars, awakening and refining of costume.
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

using Handler = std::function<Answer(Request, HeroEquip&)>;

/// {heroId, equipId}; the relations of a hero name their piece.
void handlePiece(Server& server, int opcode, Handler handler) {
  // Builds on handleHero(), which finds the hero, and adds the search for the piece. The handlers
  // below can therefore count on a piece that exists and belongs to that hero.
  handleHero(server, opcode, [handler = std::move(handler)](Request request, Hero& hero) {
    HeroEquip* equip = hero.getEquipById(request.params["equipId"].text());
    // A relation that matches a piece wins over the equipId. If none matches, the piece found by
    // equipId stays, and without either the request is refused.
    if (const std::string relation = request.params["relationId"].text(); !relation.empty())
      for (const auto& piece : hero.getEquips())
        if (piece->getRelationId() == relation) equip = piece.get();
    return equip ? handler(request, *equip) : Answer::refuse(kBadRequest);
  });
}

// Where a field of a piece is stored, under its owner's path. For piece "7" and "level" the end is
// "equips.7.level".
std::string piecePath(const HeroEquip& equip, std::string_view field) {
  return heroPath(equip.getOwner().getId(), "equips." + equip.getId() + "." + std::string(field));
}

// Raises the piece by one level. The new level is stored only when pay() returns 0, which means
// that the step was open and its costs were taken.
Answer raiseLevel(Request request, HeroEquip& equip) {
  if (const int code = pay(request.player, EquipGrowth(request.player.world()).levelStep(equip)))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "level"), equip.getLevel() + 1);
  return {};
}

// Raises the piece as far as allLevels() goes, with one payment for all levels.
Answer raiseAllLevels(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  // The single next step is asked first, so that its own reason reaches the player, such as a
  // limit. After that, an unchanged level can be answered with kNotEnough.
  if (const GrowthStep next = growth.levelStep(equip); next.refusal) return Answer::refuse(next.refusal);
  const EquipGrowth::Levels levels = growth.allLevels(equip);
  if (levels.level == equip.getLevel()) return Answer::refuse(kNotEnough);
  // spend() is enough here, since the refusal of the step was looked at above.
  if (const int code = spend(request.player, levels.costs)) return Answer::refuse(code);
  request.player.set(piecePath(equip, "level"), levels.level);
  return {};
}

// The quality is stored twice, as the id of its row and as the value that the row holds. Both have
// to change together, so set them through this function.
void setQuality(PlayerData& player, const HeroEquip& equip, const std::string& qualityId) {
  player.set(piecePath(equip, "quality"),
             player.world().config().getDataByNameIdAndKey("HeroEquipQuality", qualityId, "Quality"));
  player.set(piecePath(equip, "qualityId"), qualityId);
}

Answer raiseQuality(Request request, HeroEquip& equip) {
  // The next id is read before the payment, so the quality stored is the one that the step was
  // worked out for.
  const std::string next = equip.getNextQualityId();
  if (const int code = pay(request.player, EquipGrowth(request.player.world()).qualityStep(equip)))
    return Answer::refuse(code);
  setQuality(request.player, equip, next);
  return {};
}

/// The trimmings that are missing are paid in diamonds, by their worth.
Answer raiseQualityByDiamond(Request request, HeroEquip& equip) {
  World& world = request.player.world();
  // This is a copy of the step that the loop rewrites. A refusal in it stays, and pay() below
  // still acts on it.
  GrowthStep step = EquipGrowth(world).qualityStep(equip);
  const std::string next = equip.getNextQualityId();
  double worth = 0;
  for (Amount& cost : step.costs) {
    // Costs whose id starts with "IR_" can't be replaced by diamonds and have to be paid in full.
    if (cost.id.starts_with("IR_")) continue;
    // The lower bound of 0 keeps a surplus of one material from making the others cheaper. Of 10
    // needed and 7 in the bag, 3 are missing: at a value of 2.5 they add 7.5 to the worth, and the
    // cost shrinks to 7.
    const std::int64_t missing = std::max<std::int64_t>(cost.amount - world.get<Bag>().count(cost.id), 0);
    worth += static_cast<double>(missing) * world.config().getDataByNameIdAndKey("Item", cost.id, "Value").number();
    cost.amount -= missing;
  }
  // Adding 0.999 before the cut rounds up: 7.5 becomes 8 diamonds, while 7 stays 7. The rounding
  // is done once for the sum, not for each material.
  step.costs.push_back({std::string(CurrencyIdKind::kDiamond), static_cast<std::int64_t>(worth + 0.999)});
  if (const int code = pay(request.player, step)) return Answer::refuse(code);
  setQuality(request.player, equip, next);
  return {};
}

// Raises the star by one, once the star step is paid.
Answer raiseStar(Request request, HeroEquip& equip) {
  if (const int code = pay(request.player, EquipGrowth(request.player.world()).starStep(equip)))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "star"), equip.getStar() + 1);
  return {};
}

// Serves the opcodes for awakening and for relations alike, as all of them raise `evolve` of the
// piece by one.
Answer awaken(Request request, HeroEquip& equip) {
  if (const int code = pay(request.player, EquipGrowth(request.player.world()).evolveStep(equip)))
    return Answer::refuse(code);
  request.player.set(piecePath(equip, "evolve"), equip.getEvolve() + 1);
  return {};
}

// The slots that the player wants left alone, as the list of ids that EquipGrowth takes.
std::vector<std::string> lockedSlots(const Value& params) {
  std::vector<std::string> locked;
  for (const Value& slot : params["locks"].items()) locked.push_back(slot.text());
  return locked;
}

// Where a field of one refining slot is stored, inside the piece's "equipRefineInfo".
std::string slotPath(const HeroEquip& equip, const std::string& slot, const char* field) {
  return piecePath(equip, "equipRefineInfo." + slot + "." + field);
}

// A part that is absent gets no key, so it can be told from a part that is 0.
Value toValue(const RefineAttr& attribute) {
  Value value = Value::map();
  if (attribute.num) value.set("num", *attribute.num);
  if (attribute.limit) value.set("limit", *attribute.limit);
  return value;
}

/// {heroId, equipId, special, locks: [slot]}: the results wait to be taken.
Answer refine(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  // Without the key the refining is a plain one. With it, a number of 0 still means plain.
  const bool special = request.params.has("special") && request.params["special"].number(1) != 0;
  const std::vector<std::string> locked = lockedSlots(request.params);
  // The results are worked out first but stored after the payment, so a refused request leaves
  // earlier results as they were. The same locks go to both calls, which keeps price and outcome
  // in step.
  const auto results = growth.refine(equip, special, locked);
  if (const int code = pay(request.player, growth.refineStep(equip, special, locked))) return Answer::refuse(code);
  for (const auto& [slot, attribute] : results)
    request.player.set(slotPath(equip, slot, "tempAttrRefine"), toValue(attribute));
  return {};
}

// Works like refine(), but for the upper limits. Its results wait in a place of their own, so both
// kinds can wait at the same time.
Answer raiseLimit(Request request, HeroEquip& equip) {
  const EquipGrowth growth(request.player.world());
  const bool withItems = request.params.has("item") && request.params["item"].number(1) != 0;
  const std::vector<std::string> locked = lockedSlots(request.params);
  const auto results = growth.raiseLimits(equip, locked);
  if (const int code = pay(request.player, growth.limitStep(equip, withItems, locked))) return Answer::refuse(code);
  for (const auto& [slot, attribute] : results)
    request.player.set(slotPath(equip, slot, "tempUpperLimit"), toValue(attribute));
  return {};
}

/// Takes over what waits in `from`, or only throws it away.
Answer settle(Request request, const HeroEquip& equip, const char* from, bool take) {
  const std::string slots = piecePath(equip, "equipRefineInfo");
  bool any = false;
  const Value waiting = request.player.at(slots);  // a copy: the loop changes what it came from
  for (const auto& [slot, data] : waiting.members()) {
    // Slots with nothing waiting in this place are passed over and don't count as settled.
    if (!data.contains(from)) continue;
    any = true;
    const std::string path = slots + "." + std::string(slot) + ".";
    if (take) request.player.set(path + "equipRefineAttr", data[from]);
    // The waiting result goes in either case. A second request therefore finds nothing and is
    // answered with kAlreadyDone.
    request.player.remove(path + from);
  }
  return any ? Answer() : Answer::refuse(kAlreadyDone);
}

}  // namespace

// Ties the requests to their handlers, all by way of handlePiece().
void costume(Server& server) {
  handlePiece(server, kUpEquipLevel, raiseLevel);
  handlePiece(server, kOnceUpEquipLevel, raiseAllLevels);
  handlePiece(server, kUpEquipQuality, raiseQuality);
  handlePiece(server, kUpEquipQualityByDimond, raiseQualityByDiamond);
  handlePiece(server, kUpEquipStar, raiseStar);
  for (const int opcode : {kFadteEquipStar, kRelationUnlock, kRelationLvlUp}) handlePiece(server, opcode, awaken);
  handlePiece(server, kEquipRefine, refine);
  handlePiece(server, kEquipRefineUpLimit, raiseLimit);
  // Makes a handler out of settle() for one place. The pointer is captured by value, which holds
  // because the names passed in are literals and live as long as the program.
  const auto settled = [](const char* from, bool take) {
    return [=](Request request, HeroEquip& equip) { return settle(request, equip, from, take); };
  };
  handlePiece(server, kEquipRefineSave, settled("tempAttrRefine", true));
  handlePiece(server, kEquipRefineUpLimitSave, settled("tempUpperLimit", true));
  // The same place as the line above, but with `take` false: the raised limits are thrown away and
  // the slots keep what they had.
  handlePiece(server, kClearEquipRefineLimit, settled("tempUpperLimit", false));
}

}  // namespace qel::develop
