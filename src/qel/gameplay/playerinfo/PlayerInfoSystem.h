#pragma once

#include <functional>
#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

/// Fetches players' cards and shows them. EVT_SHOW_PLAYER_INFO does the same from anywhere.
class PlayerInfoSystem : public Actor {
 public:
  explicit PlayerInfoSystem(Client& client);
  void tryEnterInfoView(const std::string& showType, const std::string& rid, const Value& extra = {},
                        ShowPlayerInfo::Style options = {});
  /// Shows one of the heroes on the card.
  void showHero(const std::string& heroId, const Value& owner, const std::string& showType, const Value& extra);
  /// Likes a player. `done` gets his new number of likes.
  void requestPraisePlayer(const std::string& rid, std::function<void(int praiseNum)> done);
};

}  // namespace qel
