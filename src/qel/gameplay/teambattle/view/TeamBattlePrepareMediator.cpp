/*
 * Fills the page on which a team gets ready for its rival, and links its buttons to popups and
 * server requests. enterWithData connects the taps and fills the page for the first time. After
 * that, refreshView compares the team's data with the text kept in _shown and redraws the places
 * and the rival only when it differs. The places remember who stood there and which buff the
 * player had, so that only what is new gets animated, and _entered holds these animations back
 * during the first filling.
 */
#include "qel/gameplay/teambattle/view/TeamBattlePrepareMediator.h"

#include <utility>
#include <vector>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/gameplay/teambattle/view/ComeUp.h"

namespace qel {

using namespace protocol::teambattle;

namespace {
// The cutouts of the hands that hold the heroes, by slot.
constexpr const char* kHands[] = {"handTeal", "handPlum", "handRed", "handBlue"};
}  // namespace

void TeamBattlePrepareMediator::enterWithData() {
  onTap("challenge.row.btn_battle", [this] { get<TeamBattleSystem>().requestBattle(); });
  onTap("challenge.row.btn_buff", [this] { popup(kTeamBattleBuffView); });
  onTap("challenge.row.btn_halls", [this] { popup(kHeritageTeamActiveTipView, hallsForTeam()); });
  onTap("done.btn_boxes", [this] { popup(kTeamBattleDoneView); });
  auto& quick = view().child<CheckBox>("challenge.quick");
  // The request speaks of forbidding, so the value is turned round: a tick sends 0, no tick sends
  // 1.
  keep(quick.changed().connect([this](bool on) { get<TeamBattleSystem>().ask(kForbidQuickJoin, {on ? 0 : 1}); }));
  redPoint("done.btn_boxes", [this] { return team().isDone() && !team().hasOpenBox(); });
  refreshView();
  // Set only after the first filling. Otherwise everybody who is in the team already would rise
  // from below when the page opens.
  _entered = true;
}

// The JSON text of the team stands for all its data, so one comparison of strings finds any
// change. Without a joined team the method returns before it touches _shown, and the page keeps
// what it showed last.
void TeamBattlePrepareMediator::refreshView() {
  const std::string now = writeJson(world().get<PlayerSync>().part("tbInfo")["team"]);
  if (now == _shown || !team().isHasJoinTeam()) return;
  _shown = now;
  showPlaces();
  showChallenge();
  refreshRedPoints();
}

// Collects the hero types that the team lacks, in the order tank, DPS, gank, and gives one to each
// free place by rising slot. Free places beyond that get "" and name no type.
void TeamBattlePrepareMediator::showPlaces() {
  std::vector<std::string> wanted;
  for (const std::string_view type : {HeroType::kTank, HeroType::kDPS, HeroType::kGank})
    if (!team().isHasHeroForType(type)) wanted.emplace_back(type);
  auto next = wanted.begin();
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot) {
    const TeamBattleMember member = team().getPlayerByIndex(slot);
    Node& spot = child("stage.place" + std::to_string(slot));
    // Each call clones a fresh "free" or "member" node into the place, so the old one has to go
    // first.
    spot.removeChildren();
    Node& place = spot.add(child(member.rid.empty() ? "free" : "member").clone());
    place.setVisible(true);
    if (member.rid.empty())
      showFree(place, next == wanted.end() ? "" : *next++);
    else
      showMember(place, slot, member);
    // The exchange stands before the check of _entered, so the first filling stores the role ids
    // too. When a member leaves, his id changes to "", and the free place that follows him rises
    // in the same way.
    if (std::exchange(_members[static_cast<std::size_t>(slot) - 1], member.rid) != member.rid && _entered) {
      qel::adjustLayout(view());
      // The hero of a new member rises from below.
      comeUp(place, 300, 0.4f);
    }
  }
  // Hero types that are missing, but that no free place names.
  std::string lacking;
  // `next` goes on where the places stopped. If tank and gank are missing and one place is free,
  // that place names the tank and only the gank gets into the warning.
  for (; next != wanted.end(); ++next) lacking += (lacking.empty() ? "" : ", ") + text("TeamBattle_Role_" + *next);
  child("warning").setVisible(!lacking.empty() && !team().isDone());
  setText("warning.text", text("TeamBattle_LackType", Value::map({{"type", lacking}})));
}

void TeamBattlePrepareMediator::showMember(Node& place, int slot, const TeamBattleMember& member) {
  const bool own = member.rid == world().get<Player>().getRid();
  const int all = team().getChallengeTimes();
  place.child<Cutout>("hand").setCutout(kHands[slot - 1]);
  place.child("figure").make<Figure>(member.heroId, 0.99f).setTouchable(false);
  place.child("light").setVisible(own);
  place.child("plate").setVisible(!own);
  place.child("own").setVisible(own);
  // Both plates have children with the same names, so the lines below can fill either of them.
  Node& plate = place.child(own ? "own" : "plate");
  plate.child("row.star").setVisible(member.rid == team().getCaptainId());
  plate.child<Label>("row.name").setText(member.nickname);
  const Value passed = Value::map({{"num1", member.passStages}, {"num2", all}});
  auto& status = plate.child<Label>("status");
  status.setStyle(Skin::text(member.passStages == 0 ? "small bad" : "small good", own ? Surface::Lit : Surface::Night));
  // Zero is tested first, then the full count. With 2 of 5 stages passed the third text appears,
  // with num1 = 2 and num2 = 5.
  status.setText(member.passStages == 0     ? text("TeamBattle_UI13")
                 : member.passStages >= all ? text("TeamBattle_UI14")
                                            : text("TeamBattle_UI15", passed));
  // A row without an id means that the member brings no buff, and its picture is hidden.
  const SkillRow& buff = world().config().row<SkillRow>(member.buffId);
  place.child("buff").setVisible(!buff.id.empty());
  const Picture picture = Pictures::icon(buff.icon, 34);
  place.child<Cell>("buff.icon").setPicture(picture);
  // `own` comes first so that other members' buffs don't overwrite _buff. _entered comes last so
  // that the first filling still stores the buff, but shows no flight.
  if (own && std::exchange(_buff, member.buffId) != member.buffId && _entered) showTrail(place.child("buff"), picture);
  place.child("btn_hero").setVisible(own && !team().isDone());
  if (!own) {
    // The id is captured by value, because `member` refers to a local variable of showPlaces that
    // is gone when the player taps.
    onTap(place.child("area"),
          [this, rid = member.rid] { get<PlayerInfoSystem>().tryEnterInfoView(PlayerInfoShowEvn::kCommon, rid); });
    return;
  }
  // Asks isDone at the moment of the tap, as the area stays tappable when the button is hidden.
  const auto change = [this] {
    if (team().isDone()) return showTip(text("TeamBattle_Tip21"));
    popup(kTeamBattleHeroView);
  };
  onTap(place.child("area"), change);
  onTap(place.child("btn_hero"), change);
  onTap(place.child("buff"), [this] { popup(kTeamBattleBuffView); });
}

/// Lets the buff fly from the middle of the screen, where the player has just chosen it, to his hero.
void TeamBattlePrepareMediator::showTrail(Node& buff, const Picture& picture) {
  constexpr float kPopupCloses = 0.2f, kWay = 0.3f;
  // The layout must be settled before the target is worked out from the buff's size and position.
  qel::adjustLayout(view());
  const Size size = buff.size();
  const Vec2 target = view().fromWorld(buff.toWorld({size.width / 2, size.height / 2}));
  Node& thing = view().make<Sprite>(picture);
  thing.setTouchable(false).setPosition(view().size().width / 2, view().size().height / 2).setScale(2);
  thing.run(sequence({delay(kPopupCloses), scaleTo(kWay, 1)}));
  // Runs beside the scaling above: both wait 0.2 s and then take 0.3 s, so the sprite reaches its
  // normal size just as it arrives and is removed.
  thing.run(sequence({delay(kPopupCloses), qel::moveTo(kWay, target).eased(Ease::inQuad), removeSelf()}));
  // The real buff stays invisible for the 0.5 s until the sprite arrives, then fades in at the
  // same spot.
  buff.setOpacity(0);
  buff.run(sequence({delay(kPopupCloses + kWay), fadeIn(0.1f)}));
}

void TeamBattlePrepareMediator::showFree(Node& place, const std::string& wanted) {
  place.child("wanted.icon").setVisible(!wanted.empty());
  if (!wanted.empty()) place.child<Sprite>("wanted.icon").setPicture(Pictures::icon(wanted, 40));
  place.child<Label>("wanted.text").setText(text(wanted.empty() ? "TeamBattle_Wanted" : "TeamBattle_Wanted_" + wanted));
  place.child("btn_invite").setVisible(!team().isDone());
  onTap(place.child("btn_invite"), [this] { popup(kTeamBattleInviteView); });
}

// Free places have no hero id and are skipped, so the list can be shorter than kPlaces. The
// button's tap calls this again and gets the team of that moment.
HeritageTeam TeamBattlePrepareMediator::hallsForTeam() const {
  std::vector<std::string> heroes;
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot)
    if (const std::string hero = team().getPlayerByIndex(slot).heroId; !hero.empty()) heroes.push_back(hero);
  return heritageTeam(world(), std::move(heroes));
}

void TeamBattlePrepareMediator::showChallenge() {
  const std::string rival = team().getRivalId();
  Node& figure = child("stage.rival");
  figure.removeChildren();
  // The negative x scale mirrors the rival.
  figure.make<Figure>(team().getClubBossModel(rival), 1.2f).setTouchable(false).setScale({-1, 1});
  child("challenge.row.btn_halls").setVisible(!hallsForTeam().list.empty());
  setText("rival.name", team().getClubBossName(rival));
  setText("rival.level.text", team().getDifficultyName(rival));
  // Qualities are counted one higher than difficulties here: difficulty 2 gets the style of
  // quality 3.
  GameStyle::setQualityText(label("rival.level.text"), 1 + team().getDifficulty(rival));
  const bool done = team().isDone(), captain = team().getCaptainId() == world().get<Player>().getRid();
  child("challenge").setVisible(!done);
  child("done").setVisible(done);
  showHint();
  child("challenge.quick").setVisible(captain && team().hasRoom());
  view().child<CheckBox>("challenge.quick").setOn(team().getQuickEnter());
  setText("done.when", text(team().hasOpenBox() ? "TeamBattle_UI22" : "TeamBattle_UI39"));
  view().child<Button>("done.btn_boxes").setStyle(team().hasOpenBox() ? Button::Style::Quiet : Button::Style::Main);
}

/// Shows a hint below the free places, while other players can join.
void TeamBattlePrepareMediator::showHint() {
  Node& soon = child("stage.soon");
  soon.setVisible(!team().isDone() && team().getQuickEnter() && team().getTeamShortNums() > 0);
  if (!soon.visible()) return;
  const auto isFree = [this](int slot) { return team().getPlayerByIndex(slot).rid.empty(); };
  // Finds the last free place, then walks back to the start of the unbroken row that it belongs
  // to. With places 3 and 4 free the hint spans both; with 2 and 4 free it stays below 4. Both
  // loops stop at slot 1, so slot 0 is not asked for.
  int last = TeamBattle::kPlaces;
  while (last > 1 && !isFree(last)) --last;
  int first = last;
  while (first > 1 && isFree(first - 1)) --first;
  const Node &from = child("stage.place" + std::to_string(first)), &to = child("stage.place" + std::to_string(last));
  constexpr float kApart = 10;
  // Reaches across the row, less a small gap. With places at x = 100 and 300, each 180 wide, the
  // width is 200 + 180 - 10 = 370, and the middle is at 200.
  soon.setSize({to.position().x - from.position().x + to.size().width - kApart, soon.size().height});
  soon.setPosition((from.position().x + to.position().x) / 2, soon.position().y);
}

}  // namespace qel
