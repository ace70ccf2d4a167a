#include "qel/gameplay/develop/model/signet/SignetList.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"

namespace qel {

Signet::Signet(World& world, std::string id)
    : _world(world),
      _id(std::move(id)),
      _config(world.config().requireRecordById("SignetMain", _id)),
      _effect(world, AttrSystemName::kSignet, _id) {}

std::string Signet::getPieceId(int position) const {
  const auto found = _pieces.find(position);
  return found == _pieces.end() ? std::string() : found->second;
}

bool Signet::takes(int position, int pieceType, int playerLevel) const {
  if (position < 1 || position > getPositionCount()) return false;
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
    if (!piece) return 0;
    lowest = position == 1 ? piece->getLevel() : std::min(lowest, piece->getLevel());
  }
  int steps = 0;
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

SignetList::SignetList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("SignetMain"))
    if (id != "$") _signets.push_back(std::make_unique<Signet>(world, id));
  auto& player = world.get<PlayerSync>();
  // A signet that grows changes how its board rings, so every change of either looks at all boards.
  const auto refresh = [this, &player](const Value&) {
    for (const auto& signet : _signets) signet->sync(player.part("develop.signetInfo.signetForms")[signet->getId()]);
  };
  world.get<SignetBag>();
  for (const char* part : {"develop.signetInfo.signets", "develop.signetInfo.signetForms"}) {
    _connections.push_back(player.onChange(part, refresh));
    _connections.push_back(player.onDelete(part, refresh));
  }
}

Signet* SignetList::getSignetById(std::string_view id) const {
  for (const auto& signet : _signets)
    if (signet->getId() == id) return signet.get();
  return nullptr;
}

Signet* SignetList::getSignetByIndex(int index) const {
  for (const auto& signet : _signets)
    if (signet->getIndex() == index) return signet.get();
  return nullptr;
}

}  // namespace qel
