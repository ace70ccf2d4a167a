#include "server/features/arena/ArenaSeasons.h"

#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "server/core/Beat.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

ArenaSeasons::ArenaSeasons(Server& server, Rules rules) : _server(server), _rules(std::move(rules)) {
  _server.onPoll([this, beat = Beat(1000)]() mutable {
    if (beat.due(_server.world().serverMillis()) && std::as_const(_server).secret(_rules.id + ".season").present())
      now();
  });
}

/// {opened: server seconds, season: the one that was begun last, rested: whether it is decided}
const ArenaSeason& ArenaSeasons::now() {
  World& world = _server.world();
  const std::int64_t time = world.get<TimeUtil>().now();
  const std::string key = _rules.id + ".season";
  const Value stored = std::as_const(_server).secret(key);
  const std::int64_t opened = stored["opened"].integer(time);
  if (_season.number == 0 || time < _season.begins || time >= _season.ends)
    _season = arenaSeasonAt(world, _rules.table, _rules.first, opened, time);

  const auto begun = readFields<ArenaSeason>(stored["season"]);
  // The clock was turned back: nothing is done twice.
  if (_season.number < begun.number) _season = begun;
  const bool isNew = begun.number != _season.number, rests = time >= _season.rests;
  if (!isNew && (!rests || stored["rested"].present())) return _season;
  // Written first: what the steps ask for may lead here again.
  _server.secret(key) = Value::map({{"opened", opened}, {"season", writeFields(_season)}, {"rested", rests}});
  if (isNew && begun.number && !stored["rested"].present()) _rules.rests(begun);
  if (isNew) _rules.begins(_season);
  if (rests) _rules.rests(_season);
  return _season;
}

bool ArenaSeasons::resting() {
  now();
  return std::as_const(_server).secret(_rules.id + ".season")["rested"].present();
}

std::string ArenaSeasons::layout() {
  return _server.world().config().getDataByNameIdAndKey(_rules.table, now().id, "BattleMatrix").text();
}

Value ArenaSeasons::team(std::string_view roleId, std::string_view teamType) {
  const std::string layout = this->layout();
  if (PlayerData* person = Neighbours::isNeighbour(roleId) ? nullptr : _server.player(roleId))
    person->set("player." + _rules.id + ".matrix", layout);
  return _server.get<Neighbours>().team(roleId, teamType, layout);
}

}  // namespace qel
