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

/// The daily game Pairs: Esska holds a hidden card, and the player picks one of three. He wins when the colours are the
/// same.
class RfCard {
 public:
  /// The colours in the order in which the cards lie. A lamp lights one card after the other in this order, and a tap
  /// picks the lit one.
  static constexpr std::array<std::string_view, 3> kColors = {"blue", "red", "yellow"};

  explicit RfCard(World& world);
  /// Takes over today's data, "luckCard" of the player.
  void synchronize(const Value& data);

  /// "1" when today's pick has won, "0" when it has lost.
  const std::string& getIsLuck() const { return _isLuck; }
  /// The colour of Esska's card, and of the one that the player has picked; "" before a pick.
  const std::string& getLuckCard() const { return _luckCard; }
  const std::string& getSelectCard() const { return _selectCard; }
  /// How often each colour has been Esska's card.
  const std::map<std::string, int>& getCardTimes() const { return _cardTimes; }
  /// The player has picked a card today and got its reward.
  bool getHasGet() const { return _hasGet; }
  bool hasWon() const { return !_selectCard.empty() && _selectCard == _luckCard; }

  /// The text key of Esska's hint. It tells the colour of her card, except each third time that this colour comes.
  /// `random`, from 2 to 4, chooses a text while no card has been drawn yet.
  std::string tipKey(int random) const;
  /// The row of "Reward" that a pick pays.
  static std::string rewardId(ConfigReader& config, bool won);

  /// Seconds that the lamp rests on a card. `step` counts the cards since it began to move, from 0.
  static double waitAfter(int step);

 private:
  // `_isLuck`: "1" when the pick has won. `_luckCard` and `_selectCard`: the colours of Esska's card and of the pick.
  std::string _isLuck, _luckCard, _selectCard;
  std::map<std::string, int> _cardTimes;
  bool _hasGet = false;
  Connection _connection;
};

}  // namespace qel
