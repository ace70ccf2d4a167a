#pragma once

#include <functional>
#include <string>

#include "protocol/playerinfo.h"
#include "qel/base/Actor.h"

namespace qel {

using protocol::playerinfo::CombatCmpType;

/// From where a card was opened.
struct PlayerInfoShowEvn {
  static constexpr const char *kCommon = CombatCmpType::kCommon, *kArena = CombatCmpType::kArena,
                              *kClubArena = CombatCmpType::kClubArena, *kCrossArena = CombatCmpType::kCrossArena;
};

struct ShowPlayerInfo {
  Value record;  // as protocol/playerinfo.h describes it
  std::string showType = PlayerInfoShowEvn::kCommon;
  bool isGroupArena = false;
  Value extraData;  // themeId; content and time of a message that may be reported
  struct Style {
    bool hideMessBtn = false, hideAllBtn = false, hideCompareBtn = false, onlyShowTeam = false, hidePkBtn = false;
    template <class F>
    void fields(F& f) {
      f("hideMessBtn", hideMessBtn), f("hideAllBtn", hideAllBtn), f("hideCompareBtn", hideCompareBtn);
      f("onlyShowTeam", onlyShowTeam), f("hidePkBtn", hidePkBtn);
    }
  } style;
  bool btnBlackShow = true;
  template <class F>
  void fields(F& f) {
    f("record", record), f("showType", showType), f("isGroupArena", isGroupArena), f("extraData", extraData);
    f("style", style), f("btnBlackShow", btnBlackShow);
  }
};
inline constexpr View<ShowPlayerInfo> kPlayerInfoView{"playerInfoView"};

/// Two teams beside each other, and where the player's own could grow.
struct CombatCompare {
  Value data;  // the answer of kCompareTeams
  template <class F>
  void fields(F& f) {
    f("data", data);
  }
};
inline constexpr View<CombatCompare> kCombatCompareView{"CombatCompareView"};

/// Compares the player's team with somebody else's: the main ones, or those of the contest where it is asked.
class CombatCompareSystem : public Actor {
 public:
  using Actor::Actor;
  /// `extra` has a themeId where a contest has several teams.
  void requestCombatCmpData(const std::string& type, const std::string& rid, const Value& extra = {});
};

/// Fetches players' cards and shows them. EVT_SHOW_PLAYER_INFO does the same from anywhere.
class PlayerInfoSystem : public Actor {
 public:
  explicit PlayerInfoSystem(Client& client);
  void tryEnterInfoView(const std::string& showType, const std::string& rid, const Value& extra = {},
                        ShowPlayerInfo::Style options = {});
  /// Shows one of the heroes on the card.
  void showHero(const std::string& heroId, const Value& owner, const std::string& showType, const Value& extra);
  /// Calls back with the new number of likes.
  void requestPraisePlayer(const std::string& rid, std::function<void(int praiseNum)> done);
};

}  // namespace qel
