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

/// What goes into the press: the card itself, a second one of it, and any of as many stars.
enum class ComposeMaterialType { kSelectId = 1, kSameId = 2, kSameStar = 3 };
using ComposeMaterials = std::map<ComposeMaterialType, ChessCard>;

/// The player's cards. They make corks stronger, never heroes; three of them are pressed into a better one.
class AutoChess {
 public:
  static constexpr int kBestQuality = 5;
  explicit AutoChess(World& world);

  /// How many of each quality.
  struct OwnedCard {
    const std::map<int, int>& getQualities() const { return qualities; }
    std::map<int, int> qualities;
  };
  const std::map<std::string, OwnedCard, std::less<>>& getCardsMap() const { return _cards; }
  int getCount(const ChessCard& card) const;
  /// Of the best one owned; 1 without any.
  int getBestQuality(std::string_view cardId) const;
  bool empty() const;

  /// The row of "AutoChessLib"; null for an unknown card.
  RowOf<"AutoChessLib"> getConfig(std::string_view cardId) const;
  std::string getName(std::string_view cardId) const;
  /// The name of its school.
  std::string getSchool(std::string_view cardId) const;
  /// What the card does at the table, as a sentence.
  std::string getTrick(std::string_view cardId, int quality = 1) const;
  AttrNumbers getAttrInfoById(std::string_view cardId, int quality) const;
  static double getAttrCombat(const AttrNumbers& attributes);
  /// As screens show it.
  int getPower(std::string_view cardId, int quality) const;

  /// How much more a golden cap makes of a cork's power and trick: 1 without one.
  double getCap(const CorkPiece& piece) const;
  /// What a cork brings to the table before any tricks, thanks to the best card of it.
  double getBase(const CorkPiece& piece) const;

  /// Which quality the press asks for in a slot, to make a card one better than `card`.
  int getMaterialQuality(ComposeMaterialType type, const ChessCard& card) const;
  /// Whether all three slots hold what they ask for, and the player owns it. A card counts once, also where it would
  /// do for two slots.
  bool canCompose(const ChessCard& card, const ComposeMaterials& materials) const;
  /// What may go into a slot while the others hold `materials`.
  std::vector<ChessCard> getMaterials(ComposeMaterialType type, const ChessCard& card,
                                      const ComposeMaterials& materials) const;

 private:
  void synchronize(const Value& cards);
  bool fits(ComposeMaterialType type, const ChessCard& card, const ChessCard& material) const;
  int countWithout(const ChessCard& wanted, const ComposeMaterials& materials, ComposeMaterialType slot) const;

  World& _world;
  std::map<std::string, OwnedCard, std::less<>> _cards;
  std::vector<Connection> _connections;
};

}  // namespace qel
