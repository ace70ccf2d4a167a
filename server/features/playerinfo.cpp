// The card of a player, and the likes on it.
#include "protocol/playerinfo.h"

#include <utility>

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Server.h"
#include "server/features/friends/Friends.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::playerinfo;
namespace codes = protocol::develop;

constexpr const char* kLikes = "player.praiseNum";
constexpr std::size_t kMostLiked = 1000;  // that one player remembers

Answer card(Server& server, Request request) {
  PlayerData& player = request.player;
  const std::string rid = request.params["rid"].text();
  const auto& friends = server.get<Friends>();
  Value basic = friends.card(rid);
  if (basic.isNull()) return Answer::refuse(codes::kBadRequest);
  basic.set("isFriend", friends.areFriends(player, rid) ? 1 : 0);
  basic.set("familiarity", friends.closeness(player, rid));
  basic.set("praiseNum", Neighbours::isNeighbour(rid) ? Value(0) : Value(server.read(rid, kLikes).integer()));
  basic.set("canPraise", std::as_const(player).secret("liked").has(rid));

  const Value team = teamCard(server.get<Neighbours>().team(rid, TeamType::kMain));
  Value ranks = Value::list();
  for (const int type : {protocol::rank::kCombat, protocol::rank::kArena, protocol::rank::kBlockStar, protocol::rank::kHeroCombat})
    if (const int rank = server.get<Ranks>().rankOf(protocol::rank::listKey(type), rid))
      ranks.push(Value::map({{"type", type}, {"rank", rank}}));
  return Value::map(
      {{"isBlack", friends.ignores(player, rid) ? 1 : 0}, {"basicInfo", basic}, {"team", team}, {"ranks", ranks}});
}

Answer like(Server& server, Request request) {
  PlayerData& player = request.player;
  const std::string rid = request.params["rid"].text();
  PlayerData* other = Neighbours::isNeighbour(rid) ? nullptr : server.player(rid);
  if (!other || other == &player) return Answer::refuse(codes::kBadRequest);
  Value& liked = player.secret("liked");
  if (liked.has(rid)) return Answer::refuse(codes::kAlreadyDone);
  if (liked.size() >= kMostLiked) return Answer::refuse(codes::kNoTimesLeft);
  liked.set(rid, 1);
  return Value::map({{"praiseNum", other->add(kLikes, 1)}});
}

}  // namespace

namespace features {

void playerinfo(Server& server) {
  server.handle(kPlayerInfo, [&server](Request request) { return card(server, request); });
  server.handle(kPraisePlayer, [&server](Request request) { return like(server, request); });
}

}  // namespace features
}  // namespace qel
