/*
 * Builds the cards that players post in the chat from what the server knows of them, within a
 * limit for each type. share() checks the room, lets describe() look the object up, takes one of
 * the player's shares and gives the card to ChatHall. What a replay of a fight needs is split off
 * before posting and kept under the message's id, where records() finds it later. So reports()
 * must have been called for a `gameEnv` before its fights can be shown or replayed.
 */
#include "server/features/chat/ChatShares.h"

#include <utility>

#include "config/ConfigReader.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "server/core/Server.h"
#include "server/features/chat/ChatHall.h"
#include "server/neighbours/Duel.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::chat;

namespace {

// The types that newDay() refills. They are the same four that describe() can build, so a new type
// needs an entry in both places.
constexpr MessageType kShown[] = {MessageType::kHeroSoul, MessageType::kMainTeam, MessageType::kReport,
                                  MessageType::kHero};

}  // namespace

Value heroCard(World& world, const Hero& hero) {
  // `potential` has no initial map: it stays null for a hero without an open stage.
  Value souls = Value::map(), potential, relations = Value::list();
  int slot = 0;
  // An empty slot still takes its number: with souls in the first and third slot, the keys are "1"
  // and "3".
  for (const auto& one : hero.getSoulSlotArray()) {
    ++slot;
    if (const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(one->getSoulId()))
      souls.set(std::to_string(slot), Value::map({{"id", soul->getId()}, {"level", soul->getLevel()}}));
  }
  int stage = 0;
  // Each open stage replaces the one before, so the last open one is shown: with stages 1 and 2
  // open and 3 closed, `index` is 2.
  for (const auto& one : hero.getPotentialList())
    if (++stage; one->getOpenStatus())
      potential = Value::map({{"index", stage}, {"id", one->getId()}, {"level", one->getLv()}});
  for (const auto& one : hero.getRelationList())
    relations.push(
        Value::map({{"id", one->getId()}, {"level", one->getLevel()}, {"lock", one->getIsActive() ? 0 : 1}}));
  return Value::map({{"heroId", hero.getId()},
                     {"rare", hero.getRareity()},
                     {"heroType", hero.getType()},
                     {"combat", hero.getCombat()},
                     {"star", hero.getStar()},
                     {"level", hero.getLevel()},
                     {"quality", hero.getQuality()},
                     {"modelId", hero.getModelId()},
                     {"soulMap", souls},
                     {"potential", potential},
                     {"relations", relations}});
}

ChatShares::ChatShares(Server& server) : _server(server), _fights(server, "chat.shown.") {}

// Sets the counts instead of adding to them, so shares left over from before are lost.
void ChatShares::newDay(PlayerData& player) {
  const std::int64_t most = player.world().config().constant("Chat_Shares").integer();
  for (const MessageType type : kShown)
    player.set("player.playerShareInfo." + std::to_string(static_cast<int>(type)),
               Value::map({{"times", most}, {"maxTimes", most}}));
}

// Null is the one answer for everything that can't be shown, be it an unknown type, an unknown id
// or an empty team. share() turns it into kNothingToShow.
Value ChatShares::describe(PlayerData& player, int messageType, const Value& object) {
  switch (static_cast<MessageType>(messageType)) {
    case MessageType::kHeroSoul: {
      const std::string id = object["soulId"].text();
      const Value& soul = player.at("player.develop.souls")[id];
      return soul.isMap() ? Value::map({{"id", id}, {"level", soul["level"].integer()}}) : Value();
    }
    case MessageType::kHero: {
      const Hero* hero = player.world().get<HeroList>().getHeroById(object["heroId"].text());
      return hero ? heroCard(player.world(), *hero) : Value();
    }
    case MessageType::kMainTeam: {
      const Value team = teamCard(_server.get<Neighbours>().team(player.roleId(), TeamType::kMain));
      return team.empty() ? Value()
                          : Value::map({{"team", team}, {"combat", player.at("player.topHeroesCombat").integer()}});
    }
    case MessageType::kReport: {
      const std::string env = object["gameEnv"].text();
      const auto known = _reports.find(env);
      Value report = known == _reports.end() ? Value() : known->second.show(player, object["reportId"]);
      if (!report.isMap()) return {};
      // The message has to name its `gameEnv`, because records() picks the right Reports by it
      // when somebody wants the replay.
      report.set("gameEnv", env);
      return report;
    }
    default:
      return {};
  }
}

int ChatShares::share(PlayerData& player, int roomType, int messageType, const Value& object) {
  auto& hall = _server.get<ChatHall>();
  const ChatHall::Room room{roomType, hall.roomOf(roomType, player)};
  // Having a room is not enough: of all the types a feature may open, only these two take shares.
  if (room.id.empty() || (roomType != ChatRoomType::kWorld && roomType != ChatRoomType::kUnion)) return kNotYourRoom;
  const std::string left = "player.playerShareInfo." + std::to_string(messageType) + ".times";
  Value shown = describe(player, messageType, object);
  if (shown.isNull()) return kNothingToShow;
  if (player.at(left).integer() <= 0) return kNoSharesLeft;
  // refusePost() also counts the message, so it comes after all other checks: a share refused for
  // another reason must not use up the player's pace. The share is taken after it, when nothing
  // can refuse any more.
  if (const int code = hall.refusePost(player)) return code;
  player.add(left, -1);
  // Players get the message's `params`, so the data for the replay is taken out first. It can be
  // kept only after post(), which returns the id it is stored under.
  Value fight = shown["fight"];
  shown.erase("fight");
  const std::int64_t id =
      hall.post(room, Value::map({{"type", messageType}, {"sender", player.roleId()}, {"params", std::move(shown)}}));
  if (!fight.isNull()) _fights.keep(id, std::move(fight));
  return 0;
}

// The message is looked up among the rooms of this player, so knowing an id is not enough to get a
// fight that was shown elsewhere.
Value ChatShares::records(const PlayerData& player, std::int64_t messageId) const {
  const Value& params = _server.get<ChatHall>().find(player, messageId)["params"];
  const auto known = _reports.find(params["gameEnv"].view());
  const Value& fight = _fights.find(messageId);
  return known == _reports.end() || fight.isNull() ? Value() : known->second.records(fight);
}

}  // namespace qel
