#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// The data of EVT_SHOW_PLAYER_INFO, which opens a player's card.
struct PlayerAsked {
  std::string rid;
  // Where the player's head was tapped: "arena", "clubArena", "crossArena", or "" for anywhere else.
  std::string showType;
  Value extraData;
};
inline constexpr Event<PlayerAsked> EVT_SHOW_PLAYER_INFO{"EVT_SHOW_PLAYER_INFO"};

/// A player's head in a round window, with level and VIP level. If `rid` is set, a tap opens the player's card.
class PlayerHeadWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/PlayerHeadWidget.csb";
  struct Data {
    // A row of "PlayerHead"
    std::string id;
    std::string frameId;
    int level = 0;
    int vipLevel = 0;
    // The player's role id; "" when a tap shall do nothing. The next two fields are as in PlayerAsked.
    std::string rid;
    std::string showType;
    Value extraData;
  };
  PlayerHeadWidget(Client& client, Node& view, Data data);
  void refresh(Data data);

 private:
  Data _data;
};

}  // namespace qel
