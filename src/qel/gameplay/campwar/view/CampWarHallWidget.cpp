/*
 * Shows the hall as a stack of layers within a scroll view, all sharing one context with the
 * scale, the chosen seat and the chosen army. The widget keeps a copy of each seat's state as last
 * drawn; refresh() compares it with the game and tells the layers only about seats that differ.
 * refreshAll() draws everything and renews that copy, which is needed when the hall changes or
 * when people appear or vanish with the zoom. Taps are turned into places and passed to the owner.
 */
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Node.h"
#include "engine/Stage.h"
#include "qel/gameplay/campwar/view/map/CampWarArmyLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarBuildingLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarGridEffectLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarGridLayer.h"
#include "qel/gameplay/campwar/view/map/CampWarLayerRegist.h"
#include "qel/gameplay/campwar/view/map/CampWarScrollView.h"
#include "qel/gameplay/campwar/view/map/SeatFurniture.h"

namespace qel {
namespace {

// Compares only the owner and the armies' heroes and health, in order. A change in any other field
// doesn't make refresh() redraw the seat.
bool looksAlike(const CampWarMapGrid& a, const CampWarMapGrid& b) {
  return a.campId == b.campId &&
         std::equal(a.armies.begin(), a.armies.end(), b.armies.begin(), b.armies.end(),
                    [](const auto& one, const auto& other) { return one.hero == other.hero && one.hp == other.hp; });
}

}  // namespace

CampWarHallWidget::CampWarHallWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _context(client, *_data.game) {
  _scroll = &bindWidget<CampWarScrollView>(view, {.context = &_context,
                                                  .tapped = [this](Vec2 pixel) { touch(pixel); },
                                                  .zoomed = [this](float scale) { showPeople(scale); },
                                                  .onApplyMapData = _data.onApplyMapData});
  for (const CampWarLayerKind& kind : CampWarLayerRegist()) {
    Node& sheet = _scroll->getInnerLayer().make<Node>();
    sheet.setAnchor({0, 0}).setName(kind.name);
    _layers[kind.name] = &autoManageObject(kind.creator(_context, sheet));
  }
  // The army layer also draws on the sheets of two other layers, so this has to wait until the
  // loop has made them all, and come before the first refresh.
  layer<CampWarArmyLayer>("CampWar_ArmyLayer")
      .setSheets(layer("CampWar_LineLayer").view(), layer("CampWar_TextLayer").view());
  refreshAll();
  getCamera().changeInnerScale(1 / _context.viewScale);
  keep(client.stage().resized().connect([this] {
    after(0, [this] {
      // A near view keeps the point it looks at; a far one is fitted again. The scale is read
      // within the delayed call, so it is the one valid by then.
      if (isNear()) return getCamera().lookAtByPixel(getCamera().eye());
      getCamera().changeInnerScale(1 / _context.viewScale);
    });
  }));
}

template <class Layer>
Layer& CampWarHallWidget::layer(std::string_view name) const {
  // The cast is unchecked: the name must belong to a layer of the requested type. A name that
  // isn't registered throws.
  return static_cast<Layer&>(*_layers.at(name));
}

void CampWarHallWidget::refreshAll() {
  // The layout, the copy of the seats and the marks are all stored anew, so that the next
  // refresh() compares with what is drawn here.
  _layoutId = _context.layoutId();
  _shown.clear();
  for (int place = 0; place < static_cast<int>(_data.game->getHall().seats().size()); ++place)
    _shown.push_back(_data.game->getMapGrid(place));
  _marked = marked();
  for (const auto& [name, layer] : _layers) layer->refresh();
}

std::vector<int> CampWarHallWidget::marked() const {
  // The list may hold a place twice, or a negative one, which tell() skips. It is compared as a
  // whole, so another order of the same places also counts as a change.
  std::vector<int> places = _data.game->getBellPlaces();
  places.push_back(_data.game->getTarget());
  for (int place = 0; place < static_cast<int>(_data.game->getHall().seats().size()); ++place)
    if (_data.game->isToHold(place)) places.push_back(place);
  for (const CampWarArmy& army : _data.game->getTeams())
    if (army.state == CampWarTeamState::kSeated) places.push_back(army.at);
  return places;
}

void CampWarHallWidget::refresh() {
  // A new season may have another hall.
  if (_layoutId != _context.layoutId()) return refreshAll();
  const auto tell = [this](int place) {
    if (place < 0) return;
    for (const auto& [name, layer] : _layers)
      // CampWarGridLayer::flip() draws the tile of a seat anew, in the middle of the animation that turns it over.
      if (name != "CampWar_GridLayer") layer->refreshGrid(place);
  };
  for (int place = 0; place < static_cast<int>(_shown.size()); ++place) {
    const CampWarMapGrid& now = _data.game->getMapGrid(place);
    CampWarMapGrid& before = _shown[static_cast<std::size_t>(place)];
    auto& effects = layer<CampWarGridEffectLayer>("CampWar_GridEffectLayer");
    // The status is stored at once, since looksAlike() ignores it and the loop may go on to the
    // next seat. Otherwise the effect would start again at every refresh.
    if (std::exchange(before.battleStatus, now.battleStatus) != now.battleStatus) effects.showFight(place);
    if (looksAlike(before, now)) continue;
    // Stores the new state and takes the old owner out of the former one in a single step;
    // afterwards the old owner can't be found anywhere else.
    const std::string owner = std::exchange(before, now).campId;
    tell(place);
    if (owner == now.campId) continue;
    layer<CampWarGridLayer>("CampWar_GridLayer").flip(place);
    // When camp 3 takes a seat from camp 1, players of camp 1 see a loss, and those of the other
    // camps see it taken.
    owner == _data.game->getMyCampId() ? effects.showLost(place) : effects.showTaken(place);
  }
  if (const std::vector<int> now = marked(); now != _marked) {
    // Places of the old list are told as well, so that seats which are no longer marked lose their
    // mark.
    for (const int place : std::exchange(_marked, now)) tell(place);
    for (const int place : now) tell(place);
  }
  // Marches aren't part of the stored copy, so they are refreshed every time.
  for (const auto& [name, layer] : _layers) layer->refreshMarches();
}

void CampWarHallWidget::touch(Vec2 pixel) {
  // A face takes precedence over the floor at the same pixel, which may belong to another seat. A
  // tap that hits neither is dropped.
  const int face = layer<CampWarBuildingLayer>("CampWar_BuildingLayer").faceAt(pixel);
  const int place = face >= 0 ? face : _context.placeAt(pixel);
  if (place >= 0) _data.touched(place);
}

void CampWarHallWidget::choose(int place) {
  _context.chosen = place;
  layer("CampWar_ClickLayer").refresh();
}

void CampWarHallWidget::chooseArmy(std::string_view key) {
  _context.chosenArmy = key;
  layer("CampWar_ArmyLayer").refreshMarches();
}

/// Shows heads, health and names from a certain scale on.
void CampWarHallWidget::showPeople(float scale) {
  const bool isNear = scale >= static_cast<float>(world().config().constant("GB_CampScrollShowEnemyScale").number());
  // Zooming reports many scales, but everything is drawn anew only when the threshold is crossed.
  if (std::exchange(_context.isNear, isNear) != isNear) refreshAll();
}

void CampWarHallWidget::setNear(bool isNear) {
  ConfigReader& config = world().config();
  _scroll->setScrollable(isNear);
  const float scale =
      static_cast<float>(config.constant(isNear ? "GB_CampScrollLargeScale" : "GB_CampScrollSmallScale").number(1));
  showPeople(scale);
  // The far view only changes its scale. The near one also moves, to the chosen seat or, without
  // one, to the middle of the map.
  if (!isNear) return getCamera().changeInnerScale(scale, CampWarCamera::kMoveTime);
  const Vec2 middle{_context.mapSize.width / 2, _context.mapSize.height / 2};
  getCamera().moveTo(_context.chosen < 0 ? middle : _context.pixelOf(_context.chosen), scale, CampWarCamera::kMoveTime);
}

void CampWarHallWidget::enter() {
  getCamera().addInnerScale();
  getCamera().lookAtLeftBottom([this] {
    const float shown = layer<CampWarGridLayer>("CampWar_GridLayer").runGoInAnim();
    // The camera zooms out only after the tiles have come in, and not if the player has switched
    // to the near view meanwhile.
    after(shown, [this] {
      if (!isNear()) getCamera().changeInnerScale(1 / _context.viewScale, CampWarCamera::kMoveTime);
    });
  });
}

void CampWarHallWidget::lookAt(int place) {
  // In the far view the camera stays where it is.
  if (isNear()) getCamera().moveTo(_context.pixelOf(place), getCamera().scale(), CampWarCamera::kMoveTime);
}

Node& CampWarHallWidget::addMark(int place) {
  const Rect furniture = furnitureAreaOf(_data.game->getHall().seat(place));
  Node& mark = _scroll->getInnerLayer().make<Node>();
  // The size is in the furniture's own units and scaled as a whole, so the offset below needs the
  // same factor: a centre at (10, 30) with a scale of 0.5 lies (5, 15) from the seat's pixel. The
  // mark takes no touches, which leaves them to the hall.
  mark.setSize({furniture.width, furniture.height}).setScale(_context.viewScale).setTouchable(false);
  return mark.setPosition(_context.pixelOf(place) + furniture.center() * _context.viewScale);
}
CampWarCamera& CampWarHallWidget::getCamera() { return _scroll->getCamera(); }

}  // namespace qel
