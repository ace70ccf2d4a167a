#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "common/Owner.h"
#include "common/Value.h"

namespace qel {

class ConfigReader;
class World;

/// Pairs: Esska holds a card with its face to a mirror, and the player finds its twin among three.
class RfCard {
 public:
  /// In the order in which they lie, and in which the lamp goes round.
  static constexpr std::array<std::string_view, 3> kColors = {"blue", "red", "yellow"};

  explicit RfCard(World& world);
  /// Takes what the server says of today's card.
  void synchronize(const Value& data);

  const std::string& getIsLuck() const { return _isLuck; }
  const std::string& getLuckCard() const { return _luckCard; }
  const std::string& getSelectCard() const { return _selectCard; }
  const std::map<std::string, int>& getCardTimes() const { return _cardTimes; }
  /// Picked and paid for today.
  bool getHasGet() const { return _hasGet; }
  bool hasWon() const { return !_selectCard.empty() && _selectCard == _luckCard; }

  /// What she says of her card, as a key of the texts: on two days of three a hint. `random` is a number from 2 to 4.
  std::string tipKey(int random) const;
  /// The id of what today's pick brings.
  static std::string rewardId(ConfigReader& config, bool won);

  /// How long the lamp rests on its `step`th card, from 0.
  static double waitAfter(int step);

 private:
  std::string _isLuck, _luckCard, _selectCard;
  std::map<std::string, int> _cardTimes;
  bool _hasGet = false;
  Connection _connection;
};

}  // namespace qel
