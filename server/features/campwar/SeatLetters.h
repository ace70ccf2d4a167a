#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"
#include "server/core/StoredRecords.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

/// Letters of the Seat War. Players who are online get them at once, the others when they are back, so no player's data
/// is loaded for a letter.
class SeatLetters {
 public:
  SeatLetters(Server& server, StoredRecords<CampWarMember>& members);

  /// Writes to a whole camp.
  void write(int camp, const std::string& author, const std::string& text, std::int64_t now);
  /// Writes the letter with which a season ends for the player.
  void writeSeasonLetter(const std::string& rid, const Value& about);
  /// The season goes on after all: it had ended only because the clock was wrong.
  void takeBackSeasonLetter(const std::string& rid) { _seasonLetters.erase(rid); }
  /// Mails the reader all letters that are new since the last call.
  void deliver(PlayerData& reader);

 private:
  Server& _server;
  StoredRecords<CampWarMember>& _members;
  StoredRecords<CampLetters> _campLetters;
  StoredRecords<SeasonLetter> _seasonLetters;
};

}  // namespace qel
