/*
 * Keeps what is known of people in memory, so that searches by combat, name or camp needn't read
 * every player. The sync handler only collects the role ids of people whose data changed. Each
 * query first calls update(), which rereads those people and hands them to note(), the one place
 * that writes the indexes.
 */
#include "server/neighbours/People.h"

#include "common/Utf8.h"
#include "server/core/Server.h"

namespace qel {
namespace {

constexpr const char *kCombat = "player.topHeroesCombat", *kLevel = "player.level", *kName = "player.nickname",
                     *kCamp = "player.groupId";

}  // namespace

People::People(Server& server) : _server(server) {
  server.onSync([this](PlayerData& person, const Value& changes, const Value&) {
    const Value& news = changes["player"];
    if (news.contains("topHeroesCombat") || news.contains("level") || news.contains("nickname") ||
        news.contains("groupId"))
      _changed.insert(person.roleId());
  });
  // The first update reads everybody who ever played. It runs in the first poll, before anybody has to wait for it.
  server.onPoll([this] {
    if (!_hasReadAll) update();
  });
}

/// Updates what is known of a person. Only people with some combat are in `_byCombat`.
void People::note(const std::string& roleId, const Value& combat, const Value& level, const Value& name,
                  const Value& camp) {
  const auto [place, isNew] = _all.try_emplace(roleId);
  Person& person = place->second;
  // The index keys are made of the old values, so the old entries must go before `person` is
  // overwritten.
  if (!isNew) {
    _byCombat.erase({person.combat, roleId});
    _byLooks.erase({lookalikeKey(person.name), roleId});
    --_inCamp[person.camp];
  }
  person = {combat.number(), level.asInt(), inSmallLetters(name.view()), camp.text()};
  if (person.combat > 0) _byCombat.emplace(person.combat, roleId);
  _byLooks.emplace(lookalikeKey(person.name), roleId);
  ++_inCamp[person.camp];
}

void People::update() {
  if (!std::exchange(_hasReadAll, true)) {
    const auto combats = _server.readAll(kCombat), levels = _server.readAll(kLevel), names = _server.readAll(kName),
               camps = _server.readAll(kCamp);
    // The four lists are matched by index, which relies on readAll() giving the same people in the
    // same order for each path.
    for (std::size_t i = 0; i < combats.size(); ++i)
      note(combats[i].first, combats[i].second, levels[i].second, names[i].second, camps[i].second);
    _changed.clear();
  }
  for (const std::string& roleId : std::exchange(_changed, {}))
    note(roleId, _server.read(roleId, kCombat), _server.read(roleId, kLevel), _server.read(roleId, kName),
         _server.read(roleId, kCamp));
}

// Walks outwards from `combat` in both directions until `count` people fit or both ends are
// reached, so the result can be shorter. People without combat are never found.
std::vector<std::string> People::nearest(double combat, int count, const Fits& fits) {
  update();
  std::vector<std::string> found;
  const auto take = [&](const std::string& roleId) {
    if (fits(roleId, _all.find(roleId)->second.level)) found.push_back(roleId);
  };
  // Strength counts by its ratio: half as strong is as far away as twice as strong.
  auto above = _byCombat.lower_bound({combat, ""}), below = above;
  // The 1 added to each value keeps the ratios usable at 0. For a combat of 99 with neighbours at
  // 49 and 199, 200 * 50 equals 100 * 100, and the tie goes up; with 299 above, 300 * 50 is more,
  // so 49 comes first.
  while (static_cast<int>(found.size()) < count && (above != _byCombat.end() || below != _byCombat.begin())) {
    const bool up =
        below == _byCombat.begin() ||
        (above != _byCombat.end() && (above->first + 1) * (std::prev(below)->first + 1) <= (combat + 1) * (combat + 1));
    take(up ? (above++)->second : (--below)->second);
  }
  return found;
}

std::vector<std::string> People::findByName(std::string_view part) {
  update();
  std::vector<std::string> found;
  for (const auto& [roleId, person] : _all)
    if (person.name.find(part) != std::string::npos) found.push_back(roleId);
  return found;
}

int People::inCamp(const std::string& camp) {
  update();
  // An unknown camp gives 0, and gets an entry.
  return _inCamp[camp];
}

std::vector<int> People::levels() {
  update();
  std::vector<int> levels;
  for (const auto& [roleId, person] : _all) levels.push_back(person.level);
  return levels;
}

std::vector<std::string> People::lookalikes(std::string_view name) {
  update();
  std::vector<std::string> found;
  const std::string looks = lookalikeKey(name);
  // The empty id sorts before all others, so this starts at the first person with that key.
  for (auto one = _byLooks.lower_bound({looks, ""}); one != _byLooks.end() && one->first == looks; ++one)
    found.push_back(one->second);
  return found;
}

}  // namespace qel
