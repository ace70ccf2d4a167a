/*
 * Shows how many friends the player has reached and a parcel for each goal, which can be claimed
 * or looked into. refresh() throws the parcels away and clones them anew from the model, with
 * their handlers. A tap on a pack resolves its reward and passes it to the detail popup as a
 * GiftDetail, so the popup needs no access to the activity. The go button leaves the page for the
 * friend view.
 */
#include "engine/widgets/Label.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/InvitationActivity.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/friends/api.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kActivityInvitationView{"ActivityInvitationView"};
struct GiftDetail {
  Rewards rewards;
};
constexpr View<GiftDetail> kActivityInvitationGiftDetailView{"ActivityInvitationGiftDetailView"};

/// Parcels for duels with so many different friends.
class ActivityInvitationMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data) {
    if (!begin(data)) return;
    onTap("main.btn_go", [this] {
      close();
      push(kFriendView);
    });
    refresh();
  }

 private:
  void refresh() override;
};

void ActivityInvitationMediator::refresh() {
  const auto& invited = activityAs<InvitationActivity>();
  setText("main.friends.text", text("FriendInvite_Friends", Value::map({{"num", invited.getFriends()}})));
  Node& gifts = child("main.gifts");
  // The old parcels have to go first, or a second refresh() would add the whole list again below
  // them.
  gifts.removeChildren();
  for (const InvitationActivity::Gift& gift : invited.getGifts()) {
    Node& node = gifts.add(child("gift").clone()).setVisible(true);
    const bool ready = gift.status == ActivityTaskStatus::kFinishNotGet;
    node.child("pack.ready").setVisible(ready);
    // The count is capped at the goal: with a goal of 5, 3 friends read 3/5 and 7 friends read
    // 5/5.
    node.child<Label>("goal").setText(std::to_string(std::min(invited.getFriends(), gift.friends)) + "/" +
                                      std::to_string(gift.friends));
    // A parcel whose goal isn't reached shows neither the button nor the done mark.
    node.child("btn_get").setVisible(ready);
    node.child("done").setVisible(gift.status == ActivityTaskStatus::kGet);
    // The claim names the parcel by the model's index, not by its place in the list. It is copied,
    // since `gift` is a loop reference that is gone when the tap comes.
    onTap(node.child("btn_get"), [this, index = gift.index] { actForReward(kClaim, Value::map({{"index", index}})); });
    onTap(node.child("pack"), [this, reward = gift.reward] {
      popup(kActivityInvitationGiftDetailView, {world().get<RewardSystem>().getContent(reward)});
    });
  }
}

class ActivityInvitationGiftDetailMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GiftDetail& data) {
    get<IconFactory>().fill(child("main.rewards"), data.rewards, {.size = 96});
  }
};

}  // namespace

namespace kinds {

void invitations(Client& client) {
  client.views().add<ActivityInvitationMediator>(kActivityInvitationView, "asset/ui/ActivityInvitationView.csb",
                                                 {"Act_Invite"});
  client.views().add<ActivityInvitationGiftDetailMediator>(kActivityInvitationGiftDetailView,
                                                           "asset/ui/ActivityInvitationGiftDetailView.csb",
                                                           {{{.code = "IR_Diamond", .amount = 30}}});
  client.get<ActivityPages>().add("FriendInviteUI", kActivityInvitationView);
}

}  // namespace kinds
}  // namespace qel
