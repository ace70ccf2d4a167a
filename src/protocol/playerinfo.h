#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about a player's card: {isBlack, basicInfo: a card of protocol/friends.h
/// with isFriend, isRobot, canInvite, praiseNum, canPraise (liked already), familiarity; team: [{pos, id, level, star,
/// quality}], ranks: [{type, rank}], game: of the contest asked for {rank}, at the World Stage {stage, rankInStage}}.
/// What is asked of the Derby names the theme besides, as themeId.
namespace qel::protocol::playerinfo {

struct CardOf {
  std::string rid;
  // a CombatCmpType, and which theme of the Derby.
  std::optional<std::string> showType, themeId;
  FIELDS(rid, showType, themeId)
};
struct PlayerCard {
  int isBlack = 0;
  Value basicInfo, team, ranks, game;
  FIELDS(isBlack, basicInfo, team, ranks, game)
};
inline constexpr Ask<CardOf, PlayerCard> kPlayerInfo{11501};

struct Liked {
  std::string rid;
  FIELDS(rid)
};
struct Likes {
  int praiseNum = 0;
  FIELDS(praiseNum)
};
inline constexpr Ask<Liked, Likes> kPraisePlayer{11502};

struct Rival {
  // a CombatCmpType
  std::string rid, type;
  std::optional<std::string> themeId;
  FIELDS(rid, type, themeId)
};
/// Cards with the teams' combat, and [{id: a row of "CombatCompare", own, other}].
struct Comparison {
  Value own, other, ways;
  FIELDS(own, other, ways)
};
inline constexpr Ask<Rival, Comparison> kCompareTeams{11503};

struct HeroOf {
  std::string rid, heroId;
  std::optional<std::string> type, themeId;
  FIELDS(rid, heroId, type, themeId)
};
/// As protocol/chat.h describes those that are shown.
struct ShownHero;
inline constexpr Ask<HeroOf, Written<ShownHero>> kPlayerHero{11504};

/// Whose teams are compared: the main ones, or those of a contest.
struct CombatCmpType {
  static constexpr const char *kCommon = "common", *kArena = "arena", *kGroupArena = "groupArena",
                              *kClubArena = "clubArena", *kCrossArena = "crossArena";
};

}  // namespace qel::protocol::playerinfo
