/*
 * Turns one counter record into a row of portraits and a single sentence about the change in
 * damage.
 */
#include "qel/gameplay/stage/view/RestraintStageWidget.h"

#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"

namespace qel {

RestraintStageWidget::RestraintStageWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  std::string names;
  for (const Value& hero : data.counter["Hero"].items()) {
    child("heads").add(makePortrait(hero.view(), 26));
    const std::string name = text(world().config().row<HeroBaseRow>(hero.view()).name);
    // The first name is taken as it is. Each later one comes through a text with its own joining
    // words, so translations decide how names are linked.
    names += names.empty() ? name : text("CounterHero_Text1", Value::map({{"hero", name}}));
  }
  const double value = data.counter["Value"].number();
  // The sign only picks the sentence: -20 gives CounterHero_Text2 with 20.
  const std::string change =
      text(value > 0 ? "CounterHero_Text3" : "CounterHero_Text2", Value::map({{"Value", numberText(std::abs(value))}}));
  setText("description", text("CounterHero_Normal", Value::map({{"Hero", names}, {"Value", change}})));
}

}  // namespace qel
