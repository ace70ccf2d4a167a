/*
 * Serves screens with the player's level-up popup, the display of a rise in combat value, team
 * saving, and changes of name or slogan. Two values live between calls: a level-up backup, filled
 * by an event and used up by the popup, and a saved combat value that a later check compares with
 * a newer one. Requests go out through DevelopService, and their results reach the screens as
 * events, tips and optional callbacks.
 */
#include "qel/gameplay/develop/DevelopSystem.h"

#include <algorithm>

#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

using namespace protocol::develop;

DevelopSystem::DevelopSystem(Client& client) : Actor(client) {
  mapEvent(EVT_PLAYER_LEVEL_CHANGES, &DevelopSystem::backupLevelupData);
  // This also makes all models that give effects to heroes (EffectSources.h).
  world().get<HeroAttributes>();
}

// Reads level, power and power limit at the moment of the event, so the popup can still show them
// after the models have moved on.
void DevelopSystem::backupLevelupData() {
  if (_levelup || getPlayer().getRid().empty())
    // Several level-ups are shown as one, so the oldest backup stays. A login, without a role id yet, is no level-up.
    return;
  const Bag& bag = world().get<Bag>();
  _levelup = {getPlayerLevel(), bag.count(CurrencyIdKind::kPower), bag.recoveryLimit(CurrencyIdKind::kPower)};
}

// Takes spent power out of the backup: with 50 saved and 20 used, the popup gets 30. Without a
// backup it does nothing.
void DevelopSystem::resetOldPower(std::int64_t usedPower) {
  if (_levelup) _levelup->power -= usedPower;
}

// On false nothing was shown and closed will not be called, so the caller has to carry on by
// itself.
bool DevelopSystem::popupPlayerLevelup(bool hasAnim, std::function<void()> closed) {
  if (!_levelup) return false;
  popup(kPlayerLevelupView, {*_levelup, hasAnim}, [closed = std::move(closed)](const None&) {
    if (closed) closed();
  });
  // Without this reset the same level-up could pop up again, and backupLevelupData would ignore
  // all later ones.
  _levelup.reset();
  return true;
}

double DevelopSystem::mainTeamCombat() const { return CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain); }

// Call this before a change that may raise the combat value; it sets the baseline for
// checkCombatChange. Without an argument the main team's value is worked out now.
void DevelopSystem::savePlayerCombat(std::optional<double> combat) {
  _savedCombat = combat ? *combat : mainTeamCombat();
}

// Only a rise is shown. With 1000 saved, 1200 shows the change and becomes the new baseline, while
// 900 ends a running display, returns null and leaves 1000 saved.
CombatChangeWidget* DevelopSystem::checkCombatChange(ScreenPart& screen, std::optional<double> combat) {
  const double before = _savedCombat, now = combat ? *combat : mainTeamCombat();
  if (now <= before) return endCombatChange(screen), nullptr;
  _savedCombat = now;
  return &showCombatChange(screen, {static_cast<std::int64_t>(before), static_cast<std::int64_t>(now)});
}

void DevelopSystem::requestEmbattle(const std::string& teamType, const Team& team, std::function<void()> done,
                                    bool isAutoSave) {
  auto saved = [=, this](const TeamReply&) {
    showTip(text(isAutoSave ? "Team_TEXT_12" : "Team_Saved"));
    if (teamType == TeamType::kMain) dispatch(EVT_MAINTEAM_CHANGE_SUCC, {teamType});
    dispatch(EVT_TEAMCHANGE_SUCC, {teamType});
    if (done) done();
  };
  // The second callback runs done as well, so a caller waiting to continue is not stuck when no
  // team reply comes. It shows no tip and sends no event.
  get<DevelopService>().ask(kEmbattle, {teamType, team.toValue()}, bind(std::move(saved)), bind([done] {
                              if (done) done();
                            }));
}

// The proposed team is only put into the temporary team, which is why the second event names that
// type and the first names the type asked for.
void DevelopSystem::requestAutoEmbattle(const std::string& teamType, std::function<void()> done) {
  get<DevelopService>().ask(kAutoEmbattle, {teamType}, bind([=, this](const TeamReply& proposed) {
                              getTeamBook().setTemporaryTeam(proposed.team);
                              showTip(text("Arean_Text84"));
                              if (done) done();
                              dispatch(EVT_EMBATTLE_SUCC, {teamType});
                              dispatch(EVT_TEAMCHANGE_SUCC, {std::string(TeamType::kTemporary)});
                            }));
}

bool DevelopSystem::isCanEmbattle(std::string_view teamType, std::string_view battleMatrixId) const {
  return TeamRules(world()).isCanEmbattle(teamType, battleMatrixId);
}

void DevelopSystem::requestChangePlayerName(const std::string& name) {
  get<DevelopService>().ask(kChangePlayerName, {name}, bind([this](const Renamed& answer) {
                              // A refused name arrives inside a normal answer, so the code must be
                              // checked before success is announced.
                              if (answer.errorCode) return showTip(text(*answer.errorCode));
                              dispatch(EVT_CHANGENAME_SUCC);
                              showTip(text("setting_tips4"));
                            }));
}

void DevelopSystem::requestChangePlayerSlogan(const std::string& slogan) {
  get<DevelopService>().ask(kChangePlayerSlogan, {slogan}, bind([this](const Nothing&) {
                              dispatch(EVT_CHANGESLOGAN_SUCC);
                              showTip(text("Arean_Text131"));
                            }));
}

}  // namespace qel
