#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/utils/TabController.h"

namespace qel {

/// The room of a duel: both players, or the host alone and a list of players to invite.
class FriendPvpMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowFriendPvp& data);
  void onBack() override;
  void resumeWithData(const Payload& result) override;

 private:
  void refresh();
  void offerTeam(const FriendPvpRecord& away);
  void showPerson(const char* place, const FriendPvp::Person& person, bool mirrored);
  void showList();

  FriendPvpSystem& _system = get<FriendPvpSystem>();
  // The tabs of the list, by InviteType.
  TabController* _tabs = nullptr;
};

}  // namespace qel
