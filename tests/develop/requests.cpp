/*
 * Lists requests for the messages of protocol::develop, together with a player for whom they make
 * sense. prepare writes heroes, equipment, souls, sects and a museum hall into that player, and
 * many ids in the request bodies refer to these entries, so both have to be changed together.
 * Nothing below uses kRequests by name; its constructor takes the list and prepare.
 */
#include "protocol/develop.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::develop;

// The heroes start alike, and what is added afterwards decides which one serves a request. The
// potentials show it: H014 has none for kPotentialStart, H012 has an open one at level 2 for
// kPotentialUp, and H002 has one at level 8 for kPotentialBreak.
void prepare(PlayerData& ann) {
  for (const char* id : {"H002", "H012", "H014"}) {
    ann.set(heroPath(id), json(R"({"level": 70, "quality": 50, "star": 6})"));
    // The inner brackets are needed, because adding the literal to the char pointer id directly
    // would not compile. Piece _E3 gets no entry here, and kUpEquipLevel and kOnceUpEquipLevel are
    // sent for it.
    for (const char* piece : {"_E1", "_E2"})
      ann.set(heroPath(id, "equips." + (id + std::string(piece))), json(R"({"level": 60, "star": 8})"));
  }
  // Unique has a level and Passive1 has no entry, so kHeroSkillUp names the first and
  // kUnLockHeroSkill the second.
  ann.set(heroPath("H002", "skills"), json(R"({"Unique": {"level": 5}})"));
  // Temporary results wait next to the refined value of this piece, which gives kEquipRefineSave,
  // kEquipRefineUpLimitSave and kClearEquipRefineLimit something to work on.
  ann.set(heroPath("H002", "equips.H002_E1.equipRefineInfo"),
          json(R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 4}, "tempAttrRefine": {"num": 5},
                  "tempUpperLimit": {"limit": 3}}})"));
  // This piece has no temporary entries, and kEquipRefineUpLimit is sent for it instead of
  // H002_E1.
  ann.set(heroPath("H014", "equips.H014_E1.equipRefineInfo"),
          json(R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 4}}})"));
  // The slot refers to soul 1002, which also needs its entry among the player's souls below.
  // kDownHeroSoul and kDownAndPutHeroSoul name this slot and this soul together.
  ann.set(heroPath("H002", "souls"), json(R"({"H002_SS2": {"soulId": "1002"}})"));
  // Both potentials are at level 8, but only the first is broken, so kPotentialCancelSkill goes to
  // index 1 and kPotentialBreak to index 2.
  ann.set(heroPath("H002", "potentials"), json(R"({"1": {"open": 1, "lv": 8, "broken": 1},
          "2": {"open": 1, "lv": 8}})"));
  ann.set(heroPath("H012", "potentials.1"), json(R"({"open": 1, "lv": 2})"));
  // All four values stand at 2 for kUpInnerAttribute, which names only the hero, while
  // kUpInnerAttributePoint also names an index.
  ann.set(heroPath("H012", "innerAttr.list"), json(R"({"0": 2, "1": 2, "2": 2, "3": 2})"));
  // Soul 1001 is in no slot here, so kPutHeroSoul can place it. Soul 1003 has no entry, and
  // kGetHeroSoul asks for it. Soul 1006 is named as a cost in both comparisons.
  ann.set(kDevelop + "souls", json(R"({"1001": {"level": 3}, "1002": {"level": 2}, "1006": {"level": 1}})"));
  ann.set(kDevelop + "sectInfo.sects", json(R"({"Sect_3": {"catalog": {"level": 1}, "postures": {"Sect_3_P1":
          {"lock": 1}}}, "Sect_4": {"catalog": {"level": 1}}})"));
  // The time lies 1,000,000 milliseconds, or 16 minutes and 40 seconds, after the server time, so
  // the wait that kEndSectCd is to end is still ahead.
  ann.set(kDevelop + "sectInfo.cdQueue.Sect_4", ann.world().serverMillis() + 1'000'000);
  // The keys are what the requests call pieceId. kUpSignet names piece 2 and gives 1 and 3 as its
  // cost, so all three must exist.
  ann.set(kDevelop + "signetInfo.signets", json(R"({"1": {"id": "Signet1_1", "level": 1, "lock": 1},
          "2": {"id": "Signet2_1", "level": 3, "lock": 1}, "3": {"id": "Signet1_2", "level": 1, "lock": 1}})"));
  // Of the slots S1 to S5 only Hall001_S1 is left out, and the requests name it for Heritage_H002.
  // Hall002 has no entry, and kUnLockHeritage asks for it.
  ann.set(kDevelop + "inheritanceMuseumData.Hall001", json(R"({"status": 2, "slots": {
          "Hall001_S2": {"heroId": "Heritage_H008"}, "Hall001_S3": {"heroId": "Heritage_H011"},
          "Hall001_S4": {"heroId": "Heritage_H023"}, "Hall001_S5": {"heroId": "Heritage_H026"}}})"));
  // The count equals the 5 times that kOpenRecruitBox asks for.
  ann.set("player.drawInfo.boxTimes", 5);
}

// Each entry pairs a message with its body as JSON text. The mark kRefused stands only at
// kHeroVelarSkillUp, so a new request that this player cannot make needs either the mark or more
// state in prepare.
const HonestRequests kRequests(
    {
        {kBuySkillPoint, "{}"},
        {kHeroStarUp, R"({"heroId": "H002"})"},
        {kNewHeroStarUp, R"({"heroId": "H002"})"},
        {kHeroLvlUp, R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 3}]})"},
        {kUseCommonExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 3}]})"},
        {kUseSpExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_CocoaSP1", "amount": 3}]})"},
        {kHeroEvolutionUp, R"({"heroId": "H002"})"},
        {kHeroSkillUp, R"({"heroId": "H002", "slotId": "Unique", "upTimes": 2})"},
        {kUnLockHeroSkill, R"({"heroId": "H002", "slotId": "Passive1"})"},
        {kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 5})"},
        {kHeroVelarSkillUp, R"({"heroId": "H002"})", kRefused},
        {kUpInnerAttributePoint, R"({"heroId": "H002", "index": 1})"},
        {kUpInnerAttribute, R"({"heroId": "H012"})"},
        {kDebrisChange, R"({"itemId": "IM_FH002", "amount": 3})"},
        {kHeroStarLockItems, R"({"items": ["IM_FAll11"]})"},
        {kStarUpLock, R"({"items": ["IM_FAll11"]})"},
        {kShareHeroRelation, R"({"heroId": "H002"})"},
        {kFindHeroRelationShare, R"({"shareId": "2_1|H002"})"},
        {kHeroesRank, "{}"},
        {kSoulUnlock, R"({"heroId": "H012", "slotId": "H012_SS1"})"},
        {kAwakenHeroSoulSlot, R"({"heroId": "H012", "slotId": "H012_SS1"})"},
        {kSoulUpByItem, R"({"heroId": "H002", "slotId": "H002_SS2"})"},
        {kSoulUpByDiamond, R"({"heroId": "H002", "slotId": "H002_SS2"})"},
        {kGetHeroSoul, R"({"soulId": "1003"})"},
        {kUpHeroSoul, R"({"soulId": "1001"})"},
        {kPutHeroSoul, R"({"heroId": "H012", "slotId": "H012_SS3", "soulId": "1001"})"},
        {kDownHeroSoul, R"({"heroId": "H002", "slotId": "H002_SS2", "soulId": "1002"})"},
        {kDownAndPutHeroSoul,
         R"({"fromHeroId": "H002", "fromSlotId": "H002_SS2", "heroId": "H012", "slotId": "H012_SS3", "soulId": "1002"})"},
        {kHeroSoulCompare,
         R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["1001", "IM_FSoul1002", "IM_FSoul1003"]}})"},
        {kCompareHeroSoulItem,
         R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["IM_FSoul1001", "IM_FSoul1001", "IM_FSoul1003"]}})"},
        {kSoulFreeRebirth, R"({"soulId": "1001"})"},
        {kSoulCostRebirth, R"({"soulId": "1001"})"},
        {kHeroExpReborn, R"({"heroId": "H002"})"},
        {kHeroQualityReborn, R"({"heroId": "H002"})"},
        {kHeroSkillReborn, R"({"heroId": "H002"})"},
        {kEquipQualityReborn, R"({"heroId": "H002"})"},
        {kEquipStarReborn, R"({"heroId": "H002", "equipType": 1})"},
        {kUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E3"})"},
        {kOnceUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E3"})"},
        {kUpEquipQuality, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kUpEquipQualityByDiamond, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kUpEquipStar, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kAwakenEquip, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kRelationUnlock, R"({"heroId": "H002", "relationId": "H002_R1"})"},
        {kRelationLvlUp, R"({"heroId": "H002", "relationId": "H002_R1"})"},
        {kEquipRefine, R"({"heroId": "H002", "equipId": "H002_E1", "special": true, "locks": ["HER_E1_R_2"]})"},
        {kEquipRefineSave, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kEquipRefineUpLimit, R"({"heroId": "H014", "equipId": "H014_E1"})"},
        {kEquipRefineUpLimitSave, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kClearEquipRefineLimit, R"({"heroId": "H002", "equipId": "H002_E1"})"},
        {kUnLockHeritage, R"({"hallId": "Hall002"})"},
        {kUnLockHeritageHero, R"({"hallId": "Hall001", "slotId": "Hall001_S1", "heritageId": "Heritage_H002"})"},
        {kChangeHeritageHero, R"({"hallId": "Hall001", "slotId": "Hall001_S1", "heritageId": "Heritage_H002"})"},
        {kUnLockHeritageSkill, R"({"hallId": "Hall001"})"},
        {kUpHeritageSkill, R"({"hallId": "Hall001"})"},
        {kGetHeritageTask, "{}"},
        {kGetHeritageMaxTask, "{}"},
        {kPotentialStart, R"({"heroId": "H014", "index": 1})"},
        {kPotentialUp, R"({"heroId": "H012", "index": 1})"},
        {kPotentialBreak, R"({"heroId": "H002", "index": 2})"},
        {kPotentialCancelSkill, R"({"heroId": "H002", "index": 1})"},
        {kUpSectCatalog, R"({"sectId": "Sect_3"})"},
        {kUpSectPosture, R"({"postureId": "Sect_3_P1"})"},
        {kEndSectCd, R"({"id": "Sect_4"})"},
        {kPutSignet, R"({"signetId": "SectSignet_1", "index": 1, "pieceId": "2"})"},
        {kUpSignet, R"({"pieceId": "2", "cost": ["1", "3"]})"},
        {kEmbattle, R"({"teamId": "MAIN", "team": {"waves": [{"1": "H002", "2": "H012"}], "sub": {}}})"},
        {kAutoEmbattle, R"({"teamId": "MAIN"})"},
        {kChangePlayerName, R"({"nickname": "TarvikII"})"},
        {kChangePlayerSlogan, R"({"slogan": "Ticket first."})"},
        {kUseItem, R"({"itemId": "IM_BoxSnippetR", "amount": 2, "index": 2})"},
        {kSellItem, R"({"itemId": "IM_Cocoa2", "amount": 3})"},
        {kComposeItem, R"({"itemId": "IM_FH002_E3", "amount": 2})"},
        {kComposeHero, R"({"itemId": "IM_FH224"})"},
        {kDecombineSoulItem, R"({"itemId": "IM_FSoul1001", "amount": 3})"},
        {kTransferSoulEssence, R"({"itemId": "IM_FSoul1001", "amount": 3})"},
        {kBuyEnergy, "{}"},
        {kBuyGold, R"({"times": 2})"},
        {kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 3})"},
        {kBuyRareFood, R"({"itemId": "IM_Food03", "amount": 3})"},
        {kChangeSuperDebris, R"({"amount": 3})"},
        {kRecruit, R"({"poolId": "HeroDiamondTen"})"},
        {kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})"},
        {kOpenRecruitBox, R"({"times": 5})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
