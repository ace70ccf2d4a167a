/*
 * Shows the saved teams as tabs, with one SpStageTeamMediator per team and wave. enterWithData()
 * builds `_tabs` from the open modes, or from the one team that the caller names, then hands them
 * to the tab widget, whose clicks arrive in showTab(). That saves the editor being left, makes or
 * reuses a slot for the next one and opens the editor there as a page. Tab numbers count from 1; 0
 * in `_tab` means that no editor is shown yet.
 */
#include "qel/gameplay/team/view/TeamEmbattleMainMediator.h"

#include <algorithm>

#include "engine/Layout.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/team/view/SpStageTeamMediator.h"

namespace qel {

const std::vector<TeamEmbattleMainMediator::TeamTab>& TeamEmbattleMainMediator::allTabs() {
  using Type = TeamEmbattleMainViewType;
  static const std::vector<TeamTab> all = {
      {Type::kMainStage, "Team_Stage_Main", "play", "", std::string(TeamType::kMain),
       std::string(GameEnvType::kNormal)},
      {Type::kEliteStage, "Team_Stage_Elite", "gala", "Elite_Stage", std::string(TeamType::kElite),
       std::string(GameEnvType::kElite)},
      {Type::kArena, "Arena_Title", "arena", "Arena_System", std::string(TeamType::kArena),
       std::string(GameEnvType::kArena)},
      {Type::kClubBoss, "Club_Boss_Title", "clubGiant", "ClubStage_System", std::string(TeamType::kClubBoss),
       std::string(GameEnvType::kClubBoss)},
      {Type::kArenaGroup, "GroupArena_Title", "campArena", "GroupArena_System", std::string(TeamType::kArenaGroup),
       std::string(GameEnvType::kArenaGroup)},
  };
  return all;
}

bool TeamEmbattleMainMediator::isOpen(const TeamTab& tab) const {
  // Two modes need more than their unlock: the group arena a group id, and the club boss a yes
  // from ClubSystem.
  if (tab.type == TeamEmbattleMainViewType::kArenaGroup && world().get<Player>().getGroupId().empty()) return false;
  if (tab.type == TeamEmbattleMainViewType::kClubBoss && !get<ClubSystem>().hasClubBoss()) return false;
  return static_cast<bool>(SystemKeeper(world()).isUnlock(tab.unlock));
}

void TeamEmbattleMainMediator::addTabs(TeamTab tab) {
  const int waves = TeamRules(world()).layout(tab.teamType).waves();
  // `tab` is a copy that serves as the counter: three waves give three tabs that differ only in
  // `wave`, and a layout with none still gives one.
  for (tab.wave = 1; tab.wave <= std::max(waves, 1); ++tab.wave) _tabs.push_back(tab);
}

void TeamEmbattleMainMediator::enterWithData(const TeamEmbattle& data) {
  _data = data;
  // A team named by the caller gets the tabs for itself, as the loop below then adds nothing.
  if (!data.teamType.empty())
    addTabs({TeamEmbattleMainViewType::kMainStage, "Team_Title", "sword", "", data.teamType, data.environment});
  for (const TeamTab& tab : allTabs())
    if (data.teamType.empty() && isOpen(tab)) addTabs(tab);
  // A requested tab type wins; without one, it is the first tab up to kArena whose team another
  // hero could join. A match at index 2 selects tab 3, and no match selects tab 1.
  const auto wanted = std::ranges::find_if(_tabs, [&](const TeamTab& tab) {
    if (data.tabType != 0) return static_cast<int>(tab.type) == data.tabType;
    return tab.type <= TeamEmbattleMainViewType::kArena && get<DevelopSystem>().isCanEmbattle(tab.teamType);
  });
  const int first = wanted == _tabs.end() ? 1 : static_cast<int>(wanted - _tabs.begin()) + 1;

  showTopInfo(*this, text("Team_Title"));
  setClickEnv("embattle.backBtn", "btn_back");
  mapEvent(EVT_RESIGN_ACTIVE, &TeamEmbattleMainMediator::saveChanges);
  TabBtnWidget::Data tabs{
      .btnDatas = {}, .onClickTab = [this](int tab) { showTab(tab); }, .selected = first, .ignoreRedSelectState = true};
  for (const TeamTab& tab : _tabs) {
    // Numbers appear only for a team with several waves, to tell its tabs apart.
    const bool several =
        std::ranges::count_if(_tabs, [&](const TeamTab& other) { return other.teamType == tab.teamType; }) > 1;
    const std::string name = text(tab.name) + (several ? " " + std::to_string(tab.wave) : "");
    TabItem item{.tabText = name, .picture = tab.icon};
    item.redPointFunc = [this, tab] { return get<DevelopSystem>().isCanEmbattle(tab.teamType); };
    // The red point of a team that another hero could join has the picture of heroes.
    item.redPointPic = "heroes";
    item.redPointOffset = {-8, 0};
    tabs.btnDatas.push_back(std::move(item));
  }
  onTap("btn_share", [this] {
    // Comes first, so that the edits are sent before the team is shared.
    saveChanges();
    showChatShare(*this, MessageType::kMainTeam);
  });
  bindWidget<TabBtnWidget>("tab_panel", std::move(tabs));
  child("tab_panel").setVisible(!data.onlyShowMainStage && _tabs.size() > 1);
}

void TeamEmbattleMainMediator::didFinishLaunching() { notifyWaiting("enter_team_view"); }

void TeamEmbattleMainMediator::resumeWithData(const Payload&) {
  if (editor()) editor()->refreshView();
}

SpStageTeamMediator* TeamEmbattleMainMediator::editor() const {
  if (_tab == 0) return nullptr;
  // showTab() opens nothing but kSpStageTeamView under `editors`, which makes this cast hold.
  return static_cast<SpStageTeamMediator*>(page("editors." + _tabs[static_cast<std::size_t>(_tab - 1)].editorName()));
}

void TeamEmbattleMainMediator::showTab(int tab) {
  // Must come before `_tab` changes, because saveChanges() finds the editor through it.
  saveChanges();
  _tab = tab;
  const TeamTab& shown = _tabs[static_cast<std::size_t>(tab - 1)];
  child("btn_share").setVisible(shown.teamType == TeamType::kMain && SystemKeeper(world()).canShow("SoulShareAll"));
  Node& editors = child("editors");
  for (const auto& other : editors.children()) other->setVisible(false);
  // A slot is made at the first visit and found by its name later; the others are just hidden.
  Node* slot = editors.find(shown.editorName());
  if (!slot) {
    slot = &editors.add(child("slot").clone()).setVisible(true).setName(shown.editorName());
    qel::adjustLayout(view());
  }
  slot->setVisible(true);
  // Left empty unless the screen should close, which makes the editor stay open after saving.
  std::function<void()> saved;
  if (_data.leavesWhenSaved) saved = [this] { dismiss(); };
  showPage("editors." + shown.editorName(), kSpStageTeamView,
           {shown.teamType, shown.environment, _data.battleCallback, shown.wave, std::move(saved)});
}

void TeamEmbattleMainMediator::saveChanges() {
  if (editor() && editor()->cheakTeamChange()) editor()->autoSaveTeam();
}

}  // namespace qel
