#include "qel/gameplay/club/model/PlayerClub.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

PlayerClub::PlayerClub(World& world) : _world(world), _technology(world, &_info), _curDonateCount(getMaxDonateCount()) {
  auto& player = world.get<PlayerSync>();
  keep(player.onChange("clubId", [this](const Value& id) {
    if (id.text() == _info.clubId) return;
    leave();
    _info.clubId = id.text();
  }));
  keep(player.onDelete("clubId", [this](const Value&) { leave(); }));
  keep(player.onChange("playerClub", [this](const Value& club) { syncOwn(club); }));
}

int PlayerClub::getMaxDonateCount() const { return _world.config().constant("Club_DonateTimes").asInt(); }

void PlayerClub::syncOwn(const Value& own) {
  const auto take = [&](auto& field, const Value& from) {
    if (from.isNull()) return;
    if constexpr (std::is_same_v<std::decay_t<decltype(field)>, std::string>)
      field = from.text();
    else
      field = static_cast<std::decay_t<decltype(field)>>(from.integer());
  };
  take(_info.sendMailCount, own["sendClubMailCount"]["value"]);
  take(_info.welcomeMsg, own["welcomeMsg"]);
  take(_info.selfEditWelMsg, own["selfEditWelMsg"]);
  take(_info.welcomeIndex, own["welcomeIndex"]);
  take(_info.lastQuitTime, own["lastQuitTime"]);
  take(_info.lastJoinTime, own["lastJoinTime"]);
  take(_info.joinedClubCount, own["joinedClubCount"]);
  take(_curDonateCount, own["donateCount"]["value"]);
}

void PlayerClub::synchronize(const Value& club) {
  if (!club.isMap()) return;
  if (club.has("manifesto") && club["manifesto"].text() != _info.manifesto) _info.manifestoM = true;
  fields::Reader reader{club};
  _info.fields(reader);
  if (club.has("techs")) _technology.synchronize(club["techs"]);
}

void PlayerClub::leave() {
  ClubInfo none;
  none.lastQuitTime = _info.lastQuitTime;
  none.lastJoinTime = _info.lastJoinTime;
  none.joinedClubCount = _info.joinedClubCount;
  _info = none;
  _technology.cleanUp();
}

}  // namespace qel
