// The card of a player, and the likes on it.
#include "protocol/playerinfo.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/playerinfo/model/TeamGrowth.h"
#include "server/core/Server.h"
#include "server/features/arena/ArenaHost.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/club/ClubArenaHost.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/Clubs.h"
#include "server/features/crossarena/CrossArenaHost.h"
#include "server/features/friends/Friends.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::playerinfo;
namespace codes = protocol::develop;

// like() adds to this count in the data of the player who is liked. Whom a player has liked is
// kept apart, in his own secret "liked".
constexpr const char* kLikes = "player.praiseNum";
// Players that one player can like.
constexpr std::size_t kMostLiked = 1000;

/// The type of team to show, by the screen that asks: contests have teams of their own.
std::string_view teamTypeOf(std::string_view type) {
  if (type == CombatCmpType::kArena) return TeamType::kArena;
  if (type == CombatCmpType::kGroupArena) return TeamType::kArenaGroup;
  if (type == CombatCmpType::kClubArena) return TeamType::kClubArena;
  if (type == CombatCmpType::kCrossArena) return TeamType::kCrossArena;
  // Any other value ends here, also the "" that Teams passes when the request names no type.
  return TeamType::kMain;
}

/// Finds the teams that a screen shows. A contest's season has its own layout, and the Derby a team for each theme.
struct Teams {
  // The members are initialised in the order of their declaration, and the later ones need the
  // earlier: themeOf() reads `server` and `type`, seasonsOf() the same two, and layoutFor() reads
  // `seasons`, `theme` and `type`. Moving a field below would let these helpers read a member that
  // isn't set yet.
  Teams(Server& server, PlayerData& player, const std::optional<std::string>& asked,
        const std::optional<std::string>& themeId)
      : server(server),
        own(player.roleId()),
        type(teamTypeOf(asked.value_or(""))),
        theme(themeOf(themeId.value_or(""))),
        seasons(seasonsOf()),
        layout(layoutFor(player)) {}
  Value of(std::string_view rid) const {
    // At most one of `theme` and `seasons` is set, since a theme needs kClubArena and seasonsOf()
    // gives null for that type. With neither, the team comes from Neighbours and must fit the
    // layout. The flag `rid != own` tells the source whether a player looks at someone else's
    // team.
    return teamCard(!theme.empty() ? server.get<ClubArenaTeams>().teamOf(rid, theme, rid != own)
                    : seasons      ? seasons->team(rid, type, rid != own)
                                   : server.get<Neighbours>().team(rid, type, layout.id));
  }

  Server& server;
  // The role id of the player who asks.
  const std::string& own;
  std::string_view type;
  // The theme of the Derby; "" elsewhere.
  std::string theme;
  // The seasons of a contest; null where there are none.
  ArenaSeasons* seasons;
  const BattleMatrixRow& layout;

 private:
  std::string themeOf(const std::string& wanted) const {
    const bool known = server.world().config().find<ClubArenaThemeRow>(wanted) != nullptr;
    // A theme that the config doesn't know counts as none, so layoutFor() can look up the row of a
    // theme that isn't empty. A Derby request without a known theme then takes the path of the
    // ordinary teams.
    return type == TeamType::kClubArena && known ? wanted : "";
  }
  ArenaSeasons* seasonsOf() const {
    if (type == TeamType::kArena) return &server.get<ArenaHosts>().arena.seasons();
    if (type == TeamType::kArenaGroup) return &server.get<ArenaHosts>().camps.seasons();
    return type == TeamType::kCrossArena ? &server.get<CrossArenaHost>().seasons() : nullptr;
  }
  const BattleMatrixRow& layoutFor(PlayerData& player) const {
    ConfigReader& config = server.world().config();
    // A season decides its own layout, so it comes before the rules for the team's type.
    if (seasons) return config.row<BattleMatrixRow>(seasons->layout());
    if (theme.empty()) return TeamRules(player.world()).layout(type);
    return config.row<BattleMatrixRow>(config.row<ClubArenaThemeRow>(theme).battleMatrix);
  }
};

/// A player's place in the contest from which his card was opened: PlayerCard::game.
Value placeIn(const Teams& teams, const std::string& rid) {
  Value game = Value::map();
  if (teams.type == TeamType::kCrossArena) teams.server.get<CrossArenaHost>().describe(rid, game);
  if (!teams.theme.empty()) game.set("rank", teams.server.get<ClubArenaHost>().placeOf(rid, teams.theme));
  // A rank of 0 means that the player isn't in that camp's list, and "rank" is then left unset. In
  // the Derby above, the place is set whatever it is.
  if (teams.type == TeamType::kArenaGroup)
    for (const int camp : {protocol::rank::kArenaChaoJi, protocol::rank::kArenaTolVek, protocol::rank::kArenaPaVoni,
                           protocol::rank::kArenaYiShiJie})
      if (const int rank = teams.server.get<Ranks>().rankOf(protocol::rank::listKey(camp), rid)) game.set("rank", rank);
  return game;
}

AnswerTo<PlayerCard> card(Server& server, PlayerData& player, const CardOf& asked) {
  const std::string& rid = asked.rid;
  const auto& friends = server.get<Friends>();
  Value basic = friends.card(rid);
  // An id without a card is refused here, before the lookups below use it.
  if (basic.isNull()) return codes::kBadRequest;
  basic.set("isFriend", friends.areFriends(player, rid) ? 1 : 0);
  basic.set("hasAsked", friends.hasAsked(player, rid));
  basic.set("familiarity", friends.closeness(player, rid));
  // Neighbours can't be liked, as like() refuses them, so their count is 0 without a read of
  // stored data.
  basic.set("praiseNum", Neighbours::isNeighbour(rid) ? Value(0) : Value(server.read(rid, kLikes).integer()));
  basic.set("canPraise", std::as_const(player).secret("liked").has(rid));

  auto& clubs = server.get<Clubs>();
  // Without a club, or with a position beyond kElite, the card has neither "canInvite" nor
  // "canInviteCD".
  if (const auto club = clubs.of(player); club && club->positionOf(player.roleId()) <= ClubPosition::kElite) {
    const bool comes = clubs.clubOf(rid).empty() && server.get<Neighbours>().canUse(rid, "Club_System");
    basic.set("canInvite", comes && !isFull(server, *club) ? 1 : 0);
    // A neighbour has no PlayerData, so `person` is null for him and "canInviteCD" becomes 0.
    const PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : server.player(rid);
    basic.set("canInviteCD", person && clubs.isInvited(*person, club->id) ? 1 : 0);
  }

  const Teams teams(server, player, asked.showType, asked.themeId);
  const Value team = teams.of(rid);
  double combat = 0;
  for (const Value& hero : team.items()) combat += hero["combat"].number();
  // The sum passes through floorFixed() once, after all heroes are added. compare() does the same,
  // so one team shows the same total on both screens.
  basic.set("combat", floorFixed(combat));
  Value ranks = Value::list();
  // Lists in which the player has no rank are left out. With rank 3 in kArena and 0 in the other
  // three, `ranks` has a single entry.
  for (const int type :
       {protocol::rank::kCombat, protocol::rank::kArena, protocol::rank::kBlockStar, protocol::rank::kHeroCombat})
    if (const int rank = server.get<Ranks>().rankOf(protocol::rank::listKey(type), rid))
      ranks.push(Value::map({{"type", type}, {"rank", rank}}));
  return PlayerCard{friends.ignores(player, rid), basic, team, ranks, placeIn(teams, rid)};
}

// Likes a player once and for good: nothing here takes a like back. All refusals come before the
// first change, so a refused request leaves both players' data as they were.
AnswerTo<Likes> like(Server& server, PlayerData& player, const std::string& rid) {
  PlayerData* other = Neighbours::isNeighbour(rid) ? nullptr : server.player(rid);
  if (!other || other == &player) return codes::kBadRequest;
  // This is a reference into the player's data, so the set() below changes what he has stored.
  Value& liked = player.secret("liked");
  if (liked.has(rid)) return codes::kAlreadyDone;
  // The limit comes after the check for a repeat. With 999 liked, one more is accepted and makes
  // 1000; after that a new person gives kNoTimesLeft, but one of the 1000 still gives
  // kAlreadyDone.
  if (liked.size() >= kMostLiked) return codes::kNoTimesLeft;
  // The 1 has no meaning of its own, since like() and card() ask just whether the key exists.
  liked.set(rid, 1);
  return Likes{static_cast<int>(other->add(kLikes, 1))};
}

/// The models of a person or a neighbour; a neighbour's are made for the moment. `world` is null for an unknown id.
struct Models {
  Models(const Teams& teams, const std::string& rid)
      : neighbour(teams.server.get<Neighbours>().worldOf(rid, teams.layout.places() + teams.layout.substitution)) {
    // A person's world belongs to his PlayerData and is merely borrowed here.
    PlayerData* person = neighbour ? nullptr : teams.server.player(rid);
    world = person ? &person->world() : neighbour.get();
  }
  // Owns the world made for a neighbour, to which `world` then points. It is null for a person.
  std::unique_ptr<World> neighbour;
  World* world;
};

AnswerTo<Written<ShownHero>> hero(Server& server, PlayerData& player, const HeroOf& asked) {
  if (server.get<Friends>().card(asked.rid).isNull()) return codes::kBadRequest;
  // The temporary Teams is gone after this statement, which is fine because Models keeps no
  // reference to it. `models` itself must stay until the card is made, as `hero` points into its
  // world.
  const Models models(Teams(server, player, asked.type, asked.themeId), asked.rid);
  // The hero is sought among all that the person has, not just in the team shown. An unknown
  // person and an unknown hero get the same refusal.
  const Hero* hero = models.world ? models.world->get<HeroList>().getHeroById(asked.heroId) : nullptr;
  if (!hero) return codes::kBadRequest;
  return Answer(heroCard(*models.world, *hero));
}

AnswerTo<Comparison> compare(Server& server, PlayerData& player, const Rival& asked) {
  const std::string &own = player.roleId(), &other = asked.rid;
  if (other == own || server.get<Friends>().card(other).isNull()) return codes::kBadRequest;
  // Both sides use this one object, so their teams are of the same type, theme and layout.
  const Teams teams(server, player, asked.type, asked.themeId);
  struct Side {
    Value card;
    std::vector<std::string> heroes;
  };
  // Gives a side's card with its total combat, and the ids of its heroes for teamGrowth().
  const auto side = [&](const std::string& rid) {
    Side side{server.get<Friends>().card(rid), {}};
    double combat = 0;
    const Value team = teams.of(rid);
    for (const Value& hero : team.items()) {
      side.heroes.push_back(hero["id"].text());
      combat += hero["combat"].number();
    }
    side.card.set("combat", floorFixed(combat));
    return side;
  };
  const Side mine = side(own), theirs = side(other);
  // Must live until the loop below is done, because a neighbour's world is destroyed with it.
  const Models others(teams, other);
  if (!others.world) return codes::kBadRequest;
  World& ours = player.world();
  Value ways = Value::list();
  // Each key of the table gives one entry. Hero ids go with the world of their own side, so the
  // lists and worlds mustn't be crossed.
  for (const std::string& way : ours.config().getKeysOfTable("CombatCompare"))
    ways.push(Value::map({{"id", way},
                          {"own", teamGrowth(ours, mine.heroes, way)},
                          {"other", teamGrowth(*others.world, theirs.heroes, way)}}));
  return Comparison{mine.card, theirs.card, ways};
}

}  // namespace

namespace features {

void playerinfo(Server& server) {
  // The handlers keep a reference to the server, so it must outlive them.
  server.handle(kPlayerInfo,
                [&server](PlayerData& player, const CardOf& asked) { return card(server, player, asked); });
  server.handle(kPlayerHero,
                [&server](PlayerData& player, const HeroOf& asked) { return hero(server, player, asked); });
  server.handle(kCompareTeams,
                [&server](PlayerData& player, const Rival& asked) { return compare(server, player, asked); });
  server.handle(kPraisePlayer,
                [&server](PlayerData& player, const Liked& asked) { return like(server, player, asked.rid); });
}

}  // namespace features
}  // namespace qel
