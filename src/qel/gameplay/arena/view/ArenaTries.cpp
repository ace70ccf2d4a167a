/*
 * Draws the tries left in an arena and sells more through a popup. Each refresh() reads the
 * numbers from the arena again and shows either the tickets or the label "done", while a timer
 * renews the waiting time in that label every second.
 */
#include "qel/gameplay/arena/view/ArenaTries.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/arena/controller/Arenas.h"

namespace qel {

ArenaTries::ArenaTries(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _arena(arenaOf(client, data.type)) {
  onTap("btn_buy", [this] {
    popup(kArenaBuyTimeTipView, {.type = _arena.type()}, [this](const ArenaTimesChosen& chosen) {
      if (chosen.times > 0) _arena.requestBuyChallengeTimes(chosen, {});
    });
  });
  // The purchase above is sent with an empty callback, so it is this event that redraws the
  // tickets.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  every(1, [this] { showWaitTime(); });
  refresh();
}

void ArenaTries::refresh() {
  constexpr int kShown = 8;
  Node& tickets = child("tickets");
  tickets.removeChildren();
  // With 3 tries left of 5, five tickets are drawn and the last two are grey. With 12 left, one
  // ticket and the number 12 are shown.
  const int left = _arena.getChallengeTime(), most = std::max(left, _arena.getMaxChallengeTime());
  // Bought tries don't expire, so there may be too many to draw. Then only their number is shown.
  const bool many = most > kShown;
  setText("count", many ? numberText(left) : "");
  for (int i = 0; i < (many ? 1 : most); ++i)
    tickets.make<Sprite>(Pictures::icon("ticket", 30)).setGray(i >= left).setOpacity(i < left ? 255 : 110);
  tickets.setVisible(hasTries());
  child("done").setVisible(!hasTries());
  showWaitTime();
}

void ArenaTries::showWaitTime() {
  const auto& time = world().get<TimeUtil>();
  const auto& reset = world().config().row<ResetRow>("Arena_ChallengeTimes");
  const std::int64_t wait = _arena.getNextFights(time.getNextRefreshTime(time.now(), reset.resetSystem)) - time.now();
  setText("done", text("Arena_Done", Value::map({{"time", _arena.getRankTimeStr(wait)}})));
}

}  // namespace qel
