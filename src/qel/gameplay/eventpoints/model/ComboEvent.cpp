#include "qel/gameplay/eventpoints/model/ComboEvent.h"

#include "common/Fields.h"
#include "legs/World.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleRecords.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

std::vector<std::vector<int>> performedCombos(const BattleRecorder& records, std::string_view playerId) {
  std::vector<std::vector<int>> combos;
  const Timeline* line = records.find(playerId);
  if (!line) return combos;
  for (const RecordedEvent& event : line->events) {
    if (event.as<record::BeginCombo>()) combos.emplace_back();
    const auto* card = event.as<record::Combo>();
    if (card && card->points > 0 && !combos.empty()) combos.back().push_back(card->points);
  }
  return combos;
}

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
  return !_hasReceived && performed.size() >= kShortest && performed == _comboArt;
}

}  // namespace qel
