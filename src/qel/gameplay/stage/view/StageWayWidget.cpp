#include "qel/gameplay/stage/view/StageWayWidget.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/view/MapPictures.h"
#include "qel/gameplay/stage/view/StageAnswerTipMediator.h"
#include "qel/gameplay/stage/view/StagePointWidget.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

/// The picture of a box: a chest, unless its row names another one.
Picture boxPicture(const StagePointBox& box, float size) {
  const Value& picture = box.getConfig()["pic"];
  return Pictures::icon(picture.present() ? picture.text() : "chest", size);
}

constexpr float kHeroHeight = 96;

/// The area that the hero covers, with the arrow above, but without the feet, which cover only the hero's own point.
Rect heroArea(Vec2 feet) { return {feet.x - 26, feet.y + 24, 52, kHeroHeight + 16}; }

/// With a point's id before it, the key of the note that the player has seen the point appear.
constexpr std::string_view kSeen = "_unlockAnim";

bool isNewOptionalPoint(Client& client, const BaseStagePoint* point) {
  return point && point->canShow().open && point->getStarCount() == 0 &&
         !notesOf(client).boolean(point->getId() + std::string(kSeen));
}

// Boxes lie above points, so that a tap between them opens the box.
enum { kStoneZ, kPointZ, kBoxZ, kHeroZ, kArrowZ, kBubbleZ };

}  // namespace

StageWayWidget::StageWayWidget(Client& client, Node& place, Data data)
    : BaseWidget(client, place),
      _data(std::move(data)),
      _places(spread(Backdrop::pointsOf(place.as<Backdrop>().scenery()), _data.map->getPointCount())),
      _content(place.make<Node>()) {
  _content.setSize({0, 0});
  for (std::size_t i = 0; i < _places.size(); ++i) {
    const BaseStagePoint& point = *_data.map->getPointByIndex(static_cast<int>(i) + 1);
    _points.push_back(&addPoint(point, _places[i]));
    if (point.getBox()) addBox(point, _places[i]);
  }
  for (const BaseStagePoint* point : {_data.map->getHiddenPoint(), _data.map->getGamePoint()}) {
    if (!point) continue;
    const Value& at = point->getConfig()["MapPlace"];
    _optionalPoints.push_back(
        &addPoint(*point, {static_cast<float>(at.at(0).number()), static_cast<float>(at.at(1).number())}));
  }
  addHero();
  adjustLayout();
  // While a popup covers the map, the hero stands still and the speech bubble waits.
  every(0.1f, [this] {
    const bool isCovered = this->client().scene().popups().getViewCount() > 0 || !this->view().shown();
    _hero->setPaused(isCovered);
    if (isCovered) restartBubble();
  });
}

void StageWayWidget::adjustLayout() {
  const auto& place = static_cast<const Backdrop&>(view());
  _content.setPosition(place.size().width / 2, place.horizon());
  if (_next) moveHero(*_next);
}

Vec2 StageWayWidget::positionOf(const BaseStagePoint& point) const {
  return _places[static_cast<std::size_t>(point.getIndex()) - 1];
}

StagePointWidget& StageWayWidget::addPoint(const BaseStagePoint& point, Vec2 at) {
  StagePointWidget& widget = addWidget<StagePointWidget>(_content, {&point});
  widget.view().setName(point.getId()).setPosition(at).setZ(kPointZ);
  Note<TapSound>::on(widget.view()).value = {"Se_Click_Level"};
  onTap(widget.view(), [this, &point] { _data.onPoint(point); });
  setClickEnv("stage." + point.getId(), widget.view());
  return widget;
}

void StageWayWidget::addBox(const BaseStagePoint& point, Vec2 at) {
  const Value& shift = point.getBox()->getConfig()["pos"];
  auto box = std::make_unique<Button>("", Button::Style::Bare);
  if (point.getBox()->getBoxType() == StageElementType::kQuestion)
    box->setSign("help");
  else
    box->setPicture(boxPicture(*point.getBox(), 54));
  Node& added = _content.add(std::move(box), kBoxZ);
  added.setName("box_" + point.getId()).setSize({62, 62});
  added.setPosition(at + Vec2{static_cast<float>(shift.at(0).number(78)), static_cast<float>(shift.at(1).number(10))});
  onTap(added, [this, &point] { _data.onBox(point); });
  redPoint(added, [&point] { return point.getBox()->hasRedPoint(); });
}

void StageWayWidget::updateView() {
  BaseStagePoint* next = nextPoint(*_data.map);
  const bool open = next != nullptr;
  if (!next) next = _data.map->getPointByIndex(1);
  _hero->setVisible(open);
  if (next != _next) moveHero(*next);
  const BaseStagePoint* ahead = nextLockedByLevel(*_data.map);
  for (StagePointWidget* widget : _points) {
    const BaseStagePoint& point = widget->getPoint();
    widget->updateView(open && &point == _next);
    // The point that needs a higher level is drawn above the hero, so that he doesn't hide which level it needs.
    widget->view().setZ(&point == ahead ? kArrowZ : kPointZ);
    if (const StagePointBox* box = point.getBox()) {
      Node& chest = _content.child("box_" + point.getId());
      const bool empty = box->getBoxState() == StageBoxState::kHasReceived;
      chest.setGray(empty).setOpacity(empty ? 110 : 255);
      const bool hasMovedOn = box->getBoxType() == StageElementType::kBoxRun && point.isPass();
      chest.setVisible(!hasMovedOn &&
                       !StageAnswerTipMediator::isAnswered(client(), box->getConfig()["question"].view()));
    }
  }
  for (const StagePointWidget* widget : _points) showRunBox(widget->getPoint());
  for (StagePointWidget* widget : _optionalPoints) showOptionalPoint(*widget);
  addStones();
}

/// Shows the wandering box at a point, if there is one. It rocks while it waits.
void StageWayWidget::showRunBox(const BaseStagePoint& point) {
  const auto& boxes = point.getRunBoxList();
  const bool here = !boxes.empty() && boxes.front() && boxes.front()->getInPoint() &&
                    boxes.front()->getInitialStatus() != StageBoxState::kHasReceived;
  const std::string name = "run_" + point.getId();
  Node* box = _content.find(name);
  const bool caught = client().storage().text(kCaughtRunBoxes).find(point.getId()) != std::string::npos;
  if (box) box->setVisible(here).child("tease").setVisible(!caught);
  if (!here || box) return;
  auto button = std::make_unique<Button>("", Button::Style::Bare);
  button->setPicture(boxPicture(*boxes.front(), 46));
  Node& added = _content.add(std::move(button), kHeroZ);
  added.setName(name).setSize({56, 56}).setPosition(positionOf(point) + Vec2{-66, 12});
  added.run(repeatForever(sequence({rock(7, 3), delay(0.8f)})));
  Node& bubble = added.add(loadLayout("asset/ui/StageBubble.csb"));
  bubble.child<Label>("text").setText(text("Stage_RunBox_Bubble"));
  bubble.setName("tease").setTouchable(false).setScale(0.7f).setVisible(!caught);
  bubble.setAnchor({0.5f, 0}).setPosition(28, 62);
  // The bubble shows only now and then, because a point's name may be behind it.
  bubble.run(repeatForever(sequence({delay(3), fadeOut(0.2f), delay(5), fadeIn(0.2f)})));
  onTap(added, [this, &point, &bubble] {
    LocalStorage& storage = client().storage();
    if (bubble.visible()) storage.set(kCaughtRunBoxes, storage.text(kCaughtRunBoxes) + " " + point.getId());
    bubble.setVisible(false);
    _data.onRunBox(point);
  });
  redPoint(added, [&point] { return point.isPass(); });
}

void StageWayWidget::showAllPassAnim(std::function<void()> done) {
  constexpr float kStep = 0.13f;
  float wait = 0.5f;
  for (StagePointWidget* point : _points) point->showPointAllPassAnim(wait += kStep);
  after(wait + 1, std::move(done));
}

bool StageWayWidget::hasNews(Client& client, const BaseStageMap& map) {
  return isNewOptionalPoint(client, map.getHiddenPoint()) || isNewOptionalPoint(client, map.getGamePoint());
}

/// Shows an optional point, if it is open. A new one appears with an animation; of all hidden points, only the player's
/// first one does.
void StageWayWidget::showOptionalPoint(StagePointWidget& widget) {
  const BaseStagePoint& point = widget.getPoint();
  const bool isNew = isNewOptionalPoint(client(), &point);
  const bool shows = point.canShow().open;
  widget.view().setVisible(shows);
  if (!shows) return;
  widget.updateView(false);
  if (!isNew) return;
  // Red points on the arrows between maps have led the player here. So the new point has a red point, too, until the
  // player leaves the map.
  redPoint(widget.child("disc"), [&point] { return !point.isPass(); });
  LocalStorage notes = notesOf(client());
  notes.set(point.getId() + std::string(kSeen), true);
  const std::string hidden = "HidePoint" + std::string(kSeen);
  if (point.isHide() && notes.boolean(hidden)) return;
  if (point.isHide()) notes.set(hidden, true);
  widget.showUnlockAnim(0);
}

void StageWayWidget::addStones() {
  if (Node* old = _content.find("stones")) old->remove();
  Node& stones = _content.add(std::make_unique<Node>(), kStoneZ);
  stones.setName("stones").setTouchable(false);
  for (std::size_t i = 1; i < _places.size(); ++i) {
    const Picture stone = wayStone(_points[i - 1]->getPoint().isPass());
    for (const Vec2 at : stonesBetween(_places[i - 1], _places[i])) stones.make<Sprite>(stone).setPosition(at);
  }
}

// --- the player's hero on the map

void StageWayWidget::addHero() {
  const std::string model = PlayerLooks(world()).getHeroOfHead(get<DevelopSystem>().getPlayer().getHeadId());
  _hero = &_content.add(std::make_unique<Figure>(model, kHeroHeight / std::max(Figure(model).height(), 1.0f)), kHeroZ);
  _hero->setName("hero").setTouchable(false);
  _arrow = &_content.add(std::make_unique<Sprite>(nextArrow()), kArrowZ);
  _arrow->setTouchable(false);
}

/// The node's area in the coordinates of `_content`.
Rect StageWayWidget::areaOf(const Node& node) const {
  const Rect area = node.worldBounds();
  const Vec2 corner = _content.fromWorld({area.x, area.y});
  return {corner.x, corner.y, area.width, area.height};
}

/// How much of the points, names, portraits and boxes `area` would hide, in square pixels. The next point shows no
/// portrait.
float StageWayWidget::hiddenBy(const Rect& area, const BaseStagePoint& next) const {
  constexpr float kDisc = 72, kFace = 126;
  float hidden = 0;
  for (const StagePointWidget* point : _points) {
    const BaseStagePoint& one = point->getPoint();
    const Vec2 at = positionOf(one);
    hidden += area.overlap({at.x - 44, at.y - 50, 88, one.isBoss() && &one != &next ? kFace : kDisc}).squarePixels();
    if (const Node* box = _content.find("box_" + one.getId())) hidden += area.overlap(areaOf(*box)).squarePixels();
  }
  return hidden;
}

/// Where the hero stands: on the point, or beside it if he would hide another point.
Vec2 StageWayWidget::heroPositionAt(const BaseStagePoint& point) const {
  const Vec2 place = positionOf(point);
  // At the top of the map the buttons would hide the hero and the arrow, so the hero stands a little before the point.
  if (heroArea(place).meets(areaOf(*_data.buttons))) return place + Vec2{-70, -36};
  constexpr Vec2 kSteps[] = {{0, 0}, {46, -20}, {-46, -20}};
  const Rect campaigns = areaOf(*_data.campaigns);
  return place + *std::ranges::min_element(kSteps, {}, [&](Vec2 step) {
           const Rect hero = heroArea(place + step);
           return hiddenBy(hero, point) + hero.overlap(campaigns).squarePixels();
         });
}

void StageWayWidget::moveHero(BaseStagePoint& point) {
  const Vec2 place = heroPositionAt(point);
  const bool isNew = point.isUnlock() && !point.isPass() && !point.getOldUnlockStatus();
  const BaseStagePoint* from = _next ? _next : _data.map->getPointByIndex(point.getIndex() - 1);
  // The hero waits longer while the map is still opening, because nothing can be seen yet.
  const float wait = _next ? 0.1f : 0.7f;
  _hero->stopActions();
  _hero->setPosition(isNew && from ? positionOf(*from) : place);
  if (isNew) {
    _hero->run(sequence({delay(wait), jumpTo(0.7f, place, 40, 2),
                         callWithNode([](Node& hero) { static_cast<Figure&>(hero).play("win"); })}));
    _points[static_cast<std::size_t>(point.getIndex()) - 1]->showUnlockAnim(wait);
  }
  point.setOldUnlockStatus(point.isUnlock().open);
  _next = &point;

  _arrow->stopActions();
  _arrow->setVisible(_hero->visible() && !point.isPass()).setPosition(place + Vec2{0, kHeroHeight + 22});
  _arrow->run(
      repeatForever(sequence({moveBy(0.6f, {0, 8}).eased(Ease::sine), moveBy(0.6f, {0, -8}).eased(Ease::sine)})));
  showBubble(place);
}

/// Shows the speech bubble of the next point, if it has a text.
void StageWayWidget::showBubble(Vec2 place) {
  if (Node* old = _content.find("bubble")) old->remove();
  const std::string words = _next->getBubbleString();
  if (words.empty() || !_arrow->visible()) return;
  // The least and greatest x of the bubble. Beyond them the curtain or the buttons to other campaigns would hide it.
  constexpr float kLeft = -335, kRight = 425;
  constexpr float kFace = 44, kFaceX = -8;
  // How far the face looks out of the bubble on the left.
  constexpr float kFaceBeside = kFace / 2 - kFaceX;
  constexpr Size kWords{178 + kFaceBeside, 62};
  Node& bubble = _content.add(loadLayout("asset/ui/StageBubble.csb"), kBubbleZ);
  bubble.setName("bubble").setTouchable(false).setAnchor({0.5f, 0});
  bubble.child<Label>("text").setText(words);
  // Tells that the opponent speaks, and not the player's hero, who stands at the point.
  bubble.add(makePortrait(_next->getHeadId(), kFace)).setPosition(kFaceX, bubble.size().height / 2);
  // Moves a position so that the bubble there is below the cards at the top, and beside or below the buttons.
  const auto within = [&, buttons = areaOf(*_data.buttons)](Vec2 at) {
    at = {std::clamp(at.x, kLeft, kRight), std::min(at.y, buttons.top() - kWords.height)};
    if (at.x > buttons.x)
      at.y = std::min(at.y, buttons.y - kWords.height);
    else if (at.y + kWords.height > buttons.y)
      at.x = std::min(at.x, buttons.x - kWords.width / 2);
    return at;
  };
  const auto hidden = [&, card = areaOf(*_data.nextFight)](Vec2 at) {
    const Rect words{at.x - kWords.width / 2, at.y, kWords.width, kWords.height};
    return hiddenBy(words, *_next) + words.overlap(heroArea(place)).squarePixels() + words.overlap(card).squarePixels();
  };
  constexpr Vec2 kAround[] = {{0, 140},   {60, 140}, {-60, 140}, {125, 140}, {-125, 140}, {130, 90},
                              {-130, 90}, {130, 40}, {-130, 40}, {140, -10}, {-140, -10}, {0, 190}};
  std::vector<Vec2> spots;
  for (const Vec2 away : kAround) spots.push_back(within(place + away));
  bubble.setPosition(*std::ranges::min_element(spots, {}, hidden) + Vec2{kFaceBeside / 2, 0});
  restartBubble();
}

void StageWayWidget::restartBubble() {
  Node* bubble = _content.find("bubble");
  if (!bubble) return;
  const auto hold = static_cast<float>(world().config().constant("Stage_PointBubbleDuration").number());
  bubble->stopActions();
  bubble->setScale(0);
  bubble->run(repeatForever(sequence({delay(1.6f), scaleTo(0.22f, 1).eased(Ease::outBack), delay(hold),
                                      scaleTo(0.16f, 0).eased(Ease::inQuad), delay(2.4f)})));
}

}  // namespace qel
