#include "qel/gameplay/stage/view/AdventureWeakTipMediator.h"

#include "engine/widgets/CheckBox.h"
#include "qel/gameplay/stage/controller/DailySilence.h"

namespace qel {

void AdventureWeakTipMediator::enterWithData(const WeakTip& data) {
  _key = data.key;
  setRichText("main.content", data.content);
  if (!data.okText.empty()) setText("main.btn_ok", data.okText);
  if (!data.cancelText.empty()) setText("main.btn_cancel", data.cancelText);
  onTap("main.btn_ok", [this] { close(AlertAnswer{AlertResponse::kOK}); });
  onTap("main.btn_cancel", [this] { close(AlertAnswer{AlertResponse::kCancel}); });
}

void AdventureWeakTipMediator::willBeClosed(Payload&) {
  if (view().child<CheckBox>("main.today").on()) silenceToday(client(), _key);
}

}  // namespace qel
