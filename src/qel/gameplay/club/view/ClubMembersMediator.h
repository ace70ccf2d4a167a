#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "protocol/club.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubScreen.h"
#include "qel/gameplay/common/PagedList.h"

namespace qel {

class TabBtnWidget;
class TopInfoWidget;

/// Three tabs: the members as photographs, with details of the chosen one; the club's applicants; players whom the club
/// could invite.
class ClubMembersMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void addCardButtons();
  void showClub();
  void showTab(int tab);
  void fill(Node& cell, int row);
  void refresh();
  void showChosen();
  void showCheers(const std::string& rid);
  const ClubMemberRecord* chosen();
  /// Asks the player `question`. If he agrees, sends the request, and loads the list of members again.
  template <class Params, class Reply>
  void askThenSend(const std::string& question, const char* button, const Ask<Params, Reply>& ask,
                   const std::type_identity_t<Params>& params, std::function<void()> done = {}) {
    popup(kAlertView, {.content = question, .okText = text(button), .sureBtn = true, .cancelBtn = true},
          [this, ask, params, done = std::move(done)](const AlertAnswer& answer) {
            if (answer.response != AlertResponse::kOK) return;
            _clubs.ask(ask, params, bind([this, done](const Reply&) {
                         if (_clubs.getHasJoinClub()) _list->restart();
                         if (done) done();
                       }));
          });
  }
  void changePosition(ClubPosition position);
  void leave();
  ClubSystem& _clubs = get<ClubSystem>();
  TopInfoWidget* _top = nullptr;
  PagedList* _list = nullptr;
  TabBtnWidget* _tabs = nullptr;
  // The role id of the chosen member.
  std::string _chosen;
  // The role id of the member for whom showCheers was last called.
  std::string _cheersOf;
  // The number of members when the list was last loaded.
  int _members = 0;
};

}  // namespace qel
