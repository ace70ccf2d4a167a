#pragma once

#include <string_view>

namespace qel {

/// What players do and goals count: the "conditionType" of tasks, and what the server's features tell of. What may
/// stand in a goal's "params" is told behind each.
struct DeedKind {
  static constexpr std::string_view kLogin = "Condi_Login";                // a new day began
  static constexpr std::string_view kSignIn = "Condi_SignIn";              // a window of the month's house
  static constexpr std::string_view kWinStage = "Condi_StageWin";          // StageType, map, point
  static constexpr std::string_view kSpStage = "Condi_StageSp";            // the show: a row of "StageSp"
  static constexpr std::string_view kAdventure = "Condi_Adventure";        // "unload", "strike", "boss"
  static constexpr std::string_view kTeamBattle = "Condi_TeamBattle";      // the rival: a row of "TeamBattleLibrary"
  static constexpr std::string_view kArena = "Condi_Arena";                // "arena", "groupArena" ...
  static constexpr std::string_view kDuel = "Condi_FriendPk";              // the friend's role id
  static constexpr std::string_view kPractice = "Condi_StagePractice";     // point
  static constexpr std::string_view kDraw = "Condi_DrawCard";              // pool
  static constexpr std::string_view kHeroLevel = "Condi_HeroLevelUp";      // hero
  static constexpr std::string_view kHeroQuality = "Condi_HeroQualityUp";  // hero
  static constexpr std::string_view kHeroStar = "Condi_HeroStarUp";        // hero
  static constexpr std::string_view kSkillLevel = "Condi_SkillLevelUp";    // hero
  static constexpr std::string_view kEquipLevel = "Condi_EquipLevelUp";    // hero
  static constexpr std::string_view kRelation = "Condi_RelationUp";        // hero
  static constexpr std::string_view kPutSoul = "Condi_HeroSoulPut";        // hero
  static constexpr std::string_view kArtifact = "Condi_ArtifactUp";        // artifact
  static constexpr std::string_view kBuy = "Condi_ShopBuy";                // shop
  static constexpr std::string_view kSpend = "Condi_Consume";              // item or currency
  static constexpr std::string_view kMiniGame = "Condi_MiniGameTotal";     // MiniGameType; the score
  static constexpr std::string_view kKitePlay = "Condi_ClubPlanePlay";
  static constexpr std::string_view kKiteBoss = "Condi_ClubPlaneBoss";  // the big one came down
  static constexpr std::string_view kPlayerLevel = "Condi_PlayerLevelUp";
  static constexpr std::string_view kPay = "Condi_Charge";  // money; what was bought, a row of "Pay"
};

}  // namespace qel
