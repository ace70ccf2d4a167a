#pragma once

#include <string_view>

namespace qel {

/// Names that tables, server and rules share, as they stand in tables and messages.

/// The currencies. Each id also works wherever an item id does.
struct CurrencyIdKind {
  static constexpr std::string_view kGold = "IR_Gold";
  static constexpr std::string_view kDiamond = "IR_Diamond";
  // Stamina
  static constexpr std::string_view kPower = "IR_Power";
  static constexpr std::string_view kSkillPoint = "IR_SkillPoint";
  static constexpr std::string_view kExp = "IR_Exp";
  static constexpr std::string_view kVipExp = "IR_VIPExp";
  // Experience of the medal
  static constexpr std::string_view kAMExp = "IR_AMExp";
  // Pays for hits in `adventure`
  static constexpr std::string_view kVigour = "IR_Vigour";
  // Pays for fights against bosses in `adventure`
  static constexpr std::string_view kVitality = "IR_Vitality";
  static constexpr std::string_view kArena = "IR_Arena";
  static constexpr std::string_view kTower = "IR_Tower";
  static constexpr std::string_view kClub = "IR_Club";
  static constexpr std::string_view kRux = "IR_RUX";
  static constexpr std::string_view kRtpk = "IR_RTPK";
  static constexpr std::string_view kActivity = "IR_Activity";
  // Comes with every draw of equipment; the equipment shop takes it
  static constexpr std::string_view kEquip = "IR_Equip";
  static constexpr std::string_view kArtifact = "IR_ArtiUp";
  // Buys foods for the collection
  static constexpr std::string_view kForage = "IR_Forage";
  // Pays for the postures of sects
  static constexpr std::string_view kStone = "IR_Stone";
  static constexpr std::string_view kMyth = "IR_Myth";
  static constexpr std::string_view kMythGrow = "IR_MythGrow";
  static constexpr std::string_view kBattleGuess = "IR_Bet";
  // Sends armies in `campwar`
  static constexpr std::string_view kGBMine = "IR_GBMine";
  // Pays for the player's own technologies in `campwar`
  static constexpr std::string_view kPlayerTech = "IR_PlayerTech";
  // Pays for the camp's technologies in `campwar`
  static constexpr std::string_view kGroupTech = "IR_GroupTech";
  // The shop of `campwar` takes it
  static constexpr std::string_view kCrystalStone = "IR_CrystalStone";
};

/// Values of column SubType of "Item".
struct ItemType {
  static constexpr std::string_view kHeroPiece = "HERO_F";
  static constexpr std::string_view kEquip = "EQUIP";
  static constexpr std::string_view kEquipPiece = "EQUIP_PIECE";
  static constexpr std::string_view kHeroSoulPiece = "HERO_SOUL_PIECE";
  static constexpr std::string_view kHeroSoulN = "HERO_SOUL_N";
  static constexpr std::string_view kExp = "EXP";
  static constexpr std::string_view kMaterial = "MATERIAL";
  static constexpr std::string_view kTicket = "TICKET";
  static constexpr std::string_view kUpHeroStar = "UP_HERO_STAR";
  static constexpr std::string_view kUpEquipStar = "UP_EQUIP_STAR";
  static constexpr std::string_view kHeroQualityItem = "HERO_QUALITY_ITEM";
  static constexpr std::string_view kHeroQualityGem = "HERO_QUALITY_GEM";
  static constexpr std::string_view kHeroEquipRouleau = "HERO_EQUIP_ROULEAU";
  static constexpr std::string_view kCollectUp = "COLLECT_UP";
  static constexpr std::string_view kCollectTeam = "COLLECT_TEAM";
  static constexpr std::string_view kActionPoint = "ACTION_POINT";
  static constexpr std::string_view kBoxRandom = "BOX_RANDOM";
  static constexpr std::string_view kBoxSelect = "BOX_SELECT";
  static constexpr std::string_view kBoxSelectOpen = "BOX_SELECT_OPEN";
  static constexpr std::string_view kDiamondDrawFrag = "DIAMOND_DRAW_FRAG";
  static constexpr std::string_view kRedPocket = "RED_POCKET";
  static constexpr std::string_view kMember = "MEMBER";
  static constexpr std::string_view kMonthCard = "MONTH_CARD";
  static constexpr std::string_view kTimePurchase = "TIME_PURCHASE";
  static constexpr std::string_view kMall = "MALL";
  static constexpr std::string_view kMythTimes = "MYTH_TIMES";
  static constexpr std::string_view kGmpay = "GMPAY";
  static constexpr std::string_view kStone = "STONE";
  static constexpr std::string_view kDiamond = "DIAMOND";
  static constexpr std::string_view kGold = "GOLD";
};

/// Kinds of teams. The player saves one team of each.
struct TeamType {
  static constexpr std::string_view kMain = "MAIN";
  static constexpr std::string_view kElite = "ELITE";
  static constexpr std::string_view kTemporary = "TEMPORARY";
  static constexpr std::string_view kGold = "GOLD";
  static constexpr std::string_view kExp = "EXP";
  static constexpr std::string_view kFood = "FOOD";
  static constexpr std::string_view kSect = "SECT";
  static constexpr std::string_view kAdventure = "ADVENTURE";
  static constexpr std::string_view kAdventure2Star = "ADVENTURE2";
  static constexpr std::string_view kAdventure3Star = "ADVENTURE3";
  static constexpr std::string_view kHard = "HARD";
  static constexpr std::string_view kArena = "ARENA";
  static constexpr std::string_view kArenaGroup = "ARENA_GROUP";
  static constexpr std::string_view kCrossArena = "CROSS_ARENA";
  static constexpr std::string_view kClubArena = "CLUB_ARENA";
  static constexpr std::string_view kClubBoss = "CLUB_BOSS";
  static constexpr std::string_view kRux = "RUX";
  static constexpr std::string_view kInfiniteTower = "INFINITE_TOWER";
  static constexpr std::string_view kMyth = "MYTH";
  static constexpr std::string_view kTeamBattle = "TEAM_BATTLE";
  static constexpr std::string_view kCampWar = "CAMP_WAR";
  /// All kinds that a player may save. The temporary team is only for trying out.
  static constexpr std::string_view kSaved[] = {
      kMain,           kElite, kGold,       kExp,        kFood,       kSect,      kAdventure, kAdventure2Star,
      kAdventure3Star, kHard,  kArena,      kArenaGroup, kCrossArena, kClubArena, kClubBoss,  kRux,
      kInfiniteTower,  kMyth,  kTeamBattle, kCampWar};
};

/// Where a fight takes place; an effect may count in some of these only. kNormal and kElite are also stage kinds.
struct GameEnvType {
  static constexpr std::string_view kAll = "ALL";
  static constexpr std::string_view kNormal = "NORMAL";
  static constexpr std::string_view kElite = "ELITE";
  static constexpr std::string_view kHard = "HARD";
  static constexpr std::string_view kAdventure = "ADVENTURE";
  static constexpr std::string_view kGoldStage = "GOLD_STAGE";
  static constexpr std::string_view kExpStage = "EXP_STAGE";
  static constexpr std::string_view kFoodStage = "FOOD_STAGE";
  static constexpr std::string_view kSectStage = "SECT_STAGE";
  static constexpr std::string_view kArena = "ARENA";
  static constexpr std::string_view kArenaGroup = "ARENA_GROUP";
  static constexpr std::string_view kCrossArena = "CROSS_ARENA";
  static constexpr std::string_view kClubArena = "CLUB_ARENA";
  static constexpr std::string_view kClubBoss = "CLUB_BOSS";
  static constexpr std::string_view kRux = "RUX";
  static constexpr std::string_view kRtpk = "RTPK";
  static constexpr std::string_view kInfiniteTower = "INFINITE_TOWER";
  static constexpr std::string_view kMyth = "MYTH";
  static constexpr std::string_view kTeamBattle = "TEAM_BATTLE";
  static constexpr std::string_view kCampWar = "CAMP_WAR";
};

/// The roles of heroes: tanks, damage dealers, and tricksters (kGank).
struct HeroType {
  static constexpr std::string_view kTank = "TANK";
  static constexpr std::string_view kDPS = "DPS";
  static constexpr std::string_view kGank = "GANK";
};

/// The field "type" of a reward entry {type, code, amount}.
enum class RewardType : int {
  kItem = 2,  // items and currencies; with a heroId it stands for a hero that the player already had
  kHero = 3,
  kMythGrow = 7,
  kHeadFrame = 14,
  kHeroSoul = 15,
  kBattleSoul = 16,
  kHeroPotential = 17,
  kRewardLink = 18,
};

/// What is counted under player.timeRecord until its next reset.
struct TimeRecordType {
  static constexpr std::string_view kBuyStamina = "BuyStamina";
  static constexpr std::string_view kBuyGold = "BuyGold";
  static constexpr std::string_view kBuySkillPoint = "BuySkillPoint";
  static constexpr std::string_view kBuyRareFood = "BuyRareFood";
  static constexpr std::string_view kChangeName = "ChangeName";
};

}  // namespace qel
