/*
 * Lists the box rewards one round at a time, half a second apart. enterWithData collects the
 * rounds that have rewards; addRow shows the next one and plans the call after it. _shown counts
 * the rows so far and is shared by that timer and the tap beside the popup, which adds the rest at
 * once.
 */
#include "qel/gameplay/ruxfight/view/RuxFightOnekeyMediator.h"

#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void RuxFightOnekeyMediator::enterWithData(const RuxBoxes& data) {
  // Counting keeps the rounds in number order; as text keys, "10" would sort before "2".
  for (int round = 1; round <= RuxFightPlan::kLastRound; ++round)
    if (const auto found = data.serverData.find(std::to_string(round));
        found != data.serverData.end() && !found->second.empty())
      _rounds.emplace_back(round, found->second);
  onTap("main.button_ensure", [this] { close(); });
  addRow();
}

void RuxFightOnekeyMediator::addRow() {
  if (_shown >= _rounds.size()) return;
  const auto& [round, rewards] = _rounds[_shown++];
  auto& list = view().child<ScrollView>("main.list_reward");
  Node& row = list.content().add(child("Panel_cell").clone());
  row.setVisible(true);
  row.child<Label>("title").setText(round <= RuxFightPlan::kFristMatchMaxRound
                                        ? text("ClubBoss_New_UI5", Value::map({{"num", round}}))
                                        : get<RuxFightSystem>().getFinalRoundText(round));
  get<IconFactory>().fill(row.child("goods"), rewards, {.size = 68});
  row.child("goods").setOpacity(0).run(fadeIn(0.2f));
  after(0, [&list] { list.scrollTo(list.range(), true); });
  constexpr float kNext = 0.5f;
  // number is the count after this row, so a timer that finds more rows does nothing. If a tap
  // goes from 1 row to 4, the timer of row 1 sees 4 and stops.
  after(kNext, [this, number = _shown] {
    if (number == _shown) addRow();
  });
}

/// The first tap beside the popup shows all rewards that are left, the next one closes it.
void RuxFightOnekeyMediator::onTouchMaskLayer() {
  if (_shown >= _rounds.size()) return close();
  while (_shown < _rounds.size()) addRow();
}

}  // namespace qel
