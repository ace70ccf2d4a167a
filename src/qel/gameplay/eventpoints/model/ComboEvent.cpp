/*
 * Keeps the combo of the day and whether its reward was taken, both as told by the server, and
 * compares played combos with them.
 */
#include "qel/gameplay/eventpoints/model/ComboEvent.h"

#include "common/Fields.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

ComboEvent::ComboEvent(World& world) {
  _connection = world.get<PlayerSync>().onChange("globalEggs", [this](const Value& eggs) {
    const Value& data = eggs["customEgg"]["comboArtData"];
    if (data.contains("todayRewarded")) _hasReceived = data["todayRewarded"].boolean();
  });
}

void ComboEvent::syncComboArt(const Value& art) {
  if (!art.isNull()) _comboArt = readFields<std::vector<int>>(art);
}

bool ComboEvent::isEarnedBy(const std::vector<int>& performed) const {
  constexpr std::size_t kShortest = 4;
  // Length, costs and order must all match, and a combo of three never earns the reward.
  return !_hasReceived && performed.size() >= kShortest && performed == _comboArt;
}

}  // namespace qel
