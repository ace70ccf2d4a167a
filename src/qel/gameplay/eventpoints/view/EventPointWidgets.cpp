/*
 * Puts event points on a screen and turns taps or drags on them into requests for their rewards.
 * createEventPointWidget() picks a class by the point's type, and create() builds the node and the
 * widget and then calls updateView() once. After that the events of the event points call
 * updateView() again. Each class decides in its own input handling when the player has earned the
 * reward, and then goes through doRewardEvent(), showDescRewardView() or trigger(). The state of
 * the point itself stays in BaseEventPoint, while tap counts, timers and drag positions last only
 * as long as the widget.
 */
#include "qel/gameplay/eventpoints/view/EventPointWidgets.h"

#include "common/Random.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

// `data.point` must not be null and must outlive the widget, which keeps a reference to it. The
// constructor leaves out updateView(), because an override in a derived class can't run before
// that class is constructed; create() calls it afterwards.
BaseEventPointsWidget::BaseEventPointsWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _point(*data.point), _picture(view.make<Sprite>()) {
  const auto row = _point.getConfig();
  view.setName(_point.getEventPointId());
  const Value &at = row["Coordinate"], &area = row["TouchArea"];
  view.setSize({static_cast<float>(area.at(0).number()), static_cast<float>(area.at(1).number())});
  view.setPosition(static_cast<float>(at.at(0).number()), static_cast<float>(at.at(1).number()));
  view.setZ(row["Zorder"].asInt());
  setPicture(row["Resource"].view());
  // Moves now and then, so that attentive players notice the picture.
  _picture.run(repeatForever(sequence({delay(6), rock(3, 4)})));
  onTap(view, [this] { onClickView(); });
  mapEvent(EVT_EVEVTPOINTS_REFRESH, &BaseEventPointsWidget::updateView);
  mapEvent(EVT_EVEVTPOINTS_DONE, &BaseEventPointsWidget::updateView);
}

// Needs the view's size, which gives the picture its height and its centre, so the constructor
// sets the size first. An empty icon hides only the picture: the view keeps its size and can still
// take taps.
void BaseEventPointsWidget::setPicture(std::string_view icon) {
  _picture.setVisible(!icon.empty());
  if (icon.empty()) return;
  _picture.setPicture(Pictures::icon(icon, view().size().height));
  _picture.setPosition(view().size().width / 2, view().size().height / 2);
}

// Both conditions must hold: the player's progress allows the point, and the point's own state
// still lets it be seen.
void BaseEventPointsWidget::updateView() {
  const auto& points = world().get<EventPointManager>();
  setVisible(points.canShow(_point.getConfig()["ShowCondition"]) && _point.isEndAndCanShow());
}

void BaseEventPointsWidget::wobble() { _picture.run(rock(3, 14)); }

// The order matters. A reward that waits for the player's decision to continue comes first, even
// before the popup. A point with a text, or one that is done, opens the popup, and only what is
// left is requested at once.
void BaseEventPointsWidget::doRewardEvent() {
  if (!_point.getContinueReward().empty()) return get<EventPointsSystem>().askToContinue(_point.getEventPointId());
  if (event().contains("text") || _point.isDone()) return showDescRewardView();
  trigger();
}

// The callback holds the system and a copy of the id instead of the widget, so showing the gifts
// doesn't depend on the widget still being there.
void BaseEventPointsWidget::trigger(Value choices) {
  auto& system = get<EventPointsSystem>();
  system.requestTriggerEventPoint(
      _point.getEventPointId(), std::move(choices),
      [&system, id = _point.getEventPointId()](const Value& answer) { system.showGifts(id, answer); });
}

void BaseEventPointsWidget::showDescRewardView(std::string textKey) {
  popup(kDescRewardView, {_point.getEventPointId(), textKey.empty() ? event()["text"].text() : std::move(textKey)},
        // The player may have closed the popup without taking the reward.
        [this](const None&) { updateView(); });
}

void BaseEventPointsWidget::showMessage(std::string_view textKey) {
  popup(kAlertView, {.title = text("Common_Notice"), .content = text(textKey), .sureBtn = true});
}

namespace {

/// An event point that gives its reward after one tap, or after several if its row has "times". In that case the taps
/// also reach what lies below the widget.
class RewardEventPointWidget : public BaseEventPointsWidget {
 public:
  RewardEventPointWidget(Client& client, Node& view, Data data) : BaseEventPointsWidget(client, view, data) {
    view.setSwallowing(!event().contains("times"));
  }

 protected:
  void onClickView() override {
    // With "times" at 3, taps 1 and 2 wobble the picture and tap 3 gives the reward. The count is
    // not reset, so later taps go straight to doRewardEvent().
    if (++_clickTimes >= event()["times"].integer()) return doRewardEvent();
    // The movement and the tip tell the player to go on tapping.
    wobble();
    showTip(text("StageEP_Loose"));
  }

 private:
  int _clickTimes = 0;
};

/// An event point that plays a story. If the story asks questions, only a right answer completes the event point; until
/// then the story can be played again.
class StoryEventPointWidget : public BaseEventPointsWidget {
 public:
  using BaseEventPointsWidget::BaseEventPointsWidget;

 protected:
  void onClickView() override {
    if (point().isDone()) return showTip(text("StageEP_Tips1"));
    get<StoryDirector>().getStoryAgent().play(
        {event()["story"].text()}, bind([this](StoryContext* story) {
          // Without a story context there are no choices to judge, so nothing is requested.
          if (!story) return;
          const Value choices = story->getVar("option");
          // Judges the ending with the rules that client and server share. A wrong ending sends no
          // request, which leaves the point open for another try.
          if (world().get<EventPointManager>().endOfStory(point(), choices).reached) trigger(choices);
        }));
  }
};

/// An event point that gives its reward when a certain hero is in the player's main team.
class BattleEventPointWidget : public BaseEventPointsWidget {
 public:
  using BaseEventPointsWidget::BaseEventPointsWidget;

 protected:
  // Looks at the team anew on each tap, so the player can change the team and come back.
  void onClickView() override {
    const bool there = world().get<TeamBook>().activeTeam(TeamType::kMain).isInTeam(event()["hero"].view());
    there ? showDescRewardView(event()["success"].text()) : showMessage(event()["fail"].view());
  }
};

/// An event point that is a flowerpot. The player plants seeds, waits some hours, and harvests once.
class FlowerpotEventPointWidget : public BaseEventPointsWidget {
 public:
  FlowerpotEventPointWidget(Client& client, Node& view, Data data) : BaseEventPointsWidget(client, view, data) {
    redPoint(view, [this] { return point().isRipe() && !point().isDone(); });
    // A pot ripens by the clock and not through an event, so the widget checks once a second. The
    // exchange stores the new state and compares it with the old one, so the red point and the
    // picture are refreshed only when the state changes. `_ripe` starts as false, so a pot that is
    // ripe already counts as a change at the first check.
    every(1, [this] {
      if (std::exchange(_ripe, point().isRipe()) != point().isRipe()) {
        dispatch(EVT_REDPOINT_REFRESH);
        updateView();
      }
    });
  }
  void updateView() override {
    BaseEventPointsWidget::updateView();
    // Ripe is tested before planted, because a ripe pot has been planted too and would otherwise
    // go on showing the sprout.
    setPicture(point().isDone() || point().isRipe() ? "find_flower" : point().isPlanted() ? "find_sprout" : "find_pot");
  }

 protected:
  // Goes through the pot's life: harvested, empty, ripe, and otherwise still growing. The last
  // case shows a countdown to the moment when the pot is ripe.
  void onClickView() override {
    auto& audio = get<Audio>();
    if (point().isDone()) return showMessage("StageEPPot_Text5");
    if (!point().isPlanted()) return askToPlant();
    if (point().isRipe()) return showDescRewardView("StageEPPot_Text4");
    audio.play("Se_Ty_Error");
    popup(kEventPointsTimerView, {"StageEPPot_Text3", point().getRipeTime()});
  }

 private:
  // Checks the seeds first, so that the question appears only to a player who can pay. The row has
  // the duration in seconds and the question names hours: 28800 becomes 8.
  void askToPlant() {
    const Amount seeds{event()["seed"].text(), event()["amount"].integer()};
    if (!world().get<Bag>().covers({seeds})) return showMessage("StageEPPot_Text2");
    // Asks before planting, because the player may only want to know what the pot is for.
    const Rewards harvest = world().config().row<RewardRow>(event()["reward"].view()).content.read();
    popup(kAlertView,
          {.content = text("StageEPPot_Ask", Value::map({{"num", seeds.amount},
                                                         {"name", Item(world(), seeds.id).getName()},
                                                         {"time", event()["duration"].integer() / 3600},
                                                         {"goods", inWords(world(), harvest)}})),
           .okText = text("StageEPPot_Plant"),
           .cancelText = text("StageEPPot_Keep"),
           .sureBtn = true,
           .cancelBtn = true},
          [this](const AlertAnswer& answer) {
            if (answer.response == AlertResponse::kOK) requestPlanting();
          });
  }
  // Planting sends the same kind of request as the harvest, with the same id. The answer to it is
  // not shown as gifts, only confirmed with a sound and a message.
  void requestPlanting() {
    get<EventPointsSystem>().requestTriggerEventPoint(point().getEventPointId(), {}, bind([this](const Value&) {
                                                        get<Audio>().play("Se_Click_Plant");
                                                        showMessage("StageEPPot_Text1");
                                                      }));
  }
  bool _ripe = false;
};

/// An event point that is a star. The star sometimes falls while the player looks at the screen, and can be tapped
/// until he leaves the screen.
class StarEventPointWidget : public BaseEventPointsWidget {
 public:
  // The base class has already placed the view by its row, so the position stored here is where
  // the star lands. The name of the top view is stored to recognise this screen later.
  StarEventPointWidget(Client& client, Node& view, Data data)
      : BaseEventPointsWidget(client, view, data),
        _screen(client.scene().getTopViewName()),
        _startPosition(view.position()) {
    refreshStar();
    // Coming back to the screen gives a new chance of a star. The first showing is left to the
    // call above.
    mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
      if (shown.again && shown.view == _screen) refreshStar();
    });
  }

 protected:
  void onClickView() override {
    get<Audio>().play("Se_Click_Star");
    showDescRewardView("StageEPStar_Text1");
  }

 private:
  // Returns to an empty sky: no movement, normal scale, no picture and no touch. Then it decides
  // whether a star will fall, and when. The position can stay as it is, because fall() sets it.
  void refreshStar() {
    // The player may have left the screen while the star was falling.
    view().stopActions();
    view().setScale(1).setTouchable(false);
    setPicture("");
    const Value& delay = event()["delay"];
    // Drops a fall that is still pending from the last time, so that two timers never run for one
    // star.
    _fallTimer.disconnect();
    // With a "prob" of 0.3, a draw of 31 or more means that no star falls this time.
    if (point().isDone() || world().random().random(1, 100) > 100 * event()["prob"].number()) return;
    const auto seconds = world().random().random(delay.at(0).asInt(), delay.at(1).asInt());
    _fallTimer = client().stage().scheduler().after(static_cast<float>(seconds), [this] { fall(); });
  }
  // The star falls even if another view is on top, but then without the sound.
  void fall() {
    constexpr float kSeconds = 0.5f;
    if (client().scene().getTopViewName() == _screen && isVisible()) get<Audio>().play("Se_Effect_Meteor");
    setPicture("star");
    view().setPosition(_startPosition + Vec2{-300, 250});
    const Action twinkle =
        sequence({scaleTo(0.4f, 1.3f).eased(Ease::sine), scaleTo(0.4f, 1).eased(Ease::sine), delay(0.6f)});
    // The star can be touched only after it has landed. Then it twinkles until refreshStar() stops
    // it, in rounds of 0.4 + 0.4 + 0.6 = 1.4 seconds.
    view().run(sequence({moveTo(kSeconds, _startPosition).eased(Ease::inQuad),
                         callWithNode([](Node& star) { star.setTouchable(true); }), repeatForever(twinkle)}));
  }

  std::string _screen;
  Vec2 _startPosition;
  Connection _fallTimer;
};

/// A node that the player can drag.
class StoneNode : public Node {
 public:
  // Hands over every phase of the touch and claims it, so that drag() sees the whole gesture from
  // start to end.
  bool onTouch(const Touch& touch) override {
    if (onDrag) onDrag(touch);
    return true;
  }
  std::function<void(const Touch&)> onDrag;
};

/// An event point that is a stone. The player has to drag the stone into a hole in the background.
class CrackEventPointWidget : public BaseEventPointsWidget {
 public:
  // The hole is a sibling of the stone and not a child, so it stays in place while the stone
  // moves. It lies one layer below the stone and is made 1.3 times as high as the stone's view.
  CrackEventPointWidget(Client& client, Node& view, Data data)
      : BaseEventPointsWidget(client, view, data), _startPosition(view.position()) {
    const Value& area = event()["area"];
    _crack = &view.parent()->make<Sprite>(Pictures::icon("find_crack", 1.3f * view.size().height));
    _crack->setZ(view.z() - 1)
        .setPosition(static_cast<float>(area.at(0).number()), static_cast<float>(area.at(1).number()));
    onTap(*_crack, [this] { showMessage("StageEPCrack_Text1"); });
    // The cast needs a view that was made as a StoneNode, which createEventPointWidget() ensures
    // for this type.
    static_cast<StoneNode&>(view).onDrag = bind([this](const Touch& touch) { drag(touch); });
  }
  // The hole doesn't inherit the view's visibility, so it is copied. While the status is 0 the
  // stone goes back to its start, for example when the player closes the popup without taking the
  // reward.
  void updateView() override {
    BaseEventPointsWidget::updateView();
    _crack->setVisible(isVisible());
    if (point().getStatus() == 0) view().setPosition(_startPosition);
  }

 protected:
  // A touch without a drag is answered in drag() instead.
  void onClickView() override {}

 private:
  // Follows one gesture: the start resets the state, movement carries the stone along, and lifting
  // the finger decides. The stone then either snaps into the hole and opens the reward popup, or
  // returns to its start.
  void drag(const Touch& touch) {
    constexpr float kDrag = 10;
    if (touch.phase == Touch::Phase::Began) {
      get<Audio>().play("Se_Click_Pickup_Stone");
      _from = touch.at;
      _dragged = false;
      return;
    }
    // Something else has come up, so the finger has not put the stone anywhere.
    if (touch.phase == Touch::Phase::Canceled) return void(view().setPosition(_startPosition));
    const Vec2 moved = touch.at - _from, at = view().parent()->fromWorld(touch.at);
    // Once the finger has moved more than 10 units along one axis, the gesture remains a drag,
    // even if the finger comes back. Smaller movements count as a tap.
    _dragged = _dragged || std::abs(moved.x) > kDrag || std::abs(moved.y) > kDrag;
    if (_dragged) view().setPosition(at);
    // From here on the finger has been lifted.
    if (touch.phase == Touch::Phase::Moved) return;
    if (!_dragged) return showMessage("StageEPCrack_Text2");
    const Vec2 away = at - _crack->position();
    const Size hole = _crack->size();
    // Measures from the finger's position to the centre of the hole. With a hole of 130 by 130 it
    // must be less than 65 away on both axes.
    const bool fits = std::abs(away.x) < hole.width / 2 && std::abs(away.y) < hole.height / 2;
    get<Audio>().play(fits ? "Se_Click_Put_Stone" : "Se_Ty_Error");
    view().setPosition(fits ? _crack->position() : _startPosition);
    if (fits) showDescRewardView("StageEPCrack_Text3");
  }

  Vec2 _startPosition, _from;
  bool _dragged = false;
  Sprite* _crack;
};

// `Shape` is the class of the node below the widget. updateView() is called on the finished
// widget, so that the override of the derived class runs.
template <class Widget, class Shape = Node>
void create(ScreenPart& screen, Node& parent, BaseEventPoint& point) {
  screen.bindWidget<Widget>(parent.make<Shape>(), {.point = &point}).updateView();
}

}  // namespace

// A type without a case here gets no widget.
void createEventPointWidget(ScreenPart& screen, Node& parent, BaseEventPoint& point) {
  switch (point.getType()) {
    case EventPointType::kReward:
      return create<RewardEventPointWidget>(screen, parent, point);
    case EventPointType::kStory:
      return create<StoryEventPointWidget>(screen, parent, point);
    case EventPointType::kBattle:
      return create<BattleEventPointWidget>(screen, parent, point);
    case EventPointType::kFlowerpot:
      return create<FlowerpotEventPointWidget>(screen, parent, point);
    case EventPointType::kStar:
      return create<StarEventPointWidget>(screen, parent, point);
    case EventPointType::kCrack:
      return create<CrackEventPointWidget, StoneNode>(screen, parent, point);
  }
}

}  // namespace qel
