#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about heroes, goods, teams and the player: opcodes, result codes, and the
/// shape of the player's data.
///
/// The player's data is one tree. The login sends it whole; answers and pushes carry the changed parts ("d") and the
/// removed ones ("del") at the same places. Numbers may come as texts. Absent, null and false leave a value alone.
///
///   player
///     rid nickname slogan level exp vipLevel vipExp createTime (ms) isNew worldLevel topHeroesCombat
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
///         level exp expPool star quality
///         skills      {slot: {skillId, level, lock}}: lock is a SkillLockState
///         equips      {piece id: {level, star, quality, qualityId, evolve, equipRefineInfo}}
///           equipRefineInfo  {slot: {equipRefineAttr, tempAttrRefine, tempUpperLimit, rebornLock}}
///                            the first three are {num, limit}
///         souls       {slot: {soulId}}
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
///     ...           every other feature's own part; PlayerSync lists them all
///
/// Deletions name what to remove: {player: {bag: {"IM_X": 1}, develop: {souls: {"1001": 1}}}}.
namespace qel::protocol::develop {

/// Where a player's heroes and goods stand, for PlayerData::set and remove.
inline const std::string kPlayer = "player.";
inline const std::string kDevelop = "player.develop.";
inline std::string heroPath(std::string_view hero, std::string_view field = {}) {
  return kDevelop + "heroes." + std::string(hero) + (field.empty() ? "" : "." + std::string(field));
}

enum Opcode : int {
  // heroes
  kBuySkillPoint = 10116,
  kHeroStarUp = 10203,
  kHeroLvlUp = 10204,
  kHeroEvolutionUp = 10205,
  kHeroSkillUp = 10206,
  kUpInnerAttributePoint = 10207,
  kDebrisChange = 10208,
  kSoulUnlock = 10210,
  kUnLockHeroSkill = 10211,
  kSoulUpByItem = 10212,
  kSoulUpByDiamond = 10213,
  kUseCommonExpItems = 10218,
  kUseSpExpItems = 10219,
  kRelationUnlock = 10222,
  kRelationLvlUp = 10223,
  kShareHeroRelation = 10224,
  kFindHeroRelationShare = 10225,
  kUpInnerAttribute = 10226,
  kHeroSkillQuickLvUp = 10227,
  kHeroVelarSkillUp = 10228,
  kAwakenHeroSoulSlot = 10229,
  kGetHeroSoul = 10230,
  kUpHeroSoul = 10231,
  kPutHeroSoul = 10232,
  kDownHeroSoul = 10233,
  kCompareHeroSoulItem = 10234,
  kDownAndPutHeroSoul = 10235,
  kSoulFreeRebirth = 10236,
  kSoulCostRebirth = 10237,
  kHeroExpReborn = 10238,
  kHeroQualityReborn = 10239,
  kHeroSkillReborn = 10240,
  kHeroesRank = 10243,
  kHeroSoulCompare = 10244,
  kNewHeroStarUp = 10245,
  kHeroStarLockItems = 10247,

  // costume
  kUpEquipLevel = 10601,
  kUpEquipStar = 10602,
  kFadteEquipStar = 10603,
  kUpEquipQuality = 10604,
  kOnceUpEquipLevel = 10605,
  kUpEquipQualityByDimond = 10606,
  kEquipQualityReborn = 10607,
  kEquipStarReborn = 10608,
  kEquipRefine = 10609,
  kEquipRefineSave = 10610,
  kEquipRefineUpLimit = 10611,
  kEquipRefineUpLimitSave = 10612,
  kClearEquipRefineLimit = 10613,

  // heritage, potential
  kUnLockHeritage = 14101,
  kUnLockHeritageHero = 14102,
  kChangeHeritageHero = 14103,
  kUnLockHeritageSkill = 14104,
  kUpHeritageSkill = 14105,
  kGetHeritageTask = 14106,
  kGetHeritageMaxTask = 14107,
  kPotentialStart = 14301,
  kPotentialUp = 14302,
  kPotentialBreak = 14303,
  kPotentialCancelSkill = 14304,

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
  kBuyEatItem = 10329,           // {itemId, amount}
  kChangeSuperDebris = 10330,    // {amount}

  // casting
  kRecruit = 10341,         // {poolId, heroId} -> {rewards}
  kFreeRecruit = 10342,     // {poolId} -> {rewards}
  kOpenRecruitBox = 10343,  // {times} -> {rewards}

  // schools and stamps
  kUpSectCatalog = 10351,  // {sectId}
  kUpSectPosture = 10352,  // {postureId}
  kPutSignet = 10353,      // {signetId, index, pieceId}; no pieceId takes it off
  kUpSignet = 10354,       // {pieceId, cost: [piece id]}
  kEndSectCd = 10355,      // {id}: a key of cdQueue
};

/// Why a request was refused. Each has a text of its number.
enum ResultCode : int {
  kBadRequest = 20001,  // something the client should not have sent
  kNotEnough = 20002,   // an item or a currency is short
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
