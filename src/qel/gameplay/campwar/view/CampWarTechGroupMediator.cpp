/*
 * Shows the camp's techs by week and lets the marshal recommend one. The button "selectImg"
 * switches `_choosesRecommended` on, a tap on a card's "select" sets `_chosen`, and a second tap
 * on the button sends the choice. updateView() clears the choice and checks the title again,
 * whereas showWeeks() only redraws, so it is the one to call while the player chooses.
 */
#include "qel/gameplay/campwar/view/CampWarTechGroupMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/campwar/view/CampWarTechIcon.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/utils/Audio.h"

namespace qel {

void CampWarTechGroupMediator::setupView() {
  onTap("selectImg", &CampWarTechGroupMediator::onClickSelect);
  mapEvent(EVT_CAMPWAR_TECH_LEVEL_UP, &CampWarTechGroupMediator::updateView);
  mapEvent(EVT_CAMPWAR_PHASE_CHANGE, &CampWarTechGroupMediator::updateView);
  updateView();
}

/// Draws all techs anew. The choice is cleared, because the techs may have changed.
void CampWarTechGroupMediator::updateView() {
  _chosen.clear();
  // With a new week the highest title may have gone to another player.
  const bool marshal = _system.isMarshalWithMe();
  child("selectImg").setVisible(marshal);
  // This can end the choosing but never start it: whoever loses the title leaves that mode at
  // once.
  _choosesRecommended &= marshal;
  showWeeks();
}

void CampWarTechGroupMediator::showWeeks() {
  child("bubble").setVisible(_choosesRecommended);
  child("selectImg.recommend").setVisible(!_choosesRecommended);
  child("selectImg.save").setVisible(_choosesRecommended);
  const auto weeks = _game.getPlayerTech().getNormalPhaseList();
  // Lines are cloned from the template "cell" only while there are too few, and redraws fill the
  // existing ones again.
  Node& list = view().child<ScrollView>("tableview").content();
  while (list.children().size() < weeks.size()) list.add(child("cell").clone());
  for (std::size_t i = 0; i < weeks.size(); ++i) {
    Node& line = *list.children()[i];
    updateCell(line, static_cast<int>(i) + 1, weeks[i]["Tech"]);
    line.child<Label>("phase").setText(text(weeks[i]["Name"].view()));
    line.child("phase").setVisible(true);
  }
}

void CampWarTechGroupMediator::updateCell(Node& line, int week, const Value& techs) {
  const CampWarTechnology technology = _game.getPlayerTech();
  const bool open = technology.isOpen(week);
  line.setName("week" + std::to_string(week));
  showTechLine(line, week, open);
  line.child("lock_panel").setVisible(!open);
  line.child<Label>("lock_panel.lock_desc").setText(text("CampWar_Tech_UI23", Value::map({{"num", week}})));
  for (std::size_t column = 1; column <= 4; ++column) {
    Node& card = line.child("tech" + std::to_string(column));
    // The cards are named from "tech1" to "tech4", while the list of ids starts at 0.
    const std::string id = techs.at(column - 1).text();
    // A card whose id leads to no tech is hidden and gets no handlers below.
    card.setVisible(!technology.getPoint(id).isNull());
    if (!card.visible()) continue;
    using Select = CampWarTechIcon::Select;
    const bool unfinished = technology.getLevel(id) < technology.getMaxLevel(id), wanted = id == _game.getRecommended();
    // Only a tech of an open week that is below its highest level and not yet recommended can be
    // chosen.
    const Select select = !_choosesRecommended || !open || !unfinished || wanted ? Select::None
                          : id == _chosen                                        ? Select::Chosen
                                                                                 : Select::Offered;
    // The mark of the recommended tech goes away once the tech has reached its highest level.
    showTechIcon(*this, technology, card,
                 {.id = id, .open = open, .recommended = wanted && unfinished, .select = select});
    onTap(card, [this, id] { onClickIcon(id); });
    onTap(card.child("select"), [this, id] {
      // A second tap on the same tech takes the choice back.
      _chosen = _chosen == id ? "" : id;
      showWeeks();
    });
  }
}

void CampWarTechGroupMediator::onClickIcon(const std::string& id) {
  get<Audio>().play("Se_Click_Open_2");
  popup(kCampWarTechPopView, {.point = id});
}

void CampWarTechGroupMediator::onClickSelect() {
  _choosesRecommended = !_choosesRecommended;
  // Copied first, because updateView() clears `_chosen`.
  const std::string chosen = _chosen;
  updateView();
  // The first tap only starts the choosing. The second gets past this line and sends the choice,
  // or shows a tip if there is none; the mode has ended either way.
  if (_choosesRecommended) return;
  if (chosen.empty()) return showTip(text("GBC_Bubble_Tips_1"));
  // The new recommendation is drawn when the answer arrives.
  _system.requestRecommend(chosen, bind([this] { updateView(); }));
}

}  // namespace qel
