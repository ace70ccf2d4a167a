#pragma once

#include <string_view>

namespace qel {

/// The kinds of things that players do and tasks count: the "conditionType" of tasks, and the `kind` of a server's
/// Deed. With "params" a task counts only deeds that concern what these name; the comment of each kind says what that
/// can be.
struct DeedKind {
  // A new day began.
  static constexpr std::string_view kLogin = "Condi_Login";
  // The player has signed in for the day.
  static constexpr std::string_view kSignIn = "Condi_SignIn";
  // Params: a StageType, a map or a point.
  static constexpr std::string_view kWinStage = "Condi_StageWin";
  // Params: a row of "StageSp".
  static constexpr std::string_view kSpStage = "Condi_StageSp";
  // Params: "unload", "strike" or "boss".
  static constexpr std::string_view kAdventure = "Condi_Adventure";
  // Params: the opponent, a row of "TeamBattleLibrary".
  static constexpr std::string_view kTeamBattle = "Condi_TeamBattle";
  // Params: the kind of arena, such as "arena" or "groupArena".
  static constexpr std::string_view kArena = "Condi_Arena";
  // Params: the friend's role id.
  static constexpr std::string_view kDuel = "Condi_FriendPk";
  // Params: a point.
  static constexpr std::string_view kPractice = "Condi_StagePractice";
  // Params: a pool.
  static constexpr std::string_view kDraw = "Condi_DrawCard";
  // Params: a hero.
  static constexpr std::string_view kHeroLevel = "Condi_HeroLevelUp";
  // Params: a hero.
  static constexpr std::string_view kHeroQuality = "Condi_HeroQualityUp";
  // Params: a hero.
  static constexpr std::string_view kHeroStar = "Condi_HeroStarUp";
  // Params: a hero.
  static constexpr std::string_view kSkillLevel = "Condi_SkillLevelUp";
  // Params: a hero.
  static constexpr std::string_view kEquipLevel = "Condi_EquipLevelUp";
  // Params: a hero.
  static constexpr std::string_view kRelation = "Condi_RelationUp";
  // Params: a hero.
  static constexpr std::string_view kPutSoul = "Condi_HeroSoulPut";
  // Params: an artifact.
  static constexpr std::string_view kArtifact = "Condi_ArtifactUp";
  // Params: a shop.
  static constexpr std::string_view kBuy = "Condi_ShopBuy";
  // Params: an item or a currency.
  static constexpr std::string_view kSpend = "Condi_Consume";
  // Counts the score in mini games. Params: a MiniGameType.
  static constexpr std::string_view kMiniGame = "Condi_MiniGameTotal";
  // The plane mini game was played.
  static constexpr std::string_view kPlanePlay = "Condi_ClubPlanePlay";
  // The boss of the plane mini game was beaten.
  static constexpr std::string_view kPlaneBoss = "Condi_ClubPlaneBoss";
  // The player has gained a level.
  static constexpr std::string_view kPlayerLevel = "Condi_PlayerLevelUp";
  // Counts the money that was spent. Params: what was bought, a row of "Pay".
  static constexpr std::string_view kPay = "Condi_Charge";
};

}  // namespace qel
