#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/MiniGameStall.h"

namespace qel {

/// The games that are always there, one for each row of "ClubGame". Follows the player's data by itself.
class ClubMiniGameList {
 public:
  explicit ClubMiniGameList(World& world);

  /// By their ids; unknown ones are passed over.
  void synchronize(const Value& games);
  void del(const Value& games);
  /// Of the day's prizes, whichever games they are won at.
  int getPrizesLeft() const { return _prizesLeft; }
  /// Null for a game that there is not.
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
