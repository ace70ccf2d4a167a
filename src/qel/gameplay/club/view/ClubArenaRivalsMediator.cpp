/*
 * Lists the rivals of one theme and starts a fight against the one whose row is tapped. Opening
 * stores the theme, wires the buttons and then draws; later refresh events run the same drawing
 * code. Drawing copies the rivals from the arena's record into a list of the view's own, and both
 * the rows and the taps index that copy.
 */
#include "qel/gameplay/club/view/ClubArenaRivalsMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ClubArenaRivalsMediator::enterWithData(const OfClubArenaTheme& data) {
  _theme = data.themeId;
  const ClubArenaThemeRow& theme = _system.getThemeConfig(_theme);
  setText("main.title", text(theme.name));
  setText("main.rule", text(theme.longDesc));
  onTap("main.btn_team", [this] { popup(kClubArenaTeamView, {_theme}); });
  onTap("main.btn_others", [this] { _system.requestRivals(_theme); });
  auto& rivals = view().child<TableView>("main.rivals");
  // Table rows count from 1 and the vector from 0: a tap on row 1 fights _rivals[0].
  rivals.onTap("btn_fight", [this](int row) { fight(_rivals[static_cast<std::size_t>(row) - 1]); });
  mapEvent(EVT_CLUBARENA_REFRESH, &ClubArenaRivalsMediator::refresh);
  refresh();
}

// The question needs just a name and a combat value for the other side. The rival is captured by
// value, because a refresh may replace _rivals before the player answers.
void ClubArenaRivalsMediator::fight(const ClubArenaThemeRecord::Rival& rival) {
  ArenaReport::Side other;
  other.nickname = rival.nickname;
  other.combat = rival.combat;
  _system.askBeforeFight(_system.combatIn(_theme), other, bind([this, rival] { _system.requestFight(_theme, rival); }));
}

// Closing waits for a zero-length timer, as this can run from inside enterWithData, while the
// popup is still being opened.
void ClubArenaRivalsMediator::refresh() {
  // The week's fights are over.
  if (_system.isResting()) return after(0, [this] { close(); });
  const ClubArenaThemeRecord* theme = _system.getClubArena().getThemeById(_theme);
  setText("main.own",
          text("ClubArena_OwnTeam",
               Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(_system.combatIn(_theme)))}})));
  // A theme without a record counts as one without rivals: main.first appears, and the table and
  // btn_others are hidden.
  _rivals = theme ? theme->matchRivals : std::vector<ClubArenaThemeRecord::Rival>();
  child("main.first").setVisible(_rivals.empty());
  child("main.rivals").setVisible(!_rivals.empty());
  child("main.btn_others").setVisible(!_rivals.empty());
  view().child<TableView>("main.rivals").show(_rivals.size(), [this](Node& row, int place) {
    const ClubArenaThemeRecord::Rival& rival = _rivals[static_cast<std::size_t>(place) - 1];
    row.child<Label>("place").setText(std::to_string(rival.place));
    get<IconFactory>().showPlayer(row.child("head"), rival.headImg);
    row.child<Label>("name").setText(rival.nickname);
    row.child<Label>("club").setText(rival.clubName.empty() ? text("Rank_Text3") : rival.clubName);
    row.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(rival.combat)));
  });
}

}  // namespace qel
