/*
 * Offers up to three answers to a question and judges each tap. A tap goes to choose, which clears
 * the last result, blocks further taps, marks the answer at once and shows the reply a second
 * later. A wrong answer lifts the block after three seconds. A right one leaves it in place and
 * stores the note that isAnswered looks for.
 */
#include "qel/gameplay/stage/view/StageAnswerTipMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

constexpr std::size_t kChoices = 3;
// Seconds from an answer until the reply appears, and from a wrong answer until the player may answer again.
constexpr float kReply = 1, kAgain = 3;

std::string noteOf(std::string_view question) { return "Answered_" + std::string(question); }

}  // namespace

bool StageAnswerTipMediator::isAnswered(Client& client, std::string_view question) {
  return client.get<CustomDataSystem>().has(PrefixType::kGlobal, noteOf(question));
}

void StageAnswerTipMediator::enterWithData(const StageQuestion& data) {
  _data = data;
  setText("main.question", text(data.question));
  setText("main.reply", text("Stage_Question_Prize"));
  // A question with two answers gets two choices; a fourth answer would be ignored.
  for (std::size_t i = 0; i < std::min(kChoices, data.answer.size()); ++i) {
    Node& choice = child("main.choices").add(child("choice").clone());
    choice.setVisible(true).setName("choice" + std::to_string(i + 1));
    choice.child<Label>("letter").setText(text("Sect_Text2" + std::to_string(i)));
    choice.child<Label>("what").setText(text(data.answer[i]));
    onTap(choice, [this, i] { choose(i); });
  }
}

void StageAnswerTipMediator::choose(std::size_t choice) {
  if (_answered) return;
  clearAnswer();
  // `choice` counts from 0 and `_data.right` from 1: a tap on the second answer is right when
  // `right` is 2.
  const bool right = static_cast<int>(choice) + 1 == _data.right;
  get<Audio>().play(right ? "Se_Click_Common_1" : "Se_Ty_Error");
  // Needs the clones to be the first children of main.choices, in the order of the answers.
  Node& chosen = *child("main.choices").children()[choice];
  setAnswered(&chosen);
  for (const char* words : {"letter", "what"}) GameStyle::setTrendText(chosen.child<Label>(words), right);
  Node& mark = chosen.child(right ? "true" : "false");
  mark.setVisible(true).setScale(3);
  mark.run(scaleTo(0.2f, 1));
  after(kReply, [this, choice] {
    // An answer without a text of its own gets an empty reply.
    setText("main.reply", choice < _data.text.size() ? text(_data.text[choice]) : "");
    child("main.reply").setOpacity(0).run(fadeIn(0.2f));
  });
  // The reply stays until the next answer, so that the player has time to read it.
  if (!right) return after(kAgain, [this] { setAnswered(nullptr); });
  get<CustomDataSystem>().setValue(PrefixType::kGlobal, noteOf(_data.question), 1);
}

void StageAnswerTipMediator::setAnswered(const Node* chosen) {
  // The pointer becomes the flag: a node blocks further answers, null allows them.
  _answered = chosen;
  for (const auto& choice : child("main.choices").children())
    choice->setOpacity(chosen && choice.get() != chosen ? 110 : 255);
}

void StageAnswerTipMediator::clearAnswer() {
  setText("main.reply", "");
  for (const auto& choice : child("main.choices").children()) {
    choice->child("false").setVisible(false);
    for (const char* words : {"letter", "what"}) GameStyle::setCostText(choice->child<Label>(words), true);
  }
}

}  // namespace qel
