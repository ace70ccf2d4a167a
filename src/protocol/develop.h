#pragma once

#include <string>
#include <string_view>

#include "protocol/ResultCode.h"

/// What client and server say to each other about heroes, goods, teams and the player: opcodes, result codes, and the
/// shape of the player's data.
///
/// The player's data is one tree. The login sends it whole; answers and pushes carry the changed parts ("d") and the
/// removed ones ("del") at the same places. Numbers may come as texts. Absent, null and false leave a value alone.
///
///   player
///     rid nickname slogan level exp vipLevel vipExp createTime (ms) isNew worldLevel topHeroesCombat
///     heroCombats {hero id: combat}: as of the last login, for comparisons among players
///     headImg headFrame hasHeadImg {id: 1} headFrames {id: 1} groupId gbTitle gbTitleEndTime (ms)
///     combo {effect: state} bonusRewardInfo {giftedId} leftShareRewardTimes
///     bag         {item or currency id: {count, time}}: time of the last recovery or use, server ms
///     timeRecord  {TimeRecordType: {time}}: how often something was done since its last reset
///     teams       {TeamType: {waves: [{position: hero id}], sub: {position: hero id}}}
///     drawInfo
///       pools     {pool: {freeTime, freeCount}}
///       counters  {counter: draws ever}, daily {counter: draws today}
///       boxTimes  draws this week, boxes {threshold: 1}
///       last      {serial, poolId, rewards}: the newest draw, so that it is shown even if its answer was lost
///     develop
///       heroes    {hero id: a hero}
///         level exp expPool star quality, rarity once it has been raised
///         skills      {slot: {skillId, level, lock}}: lock is a SkillLockState
///         equips      {piece id: {level, star, quality, qualityId, evolve, equipRefineInfo}}
///           equipRefineInfo  {slot: {equipRefineAttr, tempAttrRefine, tempUpperLimit, rebornLock}}
///                            the first three are {num, limit}
///         souls       {slot: {soulId}}
///         paid        {HeroRebornType: {item id: amount}}: for what a fresh sheet takes back
///         innerAttr   {page, list: {index from 0: SkillLockState}, sum: {attribute: number}}
///         potentials  {"1" to "8": {lv, open, broken, cancelled}}
///       souls       {soul id: {level}}
///       reborn      {HeroRebornType: {times}}: today
///       sectInfo
///         sects       {sect id: {catalog: {level, lock}, postures: {posture id: {level, lock, quality}}}}
///                     lock is a SectLockType
///         cdQueue     {sect id, for its catalog, or posture id: server ms until which it can't be raised}
///       signetInfo
///         signets       {piece id: {id, level, exp, lock}}: id is a row of "SignetPiece"
///         signetForms   {board id: {pieces: {position: piece id}}}
///       inheritanceMuseumData  {hall id: {status, skill: {level}, slots: {slot: {heroId}}, heroes: {id: {status}}}}
///       starUpLock  {item id: 1}: materials that star-ups leave alone
///       artifacts, developTaskCenter, collectInfo: their features' own
///     ...           every other feature's own part: see PlayerPart
///
/// Deletions name what to remove: {player: {bag: {"IM_X": 1}, develop: {souls: {"1001": 1}}}}.
namespace qel::protocol::develop {

/// Where a player's heroes and goods stand, for PlayerData::set and remove.
inline const std::string kPlayer = "player.";
inline const std::string kDevelop = "player.develop.";
inline std::string heroPath(std::string_view hero, std::string_view field = {}) {
  return kDevelop + "heroes." + std::string(hero) + (field.empty() ? "" : "." + std::string(field));
}

/// Each with what it takes, and after the arrow what it gives beside the changes to the player's data. Some ask for the
/// same thing in two ways; the local server then treats them alike.
enum Opcode : int {
  // heroes
  kBuySkillPoint = 10116,          // {}
  kHeroStarUp = 10203,             // {heroId}
  kHeroLvlUp = 10204,              // as kUseCommonExpItems
  kHeroEvolutionUp = 10205,        // {heroId}
  kHeroSkillUp = 10206,            // {heroId, slotId, upTimes}
  kUpInnerAttributePoint = 10207,  // {heroId, index}
  kDebrisChange = 10208,           // {itemId, amount} -> {rewards}: itemId is the hero's own Snippet
  kSoulUnlock = 10210,             // as kAwakenHeroSoulSlot
  kUnLockHeroSkill = 10211,        // {heroId, slotId}
  kSoulUpByItem = 10212,           // {soulId}, or {heroId, slotId} for the one worn there
  kSoulUpByDiamond = 10213,        // the same, its materials paid by their worth
  kUseCommonExpItems = 10218,      // {heroId, items: [{itemId, amount}]}
  kUseSpExpItems = 10219,          // the same with items that lift a hero above the player's level
  kRelationUnlock = 10222,         // {heroId, relationId}
  kRelationLvlUp = 10223,          // {heroId, relationId}
  kShareHeroRelation = 10224,      // {heroId} -> {shareId}
  kFindHeroRelationShare = 10225,  // {shareId} -> {viewData: {nickName, hero, relations: [{id, level, lock}]}}
  kUpInnerAttribute = 10226,       // {heroId}: the next page
  kHeroSkillQuickLvUp = 10227,     // {heroId, upTimes}
  kHeroVelarSkillUp = 10228,       // {heroId}: refused, since that skill follows the stars
  kAwakenHeroSoulSlot = 10229,     // {heroId, slotId}
  kGetHeroSoul = 10230,            // {soulId}: from its pieces
  kUpHeroSoul = 10231,             // as kSoulUpByItem
  kPutHeroSoul = 10232,            // {heroId, slotId, soulId}
  kDownHeroSoul = 10233,           // {heroId, slotId, soulId}
  kCompareHeroSoulItem = 10234,    // as kHeroSoulCompare
  kDownAndPutHeroSoul = 10235,     // {fromHeroId, fromSlotId, heroId, slotId, soulId}
  kSoulFreeRebirth = 10236,        // {soulId} -> {rewards}
  kSoulCostRebirth = 10237,        // {soulId} -> {rewards}
  kHeroExpReborn = 10238,          // {heroId} -> {reward}
  kHeroQualityReborn = 10239,      // {heroId} -> {reward}
  kHeroSkillReborn = 10240,        // {heroId} -> {reward}
  kHeroesRank = 10243,             // {} -> {ranks: {hero id: place among all players}}
  kHeroSoulCompare = 10244,        // {soulId, costList: {"Item1": [soul or item id]}} -> {soulId}
  kNewHeroStarUp = 10245,          // {heroId}
  kHeroStarLockItems = 10247,      // as kStarUpLock

  // equipment
  kUpEquipLevel = 10601,  // {heroId, equipId}, like all of these
  kUpEquipStar = 10602,
  kFadteEquipStar = 10603,  // awakens the piece
  kUpEquipQuality = 10604,
  kOnceUpEquipLevel = 10605,        // as many levels as can be paid
  kUpEquipQualityByDimond = 10606,  // missing trimmings are paid by their worth
  kEquipQualityReborn = 10607,      // {heroId} -> {reward}: of all its pieces
  kEquipStarReborn = 10608,         // {heroId, equipType: 1 to 4} -> {reward}
  kEquipRefine = 10609,             // and {special, locks: [slot]}
  kEquipRefineSave = 10610,
  kEquipRefineUpLimit = 10611,  // and {item, locks: [slot]}
  kEquipRefineUpLimitSave = 10612,
  kClearEquipRefineLimit = 10613,

  // heritage, potential
  kUnLockHeritage = 14101,       // {hallId}
  kUnLockHeritageHero = 14102,   // as kChangeHeritageHero
  kChangeHeritageHero = 14103,   // {hallId, slotId, heritageId}
  kUnLockHeritageSkill = 14104,  // as kUpHeritageSkill
  kUpHeritageSkill = 14105,      // {hallId}
  kGetHeritageTask = 14106,      // {} -> {tasks}
  kGetHeritageMaxTask = 14107,   // {} -> {tasks}
  kPotentialStart = 14301,       // {heroId, index: 1 to 8}, like all of these
  kPotentialUp = 14302,
  kPotentialBreak = 14303,
  kPotentialCancelSkill = 14304,  // puts the skill of a break aside, or takes it up again

  // teams and profile
  kEmbattle = 10301,            // {teamId, team: {waves, sub}} -> {team}
  kAutoEmbattle = 10302,        // {teamId} -> {team}
  kChangePlayerName = 10303,    // {nickname} -> {} or {errorCode}
  kChangePlayerSlogan = 10304,  // {slogan}
  kStarUpLock = 10305,          // {items: [item id]}

  // bag
  kUseItem = 10321,              // {itemId, amount, index} -> {rewards}; index: the choice from a select box, from 1
  kSellItem = 10322,             // {itemId, amount}
  kComposeItem = 10323,          // {itemId, amount} -> {rewards}
  kComposeHero = 10324,          // {itemId} -> {rewards}
  kDecombineSoulItem = 10325,    // {itemId, amount} -> {rewards}
  kTransferSoulEssence = 10326,  // {itemId, amount} -> {rewards}
  kBuyEnergy = 10327,            // {amount} -> {addNum}
  kBuyGold = 10328,              // {times} -> {golds: [{gold, factor}]}
  kBuyEatItem = 10329,           // {itemId, amount, heroId}: for whom, if that matters to the price
  kChangeSuperDebris = 10330,    // {amount}
  kBuyRareFood = 10331,          // {itemId, amount}

  // recruiting
  kRecruit = 10341,         // {poolId, heroId} -> {rewards}
  kFreeRecruit = 10342,     // {poolId} -> {rewards}
  kOpenRecruitBox = 10343,  // {times} -> {rewards}

  // sects and signets
  kUpSectCatalog = 10351,  // {sectId}
  kUpSectPosture = 10352,  // {postureId}
  kPutSignet = 10353,      // {signetId, index, pieceId}; no pieceId takes it off
  kUpSignet = 10354,       // {pieceId, cost: [piece id]}
  kEndSectCd = 10355,      // {id}: a key of cdQueue
};

/// Why a request was refused. Each has a text of its number.
enum ResultCode : int {
  kBadRequest = GS_BAD_REQUEST,
  kNotEnough = 20002,  // an item or a currency is short
  kHeroNotOwned = 20003,
  kLevelLimit = 20004,  // at the highest level for now
  kConditionMissing = 20005,
  kLocked = 20006,
  kNoTimesLeft = 20007,
  kFull = 20008,  // stamina would not fit
  kAlreadyDone = 20009,
  kNotForSale = 20010,
  kCoolingDown = 20011,  // what was used or raised a moment ago
};

}  // namespace qel::protocol::develop
