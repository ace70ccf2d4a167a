#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about a player's card: {isBlack, basicInfo, team, ranks, game}.
///
///   isBlack    1 when the asking player ignores this one
///   basicInfo  a card of protocol/friends.h, and besides
///              isFriend, hasAsked: true after an application to become friends, familiarity
///              praiseNum, canPraise: true once the asking player has liked the card
///              canInvite: 1 if this player could join the club, canInviteCD: 1 if invited already
///   team       [{pos, id, level, star, quality}]
///   ranks      [{type, rank}]
///   game       the place in the contest that was asked for: {rank}, or {stage, rankInStage} for the World Stage
namespace qel::protocol::playerinfo {

struct CardOf {
  std::string rid;
  // A CombatCmpType, and for the Derby (kClubArena) the theme.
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
  // `type` is a CombatCmpType.
  std::string rid, type;
  std::optional<std::string> themeId;
  FIELDS(rid, type, themeId)
};
/// The cards of both players with the combat of their teams, and `ways`: [{id: a row of "CombatCompare", own, other}].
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
/// The fields of a kHero message in protocol/chat.h.
struct ShownHero;
inline constexpr Ask<HeroOf, Written<ShownHero>> kPlayerHero{11504};

/// Whose teams are compared: the main ones, or those of a contest.
struct CombatCmpType {
  static constexpr const char *kCommon = "common", *kArena = "arena", *kGroupArena = "groupArena",
                              *kClubArena = "clubArena", *kCrossArena = "crossArena";
};

}  // namespace qel::protocol::playerinfo
