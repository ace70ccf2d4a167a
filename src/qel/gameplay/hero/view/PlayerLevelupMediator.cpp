/*
 * Compares a backup of the old values with the current state and shows what has changed. Entering
 * marks the popup as open for the tutorial, counts level, power and power limit up from the old
 * values to the new ones, and lists what has grown or opened. Removal takes back the mark and
 * notifies whoever waits for the popup to end.
 */
#include "qel/gameplay/hero/view/PlayerLevelupMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Digits.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/hero/controller/LevelupNews.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

/// Tells a running tutorial whether this popup is open, so that the tutorial can wait for its end.
void PlayerLevelupMediator::tellTutorial(bool shown) {
  // Without a running script there is nobody to tell, and the call does nothing.
  if (StoryContext* running = get<StoryDirector>().getGuideAgent().getCurrentScriptCtx())
    running->getUserData().set("isPlayerLevelup", shown);
}

void PlayerLevelupMediator::onRemove() {
  // The flag is cleared before the notice goes out, so a script that wakes up and reads it finds
  // the popup closed.
  tellTutorial(false);
  notifyWaiting("exit_playerlevelup_view");
}

void PlayerLevelupMediator::enterWithData(const PlayerLevelup& data) {
  tellTutorial(true);
  get<Audio>().play("Se_Alert_Team_Levelup");
  // The event brings only the old values. The new ones are read from the systems, which must
  // already hold the new level at this point.
  const LevelupBackup& before = data.levelupBackup;
  const int level = get<DevelopSystem>().getPlayerLevel();
  onTap("main", [this] { close(); });
  label("main.star.level").setStyle(digitStyle("zd_zongshanghai", 110));
  countUp(label("main.star.level"), before.level, level, 0.8f);
  showChange("main.power_change", before.power, get<BagSystem>().getPower());
  showChange("main.power_limit_change", before.recoveryPowerLimit, get<BagSystem>().getRecoveryPowerLimit(level));
  showNews(before.level);

  Node& star = child("main.star");
  // The star starts small and tilted. The two actions run side by side, so it grows and
  // straightens within the same 0.4 seconds.
  star.setScale(0.3f).setRotation(-24);
  star.run(scaleTo(0.4f, 1).eased(Ease::outBack));
  star.run(rotateTo(0.4f, 0).eased(Ease::outBack));
}

void PlayerLevelupMediator::showChange(const char* path, std::int64_t before, std::int64_t now) {
  const std::string row = path;
  setText(row + ".old_value_text", GameStyle::amountText(before));
  countUp(label(row + ".new_value_text"), before, now, 0.8f);
}

void PlayerLevelupMediator::showNews(int levelBefore) {
  constexpr std::size_t kShown = 2;
  // Covers the whole span from the old level to the current one, so several levels gained at once
  // share one list.
  const LevelupNews news = LevelupNews::between(world(), levelBefore, get<DevelopSystem>().getPlayerLevel());
  std::string grown;
  for (const std::string& function : news.grown)
    grown += (grown.empty() ? "" : ", ") + text(world().config().row<UnlockSystemRow>(function).name);
  child("main.grown").setVisible(!grown.empty());
  setText("main.grown", text("Upgrade_Grown", Value::map({{"names", grown}})));
  child("main.news").setVisible(!news.functions.empty());
  setText("main.news.title", news.opened
                                 ? text("Upgrade_System_Opened")
                                 : text("Upgrade_System_NewOpening01", Value::map({{"condition", news.condition}})));
  Node& row = child("main.news.functions");
  for (std::size_t i = 0; i < news.functions.size() && i < kShown; ++i) {
    const UnlockSystemRow& function = world().config().row<UnlockSystemRow>(news.functions[i]);
    Node& entry = row.add(child("function").clone());
    // Functions that aren't open yet are dimmed to 140 of 255, about 55%.
    entry.setVisible(true).setOpacity(news.opened ? 255 : 140);
    entry.child<Sprite>("icon").setPicture(Pictures::get("asset/ui/unlock/" + function.icon));
    entry.child<Label>("name").setText(text(function.name));
    entry.setScale(0);
    // Entry 0 starts to grow after 0.5 seconds and entry 1 after 0.66; until then the scale of 0
    // keeps them unseen.
    entry.run(sequence({delay(0.5f + 0.16f * static_cast<float>(i)), scaleTo(0.22f, 1).eased(Ease::outBack)}));
  }
}

}  // namespace qel
