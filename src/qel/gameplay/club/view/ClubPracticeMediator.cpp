/*
 * Drives the training screen: every answer that carries a Trained goes through take(), which
 * stores it in _training, redraws the spots and cheer texts from that field, and then asks for the
 * cheerers and the member board. Taps change nothing by themselves; they send requests or open
 * popups, and the screen follows when an answer arrives. Spot nodes are made once and updated in
 * place, whereas the members' nodes are rebuilt from _members with each board.
 */
#include "qel/gameplay/club/view/ClubPracticeMediator.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "protocol/club.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

using namespace protocol::club;

namespace {
constexpr int kMostMembers = 6;
constexpr float kFirstSpot = 124, kSpotStep = 179;
}  // namespace

void ClubPracticeMediator::enterWithData() {
  showTopInfo(*this, text("Club_Training"));
  onTap("edges.btn_cheer", [this] { request(kAutoBoostOnce); });
  onTap("edges.btn_cheer_all", [this] { request(kAutoBoostAll); });
  onTap("edges.btn_rule", [this] { popup(kStageElementBoardView, {text("Club_Training"), "Club_TrainRules"}); });
  requestTraining();
  // The heroes' exp grows with time.
  askEvery(60, [this] { requestTraining(); });
  mapEvent(EVT_CLUB_TRAINCHANGE, &ClubPracticeMediator::requestTraining);
  swingMetronome();
}

void ClubPracticeMediator::requestTraining() {
  _clubs.askQuietly(kTrainInfo, {}, bind([this](const Trained& now) { take(now); }));
}

void ClubPracticeMediator::take(const Trained& now) {
  // refresh() and showSpot() read this field and not the answer, so it has to be stored first.
  _training = now.training;
  if (now.rewards) tellGoods(*this, "Club_Pleased", now.rewards->read());
  refresh();
  showWhoCheered();
  _clubs.askQuietly(kTrainBoard, {.start = 1, .end = kMostMembers}, bind([this](const Rows& board) {
                      _members = board.lb;
                      showMembers();
                    }));
}

/// Shows the names of the members who have cheered for the player today.
void ClubPracticeMediator::showWhoCheered() {
  _clubs.askQuietly(kTrainBoostInfo2, {.rid = world().get<Player>().getRid()}, bind([this](const CheeredBy& by) {
                      child("edges.friends").setVisible(!by.cheered.empty());
                      const std::string names = _clubs.getNamesStr(by.cheered);
                      setText("edges.friends", text("Club_CheeredYou", Value::map({{"names", names}})));
                    }));
}

void ClubPracticeMediator::refresh() {
  const std::int64_t times = _training.times;
  setText("scene.arm.speed.text", "+" + std::to_string(_training.speed) + "%");
  setText("edges.cheered", text("Club_CheersToday", Value::map({{"num", _training.cheers}})));
  // Without a next step a default one fills the text, while the node that shows it stays hidden.
  const TrainingNow::Next next = _training.next.value_or(TrainingNow::Next());
  child("edges.next").setVisible(_training.next.has_value());
  setText("edges.next", text("Club_CheersFrom", Value::map({{"num", next.cheers}, {"speed", next.speed}})));
  setText("edges.btn_cheer.left",
          times > 0 ? text("Club_CheersLeft", Value::map({{"num", times}})) : text("Club_DoneToday"));
  // With 0 cheers left the button is gray and says that today is done; with 1 it is normal; from 2
  // on the button that uses them all at once appears as well.
  child("edges.btn_cheer").setGray(times < 1);
  child("edges.btn_cheer_all").setVisible(times > 1);
  // Far more training spots than a player can have. The limit is for damaged answers, which could name any number.
  constexpr int kMostSpots = 20;
  for (int place = 1; place <= std::min(_training.places, kMostSpots); ++place) showSpot(place);
}

/// Swings the metronome's arm once, the faster the higher the training speed is, and begins again.
void ClubPracticeMediator::swingMetronome() {
  // The duration of half a swing: speed 0 gives 1.2, speed 50 gives 0.6 and speed 100 gives 0.4.
  const float beat = 1.2f / (1 + static_cast<float>(_training.speed) / 50);
  Node& arm = child("scene.arm");
  // The last step starts the next swing, which reads the speed afresh. A new speed therefore shows
  // after the current swing, without a jump of the arm.
  arm.run(sequence({rotateTo(beat, 13), rotateTo(beat, -13), call([this] { swingMetronome(); })}));
}

void ClubPracticeMediator::showSpot(int place) {
  Node& spots = freeLayerOf(child("main.spots"));
  const std::string name = "spot" + std::to_string(place);
  Node* spot = spots.find(name);
  // The node is found again by its name, so the handlers are attached once. They capture the place
  // at most and read _training at the time of the tap, which keeps them valid after later answers.
  if (!spot) {
    spot = &spots.add(child("spot").clone());
    spot->setVisible(true).setName(name).setAnchor({0.5f, 0.5f});
    spot->setPosition(kFirstSpot + kSpotStep * static_cast<float>(place - 1), 208);
    onTap(spot->child("info"), [this, place] { takeHero(place); });
    onTap(spot->child("btn_put"), [this, place] { chooseHero(place); });
    onTap(spot->child("btn_open"), [this] {
      popup(kClubPracticeSureOpenSlotView,
            {.costAmount = _training.price.value_or(0), .sureCallBack = bind([this] { request(kBuyTrainSpot); })});
    });
  }
  // Places count from 1, the list from 0. With 2 spots owned, places 1 and 2 are open, place 3 is
  // the next one and offers the purchase, and places from 4 on show the lock.
  const auto index = static_cast<std::size_t>(place) - 1;
  const bool open = index < _training.spots.size(), next = index == _training.spots.size();
  const TrainingNow::Spot now = open ? _training.spots[index] : TrainingNow::Spot();
  const std::string& hero = now.heroId;
  spot->child("lamp").setVisible(!hero.empty());
  spot->child("dummy").setVisible(open);
  spot->child("sheet").setVisible(next);
  spot->child("sheetFar").setVisible(!open && !next);
  spot->child("lock").setVisible(!open && !next);
  spot->child("btn_put").setVisible(open && hero.empty());
  spot->child("btn_open").setVisible(next);
  CostWidget::show(
      client(), spot->child("btn_open.cost"),
      {.id = std::string(CurrencyIdKind::kDiamond), .amount = _training.price.value_or(0), .hasOwnConfirmation = true});
  spot->child("info").setVisible(!hero.empty());
  Node& stand = spot->child("hero");
  // The property remembers whose figure stands here. Without this check each refresh, at least one
  // a minute, would rebuild the figure and restart its animation.
  if (stand.customProperty() != hero) {
    stand.setCustomProperty(hero);
    stand.removeChildren();
    if (!hero.empty()) stand.make<Figure>(hero, 0.83f).play("skill1", true);
  }
  // The rest fills the info panel, which is hidden on an empty spot, and nameOf() needs the id of
  // a hero.
  if (hero.empty()) return;
  spot->child<Label>("info.name").setText(nameOf(hero));
  spot->child<Label>("info.exp").setText(GameStyle::changeText(now.exp));
  // The time in minutes after which the bar is full: a constant of 8 hours would give 480, so 120
  // minutes would fill 25 percent.
  const double full = 60 * world().config().constant("Club_TrainHours").number();
  spot->child<Bar>("info.time").setPercent(static_cast<float>(100 * now.minutes / full));
}

void ClubPracticeMediator::takeHero(int place) {
  // Copied before the request, because take() replaces _training and the tip still needs the hero
  // and his exp. The index is in range since "info" is visible only on a spot with a hero.
  const TrainingNow::Spot spot = _training.spots[static_cast<std::size_t>(place) - 1];
  _clubs.ask(kLeaveTrain, {.spot = place}, bind([this, spot](const Trained& now) {
               showTip(text("Club_TrainLearnt",
                            Value::map({{"name", nameOf(spot.heroId)}, {"num", GameStyle::amountText(spot.exp)}})));
               take(now);
             }));
}

std::string ClubPracticeMediator::nameOf(const std::string& hero) const {
  return text(world().config().row<HeroBaseRow>(hero).name);
}

void ClubPracticeMediator::chooseHero(int place) {
  std::vector<std::string> train;
  for (const TrainingNow::Spot& spot : _training.spots) train.push_back(spot.heroId);
  popup(kHeroRebornHeroListView, {.without = train, .title = "Club_TrainWho"}, [this, place](const HeroChosen& chosen) {
    if (!chosen.heroId.empty()) request(kChangeTrainTeam, {.spot = place, .heroId = chosen.heroId});
  });
}

void ClubPracticeMediator::showMembers() {
  Node& members = freeLayerOf(child("main.mates"));
  members.removeChildren();
  for (std::size_t i = 0; i < _members.size(); ++i) {
    const Value& one = _members[i];
    Node& member = members.add(child("mate").clone());
    member.setVisible(true).setName("mate" + std::to_string(i + 1)).setAnchor({0.5f, 0.5f});
    // Two groups of three: the first members stand at x 118, 232 and 346, the others at 790, 904
    // and 1018. The middle one of each group gets y 466 instead of 472.
    member.setPosition(i < 3 ? 118 + 114 * static_cast<float>(i) : 790 + 114 * static_cast<float>(i - 3),
                       i % 3 == 1 ? 466.0f : 472.0f);
    // Marks the member for whom the button "btn_cheer" cheers.
    const bool next = i == 0 && !one["cheered"].present();
    member.child("next").setVisible(next);
    get<IconFactory>().showPlayer(member.child("head"), one["headImg"].view(), one["headFrame"].view());
    member.child("star").setVisible(one["star"].present());
    member.child<Label>("sign.name").setText(one["nickname"].text());
    member.child<Label>("cheers.text").setText(one["cheers"].text());
    member.setOpacity(one["cheered"].present() ? 150 : 255);
    // The values are copied into the handler, as the next board replaces _members.
    onTap(member, [this, rid = one["rid"].text(), name = one["nickname"].text(), star = one["star"].present()] {
      // Only the leader is asked, and only about a member without a star; otherwise the tap cheers
      // at once. The popup's cancel button sets the star, so it is a second choice and not a way
      // out.
      if (!_clubs.getClubInfoOj().isProprieter() || star) return request(kBoostPlayer, {.rid = rid});
      popup(kAlertView,
            {.title = name,
             .content = text("Club_StarAsk"),
             .okText = text("Club_Cheer"),
             .cancelText = text("Club_TrainStarSet"),
             .sureBtn = true,
             .cancelBtn = true},
            [this, rid](const AlertAnswer& answer) {
              if (answer.response == AlertResponse::kOK) request(kBoostPlayer, {.rid = rid});
              if (answer.response == AlertResponse::kCancel) request(kTrainStar, {.rid = rid});
            });
    });
  }
}

}  // namespace qel
