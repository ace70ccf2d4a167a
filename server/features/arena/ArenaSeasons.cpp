/*
 * Moves an arena from season to season by the server's clock, and keeps the state in the server's
 * secrets so that a restart goes on where it stopped. now() does the work: it compares the stored
 * season with the one due, stores the change, then calls the rules to end or begin seasons. A poll
 * calls it about once a second, and resting(), layout(), team() and combat() reach it too, so they
 * act on the season that is due.
 */
#include "server/features/arena/ArenaSeasons.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "server/core/Interval.h"
#include "server/core/Lived.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

ArenaSeasons::ArenaSeasons(Server& server, Rules rules) : _server(server), _rules(std::move(rules)) {
  // The poll waits until a season is stored, so it can't begin the arena's first season. The
  // interval is part of the lambda's state, hence mutable.
  _server.onPoll([this, interval = Interval(1000)]() mutable {
    if (interval.due(_server.world().serverMillis()) && std::as_const(_server).secret(_rules.id + ".season").present())
      now();
  });
  _server.onSync([this](PlayerData& person, const Value&, const Value&) { _combats.erase(person.roleId()); });
}

/// When the first season began, in server seconds.
std::int64_t ArenaSeasons::opened() {
  const std::string key = _rules.id + ".opened";
  const Value& stored = std::as_const(_server).secret(key);
  Value life = stored;
  // Earlier versions stored this time with the season.
  if (const Value& before = std::as_const(_server).secret(_rules.id + ".season")["opened"];
      life.isNull() && before.present())
    life.set("began", before.integer() * 1000);
  // Works in milliseconds, while callers get seconds: an old "opened" of 5000 becomes a "began" of
  // 5000000, and 5000 is returned.
  const std::int64_t opened = updateBeginning(life, _server.world().serverMillis());
  if (life != stored) _server.secret(key) = std::move(life);
  return opened / 1000;
}

/// The server stores {season: the one that was begun last, rested: whether its fights are over and endSeason() was
/// called}.
const ArenaSeason& ArenaSeasons::now() {
  World& world = _server.world();
  const std::int64_t time = world.get<TimeUtil>().now();
  const std::string key = _rules.id + ".season";
  // A copy, because the secret is overwritten below while the old "rested" is still needed.
  const Value stored = std::as_const(_server).secret(key);
  const std::int64_t opened = this->opened();
  // The exchange stands first so that _opened is updated in any case. A season includes its
  // beginning but not its end.
  if (std::exchange(_opened, opened) != opened || time < _season.begins || time >= _season.ends)
    _season = arenaSeasonAt(world, _rules.table, _rules.first, opened, time);

  const auto begun = readFields<ArenaSeason>(stored["season"]);
  // If the clock was put back a little, the begun season stays: it began at 1000, the time is now
  // 990, and the gap of 10 is below kClockCorrection.
  if (time < begun.begins && begun.begins - time < kClockCorrection) _season = begun;
  const bool isNew = begun.number != _season.number, rests = time >= _season.rests;
  if (!isNew && rests == stored["rested"].present()) return _season;
  // Stored first, because the calls below may lead here again.
  _server.secret(key).set("season", writeFields(_season));
  _server.secret(key).set("rested", rests);
  // After an absence from season 4 to 6, this ends 4 and the next line begins 6; season 5 gets
  // neither call. A step back to a lower number ends nothing here.
  if (isNew && begun.number && begun.number < _season.number && !stored["rested"].present()) _rules.endSeason(begun);
  if (isNew) _rules.beginSeason(_season);
  if (rests) _rules.endSeason(_season);
  return _season;
}

bool ArenaSeasons::hasDone(std::string_view roleId, std::string_view field, std::int64_t season) const {
  const Value own = _server.read(roleId, "player." + _rules.id);
  // The season is stored either as a map with a number or as the bare number. Data of other
  // seasons is looked up where changeSeason() left it.
  const Value& last = own["season"];
  if ((last.isMap() ? last["number"] : last).integer() == season) return own[field].present();
  return _server.readSecret(roleId, _rules.id + ".left")[std::to_string(season)][field].present();
}

bool ArenaSeasons::markIfUnpaid(const ArenaSeason& season, const std::string& roleId) {
  return ::qel::markIfUnpaid(_server.secret(_rules.id + ".decided"), season.number, roleId);
}

void ArenaSeasons::changeSeason(PlayerData& player, std::int64_t from, std::int64_t to,
                                std::initializer_list<const char*> fields) const {
  const std::string part = "player." + _rules.id + ".";
  Value& seasons = player.secret(_rules.id + ".left");
  const Value before = takeInterrupted(seasons, to);
  Value now = Value::map();
  for (const char* field : fields) {
    // The present value has to be read before the next line overwrites or removes it.
    now.set(field, player.at(part + field));
    before[field].isNull() ? player.remove(part + field) : player.set(part + field, before[field]);
  }
  keepInterrupted(seasons, from, std::move(now));
}

bool ArenaSeasons::resting() {
  // Brings the stored "rested" up to date before it is read.
  now();
  return std::as_const(_server).secret(_rules.id + ".season")["rested"].present();
}

std::string ArenaSeasons::layout() {
  return _server.world().config().getDataByNameIdAndKey(_rules.table, now().id, "BattleMatrix").text();
}

Value ArenaSeasons::team(std::string_view roleId, std::string_view teamType, bool defends) {
  const std::string layout = this->layout();
  if (PlayerData* person = Neighbours::isNeighbour(roleId) ? nullptr : _server.player(roleId))
    person->set("player." + _rules.id + ".matrix", layout);
  return _server.get<Neighbours>().team(roleId, teamType, layout, defends);
}

double ArenaSeasons::combat(std::string_view roleId, std::string_view teamType) {
  // Neighbours grow once a day.
  std::pair now{floorFixed(_server.get<Neighbours>().age()), layout()};
  if (now != _combatsFor) _combats.clear();
  _combatsFor = std::move(now);
  if (const auto known = _combats.find(roleId); known != _combats.end()) return known->second;
  const double combat = team(roleId, teamType, true)["combat"].number();
  return _combats[std::string(roleId)] = combat;
}

}  // namespace qel
