/*
 * Mirrors the player's signets as SignetPiece objects, following the change and delete events of
 * one part of PlayerSync. A change creates pieces and passes their data on, while a deletion drops
 * the ones that are gone. Pieces are owned here and handed out as plain pointers, which stay valid
 * only until the piece is erased.
 */
#include "qel/gameplay/develop/model/signet/SignetBag.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

SignetBag::SignetBag(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("develop.signetInfo.signets", [this](const Value& pieces) { sync(pieces); }));
  _connections.push_back(player.onDelete("develop.signetInfo.signets", [this](const Value&) { syncDel(); }));
}

// Pieces missing from `pieces` are left alone, because only syncDel() removes any.
void SignetBag::sync(const Value& pieces) {
  for (const auto& [id, data] : pieces.members()) {
    auto known = _pieces.find(id);
    if (known == _pieces.end()) {
      const std::string kind = data["id"].text();
      if (_world.config().row<"SignetPiece">(kind).isNull()) {
        Log("develop").error("The player's data names an unknown signet: {}", kind);
        // Only this entry is skipped; the rest of the change still applies.
        continue;
      }
      known = _pieces.emplace(std::string(id), std::make_unique<SignetPiece>(_world, std::string(id), kind)).first;
    }
    known->second->sync(data);
  }
}

void SignetBag::syncDel() {
  // What remains is read from PlayerSync itself, not from the callback's argument, so every piece
  // whose id is absent there goes.
  const Value& known = _world.get<PlayerSync>().part("develop.signetInfo.signets");
  // Erased signets take their effects with them.
  std::erase_if(_pieces, [&](const auto& entry) { return !known.has(entry.first); });
}

SignetPiece* SignetBag::getPieceById(std::string_view pieceId) const {
  const auto found = _pieces.find(pieceId);
  return found == _pieces.end() ? nullptr : found->second.get();
}

std::vector<SignetPiece*> SignetBag::getPieces(const std::function<bool(const SignetPiece&)>& filter) const {
  std::vector<SignetPiece*> pieces;
  for (const auto& [id, piece] : _pieces)
    if (filter(*piece)) pieces.push_back(piece.get());
  return pieces;
}

std::vector<SignetPiece*> SignetBag::getAllIdlePieces() const {
  return getPieces([](const SignetPiece& piece) { return piece.isIdle(); });
}

bool SignetBag::hasPieceByType(int type, const std::set<std::string>& ignored) const {
  return !getPieces([&](const SignetPiece& piece) {
            return piece.isIdle() && piece.getType() == type && !ignored.contains(piece.getId());
          }).empty();
}

}  // namespace qel
