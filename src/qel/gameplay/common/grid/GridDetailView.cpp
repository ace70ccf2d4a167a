/*
 * Draws one cell of the map and redraws only what has changed since the last refresh.
 * refreshGridView() reads the cell: a covered one gets a cover and perhaps a mark, an open one a
 * ground coloured by its element, and then the element as a figure, a picture or a door. _ground
 * and _shown remember what is on the screen, and comparing with them decides whether something is
 * animated, replaced or left alone. The node pointers are set to null as soon as a part starts to
 * leave, even while its last animation still runs.
 */
#include "qel/gameplay/common/grid/GridDetailView.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/grid/GridThings.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The middle of an element's picture, from the middle of the cell.
constexpr Vec2 kPictureOffset{0, 22};
// A figure's feet, from the middle of the cell.
constexpr Vec2 kFeetOffset{0, -10};
constexpr float kFigureScale = 0.707f;
enum { kGroundZ, kMarkZ, kHaloZ, kElementZ };

Vec2 middleOf(const Node& node) { return {node.size().width / 2, node.size().height / 2}; }

/// The colour of a cell by the element on it, for modes that have pictures in these colours.
std::string colourOf(const GridElement& element) {
  // Comes before the types, so that an enemy is "Rose" whatever its type is.
  if (element.isEnemy()) return "Rose";
  switch (element.getType()) {
    case ElementType::kElementDoor:
      return "Exit";
    case ElementType::kElementKey:
    case ElementType::kElementBuff:
    case ElementType::kElementItem:
    case ElementType::kElementItemSel:
      return "Blue";
    case ElementType::kElementInteractive:
    case ElementType::kElementText:
    case ElementType::KElementLetter:
      return "Open";
    default:
      return "Green";
  }
}

/// The animation and size for an element that is shown as a figure. Empty for elements that are shown as a picture.
std::optional<EnemyLook> figureLookOf(const GridElement& element) {
  // The two classes of enemies bring their own look; after them only the type and model type
  // decide.
  if (const auto* enemy = dynamic_cast<const GridEnemy*>(&element)) return enemy->getShowEnemyAnim();
  if (const auto* choice = dynamic_cast<const GridEnemyChoice*>(&element)) return choice->getShowEnemyAnim();
  if (element.getType() == ElementType::KElementNpcGroupSel ||
      (element.getType() == ElementType::kElementInteractive && element.getModelType() == "HERO"))
    return EnemyLook{"hero_fengshen"};
  return {};
}

std::unique_ptr<Figure> figureOf(const GridElement& element, const EnemyLook& figureLook) {
  auto figure = std::make_unique<Figure>(element.getModelId(), kFigureScale * figureLook.heroScale);
  // The figure looks towards the player's heroes.
  figure->setScale({-1, 1});
  figure->play("stand", true);
  return figure;
}

}  // namespace

// Keeps references to the cell and the look, so neither pointer may be null and both objects must
// outlive this view. Later refreshes see changes of the cell through the same reference.
GridDetailView::GridDetailView(Client& client, Node& view, const Data& data)
    : BaseWidget(client, view), _grid(*data.gridModel), _look(*data.look) {
  view.setSize({130, 100}).setScale(_look.factor).setPosition(_look.place(_grid.getLogicPos()));
  view.setTouchable(false);
}

void GridDetailView::refreshGridView(bool canTouch, int keys) {
  view().setVisible(_look.holes || !_grid.isHole());
  if (_grid.isCovered()) {
    // A covered cell must not show its element, so whatever was there goes at once, without an
    // animation.
    removeElement(false);
    const bool fog = _grid.getState() == GridState::kFog;
    // Fog comes before reach: a cell in fog gets neither the "Reach" picture nor the mark, even if
    // `canTouch` is true.
    return showGround(fog ? "Fog" : canTouch ? "Reach" : "Shelter", canTouch && !fog);
  }
  const GridElement* element = _grid.getElement();
  std::string ground = element ? colourOf(*element) : _grid.getState() == GridState::kNone ? "Empty" : "Open";
  // A look needn't have a picture for each colour; "Open" takes the place of a missing one.
  if (!Pictures::exists(_look.art + ground)) ground = "Open";
  showGround(ground, false);
  showElement(keys);
}

void GridDetailView::showGround(const std::string& picture, bool mark) {
  const Vec2 middle = middleOf(view());
  if (picture != _ground) {
    // Has to be worked out before _ground is overwritten and before the mark is taken away below.
    // An old ground, an open state and a mark that is still there together mean that the player
    // has just opened the cell; the first drawing of an open cell plays nothing.
    const bool opened = !_ground.empty() && _grid.getState() >= GridState::kOpen && _mark;
    _ground = picture;
    if (!_groundSprite) _groundSprite = &view().add(std::make_unique<Sprite>(), kGroundZ);
    _groundSprite->setPicture(Pictures::icon(_look.art + picture, _look.size));
    _groundSprite->setSize({_look.size, _look.size}).setPosition(middle);
    _groundSprite->setColor(_grid.isCovered() ? _look.coverColor : Color::hex(0xFFFFFF));
    // The cell was just opened.
    if (opened) {
      get<Audio>().play("Se_moth");
      _groundSprite->setScale(0.7f);
      _groundSprite->run(scaleTo(0.24f, 1).eased(Ease::outBack));
    }
  }
  // Nothing to do if the mark is already as wanted, or if this look has none.
  if (mark == (_mark != nullptr) || _look.mark.empty()) return;
  if (mark) {
    constexpr float kMarkSize = 50;
    auto moth = std::make_unique<Sprite>(Pictures::icon(_look.mark, kMarkSize));
    moth->setSize({kMarkSize, kMarkSize}).setPosition(middle + Vec2{0, 14});
    // The tilt depends on the position alone, so it is the same whenever the mark comes back: {2,
    // 3} gives (14 + 15) % 19 - 9 = 1. For positions that aren't negative it lies between -9 and
    // 9.
    const GridPos pos = _grid.getLogicPos();
    // Each moth sits a little differently.
    moth->setRotation(static_cast<float>((pos.x * 7 + pos.y * 5) % 19 - 9));
    _mark = &view().add(std::move(moth), kMarkZ);
  } else {
    // The old mark flies off and removes itself. The pointer is cleared right away, so a new mark
    // can be added meanwhile.
    _mark->run(sequence(
        {together({moveBy(0.45f, {46, 90}).eased(Ease::inQuad), rotateBy(0.45f, 70), fadeOut(0.45f)}), removeSelf()}));
    _mark = nullptr;
  }
}

void GridDetailView::showElement(int keys) {
  const GridElement* element = _grid.getElement();
  const auto* enemy = dynamic_cast<const GridEnemy*>(element);
  const double combat = enemy && _look.combat ? enemy->getRobotPlayer()["combat"].number() : 0;
  // Id, state and strength together identify what is drawn. If one of them changes, the element is
  // built anew; if none does, it stays without another animation.
  const std::string shown =
      element ? element->getId() + "/" + element->getElementState() + "/" + numberText(combat) : "";
  // The number of keys isn't part of `shown`, so an unchanged door still has to be told about it.
  // A door is only set together with a text that isn't empty, so `element` exists here.
  if (_door && shown == _shown) return _door->refreshView(keys, element->record()["needKeys"].asInt(1));
  if (shown == _shown) return;
  // Only a cell that is now empty counts as taken and plays the leaving animation. An element that
  // another one replaces vanishes at once. The call also clears _shown, so the new text must be
  // stored after it.
  removeElement(shown.empty());
  _shown = shown;
  if (!element) return;

  if (const auto figureLook = figureLookOf(*element)) {
    addFigure(*element, *figureLook);
    if (enemy && _look.combat) addCombat(combat);
    return;
  }

  Node& holder = view().add(std::make_unique<Node>(), kElementZ);
  holder.setPosition(middleOf(view()) + kPictureOffset);
  _element = &holder;
  if (element->getType() == ElementType::kElementDoor) {
    _door = &bindWidget<GridDoorView>(holder, {element->getImg(), keys, element->record()["needKeys"].asInt(1)});
  } else {
    holder.add(elementPicture(element->getImg()));
    // The picture pops up from nothing. The scale is set on the holder, so the picture keeps its
    // own.
    holder.setScale(0);
    holder.run(scaleTo(0.26f, 1).eased(Ease::outBack));
  }
}

void GridDetailView::addFigure(const GridElement& element, const EnemyLook& figureLook) {
  Node& holder = view().add(std::make_unique<Node>(), kElementZ);
  holder.setPosition(middleOf(view()) + kFeetOffset);
  _element = &holder;
  Clip& halo = holder.make<Clip>(figureLook.animation);
  // The negative order puts the halo behind the figure in the same holder, so both move and
  // disappear together.
  halo.setPosition(0, 30).setScale(figureLook.animationScale).setZ(-1);
  _role = &holder.add(figureOf(element, figureLook));
}

/// Shows how strong an enemy is, in front of all figures, so that nobody hides it.
void GridDetailView::addCombat(double combat) {
  constexpr int kInFront = 150;
  constexpr float kBelow = -4, kLands = 0.3f;
  // The tag is added to the map, because inside the cell it could not be drawn in front of figures
  // on other cells.
  _combat = &addGridTag(*view().parent(), 0);
  _combat->child<Label>("text").setText(GameStyle::amountText(static_cast<std::int64_t>(combat)));
  // As a child of the map the tag doesn't inherit the cell's scale, so offset and size are
  // multiplied by the factor here. The offset is {0, -14}, which a factor of 2 makes {0, -28}.
  _combat->setPosition(_look.place(_grid.getLogicPos()) + (kFeetOffset + Vec2{0, kBelow}) * _look.factor);
  _combat->setScale(_look.factor).setZ(kInFront).setOpacity(0);
  _combat->run(sequence({delay(kLands), fadeIn(0.1f)}));
}

void GridDetailView::removeElement(bool taken) {
  if (_door) dispose(*_door);
  // The tag is not a child of the element's node and would stay on the map if it weren't removed
  // by itself.
  if (_combat) _combat->remove();
  _combat = nullptr;
  // A taken figure plays "down" and is gone after 0.8 seconds; other elements shrink within 0.2.
  // The nodes remove themselves, so the pointers can be cleared below without waiting.
  if (_element && taken && _role) {
    _role->play("down");
    _element->run(sequence({delay(0.5f), fadeOut(0.3f), removeSelf()}));
  } else if (_element && taken) {
    _element->run(sequence({scaleTo(0.2f, 0).eased(Ease::inBack), removeSelf()}));
  } else if (_element) {
    _element->remove();
  }
  _element = nullptr;
  _role = nullptr;
  _door = nullptr;
  // With an empty text the next showElement() draws any element anew, even an equal one.
  _shown.clear();
}

void GridDetailView::clear() { removeElement(false); }

void GridDetailView::shake() { view().run(rock(8, 5)); }

bool GridDetailView::isOnRole(Vec2 screen) const {
  constexpr float kHalf = 30;
  if (!_role) return false;
  // In the holder's coordinates the origin is at the figure's feet, so the area reaches 30 to each
  // side and from 0 up to the figure's height.
  const Vec2 at = _element->fromWorld(screen);
  return std::abs(at.x) <= kHalf && at.y >= 0 && at.y <= _role->height();
}

std::unique_ptr<Node> GridDetailView::createElementView() const {
  const GridElement* element = _grid.getElement();
  if (!element) return nullptr;
  // Built from the cell's element and not from the nodes on the screen, so the caller owns a
  // separate node that he may move or remove freely.
  if (const auto figureLook = figureLookOf(*element)) return figureOf(*element, *figureLook);
  return elementPicture(element->getImg());
}

Vec2 GridDetailView::getElementOffset() const {
  const GridElement* element = _grid.getElement();
  if (!element) return {0, 36};
  // Figures need a small offset and pictures a larger one; an empty cell gets the same as a plain
  // picture.
  if (element->isEnemy() || element->getType() == ElementType::kElementNpcSel) return {0, 10};
  if (element->getType() == ElementType::kElementDoor) return {17, 47};
  const bool hero = element->getType() == ElementType::kElementInteractive && element->getModelType() == "HERO";
  return hero ? Vec2{-2, 3} : Vec2{0, 36};
}

}  // namespace qel
