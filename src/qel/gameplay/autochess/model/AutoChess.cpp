/*
 * Holds how many copies of each card the player owns at each quality, and answers what follows
 * from that: names, attributes, power, and which cards can be composed. The counts come from the
 * "fightCardData" part of the player's data, through the handlers set up in the constructor. Power
 * is built in steps, from the attribute sums over the combat formula to a whole number. The
 * composing methods share one rule for what a slot takes, so the list of choices and the final
 * check agree.
 */
#include "qel/gameplay/autochess/model/AutoChess.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

AutoChess::AutoChess(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("fightCardData", [this](const Value& cards) { synchronize(cards); }));
  // synchronize adds and overwrites but does not remove, so after a deletion the cards are cleared
  // and read again from the whole part.
  _connections.push_back(player.onDelete("fightCardData", [this](const Value&) {
    _cards.clear();
    synchronize(_world.get<PlayerSync>().part("fightCardData"));
  }));
}

// `cards` maps an id to qualities and each quality to a count: {"AutoChessH012_2": {"3": 2}} means
// two copies at quality 3. Whatever is not mentioned keeps its count, so a partial change is
// enough.
void AutoChess::synchronize(const Value& cards) {
  for (const auto& [id, qualities] : cards.members())
    for (const auto& [quality, count] : qualities.members())
      _cards[std::string(id)].qualities[Value(quality).asInt()] = count.asInt();
}

int AutoChess::getCount(const ChessCard& card) const {
  const auto found = _cards.find(card.id);
  if (found == _cards.end()) return 0;
  const auto count = found->second.qualities.find(card.quality);
  return count == found->second.qualities.end() ? 0 : count->second;
}

int AutoChess::getBestQuality(std::string_view cardId) const {
  // A card that is not owned counts as quality 1. Qualities whose count has dropped to 0 are
  // skipped, so {1: 2, 3: 1, 4: 0} gives 3.
  int best = 1;
  if (const auto found = _cards.find(cardId); found != _cards.end())
    for (const auto& [quality, count] : found->second.qualities)
      if (count > 0) best = std::max(best, quality);
  return best;
}

bool AutoChess::empty() const {
  // Looks at the counts, because a used-up card can keep its entry with a count of 0.
  return std::ranges::none_of(_cards, [](const auto& card) {
    const auto& qualities = card.second.qualities;
    return std::ranges::any_of(qualities, [](const auto& owned) { return owned.second > 0; });
  });
}

RowOf<"AutoChessLib"> AutoChess::getConfig(std::string_view cardId) const {
  return _world.config().row<"AutoChessLib">(cardId);
}

std::string AutoChess::getName(std::string_view cardId) const {
  const HeroBaseRow& hero = _world.config().row<HeroBaseRow>(getConfig(cardId)["HeroId"].view());
  return _world.strings().get(hero.name);
}

std::string AutoChess::getSectName(std::string_view cardId) const {
  const std::string_view school = getConfig(cardId)["SectType"].view();
  return _world.strings().get(_world.config().constant("Arti_Range_Text")[school].view());
}

std::string AutoChess::getTrick(std::string_view cardId, int quality) const {
  return SkillPrototype::getEffectDescByEffectId(_world, getConfig(cardId)["ExtraAttr"].at(0).view(), quality);
}

AttrNumbers AutoChess::getAttrInfoById(std::string_view cardId, int quality) const {
  AttrNumbers sums;
  // Effects without attributes at this quality are skipped, and the same attribute from several
  // effects adds up.
  for (const Value& effect : getConfig(cardId)["ChessData"].items())
    if (const auto attributes = AttrEffectFormula::getAttrMapByEffectId(_world.config(), effect.view(), quality))
      for (const auto& [type, number] : attributes->attrMap) sums.edit(type) += number;
  return sums;
}

double AutoChess::getAttrCombat(const AttrNumbers& attributes) {
  // Attack 100, defense 50 and 2000 health give 40 + 50 + 100 = 190.
  return 0.4 * attributes[HeroAttributeType::kAttack] + attributes[HeroAttributeType::kDefense] +
         attributes[HeroAttributeType::kHp] / 20;
}

int AutoChess::getPower(std::string_view cardId, int quality) const {
  return static_cast<int>(floorFixed(getAttrCombat(getAttrInfoById(cardId, quality))));
}

double AutoChess::getGoldFactor(const CorkPiece& piece) const {
  return piece.gold ? _world.config().constant("AutoChess_Table")["gold"].number() : 1;
}
double AutoChess::getBase(const CorkPiece& piece) const {
  // Uses the best quality owned of this card, so composing a better one also strengthens pieces
  // already in play. The power is rounded down before the factor is applied: 191 with a factor of
  // 1.5 gives 286.5.
  return getGoldFactor(piece) * getPower(piece.id, getBestQuality(piece.id));
}

int AutoChess::getMaterialQuality(ComposeMaterialType type, const ChessCard& card) const {
  if (type == ComposeMaterialType::kSelectId) return card.quality;
  // The costs stand in the row of the quality to be reached, so a card of quality 3 reads row "4".
  const auto row = _world.config().row<"AutoChessQuality">(std::to_string(card.quality + 1));
  return (type == ComposeMaterialType::kSameId ? row["SameChessCost"] : row["SameStarCost"]).asInt();
}

bool AutoChess::fits(ComposeMaterialType type, const ChessCard& card, const ChessCard& material) const {
  // One slot asks for an equal star, whatever the card. The other slots ask for the same card.
  const bool same = type == ComposeMaterialType::kSameStar
                        ? getConfig(material.id)["Star"].integer() == getConfig(card.id)["Star"].integer()
                        : material.id == card.id;
  return same && material.quality == getMaterialQuality(type, card);
}

int AutoChess::countWithout(const ChessCard& wanted, const ComposeMaterials& materials,
                            ComposeMaterialType slot) const {
  // Copies lying in other slots are taken, but the one in `slot` itself is not, since it would be
  // replaced. With two copies owned and one in another slot, 1 is left; if it lies in `slot`, 2
  // are left.
  return getCount(wanted) - static_cast<int>(std::ranges::count_if(materials, [&](const auto& taken) {
           return taken.first != slot && taken.second == wanted;
         }));
}

bool AutoChess::canCompose(const ChessCard& card, const ComposeMaterials& materials) const {
  // Has to come first: getMaterialQuality reads the row of the next quality, so the quality must
  // be below the best.
  if (getConfig(card.id).isNull() || card.quality < 1 || card.quality >= kBestQuality || materials.size() != 3)
    return false;
  return std::ranges::all_of(materials, [&](const auto& slot) {
    return fits(slot.first, card, slot.second) && countWithout(slot.second, materials, slot.first) > 0;
  });
}

std::vector<ChessCard> AutoChess::getMaterials(ComposeMaterialType type, const ChessCard& card,
                                               const ComposeMaterials& materials) const {
  std::vector<ChessCard> found;
  for (const auto& [id, owned] : _cards) {
    // A slot accepts a single quality, so each owned card gives at most one candidate. The quality
    // fits by construction, which leaves the id or the star for fits to decide.
    const ChessCard material{id, getMaterialQuality(type, card)};
    if (fits(type, card, material) && countWithout(material, materials, type) > 0) found.push_back(material);
  }
  // Copies of `card` come last, because the other slots take nothing else.
  std::stable_partition(found.begin(), found.end(), [&](const ChessCard& one) { return one.id != card.id; });
  return found;
}

}  // namespace qel
