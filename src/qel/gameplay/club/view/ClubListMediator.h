#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

class PagedList;

/// The clubs that the player can join, each as a door in a street. The door of a full club is shut.
class ClubListMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData(const ShowClubList& data);

 private:
  using Came = std::function<void(std::optional<int>)>;
  void ask(int first, int last, Came came);
  void askPage(int first, int last, Came came, const protocol::club::ClubNow& linkedClub = {});
  void search();
  void fill(Node& cell, int row);
  /// Why the player can't join the club now; "" when he can join or apply.
  std::string whyNotJoin(const ClubInfo& club) const;
  /// Whether a tap withdraws the player's application. An invited player joins instead.
  bool withdraws(const ClubInfo& club) const { return club.asked && (!club.invited || !whyNotJoin(club).empty()); }
  void onClickJoin(int row);
  ClubSystem& _clubs = get<ClubSystem>();
  // The id of the club that stands first, and the name that is searched for; both may be "".
  std::string _first, _name;
  std::vector<ClubInfo> _found;
  PagedList* _list = nullptr;
};

}  // namespace qel
