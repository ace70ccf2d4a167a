#include "server/features/arena/ArenaSeasons.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "server/core/Beat.h"
#include "server/core/Lived.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

ArenaSeasons::ArenaSeasons(Server& server, Rules rules) : _server(server), _rules(std::move(rules)) {
  _server.onPoll([this, beat = Beat(1000)]() mutable {
    if (beat.due(_server.world().serverMillis()) && std::as_const(_server).secret(_rules.id + ".season").present())
      now();
  });
}

/// When the first season began, by the clock of now. The town knows which of two dates is the wrong one: where a clock
/// shows a time before it, it begins anew, and the arena as long after it as ever.
std::int64_t ArenaSeasons::openedBy(std::int64_t time) {
  const std::string key = _rules.id + ".opened";
  const std::int64_t town = _server.get<Neighbours>().began();
  // {arena: when it was opened, in server seconds, town: when that had begun by the same clock}
  Value stored = std::as_const(_server).secret(key);
  const auto store = [&](std::int64_t arena) {
    _server.secret(key) = stored = Value::map({{"arena", arena}, {"town", town}});
  };
  if (stored.isNull()) {
    // Earlier versions kept it with the season, and knew nothing of the town.
    const std::int64_t opened = std::as_const(_server).secret(_rules.id + ".season")["opened"].integer(time);
    if (opened > time) return time;
    store(opened);
  }
  // It was opened on a wrong date, which may be years ahead.
  if (stored["town"].integer() == town && stored["arena"].integer() > time) store(time);
  return std::min(stored["arena"].integer() + town - stored["town"].integer(), time);
}

/// {season: the one that was begun last, rested: whether it is decided}
const ArenaSeason& ArenaSeasons::now() {
  World& world = _server.world();
  const std::int64_t time = world.get<TimeUtil>().now();
  const std::string key = _rules.id + ".season";
  const Value stored = std::as_const(_server).secret(key);
  const std::int64_t opened = openedBy(time);
  if (std::exchange(_opened, opened) != opened || time < _season.begins || time >= _season.ends)
    _season = arenaSeasonAt(world, _rules.table, _rules.first, opened, time);

  const auto begun = readFields<ArenaSeason>(stored["season"]);
  // A clock that is put right by some hours begins nothing again.
  if (_season.number < begun.number && begun.begins - time < TimeUtil::kDaySeconds) _season = begun;
  const bool isNew = begun.number != _season.number, rests = time >= _season.rests;
  if (!isNew && rests == stored["rested"].present()) return _season;
  // Written first: what the steps ask for may lead here again.
  _server.secret(key).set("season", writeFields(_season));
  _server.secret(key).set("rested", rests);
  if (isNew && begun.number && begun.number < _season.number && !stored["rested"].present()) _rules.rests(begun);
  if (isNew) _rules.begins(_season);
  if (rests) _rules.rests(_season);
  return _season;
}

bool ArenaSeasons::paysFirst(const ArenaSeason& season, const std::string& roleId) {
  return ::qel::paysFirst(_server.secret(_rules.id + ".decided"), season.number, roleId);
}

void ArenaSeasons::beginAnew(PlayerData& player, std::int64_t left, std::int64_t begun,
                             std::initializer_list<const char*> fields) const {
  const std::string part = "player." + _rules.id + ".";
  Value& seasons = player.secret(_rules.id + ".left");
  const Value before = takeLeft(seasons, begun);
  Value now = Value::map();
  for (const char* field : fields) {
    now.set(field, player.at(part + field));
    before[field].isNull() ? player.remove(part + field) : player.set(part + field, before[field]);
  }
  keepLeft(seasons, left, std::move(now));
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
