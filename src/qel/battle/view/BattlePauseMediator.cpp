#include "qel/battle/view/BattlePauseMediator.h"

#include "engine/widgets/Label.h"

namespace qel {

void BattlePauseMediator::enterWithData(const BattlePause& data) {
  const auto list = [this](const char* name, const char* row, const std::vector<std::string>& lines) {
    Node& column = child(name).setVisible(!lines.empty());
    for (const std::string& line : lines) column.add(child(row).clone()).child<Label>("text").setText(line);
  };
  list("main.stars", "star", data.stars);
  list("main.recipes", "recipe", data.recipes);
  onTap("main.btn_continue", [this] { close(BattlePauseAnswer::Continue); });
  onTap("main.btn_leave", [this] { close(BattlePauseAnswer::Leave); });
}

}  // namespace qel
