#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/autochess/model/AutoChessRun.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

/// A card of Cork Chess: a row of "AutoChessLib" at a quality from 1 to 5.
struct ChessCard {
  std::string id;
  int quality = 1;
  FIELDS(id, quality)
  bool operator==(const ChessCard&) const = default;
};

/// The three materials for a better card: the selected card, a second card with the same id, and any card with as many
/// stars.
enum class ComposeMaterialType { kSelectId = 1, kSameId = 2, kSameStar = 3 };
using ComposeMaterials = std::map<ComposeMaterialType, ChessCard>;

/// The player's chess cards. They make his corks stronger, never his heroes. Three cards can be composed into a better
/// one.
class AutoChess {
 public:
  static constexpr int kBestQuality = 5;
  explicit AutoChess(World& world);

  /// How many copies of a card the player owns, by quality.
  struct OwnedCard {
    const std::map<int, int>& getQualities() const { return qualities; }
    std::map<int, int> qualities;
  };
  const std::map<std::string, OwnedCard, std::less<>>& getCardsMap() const { return _cards; }
  int getCount(const ChessCard& card) const;
  /// The best quality in which the player owns the card; 1 without any.
  int getBestQuality(std::string_view cardId) const;
  /// Whether the player owns no card.
  bool empty() const;

  /// The row of "AutoChessLib"; null for an unknown card.
  RowOf<"AutoChessLib"> getConfig(std::string_view cardId) const;
  std::string getName(std::string_view cardId) const;
  /// The name of the card's sect, as players read it.
  std::string getSectName(std::string_view cardId) const;
  /// The text about the card's trick, which is the special effect of its cork in a fight.
  std::string getTrick(std::string_view cardId, int quality = 1) const;
  /// The sum of the attributes that the card's effects have at this quality.
  AttrNumbers getAttrInfoById(std::string_view cardId, int quality) const;
  static double getAttrCombat(const AttrNumbers& attributes);
  /// The card's power, rounded down as screens show it.
  int getPower(std::string_view cardId, int quality) const;

  /// The factor for a cork's power and trick: more than 1 for a gold cork, 1 for a plain one.
  double getGoldFactor(const CorkPiece& piece) const;
  /// A cork's power before any tricks. It follows the best quality in which the player owns the cork's card.
  double getBase(const CorkPiece& piece) const;

  /// The quality that a material must have to make a card one better than `card`.
  int getMaterialQuality(ComposeMaterialType type, const ChessCard& card) const;
  /// Whether three fitting materials are chosen and the player owns them all. One copy of a card can't fill two slots.
  bool canCompose(const ChessCard& card, const ComposeMaterials& materials) const;
  /// The owned cards that fit a slot. Copies that `materials` holds in other slots don't count.
  std::vector<ChessCard> getMaterials(ComposeMaterialType type, const ChessCard& card,
                                      const ComposeMaterials& materials) const;

 private:
  void synchronize(const Value& cards);
  bool fits(ComposeMaterialType type, const ChessCard& card, const ChessCard& material) const;
  /// How many copies of `wanted` are left for `slot`, without those in the other slots.
  int countWithout(const ChessCard& wanted, const ComposeMaterials& materials, ComposeMaterialType slot) const;

  World& _world;
  std::map<std::string, OwnedCard, std::less<>> _cards;
  std::vector<Connection> _connections;
};

}  // namespace qel
