#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

/// The games that are always there, one for each row of "ClubGame". Follows the player's data by itself.
class ClubMiniGameList {
 public:
  explicit ClubMiniGameList(World& world);

  /// Takes over changed data, {id of a game: data}. Unknown ids are ignored.
  void synchronize(const Value& games);
  /// Takes over which data was deleted, {id of a game: deleted data}. Unknown ids are ignored.
  void del(const Value& games);
  /// How many prizes the player can still win today, in all games of the Fairground together.
  int getPrizesLeft() const { return _prizesLeft; }
  /// Null for an unknown game.
  BasicClubGame* getGameById(std::string_view id) const;
  BasicClubGame* getGameByType(std::string_view type) const;
  const std::map<std::string, std::unique_ptr<BasicClubGame>, std::less<>>& getList() const { return _list; }

 private:
  std::map<std::string, std::unique_ptr<BasicClubGame>, std::less<>> _list;
  std::map<std::string, BasicClubGame*, std::less<>> _byType;
  std::vector<Connection> _connections;
  int _prizesLeft = kPrizesADay;
};

}  // namespace qel
