/*
 * Steps through a list of achievements, one per tap, reading each one's icon, name, condition and
 * score from the MythDPTask config. _shown counts those already displayed, and the popup closes on
 * the tap after the last.
 */
#include "qel/gameplay/myth/view/MythShowDpAchieveMediator.h"

#include <filesystem>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"

namespace qel {

void MythShowDpAchieveMediator::enterWithData(const MythShownAchievements& data) {
  _achievements = data.finds;
  onTap("main.btn_ok", &MythShowDpAchieveMediator::showNext);
  showNext();
}

void MythShowDpAchieveMediator::showNext() {
  // Checked before the index is used, so an empty list closes the popup at once.
  if (_shown == _achievements.size()) return close();
  const auto find = world().config().row<"MythDPTask">(_achievements[_shown++]);
  // Keeps only the file name without folder and extension: "a/b/moth.png" becomes "moth".
  const std::string icon = std::filesystem::path(find["Icon"].text()).stem().string();
  view().child<Sprite>("main.icon").setPicture(Pictures::icon(icon, 96));
  setText("main.dp_name", text(find["Name"].view()));
  setText("main.dp_desc", world().get<Conditionkeeper>().getConditionDesc(find["Condition"].at(0)));
  setText("main.worth.score", text("Myth_Sweep_Dp_Score_Text", Value::map({{"num", find["Score"]}})));
}

}  // namespace qel
