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

/// A player's card: who he is, his team and his ranks, with buttons for what the player can do with him.
class PlayerInfoMainTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowPlayerInfo& data);

 private:
  /// The contest from which the card was opened, a CombatCmpType.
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
  bool _isBlacklisted = false;
};

}  // namespace qel
