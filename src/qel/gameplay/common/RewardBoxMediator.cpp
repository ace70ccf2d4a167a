/*
 * Fills the popup from a box and reduces the box's state to one flag, which the button and a tap
 * beside the popup both send back as the answer. Claiming is left to whoever opened the popup.
 */
#include "qel/gameplay/common/RewardBoxMediator.h"

#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void RewardBoxMediator::enterWithData(const RewardBox& box) {
  using State = RewardBox::State;
  setText("main.title", box.title.empty() ? text("RewardBox_Title") : box.title);
  setText("main.desc", box.desc);
  child("main.desc").setVisible(!box.desc.empty());
  // Only a closed box counts as "too little", so a box that was already received stays green.
  if (box.counts) GameStyle::setTrendText(label("main.desc"), box.state != State::kClosed);
  get<IconFactory>().fill(child("main.icons"), box.rewards);
  child("main.received").setVisible(box.state == State::kReceived);
  child("main.btn_ok").setVisible(box.state != State::kReceived);
  setText("main.btn_ok", text(box.state == State::kReady ? "Reward_Claim" : "Common_OK"));
  _canClaim = box.state == State::kReady;
  onTap("main.btn_ok", &RewardBoxMediator::onTouchMaskLayer);
}

// For a closed or received box the flag is false, so the "OK" button can share this handler.
void RewardBoxMediator::onTouchMaskLayer() { close(RewardBoxAnswer{_canClaim}); }

}  // namespace qel
