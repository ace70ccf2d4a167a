#include "qel/gameplay/setting/view/FeedbackMediator.h"

#include "engine/widgets/EditBox.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

void FeedbackMediator::enterWithData() {
  auto& field = view().child<EditBox>("main.question_input");
  // Forbidden words are allowed here, because the player may be complaining about such a word.
  keep(field.events().connect([this, &field](EditBox::Event event) {
    if (event == EditBox::Event::Exceeded)
      showTip(text("Tips_WordNumber_Limit", Value::map({{"number", field.maxLength()}})));
  }));
  onTap("main.btn_ok", [this, &field] {
    if (field.text().empty()) return showTip(text("Feedback_Empty"));
    get<SettingSystem>().requestBugFeedback(field.text());
  });
  mapEvent(EVT_BUGFEEDBACK_SUCC, [this](const None&) { close(); });
}

}  // namespace qel
