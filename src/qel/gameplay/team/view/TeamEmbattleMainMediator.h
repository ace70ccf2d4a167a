#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/team/api.h"

namespace qel {

class SpStageTeamMediator;

/// A tab for each kind of team, with its editor. Changes are saved as soon as the player leaves the tab or the screen.
class TeamEmbattleMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const TeamEmbattle& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  struct TeamTab {
    TeamEmbattleMainViewType type;
    const char* name;
    const char* icon;
    const char* unlock;
    std::string teamType, environment;
    int wave = 1;
    /// The name of the node that holds this tab's editor.
    std::string editorName() const { return wave == 1 ? teamType : teamType + std::to_string(wave); }
  };
  static const std::vector<TeamTab>& allTabs();
  bool isOpen(const TeamTab& tab) const;
  /// Adds a tab for each wave of this kind of team.
  void addTabs(TeamTab tab);
  void showTab(int tab);
  SpStageTeamMediator* editor() const;
  void saveChanges();

  TeamEmbattle _data;
  // The tabs of unlocked modes.
  std::vector<TeamTab> _tabs;
  int _tab = 0;
};

}  // namespace qel
