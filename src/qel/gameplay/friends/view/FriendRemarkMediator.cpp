/*
 * Shows the friend's nickname and present remark, and sends the edited text under the friend's
 * role id. The popup closes in the request's callback, not at the tap.
 */
#include "qel/gameplay/friends/view/FriendRemarkMediator.h"

#include "engine/widgets/EditBox.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void FriendRemarkMediator::enterWithData(const Friend& data) {
  setText("main.who", text("Friend_NameFor", Value::map({{"name", data.nickName}})));
  auto& field = view().child<EditBox>("main.name");
  field.setText(data.remark);
  tellInputLimits(*this, field);
  treatAsSuggestion(*this, field);
  onTap("main.btn_ok", [this, &field, rid = data.rid] {
    get<FriendSystem>().requestRemark(rid, field.text(), bind([this] { close(); }));
  });
}

}  // namespace qel
