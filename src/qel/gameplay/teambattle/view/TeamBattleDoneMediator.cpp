/*
 * Puts the four boxes into shuffled places and lets the player open one. What a box shows comes
 * from the team's data, which refresh reads on entry and after each player synchronization, so
 * boxes opened by teammates appear as well. The player's own reward takes another path: the answer
 * to his request is kept in _given and shown by showGivenRewards, either after a short delay or
 * when the popup closes.
 */
#include "qel/gameplay/teambattle/view/TeamBattleDoneMediator.h"

#include <algorithm>
#include <array>
#include <utility>

#include "common/Shuffle.h"
#include "engine/Figure.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"
#include "qel/gameplay/teambattle/view/ComeUp.h"

namespace qel {

namespace {
// The cutouts of the four boxes, each a jack-in-the-box in another colour.
constexpr std::array kJacks = {"jackRed", "jackTeal", "jackViolet", "jackBlue"};
}  // namespace

// The order is drawn once per opening of the popup. A box is named after its number, not its
// place, so refresh finds it wherever it lies: with the order 3, 1, 4, 2 the first place holds
// "box3".
void TeamBattleDoneMediator::enterWithData() {
  _order = {1, 2, 3, 4};
  shuffle(_order, world().random());
  for (std::size_t place = 0; place < _order.size(); ++place) {
    Node& box = child("main.place" + std::to_string(place + 1)).add(child("box").clone());
    box.setVisible(true).setName("box" + std::to_string(_order[place]));
    onTap(box, [this, index = _order[place]] { onClickBox(index); });
  }
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleDoneMediator::refresh);
  onTap("btn_leave", [this] { close(); });
  refresh();
}

void TeamBattleDoneMediator::refresh() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  for (const int index : _order) {
    Node& box = child("box" + std::to_string(index));
    const TeamBattleBox info = team.getTeamBoxGetInfo(index);
    // An empty role id means that nobody has opened this box yet.
    const bool open = !info.rid.empty();
    const std::string jack = kJacks[static_cast<std::size_t>(index) - 1];
    box.child<Cutout>("jack").setCutout(open ? jack + "Open" : jack);
    for (const char* part : {"spring", "head", "reward", "who"}) box.child(part).setVisible(open);
    box.child("light").setVisible(!open);
    // An opened box is filled only once, and its portrait serves as the mark. Otherwise each
    // synchronization would add another portrait and repeat the jump.
    if (!open || box.child("head").children().size() > 0) continue;
    box.child("head").add(makePortrait(info.heroId, 104)).setPosition(52, 52);
    const Rewards rewards = world().get<RewardSystem>().getContent(info.reward);
    if (!rewards.empty()) get<IconFactory>().show(box.child<Cell>("reward"), rewards.front(), {.size = 78});
    box.child<Label>("who.name").setText(info.nickname);
    const bool own = info.rid == world().get<Player>().getRid();
    if (own) box.child<Label>("who.name").setColor(Color::hex(0xFFA132));
    // Boxes that were open before the popup came up appear at rest. The flag is set only after the
    // loop, so it is still false for the whole first pass.
    if (!_entered) continue;
    // The head of the player who has opened the box jumps out.
    for (const char* part : {"head", "spring"}) comeUp(box.child(part), 120, 0.3f);
  }
  _entered = true;
  const auto closed = std::ranges::count_if(_order, [&](int box) { return team.getTeamBoxGetInfo(box).rid.empty(); });
  // The player's own opened box takes precedence over the hint about the last closed one.
  setText("tips.what", text(team.hasOpenBox() ? "TeamBattle_UI44"
                            : closed == 1     ? "TeamBattle_LastBox"
                                              : "TeamBattle_UI39"));
  child("btn_leave").setVisible(team.hasOpenBox());
}

// A box opened by someone else gets its own tip first. The second check then covers both a tap on
// the player's own open box and an attempt to open another.
void TeamBattleDoneMediator::onClickBox(int index) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  const TeamBattleBox info = team.getTeamBoxGetInfo(index);
  if (!info.rid.empty() && info.rid != world().get<Player>().getRid()) return showTip(text("TeamBattle_Tip18"));
  if (team.hasOpenBox()) return showTip(text("TeamBattle_Tip22"));
  // Seconds until the reward is shown, so that it doesn't cover the lid that flies up.
  constexpr float kSurprise = 1;
  get<TeamBattleSystem>().ask(protocol::teambattle::kOpenTeamBox, {index},
                              bind([this](const protocol::teambattle::Given& given) {
                                // Kept in a member and not in the timer's callback, so that
                                // willBeClosed can still show it if the popup closes within that
                                // second.
                                _given = given.rewards.read();
                                after(kSurprise, [this] { showGivenRewards(); });
                              }));
}

void TeamBattleDoneMediator::showGivenRewards() {
  // Taking the rewards out empties _given, so when both the timer and the closing call this, only
  // the first call opens a popup.
  if (const Rewards given = std::exchange(_given, {}); !given.empty()) popup(kGetRewardView, {.rewards = given});
}

void TeamBattleDoneMediator::onTouchMaskLayer() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // A tap beside the popup is ignored while the team is done and the player hasn't opened a box.
  if (team.hasOpenBox() || !team.isDone()) close();
}

}  // namespace qel
