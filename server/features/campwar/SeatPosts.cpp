/*
 * Collects letters per camp and farewells per player, and mails them in deliver(). write() calls
 * it at once for those whom forEverybody() reaches; sayFarewell() only stores, so that mail goes
 * out with the player's next deliver(). What a member has already had is known from the single
 * time in `read`, not from marks on the letters.
 */
#include "server/features/campwar/SeatPosts.h"

#include <algorithm>
#include <utility>

#include "legs/TimeUtil.h"
#include "server/core/Mail.h"
#include "server/features/campwar/SeatSeasons.h"

namespace qel {
namespace {

// Milliseconds. Older letters don't wait for members who are away.
constexpr std::int64_t kKept = std::int64_t{14} * TimeUtil::kDaySeconds * 1000;

}  // namespace

SeatPosts::SeatPosts(Server& server, Kept<CampWarMember>& members)
    : _server(server), _members(members), _posts(server, "seatPost"), _farewells(server, "seatFarewell") {}

void SeatPosts::write(int camp, const std::string& author, const std::string& text, std::int64_t now) {
  std::vector<SeatPost::Letter>& letters = _posts.edit(std::to_string(camp)).letters;
  // Taken before the erase, which may remove that very letter. Times must rise strictly, because
  // deliver() tells new from old by them alone: if the last is 900 and the clock says 880, the new
  // letter gets 901.
  const std::int64_t last = letters.empty() ? 0 : letters.back().time;
  std::erase_if(letters, [now](const SeatPost::Letter& old) { return old.time < now - kKept; });
  letters.push_back({std::max(now, last + 1), author, text});
  _server.forEverybody([this](PlayerData& reader) { deliver(reader); });
}

void SeatPosts::sayFarewell(const std::string& rid, const Value& about) { _farewells.edit(rid).about = about; }

void SeatPosts::deliver(PlayerData& reader) {
  if (const SeatFarewell* farewell = _farewells.find(reader.roleId())) {
    CampWarMember& member = _members.edit(reader.roleId());
    // Earlier versions took the stored goods into the letter, so they are put back first.
    member.stored["IR_PlayerTech"] += static_cast<double>(farewell->left);
    sendMail(reader, "Mail_CampWar_Season", farewell->about, leaveSeatSeason(reader, member));
    // Gone once it is mailed, so that the next call doesn't end the season again.
    _farewells.erase(reader.roleId());
  }
  const CampWarMember* member = _members.find(reader.roleId());
  const SeatPost* post = member ? _posts.find(std::to_string(member->camp)) : nullptr;
  if (!post || post->letters.back().time <= member->read) return;
  // Sets the member's mark to the newest letter and keeps the former one for the comparison below.
  const std::int64_t read = std::exchange(_members.edit(reader.roleId()).read, post->letters.back().time);
  for (const SeatPost::Letter& letter : post->letters)
    if (letter.time > read)
      sendMail(reader, "Mail_CampWar_Letter", Value::map({{"name", letter.author}, {"text", letter.text}}));
}

}  // namespace qel
