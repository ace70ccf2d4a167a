/*
 * Fills the popup with the lesson's name and a cloned row for each text key in "TeachWord". The
 * button and the event for closing the tip both end it.
 */
#include "qel/gameplay/practice/view/StagePracticeHelpTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/RichText.h"

namespace qel {

void StagePracticeHelpTipMediator::enterWithData(const OpenPractice& data) {
  const auto point = world().config().row<"StagePracticePoint">(data.pointId);
  const std::string name = text(point["Name"].text());
  setText("main.tip", text("Practice_Tip"));
  view().child<RichText>("main.skill").setText(text("StagePtc_Skill_Guid1", Value::map({{"skill", name}})));
  Node& lines = child("main.lines");
  for (const Value& key : point["TeachWord"].items()) {
    Node& row = lines.add(child("line").clone());
    const std::string words = text(key.text());
    // Words with their own font markup are shown as they are; others are put into a common text
    // that supplies the look.
    const bool marked = words.find("<font") != std::string::npos;
    row.child<RichText>("text").setText(marked ? words
                                               : text("StagePracticeGuideDesc2_Text", Value::map({{"desc", words}})));
  }
  onTap("main.btn_ok", [this] { close(); });
  mapEvent(EVT_STAGEPRACTICE_CLOSEGUIDETIP, [this](const auto&) { close(); });
}

}  // namespace qel
