#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/signet/SignetPiece.h"

namespace qel {

/// The signets that the player owns, by their own ids.
class SignetBag {
 public:
  explicit SignetBag(World& world);

  SignetPiece* getPieceById(std::string_view pieceId) const;
  std::vector<SignetPiece*> getPieces(const std::function<bool(const SignetPiece&)>& filter) const;
  std::vector<SignetPiece*> getAllIdlePieces() const;
  bool hasUnUsePieces() const { return !getAllIdlePieces().empty(); }
  /// Whether there is an idle signet of this type that is not among `ignored`.
  bool hasPieceByType(int type, const std::set<std::string>& ignored = {}) const;

 private:
  void sync(const Value& pieces);
  void syncDel();

  World& _world;
  std::map<std::string, std::unique_ptr<SignetPiece>, std::less<>> _pieces;
  std::vector<Connection> _connections;
};

}  // namespace qel
