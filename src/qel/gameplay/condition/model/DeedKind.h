#pragma once

#include <string_view>

namespace qel {

/// The kinds of things that players do and tasks count: the "conditionType" of tasks, and the `kind` of a server's
/// Deed. The comment of each kind says what a task's "params" may name, so that only such deeds count.
struct DeedKind {
  // A new day began.
  static constexpr std::string_view kLogin = "Condi_Login";
  // The player has signed in for the day.
  static constexpr std::string_view kSignIn = "Condi_SignIn";
  // StageType, map, point
  static constexpr std::string_view kWinStage = "Condi_StageWin";
  // A row of "StageSp"
  static constexpr std::string_view kSpStage = "Condi_StageSp";
  // "unload", "strike", "boss"
  static constexpr std::string_view kAdventure = "Condi_Adventure";
  // The opponent: a row of "TeamBattleLibrary"
  static constexpr std::string_view kTeamBattle = "Condi_TeamBattle";
  // "arena", "groupArena" ...
  static constexpr std::string_view kArena = "Condi_Arena";
  // The friend's role id.
  static constexpr std::string_view kDuel = "Condi_FriendPk";
  // Point
  static constexpr std::string_view kPractice = "Condi_StagePractice";
  // Pool
  static constexpr std::string_view kDraw = "Condi_DrawCard";
  // Hero
  static constexpr std::string_view kHeroLevel = "Condi_HeroLevelUp";
  // Hero
  static constexpr std::string_view kHeroQuality = "Condi_HeroQualityUp";
  // Hero
  static constexpr std::string_view kHeroStar = "Condi_HeroStarUp";
  // Hero
  static constexpr std::string_view kSkillLevel = "Condi_SkillLevelUp";
  // Hero
  static constexpr std::string_view kEquipLevel = "Condi_EquipLevelUp";
  // Hero
  static constexpr std::string_view kRelation = "Condi_RelationUp";
  // Hero
  static constexpr std::string_view kPutSoul = "Condi_HeroSoulPut";
  // Artifact
  static constexpr std::string_view kArtifact = "Condi_ArtifactUp";
  // Shop
  static constexpr std::string_view kBuy = "Condi_ShopBuy";
  // Item or currency
  static constexpr std::string_view kSpend = "Condi_Consume";
  // A MiniGameType. Counts the score.
  static constexpr std::string_view kMiniGame = "Condi_MiniGameTotal";
  static constexpr std::string_view kPlanePlay = "Condi_ClubPlanePlay";
  // The boss of a kite fight was beaten.
  static constexpr std::string_view kPlaneBoss = "Condi_ClubPlaneBoss";
  static constexpr std::string_view kPlayerLevel = "Condi_PlayerLevelUp";
  // What was bought: a row of "Pay". Counts the money.
  static constexpr std::string_view kPay = "Condi_Charge";
};

}  // namespace qel
