#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

/// Which of the card's buttons a player sees.
struct PlayerInfoButtons {
  bool addFriend = false, sendMessage = false, report = false, pk = false, like = false, blackList = false,
       compare = false, clubInvite = false;
  static PlayerInfoButtons of(const ShowPlayerInfo& data, bool self);
};

/// The card of a player: who holds the sticks, the team, the ranks, and what one may do together.
class PlayerInfoMainTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowPlayerInfo& data);

 private:
  /// Where the card was opened, as a CombatCmpType.
  std::string contestType() const;
  void showCard();
  void showRanks();
  void showTeam();
  void showLikes();
  void showAsked();
  void showBlackState();
  void onClickLike();
  void onClickAddFriend();
  void onClickSendMessage();
  void onClickBlackList();
  void onClickClubInvite();
  void onClickPk();
  void onClickReport();
  void onClickCombatCompare();

  ShowPlayerInfo _data;
  Value _basic;
  bool _black = false;
};

}  // namespace qel
