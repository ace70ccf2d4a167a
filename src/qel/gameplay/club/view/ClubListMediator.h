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

/// The list of clubs for players who are in none. Each club is shown as the door of a house, which is shut when the
/// club is full.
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
  /// Tells the player why he can't join the club now; "" when he can join or apply.
  std::string whyNotJoin(const ClubInfo& club) const;
  /// Whether a tap on the club's button withdraws the player's application. If the club has invited him, the tap makes
  /// him join instead.
  bool withdraws(const ClubInfo& club) const { return club.asked && (!club.invited || !whyNotJoin(club).empty()); }
  void onClickJoin(int row);
  ClubSystem& _clubs = get<ClubSystem>();
  // The id of the club that is listed first, and the text that names of clubs must contain; both may be "".
  std::string _first, _name;
  std::vector<ClubInfo> _found;
  PagedList* _list = nullptr;
};

}  // namespace qel
