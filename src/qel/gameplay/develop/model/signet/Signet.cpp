/*
 * Turns the signets placed on a board into the board's own effect. The sync step rebuilds the map
 * of places from the player's data, asks SignetBag for each piece's level, and then refreshes or
 * removes the effect. The bag must therefore already hold the current pieces and levels when a
 * board syncs.
 */
#include "qel/gameplay/develop/model/signet/Signet.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"

namespace qel {

Signet::Signet(World& world, std::string id)
    : _world(world),
      _id(std::move(id)),
      _config(world.config().requireRow<"SignetMain">(_id)),
      _effect(world, AttrSystemName::kSignet, _id) {}

std::string Signet::getPieceId(int position) const {
  const auto found = _pieces.find(position);
  return found == _pieces.end() ? std::string() : found->second;
}

bool Signet::takes(int position, int pieceType, int playerLevel) const {
  if (position < 1 || position > getPositionCount()) return false;
  // Places count from 1, but the list in the row counts from 0.
  const Value& place = _config["PositionInfo"].at(static_cast<std::size_t>(position - 1));
  if (playerLevel < place["level"].integer()) return false;
  for (const Value& type : place["type"].items())
    if (type.integer() == pieceType) return true;
  return false;
}

int Signet::getResonance() const {
  int lowest = 0;
  for (int position = 1; position <= getPositionCount(); ++position) {
    const SignetPiece* piece = _world.get<SignetBag>().getPieceById(getPieceId(position));
    // One free place, or a piece that the bag doesn't hold, means no resonance at all.
    if (!piece) return 0;
    lowest = position == 1 ? piece->getLevel() : std::min(lowest, piece->getLevel());
  }
  int steps = 0;
  // Counts the thresholds reached: with 10, 20 and 30, a lowest level of 25 gives step 2.
  for (const Value& threshold : _config["ResonanceCondition"].items())
    if (lowest >= threshold.integer()) ++steps;
  return steps;
}

void Signet::sync(const Value& form) {
  _pieces.clear();
  for (const auto& [position, piece] : form["pieces"].members())
    if (const auto number = parseNumber(position); number && !piece.text().empty())
      _pieces[static_cast<int>(*number)] = piece.text();
  const int resonance = getResonance();
  if (resonance == 0) return _effect.removeEffect();
  _effect.refreshEffect({{_config["ResonanceAttr"].text(), resonance}});
}

}  // namespace qel
