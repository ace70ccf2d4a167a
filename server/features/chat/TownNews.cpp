/*
 * Turns two kinds of events into news in the system room: a draw that brings a rare hero, and a
 * new leader of the combat ranking. The constructor registers both, the draws as a listener for
 * deeds and the ranking as a repeated task, and both end in announce().
 */
#include "server/features/chat/TownNews.h"

#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/rank.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "server/core/Server.h"
#include "server/core/Timing.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

// Heroes of this rarity in "HeroBase", or a higher one, are news.
constexpr std::int64_t kRare = 13;

}  // namespace

TownNews::TownNews(Server& server) : _server(server) {
  server.onDeed([this](PlayerData& player, const Deed& deed) { onDeed(player, deed); });
  every(server, "chat.leader", TimeUtil::kDaySeconds, 60, [this](std::int64_t) { tellWhoLeads(); });
}

void TownNews::announce(const char* key, const std::string& name, const std::string& hero) {
  _server.get<ChatHall>().postNews(protocol::chat::ChatRoomType::kSystem, "all", key,
                                   Value::map({{"name", name}, {"hero", hero}}));
}

void TownNews::onDeed(const PlayerData& player, const Deed& deed) {
  if (deed.kind != DeedKind::kDraw) return;
  World& world = _server.world();
  // Each rare hero gets news of its own, so a draw with two of them posts two. A name without a
  // hero row is passed over, and rarity 13 itself counts as rare.
  for (const std::string_view who : deed.with)
    if (const HeroBaseRow* hero = world.config().find<HeroBaseRow>(who); hero && hero->rarity >= kRare)
      announce("News_Cast", player.at("player.nickname").text(), world.strings().get(hero->name));
}

void TownNews::tellWhoLeads() {
  const std::string first = _server.get<Ranks>().leaderOf(protocol::rank::listKey(protocol::rank::kCombat));
  // The last announced leader is remembered by role id, so the same one isn't announced at every
  // check. An empty ranking leaves the remembered id alone.
  Value& known = _server.secret("chat.leader");
  if (first.empty() || known.view() == first) return;
  known = first;
  announce("News_Leads", _server.get<Neighbours>().resident(first).name);
}

}  // namespace qel
