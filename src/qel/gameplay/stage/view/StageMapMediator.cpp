#include "qel/gameplay/stage/view/StageMapMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Place.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/GetRewardView.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/controller/StageBoxes.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/view/MapPapers.h"
#include "qel/gameplay/stage/view/StagePointWidget.h"
#include "qel/utils/GameStyle.h"

namespace qel {

namespace {

constexpr float kHeroHeight = 96;
constexpr int kBoxZ = 1, kHeroZ = 3;

}  // namespace

void StageMapMediator::enterWithData(const OpenStage& data) {
  _data = data;
  const StageSystem& stages = get<StageSystem>();
  const BaseStagePoint* point = stages.getPointById(data.pointId);
  _map = point ? &point->getOwner() : stages.getMapById(data.mapId);
  if (!_map) {
    const BaseStage* stage = stages.getStage(data.stageType);
    _map = nextMap(stage && stage->isUnlock() ? *stage : *stages.getStage(StageType::kMain));
  }
  buildMap();
  onTap("btn_back", [this] { onBack(); });
  onTap("btn_box", &StageMapMediator::onClickStarBox);
  onTap("btn_fight", [this] { get<StageSystem>().requestEnter(_next->getId()); });
  onTap("btn_main", [this] { openStage(StageType::kMain); });
  onTap("btn_elite", [this] { openStage(StageType::kElite); });
  onTap("btn_badges", [this] { popup(kStageBadgeView); });
  onTap("btn_help", [this] { popup(kStageElementBoardView, {text("Stage_Help_Title"), "Stage_Help"}); });
  redPoint("btn_badges", [this] { return get<StageBadgeSystem>().hasRedPoint(); });
  child("btn_badges").setVisible(get<StageBadgeSystem>().canShow());
  for (const int step : {-1, 1})
    onTap(step < 0 ? "btn_prev" : "btn_next", [this, step] {
      if (const BaseStageMap* map = _map->getOwner().getMapByIndex(_map->getIndex() + step)) openMap(*map);
    });
  redPoint("btn_box", [this] { return boxToOpen(*_map).boxState == StageBoxState::kCanReceive; });
  redPoint("btn_next", [this] {
    const BaseStageMap* next = _map->getOwner().getMapByIndex(_map->getIndex() + 1);
    return next && next->isUnlock() && next->getPassPointCount() == 0;
  });
  setClickEnv("stage.fight_btn", "btn_fight");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StageMapMediator::refresh);
  refresh();
}

void StageMapMediator::didFinishLaunching() {
  notifyWaiting("enter_stage_view");
  for (const std::string& badge : get<StageBadgeSystem>().takeNewBadges())
    showTip(text("Stage_Badge_New", Value::map({{"name", text(badge + "_Name")}})));
  if (!_data.rewards.empty()) popup(kGetRewardView, {.rewards = _data.rewards});
  if (const BaseStagePoint* point = get<StageSystem>().getPointById(_data.pointId)) onClickPoint(*point);
}

void StageMapMediator::resumeWithData(const Payload&) { refresh(); }

void StageMapMediator::adjustLayout(const ViewFrame& frame) {
  QelAreaViewMediator::adjustLayout(frame);
  if (!_way) return;
  const auto& place = static_cast<const Place&>(*_way->parent());
  _way->setPosition(place.size().width / 2, place.horizon());
}

void StageMapMediator::buildMap() {
  const std::string scenery = _map->getConfig()["Place"].text();
  const Value land = Value::map({{"place", "backgroundBG"}, {"scene", scenery}, {"view", "map"}});
  view().add(buildLayout(Value::map({{"panel", ""}, {"at", "fill"}, {"children", Value::list({land})}}), getViewName()),
             -10);
  qel::adjustLayout(view());
  auto& place = view().child<Place>("backgroundBG");
  adaptBackground(&place);
  _way = &place.add(std::make_unique<Node>());
  _way->setSize({0, 0}).setPosition(place.size().width / 2, place.horizon());

  _places = spread(Place::pointsOf(scenery), _map->getPointCount());
  for (std::size_t i = 0; i < _places.size(); ++i) {
    const BaseStagePoint& point = *_map->getPointByIndex(static_cast<int>(i) + 1);
    StagePointWidget& widget = addWidget<StagePointWidget>(*_way, {&point});
    widget.view().setName(point.getId()).setPosition(_places[i]).setZ(kHeroZ - 1);
    onTap(widget.view(), [this, &point] { onClickPoint(point); });
    setClickEnv("stage." + point.getId(), widget.view());
    _points.push_back(&widget);
    if (point.getBox()) addBox(point, _places[i]);
  }
}

void StageMapMediator::addBox(const BaseStagePoint& point, Vec2 at) {
  const Value& shift = point.getBox()->getConfig()["pos"];
  auto box = std::make_unique<Button>("", Button::Rank::Bare);
  box->setPicture(Pictures::icon("chest", 54));
  Node& added = _way->add(std::move(box), kBoxZ);
  added.setName("box_" + point.getId()).setSize({62, 62});
  added.setPosition(at.x + static_cast<float>(shift.at(0).number(78)),
                    at.y + static_cast<float>(shift.at(1).number(10)));
  onTap(added, [this, &point] {
    popup(kRewardBoxView, contentOf(world(), *point.getBox()), [this, &point](const RewardBoxAnswer& answer) {
      if (answer.claim) get<StageSystem>().requestOpenPointBox(point.getId());
    });
  });
  redPoint(added, [&point] { return point.getBox()->hasRedPoint(); });
}

void StageMapMediator::refresh() {
  const BaseStagePoint* next = nextPoint(*_map);
  if (!next) next = _map->getPointByIndex(1);
  if (next != _next) standOn(*next);
  refreshWay();
  refreshFrame();
  refreshRedPoints();
}

void StageMapMediator::refreshWay() {
  for (StagePointWidget* point : _points) point->updateView(&point->getPoint() == _next && _hero->visible());
  const bool built = _way->find("stones") != nullptr;
  if (built) _way->child("stones").remove();
  Node& stones = _way->add(std::make_unique<Node>());
  stones.setName("stones").setTouchable(false);
  for (std::size_t i = 1; i < _places.size(); ++i) {
    const Picture stone = wayStone(_points[i - 1]->getPoint().isPass());
    for (const Vec2 at : stonesBetween(_places[i - 1], _places[i]))
      stones.add(std::make_unique<Sprite>(stone)).setPosition(at);
  }
  for (const StagePointWidget* point : _points)
    if (const StagePointBox* box = point->getPoint().getBox())
      _way->child("box_" + point->getPoint().getId())
          .setOpacity(box->getBoxState() == StageBoxState::kHasReceived ? 110 : 255);
}

void StageMapMediator::standOn(const BaseStagePoint& point) {
  const bool first = _next == nullptr;
  const auto placeOf = [this](const BaseStagePoint& at) {
    return _places[static_cast<std::size_t>(at.getIndex()) - 1];
  };
  const Vec2 place = placeOf(point) + Vec2{0, -2};
  if (first) {
    const Value& head = world().config().getRecordById("PlayerHead", get<DevelopSystem>().getPlayer().getHeadId());
    const std::string model = head.has("HeroBelong") ? head["HeroBelong"].text() : "H001";
    _hero = &_way->add(std::make_unique<Figure>(model, kHeroHeight / std::max(Figure(model).height(), 1.0f)), kHeroZ);
    _hero->setTouchable(false);
    _hero->setVisible(point.isUnlock().open);
    _arrow = &_way->add(std::make_unique<Sprite>(nextArrow()), kHeroZ + 1);
    _arrow->setTouchable(false);
    _arrow->run(
        repeatForever(sequence({moveBy(0.6f, {0, 8}).eased(Ease::sine), moveBy(0.6f, {0, -8}).eased(Ease::sine)})));
  }
  // A point that has just opened: the hero comes from the one before it.
  const BaseStagePoint* before = _map->getPointByIndex(point.getIndex() - 1);
  const bool opened = point.isUnlock().open && !point.isPass() && point.getOldUnlockStatus() == false;
  if (!first) _hero->setPosition(placeOf(*_next) + Vec2{0, -2});
  _next = &point;
  _hero->stopActions();
  if (opened && before) {
    if (first) _hero->setPosition(placeOf(*before) + Vec2{0, -2});
    _hero->run(sequence({delay(first ? 0.7f : 0.1f), jumpTo(0.7f, place, 40, 2),
                         callWithNode([](Node& hero) { static_cast<Figure&>(hero).play("win"); })}));
    _points[static_cast<std::size_t>(point.getIndex()) - 1]->showUnlockAnim();
  } else {
    _hero->setPosition(place);
  }
  const_cast<BaseStagePoint&>(point).setOldUnlockStatus(point.isUnlock().open);
  _arrow->setVisible(_hero->visible() && !point.isPass()).setPosition(place + Vec2{0, kHeroHeight + 24});
  speak(place);
}

/// Whoever waits at the next point has something to say.
void StageMapMediator::speak(Vec2 place) {
  if (Node* old = _way->find("bubble")) old->remove();
  const std::string words = _next->getBubbleString();
  if (words.empty() || _next->isPass() || !_next->isUnlock()) return;
  constexpr float kEdge = 440;  // the curtain hangs beyond
  constexpr float kTop = 100;   // and the stars' card above
  const auto hold = static_cast<float>(world().config().constant("Stage_PointBubbleDuration").number(3));
  Node& bubble = _way->add(child("bubble").clone(), kHeroZ + 2);
  bubble.setVisible(true).setTouchable(false);
  bubble.child<Label>("text").setText(words);
  const Vec2 above = place + Vec2{0, kHeroHeight + 62};
  bubble.setPosition(above.y <= kTop ? Vec2{std::clamp(above.x, -kEdge, kEdge), above.y} : place + Vec2{-138, 74});
  bubble.setScale(0);
  bubble.run(repeatForever(sequence({delay(1.6f), scaleTo(0.22f, 1).eased(Ease::outBack), delay(hold),
                                     scaleTo(0.16f, 0).eased(Ease::inQuad), delay(2.4f)})));
}

void StageMapMediator::refreshFrame() {
  const bool elite = _map->getOwner().getType() == StageType::kElite;
  setText("title.name",
          (elite ? text("Stage_Elite") : "") + std::to_string(_map->getIndex()) + " \u00B7 " + _map->getName());
  const int stars = _map->getCurrentStarCount(), all = _map->getTotalStarCount();
  setText("stars.count", std::to_string(stars) + "/" + std::to_string(all));
  view().child<Bar>("stars.bar").setPercent(all > 0 ? 100.0f * static_cast<float>(stars) / static_cast<float>(all) : 0);
  child("btn_prev").setVisible(_map->getIndex() > 1);
  child("btn_next").setVisible(_map->getIndex() < _map->getOwner().getMapCount());
  const BaseStage& gala = *get<StageSystem>().getStage(StageType::kElite);
  child("campaigns").setVisible(elite || gala.isUnlock().open);
  child("btn_main").setVisible(elite);
  child("btn_elite").setVisible(!elite);

  setText("next.name", std::to_string(_next->getIndex()) + " \u00B7 " + _next->getName());
  const std::int64_t held = get<BagSystem>().getPower();
  setText("next.cost", std::to_string(_next->getCostEnergy()));
  GameStyle::setCostText(label("next.cost"), held >= _next->getCostEnergy());
  setText("next.held", text("Stage_Held", Value::map({{"num", held}})));
}

void StageMapMediator::openMap(const BaseStageMap& map) {
  if (const Unlock unlock = map.isUnlock(); !unlock) return showTip(unlock.tip);
  switchView(kStageView, {.stageType = map.getOwner().getType(), .mapId = map.getId()});
}

void StageMapMediator::openStage(std::string_view type) {
  const BaseStage& stage = *get<StageSystem>().getStage(type);
  if (const Unlock unlock = stage.isUnlock(); !unlock) return showTip(unlock.tip);
  if (const BaseStageMap* map = nextMap(stage)) openMap(*map);
}

void StageMapMediator::onClickPoint(const BaseStagePoint& point) {
  if (const Unlock unlock = point.isUnlock(); !unlock) return showTip(unlock.tip);
  popup({point.getPointDetailViewName(), Payload::of(OpenPoint{point.getId()}), {}, {}});
}

void StageMapMediator::onClickStarBox() {
  const MapBox& box = boxToOpen(*_map);
  popup(kRewardBoxView, contentOf(world(), *_map, box), [this, stars = box.stars](const RewardBoxAnswer& answer) {
    if (answer.claim) get<StageSystem>().requestOpenMapBox(_map->getId(), stars);
  });
}

}  // namespace qel
