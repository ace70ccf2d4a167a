#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Ask.h"
#include "protocol/ResultCode.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about heroes, goods, teams and the player: requests, result codes, and the
/// shape of the player's data.
///
/// The player's data is one tree. The login sends it whole; answers and pushes carry the changed parts ("d") and the
/// removed ones ("del") at the same places. Numbers may come as texts. Null changes nothing, and false changes only
/// a boolean.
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
///         paid        {HeroRebornType: {item id: amount}}: what was spent, to be given back by a reset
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
///     ...           every other feature's own part: see PlayerSync
///
/// Deletions name what to remove: {player: {bag: {"IM_X": 1}, develop: {souls: {"1001": 1}}}}.
namespace qel::protocol::develop {

/// Paths in the player's data, for PlayerData::set and remove.
inline const std::string kPlayer = "player.";
inline const std::string kDevelop = "player.develop.";
inline std::string heroPath(std::string_view hero, std::string_view field = {}) {
  return kDevelop + "heroes." + std::string(hero) + (field.empty() ? "" : "." + std::string(field));
}
inline std::string soulPath(std::string_view soul) { return kDevelop + "souls." + std::string(soul); }

// --- parameters and replies that several requests share

struct OneHero {
  std::string heroId;
  FIELDS(heroId)
};
/// An item of the bag. Left out, `amount` is 1.
struct ItemAmount {
  std::string itemId;
  std::optional<Count> amount;
  FIELDS(itemId, amount)
};
/// What the player got for a request.
struct Given {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};

// --- heroes. Some things can be asked for with either of two requests, which the server treats alike

inline constexpr Ask<> kBuySkillPoint{10116};
inline constexpr Ask<OneHero> kHeroStarUp{10203}, kNewHeroStarUp{10245};
inline constexpr Ask<OneHero> kHeroEvolutionUp{10205};

struct UsedExpItem {
  std::string itemId;
  Count amount;
  FIELDS(itemId, amount)
};
struct ExpItemsForHero {
  std::string heroId;
  std::vector<UsedExpItem> items;
  FIELDS(heroId, items)
};
inline constexpr Ask<ExpItemsForHero> kHeroLvlUp{10204}, kUseCommonExpItems{10218};
/// Feeds items that can raise a hero above the player's level.
inline constexpr Ask<ExpItemsForHero> kUseSpExpItems{10219};

struct HeroSlot {
  std::string heroId, slotId;
  FIELDS(heroId, slotId)
};
struct SkillSteps {
  std::string heroId, slotId;
  std::optional<Whole<1, 100>> upTimes;
  FIELDS(heroId, slotId, upTimes)
};
inline constexpr Ask<SkillSteps> kHeroSkillUp{10206};
inline constexpr Ask<HeroSlot> kUnLockHeroSkill{10211};
/// Raises each skill of the hero by up to `upTimes` levels.
struct AllSkillSteps {
  std::string heroId;
  Whole<1, 1000> upTimes;
  FIELDS(heroId, upTimes)
};
inline constexpr Ask<AllSkillSteps> kHeroSkillQuickLvUp{10227};
/// Always refused, because this skill rises with the hero's stars.
inline constexpr Ask<OneHero> kHeroVelarSkillUp{10228};

struct InnerPoint {
  std::string heroId;
  Count index;
  FIELDS(heroId, index)
};
inline constexpr Ask<InnerPoint> kUpInnerAttributePoint{10207};
/// Turns to the next page, when all points of this one are active.
inline constexpr Ask<OneHero> kUpInnerAttribute{10226};

/// Exchanges pieces that fit every hero of a rarity for pieces of one hero: `itemId` names these.
inline constexpr Ask<ItemAmount, Given> kDebrisChange{10208};
/// Materials that star-ups must not use up, in place of those that were locked before.
struct LockedItems {
  std::vector<std::string> items;
  FIELDS(items)
};
inline constexpr Ask<LockedItems> kHeroStarLockItems{10247}, kStarUpLock{10305};

struct SharedHero {
  std::string shareId;
  FIELDS(shareId)
};
/// {nickName, relations: [{id, level, lock}], hero}
struct HeroToShow {
  Value viewData;
  FIELDS(viewData)
};
inline constexpr Ask<OneHero, SharedHero> kShareHeroRelation{10224};
inline constexpr Ask<SharedHero, HeroToShow> kFindHeroRelationShare{10225};
/// {hero id: the rank of the player's hero by combat among all players who have that hero}
struct HeroRanks {
  std::map<std::string, int> ranks;
  FIELDS(ranks)
};
inline constexpr Ask<Nothing, HeroRanks> kHeroesRank{10243};

// --- souls

struct OneSoul {
  std::string soulId;
  FIELDS(soulId)
};
/// A soul is named by its id, or by the slot where it is worn.
struct SoulOrSlot {
  std::optional<std::string> soulId, heroId, slotId;
  FIELDS(soulId, heroId, slotId)
};
struct WornSoul {
  std::string heroId, slotId, soulId;
  FIELDS(heroId, slotId, soulId)
};
struct MovedSoul {
  std::string fromHeroId, fromSlotId, heroId, slotId, soulId;
  FIELDS(fromHeroId, fromSlotId, heroId, slotId, soulId)
};
/// The souls and items that are used up: {place in the recipe, such as "Item1": their ids}.
struct SoulFromOthers {
  std::string soulId;
  std::map<std::string, std::vector<std::string>> costList;
  FIELDS(soulId, costList)
};
/// kSoulUnlock and kAwakenHeroSoulSlot give a hero's fixed soul, once its slot is open, to players who lack it.
inline constexpr Ask<HeroSlot> kSoulUnlock{10210}, kAwakenHeroSoulSlot{10229};
inline constexpr Ask<SoulOrSlot> kSoulUpByItem{10212}, kUpHeroSoul{10231};
/// Raises a soul for diamonds in place of the materials.
inline constexpr Ask<SoulOrSlot> kSoulUpByDiamond{10213};
/// Makes a soul from its pieces.
inline constexpr Ask<OneSoul> kGetHeroSoul{10230};
inline constexpr Ask<WornSoul> kPutHeroSoul{10232}, kDownHeroSoul{10233};
inline constexpr Ask<MovedSoul> kDownAndPutHeroSoul{10235};
/// Sets a soul back to level 1. The second request costs diamonds and gives everything back, the first one a part.
inline constexpr Ask<OneSoul, Given> kSoulFreeRebirth{10236}, kSoulCostRebirth{10237};
/// Makes a soul in the soul temple.
inline constexpr Ask<SoulFromOthers, OneSoul> kCompareHeroSoulItem{10234}, kHeroSoulCompare{10244};

// --- equipment, which players know as costumes

struct OnePiece {
  std::string heroId, equipId;
  FIELDS(heroId, equipId)
};
inline constexpr Ask<OnePiece> kUpEquipLevel{10601}, kUpEquipStar{10602}, kUpEquipQuality{10604};
/// Raises a piece by as many levels as the player can pay. Without `equipId` it raises all pieces of the hero, and
/// their quality where that is needed; of pieces that are equally far it raises `first` before the others.
struct ManyEquipLevels {
  std::string heroId;
  std::optional<std::string> equipId, first;
  FIELDS(heroId, equipId, first)
};
inline constexpr Ask<ManyEquipLevels> kOnceUpEquipLevel{10605};
/// Raises a piece's quality, with diamonds in place of missing materials.
inline constexpr Ask<OnePiece> kUpEquipQualityByDiamond{10606};
/// Awakens the piece. kRelationUnlock and kRelationLvlUp do the same for the piece to which a relation belongs.
inline constexpr Ask<OnePiece> kAwakenEquip{10603};
struct OneRelation {
  std::string heroId, relationId;
  FIELDS(heroId, relationId)
};
inline constexpr Ask<OneRelation> kRelationUnlock{10222}, kRelationLvlUp{10223};

struct RefinedPiece {
  std::string heroId, equipId;
  std::optional<bool> special;
  // The refine slots that keep their numbers.
  std::optional<std::vector<std::string>> locks;
  FIELDS(heroId, equipId, special, locks)
};
inline constexpr Ask<RefinedPiece> kEquipRefine{10609};
inline constexpr Ask<OnePiece> kEquipRefineSave{10610}, kEquipRefineUpLimit{10611}, kEquipRefineUpLimitSave{10612},
    kClearEquipRefineLimit{10613};

// --- resets, which take growth back and return what was paid

struct HeroReset {
  std::string heroId;
  // The piece whose stars are reset, from 1; left out for all other resets.
  std::optional<Whole<1, 4>> equipType;
  FIELDS(heroId, equipType)
};
struct GivenBack {
  Written<std::vector<Reward>> reward;
  FIELDS(reward)
};
inline constexpr Ask<HeroReset, GivenBack> kHeroExpReborn{10238}, kHeroQualityReborn{10239}, kHeroSkillReborn{10240},
    kEquipQualityReborn{10607}, kEquipStarReborn{10608};

// --- heritage, potential

struct OneHall {
  std::string hallId;
  FIELDS(hallId)
};
struct PlacedMask {
  std::string hallId, slotId, heritageId;
  FIELDS(hallId, slotId, heritageId)
};
/// A goal for the value of the masks in a hall. Its reward comes by mail.
struct HeritageTask {
  // kTimed: the goal is reached, and its mail still holds the reward. kOver: the reward was taken or has run out.
  enum class Status { kProgress = 0, kTimed = 1, kOver = 2 };
  // A row of "Activity"
  std::string activityId;
  Status status = Status::kProgress;
  double progress = 0;
  // Server ms at which the reward runs out; 0 until the goal is reached.
  std::int64_t endTime = 0;
  bool unlocked = true;
  FIELDS(activityId, status, progress, endTime, unlocked)
};
struct HallTasks {
  std::vector<HeritageTask> tasks;
  FIELDS(tasks)
};
inline constexpr Ask<OneHall> kUnLockHeritage{14101}, kUnLockHeritageSkill{14104}, kUpHeritageSkill{14105};
inline constexpr Ask<PlacedMask> kUnLockHeritageHero{14102}, kChangeHeritageHero{14103};
inline constexpr Ask<Nothing, HallTasks> kGetHeritageTask{14106}, kGetHeritageMaxTask{14107};

struct OnePotential {
  std::string heroId;
  Whole<1, 8> index;
  FIELDS(heroId, index)
};
inline constexpr Ask<OnePotential> kPotentialStart{14301}, kPotentialUp{14302}, kPotentialBreak{14303};
/// Switches the skill that a break has given off, or on again.
inline constexpr Ask<OnePotential> kPotentialCancelSkill{14304};

// --- teams and profile

struct TeamName {
  std::string teamId;
  FIELDS(teamId)
};
struct SavedTeam {
  std::string teamId;
  // {waves, sub}, as in the player's data.
  Value team;
  FIELDS(teamId, team)
};
/// The team that was saved or is proposed, as {waves, sub}.
struct TeamReply {
  Value team;
  FIELDS(team)
};
inline constexpr Ask<SavedTeam, TeamReply> kEmbattle{10301};
/// Proposes the strongest team. It is not saved.
inline constexpr Ask<TeamName, TeamReply> kAutoEmbattle{10302};

struct NewName {
  std::string nickname;
  FIELDS(nickname)
};
struct Renamed {
  // A text key that tells why the name is refused; left out when the name was changed.
  std::optional<std::string> errorCode;
  FIELDS(errorCode)
};
struct NewSlogan {
  std::string slogan;
  FIELDS(slogan)
};
inline constexpr Ask<NewName, Renamed> kChangePlayerName{10303};
inline constexpr Ask<NewSlogan> kChangePlayerSlogan{10304};

// --- bag

struct UsedItem {
  std::string itemId;
  // index: which reward the player chooses from a select box, from 1.
  std::optional<Count> amount, index;
  FIELDS(itemId, amount, index)
};
inline constexpr Ask<UsedItem, Given> kUseItem{10321};
inline constexpr Ask<ItemAmount, Given> kSellItem{10322}, kComposeItem{10323}, kComposeHero{10324};
/// Changes pieces of a soul that the player already has into crystals.
inline constexpr Ask<ItemAmount, Given> kDecombineSoulItem{10325}, kTransferSoulEssence{10326};

struct EnergyBought {
  std::int64_t addNum = 0;
  FIELDS(addNum)
};
inline constexpr Ask<Nothing, EnergyBought> kBuyEnergy{10327};
struct GoldTimes {
  std::optional<Whole<1, 100>> times;
  FIELDS(times)
};
/// Each purchase by itself: some give twice the gold, with the factor 2.
struct GoldBought {
  struct Buy {
    std::int64_t gold = 0;
    int factor = 1;
    FIELDS(gold, factor)
  };
  std::vector<Buy> golds;
  FIELDS(golds)
};
inline constexpr Ask<GoldTimes, GoldBought> kBuyGold{10328};
/// `heroId`: the hero who will get the items, since effects make them cheaper for some heroes.
struct BoughtExpItem {
  std::string itemId;
  std::optional<Count> amount;
  std::optional<std::string> heroId;
  FIELDS(itemId, amount, heroId)
};
inline constexpr Ask<BoughtExpItem, Given> kBuyEatItem{10329};
/// Exchanges pieces that fit every hero of a rarity for such pieces of the next rarity, `amount` times.
struct SuperDebris {
  Count amount;
  FIELDS(amount)
};
inline constexpr Ask<SuperDebris, Given> kChangeSuperDebris{10330};
inline constexpr Ask<ItemAmount, Given> kBuyRareFood{10331};

// --- recruiting

struct OneDraw {
  std::string poolId;
  // Keeps the coupons that the player has, and pays the whole price.
  std::optional<bool> savesCoupons;
  FIELDS(poolId, savesCoupons)
};
/// Opens the box for this number of draws.
struct DrawBox {
  Count times;
  FIELDS(times)
};
inline constexpr Ask<OneDraw, Given> kRecruit{10341}, kFreeRecruit{10342};
inline constexpr Ask<DrawBox, Given> kOpenRecruitBox{10343};

// --- sects and signets

struct OneSect {
  std::string sectId;
  FIELDS(sectId)
};
struct OnePosture {
  std::string postureId;
  FIELDS(postureId)
};
struct OneCoolDown {
  // The key in `cdQueue` of the cool-down to end.
  std::string id;
  FIELDS(id)
};
struct PutPiece {
  std::string signetId;
  Whole<1, 100> index;
  // The signet to put there. Left out or "", the place is emptied.
  std::optional<std::string> pieceId;
  FIELDS(signetId, index, pieceId)
};
struct RaisedSignet {
  std::string pieceId;
  // The signets that are used up to raise it.
  std::vector<std::string> cost;
  FIELDS(pieceId, cost)
};
inline constexpr Ask<OneSect> kUpSectCatalog{10351};
inline constexpr Ask<OnePosture> kUpSectPosture{10352};
inline constexpr Ask<OneCoolDown> kEndSectCd{10355};
inline constexpr Ask<PutPiece> kPutSignet{10353};
inline constexpr Ask<RaisedSignet> kUpSignet{10354};

/// Why a request was refused. The text for players has the number as its key.
enum ResultCode : int {
  kBadRequest = GS_BAD_REQUEST,
  // The player has too little of an item or a currency.
  kNotEnough = 20002,
  kHeroNotOwned = 20003,
  // The level can't rise any further for now.
  kLevelLimit = 20004,
  kConditionMissing = 20005,
  kLocked = 20006,
  kNoTimesLeft = 20007,
  // The player can't hold that much stamina.
  kFull = 20008,
  kAlreadyDone = 20009,
  kNotForSale = 20010,
  // The player has to wait before the same can be used or raised again.
  kCoolingDown = 20011,
};

}  // namespace qel::protocol::develop
