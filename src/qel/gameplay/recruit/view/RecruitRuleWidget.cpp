/*
 * Fills a scrolling list with a line for each text key; setupView may run again, since it empties
 * the list first.
 */
#include "qel/gameplay/recruit/view/RecruitRuleWidget.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"

namespace qel {

RecruitRuleWidget::RecruitRuleWidget(Client& client, Node& view, const Data& rules) : BaseWidget(client, view) {
  setupView(rules);
}

void RecruitRuleWidget::setupView(const Data& rules) {
  Node& list = view().child<ScrollView>("list_view").content();
  list.removeChildren();
  for (const std::string& rule : rules) {
    Node& line = list.add(child("rule").clone());
    // Made visible on the copy, so the template may stay hidden.
    line.setVisible(true);
    line.as<Label>().setText(text(rule));
  }
}

}  // namespace qel
