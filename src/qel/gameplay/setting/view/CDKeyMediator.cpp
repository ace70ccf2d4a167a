/*
 * Runs the popup for gift codes. A code goes from the text box to SettingSystem, and the answer
 * comes back later as an event, which onOutcome() turns into words and rewards. All remarks share
 * one bubble, so each say() replaces the one before. The middle box follows the player's data and
 * is brought up to date at each synchronisation.
 */
#include "qel/gameplay/setting/view/CDKeyMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/EditBox.h"
#include "legs/StringChecker.h"
#include "protocol/setting.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::setting;

void CDKeyMediator::enterWithData() {
  view().child<Figure>("main.host.figure").play("stand", true);
  onTap("main.host", [this] {
    view().child<Figure>("main.host.figure").play("hurt");
    say(_host.poke());
  });
  onTap("main.box_left", [this] { say("CDKey_MythGift_Left"); });
  onTap("main.box_right", [this] { say("CDKey_MythGift_Right"); });
  onTap("main.box_middle", [this] { get<SettingSystem>().requestOpenMiddleBox(); });
  onTap("main.btn_ok", &CDKeyMediator::onClickOk);
  tellInputLimits(*this, view().child<EditBox>("main.code_input"));
  mapEvent(EVT_CDKEY_EXCHANGE_SUCCESS, &CDKeyMediator::onOutcome);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CDKeyMediator::refreshBox);
  refreshBox();
  // The greeting comes last, because refreshBox() also comments on a box that was opened another day.
  say(_host.greet());
}

void CDKeyMediator::say(std::string_view key) { setText("main.bubble.text", text(key)); }

bool CDKeyMediator::boxIsOpen() const { return world().get<Player>().getBonusRewardInfo()["giftedId"].has("mid"); }

void CDKeyMediator::refreshBox() {
  Node& box = child("main.box_middle");
  const bool open = boxIsOpen();
  // touchable() still tells the state from before this call, so the remark comes when the box goes
  // from closed to open, not at each later synchronisation.
  if (open && box.touchable()) say("CDKey_MythGift_Mid");
  // An open box turns invisible but keeps its place, so that the others don't move.
  box.setTouchable(!open).setOpacity(open ? 0 : 255);
}

void CDKeyMediator::onClickOk() {
  auto& field = view().child<EditBox>("main.code_input");
  field.markDone();
  const std::string& code = field.text();
  if (code.empty() || world().get<StringChecker>().isAllofCharForbidden(code)) return say("CDKeyButton_Nil");
  get<SettingSystem>().requestCDKEyExchange(code);
}

void CDKeyMediator::onOutcome(const CodeOutcome& outcome) {
  const bool used = outcome.status == kCodeUsed || outcome.status == kCodeUsedUp;
  say(outcome.status == kCodeGood     ? "CDKeyButton_Correct"
      : outcome.status == kCodePassed ? "CDKeyButton_Passed"
      : used                          ? "CDKeyButton_Used"
                                      : "CDKeyButton_Wrong");
  // Any other status leaves the text in the box, ready to be corrected.
  if (outcome.status != kCodeGood) return;
  view().child<EditBox>("main.code_input").setText("");
  // The frame gets a second popup, opened when the first one reports back. Its id is copied,
  // because `outcome` is only a reference and may be gone by then.
  popup(kGetRewardView, {.rewards = outcome.rewards}, [this, frame = outcome.frameId](const None&) {
    if (!frame.empty()) popup(kGetRewardView, {.frameId = frame});
  });
}

}  // namespace qel
