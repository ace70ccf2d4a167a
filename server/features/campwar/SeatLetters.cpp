/*
 * Stores letters and turns them into mail when a player can be reached. write() adds to one list
 * per camp and at once runs deliver() for whoever forEverybody() reaches, while a season letter
 * waits for the reader's next deliver(). The lastLetter of a member marks how far he has read, so
 * one list serves the whole camp.
 */
#include "server/features/campwar/SeatLetters.h"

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

SeatLetters::SeatLetters(Server& server, StoredRecords<CampWarMember>& members)
    : _server(server), _members(members), _campLetters(server, "seatPost"), _seasonLetters(server, "seatFarewell") {}

void SeatLetters::write(int camp, const std::string& author, const std::string& text, std::int64_t now) {
  std::vector<CampLetters::Letter>& letters = _campLetters.edit(std::to_string(camp)).letters;
  // Read before old letters are erased, so that times keep rising even if the clock stands still:
  // after a letter at 5000, another at 5000 gets 5001. With an equal time, deliver() would skip
  // it.
  const std::int64_t last = letters.empty() ? 0 : letters.back().time;
  std::erase_if(letters, [now](const CampLetters::Letter& old) { return old.time < now - kKept; });
  letters.push_back({std::max(now, last + 1), author, text});
  _server.forEverybody([this](PlayerData& reader) { deliver(reader); });
}

void SeatLetters::writeSeasonLetter(const std::string& rid, const Value& about) {
  _seasonLetters.edit(rid).about = about;
}

void SeatLetters::deliver(PlayerData& reader) {
  if (const SeasonLetter* letter = _seasonLetters.find(reader.roleId())) {
    CampWarMember& member = _members.edit(reader.roleId());
    // Earlier versions took the stored goods into the letter, so they are put back first.
    member.stored["IR_PlayerTech"] += static_cast<double>(letter->left);
    sendMail(reader, "Mail_CampWar_Season", letter->about, leaveSeatSeason(reader, member));
    _seasonLetters.erase(reader.roleId());
  }
  const CampWarMember* member = _members.find(reader.roleId());
  const CampLetters* camp = member ? _campLetters.find(std::to_string(member->camp)) : nullptr;
  if (!camp || camp->letters.back().time <= member->lastLetter) return;
  // The mark moves to the newest letter, and `read` keeps the old mark to pick out what is still
  // to be sent.
  const std::int64_t read = std::exchange(_members.edit(reader.roleId()).lastLetter, camp->letters.back().time);
  for (const CampLetters::Letter& letter : camp->letters)
    if (letter.time > read)
      sendMail(reader, "Mail_CampWar_Letter", Value::map({{"name", letter.author}, {"text", letter.text}}));
}

}  // namespace qel
