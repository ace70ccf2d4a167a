#include "server/features/campwar/SeatPosts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/campwar/SeatRules.h"

namespace qel {
namespace {

// Letters for who is away.
constexpr std::int64_t kKept = std::int64_t{14} * TimeUtil::kDaySeconds * 1000;
constexpr const char* kGoods[] = {"IR_PlayerTech", "IR_GroupTech", "IR_GBMine"};

}  // namespace

SeatPosts::SeatPosts(Server& server, Kept<CampWarMember>& members)
    : _server(server), _members(members), _posts(server, "seatPost"), _farewells(server, "seatFarewell") {}

void SeatPosts::write(int camp, const std::string& author, const std::string& text, std::int64_t now) {
  std::vector<SeatPost::Letter>& letters = _posts.edit(std::to_string(camp)).letters;
  const std::int64_t last = letters.empty() ? 0 : letters.back().time;
  std::erase_if(letters, [now](const SeatPost::Letter& old) { return old.time < now - kKept; });
  letters.push_back({std::max(now, last + 1), author, text});
  _server.forEverybody([this](PlayerData& reader) { deliver(reader); });
}

void SeatPosts::sayFarewell(const std::string& rid, const Value& about) {
  _farewells.edit(rid) = {about, emptyCan(rid)};
}

void SeatPosts::deliver(PlayerData& reader) {
  if (const SeatFarewell* farewell = _farewells.find(reader.roleId())) {
    sendMail(reader, "Mail_CampWar_Season", farewell->about, exchange(reader, farewell->left));
    _farewells.erase(reader.roleId());
  }
  const CampWarMember* member = _members.find(reader.roleId());
  const SeatPost* post = member ? _posts.find(std::to_string(member->camp)) : nullptr;
  if (!post || post->letters.back().time <= member->read) return;
  const std::int64_t read = std::exchange(_members.edit(reader.roleId()).read, post->letters.back().time);
  for (const SeatPost::Letter& letter : post->letters)
    if (letter.time > read)
      sendMail(reader, "Mail_CampWar_Letter", Value::map({{"name", letter.author}, {"text", letter.text}}));
}

Value SeatPosts::exchange(PlayerData& player) { return exchange(player, emptyCan(player.roleId())); }

Value SeatPosts::exchange(PlayerData& player, std::int64_t sum) {
  Amounts left;
  for (const char* id : kGoods)
    if (const std::int64_t count = player.world().get<Bag>().count(id); count > 0) {
      left.push_back({id, count});
      sum += count;
    }
  const std::int64_t glass = glassFor(player.world().config().constant("GB_SeasonChange"), sum);
  if (spend(player, left) != 0 || glass <= 0) return Value::list();
  return Value::list({rewardEntry("IR_CrystalStone", glass)});
}

std::int64_t SeatPosts::emptyCan(const std::string& rid) {
  CampWarMember& member = _members.edit(rid);
  std::int64_t sum = 0;
  const std::map<std::string, std::int64_t> waiting = member.takeable();
  for (const char* id : kGoods) {
    if (const auto whole = waiting.find(id); whole != waiting.end()) sum += whole->second;
    member.stored.erase(id);
  }
  return sum;
}

}  // namespace qel
