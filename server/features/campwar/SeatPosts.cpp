#include "server/features/campwar/SeatPosts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/features/campwar/SeatRules.h"

namespace qel {
namespace {

// Letters for who is away.
constexpr std::int64_t kKept = std::int64_t{14} * TimeUtil::kDaySeconds * 1000;
// A player's secret: those that he has left, as Lived.h keeps them.
constexpr const char* kSeasons = "campWar.seasons";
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

void SeatPosts::sayFarewell(const std::string& rid, const Value& about) { _farewells.edit(rid) = {about}; }

void SeatPosts::deliver(PlayerData& reader) {
  if (const SeatFarewell* farewell = _farewells.find(reader.roleId())) {
    sendMail(reader, "Mail_CampWar_Season", farewell->about, leaveSeason(reader));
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

Value SeatPosts::leaveSeason(PlayerData& player) {
  CampWarMember& member = _members.edit(player.roleId());
  Value& seasons = player.secret(kSeasons);
  auto left = readFields<SeatLeft>(takeLeft(seasons, member.season));
  const std::map<std::string, std::int64_t> waiting = member.takeable();
  std::int64_t sum = 0;
  for (const char* id : kGoods) {
    if (const std::int64_t count = player.world().get<Bag>().count(id); count > 0) {
      left.bag[id] = count;
      spend(player, {{id, count}});
      sum += count;
    }
    if (const auto whole = waiting.find(id); whole != waiting.end()) sum += whole->second;
    left.can.insert(member.stored.extract(id));
  }
  // Nobody gets it twice for what has come back to him.
  const std::int64_t glass = glassFor(player.world().config().constant("GB_SeasonChange"), sum) - left.glass;
  left.glass += std::max<std::int64_t>(0, glass);
  left.base = std::exchange(member.base, 0);
  left.techs = std::exchange(member.techs, {});
  if (const int season = std::exchange(member.season, CampWarMember::kNoSeason); season != CampWarMember::kNoSeason)
    keepLeft(seasons, season, writeFields(left));
  return glass > 0 ? Value::list({rewardEntry("IR_CrystalStone", glass)}) : Value::list();
}

bool SeatPosts::enterSeason(PlayerData& player, int season) {
  CampWarMember& member = _members.edit(player.roleId());
  member.season = season;
  Value& seasons = player.secret(kSeasons);
  const Value known = takeLeft(seasons, season);
  if (known.isNull()) return false;
  auto left = readFields<SeatLeft>(known);
  member.base = left.base;
  member.techs = left.techs;
  for (const auto& [id, count] : std::exchange(left.bag, {})) give(player, Amounts{{id, count}});
  for (const auto& [id, amount] : std::exchange(left.can, {})) member.stored[id] += amount;
  keepLeft(seasons, season, writeFields(left));
  return true;
}

}  // namespace qel
