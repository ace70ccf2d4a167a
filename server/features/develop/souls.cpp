// Souls: made from their pieces or in the soul temple, raised, worn.
#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

std::string soulPath(const std::string& soul) { return kDevelop + "souls." + soul; }
std::string slotPath(const Hero& hero, const std::string& slot) {
  return heroPath(hero.getId(), "souls." + slot + ".soulId");
}

HeroSoulItem* soulOf(Request request) {
  return request.player.world().get<HeroSoulBag>().getSoulById(request.params["soulId"].text());
}

/// {soulId}
Answer make(Request request) {
  World& world = request.player.world();
  const std::string id = request.params["soulId"].text();
  const Value& piece = world.config().getRecordById("Item", "IM_FSoul" + id);
  if (piece.isNull()) return Answer::refuse(kBadRequest);
  if (soulOf(request)) return Answer::refuse(kAlreadyDone);
  if (const int code = spend(request.player, {{"IM_FSoul" + id, HeroSoulItem::piecesOf(world, "IM_FSoul" + id)}}))
    return Answer::refuse(code);
  request.player.set(soulPath(id), Value::map({{"level", 1}}));
  return {};
}

/// {soulId}, or {heroId, slotId} for the soul on that slot. With diamonds, the price is the worth of the materials.
Answer raise(Request request, bool diamonds) {
  World& world = request.player.world();
  const HeroSoulItem* soul = soulOf(request);
  const Hero* hero = world.get<HeroList>().getHeroById(request.params["heroId"].text());
  if (!soul && hero)
    if (const HeroSoulSlot* slot = hero->getSoulSlotById(request.params["slotId"].text()))
      soul = world.get<HeroSoulBag>().getSoulById(slot->getSoulId());
  if (!soul) return Answer::refuse(kBadRequest);
  Amounts costs = soul->getCostByUpLevel();
  if (costs.empty()) return Answer::refuse(kLevelLimit);
  Amounts paid = soul->getCostsBack(true);  // written down, so that prices of another day give nobody more or less
  paid.insert(paid.end(), costs.begin(), costs.end());
  if (diamonds) {
    double worth = 0;
    for (const Amount& cost : costs)
      worth +=
          static_cast<double>(cost.amount) * world.config().getDataByNameIdAndKey("Item", cost.id, "Value").number();
    costs = {{std::string(CurrencyIdKind::kDiamond), static_cast<std::int64_t>(worth + 0.999)}};
  }
  if (const int code = spend(request.player, costs)) return Answer::refuse(code);
  request.player.set(soulPath(soul->getId()) + ".paid", writePaid(paid));
  request.player.set(soulPath(soul->getId()) + ".level", soul->getLevel() + 1);
  return {};
}

/// `left` is the slot that the soul comes from.
int refusalToWear(const Hero& hero, const std::string& slotId, const HeroSoulItem& soul,
                  const HeroSoulSlot* left = nullptr) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(slotId);
  if (!slot || !slot->getFixedSoulId().empty() || !soul.canLearn()) return kBadRequest;
  if (slot->getStatus() == HeroSoulSlotStatus::kLock) return kLocked;
  if (!soul.mayWear(hero)) return kConditionMissing;
  for (const auto& other : hero.getSoulSlotArray())
    if (other.get() != left && other->getSoulId() == soul.getId()) return kAlreadyDone;
  return 0;
}

/// {heroId, slotId, soulId}
Answer putOn(Request request, Hero& hero) {
  const std::string slot = request.params["slotId"].text();
  const HeroSoulItem* soul = soulOf(request);
  if (!soul) return Answer::refuse(kBadRequest);
  if (const int code = refusalToWear(hero, slot, *soul)) return Answer::refuse(code);
  if (!soul->canPut()) return Answer::refuse(kFull);
  request.player.set(slotPath(hero, slot), soul->getId());
  request.player.did({DeedKind::kPutSoul, 1, {hero.getId()}});
  return {};
}

Answer takeOff(Request request, Hero& hero) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(request.params["slotId"].text());
  if (!slot || !slot->getFixedSoulId().empty() || slot->getSoulId().empty()) return Answer::refuse(kBadRequest);
  request.player.set(slotPath(hero, slot->getId()), "");
  return {};
}

/// {fromHeroId, fromSlotId, heroId, slotId, soulId}
Answer move(Request request, Hero& hero) {
  const HeroSoulItem* soul = soulOf(request);
  const Hero* from = request.player.world().get<HeroList>().getHeroById(request.params["fromHeroId"].text());
  const HeroSoulSlot* left = from ? from->getSoulSlotById(request.params["fromSlotId"].text()) : nullptr;
  // What a hero was born with stays where it is.
  if (!soul || !left || !left->getFixedSoulId().empty() || left->getSoulId() != soul->getId())
    return Answer::refuse(kBadRequest);
  const std::string slot = request.params["slotId"].text(), leftPath = slotPath(*from, left->getId());
  if (const int code = refusalToWear(hero, slot, *soul, left)) return Answer::refuse(code);
  request.player.set(leftPath, "");
  request.player.set(slotPath(hero, slot), soul->getId());
  return {};
}

/// The own soul of a hero whose quality has opened the slot. It comes by itself; asking mends what an old save lacks.
Answer awakenSlot(Request request, Hero& hero) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(request.params["slotId"].text());
  if (!slot || slot->getFixedSoulId().empty()) return Answer::refuse(kBadRequest);
  if (slot->getStatus() == HeroSoulSlotStatus::kLock) return Answer::refuse(kLocked);
  if (request.player.world().get<HeroSoulBag>().getSoulById(slot->getFixedSoulId()))
    return Answer::refuse(kAlreadyDone);
  request.player.set(soulPath(slot->getFixedSoulId()), Value::map({{"level", 1}}));
  return {};
}

/// What one cost slot of the temple takes, checked against its recipe. Nothing when the choice does not fit.
struct Offering {
  Amounts items;
  std::vector<std::string> souls;
};
std::optional<Offering> offeringFor(World& world, const Value& recipe, const Value& chosen) {
  Offering offering;
  const std::string_view type = recipe["type"].view();
  if (type == "Item") {
    offering.items = {{recipe["ItemId"].text(), recipe["amount"].integer()}};
    return offering;
  }
  const std::size_t needed = type == "Soul" ? 1 : static_cast<std::size_t>(recipe["num"].integer());
  if (chosen.size() != needed) return {};
  for (const Value& unit : chosen.items()) {
    const std::string id = unit.text();
    const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(id);
    const std::string made = soul ? id : Item(world, id).getTargetId()["soul"].text();  // pieces count as their soul
    bool listed =
        type == "SoulStar" && (!soul || soul->getHeroCondition().empty()) &&
        world.config().getDataByNameIdAndKey("HeroSoulLib", made, "Star").integer() == recipe["Star"].integer();
    for (const Value& candidate : recipe["list"].items()) listed |= candidate["id"].text() == id;
    if (!listed) return {};
    if (!soul) {
      offering.items.push_back({id, HeroSoulItem::piecesOf(world, id)});
    } else {
      const bool twice = std::find(offering.souls.begin(), offering.souls.end(), id) != offering.souls.end();
      if (twice || soul->getUseCount() > 0) return {};
      offering.souls.push_back(id);
    }
  }
  return offering;
}

/// {soulId, costList: {"Item1": [id]}}
Answer makeInTemple(Request request) {
  World& world = request.player.world();
  const std::string id = request.params["soulId"].text();
  const Value& soul = world.config().getRecordById("HeroSoulLib", id);
  const std::vector<std::string> temple = HeroSoulLibConfig(world).getSoulListInTemple();
  if (std::find(temple.begin(), temple.end(), id) == temple.end()) return Answer::refuse(kBadRequest);
  if (soulOf(request)) return Answer::refuse(kAlreadyDone);
  Amounts costs;
  std::vector<std::string> given;
  for (const Value& currency : soul["Currency"].items())
    costs.push_back({currency["item"].text(), currency["amount"].integer()});
  for (int place = 1; soul.has("Item" + std::to_string(place)); ++place) {
    const std::string key = "Item" + std::to_string(place);
    const auto offering = offeringFor(world, soul[key], request.params["costList"][key]);
    if (!offering) return Answer::refuse(kBadRequest);
    costs.insert(costs.end(), offering->items.begin(), offering->items.end());
    for (const std::string& one : offering->souls) {
      if (std::find(given.begin(), given.end(), one) != given.end()) return Answer::refuse(kBadRequest);
      given.push_back(one);
    }
  }
  if (const int code = spend(request.player, costs)) return Answer::refuse(code);
  for (const std::string& one : given) request.player.remove(soulPath(one));
  request.player.set(soulPath(id), Value::map({{"level", 1}}));
  return Value::map({{"soulId", id}});
}

/// {soulId}: back to level 1. For nothing a fifth of the materials is lost, a few times a day; paid, all come back.
Answer startAnew(Request request, bool paid) {
  World& world = request.player.world();
  const HeroSoulItem* soul = soulOf(request);
  const Value& rule = world.config().getRecordById("HeroReborn", HeroRebornType::kHeroSoul);
  if (!soul || soul->getLevel() < rule["Limit"].integer()) return Answer::refuse(kConditionMissing);
  if (!paid && Reborn(world).getTimes(HeroRebornType::kHeroSoul) == 0) return Answer::refuse(kNoTimesLeft);
  if (paid)
    if (const int code = spend(request.player, {readFields<Amount>(rule["entryShow"])})) return Answer::refuse(code);
  const Amounts back = soul->getCostsBack(paid);
  request.player.set(soulPath(soul->getId()) + ".level", 1);
  request.player.remove(soulPath(soul->getId()) + ".paid");
  if (!paid) request.player.add(kDevelop + "reborn." + std::string(HeroRebornType::kHeroSoul) + ".times", 1);
  return rewardsAnswer(give(request.player, back));
}

}  // namespace

void souls(Server& server) {
  server.handle(kGetHeroSoul, make);
  for (const int opcode : {kUpHeroSoul, kSoulUpByItem})
    server.handle(opcode, [](Request request) { return raise(request, false); });
  server.handle(kSoulUpByDiamond, [](Request request) { return raise(request, true); });
  handleHero(server, kPutHeroSoul, putOn);
  handleHero(server, kDownHeroSoul, takeOff);
  handleHero(server, kDownAndPutHeroSoul, move);
  for (const int opcode : {kSoulUnlock, kAwakenHeroSoulSlot}) handleHero(server, opcode, awakenSlot);
  for (const int opcode : {kHeroSoulCompare, kCompareHeroSoulItem}) server.handle(opcode, makeInTemple);
  server.handle(kSoulFreeRebirth, [](Request request) { return startAnew(request, false); });
  server.handle(kSoulCostRebirth, [](Request request) { return startAnew(request, true); });
}

}  // namespace qel::develop
