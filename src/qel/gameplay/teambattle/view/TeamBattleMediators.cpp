/*
 * Draws the team battle: an outer screen that swaps between a page for choosing a rival and a page
 * for the team, and a separate field where heroes are placed before a fight. The pages read their
 * state from the TeamBattle model held by TeamBattleSystem and send the player's wishes back
 * through that system. Once the player's data is synchronized, the outer screen reads the model
 * again and passes the redraw on to the team's page, while the field listens for the same event
 * itself. What the views keep of their own serves mainly to notice that something has changed
 * since the last drawing.
 */
#include "qel/gameplay/teambattle/view/TeamBattleMediators.h"

#include <algorithm>
#include <numeric>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/StatisticSystem.h"
#include "qel/battle/view/BattleGroundCell.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/playerinfo/api.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::teambattle;

namespace {

// One picture for each place in the team. showMember reads it with slot - 1, so it needs at least
// as many entries as TeamBattle::kPlaces.
constexpr const char* kHands[] = {"handTeal", "handPlum", "handRed", "handBlue"};

/// The last whom a team will meet, and whose name the rival bears.
std::string giantOf(const Value& rival, const char* field) {
  // With four entries this reads at(3). The check for an empty list comes first because size() - 1
  // would wrap around on an unsigned zero.
  const Value& all = rival[field];
  return all.empty() ? "" : all.at(all.size() - 1).text();
}

}  // namespace

// --- the screen

void TeamBattleMediator::enterWithData() {
  showTopInfo(*this, text("TeamBattle_Btn_Title"));
  onTap("more.btn_rule", [this] { popup(kStageElementBoardView, {text("TeamBattle_Btn_Title"), "TeamBattle_Rules"}); });
  onTap("more.btn_collect", [this] {
    get<StatisticSystem>().send("challange_teambattle_collect_click", "clickpoint");
    push(kTeamBattleCollectView);
  });
  if (SystemKeeper(world()).isUnlock("Chat_System"))
    showChatStrip(
        *this,
        {.channelId = ChannelId::kTeamBattleFilter, .tabType = ChatTabType::kTeam, .panelHeight2 = 64, .onTop = true});
  onTap("more.btn_leave", [this] { get<TeamBattleSystem>().requestLeaveTeam(); });
  redPoint("more.btn_collect", [this] { return get<TeamBattleSystem>().getTeamBattle().isCollectRewardToGet(); });
  // The pages have no listener of their own for this event, so what they show after a change on
  // the server depends on this mapping.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleMediator::refresh);
  refresh();
}

void TeamBattleMediator::didFinishLaunching() { notifyWaiting("enter_team_battle_view"); }

void TeamBattleMediator::refresh() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // Nobody leaves after the first fight: then a new day has come.
  if (_played && !team.isHasJoinTeam()) showTip(text("TeamBattle_Tip19"));
  const bool inTeam = team.isHasJoinTeam();
  // Replaced only after the tip above has looked at the old value. If the player had passed 2
  // stages and the team is now gone, the tip shows once, _played turns false, and the next refresh
  // stays silent.
  _played = inTeam && team.own().passStages > 0;
  child("difficulty").setVisible(!inTeam);
  child("prepare").setVisible(inTeam);
  // The way out is open until the player's own first passed stage; what the others have passed
  // doesn't count here.
  child("more.btn_leave").setVisible(inTeam && team.own().passStages == 0);
  // The team's page gets an explicit refreshView because it may already be open and must follow
  // the model. The page of rivals is drawn when it is entered and needs no such call.
  if (inTeam)
    showPage("prepare", kTeamBattlePrepareView).refreshView();
  else
    showPage("difficulty", kTeamBattleDifficultyView);
  refreshRedPoints();
}

// --- the rivals

void TeamBattleDifficultyMediator::enterWithData() {
  const std::vector<std::string> rivals = get<TeamBattleSystem>().getTeamBattle().getRivals();
  for (const std::string& rival : rivals) addRival(rival);
  // The rows must exist by now, since the target is looked up under the rival's id, which addRival
  // gives to the row as its name.
  setClickEnv("teamBattle.difficulty_1", child("rivals." + rivals.front() + ".figure_area"), [this] { choose(0); });
  notifyWaiting("enter_team_battle_dft_view");
  // The sequence in speak lasts 0.3 + 3 + 0.3 = 3.6 seconds, so this leaves 0.2 to spare. If those
  // times grow, this value has to grow too, or a new round may cut off the last one.
  constexpr float kLine = 3.8f;  // seconds that a bubble takes
  const Value& rule = world().config().constant("TeamBattleBubbleRule");
  after(kLine / 4, [this] { speakUp(world().config().constant("TeamBattleBubbleInitial").integer()); });
  // The configured pause is added to the length of a bubble, so it counts from the end of one
  // round to the start of the next: a pause of 5 gives a round every 8.8 seconds.
  every(static_cast<float>(rule.at(0).number(3)) + kLine, [this, &rule] { speakUp(rule.at(1).integer()); });
}

void TeamBattleDifficultyMediator::addRival(const std::string& rival) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  const Value& config = team.getRivalConfig(rival);
  Node& row = child("rivals");
  // Taken before the clone is added, so it equals the index the new row will have: 0 for the first
  // rival. choose and speak use it as an index into the same children, so nothing but rivals may
  // be added to this node.
  const std::size_t place = row.children().size();
  Node& cell = row.add(child("rival").clone());
  // The name carries the rival's id; choose and speak read it back from the row to find the
  // rival's data.
  cell.setVisible(true).setName(rival);
  cell.child("figure")
      .add(std::make_unique<Figure>(giantOf(config, "EnemyModel"), 0.95f))
      .setTouchable(false)
      .setScale({-1, 1});
  cell.child<Label>("sheet.name").setText(text(giantOf(config, "EnemyName")));
  cell.child<Label>("sheet.level.text").setText(team.getDifficultyName(rival));
  const Value& hero = world().config().getRecordById("HeroBase", team.getHeroIdByRivalId(rival));
  cell.child("nohero").setVisible(!team.isOpenToPlayer(rival));
  cell.child<Label>("nohero.text")
      .setText(text("TeamBattle_NoHero", Value::map({{"hero", text(hero["Name"].view())}})));
  // One icon for each reward id, the first item of its content; ids without content are skipped.
  // Five ids of which one is empty give four icons, cut to three below. The size is tested first
  // because resize would otherwise fill a shorter list up with blank rewards.
  Rewards rewards;
  for (const Value& reward : config["TeamReward"].items())
    if (const Rewards content = world().get<RewardSystem>().getContent(reward.view()); !content.empty())
      rewards.push_back(content.front());
  if (rewards.size() > 3) rewards.resize(3);
  get<IconFactory>().fill(cell.child("sheet.rewards"), rewards, {.size = 54});
  // Both buttons do the same but for the opcode. The capture names opcode anew because a
  // structured binding can't be captured directly before C++20.
  for (const auto& [button, opcode] : {std::pair{"btn_create", kCreateTeam}, std::pair{"btn_join", kQuickJoin}}) {
    Node& node = cell.child(std::string("buttons.") + button);
    node.setGray(!team.isOpenToPlayer(rival));
    onTap(node, [this, rival, opcode = opcode] { get<TeamBattleSystem>().requestTeam(opcode, rival); });
  }
  // Hidden until choose shows the buttons of the row that was tapped.
  cell.child("buttons").setVisible(false);
  for (const char* part : {"figure_area", "sheet"}) onTap(cell.child(part), [this, place] { choose(place); });
}

void TeamBattleDifficultyMediator::choose(std::size_t place) {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // Nothing sets this back, so the random chatter ends for as long as this page lives. The timer
  // goes on, but speakUp returns at once.
  _chosen = true;
  child("rule").setVisible(false);
  const auto& cells = child("rivals").children();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->child("buttons").setVisible(i == place);
    // The note about the missing hero gives way to the buttons in the chosen row and comes back in
    // the others when the choice moves on.
    cells[i]->child("nohero").setVisible(i != place && !team.isOpenToPlayer(cells[i]->name()));
    // Stopped before it is hidden, or a sequence still running would go on working on the bubble.
    cells[i]->child("bubble").stopActions();
    cells[i]->child("bubble").setVisible(false);
  }
  // Has to follow the loop, which hides the bubble of this row as well. It calls speak directly
  // because speakUp is silent by now.
  speak(place);
}

/// So many of them, whoever has something to say, until the player has chosen.
void TeamBattleDifficultyMediator::speakUp(std::int64_t count) {
  if (_chosen) return;
  // Draws without repeats from a list of the rows that haven't spoken. With four rivals and a
  // count of 2, a first draw of 3 takes index 2 and leaves 0, 1, 3; a second draw of 3 then takes
  // index 3. A count below 1 is raised to 1, and one above the number of rivals ends when the list
  // is empty.
  std::vector<std::size_t> quiet(child("rivals").children().size());
  std::iota(quiet.begin(), quiet.end(), std::size_t{0});
  for (std::int64_t i = std::max<std::int64_t>(count, 1); i > 0 && !quiet.empty(); --i) {
    // The draw is used as a number from 1 to the size, hence the - 1.
    const auto next = quiet.begin() + world().random().random(static_cast<int>(quiet.size())) - 1;
    speak(*next);
    quiet.erase(next);
  }
}

void TeamBattleDifficultyMediator::speak(std::size_t place) {
  Node& cell = *child("rivals").children()[place];
  const Value& lines = get<TeamBattleSystem>().getTeamBattle().getRivalConfig(cell.name())["Bubble"];
  // A rival without lines stays silent; the draw below needs at least one line to choose from.
  if (lines.empty()) return;
  const int line = world().random().random(static_cast<int>(lines.size())) - 1;
  Node& bubble = cell.child("bubble");
  bubble.child<Label>("text").setText(text(lines.at(static_cast<std::size_t>(line)).view()));
  // A bubble may still be running from an earlier call. Without this, its old fadeOut and hide
  // would work against the new sequence.
  bubble.stopActions();
  bubble.setVisible(true).setOpacity(0);
  bubble.run(sequence({fadeIn(0.3f), delay(3), fadeOut(0.3f), hide()}));
}

// --- the team

void TeamBattlePrepareMediator::enterWithData() {
  onTap("challenge.row.btn_battle", [this] { get<TeamBattleSystem>().requestBattle(); });
  onTap("challenge.row.btn_buff", [this] { popup(kTeamBattleBuffView); });
  onTap("done.btn_boxes", [this] { popup(kTeamBattleDoneView); });
  auto& quick = view().child<CheckBox>("challenge.quick");
  // The box says that quick joining is allowed while the request says that it is forbidden, so the
  // value is turned round: on sends 0, off sends 1.
  keep(quick.changed().connect([this](bool on) {
    get<TeamBattleSystem>().ask(kForbidQuickJoin, Value::map({{"forbid", on ? 0 : 1}}));
  }));
  redPoint("done.btn_boxes", [this] { return team().isDone() && !team().hasOpenBox(); });
  refreshView();
  // Set after the first drawing, so that showMember notes the buff the player already has without
  // playing the trail for it.
  _entered = true;
}

void TeamBattlePrepareMediator::refreshView() {
  // The team's data, written out as text, serves as a fingerprint. The outer screen calls this
  // after every synchronization, also when something unrelated has changed, and an equal text
  // spares the figures from being built again. Anything drawn here from outside this part of the
  // data won't cause a redraw by itself.
  const std::string now = writeJson(world().get<PlayerSync>().part("tbInfo")["team"]);
  if (now == _shown || !team().isHasJoinTeam()) return;
  _shown = now;
  showPlaces();
  showChallenge();
  refreshRedPoints();
}

void TeamBattlePrepareMediator::showPlaces() {
  // The roles the team lacks, in the order tank, DPS, gank. Each free place takes the next one,
  // and what is left over goes into the warning. With three tanks and one free place, the place
  // asks for a DPS and the warning names the gank; with two tanks and two free places both are
  // asked for and no warning shows.
  std::vector<std::string> wanted;
  for (const std::string_view type : {HeroType::kTank, HeroType::kDPS, HeroType::kGank})
    if (!team().isHasHeroForType(type)) wanted.emplace_back(type);
  auto next = wanted.begin();
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot) {
    const TeamBattleMember member = team().getPlayerByIndex(slot);
    Node& spot = child("stage.place" + std::to_string(slot));
    // The place is built anew from a template, because a member may have come, gone or changed his
    // hero since.
    spot.removeChildren();
    Node& place = spot.add(child(member.rid.empty() ? "free" : "member").clone());
    place.setVisible(true);
    if (member.rid.empty())
      showFree(place, next == wanted.end() ? "" : *next++);
    else
      showMember(place, slot, member);
  }
  // The free places have told of the others.
  std::string lacking;
  for (; next != wanted.end(); ++next) lacking += (lacking.empty() ? "" : ", ") + text("TeamBattle_Role_" + *next);
  child("warning").setVisible(!lacking.empty() && !team().isDone());
  setText("warning.text", text("TeamBattle_LackType", Value::map({{"type", lacking}})));
}

void TeamBattlePrepareMediator::showMember(Node& place, int slot, const TeamBattleMember& member) {
  const bool own = member.rid == world().get<Player>().getRid();
  const int all = team().getChallengeTimes();
  place.child<Cutout>("hand").setCutout(kHands[slot - 1]);
  place.child("figure").add(std::make_unique<Figure>(member.heroId, 0.99f)).setTouchable(false);
  place.child("light").setVisible(own);
  place.child("plate").setVisible(!own);
  place.child("own").setVisible(own);
  // The template holds both plates. Only the visible one is filled, so the lines below must go
  // through this reference.
  Node& plate = place.child(own ? "own" : "plate");
  plate.child("row.star").setVisible(member.rid == team().getCaptainId());
  plate.child<Label>("row.name").setText(member.nickname);
  const Value passed = Value::map({{"num1", member.passStages}, {"num2", all}});
  // Nothing passed is tested first, then everything passed. With four stages, 0 gives UI13, 4
  // gives UI14, and 2 gives UI15 with the numbers 2 and 4.
  plate.child<Label>("status").setText(member.passStages == 0     ? text("TeamBattle_UI13")
                                       : member.passStages >= all ? text("TeamBattle_UI14")
                                                                  : text("TeamBattle_UI15", passed));
  const Value& buff = world().config().getRecordById("Skill", member.buffId);
  place.child("buff").setVisible(!buff.isNull());
  const Picture picture = Pictures::icon(buff["Icon"].view(), 34);
  place.child<Cell>("buff.icon").setPicture(picture);
  // The order of the three tests matters. own comes first so that a teammate's buff never lands in
  // _buff; the exchange comes before _entered so that the first drawing stores the buff too. The
  // trail plays when the stored id differs from the new one.
  if (own && std::exchange(_buff, member.buffId) != member.buffId && _entered) showTrail(place.child("buff"), picture);
  place.child("btn_hero").setVisible(own && !team().isDone());
  // For a teammate the tap opens his profile and the method ends here; what follows belongs to the
  // player's own place.
  if (!own) {
    onTap(place.child("area"),
          [this, rid = member.rid] { get<PlayerInfoSystem>().tryEnterInfoView(PlayerInfoShowEvn::kCommon, rid); });
    return;
  }
  const auto change = [this] {
    // Asked at the moment of the tap: the button is hidden once the team is done, but the area
    // around the figure still takes taps.
    if (team().isDone()) return showTip(text("TeamBattle_Tip21"));
    popup(kTeamBattleHeroView);
  };
  onTap(place.child("area"), change);
  onTap(place.child("btn_hero"), change);
  onTap(place.child("buff"), [this] { popup(kTeamBattleBuffView); });
}

/// What was just chosen comes from the middle of the screen, where it was chosen, to whom it is for.
void TeamBattlePrepareMediator::showTrail(Node& buff, const Picture& picture) {
  constexpr float kPopupCloses = 0.2f, kWay = 0.3f;
  // The buff's node was cloned a moment ago, so the layout is settled before its position is
  // measured.
  qel::adjustLayout(view());
  const Size size = buff.size();
  // The sprite is a child of the view, so the centre of the buff is carried over into the view's
  // coordinates.
  const Vec2 target = view().fromWorld(buff.toWorld({size.width / 2, size.height / 2}));
  Node& thing = view().make<Sprite>(picture);
  thing.setTouchable(false).setPosition(view().size().width / 2, view().size().height / 2).setScale(2);
  // Two sequences run side by side, one shrinking the sprite from 2 to 1 and one moving it. Both
  // need the same delay and duration to arrive together; the second also removes the sprite.
  thing.run(sequence({delay(kPopupCloses), scaleTo(kWay, 1)}));
  thing.run(sequence({delay(kPopupCloses), qel::moveTo(kWay, target).eased(Ease::inQuad), removeSelf()}));
  buff.setOpacity(0);
  // The real icon stays invisible for 0.2 + 0.3 = 0.5 seconds and fades in as the sprite arrives.
  buff.run(sequence({delay(kPopupCloses + kWay), fadeIn(0.1f)}));
}

void TeamBattlePrepareMediator::showFree(Node& place, const std::string& wanted) {
  // An empty string means that no role is left to ask for; the place then shows the general text
  // and no icon.
  place.child("wanted.icon").setVisible(!wanted.empty());
  if (!wanted.empty()) place.child<Sprite>("wanted.icon").setPicture(Pictures::icon(wanted, 40));
  place.child<Label>("wanted.text").setText(text(wanted.empty() ? "TeamBattle_Wanted" : "TeamBattle_Wanted_" + wanted));
  onTap(place.child("btn_invite"), [this] { popup(kTeamBattleInviteView); });
}

void TeamBattlePrepareMediator::showChallenge() {
  const Value& rival = team().getRivalConfig(team().getRivalId());
  Node& figure = child("stage.rival");
  figure.removeChildren();
  figure.add(std::make_unique<Figure>(giantOf(rival, "EnemyModel"), 1.2f)).setTouchable(false).setScale({-1, 1});
  setText("rival.name", text(giantOf(rival, "EnemyName")));
  setText("rival.level.text", team().getDifficultyName(team().getRivalId()));
  const bool done = team().isDone(), captain = team().getCaptainId() == world().get<Player>().getRid();
  child("challenge").setVisible(!done);
  child("done").setVisible(done);
  // Shown to the captain alone, and only while the team is short of players.
  child("challenge.quick").setVisible(captain && team().getTeamShortNums() > 0);
  view().child<CheckBox>("challenge.quick").setOn(team().getQuickEnter());
  setText("done.when", text(team().hasOpenBox() ? "TeamBattle_UI22" : "TeamBattle_UI39",
                            Value::map({{"hour", world().config().constant("TeamBattleMatch_ResetHour")}})));
  view().child<Button>("done.btn_boxes").setRank(team().hasOpenBox() ? Button::Rank::Quiet : Button::Rank::Main);
}

// --- the field

void TeamBattleEmbattleMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  showTopInfo(*this, text("TeamBattle_Places"));
  const Value& rival = team.getRivalConfig(team.getRivalId());
  // The number of stages passed is also the index of the next opponent: after 0 it is the first
  // entry, after 2 it is at(2), the third.
  const auto next = static_cast<std::size_t>(team.own().passStages);
  if (const Value& model = rival["EnemyModel"].at(next); !model.isNull())
    child("rival").add(std::make_unique<Figure>(model.view(), 1.1f)).setTouchable(false).setScale({-1, 1});
  for (int cell = 1; cell <= 6; ++cell) {
    Node& spot = child("cell" + std::to_string(cell));
    spot.add(std::make_unique<BattleGroundCell>(true, cell), -1).setPosition(75, 40);
    onTap(spot, [this, cell] { onClickCell(cell); });
  }
  // The handler reads _places when it is tapped, so it sends the placing as it stands then.
  onTap("btn_fight", [this] { get<TeamBattleSystem>().requestEnter(_places); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleEmbattleMediator::refreshTeam);
  refreshTeam();
}

/// Others come, leave and change their hero while the player thinks.
void TeamBattleEmbattleMediator::refreshTeam() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  std::string now;
  // The separator also marks empty places, so a hero who moves from one slot to another changes
  // the text. Changes that leave the heroes as they are, such as a new buff, cause no redraw here.
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot) now += team.getPlayerByIndex(slot).heroId + "/";
  // Stores the new text and compares the old one in a single step. The first call gets through
  // because _shown is empty while the new text holds at least the separators.
  if (std::exchange(_shown, now) == now) return;
  if (!team.isHasJoinTeam() && !_places.empty()) return dismiss();  // the day has turned
  _places = team.withEverybody(_places);
  // The lifted hero may have left with his player; an empty cell must not stay lifted.
  if (slotAt(_lifted) == 0) _lifted = 0;
  refresh();
}

// Gives 0 for an empty cell, as slots count from 1. onClickCell also asks with 0 when nothing is
// lifted, which relies on cells counting from 1 too.
int TeamBattleEmbattleMediator::slotAt(int cell) const {
  for (const auto& [slot, place] : _places)
    if (place == cell) return slot;
  return 0;
}

void TeamBattleEmbattleMediator::onClickCell(int cell) {
  // Both slots are read before anything is written, or the swap would lose one. With slot 1 on
  // cell 2 and slot 3 on cell 5, a tap on 2 lifts it; a tap on 5 then gives from 2, moved 1, met
  // 3, and the two change places. A second tap on 2 instead writes the same cell back and so puts
  // the hero down. An empty cell takes a lifted hero, and does nothing otherwise.
  const int from = std::exchange(_lifted, 0), moved = slotAt(from), met = slotAt(cell);
  if (from == 0 && met > 0) _lifted = cell;
  if (moved > 0) _places[moved] = cell;
  if (moved > 0 && met > 0) _places[met] = from;
  get<Audio>().play(_lifted > 0 ? "Se_Click_Pickup" : "Se_Click_Common_Selected");
  refresh();
}

void TeamBattleEmbattleMediator::refresh() {
  for (int cell = 1; cell <= 6; ++cell) {
    Node& spot = child("cell" + std::to_string(cell));
    Node& figure = spot.child("figure");
    // Only the figure's node is emptied; the ground added in enterWithData is a child of the spot
    // and stays.
    figure.removeChildren();
    spot.child("light").setVisible(cell == _lifted);
    if (const int slot = slotAt(cell); slot > 0) {
      const std::string hero = get<TeamBattleSystem>().getTeamBattle().getPlayerByIndex(slot).heroId;
      figure.add(std::make_unique<Figure>(hero, 0.8f)).setTouchable(false);
    }
  }
}

}  // namespace qel
