/*
 * Mirrors the player's "luckCard" data and derives the hint and the lamp's pace from it. The
 * subscription made in the constructor hands new data to `synchronize`, and the getters and
 * `tipKey` read what that stored.
 */
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"

#include <algorithm>
#include <cctype>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

RfCard::RfCard(World& world)
    : _connection(world.get<PlayerSync>().onChange("luckCard", [this](const Value& data) { synchronize(data); })) {}

void RfCard::synchronize(const Value& data) {
  // Reset before the check, so missing data means that no reward was taken. The other fields keep
  // their last values unless the data names them.
  _hasGet = false;
  if (!data.present()) return;
  if (const Value* won = data.find("rewardFlag")) _isLuck = won->text();
  if (const Value* card = data.find("luckCardType")) _luckCard = card->text();
  if (const Value* card = data.find("selectCardType")) _selectCard = card->text();
  if (const Value* counts = data.find("luckCardCounts")) {
    _cardTimes.clear();
    for (const auto& [color, count] : counts->members()) _cardTimes[std::string(color)] = count.asInt();
  }
  if (const Value* award = data.find("award")) _hasGet = award->present();
}

std::string RfCard::tipKey(int random) const {
  if (_luckCard.empty()) return "Tips_Random_" + std::to_string(random);
  const auto count = _cardTimes.find(_luckCard);
  // At counts of 2, 5, 8 and so on the hint hides the colour.
  if (count != _cardTimes.end() && count->second % 3 == 2) return "Tips_Random_1";
  std::string color = _luckCard;
  color[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(color[0])));
  return "Tips_" + color;
}

std::string RfCard::rewardId(ConfigReader& config, bool won) {
  return config.constant("LuckCard_Rewards")[won ? "won" : "lost"].text();
}

// Starts at 0.1 seconds, reaches 0.2 at step 5, and stays at 0.65 from step 28.
double RfCard::waitAfter(int step) { return std::min(0.1 + 0.02 * step, 0.65); }

}  // namespace qel
