#include "qel/gameplay/develop/model/team/TeamBook.h"

#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

TeamBook::TeamBook(World& world) : _sync(world.get<PlayerSync>()) {
  const auto refresh = [this](const Value& teams) { sync(teams); };
  _connections.push_back(_sync.onChange("teams", refresh));
  _connections.push_back(_sync.onDelete("teams", refresh));
}

void TeamBook::sync(const Value& teams) {
  // A change may hold only some places of a team, so the whole team is read anew.
  const Value& known = _sync.part("teams");
  for (const auto& [type, change] : teams.members())
    if (known[type].isMap())
      _teams[std::string(type)].sync(known[type]);
    else
      _teams.erase(std::string(type));
}

Team* TeamBook::getTeam(std::string_view type) {
  const auto found = _teams.find(type);
  return found == _teams.end() ? nullptr : &found->second;
}

const Team& TeamBook::activeTeam(std::string_view type) {
  if (const Team* own = getTeam(type)) return *own;
  return _teams[std::string(TeamType::kMain)];
}

}  // namespace qel
