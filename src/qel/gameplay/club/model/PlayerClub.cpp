/*
 * Keeps the player's club in step with the data that arrives. A change of clubId clears the old
 * club, playerClub brings the player's own fields, and synchronize merges what an answer says
 * about the club.
 */
#include "qel/gameplay/club/model/PlayerClub.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

// EarnsKey counts days: 3 puts the time three days after joining.
std::int64_t mayLeadClubFrom(World& world, std::int64_t joined) {
  return joined + world.config().constant("Club_Away")["EarnsKey"].integer() * TimeUtil::kDaySeconds;
}

// The donations left start at the daily maximum until playerClub brings a number.
PlayerClub::PlayerClub(World& world) : _world(world), _technology(world, &_info), _curDonateCount(getMaxDonateCount()) {
  auto& player = world.get<PlayerSync>();
  keep(player.onChange("clubId", [this](const Value& id) {
    // The same id again must not wipe what is known about the club.
    if (id.text() == _info.clubId) return;
    // Must come before the new id is set, because it empties _info.
    leave();
    _info.clubId = id.text();
  }));
  keep(player.onDelete("clubId", [this](const Value&) { leave(); }));
  keep(player.onChange("playerClub", [this](const Value& club) { syncOwn(club); }));
}

int PlayerClub::getMaxDonateCount() const { return _world.config().constant("Club_DonateTimes").asInt(); }

void PlayerClub::syncOwn(const Value& own) {
  fields::read(own["sendClubMailCount"]["value"], _info.sendMailCount);
  fields::read(own["welcomeMsg"], _info.welcomeMsg);
  fields::read(own["selfEditWelMsg"], _info.selfEditWelMsg);
  fields::read(own["welcomeIndex"], _info.welcomeIndex);
  fields::read(own["lastQuitTime"], _info.lastQuitTime);
  fields::read(own["lastJoinTime"], _info.lastJoinTime);
  fields::read(own["joinedClubCount"], _info.joinedClubCount);
  fields::read(own["donateCount"]["value"], _curDonateCount);
}

void PlayerClub::synchronize(const Value& club) {
  if (!club.isMap()) return;
  // Compared before the reader overwrites the old text.
  if (club.has("manifesto") && club["manifesto"].text() != _info.manifesto) _info.hasNewManifesto = true;
  fields::Reader reader{club};
  _info.fields(reader);
  if (club.has("techs")) _technology.synchronize(club["techs"]);
}

// The quit and join times and the count of joined clubs describe the player, so they outlive the
// club.
void PlayerClub::leave() {
  ClubInfo none;
  none.lastQuitTime = _info.lastQuitTime;
  none.lastJoinTime = _info.lastJoinTime;
  none.joinedClubCount = _info.joinedClubCount;
  _info = none;
  _technology.cleanUp();
}

}  // namespace qel
