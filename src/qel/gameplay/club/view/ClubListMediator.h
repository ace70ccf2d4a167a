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

/// The street: every club is a door with its leader in it, and a full one is shut.
class ClubListMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData(const ShowClubList& data);

 private:
  using Came = std::function<void(std::optional<int>)>;
  void ask(int first, int last, Came came);
  void askPage(int first, int last, Came came, const protocol::club::ClubNow& invitedTo = {});
  void search();
  void fill(Node& cell, int row);
  /// Why the player can't come in there now; "" when he can, or may ask.
  std::string whyShut(const ClubInfo& club) const;
  /// A question that is still open; an invitation needs none.
  bool takesBack(const ClubInfo& club) const { return club.asked && (!club.invited || !whyShut(club).empty()); }
  void onClickJoin(int row);
  ClubSystem& _clubs = get<ClubSystem>();
  std::string _first, _name;
  std::vector<ClubInfo> _found;
  PagedList* _list = nullptr;
};

}  // namespace qel
