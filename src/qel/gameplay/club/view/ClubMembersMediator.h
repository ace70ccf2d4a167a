#pragma once

#include <string>

#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubRoom.h"

namespace qel {

class PagedList;

/// The photographs of all members. The chosen one comes off the wall as a card; the door and invitations take the
/// wall's place under the same tabs.
class ClubMembersMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void showTab(int tab);
  void fill(Node& cell, int row);
  void refresh();
  void showChosen();
  void showCheers(const std::string& rid);
  const ClubMemberRecord* chosen();
  /// Asks first, then sends the request, and shows what has become of it.
  void decide(const std::string& question, const char* button, int opcode, Value params);
  void changePosition(ClubPosition position);
  void leave();
  ClubSystem& _clubs = get<ClubSystem>();
  PagedList* _list = nullptr;
  std::string _chosen;    // role id
  std::string _cheersOf;  // whose cheers stand on the card
  int _members = 0;       // when the list was asked for
};

}  // namespace qel
