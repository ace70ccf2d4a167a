/*
 * Fills a player's record from server data.
 */
#include "qel/gameplay/club/model/ClubRecord.h"

#include "common/Fields.h"

namespace qel {

void ClubMemberRecord::synchronize(const Value& data) {
  fields::Reader reader{data};
  fields(reader);
  // Comes after the fields, so that topHeroesCombat wins over "combat".
  if (data.contains("topHeroesCombat")) combat = data["topHeroesCombat"].number();
  if (data.contains("clubName")) {
    unionName = data["clubName"].text();
    // Set for an empty name too, which the card shows as no club.
    hasUnion = true;
  }
}

}  // namespace qel
