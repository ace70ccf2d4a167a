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
///     ...           every other feature's own part: see PlayerSync
///
/// Deletions name what to remove: {player: {bag: {"IM_X": 1}, develop: {souls: {"1001": 1}}}}.
namespace qel::protocol::develop {

/// Where a player's heroes and goods stand, for PlayerData::set and remove.
inline const std::string kPlayer = "player.";
inline const std::string kDevelop = "player.develop.";
inline std::string heroPath(std::string_view hero, std::string_view field = {}) {
  return kDevelop + "heroes." + std::string(hero) + (field.empty() ? "" : "." + std::string(field));
}
inline std::string soulPath(std::string_view soul) { return kDevelop + "souls." + std::string(soul); }

// --- what several requests ask for and get

struct OneHero {
  std::string heroId;
  FIELDS(heroId)
};
/// So much of a thing in the bag; one, where it is left out.
struct Thing {
  std::string itemId;
  std::optional<Count> amount;
  FIELDS(itemId, amount)
};
struct Given {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};

// --- heroes. Some things can be asked for in two ways; this server treats them alike.

inline constexpr Ask<> kBuySkillPoint{10116};
inline constexpr Ask<OneHero> kHeroStarUp{10203}, kNewHeroStarUp{10245};
inline constexpr Ask<OneHero> kHeroEvolutionUp{10205};

struct Eaten {
  std::string itemId;
  Count amount;
  FIELDS(itemId, amount)
};
struct FedHero {
  std::string heroId;
  std::vector<Eaten> items;
  FIELDS(heroId, items)
};
inline constexpr Ask<FedHero> kHeroLvlUp{10204}, kUseCommonExpItems{10218};
/// With items that lift a hero above the player's level.
inline constexpr Ask<FedHero> kUseSpExpItems{10219};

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
/// Each skill by so many levels.
struct AllSkillSteps {
  std::string heroId;
  Whole<1, 1000> upTimes;
  FIELDS(heroId, upTimes)
};
inline constexpr Ask<AllSkillSteps> kHeroSkillQuickLvUp{10227};
/// Refused, since that skill follows the stars.
inline constexpr Ask<OneHero> kHeroVelarSkillUp{10228};

struct InnerPoint {
  std::string heroId;
  Count index;
  FIELDS(heroId, index)
};
inline constexpr Ask<InnerPoint> kUpInnerAttributePoint{10207};
/// The next page.
inline constexpr Ask<OneHero> kUpInnerAttribute{10226};

/// Snippets of any hero of a rarity become those of one hero, which it names.
inline constexpr Ask<Thing, Given> kDebrisChange{10208};
/// Materials that star-ups leave alone.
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
/// By hero, its place among those of all players.
struct HeroPlaces {
  std::map<std::string, int> ranks;
  FIELDS(ranks)
};
inline constexpr Ask<Nothing, HeroPlaces> kHeroesRank{10243};

// --- Shadows

struct OneSoul {
  std::string soulId;
  FIELDS(soulId)
};
/// By itself, or by the slot where it is worn.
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
/// What it is made from: by place of its recipe ("Item1"), ids of souls and items.
struct SoulFromOthers {
  std::string soulId;
  std::map<std::string, std::vector<std::string>> costList;
  FIELDS(soulId, costList)
};
inline constexpr Ask<HeroSlot> kSoulUnlock{10210}, kAwakenHeroSoulSlot{10229};
inline constexpr Ask<SoulOrSlot> kSoulUpByItem{10212}, kUpHeroSoul{10231};
/// Its materials are paid by their worth.
inline constexpr Ask<SoulOrSlot> kSoulUpByDiamond{10213};
/// From its pieces.
inline constexpr Ask<OneSoul> kGetHeroSoul{10230};
inline constexpr Ask<WornSoul> kPutHeroSoul{10232}, kDownHeroSoul{10233};
inline constexpr Ask<MovedSoul> kDownAndPutHeroSoul{10235};
inline constexpr Ask<OneSoul, Given> kSoulFreeRebirth{10236}, kSoulCostRebirth{10237};
inline constexpr Ask<SoulFromOthers, OneSoul> kCompareHeroSoulItem{10234}, kHeroSoulCompare{10244};

// --- costume

struct OnePiece {
  std::string heroId, equipId;
  FIELDS(heroId, equipId)
};
inline constexpr Ask<OnePiece> kUpEquipLevel{10601}, kUpEquipStar{10602}, kUpEquipQuality{10604};
/// As many levels as can be paid; with no piece named, of the whole costume, and finer cuts on the way. Where pieces
/// are equally far, `first` goes before the others.
struct MuchSewing {
  std::string heroId;
  std::optional<std::string> equipId, first;
  FIELDS(heroId, equipId, first)
};
inline constexpr Ask<MuchSewing> kOnceUpEquipLevel{10605};
/// Missing trimmings are paid by their worth.
inline constexpr Ask<OnePiece> kUpEquipQualityByDiamond{10606};
/// Awakens the piece; a hero's relation names its piece, too.
inline constexpr Ask<OnePiece> kAwakenEquip{10603};
struct OneRelation {
  std::string heroId, relationId;
  FIELDS(heroId, relationId)
};
inline constexpr Ask<OneRelation> kRelationUnlock{10222}, kRelationLvlUp{10223};

struct RefinedPiece {
  std::string heroId, equipId;
  std::optional<bool> special;
  // Slots that stay as they are.
  std::optional<std::vector<std::string>> locks;
  FIELDS(heroId, equipId, special, locks)
};
inline constexpr Ask<RefinedPiece> kEquipRefine{10609};
inline constexpr Ask<OnePiece> kEquipRefineSave{10610}, kEquipRefineUpLimit{10611}, kEquipRefineUpLimitSave{10612},
    kClearEquipRefineLimit{10613};

// --- fresh sheets

struct FreshSheet {
  std::string heroId;
  // For stars: of which piece.
  std::optional<Whole<1, 4>> equipType;
  FIELDS(heroId, equipType)
};
struct GivenBack {
  Written<std::vector<Reward>> reward;
  FIELDS(reward)
};
inline constexpr Ask<FreshSheet, GivenBack> kHeroExpReborn{10238}, kHeroQualityReborn{10239}, kHeroSkillReborn{10240},
    kEquipQualityReborn{10607}, kEquipStarReborn{10608};

// --- heritage, potential

struct OneHall {
  std::string hallId;
  FIELDS(hallId)
};
struct HungMask {
  std::string hallId, slotId, heritageId;
  FIELDS(hallId, slotId, heritageId)
};
/// What the masks of a hall are to be worth; the reward comes by letter.
struct HeritageTask {
  enum class Status { kProgress = 0, kTimed = 1, kOver = 2 };
  // A row of "Activity"
  std::string activityId;
  Status status = Status::kProgress;
  double progress = 0;
  // Server time in milliseconds.
  std::int64_t endTime = 0;
  bool unlocked = true;
  FIELDS(activityId, status, progress, endTime, unlocked)
};
struct HallTasks {
  std::vector<HeritageTask> tasks;
  FIELDS(tasks)
};
inline constexpr Ask<OneHall> kUnLockHeritage{14101}, kUnLockHeritageSkill{14104}, kUpHeritageSkill{14105};
inline constexpr Ask<HungMask> kUnLockHeritageHero{14102}, kChangeHeritageHero{14103};
inline constexpr Ask<Nothing, HallTasks> kGetHeritageTask{14106}, kGetHeritageMaxTask{14107};

struct OneCrease {
  std::string heroId;
  Whole<1, 8> index;
  FIELDS(heroId, index)
};
inline constexpr Ask<OneCrease> kPotentialStart{14301}, kPotentialUp{14302}, kPotentialBreak{14303};
/// Puts the skill of a break aside, or takes it up again.
inline constexpr Ask<OneCrease> kPotentialCancelSkill{14304};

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
struct TeamNow {
  Value team;
  FIELDS(team)
};
inline constexpr Ask<SavedTeam, TeamNow> kEmbattle{10301};
/// Only a proposal; the player saves it.
inline constexpr Ask<TeamName, TeamNow> kAutoEmbattle{10302};

struct NewName {
  std::string nickname;
  FIELDS(nickname)
};
struct Renamed {
  // A text key: why not.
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
  // index: the choice from a select box, from 1.
  std::optional<Count> amount, index;
  FIELDS(itemId, amount, index)
};
inline constexpr Ask<UsedItem, Given> kUseItem{10321};
inline constexpr Ask<Thing, Given> kSellItem{10322}, kComposeItem{10323}, kComposeHero{10324};
/// Pieces of a soul that the player has already.
inline constexpr Ask<Thing, Given> kDecombineSoulItem{10325}, kTransferSoulEssence{10326};

struct EnergyBought {
  std::int64_t addNum = 0;
  FIELDS(addNum)
};
inline constexpr Ask<Nothing, EnergyBought> kBuyEnergy{10327};
struct GoldTimes {
  std::optional<Whole<1, 100>> times;
  FIELDS(times)
};
/// One buy after the other; now and then one counts double.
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
/// For whom, if that matters to the price.
struct DrinkBought {
  std::string itemId;
  std::optional<Count> amount;
  std::optional<std::string> heroId;
  FIELDS(itemId, amount, heroId)
};
inline constexpr Ask<DrinkBought, Given> kBuyEatItem{10329};
struct SuperDebris {
  Count amount;
  FIELDS(amount)
};
inline constexpr Ask<SuperDebris, Given> kChangeSuperDebris{10330};
inline constexpr Ask<Thing, Given> kBuyRareFood{10331};

// --- recruiting

struct OneDraw {
  std::string poolId;
  // Whoever saves Invitations pays the whole price.
  std::optional<bool> savesCoupons;
  FIELDS(poolId, savesCoupons)
};
struct DrawBox {
  Count times;
  FIELDS(times)
};
inline constexpr Ask<OneDraw, Given> kRecruit{10341}, kFreeRecruit{10342};
inline constexpr Ask<DrawBox, Given> kOpenRecruitBox{10343};

// --- schools and signets

struct OneSect {
  std::string sectId;
  FIELDS(sectId)
};
struct OnePosture {
  std::string postureId;
  FIELDS(postureId)
};
struct OneRest {
  // A key of cdQueue.
  std::string id;
  FIELDS(id)
};
struct PutPiece {
  std::string signetId;
  Whole<1, 100> index;
  // Nothing or "" takes it off.
  std::optional<std::string> pieceId;
  FIELDS(signetId, index, pieceId)
};
struct FedPiece {
  std::string pieceId;
  std::vector<std::string> cost;
  FIELDS(pieceId, cost)
};
inline constexpr Ask<OneSect> kUpSectCatalog{10351};
inline constexpr Ask<OnePosture> kUpSectPosture{10352};
inline constexpr Ask<OneRest> kEndSectCd{10355};
inline constexpr Ask<PutPiece> kPutSignet{10353};
inline constexpr Ask<FedPiece> kUpSignet{10354};

/// Why a request was refused. Each has a text of its number.
enum ResultCode : int {
  kBadRequest = GS_BAD_REQUEST,
  // An item or a currency is short.
  kNotEnough = 20002,
  kHeroNotOwned = 20003,
  // At the highest level for now.
  kLevelLimit = 20004,
  kConditionMissing = 20005,
  kLocked = 20006,
  kNoTimesLeft = 20007,
  // Stamina would not fit.
  kFull = 20008,
  kAlreadyDone = 20009,
  kNotForSale = 20010,
  // What was used or raised a moment ago.
  kCoolingDown = 20011,
};

}  // namespace qel::protocol::develop
