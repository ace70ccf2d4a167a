#include "qel/gameplay/setting/view/FeedbackMediator.h"

#include "engine/widgets/EditBox.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

void FeedbackMediator::enterWithData() {
  onTap("main.btn_ok", [this] {
    const std::string& written = view().child<EditBox>("main.question_input").text();
    if (written.empty()) return showTip(text("Feedback_Empty"));
    get<SettingSystem>().requestBugFeedback(written);
  });
  mapEvent(EVT_BUGFEEDBACK_SUCC, [this](const None&) { close(); });
}

}  // namespace qel
