/*
 * Works out the price from the bag's count of earlier changes, and refuses a name by the shared
 * rules or because it equals the current one.
 */
#include "qel/gameplay/setting/model/NameChange.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/setting/model/PlayerName.h"

namespace qel {

std::int64_t NameChange::price() const {
  const int done = _world.get<Bag>().getTimes(TimeRecordType::kChangeName);
  // With 2 free times, counts of 0 and 1 cost nothing, and a count of 2 pays the price.
  if (done < _world.config().constant("PlayerChangeNameFreeTimes").integer()) return 0;
  return _world.config().constant("Player_RenamePrice").integer();
}

int NameChange::longest() const { return _world.config().constant("Player_NameLength").at(1).asInt(); }

std::string NameChange::refusal(std::string_view name) const {
  if (std::string problem = refusedName(_world, name); !problem.empty()) return problem;
  return name == _world.get<Player>().getNickName() ? "setting_tips2" : "";
}

}  // namespace qel
